#pragma once

#include "net/account.h"

/// The alliances as the backend keeps them, and the one to which the player belongs.
class AllianceGroups {
  public:
    explicit AllianceGroups(Account& account) : account_(account) {}

    const AllianceGroup& own() const { return own_; }
    /// Those whose name begins so, or some of all. Nothing when nobody could be asked.
    Task<std::optional<std::vector<AllianceRow>>> list(std::string name);

    // Each answers why not, or "" when it is done. The own one has to be looked up afterwards.
    Task<std::string> found(std::string name, std::string tag);
    Task<std::string> join(std::string id);
    Task<std::string> leave();

    /// Looks up to which one the player belongs. False when nobody knows, or a later look tells more.
    Task<bool> look_up();
    void forget();

  private:
    Task<std::string> change(std::string path, std::string body);

    Account& account_;
    AllianceGroup own_;
    int looks_ = 0;
};
