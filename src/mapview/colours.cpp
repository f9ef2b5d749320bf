#include "mapview/colours.h"

#include <cmath>

#include "base/hash.h"
#include "base/math.h"

namespace {

Colour of_hue(double hue, double saturation, double value) {
    const auto part = [&](double shift) {
        const double k = std::fmod(hue * 6 + shift, 6);
        return static_cast<float>(value * (1 - saturation * math::clamp(std::min(k, 4 - k), 0, 1)));
    };
    return {part(5), part(3), part(1)};
}

}  // namespace

Colour alliance_colour(Id alliance, Id own) {
    if (alliance.empty()) return {0.85F, 0.85F, 0.85F};
    if (alliance == own) return Colour::hex("4aa3ff");
    constexpr double BLUE = 0.58, NEAR_BLUE = 0.12;
    double hue = hash_of(alliance.text()) % 360 / 360.0;
    if (std::abs(hue - BLUE) < NEAR_BLUE) hue = std::fmod(hue + 0.33, 1);
    return of_hue(hue, 0.65, 0.95);
}

Colour camp_colour(Id camp) {
    if (camp == "k1"_id) return Colour::hex("f2c94c");
    if (camp == "k2"_id) return Colour::hex("e0533a");
    if (camp == "k3"_id) return Colour::hex("4fc3a1");
    return Colour::hex("b8b8c8");
}

Colour badge_colour(ObjectKind kind, Id sub) {
    if (sub == "goblin_0"_id) return Colour::hex("3f9a3a");
    if (kind == ObjectKind::camp || kind == ObjectKind::roam) return Colour::hex("b8402e");
    if (kind == ObjectKind::mana) return Colour::hex("2f8fd8");
    if (sub == "food"_id) return Colour::hex("c9a227");
    if (sub == "wood"_id) return Colour::hex("7a5a2e");
    if (sub == "stone"_id) return Colour::hex("7d8288");
    if (sub == "gold"_id) return Colour::hex("e0a81c");
    return Colour::hex("8a6a3a");
}
