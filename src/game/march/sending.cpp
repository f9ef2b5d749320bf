#include "game/march/sending.h"

#include "base/format.h"
#include "content/game.h"
#include "content/talents.h"
#include "game/city/buildings.h"
#include "game/city/stock.h"
#include "game/city/troops.h"
#include "game/heroes/heroes.h"
#include "game/heroes/talents.h"
#include "game/march/marches.h"
#include "game/march/position.h"
#include "game/march/refusals.h"
#include "game/march/routes.h"
#include "game/march/speed.h"
#include "game/march/squads.h"
#include "game/march/targets.h"
#include "kingdom/gates.h"

namespace {

std::string second_hero_block(const GameState& state, HeroId hero, HeroId second) {
    if (second.empty()) return "";
    if (!rules::second_hero_open(state))
        return state.bw(text::filled("Второй герой — с ратуши %d", data().talents.second_hero_town_hall));
    if (second == hero) return "Второй герой — другой";
    if (!state.heroes.contains(second)) return "Нужен командир";
    return rules::hero_busy(state, second) ? "Второй герой уже в походе" : "";
}

std::string slots_block(const GameState& state) {
    const int out = rules::armies_out(state), slots = rules::march_slots(state);
    return out >= slots ? text::filled("Все отряды в походе (%d из %d)", out, slots) : "";
}

std::string size_block(const GameState& state, const Army& army, HeroId hero) {
    const int most = rules::march_capacity(state, hero);
    return rules::troops_total(army) > most ? text::filled("В отряде не больше %d", most) : "";
}

std::string stock_block(const GameState& state, const Army& army) {
    return rules::holds(state.troops, army) ? "" : "Столько войск нет в городе";
}

std::string army_block(const GameState& state, const Army& army, HeroId hero) {
    if (rules::troops_total(army) <= 0) return "Выберите войска";
    if (!state.heroes.contains(hero)) return "Нужен командир";
    for (const std::string& why :
         {slots_block(state), size_block(state, army, hero), stock_block(state, army)})
        if (!why.empty()) return why;
    return rules::hero_busy(state, hero) ? "Герой уже в походе" : "";
}

/// Gates and holy sites are taken by armies of several players alone.
std::string site_block(const GameState& state, const MapObject& site, MarchKind kind) {
    const bool is_own = rules::is_ally(state, site.alliance);
    if (site.kind == ObjectKind::gate) {
        if (is_own) return "Проход держит ваш альянс — гарнизон укрепляют из окна прохода";
        if (!is_rally(kind)) return "Проход берут только сбором альянса — «Сбор альянса»";
        const bool is_shut = gates::kind_of(site) == GateKind::throne && !gates::throne_open(state.now());
        return is_shut ? "Врата Трона берут только в Битву за Трон" : "";
    }
    if (site.kind != ObjectKind::holy) return "";
    if (is_own) return "Святыню держит ваш альянс — гарнизон укрепляют из окна святыни";
    return is_rally(kind) ? "" : "Святыню берут только сбором альянса — «Сбор альянса»";
}

std::string reinforce_block(const GameState& state, const MapObject* city, const Army& army) {
    if (!city || city->kind != ObjectKind::player || city->uid == state.uid)
        return "Подкрепление — в город союзника";
    if (!rules::is_ally(state, city->alliance)) return "Подкрепление — только союзнику по альянсу";
    const int room = state.world->reinforce_room(city->uid);
    if (room <= 0) return data().race_words("У союзника нет мест в посольстве", city->race);
    if (rules::troops_total(army) <= room) return "";
    return data().race_words(text::filled("Посольство союзника примет ещё %s", text::fmt(room)), city->race);
}

/// Whole soldiers only.
Army whole(const Army& army) {
    Army soldiers;
    for (const auto& [troop, count] : army)
        if (count >= 1) soldiers[troop] = std::trunc(count);
    return soldiers;
}

void take_out(Army& city, const Army& army) {
    for (const auto& [troop, count] : army) city[troop] = std::max(0.0, city.get(troop) - count);
}

std::vector<Squad> real_squads(const std::vector<SquadOrder>& orders) {
    std::vector<Squad> squads;
    for (const SquadOrder& order : orders)
        if (rules::troops_total(order.troops) > 0)
            squads.push_back({.hero = order.hero, .troops = whole(order.troops)});
    return squads;
}

Army merged(const std::vector<Squad>& squads) {
    Army all;
    for (const Squad& squad : squads) rules::add_to(all, squad.troops);
    return all;
}

std::string squads_block(const GameState& state, const std::vector<Squad>& squads) {
    for (std::size_t i = 0; i < squads.size(); ++i) {
        const HeroId hero = squads[i].hero;
        if (!state.heroes.contains(hero)) return "Нужен командир для каждого отряда";
        if (std::string why = size_block(state, squads[i].troops, hero); !why.empty()) return why;
        const auto before = std::span(squads).first(i);
        if (std::ranges::find(before, hero, &Squad::hero) != before.end()) return "Один герой — один отряд";
        if (rules::hero_busy(state, hero)) return "Герой уже в походе";
    }
    return stock_block(state, merged(squads));
}

std::string scouts_block(const GameState& state, const MarchTarget& target) {
    constexpr std::ptrdiff_t TO_PLAYERS = 10, ELSEWHERE = 50;
    const bool is_to_player = rules::is_players_city(target);
    const std::ptrdiff_t out = std::ranges::count_if(state.marches, [&](const March& march) {
        return march.kind == MarchKind::scout && rules::is_players_city(march.target) == is_to_player;
    });
    return out < (is_to_player ? TO_PLAYERS : ELSEWHERE) ? "" : "Все разведчики в пути — дождитесь их";
}

}  // namespace

