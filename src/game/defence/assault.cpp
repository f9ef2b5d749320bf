#include "game/defence/assault.h"

#include "base/format.h"
#include "battle/battle_sim.h"
#include "content/buildings.h"
#include "content/game.h"
#include "content/heroes.h"
#include "game/city/buildings.h"
#include "game/city/resources.h"
#include "game/city/troops.h"
#include "game/defence/defend.h"
#include "game/defence/wall.h"
#include "game/heroes/forces.h"
#include "game/heroes/levels.h"
#include "game/heroes/talents.h"
#include "game/march/fight_places.h"
#include "game/march/marches.h"
#include "game/march/reports.h"
#include "game/march/targets.h"
#include "nav/fight_spot.h"

namespace {

constexpr std::int64_t HOUR = 3600;
const BuildingId EMBASSY{"embassy"};

int whole(double n) { return math::to_int(math::round(n)); }

/// An ally who helps to defend the city.
struct Helper {
    GameState* player;
    Id march;
    AllyRow row;
    Army lost;
    Report report;  ///< his own
};

/// All that an assault is about.
struct Assault {
    GameState& attacker;
    Id march;
    GameState& defender;
    std::int64_t t;

    HeroId hero;  ///< who defends
    std::vector<Helper> helpers;
    BattleResult result;
    bool win = false;      ///< for the attacker
    bool no_room = false;  ///< he could not carry what there was
    Resources loot;
    std::optional<WallHit> wall;
    Report attack, defence;

