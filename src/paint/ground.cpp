#include "paint/ground.h"

#include "paint/patterns.h"

namespace paint {

namespace {

/// The light on hills so wide that they only show from far.
float wide_light(float x, float y) {
    return quick::tanh(4 *
                       (noise((x + 5) / 85, (y + 3) / 60, 63, 2) - noise((x - 5) / 85, (y - 3) / 60, 63, 2)));
}

/// Strokes as fine as a cell would only flicker when they are `seen_from_far`.
Tone colour_at(const Land& land, float x, float y, bool seen_from_far = false) {
    const Spot s = land.at(x, y);
    const float fine = seen_from_far ? 0 : 1;
    const float wood = std::clamp(s[Spot::WOOD], 0.f, 1.f);
    const float around = (land.at(x + 3, y, Spot::HEIGHT) + land.at(x - 3, y, Spot::HEIGHT) +
                          land.at(x, y + 2, Spot::HEIGHT) + land.at(x, y - 2, Spot::HEIGHT)) /
                         4;
    const float crest = quick::tanh(3 * (s[Spot::HEIGHT] - around));  // 1 on crests, -1 in hollows

    // Three planes - sun, half shade, shade - with edges broken by the brush.
    const float stroke = fine * noise(x / 2.4f, y / 1.1f, 50, 2);
    const float light = s[Spot::LIGHT] + 0.16f * stroke;
    const float plane = smooth(-0.62f, -0.22f, light) + smooth(0.12f, 0.55f, light) - 1;
    const float both = mix(light, plane, 0.55f), value = both > 0 ? both : 0.65f * both;
    // Crests are dry and pale, hollows lush; so are whole stretches of land, which is what shows from far.
    const float dry = 0.42f * noise(x / 64, y / 48, 56, 2) + 0.35f * noise(x / 190, y / 150, 58, 2);
    Tone c = mix(s.tone(Spot::LUSH), s.tone(Spot::SUN),
                 smooth(-0.8f, 0.8f, 0.55f * value + 0.4f * crest + 0.10f * stroke + dry));
    // Soil shows in tongues on crests and along ridges.
    const float bare = 0.75f * noise(x / 8, y / 4, 51, 3) + 0.40f * crest +
                       0.9f * quick::exp(-s[Spot::RIDGE] * s[Spot::RIDGE] / 14);
    c = mix(c, s.tone(Spot::SOIL) * 1.08f, 0.50f * smooth(0.50f, 0.86f, bare + 0.25f * s[Spot::PARCHED]));
    c = mix(c, mix(s.tone(Spot::SOIL), rgb(176, 148, 104), 0.45f), 0.45f * s[Spot::SEAT]);
    c = mix(c, rgb(92, 104, 60), 0.55f * smooth(0.10f, 0.6f, s[Spot::SWAMP]));
    // Scree is as grey as the rock from which it fell.
    c = mix(c, mix(s.tone(Spot::SOIL), rgb(158, 150, 138), 0.6f),
            0.55f * std::max(smooth(0.05f, 0.45f, s[Spot::ROCKS]), smooth(3.6f, 1.8f, s[Spot::RIDGE])) *
                smooth(-0.5f, 0.3f, noise(x / 3, y / 2, 65, 2)));
    // Rivers keep their banks green.
    c = mix(c, s.tone(Spot::LUSH) * Tone{0.96f, 1.06f, 0.92f}, 0.55f * smooth(5.5f, 1.6f, s[Spot::RIVER]));
    c = lit(c, 0.46f * value + fine * 0.13f * noise(x / 1.7f, y / 0.8f, 57, 2) + 0.18f * wide_light(x, y));
    // Patches of some cells, lighter and yellower or darker and greener.
    const float patch = fine * 0.3f * noise(x / 2.4f, y / 1.7f, 53, 2);
    c = c * Tone{1 + 0.10f * patch, 1 + 0.075f * patch, 1};
    // What blooms stands in wide drifts: blocks of the packed map hold shades better than colours.
    const float drift = noise(x / 8, y / 4.5f, 52) + 0.25f * value;
    c = mix(c, s.tone(Spot::BLOOM),
            std::min(1.f, s[Spot::BLOOMS]) * 0.34f * smooth(0.10f, 0.70f, drift) * (1 - wood));
    c = mix(c, mix(rgb(38, 54, 34), rgb(112, 88, 52), smooth(0.1f, 0.3f, s[Spot::PARCHED])),
            0.80f * smooth(0.25f, 0.75f, wood));
    c = mix(c, rgb(186, 196, 196), 0.42f * smooth(0.25f, 0.75f, s[Spot::FROST]));  // rime
    return mix(c, mix(rgb(176, 192, 214), rgb(240, 242, 242), smooth(-0.7f, 0.5f, value)),
               0.90f * smooth(0.0f, 0.08f, snow_at(s, x, y)) * smooth(0.18f, 0.32f, s[Spot::FROST]) *
                   (1 - s[Spot::SEAT]));
}

Pixel shares_at(const Land& land, float x, float y) {
    const Spot s = land.at(x, y);
    const float rock = smooth(4.2f, 2.2f, s[Spot::RIDGE] + noise(x / 2, y / 2, 54)) +
                       smooth(0.1f, 0.5f, s[Spot::ROCKS]) +
                       0.9f * s[Spot::STONY] * smooth(-0.1f, 0.5f, noise(x / 5, y / 3.4f, 62, 2));
    const float earth = smooth(0.60f, 0.85f, noise(x / 7, y / 4, 51, 3) + 0.7f * s[Spot::PARCHED]) +
                        smooth(1.2f, 0.2f, s[Spot::PATH]) + s[Spot::SEAT];
    const float wet = smooth(0.1f, 0.5f, s[Spot::SWAMP]) + smooth(0.2f, 0.6f, s[Spot::WOOD]);
    const float grass = std::max(0.05f, 1 - rock - earth - wet), sum = grass + earth + rock + wet;
    return {byte(grass / sum), byte(earth / sum), byte(rock / sum), byte(wet / sum)};
}

}  // namespace

Ground::Ground(int side) : colours(side * COLOURS, side * COLOURS), weights(side, side), dirt(side, side) {}

void Ground::paint(const Land& land, int left, int top, int side) {
    const int right = std::min(left + side, weights.width()), bottom = std::min(top + side, weights.height());
    for (int j = top * COLOURS; j < bottom * COLOURS; ++j)
        for (int i = left * COLOURS; i < right * COLOURS; ++i) {
            const Tone c = colour_at(land, (static_cast<float>(i) + 0.5f) / COLOURS,
                                     (static_cast<float>(j) + 0.5f) / COLOURS);
            colours.at(i, j) = {byte(c.r), byte(c.g), byte(c.b), 255};
        }
    for (int j = top; j < bottom; ++j)
        for (int i = left; i < right; ++i) {
            const float x = static_cast<float>(i) + 0.5f, y = static_cast<float>(j) + 0.5f;
            weights.at(i, j) = shares_at(land, x, y);
            const std::uint8_t worn = byte(0.7f * land.at(x, y, Spot::SEAT));
            dirt.at(i, j) = {worn, worn, worn, 255};
        }
}

Picture Ground::meadows() const {
    Picture kinds(weights.width(), weights.height(), {0, 0, 0, 255});
    for (int y = 0; y < kinds.height(); ++y)
        for (int x = 0; x < kinds.width(); ++x) {
            const Pixel& middle = colours.at(x * COLOURS + COLOURS / 2, y * COLOURS + COLOURS / 2);
            if (middle.g > middle.r) kinds.at(x, y) = {255, 255, 255, 255};
        }
    return kinds;
}

float snow_at(const Spot& s, float x, float y) {
    return noise((x + 0.4f * y) / 26, (y - 0.3f * x) / 15, 59, 3) + 0.16f * noise(x / 2.6f, y / 1.7f, 60, 2) -
           0.30f * s[Spot::LIGHT] + 1.5f * s[Spot::FROST] - 1.05f;
}

Tone far_colour(const Land& land, float x, float y, const Paint& scenery) {
    const Spot s = land.at(x, y);
    // Meadows are calmer from far.
    Tone c = mix(colour_at(land, x, y, true), mix(s.tone(Spot::LUSH), s.tone(Spot::SUN), 0.5f), 0.30f);
    // Wide hills, which only show from here; ways as broad as a sign.
    c = lit(c, 0.24f * wide_light(x, y) + 0.11f * noise(x / 4.5f, y / 3, 66, 2));
    c = mix(c, mix(s.tone(Spot::SOIL), rgb(226, 200, 146), 0.6f),
            0.70f * smooth(0.85f, 0.40f, s[Spot::PATH]));
    c = c * (1 - scenery.a) + scenery.c;
    c = mix(c, rgb(48, 108, 142), 0.6f * smooth(0.1f, -0.35f, s[Spot::SHORE]));
    // Reeds and pools would flicker: one water between banks of moss.
    const float pool = noise(x / 7, y / 4.5f, 64, 2);
    c = mix(c, mix(rgb(104, 126, 82), rgb(80, 120, 104), smooth(-0.2f, 0.3f, pool)),
            0.85f * smooth(0.25f, 0.6f, s[Spot::SWAMP]) * smooth(0, 0.4f, s[Spot::SHORE]));
    // Forms blur into each other: more contrast and colour bring them back.
    const float grey = 0.30f * c.r + 0.59f * c.g + 0.11f * c.b;
    const auto channel = [&](float v) { return 0.42f + 1.10f * (grey + 0.98f * (v - grey) - 0.42f); };
    return {channel(c.r), channel(c.g), channel(c.b)};
}

}  // namespace paint
