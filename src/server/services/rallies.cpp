#include "server/services/rallies.h"

#include "base/format.h"
#include "content/game.h"
#include "content/object_traits.h"
#include "game/city/troops.h"
#include "game/march/marches.h"
#include "game/march/position.h"
#include "game/march/routes.h"
#include "game/march/sending.h"
#include "game/march/speed.h"
#include "game/march/squads.h"
#include "game/march/targets.h"
#include "server/answers.h"
#include "server/services/garrisons.h"
#include "server/services/rally_fight.h"

namespace {

constexpr const char* LEADER_LEFT = "Сбор отменён: цель пропала или лидер отозвал отряд";

Army whole(const Army& army) {
    Army soldiers;
    for (const auto& [troop, count] : army)
        if (count >= 1) soldiers[troop] = math::round_down(count);
    return soldiers;
}

void take_out(GameState& player, const Army& army) {
    for (const auto& [troop, n] : army) player.troops[troop] -= n;
}

/// Whether a member's march waits in the leader's city.
bool waits(const March& march) {
    return march.kind == MarchKind::rally_join && march.phase == MarchPhase::idle;
}

/// Takes a march out of the army in which it travels.
void step_out(March& march, Vec2 at) {
    march.path = {at, at};
    march.to = at;
    march.phase = MarchPhase::idle;
    march.army.reset();
}

/// Sends a march home that was on its way to a rally, or waits there. One that fights has other worries.
void send_home(GameState& player, March& march, std::int64_t t) {
    march.rally = {};
    if (march.phase == MarchPhase::rally)
        step_out(march, rules::march_pos(player, march, static_cast<double>(t)));
    if (march.phase == MarchPhase::out || march.phase == MarchPhase::idle || march.phase == MarchPhase::srv)
        rules::start_return(player, march, t);
    player.touch();
}

}  // namespace

Rally* Rallies::find(Id id) {
    const auto found = std::ranges::find(rallies_, id, &Rally::id);
    return found == rallies_.end() ? nullptr : &*found;
}

Reply Rallies::start(GameState& player, Id target, HeroId hero, const Army& wanted, double wait_s) {
    if (player.alliance.empty()) return Reply::refused("Общий сбор — для альянса");
    cancel_given_up(player);
    const MapObject* const object = player.kingdom->objects.find(target);
    if (!object || !traits_of(object->kind).takes_rallies || !rules::obj_alive(*object))
        return Reply::refused("Цель пропала");
    if (object->alliance == player.alliance && traits_of(object->kind).is_stronghold)
        return Reply::refused("Это земля вашего альянса");
    if (std::string why = rules::march_block(player, target, wanted, hero, MarchKind::rally); !why.empty())
        return Reply::refused(std::move(why));

    const std::vector<int>& waits = data().game.kingdom.rally_wait_s;
    const auto offered = std::ranges::find(waits, wait_s);
    const int wait = offered == waits.end() ? waits.at(1) : *offered;
    const std::int64_t now = realm_.now();
    const Army army = whole(wanted);
    take_out(player, army);
    const Vec2 home = player.home_pos();
    const Id rally = realm_.new_id("R"), march("m" + std::to_string(player.next_id++));
    player.marches.push_back({.id = march,
                              .kind = MarchKind::rally,
                              .phase = MarchPhase::idle,
                              .target = target,
                              .hero = hero,
                              .troops = army,
                              .from = home,
                              .to = home,
                              .path = {home, home},
                              .start = now,
                              .arrive = now,
                              .idle_since = now,
                              .rally = rally});
    rallies_.push_back({.id = rally,
                        .alliance = player.alliance,
                        .target = target,
                        .leader = player.uid,
                        .launch_at = now + wait,
                        .members = {{player.uid, march}}});
    player.touch();
    announce(player, *object, now + wait);
    return Reply::done(text::filled("Сбор объявлен: выход через %s", text::fmt_time(wait)));
}

/// Those from which a leader has called his army home would stay in everybody's list until their launch.
void Rallies::cancel_given_up(GameState& leader) {
    std::vector<Id> given_up;
    for (const Rally& rally : rallies_) {
        if (rally.leader != leader.uid || rally.state != Rally::State::wait) continue;
        const March* const march = rules::march_by_id(leader, rally.members.front().march);
        if (!march || march->rally != rally.id) given_up.push_back(rally.id);
    }
    for (const Id id : given_up) cancel(*find(id), realm_.now(), LEADER_LEFT);
}

