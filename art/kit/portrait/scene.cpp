#include "scene.h"

#include "threads.h"

namespace {

struct Lamp {
    Vec from;  ///< its direction
    Vec light;
    float wide;  ///< how soft its shadows are
};
/// One warm key light from the upper left front, and a cool one from behind that draws the edge on the right.
const Lamp KEY{unit({-0.62F, 0.60F, 0.72F}), {2.20F, 1.70F, 1.14F}, 0.20F};
const Lamp RIM{unit({0.62F, 0.46F, -0.72F}), {3.6F, 4.3F, 5.4F}, 0.16F};

constexpr float HAIR_SHADOW = 0.27F;  ///< how much a single hair keeps back
constexpr float THIN = 0.10F;         ///< light seeps this far through skin
constexpr float SCATTER = 0.045F;     ///< and spreads this far below it

Vec sky(Vec d) {
    const Vec ground{0.15F, 0.10F, 0.075F}, front{0.35F, 0.36F, 0.43F}, top{0.30F, 0.39F, 0.56F};
    const Vec light = d.y < 0 ? mix(front, ground, ramp(0, -0.7F, d.y)) : mix(front, top, ramp(0, 0.8F, d.y));
    return light * (0.56F + 0.30F * d.z - 0.16F * d.x);
}

/// What polished metal mirrors: the sky with both lamps, a dark line of hills, warm ground.
Vec mirrored(Vec d) {
    const float line = d.y + 0.12F * std::sin(d.x * 3 + 1);
    const Vec light = sky(d) * mix(0.25F, 1.9F, ramp(0.02F, 0.30F, std::abs(line - 0.05F)));
    return light + KEY.light * (2.4F * ramp(0.80F, 0.97F, dot(d, KEY.from))) +
           RIM.light * (1.1F * ramp(0.70F, 0.95F, dot(d, RIM.from)));
}

/// A direction near another one.
Vec scattered(Vec d, float wide, Dice& dice) {
    const float x = dice.roll(-1, 1), y = dice.roll(-1, 1), z = dice.roll(-1, 1);
    return unit(d + Vec{x, y, z} * wide);
}

Vec towards_half(Vec out, Dice& dice) {
    for (;;) {
        const float x = dice.roll(-1, 1), y = dice.roll(-1, 1), z = dice.roll(-1, 1);
        const Vec d{x, y, z};
        if (const float size = dot(d, d); size < 1 && size > 1e-4F)
            return unit(out * 1.001F + d / std::sqrt(size));
    }
}

}  // namespace

struct Scene::Place {
    Vec at, out, along;  ///< `along` only for hair
    Look look;
    Vec soft;  ///< where a skin faces without its small bumps
};

void Scene::add(Solid solid, const Pose& pose) {
    std::vector<Triangle> skin = surface_of(solid.shape, solid.space, solid.cell);
    for (Triangle& t : skin) t = {pose.out(t.a), pose.out(t.b), pose.out(t.c)};
    rays_.add(static_cast<int>(things_.size()), skin);
    things_.push_back({std::move(solid), nullptr, 0, {}, {}, pose});
}

void Scene::add(const Hair& hair, const Pose& pose) {
    Thing thing{{}, hair.colour, hair.gloss, hair.strands, {}, pose};
    std::vector<Piece> pieces;
    for (std::size_t s = 0; s < hair.strands.size(); ++s) {
        const Strand& strand = hair.strands[s];
        const float count = static_cast<float>(strand.points.size() - 1);
        const auto thick = [&](std::size_t i) {
            const float t = static_cast<float>(i) / count;
            return strand.thick * (1 - 0.85F * t * t * t) * (0.45F + 0.55F * std::min(t * 6, 1.F));
        };
        for (std::size_t i = 0; i + 1 < strand.points.size(); ++i) {
            pieces.push_back(
                {pose.out(strand.points[i]), pose.out(strand.points[i + 1]), thick(i), thick(i + 1)});
            thing.pieces.emplace_back(static_cast<int>(s), static_cast<int>(i));
        }
    }
    rays_.add(static_cast<int>(things_.size()), pieces);
    things_.push_back(std::move(thing));
}

