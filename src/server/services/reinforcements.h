#pragma once

#include "protocol/reply.h"
#include "server/realm.h"

/// Allies' armies that help to hold players' cities. Each stays its owner's march; the host and the map are
/// told who is there.
class Reinforcements : public Service {
  public:
    explicit Reinforcements(Realm& realm) : realm_(realm) {}

    /// Free places in a player's embassy. Armies on their way there have theirs already.
    int room(Id host) const;
    /// Those who hold a city, each brought up to the present second.
    std::vector<World::Reinforcer> those_in(Id host);

    /// A march has reached an ally's city: it goes in, or home when there is no room for it.
    void arrive(GameState& player, Id march, GameState& host, std::int64_t t);
    Reply send_home(GameState& host, Id ally, Id march);

    /// Tells the host and the map who is in the city now. Who is no ally any more leaves.
    void count(GameState& host, std::int64_t t);

    void changed(GameState& player, std::int64_t t) override;
    void offer(Answers& answers) override;

  private:
    Realm& realm_;
    std::unordered_map<Id, std::vector<Id>> hosts_;  ///< in whose cities a player's armies stand
};
