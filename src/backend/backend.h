#pragma once

#include <memory>
#include <string>

#include "backend/accounts.h"
#include "wire/server.h"

struct BackendRules {
    std::string folder;      ///< for the database and the keys
    std::string server_key;  ///< what clients show before they are signed in; no secret
    ServerRules server;
    AccountRules accounts;
    bool troubles = false;  ///< take orders to fail; for tests of others
};

/// The keys that the kingdom server needs. They are made at the first start and kept in "keys.env", which
/// only its owner reads and a shell can take in.
struct Keys {
    std::string http;     ///< opens the storage
    std::string session;  ///< signs session tokens

    static Keys of_folder(const std::string& folder);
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