std::string rules::march_block(GameState& state, const MarchTarget& target, const Army& army, HeroId hero,
                               MarchKind kind, HeroId hero2) {
    if (kind == MarchKind::scout) {
        if (std::string why = scouts_block(state, target); !why.empty()) return why;
    } else {
        if (std::string why = second_hero_block(state, hero, hero2); !why.empty()) return why;
        if (std::string why = army_block(state, army, hero); !why.empty()) return why;
    }
    if (target.empty()) return kind == MarchKind::scout || kind == MarchKind::move ? "" : "Нет цели";
    if (std::string why = target_block(state, target); !why.empty()) return why;
    const MapObject* const object = obj(state, target);
    if (std::string why = object ? site_block(state, *object, kind) : field_block(state, target, kind);
        !why.empty())
        return why;
    const std::optional<Vec2> there = obj_pos(state, target, state.sys_time());
    if (kind != MarchKind::rally_join && there)
        if (std::string why = ring_block_to(state, state.home_pos(), *there, target); !why.empty())
            return why;
    if (kind == MarchKind::reinforce) return reinforce_block(state, object, army);
    return object ? foe_block(state, *object, kind) : "";
}

ActionResult rules::send_march(GameState& state, const MarchTarget& target, const Army& army,
                               OrNone<HeroId> hero, MarchKind kind, OrderPoint to, OrNone<HeroId> hero2,
                               bool stay) {
    if (is_rally(kind) || kind == MarchKind::cart) return ActionResult::refused();
    if (std::string why = march_block(state, target, army, hero, kind, hero2); !why.empty())
        return ActionResult::refused(std::move(why));
    const std::optional<Vec2> there = target.empty() ? to.at : obj_pos(state, target, state.sys_time());
    if (!there || !is_on_map(state, *there)) return ActionResult::refused("Нет цели");
    March march{.kind = kind, .target = target, .to = *there};
    if (kind != MarchKind::scout) {
        march.hero = hero;
        march.hero2 = hero2;
        march.troops = whole(army);
        march.stay = stay && kind == MarchKind::attack;
    }
    const Army soldiers = march.troops;
    if (add_march(state, std::move(march), true).empty()) return ActionResult::refused(std::string(NO_PATH));
    take_out(state.troops, soldiers);
    give_up_shield(state, target, kind);
    state.sound("march");
    state.commit();
    return {};
}

std::string rules::rally_block(GameState& state, const MarchTarget& target,
                               const std::vector<SquadOrder>& orders) {
    const std::vector<Squad> squads = real_squads(orders);
    const MapObject* const object = obj(state, target);
    const int most = object ? rally_size(*object) : 1;
    if (squads.empty()) return "Выберите войска";
    if (static_cast<int>(squads.size()) > most) return text::filled("В сборе не больше %d отрядов", most);
    if (std::string why = slots_block(state); !why.empty()) return why;
    if (std::string why = squads_block(state, squads); !why.empty()) return why;
    if (!object) return "Нет цели";
    if (!obj_alive(*object)) return "Цель пока пуста";
    return ring_block_to(state, state.home_pos(), object->at(), target);
}

ActionResult rules::send_rally(GameState& state, const MarchTarget& target,
                               const std::vector<SquadOrder>& orders) {
    if (std::string why = rally_block(state, target, orders); !why.empty())
        return ActionResult::refused(std::move(why));
    std::vector<Squad> squads = real_squads(orders);
    if (squads.size() == 1)
        return send_march(state, target, squads[0].troops, squads[0].hero, MarchKind::attack, {}, {}, false);
    const Army soldiers = merged(squads);
    March march{.target = target,
                .hero = squads[0].hero,
                .troops = soldiers,
                .squads = std::move(squads),
                .to = obj(state, target)->at()};
    add_march(state, std::move(march), false);
    take_out(state.troops, soldiers);
    state.stats[Counter::rallies] += 1;
    state.commit();
    return {};
}

std::int64_t rules::send_time(const GameState& state, std::span<const Vec2> path, const Army& army,
                              HeroId hero) {
    constexpr std::int64_t SHORTEST = 5;
    return travel_time(state, path, army_speed(state, army, hero), SHORTEST);
}

Id rules::add_march(GameState& state, March march, bool strict) {
    const Route route = path_for(state, march.troops, march.target, march.to);
    if (strict && route.fallback) return {};
    march.id = Id("m" + std::to_string(state.next_id++));
    march.phase = MarchPhase::out;
    march.initial = static_cast<int>(troops_total(march.troops));
    march.from = state.home_pos();
    march.path = route.points;
    march.start = state.now();
    march.arrive = march.start + send_time(state, march.path, march.troops, march.hero);
    return state.marches.emplace_back(std::move(march)).id;
}
