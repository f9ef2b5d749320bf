/*
 * Runs the spawning rules on a small settled map, with the time handed in by each test. The reaper
 * takes out what is beaten, used up or too old, and the shared record keeps what is due to come
 * back; the area filler and spawn::fill_home then put new objects into the same kingdom. Reaping
 * therefore comes before filling. The first fixture deals with the open land, the second adds one
 * player's city and the objects that belong to it.
 */
#include "kingdom/spawn.h"

#include "kingdom/city_zone.h"
#include "kingdom/homes.h"
#include "kingdom/obstacles.h"
#include "tests/kingdom/small_world.h"

namespace {

constexpr std::int64_t MINUTE = 60, HOUR = 3600;

class LivingLand : public SmallWorld {
  protected:
    // Finds the first object of a kind with the given home; without one, an object that belongs to
    // no city. One must exist, as the result of the search is dereferenced unchecked. The
    // reference points at the kingdom's own object, so copy it if it is needed after reaping.
    const MapObject& any(ObjectKind kind, Id home = {}) const {
        const auto& all = kingdom.objects.of(kind);
        return **std::find_if(all.begin(), all.end(),
                              [home](const MapObject* object) { return object->home == home; });
    }
    // The object stays in the kingdom, dead, until the reaper takes it out. A respawn_at of 0 lies
    // in the past, so there is nothing left to wait for.
    void beat(Id id, std::int64_t respawn_at) {
        kingdom.objects.change(
            id, [=](MapObject& object) { object.alive = false, object.respawn_at = respawn_at; });
    }
    // Half a unit is left, which the reaper takes as used up.
    void drain(Id id) {
        kingdom.objects.change(id, [](MapObject& object) { object.left = 0.5; });
    }
    // Rally objects are left out. Beaten ones still count until they are reaped.
    int count(std::string_view area, ObjectKind kind) const {
        int found = 0;
        for (const MapObject* object : kingdom.objects.of(kind))
            found += object->area.text() == area && !object->rally;
        return found;
    }

