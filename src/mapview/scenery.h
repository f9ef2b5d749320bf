#pragma once

#include <unordered_map>

#include "mapview/painter.h"
#include "mapview/props.h"
#include "mapview/ridges.h"

/// All that stands on the land and cannot be touched. It is recorded in strips, so that what stands nearer
/// covers what stands farther off; strips are made when they come into sight, a few in each frame, and stay
/// until room is needed for others.
class MapScenery : public MapPainter {
  public:
    explicit MapScenery(const MapStage& stage);
    void update(const MapFrame& frame) override;

  private:
    struct Place {
        int column, row;
        bool operator==(const Place&) const = default;
    };
    struct PlaceHash {
        std::size_t operator()(Place p) const { return static_cast<std::size_t>(p.row * 1009 + p.column); }
    };
    struct Strip {
        Item shadows, pictures;
        std::uint64_t room = 0;     ///< `MapProps::room_in` when it was recorded
        std::uint64_t checked = 0;  ///< the state of the world for which that still held
    };
    /// Strips from the first to the last one, both included.
    struct Window {
        Place first, last;
        bool operator==(const Window&) const = default;
        int count() const { return (last.column - first.column + 1) * (last.row - first.row + 1); }
        bool holds(Place p) const {
            return p.column >= first.column && p.column <= last.column && p.row >= first.row &&
                   p.row <= last.row;
        }
    };

    Window window_of(const Rect& view) const;
    ridges::Part part() const;
    Rect area_of(Place place) const;
    /// Whether it had to be recorded.
    bool refresh(Place place, std::uint64_t world);
    void record(Place place, Strip& strip);
    void forget_far_ones();

    const MapLand& land_;
    MapProps props_;
    Item item_, scree_{&item_}, shadows_{&item_}, pictures_{&item_};
    std::vector<Item> scree_pieces_;

    std::unordered_map<Place, Strip, PlaceHash> strips_;
    bool is_painted_ = false;  ///< the ground shows all but the throne's wall

    Window window_{};
    std::uint64_t done_ = 0;          ///< the state of the world for which the whole window is recorded
    std::vector<Standing> standing_;  ///< of the strip that is being recorded
};
