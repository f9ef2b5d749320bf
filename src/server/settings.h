#pragma once

#include "server/gate.h"
#include "server/keeper.h"
#include "server/rpc_store.h"

/// What the environment tells the server. Some of it holds only on a test stand, where time and storage may
/// be others than usual.
struct ServerSettings {
    RpcRules storage;
    KeeperRules kingdom;
    GateRules gate;
    std::string stop_file;  ///< the server stops once there is such a file
    double save_every = 30;
    bool cities_stay = false;  ///< where they are, also when their wall has fallen
    double time_offset = 0;    ///< seconds added to the clock of this machine

    /// A variable's value, or null.
    using Environment = std::function<const char*(const char* name)>;

    /// Throws `Keeper::Refused` when it asks for what isn't there.
    static ServerSettings read(const Environment& environment, double now);
};
