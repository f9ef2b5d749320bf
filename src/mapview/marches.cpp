#include "mapview/marches.h"

#include "game/city/sight.h"
#include "game/city/troops.h"
#include "game/march/fight_places.h"
#include "game/march/marches.h"
#include "game/march/position.h"
#include "game/march/refusals.h"
#include "game/march/reports.h"
#include "mapview/army_signs.h"
#include "mapview/colours.h"
#include "mapview/host.h"
#include "mapview/labels.h"
#include "mapview/lines.h"
#include "mapview/object_size.h"
#include "mapview/pictures.h"
#include "mapview/tree_cover.h"
#include "nav/city_wall.h"
#include "nav/fight_spot.h"

namespace {

constexpr double BESIDE_REPLAY = 5;       ///< cells
constexpr double OWN = 120, OTHER = 104;  ///< how large soldiers are drawn
constexpr double BEFORE_ARMY = 0.35;      ///< where its way begins to be drawn, in shares of its size
constexpr double SHADOW = 0.38;           ///< the radius of its shadow, in shares of that,
constexpr double SHADOW_BELOW = 4;        ///< and how far below its feet that lies
constexpr Colour CHOSEN{1, 0.85F, 0.3F, 0.95F}, GOES_HOME{0.55F, 0.9F, 1, 0.9F},
    GOES_OUT{0.6F, 1, 0.6F, 0.95F}, ENEMY_WAY{1, 0.35F, 0.3F, 0.9F}, ALLY_WAY{0.5F, 0.78F, 1, 0.85F};

std::uint64_t key_of(const OtherMarch& march) {
    constexpr std::uint64_t OTHERS = std::uint64_t{1} << 63;  // no label has such a key
    return OTHERS | ((std::uint64_t{march.uid.number()} << 31) ^ march.id.number());
}

bool is_fighting(MarchPhase phase) { return phase == MarchPhase::fight || phase == MarchPhase::fight_join; }

/// Ways are as broad and as coarse as they look on the screen, from afar too.
lines::Dashes dashes(const Colour& colour, double width, double length, double zoom) {
    return {colour, std::max(width, 3.5 / zoom), std::max(length, 13 / zoom)};
}

/// What of its way lies beyond the army itself.
std::vector<Vec2> ahead(std::span<const Vec2> way, double distance) {
    std::vector<Vec2> rest{geometry::point_along(way, distance)};
    double passed = 0;
    for (std::size_t i = 1; i < way.size(); ++i) {
        passed += way[i - 1].distance(way[i]);
        if (passed > distance) rest.push_back(way[i]);
    }
    return rest;
}

/// What covers its common picture, and the shadow before it.
TreeCover::Body body_at(Vec2 feet, double size) {
    constexpr double SOFT_EDGE = 1;
    const double below = SHADOW_BELOW + SHADOW / 2 * size + SOFT_EDGE;
    return {Rect{-0.5 * size, -0.9 * size, 0.5 * size, below}.moved(feet), feet.y};
}

/// How an army walks, the player's own or another's.
template <class Army>
Walk walk_of(const Army& march, Vec2 cell, double now, Id uid, Id alliance) {
    Walk walk{.at = cell, .phase = march.phase, .now = now, .uid = uid, .alliance = alliance};
    if (march.phase == MarchPhase::back)
        walk.way = march.back_path;
    else if (march.phase == MarchPhase::out)
        walk.way = march.path;
    const bool is_back = march.phase == MarchPhase::back;
    walk.start = static_cast<double>(is_back ? march.back_start : march.start);
    walk.end = static_cast<double>(is_back ? march.back_end : march.arrive);
    return walk;
}

}  // namespace

MapMarches::MapMarches(const MapStage& stage, MapArmies& armies, const MapFights& fights,
                       const std::vector<Id>& chosen, MapGates& gates)
    : stage_(stage),
      armies_(armies),
      fights_(fights),
      chosen_(chosen),
      gates_(gates),
      ways_(&stage.layers.marches),
      crowd_(&stage.layers.marches),
      dots_(&stage.layers.marches) {
    crowd_.set_sorted_by_y(true);
}

void MapMarches::update(const MapFrame& frame) {
    ways_.clear();
    dots_.clear();
    if (!frame.has_pictures) return;
    if (std::exchange(ground_, frame.paint) != frame.paint) all_.clear();  // the gates are others now
    ++frame_number_;
    for (const March& march : stage_.land.game.marches)
        if (!rules::in_rally_army(march)) show_own(march, frame);
    for (const OtherMarch& march : stage_.host.others())
        if ((march.map == MapName::war) == stage_.land.is_war) show_other(march, frame);
    std::erase_if(all_, [this](const auto& one) { return one.second.frame != frame_number_; });
}

