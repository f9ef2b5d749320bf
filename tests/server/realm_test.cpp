/*
 * Checks the realm without any network: that building takes its time, that a stored player goes on
 * just as the living one does, and that a refused newcomer gets in later.
 */
#include <gtest/gtest.h>

#include "game/actions.h"
#include "game/save.h"
#include "tests/kingdom/tables.h"
#include "tests/server/stand.h"

TEST(Realm, lets_players_build_while_time_passes) {
    Stand stand;
    GameState& anna = stand.join("anna");
    const int level = anna.buildings.get("town_hall");
    // Empties the list of unsaved players, so that the next `take` shows only what the upgrade has
    // marked.
    stand.realm.unsaved.take();
    const ActionResult begun = action::start_upgrade(anna, "town_hall");
    ASSERT_TRUE(begun) << begun.text;
    EXPECT_EQ(stand.realm.unsaved.take(), std::vector<Id>{"anna"});
    const std::int64_t end = anna.build_queue.at(0).end;
    stand.realm.play(end - 1);
    EXPECT_EQ(anna.buildings.get("town_hall"), level);
    stand.realm.play(end);
    EXPECT_EQ(anna.buildings.get("town_hall"), level + 1);
}

TEST(Realm, goes_on_alike_from_what_was_stored) {
    Stand one;
    GameState& anna = one.join("anna");
    ASSERT_TRUE(action::start_upgrade(anna, "town_hall"));
    one.wait(30);

    Stand two;
    // Brings both clocks to the same second before the state is handed over.
    two.wait(30);
    const std::string salt = one.realm.salt_of("anna");
    // `add` returns something true when it fails, so a false result means that the player was
    // taken in.
    ASSERT_FALSE(two.realm.add("anna", state_text(anna, Form::store), salt));
    EXPECT_EQ(two.realm.salt_of("anna"), salt);
    for (Stand* const stand : {&one, &two}) stand->wait(3600);
    EXPECT_EQ(state_text(*two.realm.player("anna"), Form::store), state_text(anna, Form::store));

    EXPECT_TRUE(two.realm.add("boris", "{}", ""));
    EXPECT_FALSE(two.realm.player("boris"));
}

TEST(Realm, lets_in_at_a_later_try_whom_it_has_refused) {
    Stand stand;
    int count = 0;
    // `count` grows only after a success, so the later tries repeat the very uid that was refused.
    const auto join = [&] { return stand.realm.join(Id("u" + std::to_string(count)), Race::humans, "Анна"); };
    while (join()) ++count;
    int tries = 1;
    while (!join() && tries < 20) ++tries;
    EXPECT_LT(tries, 20) << "nobody has left, but there still is some room";
}
