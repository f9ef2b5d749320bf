#include "styles.h"

#include <array>

namespace {

/// How high the hair begins, seen around the head from the forehead to the neck.
float hairline(Vec p) {
    constexpr std::array<std::pair<float, float>, 10> LINE{{{0, 0.60F},
                                                            {0.45F, 0.62F},
                                                            {0.80F, 0.48F},
                                                            {1.02F, 0.32F},
                                                            {1.16F, -0.12F},
                                                            {1.42F, -0.02F},
                                                            {1.62F, 0.10F},
                                                            {1.85F, -0.30F},
                                                            {2.3F, -0.55F},
                                                            {3.2F, -0.62F}}};
    const float angle = std::atan2(std::abs(p.x), p.z + 0.02F);
    for (std::size_t i = 0; i + 1 < LINE.size(); ++i) {
        if (angle > LINE[i + 1].first) continue;
        return mix(LINE[i].second, LINE[i + 1].second,
                   (angle - LINE[i].first) / (LINE[i + 1].first - LINE[i].first));
    }
    return LINE.back().second;
}

Growth on_scalp(const Figure& who) {
    const Face face = who.face;
    Growth made;
    made.ground = [face](Vec p) { return face.skull(p); };
    made.space = {{-1, -0.9F, -1.15F}, {1, 1.2F, 1.1F}};
    made.roots = [face](Vec p) {
        const Vec own = face.fitted(p);
        const float line = hairline(own) - 0.12F * (1 - face.forehead) * ramp(0.3F, 0.6F, own.z);
        const float soft = ramp(0.2F, 0.5F, own.z);  // sparser along the forehead
        const float uneven = 0.04F * (noise(own * 8) - 0.5F) * soft;
        return ramp(line - 0.015F - 0.030F * soft, line + 0.025F + 0.055F * soft, own.y + uneven);
    };
    made.length = [](Vec) { return 0.5F; };
    made.count = 24000;
    return made;
}

/// The head together with neck and shoulders, for what is long enough to lie on them.
Shape down_to_shoulders(const Figure& who) {
    return [face = who.face, body = who.body, head = who.head()](Vec p) {
        const float neck = limb(p, {0, -0.70F, -0.16F}, {0, -1.9F, -0.34F}, 0.44F);
        float d = std::min(face.skull(p), neck);
        if (p.y < -0.9F) d = std::min(d, body.trunk(head.out(p)) - 0.10F);
        return d;
    };
}

}  // namespace

Style cropped(float length) {
    return [=](const Figure& who) {
        Growth made = on_scalp(who);
        made.way = [](Vec p, float) {
            return Vec{0.3F * p.x, 0.5F - 1.1F * (p.z < 0), p.z > 0.3F ? 0.3F : -0.6F};
        };
        made.length = [length](Vec) { return length; };
        made.lift = 0.05F;
        made.gather = 0.5F;
        made.locks = 500;
        made.count = 16000;
        return made;
    };
}

Style swept_back(float length) {
    return [=](const Figure& who) {
        Growth made = on_scalp(who);
        made.way = [](Vec p, float along) {
            const float down = p.z < 0.1F ? 0.55F + 1.3F * along : 0;
            return Vec{0.20F * p.x, 0.40F - 0.5F * along - down, -1 + 0.8F * (p.z < -0.75F)};
        };
        made.length = [length](Vec p) { return length * (0.55F + 0.45F * ramp(-0.3F, 0.5F, p.y)); };
        made.lift = 0.12F;
        made.locks = 260;
        return made;
    };
}

Style falling(float length, float parting, bool behind_ears) {
    return [=](const Figure& who) {
        Growth made = on_scalp(who);
        made.ground = down_to_shoulders(who);
        made.roots = [own = made.roots](Vec p) { return p.y > -0.8F ? own(p) : 0; };
        made.way = [parting, behind_ears](Vec p, float along) {
            const float side = p.x > parting ? 1.F : -1.F, top = ramp(0.35F, 0.95F, p.y);
            const float back = behind_ears ? ramp(0.55F, -0.05F, p.y) * ramp(-0.35F, 0.05F, p.z) : 0.2F * top;
            return Vec{side * 1.1F * top + 0.02F, -0.8F - 0.3F * along, -0.35F * top - 1.3F * back};
        };
        made.length = [length](Vec p) { return length * (0.85F + 0.25F * ramp(0, 1, p.y)); };
        made.lift = 0.075F;
        made.stiff = 0.45F;
        made.locks = 200;
        made.count = 28000;
        made.wild = 0.06F;
        return made;
    };
}

