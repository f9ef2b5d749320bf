/*
 * Checks when gates open, whom they let through and what the player is told. The plain tests feed
 * fixed times into the weekly window of the throne and the formatting of waits. The HeldGates
 * tests put the gates into a small kingdom, hand some to an alliance with hold, move the member
 * now to the moment they need, and ask which way is barred. A throne gate needs both the right
 * holder and the right hour, so these tests often change both.
 */
#include "kingdom/gates.h"

#include <gtest/gtest.h>

#include "base/clock.h"
#include "tests/kingdom/tables.h"

namespace {

constexpr std::int64_t MONDAY = 4 * 86400, HOUR_S = 3600, DAY = 86400;  // 5 January 1970

// Day 0 is Monday and day 6 Sunday; the hours are UTC.
constexpr std::int64_t time(int day, int hour, int minute = 0) {
    return MONDAY + day * DAY + hour * HOUR_S + minute * 60;
}

// Both texts must be valid week times, as the parsed results are dereferenced unchecked.
WeekWindow window(std::string_view from, std::string_view to, TimeZone tz = TimeZone::UTC) {
    return {tz, *WeekTime::parse(from), *WeekTime::parse(to)};
}

TEST(Gates, the_throne_opens_once_a_week) {
    // The window runs past the end of the week, so its start is later in the week than its end.
    // The start belongs to it and the end does not: at 22:00 the wait is 0, at 02:00 the throne is
    // shut.
    const WeekWindow over_sunday = window("sun 22:00", "mon 02:00");
    EXPECT_FALSE(gates::throne_open(time(6, 21, 59), over_sunday));
    EXPECT_TRUE(gates::throne_open(time(6, 23), over_sunday));
    EXPECT_TRUE(gates::throne_open(time(0, 1, 59), over_sunday));
    EXPECT_FALSE(gates::throne_open(time(0, 2), over_sunday));
    // Moscow is three hours ahead, so 21:30 on Sunday in UTC is already 00:30 on Monday there.
    EXPECT_TRUE(gates::throne_open(time(6, 21, 30), window("mon 00:30", "mon 00:31", TimeZone::MSK)));
    // A window with equal ends is empty, not a whole week.
    EXPECT_FALSE(gates::throne_open(time(0, 0), window("mon 00:00", "mon 00:00")));

    EXPECT_EQ(gates::throne_wait(time(6, 22) - 70, over_sunday), 70);
    // From Monday 02:00 to Sunday 22:00 there are 6 days and 20 hours.
    EXPECT_EQ(gates::throne_wait(time(0, 2), over_sunday), 6 * DAY + 20 * HOUR_S);
    EXPECT_EQ(gates::throne_wait(time(6, 22), over_sunday), 0);
    // Without a window there is no wait to tell, which is different from a wait of 0.
    EXPECT_EQ(gates::throne_wait(time(6, 22), std::nullopt), std::nullopt);
    EXPECT_FALSE(gates::throne_open(time(6, 22), std::nullopt));
}

TEST(Gates, say_how_long_to_wait) {
    // Minutes are rounded up and never fall below one, so 70 seconds give 2. At most two units are
    // shown: a day, an hour and a minute lose the minute.
    const std::pair<std::int64_t, const char*> cases[] = {{-5, "1 мин"},
                                                          {0, "1 мин"},
                                                          {70, "2 мин"},
                                                          {HOUR_S, "1 ч"},
                                                          {3660, "1 ч 1 мин"},
                                                          {DAY, "1 д"},
                                                          {DAY + HOUR_S + 60, "1 д 1 ч"}};
    for (const auto& [seconds, text] : cases) EXPECT_EQ(gates::fmt_wait(seconds), text);
}

class HeldGates : public testing::Test {
  protected:
    // A new kingdom has no gate objects, and without them ring_block finds no barrier at all.
    HeldGates() {
        for (const MapObject& gate : gates::make(kingdom.terrain())) kingdom.objects.put(gate);
    }
    void hold(const char* gate, const char* alliance) {
        // The expectation catches a misspelt gate id, which would otherwise leave the gate unheld
        // without a word.
        EXPECT_TRUE(kingdom.objects.change(gate, [=](MapObject& object) {
            object.alliance = alliance;
            object.tag = std::string("T") + alliance;
        }));
    }
    /// The barrier that stops "a", with its text.
    std::string block(Zone from, Zone to) const {
        const auto barrier = gates::ring_block(kingdom, "a", now, from, to);
        // The number is the zone behind the barrier, 0 being the throne; an empty text means the
        // way is free.
        return barrier ? std::to_string(barrier->beyond) + " " + barrier->text : "";
    }
    bool is_open(const char* gate, const char* alliance) const {
        return gates::open_for(kingdom, *kingdom.objects.find(gate), alliance, now);
    }

