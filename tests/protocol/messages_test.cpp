#include "protocol/messages.h"

#include <gtest/gtest.h>

#include "game/march/fight.h"
#include "protocol/requests.h"

namespace {

TEST(Messages, tell_their_kind) {
    PingMessage ping;
    ping.count = 3;
    const std::string text = message_text(ping);
    EXPECT_EQ(text, R"({"t":"ping","c":3})");
    EXPECT_EQ(message_text(NeedRaceMessage{}), R"({"t":"need_race"})");
    EXPECT_EQ(message_kind(text), "ping");
    EXPECT_EQ(message_kind(R"({"c": {"t": 1}, "t": "ping"})"), "ping");
    for (const char* const nonsense :
         {"", "[]", "{\"t\":\"ping", "{\"t\":5}", "{\"c\":3}", "{\"c\":3,\"t\":\"ping\""})
        EXPECT_EQ(message_kind(nonsense), "") << nonsense;
}

/// The text with another word in place of one that it has.
std::string with(std::string text, std::string_view word, std::string_view newer) {
    const auto at = text.find(word);
    EXPECT_NE(at, text.npos) << word;
    return at == text.npos ? text : text.replace(at, word.size(), newer);
}

TEST(Messages, of_a_newer_kingdom_lose_no_more_than_what_is_new) {
    constexpr json::Rules TOLD{.form = Form::wire};
    LiveView live;
    live.event.emplace().kind = EventKind::undead;
    live.season.emplace().number = 4;
    ASSERT_FALSE(json::parse(with(json::text(live, Form::wire), "\"undead\"", "\"demons\""), live, TOLD));
    EXPECT_FALSE(live.event);
    ASSERT_TRUE(live.season);
    EXPECT_EQ(live.season->number, 4);

    SaveState state;
    state.race = Race::elves;
    BattleState battle;
    battle.log = {{.second = 3, .kind = BattleEventKind::art}, {.second = 5, .kind = BattleEventKind::boss}};
    battle.side(SideKey::a).groups = {{.key = Troop{TroopType::mage, 2}},
                                      {.key = Troop{TroopType::siege, 3}}};
    state.marches.push_back({.id = "m1"});
    state.marches[0].fight.emplace().state = battle;
    const std::string text = json::text(state, Form::wire);
    ASSERT_FALSE(json::parse(with(text, "\"art\"", "\"curse\""), state, TOLD));
    ASSERT_TRUE(state.marches.at(0).fight);
    EXPECT_EQ(state.marches[0].fight->state.log, std::vector{battle.log.back()});
    ASSERT_FALSE(json::parse(with(text, "\"mage:2\"", "\"golem:2\""), state, TOLD));
    EXPECT_FALSE(state.marches.at(0).fight) << "others name its groups by their place";
}

TEST(Requests, reach_the_kingdom_as_they_were_asked) {
    const Id known("k77");
    const std::string text =
        request::war_reinforce.arguments_text({known, Army{{{TroopType::cavalry, 2}, 30}}});
    EXPECT_EQ(text, R"(["reinforce","k77",{"cavalry:2":30}])");
    EXPECT_EQ(request::war_move.arguments_text({}), R"(["move"])");
    EXPECT_EQ(request::help_all.arguments_text({}), "[]");

    std::tuple<Id, Army> arguments;
    ASSERT_FALSE(request::war_reinforce.read(text, arguments));
    EXPECT_EQ(std::get<Id>(arguments), known);
    EXPECT_EQ(json::text(std::get<Army>(arguments), Form::wire), R"({"cavalry:2":30})");
}

TEST(Requests, take_what_is_missing_as_nothing_and_refuse_what_makes_no_sense) {
    std::tuple<Id, Army> arguments;
    EXPECT_FALSE(request::fort_reinforce.read("[]", arguments));
    EXPECT_TRUE(std::get<Id>(arguments).empty());
    EXPECT_FALSE(request::fort_reinforce.read(R"(["nobody has ever heard of this"])", arguments));
    EXPECT_EQ(std::get<Id>(arguments), "?"_id) << "the empty one can mean the player himself";
    EXPECT_TRUE(request::fort_reinforce.read(R"(["k1",{"cavalry:2":-30}])", arguments));
    EXPECT_TRUE(request::fort_reinforce.read(R"(["k1",[[[[[[[[[1]]]]]]]]]])", arguments));
}

TEST(Requests, answer_with_a_gate_a_site_or_a_refusal) {
    SiteAnswer answer;
    answer.holy.emplace().name = "Алтарь";
    SiteAnswer read;
    ASSERT_FALSE(json::parse(json::text(answer, Form::wire), read));
    ASSERT_TRUE(read.holy);
    EXPECT_EQ(read.holy->name, "Алтарь");

    ASSERT_FALSE(json::parse(R"({"ok":false,"text":"Прохода нет"})", read));
    EXPECT_FALSE(read.ok || read.gate || read.holy);
    EXPECT_EQ(read.text, "Прохода нет");
}

}  // namespace
