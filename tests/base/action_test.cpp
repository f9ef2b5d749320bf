/*
 * Checks rule functions wrapped in constexpr Action objects. The Player is both the state they
 * change and a fake connection: offline the rule decides at once, online the call is written into
 * sent and the rule runs ahead as a prediction. What should follow waits under the number of its
 * call until a test plays the server with accept. dispatched takes the receiving way, from a name
 * and a JSON list of arguments to the rule.
 */
#include "base/action.h"

#include <gtest/gtest.h>

#include <map>

namespace {

struct Player : CallLink {
    bool online = false, connected = true;
    double food = 100;
    std::vector<std::string> told;
    SentCall call;

    std::string sent;
    int calls = 0;
    std::map<int, std::vector<Answer>> waiting;
    std::map<int, std::string> fail_texts;

    CallLink* link() { return online ? this : nullptr; }
    // Numbers start at 1, which leaves 0 to say that nothing was sent.
    int send_call(std::string_view method, std::string arguments) override {
        if (!connected) return 0;
        sent += std::string(method) + arguments;
        return ++calls;
    }
    void on_ack(int number, Answer accepted, std::string fail_text) override {
        waiting[number].push_back(std::move(accepted));
        if (!fail_text.empty()) fail_texts[number] = std::move(fail_text);
    }
    void accept(int number, const ActionResult& result) {
        for (const Answer& then : waiting[number]) then(result);
    }
};

bool eat(Player& player, int meals, double size) {
    if (player.food < meals * size) return false;
    player.food -= meals * size;
    return true;
}

ActionResult feast(Player& player, const std::string& guest) {
    if (!eat(player, 10, 5)) return ActionResult::refused("Еды не хватит");
    // This may run long after feast has returned, so guest is copied into it. The player is held
    // by reference and has to outlive the waiting answer.
    player.call.after_ok([&player, guest](const ActionResult&) { player.told.push_back(guest); });
    return {true, guest, {}};
}

// Has to keep the bound of feast, where 10 meals of 5 need 50 food. Otherwise a feast could be
// sent that its own rule refuses.
std::string feast_why(const Player& player, const std::string&) {
    return player.food < 50 ? "Еды не хватит" : "";
}

bool beg(Player& player) {
    player.call.after_ok([](const ActionResult&) {}, "Никто не подал");
    return true;
}

void fast(Player& player) { player.food += 1; }
bool is_full(const Player& player) { return player.food > 50; }

constexpr Action EAT{"eat", &eat, nullptr, std::tuple{1.5}};
constexpr Action FEAST{"feast", &feast, &feast_why};
constexpr Action BEG{"beg", &beg};
constexpr Action FAST{"fast", &fast, &is_full};
constexpr NamedAction<Player> ACTIONS[] = {named_action<EAT>(), named_action<FEAST>(), named_action<FAST>()};

std::string dispatched(Player& player, std::string_view name, std::string_view arguments) {
    const auto* action = find_action<Player>(ACTIONS, name);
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
    // feast calls eat directly and not through EAT, so only one call goes out. Food falls from 97
    // to 47, too little for the second feast, which feast_why stops before it is sent.
    EXPECT_TRUE(FEAST(player, "Ёж"));
    EXPECT_EQ(FEAST(player, "Уж").text, "Еды не хватит");
    EXPECT_EQ(player.sent, "eat[2,1.5]feast[\"Ёж\"]") << "the inner meal and the refused feast stay at home";
    player.connected = false;
    EXPECT_FALSE(EAT(player, 1));
    EXPECT_EQ(player.food, 47) << "what cannot be sent is not predicted either";
}

TEST(Action, what_follows_waits_for_the_answer_to_its_own_call) {
    Player player;
    const auto note = [&](const ActionResult& result) { player.told.push_back(result.text + '!'); };
    const auto told = [&] { return std::exchange(player.told, {}); };
    using Told = std::vector<std::string>;
    FEAST(player, "Ёж").after_ok(note);
    EXPECT_EQ(told(), (Told{"Ёж", "Ёж!"})) << "the rules decide here";

    player.online = true;
    player.food = 150;
    // Both feasts fit, 150 - 50 - 50, and get the numbers 1 and 2. The answers come the other way
    // round, to show that a call releases only what hangs on its own number: first what the rule
    // added, then the caller's note.
    const Call call = FEAST(player, "Лис");
    FEAST(player, "Уж");
    call.after_ok(note);
    EXPECT_EQ(told(), Told{});
    player.accept(2, {true, "Да", {}});
    EXPECT_EQ(told(), Told{"Уж"});
    player.accept(1, {true, "Да", {}});
    EXPECT_EQ(told(), (Told{"Лис", "Да!"}));

    player.food = 0;
    player.waiting.clear();
    FEAST(player, "Лис").after_ok(note);
    EXPECT_TRUE(player.waiting.empty()) << "nothing follows what was refused";
}

TEST(Action, a_refusal_of_what_succeeded_here_has_a_text) {
    Player player;
    player.online = true;
    EAT(player, 1);
    EXPECT_FALSE(player.fail_texts[1].empty());
    // EAT has no check that could hold it back, so this call still goes out as number 2, although
    // 1000 * 1.5 is more than the food here. That is why BEG below gets number 3.
    EAT(player, 1000);
    EXPECT_TRUE(player.fail_texts[2].empty()) << "nobody believes that it succeeded";
    BEG(player);
    EXPECT_EQ(player.fail_texts[3], "Никто не подал") << "the rule knows better";
    EAT(player, 1).after_ok([](const ActionResult&) {}, "Пусто");
    EXPECT_EQ(player.fail_texts[4], "Пусто") << "so does who calls it";
}

TEST(Action, a_check_holds_on_both_ends) {
    Player player;
    player.food = 40;
    EXPECT_EQ(dispatched(player, "feast", "[\"Уж\"]"), "noЕды не хватит");
    EXPECT_EQ(dispatched(player, "fast", "[]"), "no");
    player.online = true;
    EXPECT_FALSE(FAST(player));
    EXPECT_EQ(player.sent, "");
    EXPECT_EQ(player.food, 40);
    player.food = 60;
    EXPECT_TRUE(FAST(player));
    EXPECT_EQ(dispatched(player, "fast", "[]"), "ok");
    EXPECT_EQ(player.food, 62);
}

TEST(Action, strangers_are_read_by_the_rules_own_types) {
    Player player;
    EXPECT_EQ(dispatched(player, "eat", "[2]"), "ok");
    EXPECT_EQ(player.food, 97);
    EXPECT_EQ(dispatched(player, "eat", "[1000]"), "no");
    EXPECT_EQ(dispatched(player, "feast", "[\"Уж\"]"), "okУж");
    // Wanted is a closed list whose first value is a whole number that fits an int. The food at
    // the end, 100 - 3 - 50, shows that none of these lists changed anything.
    for (const char* arguments :
         {"[]", "[1,2,3]", "[\"2\"]", "[1.5]", "[1e300]", "[null]", "{}", "2", "[2", "[[2]]"})
        EXPECT_NE(dispatched(player, "eat", arguments).substr(0, 2), "ok") << arguments;
    EXPECT_EQ(dispatched(player, "drink", "[]"), "unknown");
    EXPECT_EQ(player.food, 47);
}