Scene::Place Scene::place_of(const Ray& ray, const Touch& touch, bool exact) const {
    const Thing& thing = things_[static_cast<std::size_t>(touch.part)];
    const Vec at = ray.from + ray.to * touch.far, own = thing.pose.in(at);
    if (touch.hair) {
        const auto [number, piece] = thing.pieces[static_cast<std::size_t>(touch.piece)];
        const Strand& strand = thing.strands[static_cast<std::size_t>(number)];
        const auto i = static_cast<std::size_t>(piece);
        const Vec along = unit(thing.pose.out_direction(strand.points[i + 1] - strand.points[i]));
        const float t =
            (static_cast<float>(piece) + touch.along) / static_cast<float>(strand.points.size() - 1);
        const Vec side = unit(cross(ray.to, along));
        const Vec out =
            side * touch.across - ray.to * std::sqrt(std::max(1 - touch.across * touch.across, 0.F));
        return {at,
                unit(out - along * dot(out, along)),
                along,
                {thing.hair_colour(t, strand.shade, own), Stuff::HAIR, thing.hair_gloss}};
    }
    if (!exact) return {at, -ray.to, {}, thing.solid.look(own, thing.pose.in_direction(-ray.to))};
    const Shape& shape = thing.solid.shape;
    const auto facing = [&](float step) {
        const Vec a{1, -1, -1}, b{-1, -1, 1}, c{-1, 1, -1}, d{1, 1, 1};
        return unit(a * shape(own + a * step) + b * shape(own + b * step) + c * shape(own + c * step) +
                    d * shape(own + d * step));
    };
    const Vec out = facing(0.002F);
    const Look look = thing.solid.look(own, out);
    Vec soft = out;
    if (look.stuff == Stuff::SKIN) {
        const Vec smooth = facing(SCATTER);
        soft = mix(out, smooth, ramp(0.3F, 0.8F, dot(out, smooth)));  // thin ears have no inside
    }
    return {at, thing.pose.out_direction(out), {}, look, thing.pose.out_direction(soft)};
}

Vec Scene::around(const Ray& ray, Dice& dice) const {
    const Touch touch = rays_.first(ray);
    if (!touch) return sky(ray.to);
    const Place place = place_of(ray, touch, false);
    if (place.look.stuff == Stuff::GLOW) return place.look.colour;
    Vec light{0.13F, 0.13F, 0.15F};
    if (!rays_.blocked({place.at - ray.to * 0.02F, KEY.from}, 8, HAIR_SHADOW, dice))
        light += KEY.light * 0.35F;
    return place.look.colour * light;
}

namespace {

Vec on_hair(const Look& look, const Lamp& lamp, Vec out, Vec along, Vec seen, Vec from, Vec half) {
    // A hair shines across its length, wherever on it the lamp stands.
    const float slant = dot(along, from), shine = dot(along, half);
    const float across = std::sqrt(std::max(1 - slant * slant, 0.F));
    const float straight = std::sqrt(std::max(1 - shine * shine, 0.F));
    const float bright = across * (0.45F + 0.55F * clamp(dot(out, from) * 0.6F + 0.4F)) *
                         mix(0.4F, 0.85F, clamp(dot(seen, from) + 0.8F));
    const Vec glint =
        (look.colour * 1.6F + Vec{0.03F, 0.03F, 0.03F}) * (look.gloss * 0.5F * std::pow(straight, 60.F));
    // From behind it shines through, so that the outline glows.
    const Vec through = (look.colour * 1.5F + Vec{0.05F, 0.05F, 0.05F}) * (0.45F * clamp(-dot(from, seen)));
    return lamp.light * (look.colour * bright + glint + through);
}

/// `seep` is how far around the edge of its shadow each colour of the light comes.
/// Red light spreads farthest in skin, so that bumps show least in it.
Vec on_surface(const Look& look, const Lamp& lamp, Vec seep, Vec out, Vec soft, Vec seen, Vec from,
               Vec half) {
    const float facing = dot(out, from), far = dot(soft, from);
    const auto bright = [&](float around, float softly) {
        return clamp((mix(facing, far, softly) + around) / (1 + around));
    };
    const Vec spread{bright(seep.x, 1), bright(seep.y, 0.7F), bright(seep.z, 0.5F)};
    if (look.stuff == Stuff::METAL) return lamp.light * look.colour * spread * 0.25F;  // the rest it mirrors
    const float near = clamp(dot(out, half)), edge = std::pow(1 - clamp(dot(seen, half)), 4.F);
    const float shine = look.gloss * (0.04F + 0.5F * edge) *
                        (2.2F * std::pow(near, 24.F) + 0.8F * std::pow(near, 7.F)) * clamp(facing * 4);
    return lamp.light * (look.colour * spread + Vec{shine, shine, shine});
}

/// The lamp in an eye as a painter sets it: a sharp light above the pupil, and a faint one opposite.
Vec catchlight(Vec back) {
    const float sharp = ramp(0.962F, 0.974F, dot(back, unit({-0.34F, 0.46F, 0.82F})));
    const float faint = ramp(0.93F, 0.97F, dot(back, unit({0.42F, -0.25F, 0.86F})));
    return Vec{2.6F, 2.52F, 2.39F} * sharp + Vec{0.175F, 0.23F, 0.315F} * faint;
}

}  // namespace

