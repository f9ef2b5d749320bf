#pragma once

#include "server/realm.h"

/// A kingdom on a small map, founded at a round second, whose secrets are known.
struct Stand {
    static constexpr std::int64_t START = 1'800'000'000;  ///< 2027-01-15, 08:00 UTC

    static std::string secret(std::size_t size) { return std::string(size, 's'); }

    Realm realm;

    explicit Stand(int side = 240, int map_v = 2)
        : realm({.seed = 4217, .map_v = map_v, .size = side, .created = START}, secret) {
        realm.found();
    }

    GameState& join(const char* uid, Race race = Race::humans) {
        GameState* const player = realm.join(uid, race, std::string("Правитель ") + uid);
        if (!player) throw std::runtime_error("no room");
        return *player;
    }
    void wait(std::int64_t seconds) { realm.play(realm.now() + seconds); }
};