void Rallies::announce(const GameState& leader, const MapObject& target, std::int64_t launch_at) {
    const std::string name = rules::obj_name(target);
    for (const GameState* const ally : realm_.members(leader.alliance))
        if (ally != &leader)
            realm_.alert({ally->uid,
                          text::filled("%s собирает альянс на %s — присоединяйтесь", leader.pname, name),
                          launch_at});
    if (target.kind == ObjectKind::boss) return;
    const std::string what =
        target.kind == ObjectKind::afort ? "крепость"
        : target.kind == ObjectKind::flag
            ? text::filled("флаг (%d, %d)", math::to_int(target.x), math::to_int(target.y))
            : target.name;
    if (target.kind != ObjectKind::shrine) {  // which belongs to a whole camp
        // Until about when it gets there: to look for its way would make everybody else wait.
        const March& army = leader.marches.back();
        const std::int64_t seconds = rules::travel_time(leader, std::array{leader.home_pos(), target.at()},
                                                        rules::army_speed(leader, army.troops, army.hero), 0);
        realm_.log_news(target.alliance,
                        text::filled("На %s объявлен сбор: ведёт %s", what, garrisons::name_with_tag(leader)),
                        AllianceNews::Kind::attacked, launch_at + seconds);
    }
    realm_.log_news(leader.alliance, text::filled("%s объявил сбор на %s", leader.pname, name));
}

std::string Rallies::join_block(GameState& player, const Rally* rally, HeroId hero, const Army& army) const {
    if (!rally || rally->state != Rally::State::wait || !realm_.player(rally->leader))
        return "Сбор уже вышел";
    if (rally->alliance != player.alliance) return "Это сбор другого альянса";
    if (rally->has(player.uid)) return "Вы уже в этом сборе";
    return rules::march_block(player, rally->target, army, hero, MarchKind::rally);
}

Reply Rallies::join(GameState& player, Id id, HeroId hero, const Army& wanted) {
    if (std::string why = join_block(player, find(id), hero, wanted); !why.empty())
        return Reply::refused(std::move(why));
    Rally& rally = *find(id);
    const MapObject* const city = realm_.city(rally.leader);
    const Army army = whole(wanted);
    const Id march = rules::add_march(player,
                                      {.kind = MarchKind::rally_join,
                                       .target = city->id,
                                       .hero = hero,
                                       .troops = army,
                                       .to = city->at(),
                                       .rally = id},
                                      true);
    if (march.empty()) return Reply::refused(std::string(rules::NO_PATH));
    take_out(player, army);
    rally.members.push_back({player.uid, march});
    player.touch();
    const std::int64_t arrive = rules::march_by_id(player, march)->arrive;
    return Reply::done(text::filled("Отряд идёт к сбору: %s%s",
                                    text::fmt_time(static_cast<double>(arrive - realm_.now())),
                                    arrive > rally.launch_at ? " — не успеет к выходу" : ""));
}

void Rallies::arrive_member(GameState& player, Id id, std::int64_t t) {
    March& march = *rules::march_by_id(player, id);
    const Rally* const rally = find(march.rally);
    if (!rally || rally->state != Rally::State::wait || !rally->has(player.uid))
        return send_home(player, march, t);
    march.phase = MarchPhase::idle;
    march.idle_since = t;
    player.touch();
}

void Rallies::second(std::int64_t t) {
    constexpr std::int64_t KEPT = 600;
    for (Rally& rally : rallies_)
        if (rally.over_at <= t) tell(std::exchange(rally.words, {}));
    std::erase_if(rallies_, [t](const Rally& rally) {
        return rally.state == Rally::State::done && t - rally.done_at > KEPT;
    });
    std::vector<Id> due;
    for (const Rally& rally : rallies_)
        if (rally.state == Rally::State::wait && rally.launch_at <= t) due.push_back(rally.id);
    for (const Id id : due) launch(*find(id), t);
}

void Rallies::tell(std::vector<Alert> words) {
    for (Alert& word : words) realm_.alert(std::move(word));
}

void Rallies::break_off(const std::string& why) {
    for (Rally& rally : std::exchange(rallies_, {})) {
        tell(std::move(rally.words));
        if (rally.state != Rally::State::done)
            for (const Rally::Member& member : rally.members) realm_.alert(member.uid, why);
    }
}

/// The squads of all who are there. Whoever has led his army elsewhere has left the rally.
std::vector<Squad> Rallies::gather(Rally& rally, std::int64_t t) {
    std::vector<Squad> squads;
    for (const Rally::Member& member : rally.members) {
        GameState* const player = realm_.player(member.uid);
        March* const march = player ? rules::march_by_id(*player, member.march) : nullptr;
        if (!march || march->rally != rally.id) continue;
        const bool is_leader = member.uid == rally.leader;
        if (!is_leader && !waits(*march)) {
            send_home(*player, *march, t);
            realm_.alert(member.uid, "Ваш отряд не успел к выходу сбора и возвращается");
        } else if (!is_leader && player->alliance != rally.alliance) {
            send_home(*player, *march, t);
            realm_.alert(member.uid, "Вы больше не в альянсе сбора — отряд возвращается");
        } else {
            squads.push_back(
                {.hero = march->hero, .troops = march->troops, .owner = member.uid, .march = member.march});
        }
    }
    return squads;
}

