#pragma once

#include "server/realm.h"
#include "server/services/reinforcements.h"

/// Cities move to another place when their wall has fallen, and when a newer forest has swallowed them.
class MovingCities : public Service {
  public:
    MovingCities(Realm& realm, Reinforcements& reinforcements)
        : realm_(realm), reinforcements_(reinforcements) {}

    /// Moves a city. `why` is told to the player; "": his wall has fallen, and he gets a shield.
    void move(GameState& player, std::int64_t t, std::string_view why = {});

    /// A place in the home kingdom: far from whoever has brought down the wall, and near to allies. Nothing
    /// when the kingdom is full.
    std::optional<Vec2> find_place(const GameState& player, const MapObject& city, std::int64_t t) const;

    /// A city is about to leave its place. Whoever was on his way to it, or in it, goes home, and raids find
    /// nobody.
    void clear_out(GameState& player, std::int64_t t);

    // Cities for which no open ground was found stay until the forest or their place is another.
    std::string_view key() const override { return "forest_stuck"; }
    json::Raw stored() const override { return {json::text(stuck_)}; }
    std::optional<json::Fault> take(std::string_view stored) override { return json::parse(stored, stuck_); }

    void begin() override;

    std::string_view status_key() const override { return "cities_moved"; }
    json::Raw status() const override { return {json::text(counts_)}; }

    struct Counts {
        int wall = 0, beside_others = 0;  ///< by fallen walls, and how many of them to a narrow place
        int forest = 0, forest_stuck = 0, forest_objects = 0;

        static constexpr Fields fields{
            field("wall", &Counts::wall), field("beside_others", &Counts::beside_others),
            field("forest", &Counts::forest), field("forest_stuck", &Counts::forest_stuck),
            field("forest_objects", &Counts::forest_objects)};
    };
    const Counts& counts() const { return counts_; }

    // For testers.
    bool stay = false;  ///< cities keep their places all the same
    /// No open ground was found for this city.
    void give_up(const GameState& player) { stuck_[player.uid] = place_key(player); }

  private:
    std::string place_key(const GameState& player) const;

    Realm& realm_;
    Reinforcements& reinforcements_;
    OrderedMap<Id, std::string> stuck_;  ///< by player: the forest and the place
    Counts counts_;
};
