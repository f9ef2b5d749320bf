#include "mapview/home.h"

#include "content/game.h"
#include "content/races.h"
#include "game/march/position.h"
#include "kit/gfx_textures.h"
#include "mapview/city_states.h"
#include "mapview/labels.h"
#include "mapview/object_look.h"
#include "mapview/pictures.h"
#include "mapview/seats.h"
#include "mapview/standing.h"
#include "nav/city_wall.h"

namespace {

/// At which its picture is recorded.
constexpr double SIDE = 100;
constexpr double RAISED = 0.04;  ///< so much its middle lies above its place, in shares of its size

void draw_soft(Item& item, Vec2 middle, Vec2 half, const Colour& colour) {
    item.draw_texture_rect(Gfx::soft(), Rect::around(middle - half, middle + half), false, colour);
}

}  // namespace

MapHome::MapHome(const MapStage& stage, const CityMove& move)
    : stage_(stage),
      move_(move),
      picture_(town_picture(stage.land.game.race)),
      leaving_(&stage.layers.states),
      landing_(&stage.layers.states) {}

void MapHome::record() {
    is_recorded_ = true;
    const MapLand& land = stage_.land;
    const Vec2 home = land.game.home_pos();
    const CityPicture wall = city_wall::city_spr_at(land.kingdom, home, home, land.game.race);
    foot_ = (city_wall::front_line(wall) - home.y) * land.tile / size(1);
    const Vec2 middle{0, -(foot_ + RAISED) * SIDE};
    city_.clear();
    shadow_.reset();
    if (is_painted_) {
        shadow_.emplace(city_, shaded_area(picture_, middle, SIDE));
        draw_cast_shadow(shadow_->ground(), picture_, middle, SIDE, 1);
    } else {
        const Standing one = standing::around(picture_, middle, SIDE, 0.35F);
        standing::draw_shadows(city_, {&one, 1});
    }
    city_.draw_texture_rect(picture_, Rect::around(middle, middle).grown(SIDE / 2));
}

void MapHome::update(const MapFrame& frame) {
    if (!picture_) return;
    if (const bool now = frame.paint; std::exchange(is_painted_, now) != now) is_recorded_ = false;
    if (!is_recorded_) record();
    const Vec2 home = stage_.land.game.home_pos() * stage_.land.tile;
    const double size = MapHome::size(frame.zoom), age = frame.now - move_.started_at;
    const bool moves = age >= 0 && age < CityMove::OUT + CityMove::LAND + CityMove::DUST;
    const double landed = moves ? math::clamp((age - CityMove::OUT) / CityMove::LAND, 0, 1) : 1;

    if (Item* const layer = frame.is_far() ? &stage_.layers.home : &stage_.layers.objects;
        std::exchange(stands_on_, layer) != layer)
        city_.set_parent(layer);
    const double drawn = size * (0.7 + 0.3 * landed);
    city_.set_position(home + Vec2{0, foot_ * drawn});
    city_.set_scale(drawn / SIDE);
    const double fire = frame.is_far() ? 0 : home_fire(stage_.land.game, frame);
    const float light = static_cast<float>(math::lerp(1, FIRE_DARK, fire));
    city_.set_own_tint({light, light, light});
    city_.set_tint(WHITE.with_alpha(static_cast<float>(landed)));
    if (shadow_) shadow_->update(city_, stage_.trees);

    leaving_.clear();
    landing_.clear();
    if (moves) draw_leaving(age, size);
    if (moves && age >= CityMove::OUT) draw_landing(age - CityMove::OUT, home, size);

    if (frame.is_new && !frame.is_raided) add_label(frame, home, size);
}

/// Armies before the gate stand where it would be read.
void MapHome::add_label(const MapFrame& frame, Vec2 home, double size) {
    const MapLabels::Text label{.key = MapLabels::key_of({}, 1),
                                .at = home + Vec2{0, 0.49 * size},
                                .text = data().races[stage_.land.game.race].city,
                                .size = frame.label_size() + 4,
                                .colour = Colour::hex("ffe7a8"),
                                .priority = 6};
    const double half = MapLabels::width(label.text, label.size) / 2, tile = stage_.land.tile;
    const Rect area{label.at.x - half, label.at.y - label.size, label.at.x + half, label.at.y};
    const Rect squad = data().game.kingdom.city_edge.squad;
    for (const March& march : stage_.land.game.marches) {
        const Vec2 at = rules::march_pos(stage_.land.game, march, frame.now);
        const Rect soldiers{(at.x + squad.left) * tile, (at.y + squad.top) * tile,
                            (at.x + squad.right) * tile, (at.y + squad.bottom) * tile};
        if (!frame.is_far() && soldiers.overlaps(area)) return;
    }
    stage_.labels.add(label);
}

/// It spins away in a whirl of dust.
void MapHome::draw_leaving(double age, double size) {
    constexpr double DUST_GONE = 1.4;
    const double share = math::clamp(age / CityMove::OUT, 0, 1);
    if (age > DUST_GONE) return;
    const Vec2 place = move_.from * stage_.land.tile;
    const double fades = math::clamp((DUST_GONE - age) / (DUST_GONE - CityMove::OUT), 0, 1);
    for (int i = 0; i < 4; ++i) {
        const Vec2 way = Vec2::at_angle(7 * age + i * math::TAU / 4) * size * (0.45 - 0.25 * share);
        draw_soft(leaving_, place + Vec2{way.x, way.y / 2 - 0.1 * size}, Vec2{0.3, 0.3} * size,
                  {0.78F, 0.7F, 0.56F, static_cast<float>(0.55 * fades)});
    }
    if (share >= 1) return;
    const double side = size * (1 - 0.6 * share);
    leaving_.draw_set_transform(place, 4 * age * share);
    leaving_.draw_texture_rect(picture_, Rect::around({}, {}).grown(side / 2), false,
                               WHITE.with_alpha(static_cast<float>(1 - share)));
    leaving_.draw_set_transform({});
}

/// A flash, and dust that spreads over the ground.
void MapHome::draw_landing(double since, Vec2 home, double size) {
    constexpr double FLASH = 0.2, SPREADS = 1.2;
    if (since < FLASH)
        draw_soft(landing_, home, Vec2{0.7, 0.7} * size,
                  WHITE.with_alpha(static_cast<float>(0.8 * (1 - since / FLASH))));
    const double share = math::clamp(since / SPREADS, 0, 1), radius = std::max(1.0, 1.2 * size * share);
    const Colour dust{0.8F, 0.72F, 0.58F, static_cast<float>(0.6 * (1 - share))};
    landing_.draw_set_transform(home + Vec2{0, 0.3 * size}, 0, {1, 0.5});
    draw_soft(landing_, {}, {radius, radius}, dust);
    landing_.draw_ring({}, radius, dust, std::max(6.0, 0.05 * size));
    landing_.draw_set_transform({});
}
