#include "server/services/field_reports.h"

#include "base/format.h"
#include "battle/battle_sim.h"
#include "content/game.h"
#include "game/city/hospital.h"
#include "game/city/troops.h"
#include "game/heroes/levels.h"
#include "game/heroes/talents.h"
#include "game/march/fight_places.h"
#include "game/march/marches.h"
#include "game/march/reports.h"
#include "nav/fight_spot.h"

namespace {

int whole(double n) { return math::to_int(math::round(n)); }

/// What became of one march's soldiers.
struct Losses {
    LossSplit split;
    Army dead_no_bed, back_city;
};

/// The hurt of one side, as the other sees it.
struct SideLosses {
    Army in_bed, light;
    double dead = 0;
};

/// The soldiers whom a march had when it last joined.
bool is_his(const BattleGroup& group, const FieldFighter& fighter) {
    return group.player == fighter.player->uid && group.march == fighter.march &&
           group.squad == fighter.squad;
}

Losses count_losses(const BattleResult& result, const FieldFighter& fighter) {
    GameState& player = *fighter.player;
    March& march = *rules::march_by_id(player, fighter.march);
    Army left, lost;
    for (const BattleGroup& group : result.groups(fighter.side)) {
        if (!is_his(group, fighter)) continue;
        const double stand = math::round(group.count);
        if (stand >= 1) left[*group.key] += stand;
        if (const double fell = math::round(group.initial) - stand; fell > 0) lost[*group.key] += fell;
    }
    Losses losses;
    losses.split =
        rules::loss_split(lost, LossKind::field, rules::talent(player, march.hero, Bonus::wounded));
    rules::add_to(left, losses.split.light);
    march.troops = std::move(left);
    losses.dead_no_bed = rules::add_wounded(player, losses.split.wounded, LossKind::field);
    losses.back_city = player.last_back_city;
    return losses;
}

void add(SideLosses& side, const Losses& losses) {
    Army in_bed = losses.split.wounded;
    for (const auto& [troop, n] : losses.dead_no_bed) in_bed[troop] -= n;
    rules::add_to(side.in_bed, in_bed);
    rules::add_to(side.light, losses.split.light);
    side.dead += army_size(losses.split.heavy) - army_size(in_bed);
}

std::string end_line(const BattleResult& result, const FieldFighter& fighter) {
    const BattleEnd own = fighter.side == SideKey::a ? BattleEnd::retreat_a : BattleEnd::retreat_b;
    const int seconds = result.seconds;
    if (result.why == own)
        return fighter.leads
                   ? text::filled("Отряд отступил на %d с", seconds)
                   : text::filled("Главный отряд вашей стороны отступил на %d с — подмога ушла с ним",
                                  seconds);
    if (result.why == BattleEnd::retreat_a || result.why == BattleEnd::retreat_b)
        return text::filled("Враг отступил на %d с — поле за вами", seconds);
    if (result.why == BattleEnd::time)
        return text::filled("За %d с никто не дрогнул — отряды разошлись", seconds);
    return "";
}

std::string_view title(const BattleResult& result, const FieldFighter& fighter, bool win) {
    const BattleEnd own = fighter.side == SideKey::a ? BattleEnd::retreat_a : BattleEnd::retreat_b;
    if (win) return "Победа в поле: ";
    return fighter.leads && result.why == own ? "Отступление: " : "Поражение в поле: ";
}

FieldRole role_of(const FieldFighter& fighter) {
    if (fighter.side == SideKey::a) return fighter.leads ? FieldRole::att : FieldRole::help_att;
    return fighter.leads ? FieldRole::def : FieldRole::help_def;
}

BattleEnd seen_from(SideKey side, BattleEnd why) {
    if (side == SideKey::a) return why;
    if (why == BattleEnd::retreat_a) return BattleEnd::retreat_b;
    return why == BattleEnd::retreat_b ? BattleEnd::retreat_a : why;
}

}  // namespace

void settle_field_battle(const Fight& fight, const EnemyInfo& host, std::span<const FieldFighter> fighters,
                         std::int64_t t) {
    BattleResult result = BattleSim::result(fight.state);
    for (auto* const groups : {&result.att, &result.def})
        for (BattleGroup& group : *groups)
            if (group.gone) group.count = *group.gone;  // they stand, but elsewhere

    std::array<SideLosses, 2> sides;
    std::vector<Losses> all;
    for (const FieldFighter& fighter : fighters) {
        all.push_back(count_losses(result, fighter));
        add(sides[place_of(fighter.side)], all.back());
    }
    for (std::size_t i = 0; i < fighters.size(); ++i) {
        const FieldFighter& fighter = fighters[i];
        GameState& player = *fighter.player;
        const HeroId hero = rules::march_by_id(player, fighter.march)->hero;
        const SideLosses& foe = sides[place_of(other(fighter.side))];
        const EnemyInfo& enemy = fighter.side == SideKey::a ? fight.enemy : host;
        const bool win = result.att_win == (fighter.side == SideKey::a);
        const double exp = win ? data().game.pvp.win_exp / 2 : 0;
        const double ring = fight_spot::fight_ring(ObjectKind::march);
        Report report{.kind = ReportKind::field,
                      .side = ReportSide::attack,
                      .title = std::string(title(result, fighter, win)) + enemy.name,
                      .time = t,
                      .win = win,
                      .target = enemy.name,
                      .hero = hero,
                      .pos = fighter.at - rules::on_fight_ring({}, fighter.dir, ring),
                      .exp = exp,
                      .lost = all[i].split.heavy,
                      .wounded = all[i].split.wounded,
                      .dead_no_bed = all[i].dead_no_bed,
                      .back_city = all[i].back_city};
        if (std::string line = end_line(result, fighter); !line.empty())
            report.extra.push_back(std::move(line));
        if (const std::size_t helpers = fight.field_battle->joined.size(); helpers > 0)
            report.extra.push_back(text::filled("Подмога в бою: %d", helpers));
        rules::loss_fields(report, all[i].split, LossKind::field);
        BattleReport battle = rules::battle_report(
            report, result,
            {.side = fighter.side,
             .race = player.race,
             .enemy = enemy,
             .enemy_wounded = foe.in_bed,
             .enemy_light = foe.light,
             .is_own = [&fighter](const BattleGroup& group) { return is_his(group, fighter); }});
        battle.why = seen_from(fighter.side, result.why);
        battle.slots = {{.march = fighter.march, .dir = fighter.dir}};
        battle.ring = ring;
        battle.march = fighter.march;
        battle.foe_dead = whole(foe.dead);
        battle.foe_wounded = whole(army_size(foe.in_bed));
        battle.role = role_of(fighter);
        report.battle = std::move(battle);
        if (win) player.stats[Counter::field_wins] += 1;
        rules::add_hero_exp(player, hero, exp);
        rules::add_report(player, std::move(report));
    }
}
