#pragma once

#include <unordered_map>

#include "effects/battle_fx.h"
#include "game/march/battle_report.h"
#include "game/march/fight.h"
#include "mapview/armies.h"
#include "mapview/field_place.h"
#include "mapview/kingdom_map.h"
#include "mapview/painter.h"

/// Fights where they happen: the player's own, those of others, and a former one that is shown again.
class MapFights : public MapPainter {
  public:
    MapFights(const MapStage& stage, GameState& game, MapArmies& armies, const std::vector<Id>& chosen);
    void update(const MapFrame& frame) override;
    void work() override;

    /// The objects around which somebody fights now, or again.
    std::vector<Id> fought() const;
    /// Those for which the player's armies fight, as long as he hasn't seen the end.
    std::vector<Id> undecided() const;
    /// The places of all fights in the open, in cells.
    std::vector<Vec2> in_field();
    /// Whether one is shown at the wall of the player's city.
    bool is_at_home() const;
    /// See `MapFrame::raid_fire`.
    double raid_fire() const;
    /// Whether one was drawn in the last moments.
    bool is_seen() const;
    /// How strongly the ground trembles; less and less.
    double take_shake(double seconds);

    /// A report's fight from its beginning. False when there is nothing to be seen of it.
    bool play(Id report);
    void end_replay() { replay_.reset(); }
    std::optional<KingdomMap::Replay> shown_replay() const;
    /// The march whose fight is shown as it happened just now: its soldiers stand in that.
    Id replayed_march() const;
    /// Whether the soldiers of that army stand in a fight that is shown. It can be on its way home already.
    bool has(const OtherMarch& army) const;
    /// Where, in cells.
    std::optional<Vec2> replay_place() const;

  private:
    /// An army is on its way, to or from the player, or somebody fights.
    bool is_fight_near() const;

    struct Replay {
        Id report;
        double start = 0;  ///< game time of its first second
        /// By the player's word; a fight that was decided in an instant; the end of one that was won or lost
        /// just now; or a raid at the wall.
        enum class Why : std::uint8_t { asked, live, after, wall } why = Why::asked;
    };
    /// A fight is kept as it was when anybody last joined or left it. What is shown is a copy, played on.
    struct Played {
        std::int64_t start = 0, end = 0;
        int base = 0;
        std::size_t joined = 0;
        Fight fight;
        double seen_at = 0;
    };

    void hear_report(const Report& report);
    void hear_wall(const Report& report);
    const Report* replayed() const;
    /// The player's other fights that were decided in an instant, until he has seen their end.
    std::vector<const Report*> beside_replay() const;
    const Fight& played(const March& march, double now);
    void draw_own(const March& march, const MapFrame& frame);
    void draw_others(const FightView& fight, const MapFrame& frame);
    Vec2 place_of(const Report& report) const;
    void draw_former(const Report& report, double start, const MapFrame& frame);
    void draw_replay(const MapFrame& frame);
    void draw_field(Vec2 place, BattleView view, std::array<std::pair<Id, Id>, 2> sides,
                    const MapFrame& frame);
    void draw_around(Vec2 at, const BattleView& view);
    void trace(Vec2 at, const BattleView& view);
    void draw_outcome(const MapFrame& frame);
    void draw_gathered(double share, std::optional<Vec2> onward = {});

    const MapStage stage_;
    GameState& game_;
    MapArmies& armies_;
    FieldPlaces fields_;
    const std::vector<Id>& chosen_;
    BattleFx fx_;
    Item ground_, signs_;
    std::vector<Item> trees_;  ///< before fights in the open
    std::unordered_map<Id, Played> all_;
    std::optional<Replay> replay_;
    /// Of a fight in the open that has just ended.
    struct Outcome {
        Vec2 at;
        bool win = false;
        double since = 0;  ///< on the map's clock
    };
    std::unordered_map<Id, Vec2> field_of_;  ///< where the player's armies fought last
    std::optional<Outcome> outcome_;
    double t_ = 0;
    double drawn_at_ = -1e9;  ///< on the client's clock
    bool has_figures_ = false;
    Connection added_, at_wall_;
};
