#include "server/fight_views.h"

#include "game/march/fights.h"

namespace {

FightView begun(const GameState& player, Replay replay) {
    FightView view{std::move(replay)};
    view.uid = player.uid;
    view.name = player.pname;
    view.tag = player.alliance_tag;
    view.alliance = player.alliance;
    view.race = player.race;
    // What else happens is only told in reports.
    std::erase_if(view.events, [](const BattleEvent& event) { return !row_of(event.kind).is_deed; });
    for (BattleEvent& event : view.events) event.text.clear();
    return view;
}

std::vector<HeroStats> heroes_of(const BattleSide& side) {
    std::vector<HeroStats> heroes;
    for (const BattleHero& hero : side.heroes)
        heroes.push_back({hero.id, hero.name, hero.level, hero.second, std::max(0, hero.squad)});
    return heroes;
}

std::string army_march(Id uid, Id march) { return std::string(uid.text()) + ':' + std::string(march.text()); }

}  // namespace

FightView view_of_fight(const GameState& player, March& march, std::int64_t t) {
    Fight& fight = *march.fight;
    rules::play_until(fight, t);
    const BattleState& state = fight.state;
    FightView view = begun(player, replay_of(state.side(SideKey::a).groups, state.side(SideKey::b).groups,
                                             state.frames, state.log, SideKey::a));
    view.enemy = fight.enemy;
    view.pos = fight.pos;
    view.slots = fight.slots;
    view.ring = fight.ring;
    view.heroes_a = heroes_of(state.side(SideKey::a));
    view.heroes_b = heroes_of(state.side(SideKey::b));
    view.start = static_cast<double>(fight.start);
    view.live = true;
    view.marches = {march.id};
    view.marches.insert(view.marches.end(), fight.joined.begin(), fight.joined.end());
    view.target = fight.target;
    if (fight.field_battle) {
        view.in_field = true;
        view.army_marches = {army_march(player.uid, march.id),
                             army_march(fight.field_battle->uid, fight.field_battle->march)};
        for (const FieldHelper& helper : fight.field_battle->joined)
            view.army_marches.push_back(army_march(helper.uid, helper.march));
    }
    return view;
}

FightView view_of_report(const GameState& player, const Report& report, std::int64_t start) {
    const BattleReport& battle = *report.battle;
    FightView view = begun(player, battle.replay);
    view.enemy = battle.enemy;
    view.pos = *report.pos;
    view.slots = battle.slots;
    view.ring = battle.ring;
    view.heroes_a.assign(battle.commanders_me.begin(), battle.commanders_me.end());
    view.heroes_b.assign(battle.commanders_enemy.begin(), battle.commanders_enemy.end());
    view.start = static_cast<double>(start);
    view.marches = {battle.march};
    view.target = report.target_id;
    view.army = !battle.army_marches.empty();
    view.army_marches = battle.army_marches;
    if (report.hold_until != 0) {
        view.outer = SideKey::b;
        view.wall = true;
        view.win = report.win;
    }
    return view;
}