    Kingdom kingdom{5, 240, 2};
    std::int64_t now = time(2, 12);
};

TEST_F(HeldGates, let_their_holders_through) {
    EXPECT_FALSE(is_open("pass1_0", ""));
    hold("pass1_0", "a");
    hold("throne_1", "a");
    EXPECT_TRUE(is_open("pass1_0", "a"));
    EXPECT_FALSE(is_open("pass1_0", "b"));
    EXPECT_FALSE(is_open("throne_1", "a")) << "no battle today";
    // Saturday 17:00 UTC is 20:00 in Moscow, inside the battle from 19:00 to 21:00.
    now = time(5, 17);
    EXPECT_TRUE(is_open("throne_1", "a"));
    EXPECT_FALSE(is_open("throne_2", "a"));
    // This switch overrides both the holder and the hour, even for somebody without an alliance.
    kingdom.test_open = true;
    EXPECT_TRUE(is_open("throne_2", ""));
}

TEST_F(HeldGates, bar_the_way_in_words) {
    EXPECT_EQ(block(RING_I, RING_I), "");
    EXPECT_EQ(
        block(RING_I, THRONE),
        "2 Кольцо II закрыто: Врата Предела держит стража — пройти может только альянс, который их возьмёт");
    // One gate of a ring is enough to get through it, so the barrier moves on to the next ring.
    hold("pass1_0", "a");
    EXPECT_EQ(block(RING_I, RING_II), "");
    hold("bridge2_0", "b");
    hold("bridge2_1", "b");
    // Two bridges belong to "b" but its tag is named once, and the guards are listed for those
    // still unheld.
    EXPECT_EQ(block(RING_I, THRONE),
              "3 Кольцо III закрыто: Цепь мостов держит [Tb] и стража — пройти может только их альянс");
    hold("bridge2_2", "a");
    hold("throne_0", "a");
    // 15:00 UTC is 18:00 in Moscow, one hour before the battle. Ring III is open by now, so the
    // throne is what bars the way.
    now = time(5, 15);
    EXPECT_EQ(block(RING_I, THRONE),
              "0 Трон закрыт: Врата Трона открываются только в Битву за Трон (сб 19:00 — сб 21:00 MSK), до "
              "неё 1 ч");
    EXPECT_TRUE(block(THRONE, RING_I).starts_with("3 Кольцо III закрыто: Врата Трона"))
        << "the wall comes first";
    EXPECT_FALSE(gates::ring_block(Kingdom(5, 240, 2), "a", now, RING_I, THRONE)) << "no gates, no barrier";
}

TEST_F(HeldGates, fence_in_nobody_who_stands_there) {
    const Vec2 pass = kingdom.objects.find("pass1_3")->at();
    const std::size_t all = kingdom.terrain().gates.size();
    hold("pass1_0", "a");
    EXPECT_EQ(gates::shut_ids(kingdom, "a", now).size(), all - 1);
    // A gate within about 2.5 cells of a given point is left out of the shut ones: 2.4 counts as
    // standing there, 2.6 does not. The next case uses the distance that fails and names a throne
    // gate by id instead, which again leaves out one more.
    EXPECT_EQ(gates::shut_ids(kingdom, "a", now, std::array{pass + Vec2{2.4, 0}}).size(), all - 2);
    EXPECT_EQ(gates::shut_ids(kingdom, "a", now, std::array{pass + Vec2{2.6, 0}}, std::array{Id("throne_0")})
                  .size(),
              all - 2);
    EXPECT_EQ(gates::nearest_shut(kingdom, "a", now, pass)->id, "pass1_3"_id);
    // The given kind limits the search, so the nearer pass is passed over.
    EXPECT_EQ(gates::nearest_shut(kingdom, "a", now, pass, GateKind::throne)->sub, "throne"_id);
}

TEST_F(HeldGates, show_themselves_to_a_player) {
    hold("bridge2_0", "a");
    kingdom.objects.change("bridge2_0", [](MapObject& gate) {
        gate.donors["me"] = {{{TroopType::mage, 1}, 300.5}};
        gate.donors["you"] = {{{TroopType::mage, 1}, 10}};
    });
    const MapObject& gate = *kingdom.objects.find("bridge2_0");
    const GateStatus mine = gates::view(kingdom, gate, "a", "me", now);
    EXPECT_TRUE(mine.own && mine.pass);
    // Half a soldier is not shown: 300.5 counts as 300.
    EXPECT_EQ(mine.mine, 300);
    EXPECT_EQ(mine.donors_n, 2);
    EXPECT_EQ(mine.garrison_n, 18000);
    const GateStatus foreign = gates::view(kingdom, gate, "", "him", now);
    EXPECT_FALSE(foreign.own || foreign.pass || foreign.mine);
    const GateStatus throne = gates::view(kingdom, *kingdom.objects.find("throne_0"), "a", "me", time(5, 15));
    EXPECT_EQ(throne.throne_wait, HOUR_S);
    EXPECT_EQ(army_size(gates::owner_guard(GateKind::bridge2)), 5400);
}

TEST_F(HeldGates, are_reached_from_the_nearer_side) {
    const MapObject& bridge = *kingdom.objects.find("bridge2_0");
    // The bridge joins rings II and III, so whoever comes from outside meets it in II and whoever
    // comes from the throne in III.
    EXPECT_EQ(gates::approach_zone(bridge, RING_I), RING_II);
    EXPECT_EQ(gates::approach_zone(bridge, RING_II), RING_II);
    EXPECT_EQ(gates::approach_zone(bridge, RING_III), RING_III);
    EXPECT_EQ(gates::approach_zone(bridge, THRONE), RING_III);
}

}  // namespace