void MapMarches::show_own(const March& march, const MapFrame& frame) {
    const bool is_in_fight =
        march.phase == MarchPhase::fight_join || (march.phase == MarchPhase::fight && march.fight);
    const GameState& game = stage_.land.game;
    const bool is_watched = march.id == fights_.replayed_march() || rules::watched_fight(game, march);
    if (!frame.is_far() && (is_in_fight || is_watched)) return;
    const Vec2 cell = armies_.place(march);
    const bool is_back = march.phase == MarchPhase::back, walks = is_back || march.phase == MarchPhase::out;
    Seen army{.key = MapLabels::key_of(march.id, 6),
              .at = cell * stage_.land.tile,
              .way = armies_.way_left(march),
              .phase = march.phase,
              .kind = march.kind,
              .is_own = true,
              .is_selected = std::ranges::find(chosen_, march.id) != chosen_.end(),
              .size = OWN,
              .soldiers = armies_.soldiers({}, march.id),
              .n = army_size(march.troops),
              .walks_over = armies_.walks_over({}, march.id)};
    for (Vec2& point : army.way) point *= stage_.land.tile;
    Walk walk = walk_of(march, cell, frame.now, game.uid, game.alliance);
    walk.least = stage_.trials.least_at_home;
    army.near = near_city(stage_.land, walk, frame.zoom);
    if (walks) draw_own_way(march, army, frame);
    if (frame.is_far() && march.kind != MarchKind::scout && march.kind != MarchKind::cart)
        return draw_dot(army, army.is_selected ? Colour::hex("ffd65a") : race_colour(game.race), 8, frame);
    army.squads = squads_around(march);
    show(army, frame, [&] {
        const double n = army.soldiers ? army.soldiers->shown_number(army.n, frame.t) : army.n;
        return army_look(game, march, n, army.is_selected);
    });
}

void MapMarches::draw_own_way(const March& march, const Seen& army, const MapFrame& frame) {
    const bool is_back = march.phase == MarchPhase::back;
    Colour colour = army.is_selected ? CHOSEN : is_back ? GOES_HOME : GOES_OUT;
    if (is_back && !army.is_selected) colour = colour.faded(static_cast<float>(army.near.alpha));
    // Behind the city the rest of its way would lie over the soldiers.
    if (army.way.size() < 2 || (is_back && army.near.is_behind)) return;
    lines::draw_way(ways_, ahead(army.way, BEFORE_ARMY * army.size), dashes(colour, 6, 22, frame.zoom),
                    frame.view);
    if (!is_back) draw_aim(march, army, colour, frame);
}

/// Where its way ends. A band goes on walking meanwhile.
void MapMarches::draw_aim(const March& march, const Seen& army, const Colour& colour, const MapFrame& frame) {
    constexpr Colour BAND{1, 0.3F, 0.25F, 0.7F};
    constexpr double BAND_RADIUS = 55;
    const Vec2 end = army.way.back();
    const MapObject* const target = stage_.land.kingdom.objects.find(march.target.object);
    if (!target || target->kind != ObjectKind::roam || march.kind != MarchKind::attack)
        return ways_.draw_ring(end, 16, colour, 4);
    const Vec2 band = target->position_at(frame.now) * stage_.land.tile;
    ways_.draw_dashed_line(end, band, BAND, 2 / std::max(frame.zoom, 0.3), 14);
    ways_.draw_ring(band, BAND_RADIUS, BAND, 4);
}

void MapMarches::show_other(const OtherMarch& march, const MapFrame& frame) {
    const Vec2 cell = armies_.place(march), at = cell * stage_.land.tile;
    if (!frame.view.grown(200).contains(at)) return;
    if (!frame.is_far() && (is_fighting(march.phase) || fights_.has(march))) return;
    if (!frame.is_far() && !fights_.replayed_march().empty() &&
        fights_.replay_place().value_or(Vec2{}).distance(cell) < BESIDE_REPLAY)
        return;
    const bool is_enemy = is_hostile(stage_.land, march);
    Seen army{.key = key_of(march),
              .at = at,
              .way = armies_.way_left(march),
              .phase = march.phase,
              .kind = march.kind,
              .tint = is_enemy ? Colour{1, 0.75F, 0.75F} : WHITE,
              .size = OTHER,
              .soldiers = armies_.soldiers(march.uid, march.id),
              .n = static_cast<double>(march.count),
              .walks_over = armies_.walks_over(march.uid, march.id)};
    for (Vec2& point : army.way) point *= stage_.land.tile;
    army.near = near_city(stage_.land,
                          walk_of(march, cell, frame.now - MapArmies::OTHERS_LAG, march.uid, march.alliance),
                          frame.zoom);
    if (army.near.alpha <= 0.01) return;
    const bool is_ally = rules::is_ally(stage_.land.game, march.alliance);
    if (march.phase == MarchPhase::out && army.way.size() > 1) {
        const std::vector<Vec2> way = ahead(army.way, BEFORE_ARMY * army.size);
        if (is_enemy) lines::draw_way(ways_, way, dashes(ENEMY_WAY, 6, 20, frame.zoom), frame.view);
        if (is_ally && march.kind == MarchKind::rally_go)
            lines::draw_way(ways_, way, dashes(ALLY_WAY, 5, 20, frame.zoom), frame.view);
    }
    if (frame.is_far())
        return draw_dot(army,
                        is_enemy  ? Colour{1, 0.3F, 0.25F}
                        : is_ally ? Colour::hex("7fc4ff")
                                  : Colour::hex("f0e0c0"),
                        9, frame);
    show(army, frame, [&] { return army_look(stage_.land, march); });
}

