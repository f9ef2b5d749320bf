#include "mapview/fights.h"

#include "engine/frames.h"
#include "game/city/sight.h"
#include "game/defence/wall_fight.h"
#include "game/march/fights.h"
#include "game/march/marches.h"
#include "game/march/reports.h"
#include "kit/sprites.h"
#include "mapview/battle_views.h"
#include "mapview/host.h"
#include "mapview/pictures.h"
#include "mapview/trials.h"
#include "protocol/messages.h"

namespace {

constexpr double NEAR_SCREEN = 300;
/// So long the end of a fight stays, in seconds.
constexpr double LOOK = 2.5;
/// Within which an army spreads out into its soldiers, and gathers again.
constexpr double SPREADS = 0.5;

double length_of(const Report& report) {
    return static_cast<double>(report.battle->replay.frames.size()) + LOOK;
}

}  // namespace

MapFights::MapFights(const MapStage& stage, GameState& game, MapArmies& armies, const std::vector<Id>& chosen)
    : stage_(stage),
      game_(game),
      armies_(armies),
      fields_(stage.land),
      chosen_(chosen),
      fx_(stage.places),
      ground_(&stage.layers.fights),
      signs_(&stage.layers.signs) {
    added_ = game.report_added.connect([this](const Report& report) { hear_report(report); });
    at_wall_ = game.wall_fight.connect([this](const Report& report) { hear_wall(report); });
}

/// Who fights soon sees the first blow without a halt.
void MapFights::work() {
    if (!has_figures_ && map_pictures::ready() && is_fight_near()) has_figures_ = !prepare_figures();
}

bool MapFights::is_fight_near() const {
    return !game_.marches.empty() || !game_.incoming.empty() || !stage_.host.fights().empty();
}

void MapFights::update(const MapFrame& frame) {
    ground_.clear();
    trees_.clear();
    signs_.clear();
    t_ = frame.t;
    std::erase_if(all_, [&](const auto& one) { return frame.t - one.second.seen_at > 1; });
    if (replay_ && !replayed()) replay_.reset();
    if (frame.is_far() || !frame.has_pictures) return;
    if (is_fight_near()) fx_.warm(frame.zoom);
    if (stage_.trials.fights) stage_.trials.fights->clear(), fx_.wall_gaps.emplace();
    fx_.begin({.t = frame.t,
               .zoom = frame.zoom,
               .fx_low = frame.fx_low,
               .result_card = stage_.host.shows_result()});
    for (const March& march : game_.marches)
        if (march.phase == MarchPhase::fight && march.fight) draw_own(march, frame);
    for (const FightView& fight : stage_.host.fights())
        if (!fight.frames.empty() && battle_views::seconds_of(fight, frame.now) >= 0)
            draw_others(fight, frame);
    for (const Report* const report : beside_replay())
        if (frame.view.grown(NEAR_SCREEN).contains(place_of(*report) * stage_.land.tile))
            draw_former(*report, static_cast<double>(report->time), frame);
    if (replay_) draw_replay(frame);
    fx_.end(signs_);
    draw_outcome(frame);
}

const Fight& MapFights::played(const March& march, double now) {
    const Fight& kept = *march.fight;
    Played& shown = all_[march.id];
    if (shown.start != kept.start || shown.end != kept.end || shown.base != kept.state.t ||
        shown.joined != kept.joined.size())
        shown = {.start = kept.start,
                 .end = kept.end,
                 .base = kept.state.t,
                 .joined = kept.joined.size(),
                 .fight = kept};
    rules::play_until(shown.fight, static_cast<std::int64_t>(now) + 1);
    return shown.fight;
}

