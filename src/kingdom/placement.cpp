#include "kingdom/placement.h"

#include <algorithm>

#include "content/data.h"
#include "content/world.h"
#include "kingdom/obstacles.h"

namespace {

const Footprint& footprint() { return data().world.footprint; }

double half_height(ObjectKind kind) { return footprint().half[kind].value_or(1.5); }

/// These stand as near to a river as their pictures allow.
bool stands_at_banks(ObjectKind kind) {
    return kind == ObjectKind::holy || kind == ObjectKind::ai || kind == ObjectKind::boss ||
           kind == ObjectKind::gate;
}

}  // namespace

Placement::Placement(const Terrain& terrain, const MapObjects& objects, const FieldMask* field)
    : terrain_(terrain), objects_(objects), field_(field) {
    for (std::size_t i = 0; i < names_of<ObjectKind>.size(); ++i) {
        const Rect room = room_of(static_cast<ObjectKind>(i), {});
        widest_ = std::max({widest_, room.right, room.bottom});
    }
}

Rect Placement::pic_rect(ObjectKind kind, Vec2 p) {
    const double h = half_height(kind), label = footprint().label_hw[kind], w = std::max(h, label);
    return {p.x - w, p.y - h, p.x + w, p.y + h + (label > 0 ? footprint().label_h : 0)};
}

Rect Placement::room_of(ObjectKind kind, Vec2 p) { return pic_rect(kind, p).grown(footprint().gap / 2); }

bool Placement::spot_ok(ObjectKind kind, Vec2 p) const {
    const double h = half_height(kind);
    const double diagonal = h * 1.4143;  // half of the picture's, and a little more
    const double low = h + 2, high = terrain_.size() - h - 3;
    if (p.x < low || p.y < low || p.x > high || p.y > high) return false;

    const double keep = field_ && !stands_at_banks(kind) ? field_->keep : 0;
    const double bank = keep > 0 ? std::max(footprint().water, Water::BANK + keep) : footprint().water;
    const Water& water = terrain_.water();
    if (water.river_dist(p, diagonal + bank) < diagonal + bank) return false;
    if (kind != ObjectKind::roam && !water.bridge_ok(p, std::max(obstacles::nav_r(kind), diagonal)))
        return false;
    if (field_) {
        const Rect ground = Rect::around(p, p).grown(h + std::max(0.5, keep));
        if (!field_->in_reach(p) || !field_->rect_field(ground)) return false;
    }
    return is_free(room_of(kind, p));
}

bool Placement::is_free(const Rect& room) const {
    const auto overlaps = [&room](const Rect& other) { return room.overlaps(other); };
    if (std::any_of(taken_.begin(), taken_.end(), overlaps)) return false;
    return !objects_.visit(room.grown(widest_), [&](const MapObject& other) {
        return overlaps(room_of(other.kind, other.at())) && !leaves_out_[other.kind] &&
               std::find(left_out_.begin(), left_out_.end(), other.id) == left_out_.end();
    });
}
