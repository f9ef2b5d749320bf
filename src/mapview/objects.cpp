#include "mapview/objects.h"

#include "base/hash.h"
#include "content/object_traits.h"
#include "effects/boss.h"
#include "game/march/targets.h"
#include "kit/gfx_textures.h"
#include "mapview/badges.h"
#include "mapview/colours.h"
#include "mapview/labels.h"
#include "mapview/object_size.h"
#include "mapview/pictures.h"
#include "mapview/seats.h"
#include "mapview/standing.h"
#include "mapview/trials.h"
#include "nav/city_wall.h"
#include "nav/fight_spot.h"

namespace {

constexpr double BESIDE_SCREEN = 400;   ///< so far a picture, a name or a march's way reaches
constexpr double FOOT = 0.36;           ///< below the middle of a picture, in shares of its size
constexpr float BESIDE_FIELD = 0.3F;    ///< so visible is what would disturb a fight in the open,
constexpr float SOURCE_BESIDE = 0.45F;  ///< and what is gathered or fought for

bool is_source(ObjectKind kind) { return traits_of(kind).has_badge; }

/// Seen from farther away, small places would be lost on painted ground. They grow from their foot.
double growth(const MapObject& object, const MapFrame& frame) {
    return frame.paint && frame.level == 1 && is_source(object.kind) ? 1.3 : 1;
}

/// The first enemies that a player meets.
bool is_watch(const MapObject& object) { return object.sub == "goblin_0"_id; }

/// Trolls and golems breathe; a dragon sleeps in its lair.
bool breathes(const MapObject& object) {
    return object.kind == ObjectKind::boss && object.sub != "dragon"_id && rules::obj_alive(object);
}
bool glows(const MapObject& object) { return object.kind == ObjectKind::mana && rules::obj_alive(object); }

bool can_move(ObjectKind kind) {
    return kind == ObjectKind::roam || kind == ObjectKind::boss || kind == ObjectKind::mana;
}
bool moves(const MapObject& object) {
    return can_move(object.kind) && (object.kind != ObjectKind::mana || rules::obj_alive(object));
}

/// Its feet stand in the item's origin.
void draw_body(Item& item, const Texture& picture, double size) {
    const double scale = size / std::max({1, picture.width(), picture.height()});
    const Vec2 half = picture.size() * (scale / 2);
    item.draw_texture_rect(picture, {-half.x, -2 * half.y, half.x, 0});
}

constexpr Rect BAND{-55, -80, 55, 27};         ///< what the picture of a band covers around its place,
constexpr Rect BAND_SHADOW{-60, 10, 145, 65};  ///< and its shadow on painted ground
constexpr double BAND_STANDS = 21;             ///< so far below its place

}  // namespace

void MapObjectsPainter::update(const MapFrame& frame) {
    if (const bool now = frame.paint; std::exchange(is_painted_, now) != now) all_.clear();
    if (frame.is_far() || !frame.has_pictures) {
        if (std::exchange(is_seen_, false))
            for (auto& [id, shown] : all_) {
                shown.item.set_visible(false);
                shown.trees.reset();
            }
        return;
    }
    is_seen_ = true;
    if (frame.is_new) show_all(frame);
    for (const Id id : moving_) animate(id, frame);
}

void MapObjectsPainter::show_all(const MapFrame& frame) {
    constexpr double WALKS = 16;  // cells
    ++frame_number_;
    moving_.clear();
    const double tile = stage_.land.tile;
    const Rect drawn = frame.view.grown(BESIDE_SCREEN);
    const Rect cells =
        Rect{drawn.left / tile, drawn.top / tile, drawn.right / tile, drawn.bottom / tile}.grown(WALKS);
    for (const MapObject* const object : stage_.objects.in(cells))
        if (drawn.contains(object->position_at(frame.now) * tile)) show(*object, frame);
    std::erase_if(all_, [this](const auto& one) { return one.second.frame != frame_number_; });
}

