#pragma once

#include <optional>
#include <string>
#include <unordered_map>

#include "mapview/painter.h"

/// The names of what stands on the map, and the plates over armies. In each frame in which everybody tells
/// his, they find places where they hide neither each other nor badges, fights or the HUD; those that matter
/// more come first, and the rest stays away.
class MapLabels {
  public:
    MapLabels(MapLayers& layers, FramePlaces& places, const MapLand& land)
        : layer_(&layers.labels), places_(places), land_(land) {}

    struct Text {
        std::uint64_t key = 0;  ///< tells it from all others
        Vec2 at;                ///< the middle of its baseline
        std::string_view text;
        double size = 0;
        Colour colour;
        int priority = 0;
        double icon_radius = 0;  ///< in the whole kingdom: it can also stand beside its icon,
        Vec2 icon;               ///< whose middle this is
    };
    struct Plate {
        std::uint64_t key = 0;
        Vec2 at;  ///< where the army stands
        std::string_view text, phase;
        double strength = 1;  ///< what is left of it, from 0 to 1
        Colour colour;
        bool is_selected = false;
        int priority = 0;
    };

    /// Between these two all labels of the frame are told.
    void begin(const MapFrame& frame);
    void add(const Text& text);
    void add(const Plate& plate);
    void end(const MapFrame& frame);
    /// The army of a plate has walked on since then.
    void move(std::uint64_t key, Vec2 by);

    static std::uint64_t key_of(Id id, int role = 0) {
        return (std::uint64_t{id.number()} << 8) + static_cast<std::uint64_t>(role);
    }
    /// Armies keep the size of their signs on the screen, until they are too far away.
    static double army_scale(double zoom) { return math::clamp(0.8 / zoom, 1, 2.6); }
    static double width(std::string_view text, double size);

  private:
    struct Entry {
        std::uint64_t key;
        Rect box;
        std::size_t text_from, text_size;  ///< within `letters`
        double size;
        Colour colour;
        int priority;
        Vec2 icon;
        double icon_radius;
        bool is_plate = false, is_selected = false;
        std::string_view phase;  ///< of a march: a constant
        double strength = 0;
    };
    /// What an item was recorded for.
    struct Look {
        std::string text;
        std::string_view phase;
        Colour colour;
        double outline = 0, strength = 0;
        bool is_selected = false;
        bool operator==(const Look&) const = default;
    };
    struct Shown {
        Item item;
        Look look;
        Vec2 at;
        std::uint64_t frame = 0;
    };
    struct Slot {
        int step = 0;
        double taken_at = 0;
        double seen_at = 0;
    };

    std::string_view text_of(const Entry& entry) const {
        return std::string_view(letters_).substr(entry.text_from, entry.text_size);
    }
    void push(Entry entry, std::string_view text);
    /// Where it stands, and how visible it is; nothing when there is no room.
    struct Place {
        Rect box;
        float alpha = 1;
    };
    std::optional<Place> place(Entry& entry, const MapFrame& frame);
    std::optional<Rect> beside_icon(const Entry& entry, const MapFrame& frame) const;
    std::optional<int> pick_slot(const Rect& box, std::uint64_t key, const MapFrame& frame, int kinds);
    void show(const Entry& entry, const Place& place, const MapFrame& frame);

    Item* layer_;
    FramePlaces& places_;
    const MapLand& land_;
    std::vector<Entry> entries_;
    std::string letters_;  ///< of all entries
    std::unordered_map<std::uint64_t, Shown> all_;
    std::unordered_map<std::uint64_t, Slot> slots_;  ///< of plates, which must not jump
    std::uint64_t frame_number_ = 0;
};