    March& army() const { return *rules::march_by_id(attacker, march); }
};

std::string name_of_hero(HeroId id, const char* otherwise) {
    const Hero* const hero = data().hero(id);
    return hero ? hero->name : otherwise;
}

EnemyInfo player_info(const GameState& player, std::string commander) {
    return {.kind = ObjectKind::player,
            .name = player.pname,
            .level = rules::building_level(player, rules::TOWN_HALL),
            .race = player.race,
            .commander = std::move(commander)};
}

void bounce_off_shield(GameState& attacker, March& march, const GameState& defender, std::int64_t t) {
    Report report{.kind = ReportKind::player,
                  .side = ReportSide::attack,
                  .title = "Щит: " + defender.pname,
                  .time = t,
                  .target = defender.pname,
                  .target_id = march.target.object,
                  .hero = march.hero,
                  .extra = {"Над городом щит — бой не состоялся"}};
    rules::start_return(attacker, march, t);
    attacker.touch();
    rules::add_report(attacker, std::move(report));
}

void fight(Assault& assault) {
    const March& army = assault.army();
    BattleForce att, def = rules::city_force(assault.defender, assault.hero);
    rules::add_squad(assault.attacker, att, army.troops, army.hero, army.hero2, 0, army.id);
    for (std::size_t i = 0; i < assault.helpers.size(); ++i) {
        const Helper& helper = assault.helpers[i];
        const March& march = *rules::march_by_id(*helper.player, helper.march);
        for (BattleGroup& group : rules::player_groups(*helper.player, march.troops, march.hero, true)) {
            group.owner = static_cast<int>(i);
            def.groups.push_back(std::move(group));
        }
    }
    assault.result = def.groups.empty()
                         ? BattleSim::unopposed(std::move(att))
                         : BattleSim::fight(std::move(att), std::move(def), {.garrison_b = true});
    assault.win = assault.result.att_win;
}

void settle_attacker(Assault& assault) {
    March& army = assault.army();
    Army lost, left;
    for (const BattleGroup& group : assault.result.att) {
        left[*group.key] += math::round(group.count);
        if (const double fell = math::round(group.initial) - math::round(group.count); fell > 0)
            lost[*group.key] += fell;
    }
    const LossSplit split = rules::loss_split(lost, LossKind::assault,
                                              rules::talent(assault.attacker, army.hero, Bonus::wounded));
    rules::add_to(left, split.light);
    left.erase_if([](const auto& entry) { return entry.second < 1; });
    army.troops = std::move(left);
    assault.attack.lost = split.heavy;
    assault.attack.wounded = split.wounded;
    assault.attack.dead_no_bed = rules::add_wounded(assault.attacker, split.wounded, LossKind::assault);
    assault.attack.back_city = assault.attacker.last_back_city;
    rules::loss_fields(assault.attack, split, LossKind::assault);
}

void settle_helper(const Assault& assault, Helper& helper, int place) {
    March& march = *rules::march_by_id(*helper.player, helper.march);
    Army left;
    for (const BattleGroup& group : assault.result.def) {
        if (group.owner != place) continue;
        helper.row.initial += whole(group.initial);
        left[*group.key] += math::round(group.count);
        if (const double fell = math::round(group.initial) - math::round(group.count); fell > 0)
            helper.lost[*group.key] += fell;
    }
    const LossSplit split = rules::loss_split(helper.lost, LossKind::half,
                                              rules::talent(*helper.player, march.hero, Bonus::wounded));
    rules::add_to(left, split.light);
    left.erase_if([](const auto& entry) { return entry.second < 1; });
    march.troops = std::move(left);

    Report& report = helper.report;
    report.hero = march.hero;
    report.lost = split.heavy;
    report.wounded = split.wounded;
    report.dead_no_bed = rules::add_wounded(*helper.player, split.wounded, LossKind::half);
    report.back_city = helper.player->last_back_city;
    rules::loss_fields(report, split, LossKind::half);
    helper.row.lost = whole(army_size(split.heavy));
    helper.row.wounded = whole(army_size(split.wounded) - army_size(report.dead_no_bed));
}

/// Moves what can be taken into the attacker's march.
void plunder(Assault& assault) {
    March& army = assault.army();
    const PvpRules& pvp = data().game.pvp;
    const double hidden =
        pvp.protected_per_town_hall * rules::building_level(assault.defender, rules::TOWN_HALL);
    const double share = pvp.loot_share * (1 + rules::race_bonus(assault.attacker, Bonus::loot) +
                                           rules::talent(assault.attacker, army.hero, Bonus::loot));
    Resources wanted;
    double sum = 0;
    for (const Resource res : {Resource::food, Resource::wood, Resource::stone, Resource::gold}) {
        const double stock = assault.defender.resources.get(res);
        // A bonus never finds more than there is.
        const double want = math::round_down(std::max(0.0, stock - hidden) * std::min(1.0, share));
        wanted[res] = want;
        sum += want;
    }
    const double room = rules::cargo_room(assault.attacker, army);
    const double part = sum > 0 ? std::min(1.0, room / sum) : 0;
    for (const auto& [res, want] : wanted) {
        const double taken = math::round_down(want * part);
        if (taken <= 0) continue;
        assault.defender.resources[res] -= taken;
        army.cargo[res] += taken;
        assault.loot[res] = taken;
    }
    assault.no_room = sum >= 1 && assault.loot.empty();
}

void take_city(Assault& assault) {
    const PvpRules& pvp = data().game.pvp;
    plunder(assault);
    assault.defender.shield_until = assault.t + math::to_int<std::int64_t>(pvp.loser_shield_h * HOUR);
    assault.wall = rules::wall_hit(assault.defender, assault.result.att,
                                   rules::race_bonus(assault.attacker, Bonus::siege_vs_wall), assault.t,
                                   assault.t, assault.attacker.home_pos());
    assault.attacker.stats[Counter::pvp_wins] += 1;
}

std::vector<std::string> attacker_lines(const Assault& assault) {
    std::vector<std::string> lines;
    const int hours = math::to_int(data().game.pvp.loser_shield_h);
    if (assault.win) lines.push_back(text::filled("Щит у города %s на %d ч", assault.defender.pname, hours));
    if (assault.wall)
        lines.push_back(text::filled("Стена города −%s (осталось %s из %s)", text::fmt(assault.wall->hit),
                                     text::fmt(assault.wall->left), text::fmt(assault.wall->max)));
    for (const Helper& helper : assault.helpers)
        lines.push_back(
            text::filled("В обороне союзник %s: %s бойцов", helper.row.name, text::fmt(helper.row.initial)));
    return lines;
}

std::vector<std::string> defender_lines(const Assault& assault) {
    std::vector<std::string> lines;
    if (assault.win && assault.loot.empty())
        lines.push_back(rules::loot_none(assault.defender.race, assault.no_room));
    if (assault.win)
        lines.push_back(text::filled("Щит на %d ч", math::to_int(data().game.pvp.loser_shield_h)));
    if (assault.wall) lines.push_back(assault.wall->line());
    for (const Helper& helper : assault.helpers)
        lines.push_back(data().race_words(
            text::filled("Подкрепление %s: %s бойцов, потери %s, тяжело ранены %s — в его госпитале",
                         helper.row.name, text::fmt(helper.row.initial), text::fmt(helper.row.lost),
                         text::fmt(helper.row.wounded)),
            helper.row.race));
    return lines;
}

std::string helper_line(const Assault& assault, const Helper& helper) {
    const double light = army_size(helper.report.light);
    const AllyRow& row = helper.row;
    return data().race_words(
               text::filled("Напал %s. Ваш отряд: %s бойцов, потери %s: в вашем госпитале %s, погибли %s (в "
                            "городе союзника гибнет половина тяжело раненых)",
                            assault.attacker.pname, text::fmt(row.initial), text::fmt(row.lost),
                            text::fmt(row.wounded), text::fmt(row.lost - row.wounded)),
               row.race) +
           (light > 0 ? text::filled(", легко ранены %s — вернулись в строй", text::fmt(light)) : "");
}

void tell_helper(const Assault& assault, Helper& helper) {
    Report& report = helper.report;
    report.kind = ReportKind::reinforce;
    report.side = ReportSide::defense;
    report.title = std::string("Подкрепление: ") + (assault.win ? "город взят" : "оборона удержана");
    report.time = assault.t;
    report.hold_until = assault.t + assault.result.seconds;
    report.win = !assault.win;
    report.target = assault.defender.pname;
    report.extra = {helper_line(assault, helper)};
}

/// What both reports tell of the battle, seen from one side.
void tell_battle(const Assault& assault, Report& report, SideKey side, const EnemyInfo& enemy,
                 const Report& foe) {
    const GameState& own = side == SideKey::a ? assault.attacker : assault.defender;
    Army in_bed = foe.wounded;
    for (const auto& [troop, n] : foe.dead_no_bed) in_bed[troop] -= n;
    BattleReport battle = rules::battle_report(report, assault.result,
                                               {.side = side,
                                                .race = own.race,
                                                .enemy = enemy,
                                                .enemy_wounded = std::move(in_bed),
                                                .enemy_light = foe.light});
    double lost = army_size(foe.lost), wounded = army_size(foe.wounded) - army_size(foe.dead_no_bed);
    if (side == SideKey::a)
        for (const Helper& helper : assault.helpers) {
            lost += helper.row.lost;
            wounded += helper.row.wounded;
        }
    battle.foe_dead = whole(std::max(0.0, lost - wounded));
    battle.foe_wounded = whole(wounded);
    const March& army = assault.army();
    battle.slots = {{.march = assault.march, .dir = rules::slot_dir(rules::approach_dir(army, army.to))}};
    battle.ring = fight_spot::fight_ring(ObjectKind::player);
    battle.march = side == SideKey::a ? assault.march : Id();
    battle.live = true;
    if (side == SideKey::b) {
        battle.outer = SideKey::b;
        for (const Helper& helper : assault.helpers) battle.allies.push_back(helper.row);
    }
    report.battle = std::move(battle);
}

void tell(Assault& assault) {
    const March& army = assault.army();
    Report& attack = assault.attack;
    attack.kind = ReportKind::player;
    attack.side = ReportSide::attack;
    attack.title = (assault.win ? "Победа: город " : "Поражение: город ") + assault.defender.pname;
    attack.target = assault.defender.pname;
    attack.target_id = army.target.object;
    attack.hero = army.hero;
    attack.exp = assault.win ? data().game.pvp.win_exp : 0;
    attack.extra = attacker_lines(assault);

    Report& defence = assault.defence;
    defence.kind = ReportKind::defense;
    defence.side = ReportSide::defense;
    defence.title =
        std::string(rules::defense_title(!assault.win, !assault.loot.empty())) + assault.attacker.pname;
    defence.target = assault.attacker.pname;
    defence.hero = assault.hero;
    defence.extra = defender_lines(assault);

    for (Report* const report : {&attack, &defence}) {
        report->time = assault.t;
        report->pos = army.to;
        report->loot = assault.loot;
    }
    attack.win = assault.win;
    defence.win = !assault.win;
    tell_battle(assault, attack, SideKey::a,
                player_info(assault.defender, name_of_hero(assault.hero, "Гарнизон")), defence);
    tell_battle(assault, defence, SideKey::b, player_info(assault.attacker, name_of_hero(army.hero, "Отряд")),
                attack);
}

/// Those who hold the city, whose marches still exist.
std::vector<Helper> helpers_in(GameState& defender, std::int64_t t) {
    std::vector<Helper> helpers;
    for (const World::Reinforcer& each : defender.world->reinforcers(defender.uid, t))
        if (rules::march_by_id(*each.player, each.march))
            helpers.push_back({.player = each.player,
                               .march = each.march,
                               .row = {.name = each.player->pname, .race = each.player->race}});
    return helpers;
}

}  // namespace

