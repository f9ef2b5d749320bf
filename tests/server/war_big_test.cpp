#include <gtest/gtest.h>

#include "kingdom/city_zone.h"
#include "kingdom/province.h"
#include "kingdom/repair.h"
#include "server/services/meetings.h"
#include "server/war/camps.h"
#include "server/war/war_map.h"
#include "tests/server/stand.h"

TEST(WarMap, has_room_for_hundreds_of_cities) {
    Stand land;
    let_players_meet(land.realm);
    land.realm.begin();
    land.wait(1);
    Kingdom& map = land.realm.war->kingdom;
    std::vector<Vec2> cities;
    while (cities.size() < 350) {
        const auto place = war_map::city_place(land.realm, war::camps().at(cities.size() % 3).id);
        ASSERT_TRUE(place);
        MapObject city{.id = Id("p_" + std::to_string(cities.size())), .kind = ObjectKind::player};
        city.put_at(*place);
        war_map::make_room(map, *place);
        if (cities.size() % 10 == 0)
            spawn::add_province(map, land.realm.spawn, province(map, *place), {}, land.realm.now());
        map.objects.put(std::move(city));
        cities.push_back(*place);
    }
    for (const Vec2 city : cities) {
        EXPECT_GE(map.terrain().water().river_dist(city), 3.5);
        for (const ObjectKind kind : {ObjectKind::shrine, ObjectKind::fort})
            for (const MapObject* const site : map.objects.of(kind))
                EXPECT_TRUE(city_zone::zone_ok(kind, site->at(), std::array{city}));
    }
    // The next start finds everything in order.
    const repair::ZoneFix fix = repair::fix_city_zone(map.objects, map.terrain(), cities);
    EXPECT_TRUE(fix.moved.empty());
    EXPECT_TRUE(fix.stuck.empty());
}