void MapFights::draw_own(const March& march, const MapFrame& frame) {
    const Vec2 at = march.fight->pos * stage_.land.tile;
    const Fight& fight = played(march, frame.now);
    all_[march.id].seen_at = frame.t;
    if (const auto& field = fight.field_battle) {
        const FieldSoldiers* const soldiers = armies_.soldiers({}, march.id);
        BattleView view =
            battle_views::running(stage_.land, fight, frame.now, soldiers ? soldiers->count() : 0);
        battle_views::in_field(view, stage_.land, fight);
        const Vec2 place = field_of_[march.id] = fields_.of(fight.pos, fight.slots, fight.ring);
        return draw_field(place, std::move(view), {{{Id(), march.id}, {field->uid, field->march}}}, frame);
    }
    if (!frame.view.grown(NEAR_SCREEN).contains(at)) return;
    drawn_at_ = frames::now();
    if (std::ranges::find(chosen_, march.id) != chosen_.end()) {
        constexpr Colour CHOSEN{1, 0.85F, 0.3F, 0.9F};
        ground_.draw_set_transform(armies_.place(march) * stage_.land.tile + Vec2{0, 14}, 0, {1, 0.5});
        ground_.draw_ring({}, 62 * (1 + 0.06 * math::sin(5 * frame.t)), CHOSEN, 5);
        ground_.draw_set_transform({});
    }
    draw_around(at, battle_views::running(stage_.land, fight, frame.now));
    draw_gathered(1 - (frame.now - static_cast<double>(fight.start)) / SPREADS);
}

void MapFights::draw_around(Vec2 at, const BattleView& view) {
    fx_.draw(ground_, at, view);
    trace(at, view);
}

void MapFights::trace(Vec2 at, const BattleView& view) {
    if (!stage_.trials.fights) return;
    stage_.trials.fights->push_back(
        {at / stage_.land.tile, view.enemy.name, std::exchange(*fx_.wall_gaps, {})});
}

/// The player's armies where their soldiers stand, visible by that share; to the same share they are on their
/// way to where they go on.
void MapFights::draw_gathered(double share, std::optional<Vec2> onward) {
    constexpr double SIZE = 120;
    if (share <= 0 || share > 1) return;
    const Texture army = map_picture("army_" + std::string(name_of(game_.race)));
    const Colour tint = WHITE.with_alpha(static_cast<float>(share));
    for (const BattleSquad& squad : fx_.last_squads) {
        const Vec2 at = squad.place.lerp(onward.value_or(squad.place), share);
        const Rect area = Rect::sized(at.x - 60, at.y - 88, SIZE, SIZE);
        ground_.draw_texture_rect(
            army, squad.dir.x > 0 ? Rect{area.right, area.top, area.left, area.bottom} : area, false, tint);
    }
}

void MapFights::draw_others(const FightView& fight, const MapFrame& frame) {
    const Vec2 at = fight.pos * stage_.land.tile;
    if (!frame.view.grown(NEAR_SCREEN).contains(at)) return;
    drawn_at_ = frames::now();
    BattleView view = battle_views::of_others(stage_.land, fight, frame.now, frame.zoom);
    if (!fight.in_field) return draw_around(at, view);
    battle_views::in_field(view, stage_.land, fight);
    std::array<std::pair<Id, Id>, 2> sides;
    for (std::size_t i = 0; i < std::min(sides.size(), fight.army_marches.size()); ++i) {
        const std::string_view army = fight.army_marches[i];
        const std::size_t colon = army.find(':');
        const auto uid = Id::known(army.substr(0, colon));
        const auto march = colon < army.size() ? Id::known(army.substr(colon + 1)) : std::nullopt;
        if (uid && march) sides[i] = {*uid, *march};
    }
    draw_field(fields_.of(fight.pos, fight.slots, fight.ring), std::move(view), sides, frame);
}

/// Both sides remember their soldiers: as those they go on afterwards.
void MapFights::draw_field(Vec2 place, BattleView view, std::array<std::pair<Id, Id>, 2> sides,
                           const MapFrame& frame) {
    const double tile = stage_.land.tile;
    drawn_at_ = frames::now();
    fx_.draw_field(ground_, place * tile, {1, 0}, view);
    trace(place * tile, view);
    std::vector<TreeCover::Body> bodies;
    for (std::size_t i = 0; i < sides.size(); ++i) {
        const BattleFx::FieldSide& side = fx_.last_field[i];
        add_bodies(bodies, side.figs);
        if (!sides[i].second.empty() && !side.figs.empty())
            armies_.fight(sides[i].first, sides[i].second, side.mid / tile,
                          FieldSoldiers(side.figs, side.mid, side.n0, side.n, frame.t));
    }
    stage_.trees.count(stage_.trees.draw(trees_.emplace_back(&ground_), bodies).pieces);
}

