/*
 * Fills a kingdom of size 600, saves it, loads it again at size 1200 and checks that everybody and
 * everything found a proper place. settle() makes the crowded old kingdom, and a Keeper takes it
 * through a MemoryStore, which is all that the two kingdoms share. The checks then go through
 * cities, flags and forts: their ground, their zones, their number, and what is paid back for a
 * flag that was lost.
 */
#include <gtest/gtest.h>

#include "content/game.h"
#include "server/growth/growth.h"
#include "server/keeper.h"
#include "server/memory_store.h"
#include "server/services/meetings.h"
#include "tests/kingdom/tables.h"

namespace {

constexpr std::int64_t START = 1'800'000'000;
constexpr std::size_t ALLIANCES = 15, FLAGS = 19;

// Players go round the alliances: u0, u15 and u30 all belong to al0.
Id alliance_of(std::size_t place) { return Id("al" + std::to_string(place % ALLIANCES)); }

/// A full kingdom whose alliances hold land.
void settle(Realm& realm) {
    realm.found();
    realm.begin();
    const auto join = [&realm](std::size_t i) {
        return realm.join(Id("u" + std::to_string(i)), RACE_KEYS.at(i % RACE_KEYS.size()), "Правитель");
    };
    // Joins players until the kingdom takes no more, which join() shows by giving null.
    for (std::size_t i = 0; GameState* const player = join(i); ++i) {
        player->alliance = alliance_of(i);
        // Emptied, so that whatever a player owns after the growth was given to him by it.
        player->resources = {};
        player->touch();
    }
    const auto build = [&](ObjectKind kind, std::size_t place, Id alliance) {
        const bool is_fort = kind == ObjectKind::afort;
        MapObject object{.id = realm.new_id(is_fort ? "af" : "f"),
                         .kind = kind,
                         .alliance = alliance,
                         .land_radius = is_fort ? 8.0 : 5.0,
                         .built_by = Id("u" + std::to_string(place))};
        // A fort and all the flags of its alliance share one point, and the next alliance is only
        // 1 further on. So the old places cannot simply be kept.
        object.put_at({10.0 + static_cast<double>(place), 10});
        realm.home.kingdom.objects.put(std::move(object));
    };
    for (std::size_t i = 0; i < ALLIANCES; ++i) {
        build(ObjectKind::afort, i, alliance_of(i));
        for (std::size_t n = 0; n < FLAGS; ++n) build(ObjectKind::flag, i, alliance_of(i));
    }
    // No player belongs to this alliance, so no city can show where its flag should go. Its
    // builder is u0.
    build(ObjectKind::flag, 0, "without_cities");
}

}  // namespace

TEST(Growth, gives_a_full_kingdom_open_ground) {
    MemoryStore store;
    {
        Realm realm({.seed = 4217, .map_v = 2, .size = 600, .created = START},
                    [](std::size_t size) { return std::string(size, 's'); });
        let_players_meet(realm);
        settle(realm);
        Keeper keeper(store, {});
        ASSERT_TRUE(keeper.save(realm, true).take());
    }
    Keeper keeper(store, {.resize_to = 1200});
    // Loaded ten minutes after the founding, and the shields below are counted from this moment:
    // at least eight hours more.
    auto loading = keeper.load(START + 600, let_players_meet);
    const std::unique_ptr<Realm> realm = loading.take();
    const Kingdom& land = realm->home.kingdom;
    ASSERT_EQ(land.size(), 1200);
    ASSERT_GT(realm->players().size(), 400U);
    ASSERT_EQ(land.objects.of(ObjectKind::player).size(), realm->players().size());

    const FieldMask& forest = *land.forest();
    for (const ObjectKind kind : {ObjectKind::player, ObjectKind::flag, ObjectKind::afort})
        for (const MapObject* const object : land.objects.of(kind)) {
            EXPECT_TRUE(forest.is_field(object->at()) && forest.in_reach(object->at())) << object->id.text();
            EXPECT_GE(land.terrain().water().river_dist(object->at()), 2) << object->id.text();
        }
    for (const GameState* const player : realm->players()) {
        // The city on the map and the home the player remembers are stored apart and must have
        // moved together.
        EXPECT_EQ(realm->city(player->uid)->at(), player->home_pos());
        EXPECT_EQ(land.terrain().zones.zone_of(player->home_pos()), RING_I);
        EXPECT_EQ(land.terrain().zones.sector_of(player->home_pos()), player->race);
        EXPECT_GE(player->shield_until, START + 600 + 8 * 3600);
        EXPECT_EQ(player->reports.front().title, "Королевство стало больше");
    }
    // Each fort needs a flag of its own alliance whose land reaches it.
    for (const MapObject* const fort : land.objects.of(ObjectKind::afort))
        EXPECT_TRUE(std::ranges::any_of(land.objects.of(ObjectKind::flag),
                                        [fort](const MapObject* flag) {
                                            return flag->alliance == fort->alliance &&
                                                   flag->at().distance(fort->at()) <= flag->land_radius;
                                        }))
            << fort->id.text() << " stands on no land of its own";
    // 15 * 19 = 285 flags, so the one without cities is gone, and nothing else.
    EXPECT_EQ(land.objects.of(ObjectKind::flag).size(), ALLIANCES * FLAGS);
    EXPECT_EQ(land.objects.of(ObjectKind::afort).size(), ALLIANCES);
    // He had nothing before, so this is the price of exactly one flag, paid back to its builder.
    EXPECT_EQ(realm->player("u0")->resources, data().game.kingdom.flag_cost) << "one found no place";
}