void MapMarches::draw_dot(const Seen& army, const Colour& colour, double radius, const MapFrame& frame) {
    const auto alpha = static_cast<float>(army.near.alpha);
    dots_.draw_circle(army.at, (radius + 3) / frame.zoom, BLACK.with_alpha(0.6F * alpha));
    dots_.draw_circle(army.at, radius / frame.zoom, colour.faded(alpha));
}

/// The squads that go against a behemoth together spread around it on the last part of their way.
std::vector<Vec2> MapMarches::squads_around(const March& march) const {
    const GameState& game = stage_.land.game;
    const bool gathers = march.phase == MarchPhase::out || march.phase == MarchPhase::srv;
    if (march.squads.size() < 2 || !gathers || march.target.empty() || march.kind == MarchKind::rally_go)
        return {};
    const double spread = march.phase == MarchPhase::out
                              ? math::clamp(4 * rules::march_k(march, game.sys_time()) - 3, 0, 1)
                              : 1;
    const MapObject* const target = stage_.land.kingdom.objects.find(march.target.object);
    const ObjectKind kind = target ? target->kind : ObjectKind::boss;
    const std::vector<Vec2> fan =
        fight_spot::fan_dirs(rules::approach_dir(march, march.to), static_cast<int>(march.squads.size()));
    const Vec2 first = fight_spot::on_ring(march.to, kind, fan.front());
    std::vector<Vec2> offsets;
    for (std::size_t i = 1; i < fan.size(); ++i)
        offsets.push_back((fight_spot::on_ring(march.to, kind, fan[i]) - first) *
                          (spread * stage_.land.tile));
    return offsets;
}

template <class LookAt>
void MapMarches::show(const Seen& army, const MapFrame& frame, LookAt look) {
    constexpr double PLATE_FROM = 0.5;
    const bool is_gone = army.near.alpha <= 0.01 && !army.is_selected;
    if (is_gone) return;
    const auto [found, is_new] = all_.try_emplace(army.key);
    Shown& shown = found->second;
    shown.frame = frame_number_;
    if (std::exchange(shown.world, frame.world) != frame.world || is_new) {
        shown.look = look();
        shown.is_recorded = false;
    }
    if (!shown.is_recorded || !army.squads.empty()) record(shown, army);
    place(shown, army, frame);
    if (shown.look.plate.empty()) return;
    if (!frame.is_new) return stage_.labels.move(army.key, army.at - shown.told_at);
    constexpr double UNDER_REPLAY = 4;
    const std::optional<Vec2> replay = fights_.replay_place();
    if (replay && replay->distance(army.at / stage_.land.tile) <= UNDER_REPLAY) return;
    const bool is_readable = army.is_selected || (army.near.alpha >= PLATE_FROM && !army.near.is_on_city);
    if (!is_readable) return;
    shown.told_at = army.at;
    stage_.labels.add(MapLabels::Plate{.key = army.key,
                                       .at = army.at,
                                       .text = shown.look.plate,
                                       .phase = name_of(army.phase),
                                       .strength = shown.look.strength,
                                       .colour = shown.look.side,
                                       .is_selected = army.is_selected,
                                       .priority = shown.look.priority});
}