/// "Победа" rises over the place for a moment.
void MapFights::draw_outcome(const MapFrame& frame) {
    constexpr double LASTS = 1.2, COMES = 0.15, GOES = 0.5, SIZE = 64, ABOVE = 150;
    if (!outcome_) return;
    const double age = frame.t - outcome_->since, pixel = 1 / std::max(frame.zoom, 0.05);
    if (age >= LASTS) return outcome_.reset();
    const auto alpha =
        static_cast<float>(math::clamp(age / COMES, 0, 1) * math::clamp((LASTS - age) / GOES, 0, 1));
    const std::string_view text = outcome_->win ? "Победа" : "Поражение";
    const Colour colour = outcome_->win ? Colour{1, 0.85F, 0.35F} : Colour{1, 0.4F, 0.35F};
    const double scale = pixel * (1 + 0.12 * age);
    const Vec2 left{-UI::font_title.width(text, SIZE) / 2, 0};
    signs_.draw_set_transform(outcome_->at * stage_.land.tile - Vec2{0, ABOVE * pixel}, 0, {scale, scale});
    signs_.draw_string_outline(UI::font_title, left, text, Item::Align::LEFT, -1, SIZE, SIZE / 4,
                               BLACK.with_alpha(0.85F * alpha));
    signs_.draw_string(UI::font_title, left, text, Item::Align::LEFT, -1, SIZE, colour.with_alpha(alpha));
    signs_.draw_set_transform({});
}

std::vector<Vec2> MapFights::in_field() {
    std::vector<Vec2> places;
    for (const March& march : game_.marches)
        if (march.phase == MarchPhase::fight && march.fight && march.fight->field_battle)
            places.push_back(fields_.of(march.fight->pos, march.fight->slots, march.fight->ring));
    for (const FightView& fight : stage_.host.fights())
        if (fight.in_field) places.push_back(fields_.of(fight.pos, fight.slots, fight.ring));
    return places;
}

// Former fights.

const Report* MapFights::replayed() const {
    if (!replay_) return nullptr;
    const auto report = std::ranges::find(game_.reports, replay_->report, &Report::id);
    if (report == game_.reports.end() || !report->battle || report->battle->replay.empty()) return nullptr;
    const double seconds = game_.sys_time() - replay_->start;
    return seconds <= length_of(*report) ? &*report : nullptr;
}

Vec2 MapFights::place_of(const Report& report) const { return report.pos.value_or(game_.home_pos()); }

void MapFights::draw_former(const Report& report, double start, const MapFrame& frame) {
    drawn_at_ = frames::now();
    draw_around(place_of(report) * stage_.land.tile,
                battle_views::former(stage_.land, report, frame.now - start, frame.zoom));
}

void MapFights::draw_replay(const MapFrame& frame) {
    const Report& report = *replayed();
    draw_former(report, replay_->start, frame);
    if (const March* const army = rules::march_by_id(game_, replayed_march()))
        draw_gathered(1 - (replay_->start + length_of(report) - frame.now) / SPREADS,
                      armies_.place(*army) * stage_.land.tile);
}

bool MapFights::play(Id id) {
    replay_ = Replay{id, game_.sys_time(), Replay::Why::asked};
    if (replayed()) return true;
    replay_.reset();
    return false;
}

void MapFights::hear_report(const Report& report) {
    constexpr double SIGHT = 6;
    if (report.kind == ReportKind::field && report.battle)
        if (const auto field = field_of_.find(report.battle->march); field != field_of_.end()) {
            outcome_ = Outcome{field->second, report.win, t_};
            field_of_.erase(field);
        }
    if (report.hold_until > 0 || !report.battle || report.battle->replay.empty() || !report.pos || replay_ ||
        report.kind == ReportKind::field)
        return;
    const double now = game_.sys_time();
    if (report.battle->live) {
        rules::reveal(game_, *report.pos, SIGHT);
        replay_ = Replay{report.id, now, Replay::Why::live};
    } else if (report.side == ReportSide::attack) {
        const auto last = static_cast<double>(report.battle->replay.frames.size()) - 1;
        replay_ = Replay{report.id, now - last, Replay::Why::after};
    }
}

