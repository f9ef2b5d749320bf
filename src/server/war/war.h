#pragma once

#include "server/services/moving_cities.h"
#include "server/services/rallies.h"
#include "server/war/rival_marches.h"
#include "server/war/war_news.h"

/// The war of kingdoms, season after season: its map comes and goes, cities move there and home again, holy
/// places bring points, and at the end everybody gets his due.
class War : public Service {
  public:
    War(Realm& realm, Camps& camps, Shrines& shrines, Rallies& rallies, MovingCities& cities)
        : realm_(realm),
          camps_(camps),
          shrines_(shrines),
          rallies_(rallies),
          cities_(cities),
          rivals_(realm, camps, shrines),
          news_(realm, camps) {}

    WarMoveAnswer move_in(GameState& player);
    Reply move_home(GameState& player);
    /// The same without questions. Armies that are still out are lost: call them home before.
    void bring_home(GameState& player);

    Id camp_of(const GameState& player) const { return camps_.of(player); }
    /// Makes an alliance swear to a camp, whatever it has sworn before. False when there is no such camp, or
    /// no season.
    bool swear(const GameState& player, Id camp);
    /// The other kingdoms send their next armies at that second.
    void rivals_march_at(std::int64_t t);

    WarView view(const GameState& player) const;

    void second(std::int64_t t) override;
    std::string_view step() const override { return "war"; }
    void break_off(const std::string& why) override;
    void offer(Answers& answers) override;
    void show_season(const GameState& player, LiveView& view) const override;
    std::vector<OtherMarch> armies() const override { return rivals_.seen(); }
    std::string_view status_key() const override { return "war"; }
    json::Raw status() const override;

  private:
    void begin_season(const WarSeason& season, std::int64_t t);
    void count_holdings(std::int64_t t);
    void finish(std::int64_t t);
    void clear_field(std::int64_t t);
    void give_rewards();

    void move_city(GameState& player, MapName map, Vec2 cell);

    Realm& realm_;
    Camps& camps_;
    Shrines& shrines_;
    Rallies& rallies_;
    MovingCities& cities_;
    RivalMarches rivals_;
    WarNews news_;
    /// When holy places last brought points; 0: not yet in this season, or since the start.
    std::int64_t counted_at_ = 0;
};
