#include "server/services/rally_fight.h"

#include "base/format.h"
#include "base/text.h"
#include "battle/battle_sim.h"
#include "content/game.h"
#include "content/heroes.h"
#include "content/object_traits.h"
#include "content/world.h"
#include "game/city/hospital.h"
#include "game/city/sight.h"
#include "game/city/troops.h"
#include "game/heroes/forces.h"
#include "game/heroes/levels.h"
#include "game/heroes/talents.h"
#include "game/march/fight_places.h"
#include "game/march/forecast.h"
#include "game/march/marches.h"
#include "game/march/report_head.h"
#include "game/march/reports.h"
#include "game/march/squads.h"
#include "game/march/targets.h"
#include "game/progress/rewards.h"
#include "nav/fight_spot.h"

namespace {

int whole(double n) { return math::to_int(math::round(n)); }

/// The battle as all members see it again: their squads stand as one army, so that groups of one kind count
/// together.
Replay replay_as_one(const BattleResult& result) {
    std::vector<BattleGroup> army;
    std::vector<std::size_t> places;  // in that army, by group
    for (const BattleGroup& group : result.att) {
        const auto same = std::ranges::find(army, group.key, &BattleGroup::key);
        places.push_back(static_cast<std::size_t>(same - army.begin()));
        if (same == army.end())
            army.push_back({.key = group.key, .initial = group.initial});
        else
            same->initial += group.initial;
    }
    std::vector<BattleFrame> frames = result.frames;
    for (BattleFrame& frame : frames) {
        std::vector<int> sums(army.size());
        for (std::size_t i = 0; i < frame.groups_a.size(); ++i) sums[places[i]] += frame.groups_a[i];
        frame.groups_a = std::move(sums);
        if (auto& group = frame.extras_a.crit_group; group)
            group = static_cast<int>(places.at(static_cast<std::size_t>(*group)));
    }
    return replay_of(army, result.def, frames, result.log, SideKey::a);
}

/// A member with his squad, and what the fight has brought him.
struct Fighter {
    GameState* player;
    Id march;
    HeroId hero;
    bool leads = false;
    double initial = 0;
    double share = 0;  ///< of the army
    LossSplit losses;
    Resources loot;
    double exp = 0;
    int medals = 0;
    std::vector<std::string> lines;
};

class RallyFight {
  public:
    RallyFight(const Holders& holders, GameState& leader, Id army, std::int64_t t)
        : holders_(holders), leader_(leader), army_(army), t_(t) {
        const March& march = *rules::march_by_id(leader, army);
        target_ = *leader.kingdom->objects.find(march.target.object);
        name_ = rules::obj_name(target_);
        enemy_ = rules::enemy_info(leader, target_);
        slot_ = {.march = army, .dir = rules::slot_dir(rules::approach_dir(march, target_.at()))};
        const double all = std::max(1.0, army_size(march.troops));
        for (const Squad& squad : march.squads) {
            GameState* const owner = holders.realm.player(squad.owner);
            const double n = army_size(squad.troops);
            fighters_.push_back({.player = owner,
                                 .march = squad.march,
                                 .hero = squad.hero,
                                 .leads = owner == &leader,
                                 .initial = n,
                                 .share = n / all});
            names_.push_back(owner->pname);
        }
    }

    int fight() {
        if (target_.kind == ObjectKind::boss)
            fight_behemoth();
        else
            fight_defenders();
        return result_.seconds;
    }

  private:
    void fight_behemoth();
    void take_prize(const Behemoth& behemoth);
    void fight_defenders();
    std::string settle_target();

    BattleForce attackers() const;
    void count_losses(LossKind kind);
    void tell(LossKind kind, bool win, const std::string& title, const std::string& alert);
    std::vector<RallyRow> table() const;
    Report report_for(const Fighter& fighter, LossKind kind, bool win, const std::string& title) const;
    BattleReport battle_for(int squad, const Report& report) const;

    const Holders& holders_;
    GameState& leader_;
    const Id army_;
    const std::int64_t t_;
    MapObject target_;  ///< as it was before the fight
    std::string name_;
    EnemyInfo enemy_;
    FightSlot slot_;
    std::vector<Fighter> fighters_;
    std::vector<std::string> names_;