void MapObjectsPainter::show(const MapObject& object, const MapFrame& frame) {
    switch (object.kind) {
        case ObjectKind::gate:
        case ObjectKind::holy:
        case ObjectKind::shrine:
        case ObjectKind::fort:
            return;  // others draw these
        case ObjectKind::player:
            if (object.uid == stage_.land.game.uid) return;
            break;
        case ObjectKind::roam:
            if (!rules::obj_alive(object) || frame.is_fought(object.id)) return;
            break;
        default:
            break;
    }
    const auto [found, is_new] = all_.try_emplace(object.id);
    Shown& shown = found->second;
    if (is_new || shown.world != frame.world) {
        auto look = object_look(stage_.land.game, object, frame.now);
        if (!look) return;  // its entry goes with this frame
        shown.world = frame.world;
        shown.label = is_source(object.kind) ? "" : object_label(object);
        if (is_new || *look != shown.look) {
            shown.look = std::move(*look);
            shown.foot = foot_of(object, shown.look.size);
            record(object, shown);
        }
        shown.item.set_position(object.at() * stage_.land.tile + Vec2{0, shown.foot});
    }
    shown.frame = frame_number_;
    shown.item.set_visible(true);
    shown.told_at = object.position_at(frame.now);
    const bool is_band = object.kind == ObjectKind::roam;
    const bool steps_back = (is_band || is_source(object.kind)) && frame.is_beside_field(shown.told_at);
    shown.item.set_tint(WHITE.with_alpha(!steps_back ? 1 : is_band ? BESIDE_FIELD : SOURCE_BESIDE));
    shown.item.set_scale(growth(object, frame));
    if (shown.shadow && !is_band) shown.shadow->update(shown.item, stage_.trees);
    if (!shown.look.is_above_fog) {
        add_badge(object, shown, frame);
        if (shown.life && moves(object)) moving_.push_back(object.id);
    }
    add_label(object, shown, frame);
}

/// What lies under it.
void MapObjectsPainter::draw_shadow(Shown& shown, const MapObject& object, const Texture& picture,
                                    Vec2 middle, double size, float alpha) const {
    if (is_painted_) {
        Item& ground = shown.shadow.emplace(shown.item, shaded_area(picture, middle, size)).ground();
        if (object.kind != ObjectKind::roam) draw_seat(ground, stage_.land, object, middle, size);
        return draw_cast_shadow(ground, picture, middle, size, 1);
    }
    const Standing one = standing::around(picture, middle, size, alpha);
    standing::draw_shadows(shown.item, {&one, 1});
}

/// Armies stand before a city where they stand before its walls.
double MapObjectsPainter::foot_of(const MapObject& object, double size) const {
    if (object.kind != ObjectKind::player) return FOOT * size;
    const CityPicture city =
        city_wall::city_spr_at(stage_.land.kingdom, object.at(), std::nullopt, object.race);
    return (city_wall::front_line(city) - object.at().y) * stage_.land.tile;
}

void MapObjectsPainter::record(const MapObject& object, Shown& shown) {
    const ObjectLook& look = shown.look;
    const Vec2 middle{0, -shown.foot};
    Item& item = shown.item;
    item.set_parent(look.is_above_fog ? &stage_.layers.above_fog : &stage_.layers.objects);
    item.set_order(static_cast<int>(hash_of(object.id.text()) >> 1));
    item.clear();
    shown.pose = RESTS;
    shown.life.reset();
    shown.shadow.reset();
    if (can_move(object.kind)) shown.life.emplace(&item).set_behind(glows(object));

    if (look.ground) {
        item.draw_set_transform(middle + Vec2{0, 0.3 * look.size}, 0, {1, 0.5});
        item.draw_circle({}, 0.5 * look.size, *look.ground);
        item.draw_set_transform({});
    }
    if (glows(object))
        shown.life->draw_texture_rect(Gfx::soft(), Rect::around(middle, middle).grown(0.6 * look.size), false,
                                      {0.5F, 0.85F, 1});
    if (object.kind == ObjectKind::roam) {
        draw_shadow(shown, object, look.picture, middle - Vec2{0, 25}, look.size, 0.28F);
        shown.life->draw_texture_rect(look.picture, BAND.moved(middle));
    } else if (breathes(object)) {
        const Texture body = map_picture(std::string(object.sub.text()) + "_0");
        draw_shadow(shown, object, body, middle, look.size, 0.3F);
        draw_body(*shown.life, body, look.size);
        shown.life->set_position({0, (0.45 - FOOT) * look.size});
    } else if (look.picture) {
        if (!look.is_above_fog)
            draw_shadow(shown, object, look.picture, middle, look.size, 0.32F * look.tint.a);
        item.draw_texture_rect(look.picture, Rect::around(middle, middle).grown(look.size / 2), false,
                               look.tint);
    } else {
        item.draw_circle(middle, 0.3 * look.size, Colour::hex("8a1f1a"));
    }
}

void MapObjectsPainter::add_badge(const MapObject& object, const Shown& shown, const MapFrame& frame) {
    const Vec2 at = shown.told_at * stage_.land.tile;
    const double size = shown.look.size;
    const Vec2 foot{0, shown.foot};
    const Vec2 corner = at + foot + (Vec2{0.3, 0.3} * size - foot) * growth(object, frame);
    const bool is_city = object.kind == ObjectKind::player;
    if (!is_city && !rules::obj_alive(object)) return;
    const MapBadges::Badge badge{.level = object.level,
                                 .colour = is_city ? CITY_BADGE : badge_colour(object.kind, object.sub),
                                 .alpha = frame.is_beside_field(shown.told_at) ? BESIDE_FIELD : 1};
    if (is_city)
        stage_.badges.put(object.id, at + Vec2{0.32, 0.22} * size, badge);
    else if (object.kind == ObjectKind::roam) {
        stage_.badges.fit(object.id, at + Vec2{34, 22}, badge);
        stage_.places.take(Rect{BAND.left, BAND.top, BAND.right, 0}.moved(at), FramePlaces::head);
    } else if (object.kind == ObjectKind::mana)
        stage_.badges.fit(object.id, corner, badge);
    else if (is_source(object.kind))
        stage_.badges.put(object.id, corner, badge);
}

