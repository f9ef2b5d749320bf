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

MapScenery::MapScenery(const MapStage& stage)
    : land_(stage.land), props_(land_), item_(&stage.layers.scenery) {
    if (land_.is_ring) scree_pieces_ = ridges::scree(land_, scree_);
}

void MapScenery::update(const MapFrame& frame) {
    item_.set_visible(!frame.is_far());
    if (frame.is_far() || !frame.has_pictures) return;
    if (const bool now = frame.paint; std::exchange(is_painted_, now) != now) {
        strips_.clear();
        done_ = 0;
        scree_pieces_.clear();  // painted ground has its own
        if (land_.is_ring && !is_painted_) scree_pieces_ = ridges::scree(land_, scree_);
    }
    const Window seen = window_of(frame.view);
    if (std::exchange(window_, seen) != seen) done_ = 0;  // also when this frame's time is not enough for it
    if (done_ == frame.world) return;
    const double end = clocks::steady() + WORK;
    for (int row = window_.first.row; row <= window_.last.row; ++row)
        for (int column = window_.first.column; column <= window_.last.column; ++column)
            if (refresh({column, row}, frame.world) && clocks::steady() > end) return;
    done_ = frame.world;
    forget_far_ones();
}

/// Large pictures reach into sight from strips that lie beside it.
MapScenery::Window MapScenery::window_of(const Rect& view) const {
    constexpr double REACH = 5;
    const double side = land_.kingdom.size();
    const auto place = [&](double pixels, double more, int size) {
        return static_cast<int>(math::clamp(pixels / land_.tile + more, 0, side) / size);
    };
    return {{place(view.left, -REACH, WIDTH), place(view.top, -REACH, HEIGHT)},
            {place(view.right, REACH, WIDTH), place(view.bottom, REACH, HEIGHT)}};
}

ridges::Part MapScenery::part() const { return is_painted_ ? ridges::Part::wall : ridges::Part::all; }

Rect MapScenery::area_of(Place place) const {
    return Rect::sized(place.column * WIDTH, place.row * HEIGHT, WIDTH, HEIGHT);
}

bool MapScenery::refresh(Place place, std::uint64_t world) {
    const auto [found, is_new] = strips_.try_emplace(place);
    Strip& strip = found->second;
    if (is_new) {
        strip.shadows.set_parent(&shadows_);
        strip.pictures.set_parent(&pictures_);
        strip.pictures.set_order(place.row * 100 + place.column);
    }
    if (strip.checked == world) return false;
    strip.checked = world;
    const std::uint64_t room = props_.room_in(area_of(place));
    if (!is_new && strip.room == room) return false;
    strip.room = room;
    record(place, strip);
    return true;
}

void MapScenery::record(Place place, Strip& strip) {
    standing_.clear();
    const Rect area = area_of(place);
    if (land_.is_ring) ridges::add_mountains(land_, part(), area, standing_);
    if (!is_painted_) {
        props_.add(area, standing_);
        beach::add_growth(land_, area, standing_);
    }

    strip.shadows.clear();
    standing::draw_shadows(strip.shadows, standing_);
    strip.pictures.clear();
    standing::draw_pictures(strip.pictures, standing_);
}

void MapScenery::forget_far_ones() {
    const auto most = static_cast<std::size_t>(std::max(2 * window_.count(), MOST_STRIPS));
    if (strips_.size() > most)
        std::erase_if(strips_, [this](const auto& one) { return !window_.holds(one.first); });
}
