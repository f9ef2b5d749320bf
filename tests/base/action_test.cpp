#include "base/action.h"

#include <gtest/gtest.h>

namespace {

struct Player : CallLink {
    bool online = false, connected = true;
    double food = 100;
    std::string sent;

    CallLink* link() { return online ? this : nullptr; }
    bool send_call(std::string_view method, std::string arguments) override {
        if (connected) sent += std::string(method) + arguments;
        return connected;
    }
    void on_ack(Answer accepted, std::string) override { waiting.push_back(std::move(accepted)); }
    std::vector<Answer> waiting;
};

bool eat(Player& player, int meals, double size) {
    if (player.food < meals * size) return false;
    player.food -= meals * size;
    return true;
}

ActionResult feast(Player& player, const std::string& guest) {
    if (!eat(player, 10, 5)) return ActionResult::refused("Еды не хватит");
    return {true, guest, {}};
}

std::string feast_why(Player& player, const std::string&) { return player.food < 50 ? "Еды не хватит" : ""; }

constexpr Action EAT{"eat", &eat, nullptr, std::tuple{1.5}};
constexpr Action FEAST{"feast", &feast, &feast_why};

std::string dispatched(Player& player, std::string_view name, std::string_view arguments) {
    const auto* action = find_action<Player>(actions_of<Player, EAT, FEAST>, name);
    if (!action) return "unknown";
    ActionResult result;
    if (const auto fault = action->run(player, arguments, result)) return fault->text();
    return result.ok ? "ok" + result.text : "no" + result.text;
}

}  // namespace

TEST(Action, travels_once_and_is_predicted) {
    Player player;
    player.online = true;
    EXPECT_TRUE(EAT(player, 2));
    EXPECT_EQ(player.sent, "eat[2,1.5]");
    EXPECT_EQ(player.food, 97);
    EXPECT_TRUE(FEAST(player, "Ёж"));
    EXPECT_EQ(FEAST(player, "Уж").text, "Еды не хватит");
    EXPECT_EQ(player.sent, "eat[2,1.5]feast[\"Ёж\"]") << "the inner meal and the refused feast stay at home";
    player.connected = false;
    EXPECT_FALSE(EAT(player, 1));
    EXPECT_EQ(player.food, 47) << "what cannot be sent is not predicted either";
}

TEST(Action, what_follows_waits_for_the_kingdom) {
    Player player;
    std::string followed;
    const auto note = [&](const ActionResult& result) { followed += result.text + '!'; };
    FEAST(player, "Ёж").after_ok(note);
    EXPECT_EQ(followed, "Ёж!") << "the rules decide here";
    FEAST(player, "Уж").after_ok(note);
    player.online = true;
    player.food = 100;
    FEAST(player, "Лис").after_ok(note);
    EXPECT_EQ(followed, "Ёж!Уж!");
    player.waiting.at(0)({true, "Да", {}});
    EXPECT_EQ(followed, "Ёж!Уж!Да!");
    player.food = 0;
    FEAST(player, "Лис").after_ok(note);
    EXPECT_EQ(player.waiting.size(), 1u) << "nothing follows what was refused";
}

TEST(Action, strangers_are_read_by_the_rules_own_types) {
    Player player;
    EXPECT_EQ(dispatched(player, "eat", "[2]"), "ok");
    EXPECT_EQ(player.food, 97);
    EXPECT_EQ(dispatched(player, "eat", "[1000]"), "no");
    EXPECT_EQ(dispatched(player, "feast", "[\"Уж\"]"), "okУж");
    for (const char* arguments :
         {"[]", "[1,2,3]", "[\"2\"]", "[1.5]", "[1e300]", "[null]", "{}", "2", "[2", "[[2]]"})
        EXPECT_NE(dispatched(player, "eat", arguments).substr(0, 2), "ok") << arguments;
    EXPECT_EQ(dispatched(player, "drink", "[]"), "unknown");
    EXPECT_EQ(player.food, 47);
}