Vec Scene::shaded(const Ray& ray, const Place& at, Dice& dice) const {
    const Look& look = at.look;
    if (look.stuff == Stuff::GLOW) return look.colour;
    const bool hair = look.stuff == Stuff::HAIR, skin = look.stuff == Stuff::SKIN,
               metal = look.stuff == Stuff::METAL;
    const Vec seen = -ray.to, start = at.at + at.out * 0.004F;
    // Light that seeps through turns the edge of a shadow on skin red.
    const Vec seep = skin ? Vec{0.30F, 0.13F, 0.07F} : Vec{};

    Vec light;
    for (const Lamp& lamp : {KEY, RIM}) {
        const Vec from = scattered(lamp.from, skin ? 1.4F * lamp.wide : lamp.wide, dice);
        if (!hair && dot(at.out, from) <= -seep.x) continue;
        const float skip = skin ? THIN * dice.roll() : hair ? 0.02F : 0;
        if (rays_.blocked({start + from * skip, from}, 12, HAIR_SHADOW, dice)) continue;
        const Vec half = unit(from + seen);
        light += hair ? on_hair(look, lamp, at.out, at.along, seen, from, half)
                      : on_surface(look, lamp, seep, at.out, at.soft, seen, from, half);
    }
    const Vec way = towards_half(at.out, dice);
    light += look.colour * around({start, way}, dice) * (metal ? 0.3F : 1.F);

    const Vec back = ray.to - at.out * (2 * dot(ray.to, at.out));
    if (look.stuff == Stuff::EYE) light += catchlight(back);
    if (metal) {
        const Ray mirror{start, scattered(back, 0.32F * (1 - look.gloss), dice)};
        const Vec shown = rays_.first(mirror) ? around(mirror, dice) : mirrored(mirror.to);
        const float edge = std::pow(1 - clamp(dot(seen, at.out)), 4.F);
        light += mix(look.colour, Vec{0.8F, 0.85F, 0.95F}, edge) * shown;
    }
    return light;
}

Vec Scene::seen(const Ray& ray, bool& hit, Dice& dice) const {
    const Touch touch = rays_.first(ray);
    hit = static_cast<bool>(touch);
    if (!hit) return {};
    const Vec light = shaded(ray, place_of(ray, touch, true), dice);
    return least(light, {6, 6, 6});
}

std::vector<Vec> Scene::picture(const Frame& frame, const std::function<Vec(float, float)>& back) {
    rays_.sort();
    const auto width = static_cast<float>(frame.width), height = static_cast<float>(frame.height);
    const float size = frame.high / height;  // of a pixel
    const Vec viewer{0, 0.1F, 17};
    std::vector<Vec> pixels(static_cast<std::size_t>(frame.width) * static_cast<std::size_t>(frame.height));
    side_by_side(frame.height, [&](int y) {
        Dice dice(static_cast<std::uint32_t>(y) + 1);
        for (int x = 0; x < frame.width; ++x) {
            Vec sum;
            for (int i = 0; i < frame.rays; ++i) {
                const float px = static_cast<float>(x) +
                                 (static_cast<float>(i) + dice.roll()) / static_cast<float>(frame.rays);
                const float py = static_cast<float>(y) + dice.roll();
                const Vec to{(px - frame.column * width) * size, (frame.row * height - py) * size, 0};
                bool hit = false;
                const Vec light = seen({viewer, unit(to - viewer)}, hit, dice);
                sum += hit ? light : back(px / width, py / height);
            }
            pixels[static_cast<std::size_t>(y * frame.width + x)] = sum / static_cast<float>(frame.rays);
        }
    });
    return pixels;
}