void MapFights::hear_wall(const Report& report) {
    if (!game_.is_offline() || !report.battle || report.battle->replay.empty()) return;
    if (replay_ && replay_->why == Replay::Why::live && replayed()) return;
    replay_ = Replay{report.id, static_cast<double>(report.time), Replay::Why::wall};
}

std::optional<KingdomMap::Replay> MapFights::shown_replay() const {
    const Report* const report = replayed();
    if (!report || replay_->why != Replay::Why::asked) return {};
    const int last = static_cast<int>(report->battle->replay.frames.size()) - 1;
    const int second = math::to_int(game_.sys_time() - replay_->start);
    return KingdomMap::Replay{report->id, report->target, math::clamp(second, 0, last), last};
}

Id MapFights::replayed_march() const {
    const Report* const report = replayed();
    const bool is_fresh = report && (replay_->why == Replay::Why::live || replay_->why == Replay::Why::after);
    return is_fresh ? report->battle->march : Id();
}

std::vector<const Report*> MapFights::beside_replay() const {
    std::vector<const Report*> fights;
    for (const March& march : game_.marches)
        if (const Report* const report = rules::watched_fight(game_, march); report && report != replayed())
            fights.push_back(report);
    return fights;
}

bool MapFights::has(const OtherMarch& army) const {
    const Report* const report = replay_ && replay_->why == Replay::Why::live ? replayed() : nullptr;
    if (report && report->battle->outer == SideKey::b && report->battle->enemy.name == army.name &&
        std::ranges::count(report->battle->slots, army.id, &FightSlot::march) > 0)
        return true;
    const std::string key = march_key(army);
    return std::ranges::any_of(stage_.host.fights(), [&](const FightView& fight) {
        return battle_views::seconds_of(fight, game_.sys_time()) >= 0 &&
               ((fight.uid == army.uid && std::ranges::count(fight.marches, army.id) > 0) ||
                std::ranges::count(fight.army_marches, key) > 0);
    });
}

std::optional<Vec2> MapFights::replay_place() const {
    const Report* const report = replayed();
    if (!report || replay_->why == Replay::Why::wall) return {};
    return place_of(*report);
}

std::vector<Id> MapFights::fought() const {
    std::vector<Id> objects;
    for (const March& march : game_.marches)
        if (march.phase == MarchPhase::fight && march.fight) objects.push_back(march.fight->target.object);
    for (const FightView& fight : stage_.host.fights())
        if (battle_views::seconds_of(fight, game_.sys_time()) >= 0) objects.push_back(fight.target.object);
    for (const Report* const report : beside_replay()) objects.push_back(report->target_id);
    if (const Report* const report = replayed()) objects.push_back(report->target_id);
    return objects;
}

std::vector<Id> MapFights::undecided() const {
    std::vector<Id> objects;
    for (const March& march : game_.marches)
        if (march.phase == MarchPhase::fight && march.fight) objects.push_back(march.fight->target.object);
    for (const Report* const fight : beside_replay()) objects.push_back(fight->target_id);
    const Report* const report = replayed();
    if (!report) return objects;
    // Whom he didn't beat still stands there at the end.
    const bool stays = report->side == ReportSide::attack && !report->win;
    if (stays || game_.sys_time() - replay_->start < length_of(*report) - LOOK - 1)
        objects.push_back(report->target_id);
    return objects;
}

bool MapFights::is_at_home() const {
    if (const Report* const report = replayed(); report && report->battle->outer == SideKey::b) return true;
    return rules::wall_end_of(stage_.host.fights(), game_.uid, game_.sys_time()) > 0;
}

double MapFights::raid_fire() const {
    const Report* const report = replayed();
    return report && replay_->why == Replay::Why::wall && report->battle->why == BattleEnd::empty ? 1 : 0;
}

bool MapFights::is_seen() const {
    constexpr double SINCE = 1.5;
    return frames::now() - drawn_at_ < SINCE;
}

double MapFights::take_shake(double seconds) {
    constexpr double FADES = 3.5, LEAST = 0.01;
    const double strength = fx_.shake;
    fx_.shake = std::max(0.0, fx_.shake - FADES * seconds);
    return strength > LEAST ? strength : 0;
}
