#include "base/format.h"
#include "base/random.h"
#include "base/text.h"
#include "battle/battle_sim.h"
#include "content/game.h"
#include "content/heroes.h"
#include "content/object_traits.h"
#include "content/world.h"
#include "game/city/hospital.h"
#include "game/city/resources.h"
#include "game/city/troops.h"
#include "game/heroes/heroes.h"
#include "game/heroes/levels.h"
#include "game/heroes/talents.h"
#include "game/march/chase.h"
#include "game/march/fight_places.h"
#include "game/march/fights.h"
#include "game/march/forecast.h"
#include "game/march/gathering.h"
#include "game/march/marches.h"
#include "game/march/orders.h"
#include "game/march/reports.h"
#include "game/march/targets.h"
#include "kingdom/kingdom.h"

// What a fight on the map leaves behind, and what its marches do next.

namespace {

constexpr std::int64_t HOUR = 3600, MINUTE = 60;

/// A fight that has just ended. Only ids of marches and objects outlast the steps: each looks them up anew.
struct Ended {
    Id host;
    std::int64_t t;
    Fight fight;
    BattleResult result;
    std::vector<Id> joined;  ///< those that still exist

    LossSplit losses;
    Army dead_no_bed, back_city;

    bool win = false;
    Resources loot;
    double exp = 0;
    std::vector<std::string> lines;
    std::optional<BossHealth> boss;
};

/// Takes the fight off the marches. They stand where they have fought.
Ended take_fight(GameState& state, March& host, std::int64_t t) {
    Ended ended{.host = host.id, .t = t, .fight = std::move(*host.fight)};
    host.fight.reset();
    std::vector<Id> all{host.id};
    for (const Id id : ended.fight.joined)
        if (const March* const march = rules::march_by_id(state, id); march && march->fight_host == host.id)
            ended.joined.push_back(id);
    all.insert(all.end(), ended.joined.begin(), ended.joined.end());
    for (const Id id : all) {
        March& march = *rules::march_by_id(state, id);
        march.phase = MarchPhase::idle;
        march.to = rules::fight_slot(ended.fight, id);
        march.path = {march.from, march.to};
        march.fight_centre = ended.fight.pos;
        march.fight_host = {};
        march.battle_at = t;
    }
    ended.result = BattleSim::result(std::move(ended.fight.state));
    ended.win = ended.result.att_win;
    return ended;
}

void add(LossSplit& sum, const LossSplit& more) {
    rules::add_to(sum.light, more.light);
    rules::add_to(sum.heavy, more.heavy);
    rules::add_to(sum.dead_rule, more.dead_rule);
    rules::add_to(sum.wounded, more.wounded);
}

/// Gives the survivors and the lightly wounded back to their marches, and puts the others to bed.
void count_losses(GameState& state, Ended& ended, LossKind kind) {
    const auto clear = [](March& march) {
        march.troops.clear();
        for (Squad& squad : march.squads) squad.troops.clear();
    };
    clear(*rules::march_by_id(state, ended.host));
    for (const Id id : ended.joined) clear(*rules::march_by_id(state, id));

    for (const BattleGroup& group : ended.result.att) {
        March* const march = rules::march_by_id(state, group.march);
        const bool is_here = group.march == ended.host || std::ranges::count(ended.joined, group.march) > 0;
        if (!march || !is_here || !group.key) continue;
        Squad* const squad =
            march->squads.empty() ? nullptr : &march->squads.at(static_cast<std::size_t>(group.squad));
        const double left = math::round(group.count);
        const LossSplit split =
            rules::loss_split({{*group.key, math::round(group.initial) - left}}, kind,
                              rules::talent(state, squad ? squad->hero : march->hero, Bonus::wounded));
        const double back = left + split.light.get(*group.key);
        if (back > 0) {
            march->troops[*group.key] += back;
            if (squad) squad->troops[*group.key] += back;
        }
        add(ended.losses, split);
    }
    ended.dead_no_bed = rules::add_wounded(state, ended.losses.wounded, kind);
    ended.back_city = state.last_back_city;
}

double loot_bonus(const GameState& state, HeroId hero) {
    return 1 + rules::race_bonus(state, Bonus::loot) + rules::talent(state, hero, Bonus::loot);
}

void kill(GameState& state, Id object, std::int64_t back_at) {
    state.kingdom->objects.change(object, [=](MapObject& killed) {
        killed.alive = false;
        killed.respawn_at = back_at;
    });
}

void take_prize(GameState& state, Ended& ended, BehemothId behemoth) {
    constexpr int MEDALS = 2, DRAGON_SPEEDUPS = 8;
    ArtifactId artifact = "dawn_blade";
    ended.loot = {{Resource::mana, 3000}};
    if (behemoth == "golem"_id) {
        artifact = "deep_shield";
        ended.loot = {{Resource::stone, 5000}, {Resource::mana, 4000}};
    } else if (behemoth == "dragon"_id) {
        artifact = state.artifacts.contains("storm_staff") ? "phoenix_feather" : "storm_staff";
        ended.loot = {{Resource::gold, 10000}};
        state.speedups[Speedup::min_60] += DRAGON_SPEEDUPS;
    }
    state.medals += MEDALS;
    const Artifact* const row = data().artifact(artifact);
    if (row && !state.artifacts.contains(artifact)) {
        state.artifacts[artifact] = 1;
        ended.lines.push_back(text::filled("Артефакт: %s", row->name));
    }
    ended.lines.push_back(text::filled("Медали героя: %d", MEDALS));
}

/// Takes from a behemoth what this fight has dealt. Others may have fought it meanwhile: whoever brings it
/// down wins its prize.
void hurt_behemoth(GameState& state, Ended& ended, const MapObject& object) {
    constexpr double EXP_PER_DAMAGE = 1.0 / 50;
    ended.win = false;
    const Behemoth* const behemoth = data().behemoth(object.sub);
    if (!behemoth || ended.result.def.empty()) return;
    const double dealt = std::max(0.0, ended.fight.hp0 - ended.result.def.front().count);
    const double before = object.alive ? object.hp_left.value_or(behemoth->hp) : 0;
    const double after = math::clamp(before - dealt, 0, behemoth->hp);
    state.kingdom->objects.change(object.id, [=](MapObject& hurt) { hurt.hp_left = after; });
    ended.boss = BossHealth{behemoth->id, ended.fight.hp0, after, behemoth->hp};
    ended.exp = dealt * EXP_PER_DAMAGE;
    ended.lines.push_back(text::filled("Урон по бегемоту: %s, осталось здоровья %s из %s", text::fmt(dealt),
                                       text::fmt(after), text::fmt(behemoth->hp)));
    if (before < 1 || after >= 1) return;
    ended.win = true;
    kill(state, object.id, ended.t + math::to_int<std::int64_t>(behemoth->respawn_h * HOUR));
    state.stats.bosses[behemoth->id] = true;
    take_prize(state, ended, behemoth->id);
}

void win_camp(GameState& state, Ended& ended, const MapObject& object, HeroId hero) {
    const Camp* const camp = data().camp(object.sub);
    if (!camp) return;
    for (const auto& [res, amount] : camp->reward.res) ended.loot[res] = amount * loot_bonus(state, hero);
    ended.exp = camp->reward.commander_exp;
    if (camp->reward.speedup) {
        ++state.speedups[Speedup::min_60];
        ended.lines.push_back("Ускоритель на 60 мин");
    }
    state.stats[camps_of(camp->level)] += 1;
    kill(state, object.id, ended.t + camp->respawn_min * MINUTE);
}

void win_ai_city(GameState& state, Ended& ended, const MapObject& object, HeroId hero) {
    constexpr double LOSS = 0.6, EXP = 1500;
    const AiCity* const city = data().ai_city(object.sub);
    AiCityState* const known = state.ai.find(AiCityId(object.sub));
    if (!city || !known) return;
    const double each = rules::ai_resources(state, city->id) * city->loot_share * loot_bonus(state, hero) / 4;
    ended.loot = {{Resource::food, each},
                  {Resource::wood, each},
                  {Resource::stone, 0.6 * each},
                  {Resource::gold, 0.3 * each}};
    ended.exp = EXP;
    known->loss = LOSS;
    known->loss_at = ended.t;
    known->shield_until = ended.t + math::to_int<std::int64_t>(data().game.ai.ai_shield_h * HOUR);
    if (known->revenge_at == 0) {
        // The hour follows from the fight, so that a repeated game repeats it.
        Random luck(hash_of(ended.host.text(), ended.fight.start, "revenge"));
        const double hours = luck.real(city->revenge_hours.from, city->revenge_hours.to);
        known->revenge_at = ended.t + math::to_int<std::int64_t>(hours * HOUR);
    }
    state.stats[Counter::raids] += 1;
}

void lose_to_ai_city(GameState& state, const Ended& ended, const MapObject& object) {
    constexpr double MORE = 0.2, MOST = 0.9;
    AiCityState* const known = state.ai.find(AiCityId(object.sub));
    if (!known) return;
    known->loss = std::min(MOST, known->loss + MORE);
    known->loss_at = ended.t;
}

/// What becomes of the enemy, and what that brings.
void settle_enemy(GameState& state, Ended& ended, const MapObject& object) {
    constexpr double SPRING_EXP = 300, SHRINE_EXP = 1000;
    const HeroId hero = rules::march_by_id(state, ended.host)->hero;
    if (object.kind == ObjectKind::boss) return hurt_behemoth(state, ended, object);
    if (!ended.win) {
        if (object.kind == ObjectKind::ai) lose_to_ai_city(state, ended, object);
        return;
    }
    switch (object.kind) {
        case ObjectKind::camp:
        case ObjectKind::roam:
            return win_camp(state, ended, object, hero);
        case ObjectKind::ai:
            return win_ai_city(state, ended, object, hero);
        case ObjectKind::mana:
            ended.exp = SPRING_EXP;
            return;
        case ObjectKind::shrine:
            ended.exp = SHRINE_EXP * object.level;
            return;
        case ObjectKind::node:
        case ObjectKind::ruins:
        case ObjectKind::boss:
        case ObjectKind::player:
        case ObjectKind::flag:
        case ObjectKind::afort:
        case ObjectKind::gate:
        case ObjectKind::holy:
        case ObjectKind::fort:
        case ObjectKind::march:
        case ObjectKind::plot:
            return;
    }
}

/// Loads the loot, as far as it fits. What a behemoth leaves always does.
void load(GameState& state, Ended& ended) {
    March& march = *rules::march_by_id(state, ended.host);
    double total = 0;
    for (const auto& [res, amount] : ended.loot) total += amount;
    const double room = rules::cargo_room(state, march);
    if (ended.win && !ended.boss && total > room) {
        for (auto& [res, amount] : ended.loot) amount = math::round_down(amount * room / total);
        ended.lines.push_back(text::filled("Часть добычи не поместилась: свободно в грузе %s из %s",
                                           text::fmt(room),
                                           text::fmt(rules::army_load(state, march.troops, march.hero))));
    }
    for (const auto& [res, amount] : ended.loot) march.cargo[res] += amount;
}

void give_exp(GameState& state, const Ended& ended) {
    // A fight that an order ends here goes on for a while in the kingdom, which tells what heroes have
    // learnt.
    if (ended.exp <= 0 || state.call.link) return;
    std::vector<std::pair<HeroId, double>> heroes;
    for (const Squad& squad : rules::squads_of(*rules::march_by_id(state, ended.host))) {
        heroes.emplace_back(squad.hero, ended.exp);
        heroes.emplace_back(squad.hero2, ended.exp / 2);
    }
    for (const Id id : ended.joined) heroes.emplace_back(rules::march_by_id(state, id)->hero, ended.exp / 2);
    for (const auto& [hero, exp] : heroes) rules::add_hero_exp(state, hero, exp);
}

std::string squads_line(const GameState& state, const Ended& ended, const std::vector<Squad>& squads) {
    std::vector<std::string> heroes;
    for (const Squad& squad : squads)
        if (const Hero* const hero = data().hero(squad.hero)) heroes.push_back(hero->name);
    const double soldiers =
        army_size(rules::march_by_id(state, ended.host)->troops) + army_size(ended.losses.heavy);
    return text::filled("Сбор: %s, %s бойцов%s",
                        text::counted(static_cast<int>(squads.size()), "отряд", "отряда", "отрядов"),
                        text::fmt(soldiers), heroes.empty() ? "" : ", герои: " + text::join(heroes, ", "));
}

/// The story of the fight, beside what it brought.
void add_lines(const GameState& state, Ended& ended, const MapObject* object) {
    if (object && object->kind == ObjectKind::shrine) {
        const bool is_taken = ended.win && !state.world->shrine_holds_out(state, object->id, ended.result);
        ended.lines.push_back(is_taken ? text::filled("Святилище взято: %s", object->bonus_text)
                                       : "Святилище устояло");
    }
    const std::vector<Squad> squads = rules::squads_of(*rules::march_by_id(state, ended.host));
    if (squads.size() > 1) ended.lines.insert(ended.lines.begin(), squads_line(state, ended, squads));
    if (!ended.joined.empty())
        ended.lines.push_back(
            "Подмога: " + text::counted(static_cast<int>(ended.joined.size()), "отряд", "отряда", "отрядов"));
    if (ended.result.why == BattleEnd::retreat_a)
        ended.lines.push_back(text::filled("Отряд отступил на %d с — добычи нет", ended.result.seconds));
    else if (ended.result.why == BattleEnd::time && !ended.boss)
        ended.lines.push_back(
            ended.win ? text::filled("За %d с бой не решился — враг отступил, у него потерь больше",
                                     ended.result.seconds)
                      : text::filled("За %d с бой не решился — отряд отошёл", ended.result.seconds));
}

std::string_view title(const Ended& ended) {
    if (ended.win) return "Победа: ";
    if (ended.boss) return "Бой: ";
    return ended.result.why == BattleEnd::retreat_a ? "Отступление: " : "Поражение: ";
}

Report report_of(const GameState& state, const Ended& ended, ObjectKind kind, LossKind loss_kind) {
    Report report{.kind = report_kind(kind),
                  .side = ReportSide::attack,
                  .title = std::string(title(ended)) + ended.fight.enemy.name,
                  .time = ended.t,
                  .win = ended.win,
                  .target = ended.fight.enemy.name,
                  .target_id = ended.fight.target.object,
                  .hero = rules::march_by_id(state, ended.host)->hero,
                  .pos = ended.fight.pos,
                  .extra = ended.lines,
                  .loot = ended.loot,
                  .exp = ended.exp,
                  .lost = ended.losses.heavy,
                  .wounded = ended.losses.wounded,
                  .dead_no_bed = ended.dead_no_bed,
                  .back_city = ended.back_city};
    rules::loss_fields(report, ended.losses, loss_kind);
    BattleReport battle = rules::battle_report(
        report, ended.result, {.side = SideKey::a, .race = state.race, .enemy = ended.fight.enemy});
    battle.slots = ended.fight.slots;
    battle.ring = ended.fight.ring;
    battle.march = ended.host;
    battle.boss = ended.boss;
    if (ended.boss) battle.troops_enemy.clear();
    report.battle = std::move(battle);
    return report;
}

/// After an encounter a march goes on to where it was sent, if there is still something to do.
void resume(GameState& state, const Ended& ended) {
    const std::optional<InterruptedOrder>& order = ended.fight.resume;
    March& march = *rules::march_by_id(state, ended.host);
    if (!order || order->target.empty()) return rules::stand(state, march, ended.t);
    const MapObject* const object = rules::obj(state, order->target);
    const std::optional<FieldMarch> other =
        order->target.is_march() ? state.world->field_obj(state, order->target) : std::nullopt;
    if ((object && rules::obj_alive(*object)) || (other && other->alive)) {
        if (!rules::lead_on(state, ended.host, order->target, order->kind, order->to, ended.t))
            rules::stand(state, *rules::march_by_id(state, ended.host), ended.t);
        return;
    }
    if (order->target.is_march() && state.mode == GameState::Mode::deciding) {
        rules::march_by_id(state, ended.host)->target = order->target;
        return rules::chase_lost(state, ended.host, ended.t);
    }
    rules::stand(state, *rules::march_by_id(state, ended.host), ended.t);
}

void send_on(GameState& state, const Ended& ended, Id id) {
    March* const march = rules::march_by_id(state, id);
    if (!march) return;
    const bool is_host = id == ended.host;
    if (!ended.win || rules::troops_total(march->troops) <= 0)
        return rules::start_return(state, *march, ended.t);
    switch (ended.fight.after) {
        case AfterFight::camp:
            return rules::stand(state, *march, ended.t);
        case AfterFight::gather: {
            const Id spring = ended.fight.target.object;
            if (!is_host || !state.kingdom->objects.find(spring)) return rules::stand(state, *march, ended.t);
            state.kingdom->objects.change(spring, [](MapObject& object) { object.guard = false; });
            return rules::start_gather(state, id, spring, ended.t);
        }
        case AfterFight::encounter:
            return is_host ? resume(state, ended) : rules::stand(state, *march, ended.t);
        case AfterFight::home:
        case AfterFight::field:
            return march->stay ? rules::stand(state, *march, ended.t)
                               : rules::start_return(state, *march, ended.t);
    }
}

/// Armies meet bands also where the player has never been. What he doesn't see his client can't judge.
void wait_for_kingdom(GameState& state, const Ended& ended) {
    rules::march_by_id(state, ended.host)->phase = MarchPhase::srv;
    for (const Id id : ended.joined) rules::march_by_id(state, id)->phase = MarchPhase::srv;
    state.touch();
}

}  // namespace

void rules::finish_fight(GameState& state, Id id, std::int64_t t) {
    March* const host = march_by_id(state, id);
    if (!host || !host->fight) return;
    Ended ended = take_fight(state, *host, t);
    const Id target = ended.fight.target.object;
    const MapObject* const object = state.kingdom->objects.find(target);
    if (!object && state.mode == GameState::Mode::predicting) return wait_for_kingdom(state, ended);
    const ObjectKind kind = object ? object->kind : ended.fight.enemy.kind;
    const LossKind loss_kind = object ? traits_of(kind).losses : LossKind::field;
    if (!object) ended.win = false;

    count_losses(state, ended, loss_kind);
    if (object) settle_enemy(state, ended, *object);
    load(state, ended);
    add_lines(state, ended, object);
    if (ended.win) state.stats[Counter::wins] += 1;
    give_exp(state, ended);
    Report report = report_of(state, ended, kind, loss_kind);
    const bool at_shrine = object && kind == ObjectKind::shrine;
    send_on(state, ended, id);
    for (const Id joined : ended.joined) send_on(state, ended, joined);

    state.touch();
    add_report(state, std::move(report));
    if (at_shrine) state.world->shrine_fight(state, target, ended.result, t);
}
