#include "mapview/city_states.h"

#include <cmath>
#include <limits>

#include "base/format.h"
#include "content/object_traits.h"
#include "game/city/sight.h"
#include "game/defence/wall.h"
#include "kit/gfx_fire.h"
#include "mapview/army_signs.h"
#include "mapview/home.h"
#include "mapview/host.h"
#include "mapview/labels.h"
#include "mapview/object_look.h"
#include "mapview/object_size.h"
#include "mapview/pictures.h"

namespace {

constexpr double BESIDE_SCREEN = 400;
/// A fire burns down in its last seconds.
double fire_strength(double left) { return math::clamp(left / 15, 0, 1); }

constexpr Gfx::SpotCandidate FIRE_CANDS[] = {{{0.3, 0.62}, 0.24}, {{0.64, 0.58}, 0.2}, {{0.5, 0.42}, 0.16},
                                             {{0.4, 0.72}, 0.18}, {{0.6, 0.7}, 0.18},  {{0.5, 0.6}, 0.2}};

}  // namespace

double home_fire(const GameState& game, const MapFrame& frame) {
    const WallView wall = rules::wall_view(frame.city->wall, rules::wall_max(game), frame.now);
    return std::max(wall.burning() ? fire_strength(wall.burns_for) : 0, frame.raid_fire);
}

MapCityStates::MapCityStates(const MapStage& stage)
    : stage_(stage),
      domes_(&stage.layers.states),
      signs_(&stage.layers.states),
      fire_(&stage.layers.fire),
      far_domes_(&stage.layers.above_fog),
      far_signs_(&stage.layers.above_fog) {
    for (Item* const part : {&far_domes_, &far_signs_}) part->set_order(std::numeric_limits<int>::max());
}

void MapCityStates::update(const MapFrame& frame) {
    for (Item* const part : {&domes_, &signs_, &fire_, &far_domes_, &far_signs_})
        part->set_visible(!frame.is_far());
    if (frame.is_far() || !frame.has_pictures) return;
    if (frame.is_new) {
        for (Item* const part : {&domes_, &signs_, &far_domes_, &far_signs_}) part->clear();
        burning_.clear();
        const Rect drawn = frame.view.grown(BESIDE_SCREEN);
        for (const MapObject* const city : stage_.objects.of(ObjectKind::player))
            if (city->uid != stage_.land.game.uid && drawn.contains(city->at() * stage_.land.tile))
                show_city(*city, frame);
        for (const ObjectKind kind : kinds_with<&ObjectTraits::is_stronghold>)
            for (const MapObject* const object : stage_.objects.of(kind))
                if (object->durability < object->durability_max &&
                    drawn.contains(object->at() * stage_.land.tile))
                    show_damage(*object, frame);
        show_home(frame);
    }
    for (Item* const part : {&domes_, &far_domes_})
        part->set_tint(WHITE.with_alpha(static_cast<float>(0.85 + 0.15 * math::sin(2 * frame.t))));
    fire_.clear();
    for (const Burning& city : burning_) draw_fire(city, frame);
}

void MapCityStates::show_home(const MapFrame& frame) {
    const GameState& game = stage_.land.game;
    const Vec2 at = game.home_pos() * stage_.land.tile;
    const double size = MapHome::size(frame.zoom);
    const HudView& city = *frame.city;
    if (static_cast<double>(city.shield_until) > frame.now)
        draw_dome(domes_, at - Vec2{0, 0.12 * size}, 0.62 * size);
    if (!game.reinf_in.empty())
        draw_reinforcements(signs_, at - Vec2{0.32, 0.3} * size, static_cast<int>(game.reinf_in.size()),
                            MapLabels::army_scale(frame.zoom));
    const WallView wall = rules::wall_view(city.wall, rules::wall_max(game), frame.now);
    if (!wall.full()) {
        const double top = draw_wall(at - Vec2{0, 0.06 * size}, 0.9 * size, frame.zoom,
                                     wall.durability / std::max(1.0, wall.max));
        stage_.labels.add(
            MapLabels::Text{.key = MapLabels::key_of({}, 4),
                            .at = {at.x, top - 4},
                            .text = text::filled("%s / %s", text::fmt(wall.durability), text::fmt(wall.max)),
                            .size = std::floor(std::max(18.0, 16 / frame.zoom)),
                            .colour = WHITE,
                            .priority = 3});
    }
    if (const double fire = home_fire(game, frame); fire > 0)
        burning_.push_back({at - Vec2{0, 0.04 * size}, size, fire, town_picture(game.race)});
}

