#include "kit/gfx_materials.h"

#include <algorithm>
#include <cassert>

#include "base/random.h"

namespace {

/// Random heights, with smooth slopes between them. They stand in a texture, which a phone reads faster than
/// it computes them, and as exactly as any other.
constexpr const char* NOISE = R"(
uniform sampler2D heights;

float noise(vec2 p) {
    vec2 f = fract(p);
    return texture(heights, (floor(p) + f * f * (3.0 - 2.0 * f) + 0.5) / vec2(textureSize(heights, 0))).r;
}
)";

Texture random_heights() {
    constexpr int SIDE = 256;
    Random random(0);
    Picture heights(SIDE, SIDE);
    std::generate_n(heights.data(), SIDE * SIDE, [&random] {
        return Pixel{static_cast<std::uint8_t>(random.bits()), 0, 0, 255};
    });
    return Texture(heights);
}

// The texture coordinates of a strip of water are the distance along it and, from 0 to 1, the way across.
constexpr const char* WATER = R"(
uniform vec4 deep, shallow, bank;
uniform float scale, flow, coast_w, rapids, period, wild;
uniform bool coast;

float rapids_foam(float x, float y) {
    float zone = smoothstep(0.55, 0.75, noise(vec2(0.0035 * x, 3.1)));
    float streaks = noise(vec2(0.03 * x - 2.2 * time, 9.0 * y)) *
                    noise(vec2(0.011 * x - 1.1 * time, 4.0 * y + 7.0));
    float ripples = smoothstep(0.62, 0.8, noise(vec2(0.05 * x - 3.0 * time, 14.0 * y)));
    return 0.75 * smoothstep(0.30, 0.55, streaks) * (0.35 + 0.65 * zone) + 0.35 * ripples * zone;
}

vec4 fragment(vec4 colour, vec2 uv) {
    // Wild banks wander by themselves, however straight the strip is.
    float bays = wild * (0.65 * noise(world * 0.013) + 0.35 * noise(world * 0.047));
    float from_shore = clamp((1.0 - uv.y) / coast_w, 0.0, 1.0);
    float from_bank = coast ? 0.5 * from_shore - 0.3 * bays * (1.0 - from_shore)
                            : min(uv.y, 1.0 - uv.y) - 0.13 * bays;
    // Turned, so that no wave lies along the edges of the screen.
    vec2 p = mat2(0.8, -0.6, 0.6, 0.8) * world * scale;

    float waves = 0.6 * noise(3.0 * p + time * flow * vec2(1.0, 0.6)) +
                  0.4 * noise(7.0 * p + time * flow * vec2(-1.4, 0.8));
    vec3 water = mix(shallow.rgb, deep.rgb, smoothstep(0.0, 0.42, from_bank)) + (waves - 0.5) * 0.16;

    // From farther away they would be smaller than a pixel, and flicker.
    float glints = smoothstep(0.80, 0.97, noise(10.0 * p + time * vec2(0.9, 0.35))) *
                   smoothstep(0.80, 0.95, noise(4.0 * p - time * 0.2) + 0.3) *
                   clamp(2.0 - 50.0 * scale * fwidth(world.x), 0.0, 1.0);
    water += vec3(0.9, 0.97, 1.0) * glints * 0.7 * smoothstep(0.06, 0.2, from_bank);

    float lapping = 0.05 * wild + 0.035 * sin(1.6 * time + 0.05 * world.x + 0.03 * world.y) +
                    0.02 * noise(12.0 * p + time);
    water = mix(water, vec3(0.93, 0.98, 1.0), 0.55 * (1.0 - smoothstep(0.0, 0.12, from_bank - lapping)));

    if (rapids > 0.0) {
        // A second copy, half a period later, hides where the pattern begins anew.
        float along = mod(uv.x, period);
        float foam = mix(rapids_foam(mod(uv.x + 0.5 * period, period), uv.y), rapids_foam(along, uv.y),
                         1.0 - abs(2.0 * along / period - 1.0));
        water = mix(water, vec3(0.94, 0.98, 1.0), clamp(foam * rapids, 0.0, 0.85));
    }
    float smooth_edge = coast ? 1.0 : clamp(from_bank / max(fwidth(from_bank), 1e-6), 0.0, 1.0);
    // They are earth where they are steep, else bars of sand, wet beside the water.
    float sandy = coast ? wild : wild * smoothstep(0.45, 0.8, noise(world * 0.009 + 5.0));
    float breadth = mix(0.03, mix(0.045, 0.09, sandy), wild);
    vec3 ground = coast ? bank.rgb : mix((1.0 + 0.25 * wild) * bank.rgb, vec3(0.80, 0.70, 0.50), sandy);
    ground *= 1.0 - 0.2 * wild * smoothstep(coast ? -0.06 : 0.2 * breadth, 0.8 * breadth, from_bank);
    return vec4(mix(water, ground, 1.0 - smoothstep(0.8 * wild * breadth, breadth, from_bank)),
                colour.a * smooth_edge);
}
)";

constexpr const char* SHADOW = R"(
uniform float strength, blur;

