#pragma once

#include <optional>
#include <string>
#include <unordered_map>

#include "mapview/ground_shadow.h"
#include "mapview/object_look.h"
#include "mapview/painter.h"
#include "mapview/tree_cover.h"

/// What stands on the map around the player, with levels and names: camps, springs, cities and the like.
class MapObjectsPainter : public MapPainter {
  public:
    explicit MapObjectsPainter(const MapStage& stage) : stage_(stage) {}
    void update(const MapFrame& frame) override;

  private:
    static constexpr int RESTS = -1;  ///< and breathes; a dragon lies in its lair

    struct Shown {
        Item item;                           ///< at the object's foot
        std::optional<Item> life;            ///< what moves of it: a glow, a body; only some kinds have any
        std::optional<GroundShadow> shadow;  ///< on painted ground
        std::optional<TreesBefore> trees;    ///< before a band
        ObjectLook look;
        double foot = 0;  ///< so far below its middle it stands
        std::string label;
        Vec2 told_at;             ///< a band, when its badge found its place; in cells
        int pose = RESTS;         ///< of a behemoth
        std::uint64_t world = 0;  ///< the state of the world that look and label belong to
        std::uint64_t frame = 0;
    };
    void show_all(const MapFrame& frame);
    void show(const MapObject& object, const MapFrame& frame);
    double foot_of(const MapObject& object, double size) const;
    void draw_shadow(Shown& shown, const MapObject& object, const Texture& picture, Vec2 middle, double size,
                     float alpha) const;
    void record(const MapObject& object, Shown& shown);
    void add_badge(const MapObject& object, const Shown& shown, const MapFrame& frame);
    void add_label(const MapObject& object, const Shown& shown, const MapFrame& frame);
    void animate(Id id, const MapFrame& frame);
    void pose(const MapObject& object, Shown& shown, const MapFrame& frame);

    const MapStage stage_;
    std::unordered_map<Id, Shown> all_;
    std::vector<Id> moving_;
    std::uint64_t frame_number_ = 0;
    bool is_seen_ = false;
    bool is_painted_ = false;  ///< the ground
};
