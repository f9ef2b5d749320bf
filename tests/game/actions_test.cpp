/*
 * Plays both ends of an action's way. On the client's side an action goes to the link as a method
 * name with a JSON array, and is then tried on the local state. On the other side dispatch turns
 * such a pair back into an action, and the JSON reader takes armies from foreign text. Input that
 * cannot be read is kept apart from an action that the rules refuse.
 */
#include "game/actions.h"

#include <gtest/gtest.h>

#include "city.h"

namespace {

/// The client's way to its kingdom.
struct Net : CallLink {
    bool open = true;
    std::string sent;

    int send_call(std::string_view method, std::string arguments) override {
        // A closed link records nothing and returns 0, which the action has to take as not sent.
        if (open) sent += std::string(method) + arguments + ' ';
        return open;
    }
    void on_ack(int, Answer, std::string) override {}
};

}  // namespace

TEST(Actions, each_travels_once_and_is_tried_here) {
    City city;
    Net net;
    city.state.mode = GameState::Mode::predicting;
    city.state.net = &net;
    city.state.buildings["town_hall"] = 5;
    city.wait(3600);
    const double food = city.state.resources.get(Resource::food);
    EXPECT_TRUE(action::collect_all(city.state));
    EXPECT_TRUE(action::start_upgrade(city.state, "farm"));
    // There is nothing to heal, so this fails here, yet it stands in net.sent below: a local
    // refusal does not keep an action from being sent.
    EXPECT_FALSE(action::use_speedup(city.state, QueueKind::heal, BuildingId(), Speedup::min_5));
    EXPECT_EQ(net.sent, R"(collect_all[] start_upgrade["farm"] use_speedup["heal","","5"] )");
    EXPECT_GT(city.state.resources.get(Resource::food), food);

    net.open = false;
    EXPECT_FALSE(action::start_train(city.state, TroopType::infantry, 1, 5));
    EXPECT_TRUE(city.state.train_queue.empty()) << "what cannot be sent does not happen here either";
}

TEST(Actions, strangers_are_heard_out) {
    City city;
    struct Case {
        const char* method;
        const char* arguments;
        const char* outcome;
    };
    // The cases share one city and run in order, so the accepted ones leave their mark: the
    // speedup for the barracks at the end of the first group needs the training begun by an
    // earlier case. "no" means well formed but refused by the rules, as a farm that would outgrow
    // its town hall. "nonsense" means an unknown method, or arguments of the wrong number, type or
    // range.
    const Case cases[] = {
        {"collect", R"(["farm"])", "yes"},
        {"collect", R"(["farm",true])", "yes"},
        {"collect_all", "[]", "yes"},
        {"start_upgrade", R"(["farm"])", "no"},
        {"start_upgrade", R"(["hospital"])", "no"},
        {"start_train", R"(["infantry",1,5])", "yes"},
        {"start_train", R"(["infantry",1,0])", "no"},
        {"start_train", R"(["infantry",200,5])", "no"},
        {"start_heal", "[]", "no"},
        {"use_speedup", R"(["heal","","5"])", "no"},
        {"use_speedup", R"(["train","barracks","5"])", "yes"},

        {"new_game", R"(["elves"])", "nonsense"},
        {"", "[]", "nonsense"},
        {"start_upgrade", "[]", "nonsense"},
        {"start_upgrade", "", "nonsense"},
        {"start_upgrade", "null", "nonsense"},
        {"start_upgrade", R"({"key":"farm"})", "nonsense"},
        {"start_upgrade", R"(["farm","farm"])", "nonsense"},
        {"start_upgrade", R"(["infantry"])", "nonsense"},
        {"start_upgrade", R"(["edgar"])", "nonsense"},
        {"start_upgrade", R"(["a word that nobody has said before"])", "nonsense"},
        {"start_upgrade", R"([""])", "nonsense"},
        {"start_upgrade", "[5]", "nonsense"},
        {"start_research", R"(["farm"])", "nonsense"},
        {"start_train", R"(["infantry",1,1e300])", "nonsense"},
        {"start_train", R"(["infantry",1,-1])", "nonsense"},
        {"start_train", R"(["infantry",1,1.5])", "nonsense"},
        {"start_train", R"(["infantry",1,"5"])", "nonsense"},
        {"start_train", R"(["infantry",1,true])", "nonsense"},
        {"start_train", R"(["infantry:1",1,5])", "nonsense"},
        {"use_speedup", R"(["build","farm","30"])", "nonsense"},
        {"use_speedup", R"(["build","farm",5])", "nonsense"},
        {"use_speedup", R"(["march","farm","5"])", "nonsense"},
    };
    for (const Case& c : cases) {
        const auto result = dispatch(city.state, c.method, c.arguments);
        // An empty result is nonsense, otherwise ok decides. The comparison is by text, since both
        // sides are C strings and == would compare pointers.
        EXPECT_STREQ(result ? result->ok ? "yes" : "no" : "nonsense", c.outcome) << c.method << c.arguments;
    }
}

TEST(Actions, an_army_from_a_stranger_is_an_army) {
    City city;
    const json::Rules foreign{.form = Form::wire, .foreign = true};
    const auto is_refused = [&](std::string_view text) {
        Army army;
        // parse returns an error or nothing, so a value here means refusal.
        return json::parse(text, army, foreign).has_value();
    };
    // Fractions and zero are fine in an army; negative numbers, a fourth tier and numbers too
    // large for a double are not.
    EXPECT_FALSE(is_refused(R"({"infantry:1":5.5,"siege:3":0})"));
    for (const char* text :
         {R"("infantry")", "[5]", R"({"infantry:1":-1})", R"({"infantry:4":1})", R"({"farm":1})",
          R"({"infantry:1":1e999})", R"({"infantry:1":"5"})", R"({"infantry:1":null})"})
        EXPECT_TRUE(is_refused(text)) << text;
}
