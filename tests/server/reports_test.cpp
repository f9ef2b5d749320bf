/*
 * Checks when and how the gate tells a player about battle reports, and how many of them are kept.
 * A real client listens while reports are put straight into the player's state, so what it hears
 * depends only on the gate.
 */
#include "game/march/reports.h"

#include <gtest/gtest.h>

#include "game/march/battle_report.h"
#include "tests/kingdom/tables.h"
#include "tests/server/phone.h"

namespace {

/// Kinds of the messages about reports that have come since the last time.
std::vector<std::string> told(Phone& phone) {
    // The pong serves as an end mark: whatever the gate had sent before it has been read by then,
    // so an empty result means silence and needs no timeout.
    std::vector<std::string> kinds;
    phone.kingdom.gate.tell();
    phone.send(PingMessage{1});
    phone.next<PongMessage>([&](const std::string& kind, const std::string&) {
        if (kind.starts_with("report")) kinds.push_back(kind);
    });
    return kinds;
}

}  // namespace

TEST(Reports, reach_the_player_when_he_may_know_them) {
    OpenKingdom kingdom;
    Phone phone(kingdom, "anna");
    GameState& anna = *kingdom.realm.player("anna");
    const auto add = [&](int count, std::int64_t hold_until = 0) {
        for (int i = 0; i < count; ++i)
            rules::add_report(anna, {.title = "Бой", .time = anna.now(), .hold_until = hold_until});
    };
    add(5);
    EXPECT_EQ(told(phone), std::vector<std::string>(5, "report"));
    // Five new reports came one by one; six at once are replaced by a single message.
    add(6);
    EXPECT_EQ(told(phone), std::vector<std::string>{"reports_head"});

    add(1, anna.now() + 30);
    EXPECT_TRUE(told(phone).empty());
    const Id held = anna.reports.front().id;
    add(1);
    EXPECT_EQ(told(phone).size(), 1u);
    // Held for 30 seconds: silent after 29, told at the 30th.
    kingdom.play(29);
    EXPECT_TRUE(told(phone).empty());
    kingdom.play(1);
    const auto report = phone.next<ReportMessage>();
    EXPECT_EQ(report.head.id, held);
    EXPECT_EQ(report.version, anna.reports_v);

    add(1, anna.now() + 10);
    const Id forgotten = anna.reports.front().id;
    // Forty newer reports push out the held one, so nothing is told when its 10 seconds are over.
    add(40);
    told(phone);
    kingdom.play(20);
    EXPECT_TRUE(told(phone).empty());
    EXPECT_EQ(phone.ask(request::report, forgotten).text, "Отчёт уже удалён");
    EXPECT_EQ(phone.ask(request::report, anna.reports.front().id).report.value().title, "Бой");
}

TEST(Reports, of_what_others_do_all_day_leave_room_for_the_rest) {
    OpenKingdom kingdom;
    GameState& anna = kingdom.join("anna");
    const auto add = [&](ReportSide side, int count) {
        for (int i = 0; i < count; ++i) rules::add_report(anna, {.side = side, .time = anna.now()});
        // Returns how many of that side are left, not how many were added.
        return std::ranges::count(anna.reports, side, &Report::side);
    };
    EXPECT_EQ(add(ReportSide::attack, 100), 40);
    EXPECT_EQ(add(ReportSide::scouted, 100), 10);
    EXPECT_EQ(add(ReportSide::market, 100), 10);
    EXPECT_EQ(anna.reports.size(), 40u);
    EXPECT_EQ(add(ReportSide::attack, 100), 40) << "her own deeds are told as ever";
}
