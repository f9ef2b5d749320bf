#include "witness/shared_kingdom.h"

#include <fmt/format.h>

#include "base/digest.h"
#include "base/log.h"
#include "base/simulation.h"
#include "content/heroes.h"
#include "content/skills.h"
#include "game/city/buildings.h"
#include "game/heroes/heroes.h"
#include "game/save.h"
#include "server/services/meetings.h"
#include "server/services/sites.h"
#include "staging/land.h"
#include "staging/time.h"
#include "staging/town.h"

namespace {

constexpr double FRAME = 0.1;

std::string known_secret(std::size_t size) { return std::string(size, 's'); }

}  // namespace

SharedKingdom::SharedKingdom(SharedRules rules) : rules_(std::move(rules)), luck_(rules_.seed) {
    simulation::time = GAMES_BEGIN;
    logs::set_level(logs::Level::error);
    {
        const simulation::Turn kingdom(simulation::Side::kingdom);
        realm_ = std::make_unique<Realm>(
            RealmRecord{.seed = rules_.seed, .map_v = 2, .size = rules_.side, .created = GAMES_BEGIN},
            known_secret);
        add_services(*realm_);
        realm_->found();
        realm_->begin();
        open();
    }
    const simulation::Turn clients(simulation::Side::clients);
    for (int i = 0; i < rules_.players; ++i)
        residents_.push_back(
            std::make_unique<Resident>(i, RACE_KEYS.at(static_cast<std::size_t>(i) % RACE_KEYS.size()),
                                       rules_.folder, findings, [this](WebSocket socket) {
                                           if (gate_) gate_->welcome(std::move(socket));
                                       }));
}

SharedKingdom::~SharedKingdom() {
    residents_.clear();
    gate_.reset();
    realm_.reset();
    simulation::time.reset();
}

void SharedKingdom::add_services(Realm& realm) {
    let_players_meet(realm);
    realm.ask_alliance = [](Id, std::string alliance) -> Task<std::optional<Realm::AllianceName>> {
        if (alliance.empty()) co_return std::nullopt;
        co_return Realm::AllianceName{"Союз " + alliance, alliance};
    };
}

void SharedKingdom::open() {
    gate_ = std::make_unique<Gate>(wire_, GateRules{.port = 0,
                                                    .status_port = 0,
                                                    .pace = 0,
                                                    .entrance = {.session_key = "a key", .is_stand = true},
                                                    .paint = {}});
    gate_->open(*realm_);
    reported_ = realm_->reported.connect([this](const GameState& player, const Report& report) {
        for (const auto& resident : residents_)
            if (resident->game.uid == player.uid) resident->witness.hear_report(report);
    });
    moved_ = realm_->moved.connect([this](Id uid, bool on_the_same_map) {
        if (!on_the_same_map) find_shrine(*realm_->player(uid));
    });
}

/// Whoever goes to war finds his camp in possession of a shrine: few ever storm one in so short a time.
void SharedKingdom::find_shrine(const GameState& city) const {
    if (city.map_id != MapName::war) return;
    MapObjects& land = city.kingdom->objects;
    const auto shrines = land.of(ObjectKind::shrine);
    if (std::ranges::any_of(shrines, [&](const MapObject* each) { return each->owner == city.war_camp; }))
        return;
    const MapObject* const shrine = staging::nearest(city, ObjectKind::shrine);
    land.change(shrine->id, [&city](MapObject& object) { object.owner = city.war_camp; });
}

void SharedKingdom::play() {
    const double end = GAMES_BEGIN + rules_.hours * 3600;
    std::vector<double> restarts;
    for (int i = 0; i < rules_.restarts; ++i) restarts.push_back(luck_.real(GAMES_BEGIN + 1800, end));
    std::ranges::sort(restarts, std::greater());
    while (*simulation::time < end) {
        if (!restarts.empty() && *simulation::time >= restarts.back()) {
            restarts.pop_back();
            restart();
        }
        // While nobody looks, the kingdom alone goes on.
        constexpr double LONGEST = 5;
        double step = LONGEST;
        for (const auto& resident : residents_)
            step = std::min(step, resident->is_here() ? 0 : resident->comes_at() - *simulation::time);
        pass(std::max(FRAME, step));
    }
}

void SharedKingdom::pass(double seconds) {
    *simulation::time += seconds;
    {
        const simulation::Turn kingdom(simulation::Side::kingdom);
        wire_.poll();
        if (realm_) {
            realm_->play(static_cast<std::int64_t>(*simulation::time));
            gate_->tell();
        }
    }
    for (const auto& resident : residents_) {
        const simulation::Turn clients(simulation::Side::clients);
        const bool had_entered = resident->witness.has_entered();
        resident->pass(seconds);
        if (realm_ && !had_entered && resident->witness.has_entered()) welcome(*resident);
    }
}

