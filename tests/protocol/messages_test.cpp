#include "protocol/messages.h"

#include <gtest/gtest.h>

#include "protocol/requests.h"

namespace {

TEST(Messages, TellTheirKind) {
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

TEST(Requests, ReachTheKingdomAsTheyWereAsked) {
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

TEST(Requests, TakeWhatIsMissingAsNothingAndRefuseWhatMakesNoSense) {
    std::tuple<Id, Army> arguments;
    EXPECT_FALSE(request::fort_reinforce.read("[]", arguments));
    EXPECT_TRUE(std::get<Id>(arguments).empty());
    EXPECT_FALSE(request::fort_reinforce.read(R"(["nobody has ever heard of this"])", arguments));
    EXPECT_TRUE(std::get<Id>(arguments).empty());
    EXPECT_TRUE(request::fort_reinforce.read(R"(["k1",{"cavalry:2":-30}])", arguments));
    EXPECT_TRUE(request::fort_reinforce.read(R"(["k1",[[[[[[[[[1]]]]]]]]]])", arguments));
}

TEST(Requests, AnswerWithAGateASiteOrARefusal) {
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
