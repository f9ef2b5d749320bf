#pragma once

#include "protocol/alliance.h"
#include "protocol/reply.h"
#include "server/realm.h"
#include "server/services/rallies.h"
#include "server/services/sites.h"

/// Who belongs to which alliance, and how its members help each other to build. Alliances themselves are kept
/// elsewhere, where players found, join and leave them; the kingdom only asks.
class Alliances : public Service {
  public:
    Alliances(Realm& realm, Rallies& rallies, Sites& sites)
        : realm_(realm), rallies_(rallies), sites_(sites) {}

    /// The player says that he has joined an alliance, or left his ("").
    Task<Reply> join(GameState& player, std::string alliance);
    HelpAnswer help_all(GameState& player);
    /// From now on he belongs to that alliance, or to none.
    void enter(GameState& player, Id alliance, const std::string& tag);

    void offer(Answers& answers) override;

  private:
    Task<std::optional<Realm::AllianceName>> ask(Id uid, const std::string& alliance);

    Realm& realm_;
    Rallies& rallies_;
    Sites& sites_;
    int questions_ = 0;  ///< their number so far
    /// The last question of each player who waits for an answer.
    std::unordered_map<Id, int> last_question_;
};