void MapCityStates::show_city(const MapObject& city, const MapFrame& frame) {
    const Vec2 at = city.at() * stage_.land.tile;
    const double size = object_size(city.kind);
    const bool is_seen = rules::is_revealed(stage_.land.game, city.at());
    if (static_cast<double>(city.shield_until) > frame.now)
        draw_dome(is_seen ? domes_ : far_domes_, at - Vec2{0, 0.05 * size}, 0.58 * size);
    if (!is_seen) return;
    if (city.reinforcements > 0)
        draw_reinforcements(signs_, at - Vec2{0.3, 0.28} * size, city.reinforcements,
                            MapLabels::army_scale(frame.zoom));
    if (city.wall_max <= 0) return;
    const WallState wall{
        .durability = static_cast<int>(city.wall_at > 0 ? city.wall_strength : city.wall_max),
        .at = city.wall_at,
        .burns_until = city.burns_until,
        .hit_from = {}};
    const double now = rules::wall_at(wall, city.wall_max, frame.now);
    if (now < city.wall_max)
        draw_wall(at - Vec2{0, 0.06 * size}, 0.95 * size, frame.zoom, now / city.wall_max);
    if (city_burns(city, frame.now))
        burning_.push_back({at, size, 0.9 * fire_strength(static_cast<double>(city.burns_until) - frame.now),
                            object_picture(city, frame.now)});
}

void MapCityStates::draw_dome(Item& item, Vec2 middle, double radius) {
    constexpr Colour LIGHT{0.45F, 0.8F, 1};
    item.draw_circle(middle, radius, LIGHT.with_alpha(0.2F));
    item.draw_circle(middle, 0.82 * radius, LIGHT.with_alpha(0.08F));
    item.draw_ring(middle, radius, LIGHT.with_alpha(0.95F), 7);
    item.draw_ring(middle, 0.9 * radius, LIGHT.with_alpha(0.35F), 3);
    item.draw_arc(middle - Vec2{0.12, 0.12} * radius, 0.55 * radius, 1.05 * math::PI, 1.5 * math::PI, 16,
                  WHITE.with_alpha(0.6F), 6);
}

void MapCityStates::show_damage(const MapObject& object, const MapFrame& frame) {
    const Vec2 at = object.at() * stage_.land.tile;
    const double size = object_size(object.kind),
                 share = math::clamp(object.durability / std::max(1.0, object.durability_max), 0, 1);
    const double top = draw_bar(
        rules::is_revealed(stage_.land.game, object.at()) ? signs_ : far_signs_, at - Vec2{0, 0.52 * size},
        {std::max(0.7 * size, 120 / frame.zoom), share, Colour::hex(share < 0.5 ? "e8553a" : "e8c23a")},
        frame.zoom);
    stage_.labels.add(MapLabels::Text{.key = MapLabels::key_of(object.id, 4),
                                      .at = {at.x, top - 4},
                                      .text = text::filled("%d%%", math::to_int(math::round(100 * share))),
                                      .size = std::floor(std::max(18.0, 16 / frame.zoom)),
                                      .colour = WHITE,
                                      .priority = 3});
}

double MapCityStates::draw_bar(Item& item, Vec2 place, const Bar& bar, double zoom) {
    const double height = std::max(12.0, 10 / zoom);
    const Rect area = Rect::sized(place.x - bar.width / 2, place.y - height, bar.width, height);
    item.draw_rect(area.grown(3), BLACK.with_alpha(0.7F));
    item.draw_rect({area.left, area.top, area.left + bar.width * bar.share, area.bottom}, bar.colour);
    return area.top;
}

double MapCityStates::draw_wall(Vec2 middle, double size, double zoom, double share) {
    share = math::clamp(share, 0, 1);
    const char* const colour = share >= 0.6 ? "6fbf4a" : share >= 0.3 ? "e8c23a" : "e8553a";
    return draw_bar(signs_, middle - Vec2{0, size / 2},
                    {std::max(0.6 * size, 130 / zoom), share, Colour::hex(colour)}, zoom);
}

void MapCityStates::draw_fire(const Burning& city, const MapFrame& frame) {
    const Rect area = Rect::around(city.middle, city.middle).grown(city.size / 2);
    const auto at = [&](Vec2 share) {
        return Vec2{area.left + share.x * area.width(), area.top + share.y * area.height()};
    };
    // Neighbours don't puff in step.
    Gfx::smoke_column(fire_, at({0.46, 0.12}), city.size, city.strength, frame.t, frame.fx_low ? 3 : 5, 1.6,
                      std::fmod(area.left, 7));
    std::vector<Gfx::FireSpot> spots;
    const std::size_t most = frame.fx_low ? 1 : 3;
    for (const Gfx::SpotCandidate& spot : Gfx::opaque_spots(city.picture, FIRE_CANDS))
        if (spots.size() < most)
            spots.push_back({at(spot.at), spot.width * area.width(), 0.6 * area.height()});
    Gfx::fire(fire_, spots, city.strength, frame.t + std::fmod(area.top, 5), frame.fx_low);
}