vec4 fragment(vec4 colour, vec2 uv) {
    float solid = 0.0;
    for (float y = -1.0; y <= 1.0; ++y)
        for (float x = -1.0; x <= 1.0; ++x) solid += picture(uv + vec2(x, y) * blur).a;
    return vec4(0.04, 0.07, 0.10, solid / 9.0 * strength * mix(0.45, 1.0, uv.y) * tint.a);
}
)";

constexpr const char* FLAG_WAVES = R"(
uniform float amp, len, speed, phase;
out float shade;

void vertex(inout vec2 position, inout vec4 colour, vec2 uv) {
    float from_pole = clamp(position.x / len, 0.0, 1.0);
    float wave = sin(time * speed + 0.22 * position.x + phase) * from_pole;
    position.y += wave * amp;
    shade = 0.82 + 0.18 * wave;
}
)";
constexpr const char* FLAG = R"(
in float shade;

vec4 fragment(vec4 colour, vec2 uv) {
    vec2 from_edge = vec2(1.0 - uv.x, min(uv.y, 1.0 - uv.y)) / fwidth(uv);
    return vec4(colour.rgb * shade, colour.a * clamp(min(from_edge.x, from_edge.y), 0.0, 1.0));
}
)";

constexpr const char* GREY = R"(
float luma(vec3 c) { return dot(c, vec3(0.299, 0.587, 0.114)); }
)";

constexpr const char* GRADE = R"(
uniform float desat;
uniform vec4 warm;

vec4 fragment(vec4 colour, vec2 uv) {
    return vec4(mix(colour.rgb, vec3(luma(colour.rgb)), desat) * warm.rgb, colour.a);
}
)";

// What is drawn is a mask: red where the soil is dry, green where it is basalt.
// Repeats and offsets in cells hide each other's edges.
constexpr const char* PAINTED_GROUND = R"(
uniform sampler2D macro, weights, detail, variation, dirt;
uniform float cells, zoom, mid, far, repeat, bias;
uniform vec2 wide, turn, coarse, fade;

vec4 fragment(vec4 colour, vec2 uv) {
    vec2 grain = uv * cells / repeat;
    vec4 shares = texture(weights, uv);
    float worn = texture(dirt, uv).r;
    shares.y += 1.6 * worn;
    shares /= max(0.001, shares.x + shares.y + shares.z + shares.w);

    vec2 turned = mat2(turn.x, turn.y, -turn.y, turn.x) * grain;
    vec4 larger = texture(detail, turned / wide.y + vec2(0.37, 0.61), bias);
    vec4 shades = mix(texture(detail, grain, bias), larger, wide.x);
    if (far > 0.0 && zoom < 0.6) {
        vec4 largest = mix(larger, texture(detail, grain / coarse.x + vec2(0.11, 0.83), bias), 0.65);
        largest = 0.5 + (largest - 0.5) * mix(1.3, coarse.y, smoothstep(0.15, 0.35, zoom));
        shades = mix(shades, largest, far * (1.0 - smoothstep(0.3, 0.6, zoom)));
    }
    float light = 2.0 * dot(shares, shades);

    vec4 ground = texture(macro, uv);
    float varied = texture(variation, uv * cells / 48.0).r;
    vec3 seen = ground.rgb * (1.0 + 0.12 * (varied - 0.5));
    float patches = mid * (2.0 * ground.a - 1.0) * mix(0.35, 1.0, smoothstep(0.15, 0.35, zoom)) *
                    mix(1.0, 0.3, smoothstep(0.6, 1.0, zoom));
    seen *= vec3(1.0 + 0.1 * patches, 1.0 + 0.075 * patches, 1.0);
    seen = mix(seen, seen * vec3(1.06, 1.02, 0.86), 0.5 * smoothstep(0.55, 0.85, varied));
    if (worn >= 0.001)
        seen = mix(seen, vec3(0.64, 0.55, 0.34), 0.5 * clamp(1.8 * worn + 3.0 * (light - 1.0) - 0.15, 0.0, 1.0));
    seen *= mix(1.0, light, 0.85 * smoothstep(0.05, 0.25, zoom));
    return vec4(seen, colour.a * smoothstep(fade.x, fade.y, zoom));
}
)";

// Painted scenery seen closer than it was painted. Four readings around each point leave no steps, edges
// become steep again, and the grain of the ground frays them and lies on leaves and stone.
constexpr const char* PAINTED_SCENERY = R"(
uniform sampler2D detail;
uniform float cell, side, close;  // a cell's side on the map, a picture's in pixels; from 0 to 1

vec4 laid(vec2 uv) {
    vec4 c = picture(uv);
    return vec4(c.rgb * c.a, c.a);
}

