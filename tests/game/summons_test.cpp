/*
 * Checks the drawing of heroes, shards, medals and skill cards from chests and scrolls. Player is
 * a city that is its own World: rules::summon asks it for the salt, and open() parses the rows out
 * of the answer. Each result follows from the salt, the uid and the player's own counters, so
 * fixed salts give fixed rows that the tests can name or compare between two players. Other tests
 * use a plain City and move its clock to look at free chests, refusals and stored records.
 */
#include "game/heroes/summons.h"

#include <gtest/gtest.h>

#include "city.h"
#include "game/heroes/draws.h"
#include "game/heroes/heroes.h"
#include "game/heroes/skill_hall.h"

namespace {

/// A kingdom's player whose salt is known: "s".
struct Player : City, World {
    std::string salt = "s";

    // Keys and scrolls are plentiful, and both free chests are used up: none is left in the silver
    // stock, and gold_day says today's gold one is gone. Each chest a test opens is therefore paid
    // for with a key, unless the test sets silver_free itself.
    Player() {
        state.mode = GameState::Mode::deciding;
        state.world = this;
        state.uid = "u";
        state.daily.summon.silver_keys = state.daily.summon.gold_keys = state.daily.summon.scrolls = 1000;
        state.daily.summon.silver_free = 0;
        state.daily.summon.gold_day = state.today();
    }
    std::string summon_salt(GameState&) override { return salt; }

    // The rows come from the JSON text in the answer, the same way a receiver of it would read
    // them. A refused summon leaves no rows to read, and a caller's at(0) then throws instead of
    // passing quietly.
    std::vector<SummonRow> open(Chest chest, int count) {
        std::vector<SummonRow> rows;
        EXPECT_EQ(json::parse(rules::summon(state, chest, count).got.text, rows), std::nullopt);
        return rows;
    }
};

/// "tilda", "rowena × 4", {"food":2500}.
std::string short_text(const SummonRow& row) {
    if (row.type == SummonType::hero) return std::string(row.id.text());
    if (row.type == SummonType::item) return json::text(row.give);
    return std::string(row.id.text()) + " × " + std::to_string(row.count);
}

/// The player as he is once a stored state with this record of his summons has been read.
SummonState loaded(City& city, std::string_view record) {
    std::string text = state_text(city.state, Form::store);
    const std::size_t at = text.find(R"("summon":{)");
    EXPECT_NE(at, text.npos);
    text.replace(at, text.find('}', at) + 1 - at, record);
    EXPECT_EQ(apply_state(city.state, text, Form::store), std::nullopt);
    return city.state.daily.summon;
}

}  // namespace

TEST(Summons, start_with_the_game) {
    City city;
    const SummonState& fresh = city.state.daily.summon;
    EXPECT_EQ(fresh.silver_free, 1);
    EXPECT_EQ(fresh.silver_at, city.state.now() + 4 * 3600);
    city.wait(100);
    // The record is replaced by a key that means nothing here. The four hours then count from the
    // moment of loading, 100 seconds later than for the fresh city.
    EXPECT_EQ(loaded(city, R"("x":0)").silver_at, city.state.now() + 4 * 3600)
        << "a player from before there were any begins now";
    const SummonState before = city.state.daily.summon;
    city.wait(100);
    // A record that is present is kept as it was: another 100 seconds have passed, yet silver_at
    // must not start anew.
    EXPECT_EQ(loaded(city, R"("summon":)" + json::text(before)), before);
}

