#pragma once

#include "mapview/land.h"
#include "mapview/standing.h"

// The ridges of a kingdom of rings: two rows of mountains on scree. The wall around the throne is one of
// them, darker and lower. Passes and the rivers' gaps stay open.

namespace ridges {

/// Whether a pass or a river keeps a point of the line free.
bool is_open(const WaterLine& ridge, Vec2 p);

/// A value from 0 to 1 that is always the same for the same numbers.
double scatter(int a, int b, int c = 0);

/// Which mountain a chance from 0 to 1 takes, and how large it is beside the others: few are high.
struct PeakLook {
    Texture picture;
    double size;
};
PeakLook peak(double chance);

/// Which ridges are meant: painted ground shows all but the throne's wall.
enum class Part { all, wall };

/// The mountains that stand within an area, which is given in cells.
void add_mountains(const MapLand& land, Part part, const Rect& area, std::vector<Standing>& to);

/// The scree under them, in pieces that are drawn only when they are in sight.
std::vector<Item> scree(const MapLand& land, Item& parent);

/// Coloured triangles that are drawn at once.
struct Triangles {
    std::vector<Vec2> points;
    std::vector<Colour> colours;

    void add(Vec2 a, Vec2 b, Vec2 c, const Colour& colour) { add(a, b, c, colour, colour, colour); }
    void add(Vec2 a, Vec2 b, Vec2 c, const Colour& ca, const Colour& cb, const Colour& cc) {
        points.insert(points.end(), {a, b, c});
        colours.insert(colours.end(), {ca, cb, cc});
    }
    /// Two colours: along a-b, and along c-d.
    void add_band(Vec2 a, Vec2 b, Vec2 c, Vec2 d, const Colour& near, const Colour& far) {
        add(a, b, c, near, near, far);
        add(a, c, d, near, far, far);
    }
};

/// The ridges as one sees them from afar: shaded bands with peaks. Lengths count `scale` times, so that they
/// are still seen where the whole of a large kingdom is.
void add_massif(const MapLand& land, double scale, Triangles& to);

}  // namespace ridges