vec4 fragment(vec4 colour, vec2 uv) {
    vec4 grain = texture(detail, world / (8.0 * cell) * vec2(0.75, 0.45)) - 0.5;
    if (colour.a == 0.0) return colour;

    float water = smoothstep(0.04, 0.12, colour.g - colour.r) * smoothstep(-0.08, 0.0, colour.b - colour.g);
    float bright = smoothstep(0.65, 0.85, colour.r);  // sand and snow
    float strokes = mix(1.0, 0.25, max(water, bright)) * grain.w;
    // Less beside the picture's edge, which would be drawn out.
    float inside = clamp(0.3 * side * min(min(uv.x, uv.y), 1.0 - max(uv.x, uv.y)), 0.0, 1.0);
    vec2 at = uv + 8.0 * close * inside / side * vec2(strokes, (1.0 - water) * grain.x);
    vec2 slope = 0.4 * close / side * vec2(1.0, -1.0);
    vec4 a = laid(at - slope.xx), b = laid(at + slope.xx), c = laid(at + slope.xy), d = laid(at - slope.xy);
    vec4 low = min(min(a, b), min(c, d)), high = max(max(a, b), max(c, d));
    vec4 mean = 0.25 * (a + b + c + d);
    vec4 steep = mix(low, high, smoothstep(low, high + 0.0001, mean));
    vec4 seen = mix(mean, steep, close);
    vec3 lit = min(seen.rgb / max(seen.a, 0.001) * (1.0 + 1.4 * close * strokes), 1.0);
    return vec4(lit * tint.rgb, seen.a * tint.a);
}
)";

constexpr const char* SOIL = R"(
uniform sampler2D dry_tex, bas_tex;
uniform float reps;

float average(vec4 c) { return 0.333 * (c.r + c.g + c.b); }

vec4 fragment(vec4 mask, vec2 uv) {
    vec2 p = uv * reps;
    vec4 dry = texture(dry_tex, p);
    vec4 basalt = texture(bas_tex, 1.25 * p + vec2(0.37, 0.11));
    // The same pictures, much larger, are patches of light and shade that hide how they repeat.
    float dry_patches = average(texture(dry_tex, 0.11 * p + vec2(0.5, 0.2)));
    float basalt_patches = average(texture(bas_tex, 0.07 * p + vec2(0.13, 0.71)));

    float dry_light = average(dry), basalt_light = average(basalt);
    float dry_share = smoothstep(0.35, 0.65, mask.r + 0.9 * (dry_light - 0.55));
    float basalt_share = smoothstep(0.35, 0.65, mask.g + 0.9 * (basalt_light - 0.25));
    float share = basalt_share / max(dry_share + basalt_share, 0.001);
    float chosen = smoothstep(0.42, 0.58, share + 1.6 * (basalt_patches - 0.3) + 0.6 * (basalt_light - dry_light));
    vec3 soil = mix(dry.rgb, basalt.rgb, chosen) * (0.86 + 0.5 * (dry_patches - 0.5));

    float grass = smoothstep(0.42, 0.68, dry_patches + 0.5 * (0.55 - dry_light));
    soil = mix(soil, soil * vec3(0.78, 0.95, 0.5), 0.7 * grass * (1.0 - chosen));
    soil = mix(soil, vec3(luma(soil)), 0.14) * vec3(0.97, 0.98, 0.9);
    return vec4(soil, max(dry_share, basalt_share));
}
)";

Material water() {
    Material m(std::string(NOISE) + WATER);
    m.set("heights", random_heights());
    m.set("deep", {0.11F, 0.34F, 0.52F, 1});
    m.set("shallow", {0.30F, 0.62F, 0.72F, 1});
    m.set("bank", {0.33F, 0.27F, 0.17F, 1});
    m.set("scale", 0.02);
    m.set("flow", 0.35);
    m.set("coast", false);
    m.set("coast_w", 0.12);
    m.set("rapids", 0);
    m.set("wild", 0);
    m.set("period", Gfx::WATER_AL_PERIOD);
    return m;
}

Material shadow() {
    Material m(SHADOW);
    m.set("strength", 0.68);
    m.set("blur", 0.014);
    return m;
}

Material flag() {
    Material m(FLAG, FLAG_WAVES);
    m.set("amp", 5);
    m.set("len", 40);
    m.set("speed", 5);
    m.set("phase", 0);
    return m;
}

Material grade() {
    Material m(std::string(GREY) + GRADE);
    m.set("desat", 0.34);
    m.set("warm", {1.03F, 1, 0.9F});
    return m;
}

Material painted_ground() {
    Material m(PAINTED_GROUND);
    m.set("zoom", 1);
    return m;
}

Material soil() {
    Material m(std::string(GREY) + SOIL);
    m.set("reps", 20);
    return m;
}

}  // namespace

Material Gfx::mat(std::string_view name) {
    struct Entry {
        std::string_view name;
        Material material;
    };
    // Never freed: at the end of the program the screen is gone before such a static would be.
    static const auto& known = *new std::vector<Entry>{{"water", water()},
                                                       {"shadow", shadow()},
                                                       {"flag", flag()},
                                                       {"grade", grade()},
                                                       {"soil", soil()},
                                                       {"painted_ground", painted_ground()},
                                                       {"painted_scenery", Material(PAINTED_SCENERY)}};
    const auto found =
        std::find_if(known.begin(), known.end(), [name](const Entry& e) { return e.name == name; });
    assert(found != known.end());
    return found->material;
}
