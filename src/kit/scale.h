#pragma once

class Canvas;

namespace UI {

/// A size in density-independent units, of which 160 make an inch, in units of the canvas: what a finger has
/// to hit is as large on every screen. Never less than 0.6 `v`.
double dp(double v);

/// Above 0 it stands for the density of the screen, whose shorter side then counts as 1080 pixels: a desktop
/// shows how a phone would look.
inline double dpi_override = 0;

/// The canvas by which `dp` goes; without one every size is the smallest.
void set_canvas(const Canvas* canvas);

struct Screen {
    double density = 0;     ///< dots per inch
    double short_side = 0;  ///< in pixels
    double height = 0;      ///< in units of the canvas
};
double dp(double v, const Screen& screen);

}  // namespace UI
