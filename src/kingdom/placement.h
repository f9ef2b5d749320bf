#pragma once

#include "content/table.h"
#include "kingdom/field_mask.h"
#include "kingdom/objects.h"
#include "kingdom/terrain.h"

/// Answers whether an object may stand on a cell of a ring map: on dry and open land, clear of bridges, and
/// with its picture and name overlapping no other.
class Placement {
  public:
    /// With a mask, objects keep to open land that armies can reach.
    Placement(const Terrain& terrain, const MapObjects& objects, const FieldMask* field = nullptr);

    bool spot_ok(ObjectKind kind, Vec2 p) const;

    /// From now on these no longer stand in the way: all of a kind, or a single object, such as the city that
    /// is about to move.
    void leave_out(ObjectKind kind) { leaves_out_[kind] = true; }
    void leave_out(Id id) { left_out_.push_back(id); }

    /// Keeps room for an object that is not on the map yet.
    void take(ObjectKind kind, Vec2 p) { taken_.push_back(room_of(kind, p)); }

    /// What the picture of an object covers, with the name below it.
    static Rect pic_rect(ObjectKind kind, Vec2 p);
    /// The same with its part of the gap to other pictures.
    static Rect room_of(ObjectKind kind, Vec2 p);

  private:
    bool is_free(const Rect& room) const;

    const Terrain& terrain_;
    const MapObjects& objects_;
    const FieldMask* field_;
    std::vector<Rect> taken_;
    ByKind<ObjectKind, bool> leaves_out_;
    std::vector<Id> left_out_;
    double widest_ = 0;  ///< how far any picture reaches from its cell
};