void Rallies::launch(Rally& rally, std::int64_t t) {
    constexpr std::int64_t SHORTEST = 5;
    GameState* const leader = realm_.player(rally.leader);
    const March* const own = leader ? rules::march_by_id(*leader, rally.members.front().march) : nullptr;
    const MapObject* const target = leader ? leader->kingdom->objects.find(rally.target) : nullptr;
    const bool is_there = own && own->kind == MarchKind::rally && own->rally == rally.id;
    if (!is_there || !target || !rules::obj_alive(*target)) return cancel(rally, t, LEADER_LEFT);

    std::vector<Squad> squads = gather(rally, t);
    const Vec2 place = target->at();
    const Army all = rules::merge(squads);
    const std::vector<Vec2> path = rules::path_for(*leader, all, rally.target, place).points;
    double speed = std::numeric_limits<double>::max();
    for (const Squad& squad : squads)
        speed = std::min(speed, rules::army_speed(*realm_.player(squad.owner), squad.troops, squad.hero));
    const std::int64_t arrive = t + rules::travel_time(*leader, path, speed, SHORTEST);

    const std::int64_t soldiers = rules::troops_total(all);
    const Id army = rally.members.front().march;
    rally.state = Rally::State::go;
    for (const Squad& squad : squads) {
        GameState& owner = *realm_.player(squad.owner);
        March& march = *rules::march_by_id(owner, squad.march);
        march.path = path;
        march.start = t;
        march.arrive = arrive;
        march.target = rally.target;
        march.to = place;
        if (squad.owner != rally.leader) {
            march.phase = MarchPhase::rally;
            march.army = ArmyLeader{rally.leader, army, leader->pname};
        }
    }
    March& led = *rules::march_by_id(*leader, army);
    led.kind = MarchKind::rally_go;
    led.phase = MarchPhase::out;
    led.initial = static_cast<int>(rules::troops_total(led.troops));  // without those of others
    led.troops = all;
    led.squads = squads;
    for (const Squad& squad : squads) realm_.player(squad.owner)->touch();
    tell(squads,
         text::filled("Сбор выступил: %d отрядов, %d бойцов, в пути %s", squads.size(), soldiers,
                      text::fmt_time(static_cast<double>(arrive - t))),
         arrive);
}

void Rallies::tell(std::span<const Squad> squads, const std::string& text, std::int64_t until) {
    for (const Squad& squad : squads) realm_.alert({squad.owner, text, until});
}

void Rallies::cancel(Rally& rally, std::int64_t t, const std::string& why) {
    const bool marches = rally.state == Rally::State::go;
    rally.state = Rally::State::done;
    rally.done_at = t;
    GameState* const leader = realm_.player(rally.leader);
    const std::vector<Rally::Member> members = rally.members;
    const March* const army = leader ? rules::march_by_id(*leader, members.front().march) : nullptr;
    if (marches && army && army->kind == MarchKind::rally_go && !army->squads.empty())
        return call_off(*leader, army->id, t, why);
    for (const Rally::Member& member : members) {
        GameState* const player = realm_.player(member.uid);
        March* const march = player ? rules::march_by_id(*player, member.march) : nullptr;
        if (march && march->rally == rally.id) send_home(*player, *march, t);
        realm_.alert(member.uid, why);
    }
}

void Rallies::call_off(GameState& leader, Id id, std::int64_t t, const std::string& why) {
    const March& army = *rules::march_by_id(leader, id);
    const std::vector<Squad> squads = army.squads;
    split(leader, id, rules::march_pos(leader, army, static_cast<double>(t)), t);
    tell(squads, why);
}

void Rallies::split(GameState& leader, Id id, Vec2 at, std::int64_t t) {
    March* const army = rules::march_by_id(leader, id);
    if (!army) return;
    const Vec2 place = (at * 100).rounded() / 100;
    const MarchTarget target = army->target;
    const std::vector<Squad> squads = std::exchange(army->squads, {});
    for (const Squad& squad : squads) {
        GameState* const owner = realm_.player(squad.owner);
        March* const march = owner ? rules::march_by_id(*owner, squad.march) : nullptr;
        if (!march || (march->id != id && march->phase != MarchPhase::rally)) continue;
        step_out(*march, place);
        march->troops = squad.troops;
        march->target = target;
        march->rally = {};
        rules::start_return(*owner, *march, t);
        owner->touch();
    }
}

bool Rallies::retreat(GameState& leader, Id id) {
    const March* const army = rules::march_by_id(leader, id);
    if (!army || army->kind != MarchKind::rally_go || army->phase != MarchPhase::out || army->squads.empty())
        return false;
    const std::int64_t now = leader.now();
    if (Rally* const rally = find(army->rally)) {
        rally->state = Rally::State::done;
        rally->done_at = now;
    }
    call_off(leader, id, now, "Сбор отступил — отряд возвращается");
    return true;
}

