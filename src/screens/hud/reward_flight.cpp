#include "screens/hud/reward_flight.h"

#include "engine/animation.h"
#include "kit/ui.h"

namespace {

constexpr double SIZE = 48, APART = 0.08, TAKES = 0.7, SHRINKS_TO = 0.6;
constexpr int OF_EACH = 3;

Texture picture_of(const GameState& game, RewardKind kind) {
    if (const auto resource = resource_of(kind)) return UI::icon_tex(name_of(*resource));
    if (speedup_of(kind)) return UI::icon_tex("speedup");
    return kind == RewardKind::troops ? UI::unit_tex(game.race, TroopType::infantry) : Texture();
}

/// Its middle goes from one point to the other.
void fly(Control& overlay, const Texture& picture, Vec2 from, Vec2 to, double delay) {
    Image& icon = overlay.add(UI::image(picture, {SIZE, SIZE}));
    const Vec2 half = Vec2{0.5, 0.5} * SIZE;
    icon.set_position(from - half);
    icon.item().set_pivot(half);
    const auto move = [&icon, from, to, half](double k) {
        icon.set_position(from.lerp(to, k) - half);
        icon.item().set_scale(1 + (SHRINKS_TO - 1) * k);
    };
    icon.animate(
        Animation().change(0, 1, TAKES, move, Ease::QUAD_IN, delay).call([&icon] { icon.remove(); }));
}

}  // namespace

void fly_reward(Control& overlay, const GameState& game, const TopBar& counted, const Reward& reward,
                Vec2 from) {
    constexpr double FROM_RIGHT = 200, FROM_TOP = 34;  // where the rest is kept
    int place = 0;
    for (const RewardPart& part : reward) {
        const Texture picture = picture_of(game, part.kind);
        if (!picture) continue;
        const auto resource = resource_of(part.kind);
        const Vec2 to = resource ? overlay.to_local(counted.place_of(*resource).center())
                                 : Vec2{overlay.size().x - FROM_RIGHT, FROM_TOP};
        for (int j = 0; j < OF_EACH; ++j)
            fly(overlay, picture, overlay.to_local(from) + Vec2{14.0 * j - 14, 6.0 * j}, to,
                APART * (OF_EACH * place + j));
        ++place;
    }
}
