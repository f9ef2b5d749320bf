#pragma once

#include "net/account.h"

/// The alliances as the backend keeps them, and the one to which the player belongs.
class AllianceGroups {
  public:
    /// Kingdom and chat have to hear of the player's alliance, too. False when the kingdom did not answer.
    using Tell = std::function<Task<bool>()>;
    AllianceGroups(Wire& wire, Account& account, Tell tell)
        : wire_(wire), account_(account), tell_(std::move(tell)) {}

    const AllianceGroup& own() const { return own_; }
    /// Those whose name begins so, or some of all. Nothing when nobody could be asked.
    Task<std::optional<std::vector<AllianceRow>>> list(std::string name);

    Task<ActionResult> found(std::string name, std::string tag);
    Task<ActionResult> join(std::string id);
    Task<ActionResult> leave();

    /// Looks up to which one the player belongs, and tells it, until all have answered.
    void follow();
    void forget();

  private:
    struct Change {
        std::string path, body, done;
        std::function<bool(const AllianceGroup&)> is_done;  ///< by the player's alliance afterwards
    };
    Task<ActionResult> make(Change change);
    Task<bool> look_up();
    Task<> keep_looking();

    Wire& wire_;
    Account& account_;
    Tell tell_;
    AllianceGroup own_;
    int looks_ = 0, seen_ = 0;
    Task<> following_;
};