void Rallies::leave(GameState& player, std::int64_t t) {
    std::vector<Id> his;
    for (const Rally& rally : rallies_)
        if (rally.state != Rally::State::done && rally.has(player.uid)) his.push_back(rally.id);
    for (const Id id : his) {
        Rally& rally = *find(id);
        if (rally.leader == player.uid) {
            cancel(rally, t, "Лидер покинул альянс — сбор распущен");
            continue;
        }
        const Id own = std::ranges::find(rally.members, player.uid, &Rally::Member::uid)->march;
        std::erase_if(rally.members, [&](const Rally::Member& member) { return member.uid == player.uid; });
        March* const march = rules::march_by_id(player, own);
        if (!march || march->rally != id) continue;
        if (march->phase == MarchPhase::rally) {
            // The others march on without him.
            GameState& leader = *realm_.player(rally.leader);
            if (March* const army = rules::march_by_id(leader, rally.members.front().march)) {
                std::erase_if(army->squads, [&](const Squad& squad) { return squad.owner == player.uid; });
                army->troops = rules::merge(army->squads);
                leader.touch();
            }
        }
        send_home(player, *march, t);
        realm_.alert(player.uid, "Вы вышли из альянса — отряд покинул сбор и возвращается");
    }
}

void Rallies::cancel_on(MapName map, std::int64_t t, const std::string& why) {
    std::vector<Id> there;
    for (const Rally& rally : rallies_)
        if (const GameState* const leader = realm_.player(rally.leader);
            rally.state != Rally::State::done && leader && leader->map_id == map)
            there.push_back(rally.id);
    for (const Id id : there) cancel(*find(id), t, why);
}

void Rallies::arrive(GameState& leader, Id id, std::int64_t t) {
    const March& army = *rules::march_by_id(leader, id);
    const auto give_up = [&](const std::string& why) {
        if (Rally* const rally = find(army.rally))
            cancel(*rally, t, why);
        else
            call_off(leader, id, t, why);
    };
    const MapObject* const target = leader.kingdom->objects.find(army.target.object);
    if (!target || !rules::obj_alive(*target) || army.squads.empty())
        return give_up("Сбор: цель пропала — отряды возвращаются");
    if (target->kind == ObjectKind::shrine && target->owner == camps_.of(leader))
        return give_up(text::filled("Сбор: «%s» уже у вашего лагеря — отряды возвращаются", target->name));
    const bool is_site = target->kind == ObjectKind::gate || target->kind == ObjectKind::holy;
    if (is_site && !leader.alliance.empty() && target->alliance == leader.alliance)
        return give_up(text::filled("Сбор: «%s» уже держит ваш альянс — отряды возвращаются", target->name));

    const Vec2 place = rules::march_end(army);
    int seconds = 0;
    std::vector<Alert> words = realm_.hush([&] {
        seconds = fight_rally({realm_, strongholds_, sites_, shrines_}, leader, id, t);
    });
    if (Rally* const rally = find(rules::march_by_id(leader, id)->rally)) {
        rally->state = Rally::State::done;
        rally->done_at = t;
        rally->over_at = t + seconds;
        rally->words = std::move(words);
    } else {
        tell(std::move(words));
    }
    split(leader, id, place, t + seconds);
}

bool Rallies::needs(Id object) const {
    return std::ranges::any_of(rallies_, [object](const Rally& rally) {
        return rally.target == object && rally.state != Rally::State::done;
    });
}

void Rallies::show(const GameState& player, AllianceView& view) const {
    for (const Rally& rally : rallies_) {
        if (rally.state != Rally::State::wait || rally.alliance != player.alliance) continue;
        const MapObject* const target = realm_.object(rally.target);
        const GameState* const leader = realm_.player(rally.leader);
        view.rallies.push_back({.id = rally.id,
                                .boss = rally.target,
                                .boss_name = target ? rules::obj_name(*target) : "",
                                .leader = rally.leader,
                                .leader_name = leader ? leader->pname : "?",
                                .launch_at = rally.launch_at,
                                .members = static_cast<int>(rally.members.size()),
                                .joined = rally.has(player.uid)});
    }
}

void Rallies::offer(Answers& answers) {
    answers.offer(request::rally_start,
                  [this](GameState& player, Id target, HeroId hero, const Army& army, double wait_s) {
                      RallyAnswer answer{start(player, target, hero, army, wait_s), {}};
                      if (answer.ok) answer.id = rallies_.back().id;
                      return answer;
                  });
    answers.offer(request::rally_join, [this](GameState& player, Id rally, HeroId hero, const Army& army) {
        return join(player, rally, hero, army);
    });
}