int rules::embassy_cap(const GameState& state) {
    const BuildingLevel* const embassy = data().building_level(EMBASSY, building_level(state, EMBASSY));
    return embassy ? math::to_int(embassy->reinforce_cap) : 0;
}

int rules::reinf_total(const GameState& state) {
    double total = 0;
    for (const Reinforcement& each : state.reinf_in) total += army_size(each.troops);
    return math::to_int(total);
}

bool rules::pvp_battle(GameState& attacker, Id march, GameState& defender, std::int64_t t) {
    Assault assault{.attacker = attacker, .march = march, .defender = defender, .t = t};
    assault.helpers =
        helpers_in(defender, t);  // their own seconds are played first, and can change everything
    March* const army = march_by_id(attacker, march);
    if (!army) return false;
    if (t < defender.shield_until) {
        bounce_off_shield(attacker, *army, defender, t);
        return false;
    }

    assault.hero = defending_hero(defender);
    fight(assault);
    settle_attacker(assault);
    settle_defenders(defender, assault.result.def, assault.hero, assault.defence);
    for (std::size_t i = 0; i < assault.helpers.size(); ++i)
        settle_helper(assault, assault.helpers[i], static_cast<int>(i));
    if (assault.win)
        take_city(assault);
    else
        defender.stats[Counter::defends] += 1;
    const double exp = data().game.pvp.win_exp;
    if (assault.win)
        add_hero_exp(attacker, army->hero, exp);
    else
        add_hero_exp(defender, assault.hero, exp);
    tell(assault);
    for (Helper& helper : assault.helpers) tell_helper(assault, helper);
    start_return(attacker, assault.army(), t);

    for (Helper& helper : assault.helpers) {
        std::erase_if(helper.player->marches, [&](const March& each) {
            return each.id == helper.march && troops_total(each.troops) <= 0;
        });
        helper.player->touch();
        add_report(*helper.player, std::move(helper.report));
    }
    attacker.touch();
    defender.touch();
    add_report(attacker, std::move(assault.attack));
    add_report(defender, std::move(assault.defence));
    return true;
}
