#pragma once

#include <memory>
#include <string>

#include "backend/accounts.h"
#include "backend/keys.h"
#include "wire/server.h"

struct BackendRules {
    std::string folder;         ///< for the database and the keys
    std::string server_key;     ///< what clients show before they are signed in; no secret
    std::string paint_address;  ///< where clients find the painted ground, for the kingdom to tell them
    ServerRules server;
    AccountRules accounts;
    bool troubles = false;  ///< take orders to fail; for tests of others
};

/// Accounts, groups, chat and storage behind one port: a small stand-in for the server of a real deployment.
class Backend {
  public:
    Backend(Wire& wire, BackendRules rules);
    ~Backend();

    int port() const;

  private:
    struct Inside;
    std::unique_ptr<Inside> inside_;
};
