#include "game/march/composition.h"

#include "content/heroes.h"
#include "content/table.h"
#include "game/city/troops.h"
#include "game/heroes/heroes.h"
#include "game/march/marches.h"
#include "game/march/presets.h"

namespace {

HeroId free_hero(const GameState& state, std::span<const Squad> taken) {
    for (const Hero& hero : data().heroes)
        if (state.heroes.contains(hero.id) && !rules::hero_busy(state, hero.id) &&
            std::ranges::find(taken, hero.id, &Squad::hero) == taken.end())
            return hero.id;
    return {};
}

/// Nobody stays whom the city doesn't have. Whom the hero cannot lead leaves from the last kind on.
void trim(const GameState& state, Composition& composition) {
    Army& army = composition.squad().troops;
    for (auto& [troop, count] : army)
        count = math::clamp(count, 0, rules::soldiers_left(state, composition, troop));
    double excess = static_cast<double>(rules::troops_total(army)) -
                    rules::march_capacity(state, composition.squad().hero);
    for (auto part = army.end(); part != army.begin() && excess > 0;) {
        --part;
        const double cut = std::min(excess, part->second);
        part->second -= cut;
        excess -= cut;
    }
}

}  // namespace

Composition rules::compose(const GameState& state, std::size_t squads) {
    Composition composition;
    Army stock;
    for (const auto& [troop, count] : state.troops)
        if (count >= 1) stock[troop] = std::floor(count);
    for (std::size_t i = 0; i < std::max<std::size_t>(squads, 1); ++i) {
        double room = march_capacity(state);
        Squad squad{.hero = free_hero(state, composition.squads)};
        for (auto& [troop, left] : stock) {
            const double count = std::min(left, room);
            squad.troops[troop] = count;
            left -= count;
            room -= count;
        }
        composition.squads.push_back(std::move(squad));
    }
    composition.offered = composition.squads;
    return composition;
}

void rules::recompose(const GameState& state, Composition& composition) {
    const std::size_t at = composition.at;
    const bool is_offer = composition.squads == composition.offered;
    const bool lacks_hero = std::ranges::any_of(composition.squads, &HeroId::empty, &Squad::hero);
    // Nobody could go. Whoever comes home to lead them brings soldiers, too.
    if (is_offer && lacks_hero) composition = compose(state, composition.squads.size());
    for (Squad& squad : composition.squads)
        if (squad.hero.empty()) squad.hero = free_hero(state, composition.squads);
    for (composition.at = 0; composition.at < composition.squads.size(); ++composition.at) {
        for (const auto& [troop, count] : state.troops)
            if (count >= 1) composition.squad().troops[troop] += 0;
        trim(state, composition);
    }
    composition.at = at;
    if (is_offer) composition.offered = composition.squads;
}

double rules::soldiers_left(const GameState& state, const Composition& composition, Troop troop) {
    double left = std::floor(state.troops.get(troop));
    for (const Squad& squad : composition.squads)
        if (&squad != &composition.squad()) left -= squad.troops.get(troop);
    return std::max(0.0, left);
}

double rules::soldiers_allowed(const GameState& state, const Composition& composition, Troop troop) {
    const Squad& squad = composition.squad();
    const double others = static_cast<double>(troops_total(squad.troops)) - squad.troops.get(troop);
    const double room = std::max(0.0, march_capacity(state, squad.hero) - others);
    return std::min(soldiers_left(state, composition, troop), room);
}

void rules::choose_soldiers(const GameState& state, Composition& composition, Troop troop, double count) {
    composition.squad().troops[troop] =
        math::clamp(std::trunc(count), 0, soldiers_allowed(state, composition, troop));
}

void rules::choose_most(const GameState& state, Composition& composition) {
    std::vector<Troop> kinds;
    for (const auto& [troop, count] : composition.squad().troops) kinds.push_back(troop);
    std::ranges::stable_sort(kinds, std::ranges::greater(), &Troop::tier);
    choose_none(composition);
    for (const Troop troop : kinds)
        choose_soldiers(state, composition, troop, soldiers_left(state, composition, troop));
}

void rules::choose_none(Composition& composition) {
    for (auto& [troop, count] : composition.squad().troops) count = 0;
}

std::optional<bool> rules::choose_preset(const GameState& state, Composition& composition, int place) {
    constexpr double ANY = 1e9;
    const std::optional<PresetFill> all = preset_fill(state, place, ANY);
    if (!all) return std::nullopt;
    Squad& squad = composition.squad();
    // Whom it brings leads it, and may lead more than whoever was chosen before.
    if (!all->hero.empty()) squad.hero = all->hero;
    squad.hero2 = all->hero2;
    const PresetFill fill = *preset_fill(state, place, march_capacity(state, squad.hero));
    choose_none(composition);
    for (const auto& [troop, count] : fill.army) squad.troops[troop] = count;
    return fill.cut;
}

std::vector<Squad> rules::chosen_squads(const Composition& composition) {
    std::vector<Squad> chosen = composition.squads;
    for (Squad& squad : chosen) {
        squad.troops.erase_if([](const auto& part) { return part.second < 1; });
        if (squad.hero2 == squad.hero) squad.hero2 = {};
    }
    std::erase_if(chosen, [](const Squad& squad) { return squad.troops.empty(); });
    return chosen;
}
