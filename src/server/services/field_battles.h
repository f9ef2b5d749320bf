#pragma once

#include "game/march/fight.h"
#include "server/realm.h"

struct FieldFighter;

/// Players' marches fight each other in the field, with allies of both who join them. Both leaders have the
/// battle; the attacker's march, the host, also keeps who has joined. It is known from the start when a
/// battle ends, unless somebody comes or goes.
class FieldBattles : public Service {
  public:
    explicit FieldBattles(Realm& realm) : realm_(realm) {}

    /// Another player's march as a target.
    std::optional<FieldMarch> view(const GameState& viewer, const MarchTarget& target) const;
    /// A march has come to where its target was.
    void arrive(GameState& player, Id march, std::int64_t t);
    /// A march leaves its battle. False when it is in none.
    bool retreat(GameState& player, Id march);

    void begin() override;
    void second(std::int64_t t) override;
    std::string_view step() const override { return "field"; }

  private:
    /// A player's march.
    struct Party {
        GameState* player;
        Id march;

        March* find() const;
        friend bool operator==(const Party&, const Party&) = default;
    };

    Party party(Id uid, Id march) const { return {realm_.player(uid), march}; }
    /// The host of the battle in which a march fights; without a player when there is none.
    Party host_of(const Party& fighter) const;
    Party attacked_of(const Party& host) const;

    bool free_for_battle(const Party& party, std::int64_t t);
    void start(const Party& attacker, const Party& attacked, std::int64_t t);
    void join(const Party& helper, const Party& host, const Party& met, std::int64_t t);
    void leave(const Party& helper, const Party& host);
    /// Shows the battle to the attacked leader as it is now, and finds out anew when it ends.
    void share(const Party& host);
    void touch_all(const Party& host);
    std::vector<FieldFighter> fighters_of(const Party& host, const Fight& fight) const;
    void finish(const Party& host, std::int64_t t);

    Realm& realm_;
    std::vector<Party> hosts_;
};
