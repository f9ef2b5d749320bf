#include "server/services/field_battles.h"

#include "base/format.h"
#include "base/hash.h"
#include "battle/battle_sim.h"
#include "content/heroes.h"
#include "game/city/troops.h"
#include "game/heroes/forces.h"
#include "game/heroes/heroes.h"
#include "game/march/chase.h"
#include "game/march/fight_places.h"
#include "game/march/fights.h"
#include "game/march/gathering.h"
#include "game/march/marches.h"
#include "game/march/position.h"
#include "nav/fight_spot.h"
#include "server/services/field_reports.h"

namespace {

double ring() { return fight_spot::fight_ring(ObjectKind::march); }

Vec2 to_hundredths(Vec2 p) { return (p * 100).rounded() / 100; }

std::string hero_name(HeroId id) {
    const Hero* const hero = data().hero(id);
    return hero ? hero->name : "Отряд";
}

/// How the other side calls a march.
EnemyInfo described(const GameState& owner, const March& march) {
    const HeroRecord* const hero = owner.heroes.find(march.hero);
    return {.kind = ObjectKind::march,
            .name = owner.pname,
            .level = hero ? hero->level : 0,
            .race = owner.race,
            .commander = hero_name(march.hero),
            .alliance = owner.alliance,
            .tag = owner.alliance_tag};
}

BattleForce force_of(const GameState& owner, const March& march, int squad) {
    BattleForce force;
    rules::add_squad(owner, force, march.troops, march.hero, march.hero2, squad, march.id);
    for (BattleGroup& group : force.groups) group.player = owner.uid;
    return force;
}

bool leads_in_field(const March* march) { return march && march->fight && march->fight->field_battle; }

bool is_in_field_battle(const March& march) { return !march.field_join.empty() || leads_in_field(&march); }

/// A battle is over for a march: it goes home or, when it has won, stands or gathers on.
void send_on(const FieldFighter& fighter, bool has_won, std::int64_t t) {
    GameState& player = *fighter.player;
    March& march = *rules::march_by_id(player, fighter.march);
    march.fight.reset();
    march.field_join = {};
    march.fight_host = {};
    march.phase = MarchPhase::idle;
    march.to = to_hundredths(fighter.at);
    march.path = {march.to, march.to};
    march.battle_at = t;
    if (!has_won || rules::troops_total(march.troops) < 1) {
        march.gather_pause.reset();
        rules::start_return(player, march, t);
    } else if (!rules::resume_gather(player, march.id, t)) {
        rules::stand(player, march, t);
    }
    player.touch();
}

}  // namespace

March* FieldBattles::Party::find() const { return player ? rules::march_by_id(*player, march) : nullptr; }

std::optional<FieldMarch> FieldBattles::view(const GameState& viewer, const MarchTarget& target) const {
    const GameState* const owner = realm_.player(target.uid);
    const March* const march = owner ? rules::march_by_id(*owner, target.march) : nullptr;
    if (!march || owner->map_id != viewer.map_id) return std::nullopt;
    return rules::field_view(rules::seen_by_others(*owner, *march),
                             rules::march_pos(*owner, *march, viewer.sys_time()));
}

void FieldBattles::begin() {
    for (GameState* const player : realm_.players())
        for (const March& march : player->marches)
            if (march.phase == MarchPhase::fight && leads_in_field(&march) &&
                march.fight->field_battle->side == SideKey::a)
                hosts_.push_back({player, march.id});
    // A stored battle that can't be played on is lost. Whoever has fought in it goes home.
    for (GameState* const player : realm_.players())
        for (const Id id : rules::march_ids(*player))
            if (is_in_field_battle(*rules::march_by_id(*player, id)) &&
                !leads_in_field(host_of({player, id}).find()))
                retreat(*player, id);
}

FieldBattles::Party FieldBattles::host_of(const Party& fighter) const {
    const March* const march = fighter.find();
    if (!march) return {};
    if (leads_in_field(march)) {
        const FieldBattle& battle = *march->fight->field_battle;
        return battle.side == SideKey::a ? fighter : party(battle.uid, battle.march);
    }
    for (const Party& host : hosts_)
        if (const March* const own = host.find();
            leads_in_field(own) && own->fight->field_battle->id == march->field_join)
            return host;
    return {};
}

FieldBattles::Party FieldBattles::attacked_of(const Party& host) const {
    const FieldBattle& battle = *host.find()->fight->field_battle;
    return party(battle.uid, battle.march);
}

void FieldBattles::arrive(GameState& player, Id id, std::int64_t t) {
    constexpr double NEAR = 1.6;
    const Party own{&player, id};
    const MarchTarget target = own.find()->target;
    if (GameState* const other = realm_.player(target.uid)) realm_.catch_up(*other);
    March* const march = own.find();
    if (!march || march->phase != MarchPhase::srv) return;  // he was faster
    const std::optional<FieldMarch> prey = view(player, target);
    if (!prey || !prey->alive) {
        if (prey) march->target_phase = prey->phase;
        return rules::chase_lost(player, id, t);
    }
    if (rules::march_end(*march).distance(prey->pos) > ring() + NEAR)
        return rules::chase_on(player, id, *prey, t);
    const Party met = party(target.uid, target.march);
    if (const Party host = is_in_field_battle(*met.find()) ? host_of(met) : Party{}; host.player)
        return join(own, host, met, t);
    if (free_for_battle(met, t)) return start(own, met, t);
    rules::chase_lost(player, id, t);
}

