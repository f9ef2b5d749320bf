#include "staging/land.h"
#include "staging/town.h"
#include "tests/session/shore.h"

namespace {

/// All that a player hears of what happens to him.
struct Story {
    std::vector<std::string> lines;
    std::vector<Connection> heard;

    explicit Story(GameState& game) {
        heard.push_back(game.toast.connect([this](const Toast& toast) { lines.push_back(toast.text); }));
        heard.push_back(game.report_added.connect([this](const Report& report) {
            lines.push_back(std::string(report.id.text()) + (report.win ? " + " : " - ") + report.title);
        }));
    }
};

/// Client and kingdom play on by the same rules, and the kingdom is always first: what it has ended is gone
/// from the map when the client hears of it.
TEST(Telling, is_what_has_happened_in_the_kingdom) {
    Shore shore;
    Shore::Device anna(shore, "anna");
    shore.arrive(anna, "anna");
    GameState& city = *shore.kingdom.realm.player(anna.game.uid);
    staging::grow(city);
    city.touch();
    shore.run({&anna}, [&] { return anna.game.troops == city.troops; });

    const Story told(anna.game), happened(city);
    const struct {
        ObjectKind aim;
        MarchKind order;
        double soldiers;
    } MARCHES[] = {{ObjectKind::camp, MarchKind::attack, 500},
                   {ObjectKind::roam, MarchKind::attack, 500},
                   {ObjectKind::ruins, MarchKind::ruins, 10}};
    MapObjects& objects = shore.kingdom.realm.home.kingdom.objects;
    std::vector<Id> aims;
    auto hero = anna.game.heroes.begin();
    for (const auto& [kind, order, soldiers] : MARCHES) {
        const MapObject* const aim = staging::nearest(anna.game, kind);
        ASSERT_TRUE(aim);
        aims.push_back(aim->id);
        const auto sent = action::send_march(anna.game, aim->id, Army{{{TroopType::infantry, 1}, soldiers}},
                                             OrNone<HeroId>(hero++->first), order);
        ASSERT_TRUE(sent) << sent.text;
    }
    shore.run({&anna}, [&] { return city.marches.size() == std::size(MARCHES); });
    const auto is_over = [&] {
        return std::ranges::all_of(city.marches,
                                   [](const March& march) { return march.phase == MarchPhase::idle; });
    };
    for (int seconds = 0; !is_over() && seconds < 7200; ++seconds) {
        shore.kingdom.wait(1);
        // A large kingdom takes beaten camps and searched ruins off its map at once.
        for (const Id aim : aims)
            if (const MapObject* const object = objects.find(aim);
                object && !object->alive && spawn::is_live(object->kind))
                objects.remove(aim);
        shore.gate->tell();
        for (int frames = 0; frames < 3; ++frames) {
            shore.wire.poll();
            anna.session.pass();
        }
    }
    EXPECT_TRUE(is_over());
    shore.run({&anna}, [&] { return told.lines.size() >= happened.lines.size(); });
    EXPECT_EQ(told.lines, happened.lines);
}

/// Only two are seen at once. Those of several seconds come together when the line has stood still, or the
/// phone was put away for a moment.
TEST(Telling, leaves_time_to_read_each_of_many_words) {
    const std::vector<std::string> words{"Лагерь победил", "Альянс победил", "Вы первый"};
    for (const int seconds_between : {0, 1}) {
        Shore shore;
        Shore::Device anna(shore, "anna");
        shore.arrive(anna, "anna");
        std::vector<double> times;
        const Connection heard =
            anna.game.toast.connect([&](const Toast&) { times.push_back(clocks::steady()); });
        anna.toasts.clear();
        for (const std::string& word : words) {
            shore.kingdom.wait(seconds_between);
            for (int times_said = 0; times_said < 2; ++times_said)
                shore.kingdom.realm.alert(anna.game.uid, word);
        }
        shore.run({&anna}, [&] { return anna.toasts.size() == words.size(); });
        EXPECT_EQ(anna.toasts, words);
        EXPECT_GE(times[2] - times[1], 1.9);
    }
}

TEST(Telling, keeps_what_a_player_has_not_read_as_long_as_it_holds) {
    Shore shore;
    const std::int64_t now = shore.kingdom.realm.now();
    {
        Shore::Device anna(shore, "anna");
        shore.arrive(anna, "anna");
        anna.toasts.clear();
        for (const char* const text : {"Первое", "Второе"}) shore.kingdom.realm.alert(anna.game.uid, text);
        shore.kingdom.realm.alert({anna.game.uid, "На ваш город напал Борис", now + 60});
        shore.kingdom.realm.alert(anna.game.uid, "Приз");
        shore.run({&anna}, [&] { return anna.toasts.size() == 2; });
    }
    EXPECT_EQ(WaitingWords(shore.rules_of("anna").folder + "kingdom.cfg").next(now + 61), "Приз");
}

/// The kingdom may not know that it has arrived.
TEST(Telling, knows_a_word_that_comes_again_by_way_of_the_backend) {
    Shore shore;
    Shore::Device anna(shore, "anna");
    shore.arrive(anna, "anna");
    Alert said;
    const Connection heard = shore.kingdom.realm.alerted.connect([&](const Alert& alert) { said = alert; });
    anna.toasts.clear();
    shore.kingdom.realm.alert(anna.game.uid, "Приз");
    shore.run({&anna}, [&] { return anna.toasts.size() == 1; });
    for (const char* const text : {"Приз", "Другой приз"})
        shore.run({&anna}, shore.store.call(
                               "ks_notify",
                               fmt::format(R"({{"uid":"{}","subject":"{}","content":{{"now":{}}},"code":1}})",
                                           anna.game.uid.text(), text, said.now)));
    shore.run({&anna}, [&] { return anna.toasts.size() == 2; });
    EXPECT_EQ(anna.toasts, (std::vector<std::string>{"Приз", "Другой приз"}));
}

}  // namespace
