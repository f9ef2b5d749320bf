/*
 * Builds the realm that several benchmarks start from: it loads the data, founds the kingdom, lets
 * the players join one by one, makes each ready for war and plays the first five seconds. The
 * caller owns the result, and a kingdom without room for all of them ends in an exception.
 */
#pragma once

#include "base/log.h"
#include "content/data.h"
#include "server/services/meetings.h"
#include "staging/town.h"

/// A large kingdom of players who are ready for war, five seconds after a time.
inline std::unique_ptr<Realm> large_kingdom(int players, std::int64_t start = 1'800'000'000) {
    use_data(Data::load("data"));
    logs::set_level(logs::Level::off);
    auto realm =
        std::make_unique<Realm>(RealmRecord{.seed = 4217, .map_v = 2, .size = 1200, .created = start},
                                [](std::size_t size) { return std::string(size, 's'); });
    let_players_meet(*realm);
    realm->found();
    realm->begin();
    for (int i = 0; i < players; ++i) {
        const auto place = static_cast<std::size_t>(i);
        GameState* const player = realm->join(Id("u" + std::to_string(i)), RACE_KEYS[place % 4], "Правитель");
        if (!player) throw std::runtime_error("the kingdom is full");
        staging::grow(*player);
        staging::set_level(*player, "embassy", 10);
        player->shield_until = 0;
        // Fifty players in a row share an alliance: 0 to 49 are in al0, 50 to 99 in al1.
        player->alliance = Id("al" + std::to_string(i / 50));
        player->touch();
    }
    realm->play(start + 5);
    return realm;
}