    // Must stay first: members are built in the order in which they are declared, and all those
    // below are made from it.
    SettledKingdom life{1, SIDE, 2};
    Kingdom& kingdom = life.kingdom;
    SpawnRecord& record = life.record;
    std::int64_t now = life.now;
    Reaper reaper{kingdom, record};
    AreaFiller filler{kingdom, record};
};

TEST_F(LivingLand, begins_full_and_is_filled_up_slowly) {
    // SmallWorld gives the first three zones 30, 10 and 3 camps, a third of the number before,
    // rounded down.
    EXPECT_EQ(count("1:elves", ObjectKind::camp), 30);
    EXPECT_EQ(count("3:q2", ObjectKind::camp), 3);
    for (const MapObject* camp : kingdom.objects.of(ObjectKind::camp)) {
        EXPECT_LE(camp->level, 3) << "the world is young";
        const auto life_s = camp->expire_at - now;
        EXPECT_TRUE(life_s >= 90 * MINUTE && life_s <= 6 * HOUR) << life_s;
    }
    std::vector<Id> camps;
    // The ids are gathered first, so that the list is not walked while its objects are being
    // changed.
    for (const MapObject* camp : kingdom.objects.of(ObjectKind::camp))
        if (camp->area == "1:elves") camps.push_back(camp->id);
    for (const Id camp : camps) beat(camp, 0);
    EXPECT_GE(reaper.reap(now).size(), 30u);
    EXPECT_EQ(count("1:elves", ObjectKind::camp), 0);
    filler.fill(now + 1);
    // One fill returns 3 of the 30 missing camps and the next one 3 more, so a cleared area does
    // not recover at once.
    EXPECT_EQ(count("1:elves", ObjectKind::camp), 3);
    filler.fill(now + 2);
    EXPECT_EQ(count("1:elves", ObjectKind::camp), 6);
}

TEST_F(LivingLand, lets_stronger_camps_come_with_the_years) {
    // Fills a new kingdom as if the world were the given number of days old, by moving the
    // creation time back in a copy of the record. The seed stays the same, so only the age differs
    // between calls.
    const auto strongest = [&](std::int64_t day) {
        SpawnRecord later = record;
        later.created = now - day * 86400;
        Kingdom fresh(2, SIDE, 2);
        AreaFiller(fresh, later).fill(now, true);
        int level = 0;
        for (const MapObject* camp : fresh.objects.of(ObjectKind::camp)) level = std::max(level, camp->level);
        return level;
    };
    EXPECT_EQ(strongest(2), 3);
    EXPECT_EQ(strongest(3), 4);
    EXPECT_EQ(strongest(14), 6);
}

TEST_F(LivingLand, brings_things_back_elsewhere) {
    const MapObject camp = any(ObjectKind::camp), node = any(ObjectKind::node);
    beat(camp.id, now + HOUR);
    drain(node.id);
    const auto removed = reaper.reap(now);
    EXPECT_EQ(removed.size(), 2u);
    EXPECT_TRUE(reaper.reap(now + 1).empty());
    ASSERT_EQ(record.spawn_q.size(), 2u);
    // The camp keeps the time it was given when beaten; the node gets one between 30 and 60
    // minutes after reaping.
    for (const SpawnDue& entry : record.spawn_q)
        if (entry.k == SpawnKey::camp)
            EXPECT_EQ(entry.due, now + HOUR);
        else
            EXPECT_TRUE(entry.due >= now + 30 * MINUTE && entry.due <= now + HOUR);

    // After ten minutes neither entry is due: the node needs at least 30 and the camp 60.
    EXPECT_TRUE(filler.fill(now + 10 * MINUTE).added.empty()) << "what will come back counts";
    const auto added = filler.fill(now + HOUR).added;
    ASSERT_EQ(added.size(), 2u);
    EXPECT_TRUE(record.spawn_q.empty());
    EXPECT_EQ(record.spawn_trail.size(), 2u);
    for (const Id id : added) {
        const MapObject& object = *kingdom.objects.find(id);
        // One camp and one node were removed, so the kind is enough to tell which old object the
        // new one stands for.
        const MapObject& old = object.kind == ObjectKind::camp ? camp : node;
        EXPECT_EQ(object.area, old.area);
        EXPECT_GE(object.at().distance(old.at()), 6);
    }
}

TEST_F(LivingLand, waits_for_marches) {
    const Id beaten = any(ObjectKind::camp).id;
    std::vector<Id> targets{beaten};
    // Looks at targets by reference, so the test can send marches out or call them home without
    // building the facts anew.
    const PlayerFacts players{
        .aim_at = [&](Id id) { return std::count(targets.begin(), targets.end(), id) > 0; }};
    beat(beaten, now + HOUR);
    EXPECT_TRUE(reaper.reap(now, players).empty());
    EXPECT_TRUE(reaper.reap(now + 1, players).empty());
    targets.clear();
    EXPECT_EQ(reaper.reap(now + 2, players), std::vector{beaten});

    // The first test bounds a camp's life at six hours, so after seven all of them have run out,
    // and only the one aimed at may stay.
    const std::int64_t old = now + 7 * HOUR;
    const MapObject& aged = any(ObjectKind::camp);
    targets = {aged.id};
    EXPECT_GT(reaper.reap(old, players).size(), 50u) << "camps go after six hours";
    EXPECT_TRUE(kingdom.objects.find(targets[0]));
}

// Settles one player and calls province whatever has that city's uid as its home.
class Provinces : public LivingLand {
  protected:
    std::vector<const MapObject*> province() const {
        std::vector<const MapObject*> found;
        for (const MapObject& object : kingdom.objects)
            if (object.home == uid) found.push_back(&object);
        return found;
    }
    // Moves the fixture's clock on by six hours in 360 steps of a minute, reaping before filling
    // in each. A second call goes on from where the first one stopped.
    void finish(const PlayerFacts& players = {}) {
        for (const std::int64_t end = now + 6 * HOUR; now < end; now += MINUTE)
            reaper.reap(now, players), spawn::fill_home(kingdom, record, now, players);
    }