void SharedKingdom::welcome(Resident& resident) {
    const simulation::Turn kingdom(simulation::Side::kingdom);
    resident.witness.watch(realm_.get());
    if (settled_.insert(resident.game.uid).second)
        settle(*realm_->player(resident.game.uid), resident.number);
}

/// Most players are days old, and have something of everything.
void SharedKingdom::settle(GameState& city, int number) const {
    constexpr int NEWCOMERS = 3;  ///< one of so many
    if (number % NEWCOMERS == 0) return;
    staging::grow(city);
    for (const char* const building : {"embassy", "market", "hospital", "watchtower", "summon", "tavern"})
        if (data().building(building)) staging::set_level(city, building, 3);
    staging::set_level(city, "wall", 2);
    if (number % NEWCOMERS == 2) {  // the oldest lead one army more
        staging::set_level(city, rules::TOWN_HALL, 8);
        rules::unlock_hero(city, data().race_heroes(city.race).back()->id);
    }
    city.shield_until = 0;
    city.created_at = city.now() - 4 * DAY_S;
    city.gems += 3000;
    city.medals += 500;
    for (const Speedup size : {Speedup::min_5, Speedup::min_15, Speedup::min_60}) city.speedups[size] += 15;
    for (const Chest chest : {Chest::silver, Chest::gold}) city.daily.summon.keys(chest) += 20;
    for (const Rarity rarity : {Rarity::epic, Rarity::legendary}) city.hero_tokens[rarity] += 15;
    for (auto& [id, hero] : city.heroes) hero.shards += 40;
    for (std::size_t i = 0; i < data().cards.size(); i += 3) city.skills[data().cards[i].id] = {1, 30};
    city.daily.summon.scrolls += 15;
    city.daily.summon.books += 40;
    if (number % 4 != 1) {
        city.alliance = Id(fmt::format("al{}", number % 2));
        city.alliance_tag = city.alliance.text();
    }
    // The first ones of an alliance find it in possession of something.
    const ObjectKind kind = number < 4 ? ObjectKind::gate : ObjectKind::holy;
    const MapObject* const site =
        staging::nearest(city, kind, [](const MapObject& object) { return object.alliance.empty(); });
    if (site && number < 8 && !city.alliance.empty())
        city.kingdom->objects.change(site->id, [&city](MapObject& object) {
            object.alliance = city.alliance;
            object.tag = city.alliance_tag;
        });
    realm_->service<Sites>()->begin();  // it shares out what they are good for
    staging::damage_wall(city, number % 2 == 0 ? 1200 : 0);
    for (auto& [id, raiders] : city.ai) raiders.next_raid = city.now() + 300 + 200 * number;
    city.touch();
}

/// What has happened since the last save is lost.
void SharedKingdom::restart() {
    constexpr int UNSAVED = 30, AWAY = 60;
    auto saving = keeper_->save(*realm_, true);
    for (double left = luck_.whole(0, UNSAVED); left > 0; left -= FRAME) pass(FRAME);
    reported_.disconnect();
    moved_.disconnect();
    for (const auto& resident : residents_) resident->lose_line();
    gate_.reset();
    realm_.reset();
    for (double left = luck_.whole(1, AWAY); left > 0; left -= FRAME) pass(FRAME);

    const simulation::Turn kingdom(simulation::Side::kingdom);
    keeper_ = new_keeper();
    auto loading = keeper_->load(static_cast<std::int64_t>(*simulation::time),
                                 [this](Realm& realm) { add_services(realm); });
    realm_ = loading.take();
    open();
}

std::unique_ptr<Keeper> SharedKingdom::new_keeper() {
    return std::make_unique<Keeper>(store_, KeeperRules{.is_stand = true});
}

std::map<std::string, Witness::Count> SharedKingdom::orders() const {
    std::map<std::string, Witness::Count> all;
    for (const auto& resident : residents_)
        for (const auto& [order, count] : resident->witness.orders) {
            all[order].accepted += count.accepted;
            all[order].taken_back += count.taken_back;
            all[order].refused += count.refused;
            for (const auto& [why, times] : count.reasons) all[order].reasons[why] += times;
        }
    return all;
}

std::string SharedKingdom::digest() const {
    std::string all;
    for (const GameState* const player : realm_->players())
        all += digest::sha256(state_text(*player, Form::store));
    return digest::hex(digest::sha256(all)).substr(0, 16);
}
