#include "mapview/scenery.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/clock.h"
#include "mapview/beach.h"
#include "mapview/ridges.h"

namespace {

constexpr int WIDTH = 72, HEIGHT = 2;  ///< of a strip, in cells
constexpr double WORK = 0.0025;        ///< seconds in a frame
constexpr int MOST_STRIPS = 400;

}  // namespace

MapScenery::MapScenery(const MapStage& stage) : land(stage.land), props(land), item(&stage.layers.scenery) {
    if (land.is_ring) scree_pieces = ridges::scree(land, scree);
}

void MapScenery::update(const MapFrame& frame) {
    item.set_visible(!frame.is_far());
    if (frame.is_far() || !frame.has_pictures) return;
    if (const bool now = frame.paint; std::exchange(is_painted, now) != now) {
        strips.clear();
        done = 0;
        scree_pieces.clear();  // painted ground has its own
        if (land.is_ring && !is_painted) scree_pieces = ridges::scree(land, scree);
    }
    const Window seen = window_of(frame.view);
    if (std::exchange(window, seen) != seen) done = 0;  // also when this frame's time is not enough for it
    if (done == frame.world) return;
    const double end = clocks::steady() + WORK;
    for (int row = window.first.row; row <= window.last.row; ++row)
        for (int column = window.first.column; column <= window.last.column; ++column)
            if (refresh({column, row}, frame.world) && clocks::steady() > end) return;
    done = frame.world;
    forget_far_ones();
}

/// Large pictures reach into sight from strips that lie beside it.
MapScenery::Window MapScenery::window_of(const Rect& view) const {
    constexpr double REACH = 5;
    const double side = land.kingdom.size();
    const auto place = [&](double pixels, double more, int size) {
        return static_cast<int>(math::clamp(pixels / land.tile + more, 0, side) / size);
    };
    return {{place(view.left, -REACH, WIDTH), place(view.top, -REACH, HEIGHT)},
            {place(view.right, REACH, WIDTH), place(view.bottom, REACH, HEIGHT)}};
}

ridges::Part MapScenery::part() const { return is_painted ? ridges::Part::wall : ridges::Part::all; }

Rect MapScenery::area_of(Place place) const {
    return Rect::sized(place.column * WIDTH, place.row * HEIGHT, WIDTH, HEIGHT);
}

bool MapScenery::refresh(Place place, std::uint64_t world) {
    const auto [found, is_new] = strips.try_emplace(place);
    Strip& strip = found->second;
    if (is_new) {
        strip.shadows.set_parent(&shadows);
        strip.pictures.set_parent(&pictures);
        strip.pictures.set_order(place.row * 100 + place.column);
    }
    if (strip.checked == world) return false;
    strip.checked = world;
    const std::uint64_t room = props.room_in(area_of(place));
    if (!is_new && strip.room == room) return false;
    strip.room = room;
    record(place, strip);
    return true;
}

void MapScenery::record(Place place, Strip& strip) {
    standing.clear();
    const Rect area = area_of(place);
    if (land.is_ring) ridges::add_mountains(land, part(), area, standing);
    if (!is_painted) {
        props.add(area, standing);
        beach::add_growth(land, area, standing);
    }

    strip.shadows.clear();
    standing::draw_shadows(strip.shadows, standing);
    strip.pictures.clear();
    standing::draw_pictures(strip.pictures, standing);
}

void MapScenery::forget_far_ones() {
    const auto most = static_cast<std::size_t>(std::max(2 * window.count(), MOST_STRIPS));
    if (strips.size() > most)
        std::erase_if(strips, [this](const auto& one) { return !window.holds(one.first); });
}