    // These initialisers depend on their order: the player must be settled before the city is
    // looked up, and the uid must be known before the province is counted. The uid is a copy, so
    // it still names the home when the city is off the map.
    const int settled = life.settle(1);
    const MapObject& city = *kingdom.objects.of(ObjectKind::player).front();
    const Id uid = city.uid;
    const std::size_t full = province().size();
};

TEST_F(Provinces, comes_back_around_its_city) {
    EXPECT_GE(full, 13u);
    // What has something left is drained, the rest is beaten, so the whole province goes in a
    // single reaping.
    for (const MapObject* object : province())
        object->left ? drain(object->id) : beat(object->id, now + HOUR);
    EXPECT_EQ(reaper.reap(now).size(), full);
    EXPECT_TRUE(province().empty());
    finish();
    EXPECT_EQ(province().size(), full);
    for (const MapObject* object : province()) {
        EXPECT_TRUE(city_zone::zone_ok(object->kind, object->at(), std::array{city.at()}));
        EXPECT_LE(object->at().distance(city.at()), 12);
    }
}

TEST_F(Provinces, follows_its_city) {
    const Vec2 old = city.at();
    const auto home = find_home(kingdom, {.seed = 77, .n_players = 3, .race = city.race, .moving = city.id});
    // More than 30 cells apart, the circles of 12 around the old and the new place cannot meet, so
    // nothing left behind could pass the last check.
    ASSERT_TRUE(home && home->cell.distance(old) > 30);
    reaper.reap(now);
    kingdom.objects.change(city.id, [&](MapObject& object) { object.put_at(home->cell); });
    finish();
    EXPECT_EQ(province().size(), full);
    for (const MapObject* object : province()) EXPECT_LE(object->at().distance(home->cell), 12);
}

TEST_F(Provinces, waits_for_a_player_at_war_and_goes_with_one_who_leaves) {
    bool is_at_war = true;
    const PlayerFacts players{.are_away = [&](Id) { return is_at_war; }};
    // A copy, because the city is taken off the map and later put back just as it was.
    const MapObject left = city;
    const Id beaten = any(ObjectKind::camp, uid).id;
    beat(beaten, 0);
    kingdom.objects.remove(left.id);
    finish(players);
    // While the player is away at war the rest of the province stays, but the beaten camp does not
    // return; its entry waits in home_q.
    EXPECT_EQ(province().size(), full - 1);
    EXPECT_EQ(record.home_q.size(), 1u);
    kingdom.objects.put(left);
    finish(players);
    EXPECT_EQ(province().size(), full);

    kingdom.objects.remove(left.id);
    // Away and no longer at war means gone for good: the province and its waiting entries are
    // cleared.
    is_at_war = false;
    finish(players);
    EXPECT_TRUE(province().empty());
    EXPECT_TRUE(record.home_q.empty());
}

TEST_F(Provinces, leaves_forest_that_was_not_there) {
    FieldMaskPack pack = [&] {
        FieldMask forest = *kingdom.forest();
        const auto row = static_cast<std::size_t>(forest.width);
        // Covers 25 rows and 13 columns, from the city's own column to the right. The land to its
        // left keeps room for what has to come back.
        for (int y = -12; y <= 12; ++y)
            for (int x = 0; x <= 12; ++x)
                forest.decor[static_cast<std::size_t>(city.y + y) * row +
                             static_cast<std::size_t>(city.x + x)] = FieldMask::FOREST;
        // Signed after the cells are changed and before packing, so that the signature belongs to
        // the new forest.
        forest.sign();
        return forest.pack();
    }();
    ASSERT_TRUE(kingdom.adopt_forest(pack));
    const auto removed = spawn::forest_out(kingdom, record, now);
    EXPECT_GT(removed.size(), 3u);
    finish();
    for (const MapObject* object : province()) EXPECT_TRUE(kingdom.forest()->is_field(object->at()));
}

}  // namespace
