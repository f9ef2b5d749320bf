#include "effects/skill_fx.h"

#include <algorithm>

#include "content/data.h"
#include "content/heroes.h"
#include "effects/skill_kinds.h"
#include "effects/steps.h"

namespace {

Colour colour_of(SkillKind kind) {
    constexpr Colour COL[] = {
        Colour::hex("fff0c0"),  // burst
        Colour::hex("f2ff9a"),  // volley
        Colour::hex("ff8a2a"),  // dot
        Colour::hex("7fd65a"),  // stun
        Colour::hex("c9b79a"),  // armor_break
        Colour::hex("9fdcff"),  // warcry
        Colour::hex("ffd56a"),  // shield
        Colour::hex("d08a4a"),  // fortify
        Colour::hex("6dff8a"),  // heal
        Colour::hex("e8f4ff"),  // dive
        Colour::hex("ff3a2a"),  // berserk
        Colour::hex("ffd23a"),  // rage_steal
    };
    static_assert(std::size(COL) == names_of<SkillKind>.size());
    return COL[static_cast<std::size_t>(kind)];
}

}  // namespace

const SkillEffect* SkillFx::effect(std::string_view skill_name) {
    const SkillEffect* found = nullptr;
    for (const Hero& hero : data().heroes)
        if (hero.active_skill.name == skill_name) found = &hero.active_skill.effect;
    return found;
}

const SkillEffect* SkillFx::effect(const BattleEvent& event) {
    return row_of(event.kind).is_cast ? effect(event.name) : nullptr;
}

double SkillFx::life(const SkillEffect& effect) {
    switch (effect.kind) {
        case SkillKind::volley:
            return std::max(1.2, static_cast<double>(effect.hits));
        case SkillKind::shield:
        case SkillKind::fortify:
        case SkillKind::dot:
        case SkillKind::heal:
        case SkillKind::stun:
        case SkillKind::armor_break:
            return math::clamp(std::max(1.0, static_cast<double>(effect.dur)), 1.2, 10);
        case SkillKind::warcry:
            return 1.4;
        default:
            return 1.1;
    }
}

void SkillFx::draw(Item& item, const Cast& cast, bool fx_low) {
    constexpr double AREA = 118, FADES = 0.3;
    const double life = SkillFx::life(*cast.effect);
    if (cast.age < 0 || cast.age > life) return;
    const Vec2 way = cast.tgt - cast.own, fwd = way.length() > 1 ? way.normalised() : Vec2{1, 0};
    draw_skill_kind(item, cast,
                    {.colour = colour_of(cast.effect->kind),
                     .fade = share((life - cast.age) / FADES),
                     .fwd = fwd,
                     .side = {-fwd.y, fwd.x},
                     .R = AREA * cast.sc,
                     .step = fx_low ? 2 : 1});
}

void SkillFx::recoil(std::span<BattleFigure> figures, std::span<const Cast> casts) {
    constexpr double RISES = 0.15, FALLS = 0.3, FLASH = 0.12;
    constexpr Colour LIT{1.8F, 1.7F, 1.5F};
    for (const Cast& cast : casts) {
        if (is_on_own(cast.effect->kind)) continue;
        const double push =
            10 * cast.sc * (cast.age < RISES ? cast.age / RISES : 1 - (cast.age - RISES) / FALLS);
        if (push <= 0) continue;
        const double flash = share(1 - cast.age / FLASH);
        for (BattleFigure& figure : figures) {
            const Vec2 from_hit = figure.ground - cast.tgt;
            const double far = from_hit.length();
            if (far > 170 * cast.sc) continue;
            const Vec2 by = (far > 1 ? from_hit / far : Vec2{1, 0}) * (push * (1 - far / (220 * cast.sc)));
            figure.p += by;
            figure.ground += by;
            if (flash > 0) figure.tint = figure.tint.lerp(LIT, alpha(0.6 * flash));
        }
    }
}
