#include "life/feuds.h"

#include "content/game.h"
#include "game/actions.h"
#include "game/city/buildings.h"
#include "game/march/fight.h"
#include "game/march/marches.h"
#include "game/march/refusals.h"
#include "game/march/targets.h"
#include "kingdom/kingdom.h"
#include "players/errands.h"
#include "protocol/alliance.h"

using errands::army_for, errands::free_hero;

namespace {

template <class List>
auto* any_of(List& list, Random& luck) {
    return list.empty() ? nullptr : &list[luck.bits() % list.size()];
}

/// Near objects of a kind that fit, the nearest first.
template <class Fits>
std::vector<const MapObject*> near(const GameState& state, ObjectKind kind, Fits fits, std::size_t most) {
    std::vector<const MapObject*> found;
    for (const MapObject* const object : state.kingdom->objects.of(kind))
        if (fits(*object)) found.push_back(object);
    std::ranges::stable_sort(
        found, {}, [&](const MapObject* object) { return object->at().distance(state.home_pos()); });
    if (found.size() > most) found.resize(most);
    return found;
}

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

bool send(Phone& phone, const MarchTarget& target, MarchKind kind, double share) {
    const HeroId hero = free_hero(phone.state);
    if (hero.empty()) return false;
    return static_cast<bool>(action::send_march(phone.state, target, army_for(phone.state, hero, share),
                                                OrNone<HeroId>(hero), kind));
}

bool raid(Phone& phone, Random& luck) {
    const auto cities = foes(phone.state);
    const auto* const city = any_of(cities, luck);
    return city && send(phone, (*city)->id, MarchKind::attack, 0.7);
}

bool spy(Phone& phone, Random& luck) {
    const auto cities = foes(phone.state);
    const auto* const city = any_of(cities, luck);
    return city && action::send_march(phone.state, MarchTarget((*city)->id), Army(), OrNone<HeroId>(),
                                      MarchKind::scout);
}

bool reinforce(Phone& phone, Random& luck) {
    const auto cities = allies(phone.state);
    const auto* const city = any_of(cities, luck);
    return city && send(phone, (*city)->id, MarchKind::reinforce, 0.1);
}

bool hunt(Phone& phone, Random& luck) {
    std::vector<MarchTarget> prey;
    for (const GameState* const other : phone.office.realm.players())
        for (const March& march : other->marches) {
            const MarchTarget target(other->uid, march.id);
            if (rules::target_block(phone.state, target).empty() &&
                rules::field_block(phone.state, target, MarchKind::attack).empty())
                prey.push_back(target);
        }
    const auto* const target = any_of(prey, luck);
    return target && send(phone, *target, MarchKind::attack, 0.4);
}

/// Helps whoever fights in the field, on either side.
bool join_battle(Phone& phone, Random& luck) {
    std::vector<MarchTarget> fighting;
    for (const GameState* const other : phone.office.realm.players())
        for (const March& march : other->marches)
            if (march.fight && march.fight->field_battle && other->uid != phone.state.uid &&
                !rules::is_ally(phone.state, other->alliance))
                fighting.emplace_back(other->uid, march.id);
    const auto* const target = any_of(fighting, luck);
    return target && send(phone, *target, MarchKind::attack, 0.3);
}

bool call_back(Phone& phone, Random& luck) {
    const auto* const march = any_of(phone.state.marches, luck);
    return march && action::recall(phone.state, march->id);
}

bool trade(Phone& phone, Random& luck) {
    const auto cities = allies(phone.state);
    const auto* const city = any_of(cities, luck);
    if (!city) return false;
    Resources load;
    for (const Resource res : {Resource::food, Resource::wood, Resource::gold})
        load[res] = phone.state.resources.get(res) * luck.real() / 20;
    return phone.ask(request::send_res, (*city)->uid, load).ok;
}

bool help(Phone& phone, Random&) {
    for (const BuildEntry& entry : std::vector(phone.state.build_queue))
        if (rules::can_ask_help(phone.state, entry.key)) return action::ask_help(phone.state, entry.key).ok;
    return phone.ask(request::help_all).ok;
}

bool rally(Phone& phone, Random& luck) {
    const HeroId hero = free_hero(phone.state);
    if (hero.empty() || phone.state.alliance.empty()) return false;
    const Army army = army_for(phone.state, hero, 0.5);
    AllianceView view;
    for (const auto& service : phone.office.realm.services()) service->show(phone.player, view);
    for (const AllianceView::Rally& open : view.rallies)
        if (!open.joined) return phone.ask(request::rally_join, open.id, OrNone<HeroId>(hero), army).ok;
    if (!view.rallies.empty()) return false;
    std::vector<Id> targets;
    for (const ObjectKind kind : {ObjectKind::afort, ObjectKind::flag, ObjectKind::gate, ObjectKind::holy,
                                  ObjectKind::boss, ObjectKind::shrine})
        for (const MapObject* const object : near(
                 phone.state, kind,
                 [&](const MapObject& each) {
                     return rules::obj_alive(each) && !rules::is_ally(phone.state, each.alliance);
                 },
                 2))
            targets.push_back(object->id);
    const Id* const target = any_of(targets, luck);
    const int wait = data().game.kingdom.rally_wait_s.back();
    return target && phone.ask(request::rally_start, *target, OrNone<HeroId>(hero), army, wait).ok;
}

/// Builds and holds the alliance's land.
bool hold_land(Phone& phone, Random& luck) {
    const GameState& state = phone.state;
    if (state.alliance.empty()) return false;
    const Army army = army_for(state, {}, 0.05);
    for (const ObjectKind kind : {ObjectKind::afort, ObjectKind::gate, ObjectKind::holy})
        for (const MapObject* const object : near(
                 state, kind, [&](const MapObject& each) { return each.alliance == state.alliance; }, 1)) {
            const bool is_fort = kind == ObjectKind::afort;
            if (object->donors.contains(state.uid) && luck.chance(0.5))
                return phone.ask(is_fort ? request::fort_back : request::gate_back, object->id).ok;
            return phone.ask(is_fort ? request::fort_reinforce : request::gate_reinforce, object->id, army)
                .ok;
        }
    const auto flags = near(
        state, ObjectKind::flag, [&](const MapObject& flag) { return flag.alliance == state.alliance; }, 5);
    const double angle = luck.real() * math::TAU, distance = luck.real(4, 14);
    const Vec2 place =
        (flags.empty() ? state.home_pos() : flags.front()->at()) + Vec2::at_angle(angle) * distance;
    if (!flags.empty() && luck.chance(0.5)) return phone.ask(request::place_fort, place.x, place.y).ok;
    return phone.ask(request::place_flag, place.x, place.y).ok;
}

/// Beats the undead that have risen around his city.
bool hunt_undead(Phone& phone, Random& luck) {
    const auto camps = near(
        phone.state, ObjectKind::camp, [](const MapObject& camp) { return camp.event && camp.alive; }, 4);
    const auto* const camp = any_of(camps, luck);
    return camp && send(phone, (*camp)->id, MarchKind::attack, 0.8);
}

/// Moves his city to the war, and home again when he has had enough.
bool go_to_war(Phone& phone, Random& luck) {
    if (phone.state.map_id == MapName::home) return phone.ask(request::war_move).ok;
    return luck.chance(0.1) && phone.ask(request::war_home).ok;
}

/// Storms the holy place that is nearest to his camp, as all others do.
bool storm(Phone& phone, Random&) {
    const GameState& state = phone.state;
    if (state.map_id != MapName::war) return false;
    const auto foreign = near(
        state, ObjectKind::shrine, [&](const MapObject& shrine) { return shrine.owner != state.war_camp; },
        1);
    return !foreign.empty() && send(phone, foreign[0]->id, MarchKind::attack, 0.8);
}

bool hold_shrine(Phone& phone, Random& luck) {
    std::vector<Id> own;
    for (const WarView::Shrine& shrine : phone.ask(request::war).shrines)
        if (shrine.owner == phone.state.war_camp) own.push_back(shrine.id);
    const Id* const shrine = any_of(own, luck);
    return shrine && phone.ask(request::war_reinforce, *shrine, army_for(phone.state, {}, 0.1)).ok;
}

/// Takes what he has reached in the season's pass.
bool claim_pass(Phone& phone, Random&) {
    const PassView pass = *phone.ask(request::live).view.season;
    for (const PassView::Level& level : pass.levels)
        if (pass.points >= level.need && std::ranges::count(pass.claimed, level.level) == 0)
            return static_cast<bool>(action::season_claim(phone.state, level.level));
    return false;
}

/// Opens chests, spends what he has earned, and studies for his alliance.
bool serve(Phone& phone, Random& luck) {
    const AllianceSocialView alliance = phone.ask(request::alliance_life);
    for (const AllianceSocialView::Gift& gift : alliance.gifts)
        if (!gift.opened) return phone.ask(request::open_gift, gift.id).ok;
    const auto* const item = any_of(alliance.shop, luck);
    if (item && alliance.pts >= item->price) return phone.ask(request::alliance_buy, item->id).ok;
    const auto* const technology = any_of(alliance.technologies, luck);
    return technology && phone.ask(request::donate, technology->id).ok;
}

bool duel(Phone& phone, Random& luck) {
    const ArenaView arena = phone.ask(request::arena);
    const auto* const opponent = any_of(arena.opponents, luck);
    return opponent && phone.ask(request::arena_fight, opponent->uid, arena.defence).ok;
}

/// Goes over to others, whatever he has promised.
bool change_sides(Phone& phone, Random& luck) {
    constexpr std::array SIDES{"", "al0", "al1", "al2", "al3", "al4"};
    return phone.ask(request::set_alliance, SIDES.at(luck.bits() % SIDES.size())).ok;
}

/// Sends what others have sent, which makes little sense in his own city.
bool talk_nonsense(Phone& phone, Random& luck) {
    const auto* const heard = any_of(phone.office.orders(), luck);
    if (!heard) return false;
    const Office::Order order = *heard;
    if (order.is_request)
        phone.office.request(phone.player, order.method, order.arguments);
    else
        phone.office.call(phone.player, order.method, order.arguments);
    return true;
}

constexpr std::array FEUDS{
    Feud{"raids", raid},
    Feud{"spies", spy},
    Feud{"helps friends", reinforce},
    Feud{"hunts", hunt},
    Feud{"joins battles", join_battle},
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
    Feud{"changes sides", change_sides},
    Feud{"talks nonsense", talk_nonsense},
};

}  // namespace

std::span<const Feud> feuds() { return FEUDS; }