Style flowing(float length) {
    return [=](const Figure& who) {
        Growth made = falling(length)(who);
        made.roots = [own = made.roots](Vec p) {
            return own(p) * std::max(ramp(-0.10F, -0.20F, p.z), ramp(0.30F, 0.42F, p.y));
        };
        made.way = [](Vec p, float) {
            const float behind = ramp(-0.15F, -0.45F, p.z);
            return mix(Vec{0.30F * p.x, -0.10F - 0.25F * ramp(0.3F, 0.9F, p.y), -1},
                       Vec{0.25F * p.x, -1, 0.05F}, behind);
        };
        made.wave = 0.02F;
        made.lift = 0.11F;
        made.gather = 0.45F;
        made.count = 32000;
        made.locks = 300;
        return made;
    };
}

Style ruffled(float length) {
    return [=](const Figure& who) {
        Growth made = on_scalp(who);
        made.way = [](Vec p, float along) {
            const float x = noise(p * 3.1F) - 0.5F, z = noise(p * 2.7F + Vec{5, 1, 9}) - 0.5F;
            return Vec{1.5F * p.x + 1.4F * x, 0.55F - 1.2F * along + 0.3F * p.y,
                       0.55F * p.z + 1.4F * z - 0.15F};
        };
        made.length = [length](Vec p) { return length * (0.7F + 0.5F * noise(p * 4)); };
        made.lift = 0.12F;
        made.locks = 230;
        made.wild = 0.3F;
        return made;
    };
}

Style tied(Vec knot) {
    return [=](const Figure& who) {
        Growth made = on_scalp(who);
        made.way = [knot](Vec p, float) { return unit(knot - p); };
        made.length = [knot](Vec p) { return 1.06F * length(knot - p); };
        made.lift = 0.035F;
        made.gather = 0.4F;
        made.stiff = 0.1F;
        made.wild = 0.02F;
        made.locks = 260;
        return made;
    };
}

Style crest(float length) {
    return [=](const Figure& who) {
        Growth made = on_scalp(who);
        made.roots = [own = made.roots](Vec p) { return std::abs(p.x) < 0.17F ? own(p) : 0; };
        made.way = [](Vec p, float along) {
            return Vec{1.2F * p.x, 1.0F + 0.3F * p.y - 0.5F * along, 0.8F * p.z - 0.6F * along};
        };
        made.length = [length](Vec p) { return length * (0.6F + 0.4F * ramp(-0.5F, 0.9F, p.y)); };
        made.lift = 0.0F;
        made.locks = 50;
        made.count = 7000;
        made.wild = 0.16F;
        return made;
    };
}

Style loose_locks(float length, float side) {
    return [=](const Figure& who) {
        Growth made = on_scalp(who);
        made.ground = down_to_shoulders(who);
        made.roots = [face = who.face, side](Vec p) {
            const Vec own = face.fitted(p), m = folded(own);
            if (side * p.x < 0 || m.y < hairline(own)) return 0.F;
            return ramp(0.22F, 0.10F, ::length(m - Vec{0.58F, 0.42F, 0.36F}));
        };
        made.way = [](Vec p, float along) {
            const float out = p.x > 0 ? 1.F : -1.F;
            return Vec{out * (0.50F - 1.1F * along + 0.7F * along * along), -1, 0.12F + 0.20F * along};
        };
        made.length = [length](Vec p) { return length * (0.7F + 0.5F * noise(p * 9)); };
        made.lift = 0.085F;
        made.gather = 0.80F;
        made.stiff = 0.6F;
        made.locks = 14;
        made.count = 1500;
        made.wave = 0.022F;
        made.waves = 1.3F;
        made.thick = 0.0046F;
        made.seed = 21;
        return made;
    };
}

Style beard(float length, float cheeks) {
    return [=](const Figure& who) {
        Face face = who.face;
        face.ears.size = 0.01F;  // else hairs climb them
        Growth made;
        made.ground = [face](Vec p) { return face.shape(p); };
        made.space = {{-0.95F, -1.45F, -0.25F}, {0.95F, 0.1F, 1.15F}};
        made.roots = [face, cheeks](Vec p) {
            const Vec own = face.fitted(p), m = folded(own);
            if (own.y < -1.20F || own.z < -0.05F - 0.2F * own.y) return 0.F;
            const float edge = -0.66F + (0.10F + 0.62F * cheeks) * ramp(0.22F, 0.74F, m.x);
            const bool mouth = m.x < 0.29F * face.mouth.width && own.y > -0.83F;
            return mouth ? 0 : ramp(edge + 0.05F, edge - 0.06F, own.y);
        };
        made.way = [](Vec p, float along) {
            return Vec{-0.10F * p.x, -1, 0.40F * ramp(0.2F, 0.7F, p.z) - 0.35F * along};
        };
        made.length = [length](Vec p) { return length * (0.40F + 0.60F * ramp(0.75F, 0.1F, std::abs(p.x))); };
        made.lift = 0.07F;
        made.gather = 0.50F;
        made.count = 42000;
        made.locks = 760;
        made.thick = 0.0042F;
        made.wave = 0.012F * std::min(length, 1.F);
        made.waves = 1.5F;
        made.ragged = 0.35F;
        made.seed = 7;
        return made;
    };
}

