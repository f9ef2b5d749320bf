#include "kingdom/settled_kingdom.h"

#include <algorithm>
#include <numeric>
#include <stdexcept>

#include "base/clock.h"
#include "content/world.h"
#include "kingdom/founding.h"
#include "kingdom/homes.h"
#include "kingdom/new_object.h"

SettledKingdom::SettledKingdom(std::int64_t seed, int side, int map_v) : kingdom(seed, side, map_v) {
    found_kingdom(kingdom, record, now);
    restart();
}

void SettledKingdom::restart() {
    const std::string objects = json::text(kingdom.objects), queues = json::text(record);
    const bool is_read = !json::parse(objects, kingdom.objects) && !json::parse(queues, record);
    if (!is_read) throw std::logic_error("a kingdom does not read what it has written");
    reaper_.emplace(kingdom, record);
    filler_.emplace(kingdom, record);
}

int SettledKingdom::settle(int count, std::array<int, 4> weights) {
    int settled = 0;
    for (int i = 0; i < count; ++i) {
        int ticket = random_.whole(1, std::accumulate(weights.begin(), weights.end(), 0));
        std::size_t race = 0;
        while ((ticket -= weights[race]) > 0) ++race;
        auto home =
            find_home(kingdom, {.seed = kingdom.seed(), .n_players = asked_++, .race = RACE_KEYS[race]});
        if (!home) continue;
        MapObject city = new_object::city(Id("u" + std::to_string(++players_)), RACE_KEYS[race]);
        city.put_at(home->cell);
        spawn::add_province(kingdom, record, std::move(home->province), city.uid, now);
        kingdom.objects.put(std::move(city));
        ++settled;
    }
    return settled;
}

void SettledKingdom::live(std::int64_t seconds) {
    constexpr double A_DAY = 50;
    const auto cities = static_cast<double>(kingdom.objects.of(ObjectKind::player).size());
    for (std::int64_t i = 0; i < seconds; ++i) {
        for (appetite_ += cities * A_DAY / DAY; appetite_ >= 1; --appetite_) empty_something();
        ++now;
        tick();
        if (i == 0) slowest = 0;  // after a start all is looked at once
    }
}

void SettledKingdom::tick() {
    const double start = clocks::steady();
    reaper_->reap(now);
    failed_ += spawn::fill_home(kingdom, record, now).fail;
    if (spawn::on(kingdom.terrain()) && now >= next_pass_) {
        last_pass = filler_->fill(now);
        waiting = std::exchange(failed_, 0);
        next_pass_ = now + math::to_int<std::int64_t>(data().world.rings.spawn.pass_s);
    }
    slowest = std::max(slowest, (clocks::steady() - start) * 1000);
}

/// Somebody beats a camp, or takes all that a source near his city holds.
void SettledKingdom::empty_something() {
    const auto& cities = kingdom.objects.of(ObjectKind::player);
    const Vec2 home = cities[random_.bits() % cities.size()]->at();
    std::vector<const MapObject*> targets = kingdom.objects.near(home, 14);
    std::erase_if(targets, [](const MapObject* object) {
        return !spawn::is_live(object->kind) || object->is_waiting();
    });
    if (targets.empty()) return;
    kingdom.objects.change(targets[random_.bits() % targets.size()]->id, [this](MapObject& object) {
        constexpr std::int64_t HOUR = 3600;
        if (object.left) {
            object.left = 0;
            object.respawn_at = now + 3 * HOUR;
            return;
        }
        const Camp* const camp = data().camp(object.sub);
        object.alive = false;
        object.respawn_at = now + (camp ? camp->respawn_min * 60 : 4 * HOUR);
    });
}