/// Takes a march out of whatever it is doing. False when nobody of it is left.
bool FieldBattles::free_for_battle(const Party& party, std::int64_t t) {
    GameState& player = *party.player;
    const MarchPhase phase = party.find()->phase;
    if (phase == MarchPhase::fight || phase == MarchPhase::fight_join)
        rules::retreat_from_fight(player, party.march);
    if (!party.find() || rules::troops_total(party.find()->troops) < 1) return false;
    March& march = *party.find();
    rules::pause_gather(player, march, t);
    march.to = to_hundredths(rules::march_pos(player, march, static_cast<double>(t)));
    march.back_path.clear();
    march.back_from = {};
    march.work_start = march.work_end = 0;
    march.fight_centre.reset();
    march.fight_host = {};
    return true;
}

void FieldBattles::start(const Party& attacker, const Party& attacked, std::int64_t t) {
    constexpr double TOO_NEAR = 0.2;
    March& own = *attacker.find();
    March& other = *attacked.find();
    const Vec2 place = other.to, from = rules::march_end(own) - place;
    const Vec2 dir = from.length() < TOO_NEAR ? Vec2{-1, 0} : from.normalised();
    const Id id("fb" + std::to_string(t) + "_" + std::string(own.id.text()));

    Fight fight{.start = t,
                .target = MarchTarget(attacked.player->uid, other.id),
                .after = AfterFight::field,
                .enemy = described(*attacked.player, other),
                .pos = place,
                .slots = {{.march = own.id, .dir = rules::slot_dir(dir)}},
                .ring = ring(),
                .field_battle = FieldBattle{id, SideKey::a, attacked.player->uid, other.id, {}}};
    fight.state = BattleSim::start(force_of(*attacker.player, own, 0), force_of(*attacked.player, other, 0),
                                   {.seed = hash_of(own.id.text(), other.id.text(), t)});
    Fight seen{.start = t,
               .target = MarchTarget(attacker.player->uid, own.id),
               .after = AfterFight::field,
               .enemy = described(*attacker.player, own),
               .pos = place - rules::on_fight_ring({}, dir * -1, ring()),
               .slots = {{.march = other.id, .dir = rules::slot_dir(dir * -1)}},
               .ring = ring(),
               .field_battle = FieldBattle{id, SideKey::b, attacker.player->uid, own.id, {}}};
    own.phase = other.phase = MarchPhase::fight;
    own.fight = std::move(fight);
    other.fight = std::move(seen);
    hosts_.push_back(attacker);
    share(attacker);
    attacker.player->sound("battle");
    realm_.warn({attacked.player->uid,
                 text::filled("На ваш отряд в поле напал %s — бой идёт, отступить можно из боя",
                              attacker.player->pname),
                 t + DAY_S});
}

void FieldBattles::share(const Party& host) {
    Fight& fight = *host.find()->fight;
    rules::foresee_end(fight);
    if (March* const other = attacked_of(host).find(); other && other->fight) {
        other->fight->state = fight.state;
        mirror(other->fight->state);
        other->fight->end = fight.end;
    }
    touch_all(host);
}

void FieldBattles::touch_all(const Party& host) {
    const FieldBattle battle = *host.find()->fight->field_battle;
    host.player->touch();
    realm_.player(battle.uid)->touch();
    for (const FieldHelper& helper : battle.joined) realm_.player(helper.uid)->touch();
}

/// Whoever has met a fighter helps those against him.
void FieldBattles::join(const Party& helper, const Party& host, const Party& met, std::int64_t t) {
    constexpr int FIRST_SQUAD = 100;
    constexpr double TOO_NEAR = 0.2;
    GameState& player = *helper.player;
    March& march = *helper.find();
    Fight& fight = *host.find()->fight;
    FieldBattle& battle = *fight.field_battle;
    const Party attacked = attacked_of(host);
    SideKey met_side = met == attacked ? SideKey::b : SideKey::a;
    for (const FieldHelper& each : battle.joined)
        if (each.uid == met.player->uid && each.march == met.march) met_side = each.side;
    const SideKey side = other(met_side);
    const GameState& leader = side == SideKey::a ? *host.player : *attacked.player;
    const bool is_ally = !player.alliance.empty() && player.alliance == leader.alliance;
    if (&player != &leader && !is_ally) {
        rules::stand(player, march, t);
        player.touch();
        return realm_.alert(player.uid, "В этом бою нет вашей стороны — отряд встал рядом");
    }
    rules::play_until(fight, t);
    if (fight.state.over) {
        rules::stand(player, march, t);
        return player.touch();
    }
    int squad = FIRST_SQUAD;
    for (const BattleSide& each : fight.state.sides)
        for (const BattleGroup& group : each.groups) squad = std::max(squad, group.squad + 1);
    BattleSim::reinforce(fight.state, side, force_of(player, march, squad), hero_name(march.hero));

    const Vec2 end = rules::march_end(march);
    const auto direction = [&](Vec2 centre) {
        const Vec2 from = end - centre;
        return rules::slot_dir(from.length() < TOO_NEAR ? Vec2{0, 1} : from.normalised());
    };
    battle.joined.push_back({player.uid, march.id, side, squad, direction(fight.pos)});
    if (side == SideKey::a)
        fight.slots.push_back({squad, march.id, direction(fight.pos)});
    else if (March* const other = attacked.find(); other && other->fight)
        other->fight->slots.push_back({squad, march.id, direction(other->fight->pos)});
    march.phase = MarchPhase::fight_join;
    march.field_join = battle.id;
    march.to = to_hundredths(end);
    share(host);
    realm_.alert(player.uid, "Подмога вступила в бой в поле");
}

