#pragma once

#include <string>
#include <variant>

#include "base/geometry.h"
#include "content/table.h"

/// A corner, a width and a height, as the tables of pictures have them.
struct PictureBox {
    double x = 0, y = 0, width = 0, height = 0;

    static constexpr auto row =
        std::tuple{&PictureBox::x, &PictureBox::y, &PictureBox::width, &PictureBox::height};
    constexpr Rect rect() const { return Rect::sized(x, y, width, height); }
};

/// A picture for one direction of a gate. Places in it are in pixels.
struct GateView {
    std::string file;
    double axis = 0;  ///< the direction in degrees
    Vec2 anchor;      ///< its door
    Vec2 size;
    std::vector<Vec2> towers;
    std::string back, front, shadow;                            ///< the same in layers, if there are any
    std::variant<std::string, std::vector<std::string>> doors;  ///< door frames
    std::optional<double> top;                                  ///< its first row that is not empty

    static constexpr Fields fields{field("file", &GateView::file, required),
                                   field("axis", &GateView::axis, required),
                                   field("anchor", &GateView::anchor, required),
                                   field("size", &GateView::size, required),
                                   field("towers", &GateView::towers),
                                   field("back", &GateView::back),
                                   field("front", &GateView::front),
                                   field("shadow", &GateView::shadow),
                                   field("doors", &GateView::doors),
                                   field("top", &GateView::top)};
};

/// The pictures of one kind of gate, `step` degrees apart.
struct GateViewSet {
    double step = 0;
    double ppt = 0;  ///< pixels to a cell
    std::vector<GateView> views;

    static constexpr Fields fields{field("step", &GateViewSet::step, required),
                                   field("ppt", &GateViewSet::ppt, required),
                                   field("views", &GateViewSet::views, required)};
};

/// What stands before a single gate.
struct GateCover {
    std::string file;
    PictureBox rect;

    static constexpr Fields fields{field("file", &GateCover::file, required),
                                   field("rect", &GateCover::rect, required)};
};

/// gates.json: the pictures by kind, and what covers single gates, by their place.
struct GateTable {
    ByKind<GateKind, GateViewSet> kinds;
    OrderedMap<std::string, GateCover> occ;

    static constexpr Fields fields{field("occ", &GateTable::occ)};
    static constexpr auto keyless = std::tuple{&GateTable::kinds};
    bool read_other(json::Reader& in, std::string_view key);
};

/// A gate that belongs to the painted ground: gates_ground.json has them by their places.
struct GroundGate {
    Vec2 door;
    std::string file;  ///< its front
    PictureBox rect;
    std::optional<Vec2> wall_top;
    std::string full;
    PictureBox full_rect;

    static constexpr Fields fields{
        field("door", &GroundGate::door, required), field("file", &GroundGate::file, required),
        field("rect", &GroundGate::rect, required), field("wall_top", &GroundGate::wall_top),
        field("full", &GroundGate::full),           field("full_rect", &GroundGate::full_rect)};
};

/// Finds the pictures of gates, which were painted for a few directions each. Their tables lie beside them.
/// Any table or picture may be missing: then the answer is nothing, and the map draws the gate by itself.
/// Answers are in cells; files have their whole paths.
class GateViews {
  public:
    explicit GateViews(std::string folder = "assets/sprites/map_paint2/gates");

    struct Picture {
        std::string file;
        Rect rect;
    };

    struct Placed : Picture {
        double axis = 0;
        Vec2 door;
        std::vector<Vec2> towers;
        std::string back, front, shadow;  ///< marches pass between the layers
        std::vector<std::string> doors;
        std::optional<Picture> occ;
    };
    /// How a gate is drawn that has its middle at p and its ends at a and b.
    std::optional<Placed> place(GateKind kind, Vec2 p, Vec2 a, Vec2 b) const;
    /// Where the badge of its owner hangs.
    std::optional<Vec2> badge_point(GateKind kind, Vec2 p, Vec2 a, Vec2 b) const;

    struct Ground {
        Picture front;
        Vec2 wall_top;
        std::optional<Picture> full;
    };
    /// The same for a gate of the painted ground.
    std::optional<Ground> ground(Vec2 p) const;
    std::optional<Vec2> ground_badge_point(Vec2 p) const;
    /// The doors of all of them.
    std::vector<Vec2> ground_points() const;

    /// What the tables call the gate at a place.
    static std::string key(Vec2 p);

    /// The towers at both ends of a river's bridge, the upper one first.
    static std::array<Vec2, 2> bridge_towers(Vec2 a, Vec2 b, bool painted = false);

  private:
    const GateView* pick(GateKind kind, Vec2 way) const;
    std::string existing(const std::string& file) const;

    std::string folder_;
    GateTable gates_;
    OrderedMap<std::string, GroundGate> ground_;
};
