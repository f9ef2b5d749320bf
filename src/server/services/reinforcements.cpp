#include "server/services/reinforcements.h"

#include "base/format.h"
#include "content/heroes.h"
#include "game/city/troops.h"
#include "game/defence/assault.h"
#include "game/march/marches.h"
#include "server/answers.h"

namespace {

bool stands_in(const March& march, Id city) {
    return march.kind == MarchKind::reinforce && march.phase == MarchPhase::garrison &&
           march.target.object == city;
}

bool heads_for(const March& march, Id city) {
    return march.kind == MarchKind::reinforce && march.target.object == city &&
           (march.phase == MarchPhase::out || march.phase == MarchPhase::srv);
}

bool are_allies(const GameState& one, const GameState& other) {
    return !one.alliance.empty() && one.alliance == other.alliance;
}

Reinforcement seen_by_host(const GameState& owner, const March& march) {
    const Hero* const hero = data().hero(march.hero);
    return {.uid = owner.uid,
            .name = owner.pname,
            .mid = march.id,
            .hero = march.hero,
            .hero_name = hero ? hero->name : "",
            .race = owner.race,
            .troops = march.troops};
}

}  // namespace

int Reinforcements::room(Id host) const {
    const GameState* const player = realm_.player(host);
    const MapObject* const city = realm_.city(host);
    if (!player || !city) return 0;
    std::int64_t taken = 0;
    for (const GameState* const ally : realm_.those_aiming_at(city->id))
        for (const March& march : ally->marches)
            if (stands_in(march, city->id) || heads_for(march, city->id))
                taken += rules::troops_total(march.troops);
    return static_cast<int>(std::max<std::int64_t>(0, rules::embassy_cap(*player) - taken));
}

std::vector<World::Reinforcer> Reinforcements::those_in(Id host) {
    const MapObject* const object = realm_.city(host);
    if (!object) return {};
    const Id city = object->id;
    std::vector<World::Reinforcer> found;
    const auto holds = [city](const March& march) { return stands_in(march, city); };
    for (GameState* const ally : realm_.those_aiming_at(city)) {
        // Whoever else arrives in this second has his own turn, also to attack.
        if (std::ranges::none_of(ally->marches, holds)) continue;
        realm_.catch_up(*ally);
        for (const March& march : ally->marches)
            if (stands_in(march, city)) found.push_back({ally, ally->uid, march.id});
    }
    return found;
}

void Reinforcements::arrive(GameState& player, Id id, GameState& host, std::int64_t t) {
    March& march = *rules::march_by_id(player, id);
    std::int64_t inside = 0;
    for (const GameState* const ally : realm_.those_aiming_at(march.target.object))
        for (const March& each : ally->marches)
            if (stands_in(each, march.target.object)) inside += rules::troops_total(each.troops);
    const std::int64_t soldiers = rules::troops_total(march.troops);
    if (!are_allies(player, host) || inside + soldiers > rules::embassy_cap(host)) {
        rules::start_return(player, march, t);
        player.touch();
        return realm_.alert(player.uid,
                            text::filled("Посольство %s заполнено — отряд возвращается", host.pname));
    }
    march.phase = MarchPhase::garrison;
    march.garrison_at = t;
    player.touch();
    count(host, t);
    realm_.alert({host.uid,
                  text::filled("%s прислал подкрепление: %s бойцов", player.pname,
                               text::fmt(static_cast<double>(soldiers))),
                  t + DAY_S});
}

Reply Reinforcements::send_home(GameState& host, Id uid, Id id) {
    GameState* const ally = realm_.player(uid);
    const MapObject* const city = realm_.city(host.uid);
    if (!ally || !city) return Reply::refused("Нет такого союзника");
    March* const march = rules::march_by_id(*ally, id);
    if (!march || !stands_in(*march, city->id)) return Reply::refused("Этого подкрепления уже нет в городе");
    rules::start_return(*ally, *march, realm_.now());
    ally->touch();
    realm_.alert(
        {ally->uid, text::filled("%s отправил ваше подкрепление домой", host.pname), realm_.now() + DAY_S});
    count(host, realm_.now());
    return Reply::done(text::filled("Подкрепление %s идёт домой", ally->pname));
}

void Reinforcements::count(GameState& host, std::int64_t t) {
    const MapObject* const object = realm_.city(host.uid);
    if (!object) return;
    const Id city = object->id;
    std::vector<Reinforcement> now;
    for (GameState* const ally : realm_.those_aiming_at(city)) {
        bool has_left = false;
        for (March& march : ally->marches) {
            if (!stands_in(march, city)) continue;
            if (are_allies(*ally, host)) {
                now.push_back(seen_by_host(*ally, march));
            } else {
                rules::start_return(*ally, march, t);
                has_left = true;
            }
        }
        if (has_left) ally->touch();
    }
    if (object->reinforcements != static_cast<int>(now.size()))
        realm_.land_of(host).kingdom.objects.change(
            city, [&](MapObject& changed) { changed.reinforcements = static_cast<int>(now.size()); });
    if (host.reinf_in == now) return;
    host.reinf_in = std::move(now);
    host.touch();
}

void Reinforcements::changed(GameState& player, std::int64_t t) {
    std::vector<Id> now;
    for (const March& march : player.marches) {
        if (march.kind != MarchKind::reinforce || march.phase != MarchPhase::garrison) continue;
        const MapObject* const city = realm_.object(march.target.object);
        if (city && std::ranges::count(now, city->uid) == 0) now.push_back(city->uid);
    }
    std::vector<Id> touched{player.uid};  // he may have other allies now
    touched.insert(touched.end(), now.begin(), now.end());
    if (const auto known = hosts_.find(player.uid); known != hosts_.end()) {
        touched.insert(touched.end(), known->second.begin(), known->second.end());
        if (now.empty()) hosts_.erase(known);
    }
    if (!now.empty()) hosts_[player.uid] = std::move(now);
    for (const Id uid : touched)
        if (GameState* const host = realm_.player(uid)) count(*host, t);
}

void Reinforcements::offer(Answers& answers) {
    answers.offer(request::reinf_home,
                  [this](GameState& host, Id ally, Id march) { return send_home(host, ally, march); });
}