/// A helper goes home with all who still stand. The others are lost.
void FieldBattles::leave(const Party& helper, const Party& host) {
    Fight& fight = *host.find()->fight;
    std::vector<FieldHelper>& joined = fight.field_battle->joined;
    const auto own = std::ranges::find_if(joined, [&](const FieldHelper& each) {
        return each.uid == helper.player->uid && each.march == helper.march;
    });
    Army left;
    for (BattleGroup& group : fight.state.side(own->side).groups) {
        if (group.player != own->uid || group.march != own->march || group.squad != own->squad) continue;
        if (const double n = math::round(group.count); n >= 1) left[*group.key] += n;
        group.gone = group.count;
        group.count = 0;
    }
    joined.erase(own);
    March& march = *helper.find();
    march.troops = std::move(left);
    march.field_join = {};
    rules::start_return(*helper.player, march, helper.player->now());
    helper.player->touch();
    share(host);
}

bool FieldBattles::retreat(GameState& player, Id id) {
    const Party own{&player, id};
    const Party host = host_of(own);
    const std::int64_t now = player.now();
    March* const fighting = host.find();
    if (!leads_in_field(fighting)) {
        March& march = *own.find();
        march.field_join = {};
        march.fight.reset();
        march.phase = MarchPhase::idle;
        rules::start_return(player, march, now);
        player.touch();
        return false;
    }
    Fight& fight = *fighting->fight;
    rules::play_until(fight, now);
    const bool leads = own == host || own == attacked_of(host);
    if (!fight.state.over && !leads) {
        leave(own, host);
        return true;
    }
    if (!fight.state.over) BattleSim::retreat(fight.state, own == host ? SideKey::a : SideKey::b);
    finish(host, now);
    return true;
}

void FieldBattles::second(std::int64_t t) {
    for (const Party& host : std::vector(hosts_)) {
        March* const march = host.find();
        if (!leads_in_field(march)) {
            std::erase(hosts_, host);
            continue;
        }
        Fight& fight = *march->fight;
        const March* const other = attacked_of(host).find();
        const bool is_alone = !other || other->phase != MarchPhase::fight;
        if (!is_alone && fight.end > t) continue;
        rules::play_until(fight, t);
        if (is_alone) BattleSim::retreat(fight.state, SideKey::b);
        finish(host, std::min(t, fight.start + fight.state.t));
    }
}

/// All who have fought to the end, the attacker first.
std::vector<FieldFighter> FieldBattles::fighters_of(const Party& host, const Fight& fight) const {
    const FieldBattle& battle = *fight.field_battle;
    const Vec2 dir = fight.slots.front().dir, away = dir * -1;
    std::vector<FieldFighter> fighters{{.player = host.player,
                                        .march = host.march,
                                        .side = SideKey::a,
                                        .leads = true,
                                        .at = rules::fight_slot(fight, host.march),
                                        .dir = dir}};
    if (const Party attacked = party(battle.uid, battle.march); attacked.find())
        fighters.push_back({.player = attacked.player,
                            .march = attacked.march,
                            .side = SideKey::b,
                            .leads = true,
                            .at = fight.pos,
                            .dir = away});
    for (const FieldHelper& helper : battle.joined) {
        const Party own = party(helper.uid, helper.march);
        const March* const march = own.find();
        if (march && march->field_join == battle.id)
            fighters.push_back({.player = own.player,
                                .march = own.march,
                                .side = helper.side,
                                .squad = helper.squad,
                                .at = march->to,
                                .dir = helper.side == SideKey::a ? helper.dir : away});
    }
    return fighters;
}

/// Everybody learns how it ended, and goes home or stands where he has won.
void FieldBattles::finish(const Party& host, std::int64_t t) {
    std::erase(hosts_, host);
    const Fight fight = std::move(*host.find()->fight);
    const std::vector<FieldFighter> fighters = fighters_of(host, fight);
    settle_field_battle(fight, described(*host.player, *host.find()), fighters, t);
    const SideKey winner = fight.state.winner.value_or(SideKey::b);
    for (const FieldFighter& fighter : fighters) send_on(fighter, fighter.side == winner, t);
}
