#include "game/defence/scouting.h"

#include "base/format.h"
#include "content/game.h"
#include "content/heroes.h"
#include "content/world.h"
#include "game/city/buildings.h"
#include "game/defence/wall.h"
#include "game/heroes/heroes.h"
#include "game/march/reports.h"
#include "game/march/targets.h"
#include "kingdom/kingdom.h"

namespace {

constexpr std::array PLUNDERED{Resource::food, Resource::wood, Resource::stone, Resource::gold};

}  // namespace

double rules::scout_acc(const GameState& state) {
    constexpr int EXACT_FROM = 5;
    return building_level(state, "watchtower") >= EXACT_FROM ? 0 : 0.05;
}

double rules::fuzz(double v, double accuracy) {
    if (accuracy <= 0 || v < 100) return math::round(v);
    double step = 1;
    while (v / step >= 100) step *= 10;
    return math::round(v / step) * step;
}

ScoutView rules::scout_view(const GameState& state, double accuracy, std::int64_t t) {
    const int hall = building_level(state, TOWN_HALL);
    const auto now = static_cast<double>(t);
    ScoutView view{.name = state.pname,
                   .race = state.race,
                   .town_hall = hall,
                   .wall = building_level(state, WALL),
                   .wall_now = fuzz(wall_at(state.wall_s, wall_max(state), now), accuracy),
                   .wall_max = wall_max(state),
                   .burning = wall_burning(state, now),
                   .accuracy = accuracy};
    for (const Resource res : PLUNDERED)
        view.resources[res] =
            fuzz(std::max(0.0, state.resources.get(res) - data().game.pvp.protected_per_town_hall * hall),
                 accuracy);
    for (const auto& [troop, n] : state.troops)
        if (n >= 1) view.troops[troop] = fuzz(n, accuracy);
    for (const auto& [id, record] : state.heroes)
        if (const auto hero = own_hero(state, id); hero && !hero_busy(state, id))
            view.heroes.push_back({id, hero->row.name, hero->level});
    for (const Reinforcement& ally : state.reinf_in)
        view.garrison.push_back({ally.name, fuzz(army_size(ally.troops), accuracy)});
    return view;
}

ScoutView rules::ai_scout_view(const GameState& state, AiCityId id) {
    const AiCity& city = data().world.ai_cities.at(id);
    const AiCityState* const known = state.ai.find(id);
    const double accuracy = scout_acc(state), wall = math::round(wall_dur(city.level));
    ScoutView view{.name = city.name,
                   .race = known ? known->race : city.race,
                   .town_hall = city.level,
                   .wall = city.level,
                   .wall_now = fuzz(wall, accuracy),
                   .wall_max = wall,
                   .heroes = {{.name = "Воевода гарнизона", .level = city.level}},
                   .accuracy = accuracy};
    const double each = ai_resources(state, id) * city.loot_share / 4;
    for (const Resource res : PLUNDERED) view.resources[res] = fuzz(each, accuracy);
    for (const auto& [troop, n] : ai_garrison(state, id)) view.troops[troop] = fuzz(n, accuracy);
    return view;
}

void rules::add_scout_report(GameState& state, Id city, Vec2 at, ScoutView view, std::int64_t t) {
    state.stats[Counter::scout] += 1;
    state.stats[Counter::scout_city] += 1;
    const std::string name = view.name;
    Report report{.kind = ReportKind::scout,
                  .side = ReportSide::scout,
                  .title = "Разведка: " + name,
                  .time = t,
                  .win = true,
                  .target = name,
                  .target_id = city,
                  .pos = at};
    report.scout = std::move(view);
    add_report(state, std::move(report));
    state.toast(text::filled("Разведка: %s — отчёт в почте", name));
}

void rules::scout_ai_city(GameState& state, Id id, std::int64_t t) {
    const MapObject* const city = state.kingdom->objects.find(id);
    if (city && data().ai_city(city->sub))
        add_scout_report(state, id, city->at(), ai_scout_view(state, AiCityId(city->sub)), t);
}
