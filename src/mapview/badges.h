#pragma once

#include <optional>
#include <unordered_map>

#include "mapview/painter.h"

/// The levels of objects, as numbers on discs; on shields where more of the land is seen.
class MapBadges {
  public:
    MapBadges(Item& layer, FramePlaces& places) : layer_(&layer), places_(places) {}

    struct Badge {
        int level = 1;
        Colour colour;
        float alpha = 1;
        bool operator==(const Badge&) const = default;
    };

    /// Between these two all badges of the frame are told.
    void begin(const MapFrame& frame);
    void end();

    /// Beside what stands still; its place is its own.
    void put(Id key, Vec2 at, const Badge& badge);
    /// Where it finds room near that point. Without any it is not shown.
    void fit(Id key, Vec2 at, const Badge& badge);
    /// One that walks, until the next frame in which all are told anew.
    void move(Id key, Vec2 by);
    std::size_t count() const { return all_.size(); }

    /// For those who draw their badges themselves.
    static void draw(Item& item, const Badge& badge, bool is_shield);
    static double radius(double zoom) { return math::clamp(17 / zoom * 0.9, 16, 30); }
    static constexpr double DRAWN_RADIUS = 16;

  private:
    struct Shown {
        Item item;
        std::optional<Item> number;  ///< while it can be read
        Badge badge;
        bool is_shield = false;
        Vec2 at;
        std::uint64_t frame = 0;
    };
    void show(Id key, Vec2 at, const Badge& badge);
    Rect room(Vec2 at) const { return Rect::around(at, at).grown(r_ + 3); }

    Item* layer_;
    FramePlaces& places_;
    std::unordered_map<Id, Shown> all_;
    std::uint64_t frame_number_ = 0;
    double r_ = 0;
    bool is_shield_ = false, is_legible_ = false;
};