void MapObjectsPainter::add_label(const MapObject& object, const Shown& shown, const MapFrame& frame) {
    if (is_watch(object) && rules::obj_alive(object) && !frame.is_fought(object.id) &&
        !shown.look.is_above_fog)
        stage_.labels.add(
            MapLabels::Text{.key = MapLabels::key_of(object.id),
                            .at = object.at() * stage_.land.tile + Vec2{0, shown.look.size / 2 + 8},
                            .text = fight_spot::dozor_label(),
                            .size = frame.label_size(),
                            .colour = Colour::hex("c8f0a0"),
                            .priority = frame.level == 0 ? 6 : 1});
    if (shown.label.empty() || object.kind == ObjectKind::roam) return;
    const bool is_ours = object.kind == ObjectKind::player && !object.alliance.empty() &&
                         object.alliance == stage_.land.game.alliance;
    Colour colour = rules::obj_alive(object) ? WHITE : Colour{0.8F, 0.8F, 0.8F};
    if (shown.look.is_above_fog || object.kind == ObjectKind::player) colour = Colour::hex("ffd9a0");
    if (is_ours && !shown.look.is_above_fog) colour = Colour::hex("bfe0ff");
    const bool matters = shown.look.is_above_fog || object.kind != ObjectKind::flag;
    stage_.labels.add(MapLabels::Text{.key = MapLabels::key_of(object.id),
                                      .at = object.at() * stage_.land.tile + Vec2{0, shown.look.size / 2 + 6},
                                      .text = shown.label,
                                      .size = frame.label_size(),
                                      .colour = colour,
                                      .priority = matters ? 2 : 0});
}

void MapObjectsPainter::animate(Id id, const MapFrame& frame) {
    const MapObject* const object = stage_.objects.find(id);
    const auto found = all_.find(id);
    if (!object || found == all_.end()) return;
    Shown& shown = found->second;
    if (object->kind == ObjectKind::mana) {
        const double glow = 0.5 + 0.5 * math::sin(2 * frame.t + hash_of(id.text()) % 9);
        shown.life->set_tint(WHITE.with_alpha(static_cast<float>(0.25 + 0.2 * glow)));
    } else if (object->kind == ObjectKind::boss) {
        pose(*object, shown, frame);
        const bool rests = shown.pose == RESTS && breathes(*object);
        shown.life->set_scale({1, rests ? 1 + 0.02 * math::sin(2.2 * frame.t) : 1});
    } else {
        const double period = std::max(1, object->period);
        const double angle = object->phase + math::TAU * std::fmod(frame.now, period) / period;
        const Vec2 at = object->position_at(frame.now);
        const Vec2 place = at * stage_.land.tile, feet = place + Vec2{0, FOOT * shown.look.size};
        shown.item.set_position(feet);
        if (frame.paint) {
            if (!shown.trees) shown.trees.emplace();
            const double stands = place.y + BAND_STANDS;
            shown.trees->draw(stage_.trees, stage_.layers.objects, feet.y,
                              {{BAND.moved(place), stands}, {BAND_SHADOW.moved(place), stands}});
        }
        shown.life->set_position({0, -std::abs(math::sin(6 * frame.t + object->phase)) * 4});
        shown.life->set_scale({math::sin(angle) > 0 ? -1.0 : 1.0, 1});
        stage_.badges.move(id, (at - shown.told_at) * stage_.land.tile);
    }
}

/// In a fight it threatens and strikes.
void MapObjectsPainter::pose(const MapObject& object, Shown& shown, const MapFrame& frame) {
    const std::optional<int> tried = stage_.trials.boss_pose;
    const bool fights = rules::obj_alive(object) && (tried ? *tried > 0 : frame.is_fought(object.id));
    const int pose = fights ? tried.value_or(boss_pose(frame.t)) : RESTS;
    if (std::exchange(shown.pose, pose) == pose) return;
    shown.life->clear();
    if (!fights && !breathes(object)) return;
    const double size = object.sub == "dragon"_id ? 1.05 * shown.look.size : shown.look.size;
    draw_body(*shown.life,
              map_picture(std::string(object.sub.text()) + "_" + std::to_string(std::max(0, pose))), size);
}
