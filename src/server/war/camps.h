#pragma once

#include "server/realm.h"
#include "server/war/war_state.h"

/// The camps of the war of kingdoms: who belongs to which, what everybody has scored, and the bonuses that a
/// camp has from its holy places. It also keeps all that is stored of the war.
class Camps : public Service {
  public:
    explicit Camps(Realm& realm) : realm_(realm) {}

    WarState season;  ///< the last one that has begun
    WarResult last;   ///< how the one before it ended
    int version = 0;  ///< grows with all that is told to players

    /// Whether cities may come and holy places are fought for.
    bool is_war() const;
    /// Of the season's map, or null.
    const MapObject* shrine(Id id) const;

    /// The camp that a player's alliance has sworn to; everybody else fights for the home kingdom.
    Id of(const GameState& player) const;
    /// The one that it would swear to now, if it hasn't.
    Id offered_to(const GameState& player) const;
    void swear(Id alliance, const std::string& tag, Id camp);
    std::vector<GameState*> members(Id camp) const;
    /// Tells it to a whole camp. Nothing happens when there is none.
    void alert(Id camp, const std::string& text) const;

    void log(std::string text);
    void score(Id camp, std::int64_t points);
    void score_alliance(Id alliance, std::int64_t points);
    void score_player(Id uid, std::int64_t points);

    /// What a camp's holy places bring to all of its players.
    Bonuses bonuses(Id camp) const;
    /// To be called when some camp may have others than before.
    void share_bonuses();

    std::string_view key() const override { return "war"; }
    json::Raw stored() const override;
    std::optional<json::Fault> take(std::string_view stored) override;
    void begin() override { share_bonuses(); }
    void changed(GameState& player, std::int64_t t) override;

  private:
    Realm& realm_;
    OrderedMap<Id, Bonuses> bonuses_;  ///< by camp, while there is war
};
