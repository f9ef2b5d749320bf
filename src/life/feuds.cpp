/*
 * Gives a simulated ruler a table of named moves against and together with other rulers: raids,
 * help, trade, rallies, land, war, arena and more. A move looks through the game state or asks the
 * kingdom for a view, picks a target by distance, luck or both, and then acts through `action::`
 * or a request to `net`. Its `Task<bool>` yields true if the step was accepted, and false if it
 * was refused or there was nothing to do. Callers reach the moves through `feuds` and
 * `feud_named`.
 */
#include "life/feuds.h"

#include "content/game.h"
#include "game/actions.h"
#include "game/city/buildings.h"
#include "game/march/marches.h"
#include "game/march/refusals.h"
#include "game/march/routes.h"
#include "game/march/targets.h"
#include "kingdom/kingdom.h"
#include "players/errands.h"
#include "protocol/alliance.h"

using errands::army_for, errands::free_hero;

namespace {

// Returns a pointer into the list, or null when it is empty, so the list has to outlive the
// result. With five elements, 13 random bits' worth gives 13 % 5 = 3, the fourth. For a list of
// pointers the result is a pointer to a pointer, hence `(*city)->id` below.
template <class List>
auto* any_of(List& list, Random& luck) {
    return list.empty() ? nullptr : &list[luck.bits() % list.size()];
}

/// Near objects of a kind that fit, the nearest first.
template <class Fits>
std::vector<const MapObject*> near(const GameState& state, ObjectKind kind, Fits fits, std::size_t most) {
    // Filters before it sorts and cuts, so unfit objects never use up one of the `most` places.
    // Objects at equal distance keep their order. The pointers lead into the kingdom's own objects
    // and are meant for use within the move.
    std::vector<const MapObject*> found;
    for (const MapObject* const object : state.kingdom->objects.of(kind))
        if (fits(*object)) found.push_back(object);
    std::ranges::stable_sort(
        found, {}, [&](const MapObject* object) { return object->at().distance(state.home_pos()); });
    if (found.size() > most) found.resize(most);
    return found;
}

// Leaves out his own city, allies and cities under a shield; a shield that ends at this very
// moment no longer counts.
std::vector<const MapObject*> foes(const GameState& state) {
    return near(
        state, ObjectKind::player,
        [&](const MapObject& city) {
            return city.uid != state.uid && !rules::is_ally(state, city.alliance) &&
                   city.shield_until <= state.now();
        },
        8);
}

std::vector<const MapObject*> allies(const GameState& state) {
    return near(
        state, ObjectKind::player,
        [&](const MapObject& city) { return city.uid != state.uid && rules::is_ally(state, city.alliance); },
        12);
}

// Wraps a result that is already known, so that moves which wait for nothing have the same return
// type as those that do.
Task<bool> answer(bool has_come) { co_return has_come; }
/// Whether the kingdom has agreed.
template <class Answer>
Task<bool> agreed(Task<Answer> asked) {
    // The task is taken by value, so it lives in this coroutine for as long as the wait lasts.
    const Answer reply = co_await std::move(asked);
    co_return reply.ok;
}

/// When no army can leave for an attack, one that is out goes there.
Task<bool> send(GameState& game, const MarchTarget& target, MarchKind kind, double share) {
    // A free hero comes first. Without one, an attack redirects the first march that is idle or at
    // work, with the army it already has, so `share` then plays no part. Other kinds of march
    // yield false without a hero.
    const HeroId hero = free_hero(game);
    const auto near_by = std::ranges::find_if(game.marches, [](const March& march) {
        return march.phase == MarchPhase::idle || march.phase == MarchPhase::work;
    });
    if (hero.empty() && kind == MarchKind::attack && near_by != game.marches.end())
        return answer(static_cast<bool>(action::redirect(game, Id(near_by->id), target, kind)));
    return answer(!hero.empty() &&
                  action::send_march(game, target, army_for(game, hero, share), OrNone<HeroId>(hero), kind));
}

Task<bool> raid(GameState& game, Net&, Random& luck) {
    const auto cities = foes(game);
    const auto* const city = any_of(cities, luck);
    return city ? send(game, (*city)->id, MarchKind::attack, 0.7) : answer(false);
}

Task<bool> spy(GameState& game, Net&, Random& luck) {
    const auto cities = foes(game);
    const auto* const city = any_of(cities, luck);
    // Scouts go with an empty army and no hero, so this bypasses `send`, which would refuse when
    // no hero is free.
    return answer(city && action::send_march(game, MarchTarget((*city)->id), Army(), OrNone<HeroId>(),
                                             MarchKind::scout));
}

Task<bool> reinforce(GameState& game, Net&, Random& luck) {
    const auto cities = allies(game);
    const auto* const city = any_of(cities, luck);
    return city ? send(game, (*city)->id, MarchKind::reinforce, 0.1) : answer(false);
}

/// Attacks an army of others, one that fights already or one that doesn't.
Task<bool> attack_army(GameState& game, const Net& net, Random& luck, bool fights, double share) {
    // Marches marked `ai` or `war_ai` are passed over, and the phase has to match `fights`. An
    // empty answer from both rules means that nothing forbids the attack. `send` is no coroutine,
    // so it is done with the pointer into `prey` before the list goes away.
    std::vector<MarchTarget> prey;
    for (const OtherMarch& march : net.others()) {
        if (march.ai || march.war_ai || (march.phase == MarchPhase::fight) != fights) continue;
        const MarchTarget target(march.uid, march.id);
        if (rules::target_block(game, target).empty() &&
            rules::field_block(game, target, MarchKind::attack).empty())
            prey.push_back(target);
    }
    const auto* const target = any_of(prey, luck);
    return target ? send(game, *target, MarchKind::attack, share) : answer(false);
}

Task<bool> hunt(GameState& game, Net& net, Random& luck) { return attack_army(game, net, luck, false, 0.4); }

/// Helps whoever fights in the field, on either side.
Task<bool> join_battle(GameState& game, Net& net, Random& luck) {
    return attack_army(game, net, luck, true, 0.3);
}

/// Sends an ally's soldiers home who help to hold his city.
Task<bool> send_home(GameState& game, Net& net, Random& luck) {
    const auto* const guest = any_of(game.reinf_in, luck);
    return guest ? agreed(net.ask(request::reinf_home, guest->uid, guest->mid)) : answer(false);
}

// Any of his marches may be drawn, whatever its phase; whether it can turn back is left to the
// action.
Task<bool> call_back(GameState& game, Net&, Random& luck) {
    const auto* const march = any_of(game.marches, luck);
    return answer(march && action::recall(game, Id(march->id)));
}

Task<bool> trade(GameState& game, Net& net, Random& luck) {
    constexpr double MOST = 2000;  ///< markets take only so much a day
    const auto cities = allies(game);
    const auto* const city = any_of(cities, luck);
    if (!city || rules::building_level(game, "market") < 1) return answer(false);
    Resources load;
    // Offers at most a twentieth of each stock, capped, and then a random part of that. From 30000
    // food the limit is 1500; from 100000 it would be 5000 and is cut to 2000.
    for (const Resource res : {Resource::food, Resource::wood, Resource::gold})
        load[res] = std::min(MOST, game.resources.get(res) / 20) * luck.real();
    return agreed(net.ask(request::send_res, (*city)->uid, load));
}

Task<bool> help(GameState& game, Net& net, Random&) {
    // Walks over a copy, so that `entry.key` stays valid whatever the action does to the queue.
    // His own building sites come first; only when none of them can ask for help does he help
    // others.
    for (const BuildEntry& entry : std::vector(game.build_queue))
        if (rules::can_ask_help(game, entry.key)) return answer(action::ask_help(game, entry.key).ok);
    return net.alliance().help > 0 ? agreed(net.ask(request::help_all)) : answer(false);
}

Task<bool> rally(GameState& game, Net& net, Random& luck) {
    const HeroId hero = free_hero(game);
    if (hero.empty() || game.alliance.empty()) return answer(false);
    const Army army = army_for(game, hero, 0.5);
    const auto& rallies = net.alliance().rallies;
    // Joins the first open rally that he isn't in yet. If he is in all of them he does nothing, so
    // he starts a rally of his own only while the alliance has none.
    for (const AllianceView::Rally& open : rallies)
        if (!open.joined) return agreed(net.ask(request::rally_join, open.id, OrNone<HeroId>(hero), army));
    if (!rallies.empty()) return answer(false);
    std::vector<Id> targets;
    // Takes the two nearest fitting objects of each kind, so that a kind with many objects nearby
    // doesn't crowd out the others in the draw.
    for (const ObjectKind kind : {ObjectKind::afort, ObjectKind::flag, ObjectKind::gate, ObjectKind::holy,
                                  ObjectKind::boss, ObjectKind::shrine})
        for (const MapObject* const object : near(
                 game, kind,
                 [&](const MapObject& each) {
                     return rules::obj_alive(each) && !rules::is_ally(game, each.alliance) &&
                            rules::ring_block_to(game, game.home_pos(), each.at(), each.id).empty();
                 },
                 2))
            targets.push_back(object->id);
    const Id* const target = any_of(targets, luck);
    const std::vector<int>& waits = data().game.kingdom.rally_wait_s;
    const int wait = luck.chance(0.3) ? waits.front() : waits.back();  // most want many to come
    return target ? agreed(net.ask(request::rally_start, *target, OrNone<HeroId>(hero), army, wait))
                  : answer(false);
}

/// Builds and holds the alliance's land.
Task<bool> hold_land(GameState& game, Net& net, Random& luck) {
    // Land is held only on the home map and only with an alliance. Existing buildings go before
    // new ones: the code below is reached only if no finished fort, gate or holy place of his
    // alliance was found.
    if (game.alliance.empty() || game.map_id != MapName::home) return answer(false);
    const auto is_ready = [&](const MapObject* object) { return object->built_at <= game.now(); };
    const Army army = army_for(game, {}, 0.05);
    // The first object found ends the search, so the order of the kinds is their priority. Holy
    // places use the same requests as gates.
    for (const ObjectKind kind : {ObjectKind::afort, ObjectKind::gate, ObjectKind::holy})
        for (const MapObject* const object : near(
                 game, kind,
                 [&](const MapObject& each) { return each.alliance == game.alliance && is_ready(&each); },
                 1)) {
            const bool is_fort = kind == ObjectKind::afort;
            // If he already has soldiers there, he takes them back half of the time and otherwise
            // sends more.
            if (object->donors.contains(game.uid) && luck.chance(0.5))
                return agreed(net.ask(is_fort ? request::fort_back : request::gate_back, object->id));
            return agreed(
                net.ask(is_fort ? request::fort_reinforce : request::gate_reinforce, object->id, army));
        }
    const auto flags = near(
        game, ObjectKind::flag, [&](const MapObject& flag) { return flag.alliance == game.alliance; }, 5);
    const auto ready = std::ranges::find_if(flags, is_ready);
    // A fort needs a finished flag, an alliance without a fort, and luck. In all other cases he
    // places a flag.
    const bool wants_fort = ready != flags.end() && !net.alliance().fort && luck.chance(0.5);
    // The fort goes near the closest finished flag. A new flag starts from the closest flag,
    // finished or not, or from his city when there is none.
    const Vec2 from = wants_fort ? (*ready)->at() : flags.empty() ? game.home_pos() : flags.front()->at();
    const double angle = luck.real() * math::TAU;
    const double distance = wants_fort ? luck.real(3, data().game.kingdom.flag_radius)
                                       : luck.real(4, data().game.kingdom.flag_link);
    // A random direction and distance from there. The spot isn't checked here: the kingdom's reply
    // decides, and a refusal simply yields false.
    const Vec2 place = from + Vec2::at_angle(angle) * distance;
    return agreed(net.ask(wants_fort ? request::place_fort : request::place_flag, place.x, place.y));
}

/// Beats the undead that have risen around his city.
Task<bool> hunt_undead(GameState& game, Net&, Random& luck) {
    const auto camps = near(
        game, ObjectKind::camp, [](const MapObject& camp) { return camp.event && camp.alive; }, 4);
    const auto* const camp = any_of(camps, luck);
    return camp ? send(game, (*camp)->id, MarchKind::attack, 0.8) : answer(false);
}

/// Moves his city to the war, and home again when he has had enough.
Task<bool> go_to_war(GameState& game, Net& net, Random& luck) {
    // Calls home one march at a time, so with three out it takes at least three calls before the
    // move to the war is asked for.
    if (game.map_id == MapName::home && !game.marches.empty())
        return answer(action::recall(game, Id(game.marches.front().id)).ok);
    if (game.map_id == MapName::home) return agreed(net.ask(request::war_move));
    // Away from home, one call in ten on average asks for the way back.
    return luck.chance(0.1) ? agreed(net.ask(request::war_home)) : answer(false);
}

/// Storms the holy place that is nearest to his camp, as all others do.
Task<bool> storm(GameState& game, Net&, Random&) {
    if (game.map_id != MapName::war) return answer(false);
    // With a limit of 1 there is nothing to draw, so luck isn't used. A shrine counts as foreign
    // when its owner differs from his camp.
    const auto foreign = near(
        game, ObjectKind::shrine, [&](const MapObject& shrine) { return shrine.owner != game.war_camp; }, 1);
    return foreign.empty() ? answer(false) : send(game, foreign[0]->id, MarchKind::attack, 0.8);
}

// A coroutine that goes on after the reply has come: `game`, `net` and `luck` are references and
// must outlive the task. The same holds for the coroutines below that use them after waiting.
Task<bool> hold_shrine(GameState& game, Net& net, Random& luck) {
    auto asked = net.ask(request::war);
    const WarView war = co_await std::move(asked);
    std::vector<Id> own;
    for (const WarView::Shrine& shrine : war.shrines)
        if (shrine.owner == game.war_camp) own.push_back(shrine.id);
    const Id* const shrine = any_of(own, luck);
    if (!shrine) co_return false;
    auto sent = agreed(net.ask(request::war_reinforce, *shrine, army_for(game, {}, 0.1)));
    co_return co_await std::move(sent);
}

/// Takes what he has reached in the season's pass.
Task<bool> claim_pass(GameState& game, Net& net, Random&) {
    auto asked = net.ask(request::live);
    const LiveAnswer live = co_await std::move(asked);
    if (!live.view.season) co_return false;
    const PassView& pass = *live.view.season;
    // Claims one level for each call, the first in the list that is reached and not yet taken.
    // With 250 points, needs of 100, 200 and 300, and level 1 claimed, that is level 2.
    for (const PassView::Level& level : pass.levels)
        if (pass.points >= level.need && std::ranges::count(pass.claimed, level.level) == 0)
            co_return static_cast<bool>(action::season_claim(game, level.level));
    co_return false;
}

/// Opens chests, spends what he has earned, and studies for his alliance.
Task<bool> serve(GameState&, Net& net, Random& luck) {
    auto asked = net.ask(request::alliance_life);
    const AllianceSocialView alliance = co_await std::move(asked);
    const auto unopened = std::ranges::find(alliance.gifts, false, &AllianceSocialView::Gift::opened);
    const auto* const item = any_of(alliance.shop, luck);
    const auto* const technology = any_of(alliance.technologies, luck);
    // Does one thing for each call: an unopened gift goes first, then an item from the shop, then
    // a technology. Just one item is drawn, so if that one is too dear he turns to technology and
    // doesn't look for a cheaper one. If nothing applies, the false from here stands.
    Task<bool> served = answer(false);
    if (unopened != alliance.gifts.end())
        served = agreed(net.ask(request::open_gift, unopened->id));
    else if (item && alliance.pts >= item->price)
        served = agreed(net.ask(request::alliance_buy, item->id));
    else if (technology)
        served = agreed(net.ask(luck.chance(0.2) ? request::recommend : request::donate, technology->id));
    co_return co_await std::move(served);
}

Task<bool> duel(GameState&, Net& net, Random& luck) {
    auto asked = net.ask(request::arena);
    const ArenaView arena = co_await std::move(asked);
    const auto* const opponent = any_of(arena.opponents, luck);
    if (!opponent) co_return false;
    // Fights with the same line-up that the arena's reply gives as his defence.
    auto fought = agreed(net.ask(request::arena_fight, opponent->uid, arena.defence));
    co_return co_await std::move(fought);
}

/// Says who is to hold his place in the arena.
Task<bool> guard_place(GameState& game, Net& net, Random&) {
    constexpr std::size_t MOST = 3;
    std::vector<HeroId> heroes;
    // Takes the first three heroes in the order of the map, or fewer if he has fewer; strength
    // plays no part.
    for (const auto& [id, hero] : game.heroes)
        if (heroes.size() < MOST) heroes.push_back(id);
    return agreed(net.ask(request::arena_def, heroes));
}

Task<bool> look_at_ruler(GameState& game, Net& net, Random& luck) {
    // The filter accepts every city, so his own may be drawn as well.
    const std::vector<const MapObject*> cities = near(
        game, ObjectKind::player, [](const MapObject&) { return true; }, 10);
    const auto* const city = any_of(cities, luck);
    return city ? agreed(net.ask(request::profile, (*city)->uid)) : answer(false);
}

/// Reads a report again of which his device has only the head.
Task<bool> read_old_report(GameState& game, Net& net, Random& luck) {
    // Draws a single report. If that one is already complete the move yields false, without a
    // search for another.
    const auto* const report = any_of(game.reports, luck);
    return report && report->head ? agreed(net.fetch_report(report->id)) : answer(false);
}

/// Goes over to others, whatever he has promised. Most stay for long, and do something together.
Task<bool> change_sides(GameState&, Net& net, Random& luck) {
    constexpr std::array SIDES{"", "al0", "al1", "al2", "al3", "al4"};
    // Only one call in ten goes on, and then one of six is drawn, so a given side comes up about
    // once in 60 calls. The present side isn't left out and may be drawn again.
    if (!luck.chance(0.1)) return answer(false);
    return agreed(net.ask(request::set_alliance, std::string(SIDES.at(luck.bits() % SIDES.size()))));
}

/// Takes another name, as each ruler may once. Others may have it already: then he thinks for a while.
Task<bool> change_name(GameState& game, Net& net, Random& luck) {
    constexpr std::array NAMES{"Анна", "Борис", "Вера", "Глеб", "Дарья", "Егор", "Жанна", "Захар"};
    constexpr std::int64_t MINUTE = 60, TAP = 5;
    // Tries only in the first five seconds of a minute, which spaces out the attempts after a
    // refusal: at 123 the rest is 3 and he tries, at 125 it is 5 and he waits.
    if (game.profile.renames > 0 || game.now() % MINUTE >= TAP) return answer(false);
    return agreed(net.ask(request::rename, std::string(NAMES.at(luck.bits() % NAMES.size()))));
}

// The names are the keys for `feud_named`, so whoever changes one must change its callers too.
// Each function takes all three parameters, even unused ones, to fit the same type.
constexpr std::array FEUDS{
    Feud{"raids", raid},
    Feud{"spies", spy},
    Feud{"helps friends", reinforce},
    Feud{"hunts", hunt},
    Feud{"joins battles", join_battle},
    Feud{"sends friends home", send_home},
    Feud{"calls back", call_back},
    Feud{"trades", trade},
    Feud{"helps to build", help},
    Feud{"rallies", rally},
    Feud{"holds land", hold_land},
    Feud{"hunts undead", hunt_undead},
    Feud{"takes levels", claim_pass},
    Feud{"goes to war", go_to_war},
    Feud{"storms shrines", storm},
    Feud{"holds shrines", hold_shrine},
    Feud{"serves his alliance", serve},
    Feud{"duels", duel},
    Feud{"guards his place", guard_place},
    Feud{"looks at rulers", look_at_ruler},
    Feud{"reads old reports", read_old_report},
    Feud{"changes sides", change_sides},
    Feud{"changes his name", change_name},
};

}  // namespace

// The table is constant and lasts for the whole run, so the span and the references into it stay
// valid.
std::span<const Feud> feuds() { return FEUDS; }
// The name has to be in the table exactly as written there; the result of the search is used
// without a check.
const Feud& feud_named(std::string_view name) { return *std::ranges::find(FEUDS, name, &Feud::name); }
