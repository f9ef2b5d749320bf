#pragma once

#include <vector>

#include "vec.h"

/// Light in, colours from 0 to 1 out.
struct Painting {
    int width, height;
    std::vector<Vec> pixels;

    Vec& at(int x, int y) {
        return pixels[static_cast<std::size_t>(y) * static_cast<std::size_t>(width) +
                      static_cast<std::size_t>(x)];
    }
    const Vec& at(int x, int y) const { return const_cast<Painting*>(this)->at(x, y); }
};

/// Turns light into the colours of a screen: bright places keep their colour, shadows stay deep.
void develop(Painting& picture);

/// Gives a picture a painter's hand. Areas flow together in strokes that follow what they show; edges stay.
void paint_over(Painting& picture, float stroke, float amount);

/// Half as wide and as high.
Painting halved(const Painting& picture);