// The old record has one count for both chests and one for gold alone: 40 in all less 13 gold
// leaves 27 silver. since_epic isn't in the record at all, so reading has to derive it. The
// missing silver_free becomes 0, not the 1 a new player gets.
TEST(Summons, older_counts_are_understood) {
    City city;
    const SummonState old =
        loaded(city, R"("summon":{"silver_at":1800000500,"n":40,"gold_n":13,"keys_g":2})");
    EXPECT_EQ(old.gold_opened, 13);
    EXPECT_EQ(old.silver_opened, 27);
    EXPECT_EQ(old.since_epic, 3);
    EXPECT_EQ(old.silver_free, 0);
    EXPECT_EQ(old.silver_at, 1'800'000'500);
    EXPECT_EQ(old.gold_keys, 2);
}

// The expected rows are pinned to salt "s" and uid "u". A change in how rolls are made or mapped
// to prizes breaks them, and would also change what players draw next.
TEST(Summons, can_be_checked_by_who_knows_the_salt) {
    Player player;
    const char* const silver[] = {R"({"food":2500})", "rowena × 4", "rowena × 4",
                                  "tilda × 4",        "tilda",      "rowena"};
    for (const char* const expected : silver)
        EXPECT_EQ(short_text(player.open(Chest::silver, 1).at(0)), expected);
    // Six chests have been opened above and three more go by here, so the next is the tenth, which
    // the silver guarantee decides.
    for (int i = 7; i < 10; ++i) player.open(Chest::silver, 1);
    const SummonRow tenth = player.open(Chest::silver, 1).at(0);
    EXPECT_EQ(short_text(tenth), "edgar × 3");
    EXPECT_EQ(tenth.pity, Pity::silver);

    // The roll can be worked out from the salt, the uid, the chest's name and a number alone,
    // which is what lets somebody who knows the salt check a draw.
    EXPECT_NEAR(rules::roll("s", "u", "gold", 1), 0.969700946, 1e-9);
    EXPECT_EQ(short_text(player.open(Chest::gold, 1).at(0)), R"({"medal":3})");
    std::vector<std::string> cards;
    for (int i = 0; i < 10; ++i) cards.push_back(rules::skill_summon(player.state, 1, false).text);
    EXPECT_EQ(cards.front(), "Призыв: Быстрый шаг");
    EXPECT_EQ(cards.back(), "Призыв: Несломленный дух (+10 осколков)");
}

// One player draws in tens, the other one by one, with the same salt and uid. Rounds alternate
// between silver and gold, so a counter that advanced once per call instead of once per chest
// would soon make the rows differ.
TEST(Summons, ten_at_once_bring_what_ten_single_ones_would) {
    Player all, single;
    for (int i = 0; i < 20; ++i) {
        const Chest chest = i % 2 ? Chest::gold : Chest::silver;
        const auto rows = all.open(chest, 10);
        std::vector<SummonRow> others;
        for (int k = 0; k < 10; ++k) others.push_back(single.open(chest, 1).at(0));
        ASSERT_EQ(rows, others) << i;
        rules::skill_summon(all.state, 10, false);
        for (int k = 0; k < 10; ++k) rules::skill_summon(single.state, 1, false);
    }
    // The records of the last draw may differ between one draw of ten and ten of one, so they are
    // made equal before the rest of the state is compared. EXPECT_TRUE keeps a failure from
    // printing both stored states.
    all.state.daily.summon.last = single.state.daily.summon.last;
    all.state.daily.summon.last_cards = single.state.daily.summon.last_cards;
    EXPECT_TRUE(state_text(all.state, Form::store) == state_text(single.state, Form::store));
}

// The state saved between two draws is loaded again, and the second draw must repeat itself.
// Nobody can get better rows by going back to an older save.
TEST(Summons, repeat_after_a_crash) {
    Player player;
    player.open(Chest::gold, 10);
    const std::string saved = state_text(player.state, Form::store);
    const auto rows = player.open(Chest::gold, 10);
    ASSERT_EQ(apply_state(player.state, saved, Form::store), std::nullopt);
    EXPECT_EQ(player.open(Chest::gold, 10), rows);
}

TEST(Summons, guarantee_what_they_promise) {
    Player player;
    const GoldChest& table = data().game.summon.gold;
    int since_epic = 0, since_legendary = 0, guaranteed = 0;
    // 900 chests stay within the 1000 gold keys. The test keeps its own counts of misses and holds
    // them against the rules after each chest.
    for (int i = 0; i < 900; ++i) {
        const int epic_left = rules::summon_epic_left(player.state);
        const int legendary_left = rules::summon_leg_left(player.state);
        const SummonRow row = player.open(Chest::gold, 1).at(0);
        const bool legendary = row.type == SummonType::hero && row.rarity == Rarity::legendary;
        // A legendary hero counts as epic too and so starts both counts again. Shards don't count,
        // whatever their rarity.
        const bool epic = legendary || (row.type == SummonType::hero && row.rarity == Rarity::epic);
        // The numbers left are read before the chest is opened: 1 means that this very chest has
        // to keep the promise, and only with 2 or more may it miss.
        ASSERT_TRUE(epic || epic_left > 1);
        ASSERT_TRUE(legendary || legendary_left > 1);
        since_epic = epic ? 0 : since_epic + 1;
        since_legendary = legendary ? 0 : since_legendary + 1;
        ASSERT_EQ(rules::summon_epic_left(player.state), table.pity_epic - since_epic);
        ASSERT_EQ(rules::summon_leg_left(player.state), table.pity_legendary - since_legendary);
        guaranteed += row.pity != Pity::none;
    }
    // Without a single guaranteed row, luck alone would have satisfied the checks above.
    EXPECT_GT(guaranteed, 0);
}

// A predicting state takes the price and counts the chests but shows no prize: 1 silver and 10
// gold make opened 11, while the heroes stay as they were. The silver chest is the free one, so no
// silver key is missing.
TEST(Summons, nobody_knows_a_draw_early) {
    Player player;
    player.state.mode = GameState::Mode::predicting;
    player.state.daily.summon.silver_free = 1;
    SummonState expected = player.state.daily.summon;
    const auto heroes = player.state.heroes;
    EXPECT_TRUE(rules::summon(player.state, Chest::silver, 1));
    EXPECT_TRUE(rules::summon(player.state, Chest::gold, 10));
    EXPECT_TRUE(rules::skill_summon(player.state, 10, false));
    expected.silver_free = 0;
    expected.gold_keys -= 10;
    expected.opened = 11;
    expected.scrolls -= 10;
    EXPECT_EQ(player.state.daily.summon, expected);
    EXPECT_EQ(player.state.heroes, heroes);

    player.state.mode = GameState::Mode::deciding;
    player.salt = "";
    EXPECT_FALSE(rules::summon(player.state, Chest::gold, 1)) << "a player without a secret has to wait";
    EXPECT_FALSE(rules::skill_summon(player.state, 1, true));
    // The refused draws have taken nothing, not even the free skill summon.
    EXPECT_EQ(player.state.daily.summon, expected);
    player.salt = "a secret";
    player.open(Chest::gold, 10);
    // The salt must never get into the stored text: whoever read it there could work out the
    // coming draws.
    EXPECT_EQ(state_text(player.state, Form::store).find(player.salt), std::string::npos);
}

TEST(Summons, free_chests_pile_up_unseen) {
    City city;
    GameState& state = city.state;
    const auto waits = [&](Chest chest) { return rules::summon_why(state, chest, 1); };
    EXPECT_TRUE(rules::summon_free(state, Chest::silver));
    const SummonState before = state.daily.summon;
    // Twelve hours would bring three more chests to the one at hand, but the stock ends at two. A
    // free_at of 0 stands for a full stock.
    city.wait(3 * 4 * 3600 + 5);
    EXPECT_EQ(rules::summon_free_at(state, Chest::silver), 0) << "two are there, no more will come";
    EXPECT_EQ(state.daily.summon, before) << "who looks changes nothing";
    EXPECT_TRUE(rules::summon(state, Chest::silver, 1));
    EXPECT_EQ(rules::summon_free_at(state, Chest::silver), state.now() + 4 * 3600)
        << "the wait begins when the stock is no longer full";
    city.wait(1);
    EXPECT_TRUE(rules::summon(state, Chest::silver, 1));
    // One second of the four hours has passed. The 14399 seconds left are rounded up to whole
    // minutes, so it still says 4 h 0 min.
    EXPECT_EQ(waits(Chest::silver), "Ключей нет — бесплатный сундук откроется через 4 ч 0 мин");
    // With the second before, 14370 of 14400 seconds are gone. The last 30 show as one minute,
    // never as zero.
    city.wait(4 * 3600 - 31);
    EXPECT_EQ(waits(Chest::silver), "Ключей нет — бесплатный сундук откроется через 1 мин");
    city.wait(30);
    EXPECT_EQ(waits(Chest::silver), "");

    EXPECT_TRUE(rules::summon(state, Chest::gold, 1));
    // Only the first word is compared, since the rest depends on the time of day: six Cyrillic
    // letters are 12 bytes in UTF-8.
    EXPECT_EQ(waits(Chest::gold).substr(0, 12), std::string("Ключей").substr(0, 12));
    city.wait(day_left(state.sys_time()));
    EXPECT_EQ(waits(Chest::gold), "");
}

TEST(Summons, refuse_with_a_reason) {
    City city;
    GameState& state = city.state;
    state.daily.summon.gold_keys = 9;
    EXPECT_EQ(rules::summon(state, Chest::gold, 10).text, "Нужно 10 ключей, есть 9");
    EXPECT_EQ(rules::summon(state, Chest::gold, 2).text, "Такого сундука нет");
    EXPECT_EQ(rules::skill_summon(state, 1, false).text, "Нет свитков");
    state.daily.summon.scrolls = 9;
    EXPECT_EQ(rules::skill_summon(state, 10, false).text, "Свитков 9 из 10");
    // A free summon for ten is refused while the day's free one is still there, so this has to
    // come before the line that uses it.
    EXPECT_EQ(rules::skill_summon(state, 10, true).text, "Бесплатный призыв — один");
    EXPECT_TRUE(rules::skill_summon(state, 1, true));
    EXPECT_EQ(rules::skill_summon(state, 1, true).text, "Бесплатный уже был сегодня");
    // The free summon took no scroll, and the refusals took neither scrolls nor keys.
    EXPECT_EQ(state.daily.summon.scrolls, 9);
    EXPECT_EQ(state.daily.summon.gold_keys, 9);
}

// A hero drawn again is worth 10 shards: tilda's second card and her 4 shards make 14. What a full
// hero would get turns into medals: 10 for edgar's card, 3 for his shards and the 5 drawn make 18.
// new_hero is the first new one, tilda and not konrad, and a single row with pity is enough for
// guaranteed.
TEST(Summons, add_up) {
    const SummonSummary sum = rules::summon_summary(
        {{.type = SummonType::hero, .id = "tilda", .is_new = true},
         {.type = SummonType::hero, .id = "konrad", .is_new = true, .pity = Pity::legendary},
         {.type = SummonType::hero, .id = "tilda"},
         {.type = SummonType::shard, .id = "tilda", .count = 4},
         {.type = SummonType::hero, .id = "edgar", .was_full = true},
         {.type = SummonType::shard, .id = "edgar", .count = 3, .was_full = true},
         {.type = SummonType::medal, .count = 5},
         {.type = SummonType::item, .give = {{RewardKind::food, 100}, {RewardKind::speedup_5, 2}}},
         {.type = SummonType::item, .give = {{RewardKind::food, 50}}}});
    EXPECT_EQ(sum.new_hero, HeroId("tilda"));
    EXPECT_EQ(sum.shards, (OrderedMap<HeroId, int>{{"tilda", 14}}));
    EXPECT_EQ(sum.medals, 18);
    EXPECT_EQ(sum.items, (Reward{{RewardKind::food, 150}, {RewardKind::speedup_5, 2}}));
    EXPECT_TRUE(sum.guaranteed);
}