Style moustache(float length, float curl) {
    return [=](const Figure& who) {
        const Face face = who.face;
        Growth made;
        made.ground = [face](Vec p) { return face.shape(p); };
        made.space = {{-0.45F, -0.75F, 0.5F}, {0.45F, -0.35F, 1.2F}};
        made.roots = [face](Vec p) {
            const Vec m = folded(face.fitted(p));
            return m.x < 0.30F && m.y < -0.475F * face.nose.length + 0.04F * m.x && m.y > -0.60F - 0.25F * m.x
                       ? 1.F
                       : 0.F;
        };
        made.way = [curl](Vec p, float along) {
            const float side = p.x > 0 ? 1.F : -1.F;
            return Vec{side * (0.9F - 0.3F * along), -0.75F + (0.3F + 1.9F * curl) * along,
                       0.25F - 0.75F * along};
        };
        // Its ends taper, since the hairs below the nose are the longest.
        made.length = [length](Vec p) { return length * (1 - 0.25F * ramp(0.04F, 0.30F, std::abs(p.x))); };
        made.lift = 0.045F;
        made.gather = 0.50F;
        made.count = 8000;
        made.locks = 130;
        made.thick = 0.0046F;
        made.wave = 0.008F;
        made.waves = 2;
        made.ragged = 0.35F;
        made.seed = 11;
        return made;
    };
}

Style stubble() {
    return [=](const Figure& who) {
        Growth made = beard(0.05F, 0.8F)(who);
        made.length = [](Vec) { return 0.045F; };
        made.lift = 0.004F;
        made.locks = 2500;
        made.count = 6000;
        made.thick = 0.0045F;
        return made;
    };
}

Style brows(float thick, float anger, float lifted) {
    return [=](const Figure& who) {
        const Face face = who.face;
        Growth made;
        made.ground = [face](Vec p) { return face.shape(p); };
        made.space = {{-0.72F, 0, 0.3F}, {0.72F, 0.55F, 1.1F}};
        made.roots = [face, thick, anger, lifted](Vec p) {
            const Vec own = face.fitted(p), m = folded(own);
            const float t = (m.x - 0.085F) / 0.46F;
            if (t < 0 || t > 1) return 0.F;
            // No face has two equal brows.
            const float arch = 0.175F + 0.070F * std::sin(2.5F * t) - 0.035F * t -
                               anger * 0.085F * (0.55F - t) +
                               (own.x > 0 ? lifted * 0.07F + 0.012F : -0.012F * t);
            const float half = 0.042F * thick * (1 - 0.6F * t) * (0.6F + 0.4F * ramp(0, 0.25F, t));
            return ramp(half, 0.55F * half, std::abs(m.y - arch)) * (0.30F + 0.70F * ramp(0, 0.3F, t));
        };
        made.way = [](Vec p, float) {
            return Vec{p.x > 0 ? 1.F : -1.F, 0.55F - 1.4F * std::abs(p.x), -0.35F};
        };
        made.length = [thick](Vec p) {
            return (0.09F + 0.05F * thick) * (1 - 0.55F * ramp(0.25F, 0.55F, std::abs(p.x)));
        };
        made.lift = 0.012F + 0.010F * thick;
        made.gather = 0.35F;
        made.count = 2600;
        made.locks = 130;
        made.thick = 0.0042F;
        made.seed = 5;
        return made;
    };
}

Style under_hat(const Style& style, float height, float slope) {
    return [=](const Figure& who) {
        Growth made = style(who);
        made.roots = [own = made.roots, height, slope](Vec p) {
            return p.y < height + slope * p.z ? own(p) : 0;
        };
        return made;
    };
}

void grow(Figure& who, const Style& style, Tint tint, float grey) {
    const Growth growth = style(who);
    who.face.hair_grounds.emplace_back(growth.roots, mix(colour(tint.dark), colour(tint.light), 0.3F));
    const Dye own = dye(tint), old = dye({0x55565c, 0xc9c8c6});
    who.put_on_head(Hair{strands_of(growth),
                         [=](float along, float shade, Vec p) {
                             const float temples = ramp(0.45F, 0.75F, std::abs(p.x)) * ramp(0.7F, 0.2F, p.y);
                             return mix(own(along, shade, p), old(along, shade, p),
                                        clamp(grey * (0.35F + 1.3F * temples + 0.25F * (shade - 0.5F))));
                         },
                         0.5F});
}

void hang(Figure& who, const std::vector<Strand>& strands, Tint tint) {
    who.put_on_head(Hair{strands, dye(tint), 0.5F});
}