/// Around the place where its feet stand.
void MapMarches::record(Shown& shown, const Seen& army) {
    const ArmyLook& look = shown.look;
    shown.is_recorded = true;
    shown.ring.set_parent(&shown.item);
    shown.ring.set_behind(true);
    shown.ring.clear();
    if (army.is_selected) {
        shown.ring.draw_set_transform(Vec2{0, 18} - city_wall::feet_of({}) * stage_.land.tile, 0, {1, 0.5});
        shown.ring.draw_ring({}, 70, CHOSEN, 6);
    }
    shown.body.set_parent(&shown.item);
    shown.banner.set_parent(&shown.item);
    shown.item.clear();
    shown.body.clear();
    const Vec2 middle = city_wall::feet_of({}) * -stage_.land.tile;
    if (look.form == ArmyLook::Form::scouts) return draw_scouts(shown.body, middle, look.side);
    if (look.form == ArmyLook::Form::cart) return;
    const Texture soldiers = map_picture("army_" + std::string(name_of(look.race)));
    std::vector<Vec2> squads = army.squads;
    squads.push_back({});
    std::ranges::stable_sort(squads, {}, &Vec2::y);
    if (army.soldiers) return;
    for (const Vec2 squad : squads) {
        const double size = squad == Vec2{} ? army.size : OTHER;
        shown.item.draw_set_transform(squad + Vec2{0, SHADOW_BELOW}, 0, {1, 0.5});
        shown.item.draw_circle({}, SHADOW * size, BLACK.with_alpha(0.25F));
        shown.item.draw_set_transform({});
        const Vec2 corner = squad + middle - Vec2{0.5 * size, 0.735 * size};
        if (soldiers)
            shown.body.draw_texture_rect(soldiers, Rect::sized(corner.x, corner.y, size, size), false,
                                         army.tint);
        else
            shown.body.draw_circle(squad + middle, 22, race_colour(look.race));
    }
}

void MapMarches::place(Shown& shown, const Seen& army, const MapFrame& frame) {
    constexpr double STANDS_WITHIN = 0.05;
    const bool has_way = army.phase == MarchPhase::out || army.phase == MarchPhase::back;
    const bool walks = has_way || army.walks_over.length() > STANDS_WITHIN;
    const bool is_left =
        has_way ? army.way.size() > 1 && army.way[1].x < army.way[0].x : army.walks_over.x < 0;
    const double step = walks ? std::abs(math::sin(7 * frame.t + static_cast<double>(army.key % 7))) * 6 : 0;
    const Vec2 feet = city_wall::feet_of({}) * stage_.land.tile;
    if (Item* const below = &ground_under(army); std::exchange(shown.stands_on, below) != below)
        shown.item.set_parent(below);
    shown.item.set_position(army.at + feet);
    shown.item.set_scale(army.near.scale);
    shown.item.set_tint(WHITE.with_alpha(static_cast<float>(army.near.alpha)));
    shown.body.set_position({0, -step});
    shown.body.set_scale({is_left ? -1.0 : 1.0, 1});

    if (army.soldiers) {
        shown.body.clear();
        shown.body.set_scale(1);
        shown.body.set_position(-feet);
        army.soldiers->draw(shown.body, army.n, !walks ? 0 : is_left ? -1 : 1, army.tint, frame.t);
    }
    if (army.is_selected) shown.ring.set_scale(1 + 0.08 * math::sin(5 * frame.t));
    draw_trees(shown, army, frame);
    // A banner needs no new shape in each frame, and not all of them change theirs in the same one.
    constexpr double SHAPES = 15;  // a second
    const double scale = MapLabels::army_scale(frame.zoom);
    const auto shape = static_cast<std::int64_t>(SHAPES * frame.t + static_cast<double>(army.key % 4) / 4);
    const bool is_hidden = army.near.is_on_city;
    if (shown.shape == shape && shown.scale == scale && shown.is_hidden == is_hidden) return;
    shown.shape = shape;
    shown.scale = scale;
    shown.is_hidden = is_hidden;
    shown.banner.clear();
    if (shown.look.form == ArmyLook::Form::cart)
        draw_cart(shown.banner, -feet, shown.look.race, is_left && army.phase != MarchPhase::back, frame.t);
    else if (shown.look.form == ArmyLook::Form::soldiers && shown.look.has_banner && !is_hidden)
        draw_banner(shown.banner, -feet, shown.look.side, scale, frame.t);
}

/// In the fog nothing else is seen, but armies are.
Item& MapMarches::ground_under(const Seen& army) {
    if (!rules::is_revealed(stage_.land.game, army.at / stage_.land.tile)) return crowd_;
    Item* const at_gate = gates_.room(army.at);
    return at_gate ? *at_gate : stage_.layers.objects;
}

void MapMarches::draw_trees(Shown& shown, const Seen& army, const MapFrame& frame) {
    if (!frame.paint || shown.stands_on == &crowd_) return shown.trees.clear();
    const Vec2 feet = army.at + city_wall::feet_of({}) * stage_.land.tile;
    const double banner = MapLabels::army_scale(frame.zoom);
    std::vector<TreeCover::Body> bodies;
    if (army.soldiers) {
        for (const auto& [area, foot] : army.soldiers->bodies())
            bodies.push_back({area.moved(army.at), foot + army.at.y});
    } else {
        bodies.push_back(body_at(feet, army.size));
        for (const Vec2 squad : army.squads) bodies.push_back(body_at(feet + squad, OTHER));
    }
    if (shown.look.has_banner)
        bodies.push_back({Rect{-45 * banner, -110 * banner, 0, 10 * banner}.moved(feet), feet.y});
    shown.trees.draw(stage_.trees, *shown.stands_on, feet.y, std::move(bodies));
}
