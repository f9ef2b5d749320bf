#pragma once

#include "effects/frame_places.h"
#include "game/defence/wall_fight.h"
#include "kingdom/painted_land.h"
#include "mapview/land.h"
#include "mapview/layers.h"
#include "mapview/shown_objects.h"

class MapBadges;
class MapHost;
class MapLabels;
class TreeCover;
struct MapTrials;

/// What all painters of the map go by in one frame. FramePlaces and lengths are in map pixels.
struct MapFrame {
    double now = 0;   ///< game time
    double t = 0;     ///< the map's own clock, by which its drawing moves
    double zoom = 1;  ///< pixels of the canvas for one of the map
    int level = 0;    ///< see `MapLens::level`
    Rect view;        ///< what is seen
    bool fx_low = false;
    bool has_pictures = false;  ///< they have been read: see `map_pictures`
    /// The painted ground, or null where there is none. Whatever it shows needn't be drawn.
    const PaintedLand* paint = nullptr;

    /// What is fought over now: bands and behemoths show it themselves.
    std::vector<Id> fought;
    bool is_fought(Id object) const { return std::ranges::find(fought, object) != fought.end(); }
    /// Where armies fight in the open, in cells: the middle between both sides. What stands around them steps
    /// back.
    std::vector<Vec2> fields;
    bool is_beside_field(Vec2 cell) const;
    /// The player's city as he has seen it last: nothing tells how a raid ends that he still watches.
    const HudView* city = nullptr;
    /// It burns at least so strongly, from 0 to 1: a former raid is shown again.
    double raid_fire = 0;
    bool is_raided = false;  ///< a fight at its wall is shown

    /// Grows when anything is new on the map: an object, the fog, the player's state, or the second.
    std::uint64_t world = 0;
    /// Such a frame, or one of another view. Badges and labels are laid out anew, so everybody tells his
    /// again. In all others only what moves by itself is drawn.
    bool is_new = true;

    bool is_far() const { return level == 2; }
    /// The size of ordinary labels.
    double label_size() const;
};

/// What the painters share. It lives as long as the land does.
struct MapStage {
    const MapLand& land;
    /// What is drawn. Those of `land` tell how a fight ends before the player has seen it.
    const ShownObjects& objects;
    MapLayers& layers;
    FramePlaces& places;
    MapBadges& badges;
    MapLabels& labels;
    TreeCover& trees;
    MapHost& host;
    MapTrials& trials;
};

/// Draws one subject of the map. It records anew only what has changed.
class MapPainter {
  public:
    virtual ~MapPainter() = default;
    virtual void update(const MapFrame& frame) = 0;
    /// Goes on for some milliseconds with what takes long, in each frame, also while the map is hidden.
    virtual void work() {}
};