    BattleResult result_;
    std::optional<BossHealth> boss_;
    double killed_ = 0;
    double donors_dead_ = 0;
};

BattleForce RallyFight::attackers() const {
    BattleForce force;
    const March& army = *rules::march_by_id(leader_, army_);
    for (std::size_t i = 0; i < fighters_.size(); ++i) {
        const Squad& squad = army.squads[i];
        rules::add_squad(*fighters_[i].player, force, squad.troops, squad.hero, squad.hero2,
                         static_cast<int>(i), army_);
    }
    return force;
}

/// Gives every squad its survivors and the lightly wounded, and notes what became of the others.
void RallyFight::count_losses(LossKind kind) {
    March& army = *rules::march_by_id(leader_, army_);
    for (Squad& squad : army.squads) squad.troops.clear();
    for (const BattleGroup& group : result_.att) {
        const auto place = static_cast<std::size_t>(group.squad);
        Fighter& fighter = fighters_[place];
        const double left = math::round(group.count);
        const LossSplit split =
            rules::loss_split({{*group.key, math::round(group.initial) - left}}, kind,
                              rules::talent(*fighter.player, fighter.hero, Bonus::wounded));
        const double back = left + split.light.get(*group.key);
        if (back > 0) army.squads[place].troops[*group.key] += back;
        rules::add_to(fighter.losses.light, split.light);
        rules::add_to(fighter.losses.heavy, split.heavy);
        rules::add_to(fighter.losses.dead_rule, split.dead_rule);
        rules::add_to(fighter.losses.wounded, split.wounded);
    }
    army.troops = rules::merge(army.squads);
}

void RallyFight::fight_behemoth() {
    constexpr double EXP_PER_DAMAGE = 1.0 / 50;
    const Behemoth& behemoth = *data().behemoth(target_.sub);
    const double before = target_.hp_left.value_or(behemoth.hp);
    auto [defenders, boss] = BattleSim::boss_setup(behemoth, before, data().game);
    result_ = BattleSim::fight(attackers(), std::move(defenders),
                               {.max_t = data().game.boss_max_rounds, .boss = std::move(boss)});
    const double after = math::clamp(result_.def.empty() ? 0 : result_.def.front().count, 0, before);
    const double dealt = before - after;
    const bool killed = after < 1;
    boss_ = BossHealth{behemoth.id, before, after, behemoth.hp};
    constexpr double HOUR = 3600;
    leader_.kingdom->objects.change(target_.id, [&](MapObject& hurt) {
        hurt.hp_left = after;
        if (!killed) return;
        hurt.alive = false;
        hurt.respawn_at = t_ + math::to_int<std::int64_t>(behemoth.respawn_h * HOUR);
    });
    count_losses(LossKind::field);
    for (Fighter& fighter : fighters_) {
        fighter.exp = dealt * EXP_PER_DAMAGE * fighter.share;
        fighter.lines.push_back(text::filled("Урон по цели: %s (ваша доля %d%%), осталось %s из %s",
                                             text::fmt(dealt), math::to_int(fighter.share * 100),
                                             text::fmt(after), text::fmt(behemoth.hp)));
        rules::reveal(*fighter.player, target_.at(), 6);
    }
    if (killed) take_prize(behemoth);
    tell(LossKind::field, killed, (killed ? "Победа: " : "Сбор: ") + name_,
         killed ? text::filled("Сбор победил: %s повержен", name_)
                : text::filled("Сбор отбит: %s, осталось здоровья %s", name_, text::fmt(after)));
}

/// What everybody gets for a killed behemoth.
void RallyFight::take_prize(const Behemoth& behemoth) {
    constexpr double LEAST_SHARE = 0.3;
    ArtifactId artifact = "dawn_blade";
    Resources all{{Resource::mana, 3000}};
    if (behemoth.id == "golem"_id) {
        artifact = "deep_shield";
        all = {{Resource::stone, 5000}, {Resource::mana, 4000}};
    } else if (behemoth.id == "dragon"_id) {
        artifact = leader_.artifacts.contains("storm_staff") ? "phoenix_feather" : "storm_staff";
        all = {{Resource::gold, 10000}};
    }
    for (Fighter& fighter : fighters_) {
        GameState& player = *fighter.player;
        player.stats.bosses[behemoth.id] = true;
        fighter.medals = fighter.leads ? 2 : 1;
        player.medals += fighter.medals;
        for (const auto& [res, amount] : all)
            fighter.loot[res] = math::round_down(amount * std::max(LEAST_SHARE, fighter.share));
        if (March* const march = rules::march_by_id(player, fighter.march))
            for (const auto& [res, amount] : fighter.loot) march->cargo[res] += amount;
        if (fighter.leads) {
            if (const Artifact* const row = data().artifact(artifact);
                row && !player.artifacts.contains(artifact)) {
                player.artifacts[artifact] = 1;
                fighter.lines.push_back(text::filled("Артефакт лидеру сбора: %s", row->name));
            }
            fighter.lines.push_back(text::filled(
                "Лидеру сбора: %s", rules::give_reward(player, {{RewardKind::skill_scroll, 1.0}})));
        }
        fighter.lines.emplace_back("Цель повержена!");
    }
}

void RallyFight::fight_defenders() {
    constexpr double WIN_EXP = 600, LOSS_EXP = 200;
    const ObjectTraits& traits = traits_of(target_.kind);
    const Army defenders = rules::obj_army(leader_, target_);
    result_ = rules::troops_total(defenders) < 1
                  ? BattleSim::unopposed(attackers())
                  : BattleSim::fight(attackers(), {.groups = npc_groups(defenders)},
                                     {.garrison_b = traits.has_walls});
    for (const BattleGroup& group : result_.def)
        killed_ += math::round(group.initial) - math::round(group.count);
    count_losses(traits.losses);
    const std::string outcome = settle_target();
    for (Fighter& fighter : fighters_) {
        fighter.exp = result_.att_win ? WIN_EXP : LOSS_EXP;
        fighter.lines = {outcome, text::filled("Врагов убито и ранено: %s", text::fmt(killed_))};
    }
    tell(traits.losses, result_.att_win, (result_.att_win ? "Победа: " : "Сбор отбит: ") + name_,
         text::filled("Сбор на %s: %s", name_, outcome));
}

/// Lets the target know how it went. Answers what became of it.
std::string RallyFight::settle_target() {
    const Army left = garrisons::survivors(result_.def);
    double attackers = 0, fallen = 0;
    for (const BattleGroup& group : result_.att) {
        attackers += group.count;  // the lightly wounded fight no more
        fallen += math::round(group.initial) - math::round(group.count);
    }
    garrisons::Outcome outcome;
    if (target_.kind == ObjectKind::flag) {
        holders_.strongholds.end_flag_attack(leader_, target_.id, result_.att_win, attackers, t_);
        const MapObject* const flag = leader_.kingdom->objects.find(target_.id);
        if (!flag) return "Флаг сожжён";
        if (!result_.att_win) return "Охрана флага отбилась";
        return text::filled("Прочность флага %d из %d", math::to_int(flag->durability),
                            math::to_int(flag->durability_max));
    }
    std::vector<Id> attacking;
    for (const Fighter& fighter : fighters_) attacking.push_back(fighter.player->uid);
    if (target_.kind == ObjectKind::shrine)
        outcome = holders_.shrines.end_attack(
            {.leader = leader_, .result = result_, .players = std::move(attacking), .is_rally = true},
            target_.id, t_);
    else if (target_.kind == ObjectKind::afort)
        outcome = holders_.strongholds.end_fort_attack({.leader = leader_,
                                                        .win = result_.att_win,
                                                        .before = rules::obj_army(leader_, target_),
                                                        .left = left,
                                                        .attackers = attackers,
                                                        .squads = fighters_.size(),
                                                        .over_at = t_ + result_.seconds},
                                                       target_.id, t_);
    else
        outcome = holders_.sites.end_attack({.leader = leader_,
                                             .win = result_.att_win,
                                             .left = left,
                                             .fallen = math::to_int<std::int64_t>(fallen),
                                             .squads = fighters_.size(),
                                             .over_at = t_ + result_.seconds},
                                            target_.id, t_);
    donors_dead_ = math::clamp(static_cast<double>(outcome.dead), 0, killed_);
    return std::move(outcome.text);
}

std::vector<RallyRow> RallyFight::table() const {
    constexpr std::size_t MOST = 20;
    std::vector<RallyRow> rows;
    for (const Fighter& fighter : std::span(fighters_).first(std::min(MOST, fighters_.size()))) {
        double loot = 0;
        for (const auto& [res, amount] : fighter.loot) loot += amount;
        rows.push_back({.name = fighter.player->pname + (fighter.leads ? " ★" : ""),
                        .n0 = whole(fighter.initial),
                        .share = whole(fighter.share * 100),
                        .lost = whole(army_size(fighter.losses.heavy)),
                        .loot = whole(loot),
                        .exp = whole(fighter.exp),
                        .medals = fighter.medals});
    }
    if (fighters_.size() > MOST) rows.push_back({.name = text::filled("и ещё %d", fighters_.size() - MOST)});
    return rows;
}

/// Puts a member's wounded to bed. Answers his report, but for the battle.
Report RallyFight::report_for(const Fighter& fighter, LossKind kind, bool win,
                              const std::string& title) const {
    Report report{.kind = report_kind(target_.kind),
                  .side = ReportSide::attack,
                  .title = title,
                  .time = t_,
                  .win = win,
                  .target = name_,
                  .target_id = target_.id,
                  .hero = fighter.hero,
                  .pos = target_.at(),
                  .extra = {(boss_ ? "Общий сбор альянса: " : "Сбор альянса: ") + text::join(names_, ", ")},
                  .loot = fighter.loot,
                  .exp = fighter.exp,
                  .lost = fighter.losses.heavy,
                  .wounded = fighter.losses.wounded};
    report.extra.insert(report.extra.end(), fighter.lines.begin(), fighter.lines.end());
    report.dead_no_bed = rules::add_wounded(*fighter.player, fighter.losses.wounded, kind);
    report.back_city = fighter.player->last_back_city;
    rules::loss_fields(report, fighter.losses, kind);
    return report;
}

/// The battle as the member with that squad sees it.
BattleReport RallyFight::battle_for(int squad, const Report& report) const {
    const Fighter& fighter = fighters_[static_cast<std::size_t>(squad)];
    BattleReport battle =
        rules::battle_report(report, result_,
                             {.side = SideKey::a,
                              .race = fighter.player->race,
                              .enemy = enemy_,
                              .is_own = [squad](const BattleGroup& group) { return group.squad == squad; }});
    battle.slots = {slot_};
    battle.ring = fight_spot::fight_ring(target_.kind);
    battle.march = fighter.march;
    battle.live = true;
    battle.boss = boss_;
    if (boss_) battle.troops_enemy.clear();
    battle.foe_dead = whole(donors_dead_);
    battle.foe_wounded = whole(killed_ - donors_dead_);
    battle.rally_me = squad;
    return battle;
}

/// Teaches the heroes, and gives every member his own report.
void RallyFight::tell(LossKind kind, bool win, const std::string& title, const std::string& alert) {
    const std::vector<RallyRow> rows = table();
    const Replay replay = replay_as_one(result_);
    result_.frames.clear();
    result_.log.clear();
    std::vector<std::string> marches;
    for (const Fighter& fighter : fighters_)
        marches.push_back(std::string(fighter.player->uid.text()) + ':' + std::string(fighter.march.text()));
    for (int squad = 0; const Fighter& fighter : fighters_) {
        GameState& player = *fighter.player;
        Report report = report_for(fighter, kind, win, title);
        BattleReport battle = battle_for(squad++, report);
        battle.replay = replay;
        battle.rally_table = rows;
        battle.army_marches = marches;
        report.battle = std::move(battle);
        rules::add_hero_exp(player, fighter.hero, fighter.exp);
        rules::add_report(player, std::move(report));
        rules::keep_as_text(player.reports.front());  // fifty large ones at once
        holders_.realm.alert(player.uid, alert);
    }
}

}  // namespace

int fight_rally(const Holders& holders, GameState& leader, Id army, std::int64_t t) {
    return RallyFight(holders, leader, army, t).fight();
}
