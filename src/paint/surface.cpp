#include "paint/surface.h"

namespace paint {

float spline(const Grid<float>& g, float x, float y) {
    const int ix = whole(x), iy = whole(y);
    const auto weights = [](float t, float* w) {
        w[0] = (1 - t) * (1 - t) * (1 - t) / 6, w[1] = (3 * t * t * t - 6 * t * t + 4) / 6;
        w[3] = t * t * t / 6, w[2] = 1 - w[0] - w[1] - w[3];
    };
    float wx[4], wy[4], sum = 0;
    weights(x - static_cast<float>(ix), wx), weights(y - static_cast<float>(iy), wy);
    for (int j = 0; j < 4; ++j)
        for (int i = 0; i < 4; ++i) sum += wx[i] * wy[j] * g.near(ix + i - 1, iy + j - 1);
    return sum;
}

Grid<float> blurred(Grid<float> g, int radius, int times) {
    while (times--)
        for (int axis = 0; axis < 2; ++axis) {
            Grid<float> out(g.width, g.height);
            for (int y = 0; y < g.height; ++y)
                for (int x = 0; x < g.width; ++x) {
                    float sum = 0;
                    for (int d = -radius; d <= radius; ++d) sum += axis ? g.near(x, y + d) : g.near(x + d, y);
                    out.at(x, y) = sum / static_cast<float>(2 * radius + 1);
                }
            g = std::move(out);
        }
    return g;
}

}  // namespace paint
