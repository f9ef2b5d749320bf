#include "game/march/presets.h"

#include "game/city/troops.h"
#include "game/heroes/heroes.h"
#include "game/march/marches.h"

namespace {

bool is_place(const GameState& state, int place) { return place >= 0 && place < std::ssize(state.presets); }

}  // namespace

bool rules::can_save_preset(const GameState& state, int place, OrNone<HeroId> hero, OrNone<HeroId> hero2,
                            const Army& army) {
    constexpr std::size_t MOST_KINDS = 8;
    constexpr int MOST_TIER = 5;
    if (!is_place(state, place) || troops_total(army) <= 0 || army.size() > MOST_KINDS) return false;
    if (!hero.empty() && !state.heroes.contains(hero)) return false;
    if (!hero2.empty() && (hero2 == hero || !state.heroes.contains(hero2))) return false;
    const int most = march_capacity(state, hero);
    return std::ranges::all_of(army, [=](const auto& entry) {
        const auto& [troop, n] = entry;
        return troop.tier >= 1 && troop.tier <= MOST_TIER && n >= 1 && n <= most && n == std::trunc(n);
    });
}

bool rules::save_preset(GameState& state, int place, OrNone<HeroId> hero, OrNone<HeroId> hero2,
                        const Army& army) {
    if (!can_save_preset(state, place, hero, hero2, army)) return false;
    state.presets[static_cast<std::size_t>(place)] = {hero, hero2, army};
    state.commit();
    return true;
}

std::optional<PresetFill> rules::preset_fill(const GameState& state, int place, double most) {
    if (!is_place(state, place)) return std::nullopt;
    const MarchPreset& preset = state.presets[static_cast<std::size_t>(place)];
    if (preset.army.empty()) return std::nullopt;
    PresetFill fill;
    double total = 0;
    for (const auto& [troop, wanted] : preset.army) {
        const double n = std::min(wanted, std::trunc(state.troops.get(troop)));
        fill.cut = fill.cut || n < wanted;
        fill.army[troop] = n;
        total += n;
    }
    if (total > most) {
        for (auto& [troop, n] : fill.army) n = math::round_down(n * most / total);
        fill.cut = true;
    }
    const auto free = [&](HeroId id) {
        return state.heroes.contains(id) && !hero_busy(state, id) ? id : HeroId();
    };
    fill.hero = free(preset.hero);
    fill.hero2 = free(preset.hero2);
    return fill;
}
