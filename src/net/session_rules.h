#pragma once

#include "content/kinds.h"
#include "net/backend_client.h"

struct SessionRules {
    KingdomHost host;
    std::string folder;          ///< for the file that keeps who has signed in
    int stand_port = 0;          ///< of a kingdom on this machine that tests things and knows no accounts
    std::string stand_key = {};  ///< with which that one believes a client
    Race comes_as = Race::none;  ///< whoever is new there, and needs no account
    std::string name = {};       ///< of his ruler

    // Seconds.
    double connects_for = 10;
    double world_wait = 60;            ///< for the world; doubled each time it doesn't come
    double ping_idle = 10;             ///< of silence before the server is asked whether it is there,
    double ping_wait = 15;             ///< and for its answer at least
    double bytes_per_second = 20'000;  ///< of a slow line, on which a large world takes its time
    double pause_unit = 1;             ///< of the pauses before each new try: 3, 5, 10, 20, 30 of them
};
