#include <gtest/gtest.h>

#include "content/heroes.h"
#include "engine/scroll_area.h"
#include "kingdom/kingdom.h"
#include "screens/dev/kingdom_news.h"
#include "screens/dev/stage.h"
#include "screens/windows/season/arena_replay.h"
#include "screens/windows/season/list.h"
#include "tests/screens/player.h"

namespace {

/// Somebody in a kingdom that tells of its events.
class EventWindows : public testing::Test {
  protected:
    // Runs before the first fixture of the suite is constructed, so the data is in place when the
    // members below start a stage.
    static void SetUpTestSuite() { use_data(Data::load("data")); }

    // Must stay the first member: `kingdom` and `player` are references got from it, and members
    // are initialised in the order of their declaration.
    dev::Stage stage{session_app()};
    StandIn& kingdom = stage.kingdom;
    dev::Player& player = stage.settle();

    void open(EventsTab tab) {
        player.windows().open(window::events, tab);
        player.wait(0.5);
    }
    // Gives a reference, so a test writes straight into what the kingdom will tell; `tell_news()`
    // then announces the change and gives the client time to take it in.
    LiveView& live() { return kingdom.seen.live; }
    void tell_news() {
        kingdom.live_changed();
        player.wait(0.1);
    }
    // Counts over the whole test, with the method equal and the arguments matched by their
    // beginning. The closing bracket matters: `["arena"]` doesn't count `["arena_fight",...`,
    // while `["arena_fight"` without one counts a duel whatever follows.
    int times_asked(std::string_view method, std::string_view arguments) const {
        return static_cast<int>(std::ranges::count_if(kingdom.asked, [&](const auto& asked) {
            return asked.first == method && asked.second.starts_with(arguments);
        }));
    }
};

TEST_F(EventWindows, show_what_the_kingdom_tells_when_it_does) {
    player.press("events");
    player.press("calendar");
    EXPECT_TRUE(player.reads("события придут через пару секунд"));
    live().event = dev::news::event(EventKind::power, player.game().now());
    tell_news();
    EXPECT_TRUE(player.reads("Всего за турнир: 340"));
    EXPECT_TRUE(player.reads("Кровавая неделя: 1362 очка"));
    EXPECT_TRUE(player.reads("ваше место: 4"));
    // A whole new view with nothing but the time: the event told above is gone, for the fields not
    // named here take their defaults. That differs from having heard nothing yet, which reads as
    // "in a couple of seconds".
    live() = {.now = player.game().now()};
    tell_news();
    EXPECT_TRUE(player.reads("Обновите игру")) << "it has told of one that this client doesn't know";

    player.press_text("Пропуск");
    EXPECT_TRUE(player.reads("события придут через пару секунд"));
    player.press_text("Война");
    EXPECT_TRUE(player.reads("сводка войны придёт через пару секунд"));
}

TEST_F(EventWindows, keep_still_while_news_come) {
    // A level takes 100 points here: 1250 points read as level 12 with 50 of 100, and later 1300
    // as level 13 and 1400 as level 14.
    live().season = dev::news::pass(player.game().now(), 1250, 7);
    open(EventsTab::pass);
    EXPECT_TRUE(player.reads("уровень 12 из 30"));
    EXPECT_TRUE(player.reads("50 / 100"));
    // Looks the lane up anew at each call, because news may rebuild the window and leave an older
    // pointer dangling.
    const auto lane = [&] { return player.seen<ScrollArea>("lane"); };
    const double first = lane()->offset();
    EXPECT_GT(first, 0) << "what can be taken is seen";

    // Kept for comparing addresses only: the same address afterwards means that news without a
    // change has not rebuilt the lane.
    const ScrollArea* const before = lane();
    tell_news();
    EXPECT_EQ(lane(), before) << "nothing new";

    const Vec2 finger = lane()->on_canvas().center();
    using Kind = InputEvent::Kind;
    player.touch(Kind::PRESS, finger);
    player.touch(Kind::MOVE, finger - Vec2{20, 0});
    // The points change in the middle of a drag. The lane must go on following the same finger: of
    // the 220 it has moved to the left, 208 arrive in the offset, as if no news had come.
    live().season->points = 1300;
    tell_news();
    player.touch(Kind::MOVE, finger - Vec2{220, 0});
    EXPECT_EQ(lane()->offset(), first + 208) << "under the finger nothing changes";
    // The finger rests before it lets go, so the lane has no speed left to glide with. The new
    // level can show now, and the offset must survive that.
    player.wait(0.5);
    player.touch(Kind::RELEASE, finger - Vec2{220, 0});
    EXPECT_TRUE(player.reads("уровень 13 из 30"));
    EXPECT_EQ(lane()->offset(), first + 208);

    // A fling to the right: three moves of 40, with 0.02 seconds after each, make about 2000 a
    // second. The release follows without a further wait, so that speed is still there.
    for (const double way : {0, 40, 80, 120}) {
        const Kind kind = way == 0 ? Kind::PRESS : Kind::MOVE;
        session_app().controls.handle(InputEvent::touch(kind, finger + Vec2{way, 0}));
        player.wait(0.02, 0.02);
    }
    session_app().controls.handle(InputEvent::touch(Kind::RELEASE, finger + Vec2{120, 0}));
    const double let_go = lane()->offset();
    live().season->points = 1400;
    // News arrives during the glide. If it replaced or stopped the lane, the offset would not fall
    // by more than 50 in the next 0.1 seconds; the new level is looked for only after the glide
    // has had time to end.
    kingdom.live_changed();
    player.wait(0.1, 0.02);
    EXPECT_LT(lane()->offset(), let_go - 50) << "it glides on";
    player.wait(2);
    EXPECT_TRUE(player.reads("уровень 14 из 30"));
}

TEST_F(EventWindows, give_a_level_of_the_pass_once) {
    live().season = dev::news::pass(player.game().now(), 1250, 7);
    open(EventsTab::pass);
    EXPECT_TRUE(player.reads("пропадёт с сезоном: рамка аватара «Бронзовый венец», ещё 4 награды"));
    const double wood = kingdom.city()->resources[Resource::wood];
    kingdom.orders = {.refusal = "Сезон закончился"};
    player.press("claim_9");
    // The button is locked from the press until the answer; the refusal that comes within the next
    // half second is then shown in words.
    EXPECT_FALSE(player.seen<Button>("claim_9")->enabled()) << "nobody has answered yet";
    player.wait(0.5);
    EXPECT_TRUE(player.reads("Сезон закончился"));

    kingdom.orders = {.after = 2};
    // Two presses and a closed window before the answer comes: the reward must be given once all
    // the same, and be told outside the window.
    player.press("claim_9");
    player.press("claim_9");
    player.press("close");
    player.wait(3);
    EXPECT_TRUE(player.reads("Пропуск, уровень 9"));
    // A range, not an exact sum: the level brings at least 3000 wood, and a second grant would
    // reach 6000.
    EXPECT_GE(kingdom.city()->resources[Resource::wood], wood + 3000);
    EXPECT_LT(kingdom.city()->resources[Resource::wood], wood + 6000);
    player.tap({800, 850});
    open(EventsTab::pass);
    // Taking level 9 leaves the reward of level 8 to be taken; one claim doesn't sweep up those
    // below it.
    EXPECT_FALSE(player.seen("claim_9"));
    EXPECT_TRUE(player.seen("claim_8"));
}

TEST_F(EventWindows, name_the_hero_whom_the_last_level_brings) {
    live().season = dev::news::pass(player.game().now(), 0, 0);
    open(EventsTab::pass);
    EXPECT_TRUE(player.reads("Уровень 30 — герой Ровена Соколица"));
    // `operator[]` adds an entry for every hero of the humans, so the last level has no new one to
    // bring, and the window offers ×20 in place of a name.
    for (const Hero* const hero : data().race_heroes(Race::humans)) kingdom.city()->heroes[hero->id];
    kingdom.city()->touch();
    player.wait(0.5);
    EXPECT_FALSE(player.reads("Уровень 30 — "));
    EXPECT_TRUE(player.reads("×20"));
}

// The arena.

TEST_F(EventWindows, ask_the_arena_again_when_it_could_not_answer) {
    kingdom.orders = {.refusal = "Королевство спит"};
    open(EventsTab::arena);
    EXPECT_TRUE(player.reads("Арена недоступна"));
    EXPECT_TRUE(player.reads("Королевство спит"));
    // A refusal is an answer, so the window doesn't repeat the question by itself: after 10 more
    // seconds the count is still one.
    player.wait(10);
    EXPECT_EQ(times_asked("social", R"(["arena"])"), 1) << "nobody has asked for more";

    kingdom.cut();
    player.press("again");
    player.wait(0.5);
    EXPECT_TRUE(player.reads("Нет связи — арена недоступна"));
    // Set while the connection is still cut, so that the arena is ready for whichever attempt gets
    // through first. Unlike after a refusal, no press is needed here.
    kingdom.answer(request::arena, dev::news::arena(*kingdom.city()));
    kingdom.orders = {};
    kingdom.mend();
    player.wait(15);
    EXPECT_TRUE(player.reads("рейтинг 1216 · побед 41, поражений 27")) << "by itself, once there is a way";
}

// Opens the arena with a won duel waiting as the answer to the next fight.
class Duels : public EventWindows {
  protected:
    DuelAnswer won{.text = "Победа! Рейтинг 1232 (+16)", .win = true, .delta = 16, .rating = 1232};

    Duels() {
        const ArenaView arena = dev::news::arena(*kingdom.city());
        // The won duel borrows the replay of the first fight in the history, so that there is
        // something to play. `EXPECT_FALSE` and not `ASSERT_FALSE`, since a fatal assertion
        // returns from its function and can't be used in a constructor.
        EXPECT_FALSE(arena.history.front().replay.read(won.replay.emplace()));
        kingdom.answer(request::arena, arena);
        kingdom.answer(request::arena_fight, won);
        // Only after both answers are set, because opening the tab already asks for the arena.
        open(EventsTab::arena);
        player.drag({800, 700}, {800, 350});
        player.wait(2);
    }
    int duels() const { return times_asked("social", R"(["arena_fight")"); }
};

TEST_F(Duels, are_told_by_their_card_alone) {
    // The answer takes 2 seconds, which leaves room for a second press and for closing the window.
    // One request goes out, and the fight is shown although its window is gone.
    kingdom.orders = {.after = 2};
    player.press("duel");
    player.press("duel");
    EXPECT_EQ(duels(), 1);
    player.press("close");
    player.wait(2);
    ASSERT_TRUE(arena::layer(session_app().controls)) << "the day's try is spent, so he sees the fight";
    // The new rating is held back until the fight has been seen or skipped, and is then read
    // exactly once, so no second message repeats the card.
    EXPECT_FALSE(player.reads("Рейтинг 1232"));
    player.press_text("Пропустить");
    player.wait(0.5);
    EXPECT_TRUE(player.reads("ПОБЕДА"));
    EXPECT_EQ(player.times_read("Рейтинг 1232"), 1);
    player.press_text("К арене");
    EXPECT_TRUE(player.reads("Соперники"));
}

TEST_F(Duels, that_nobody_has_fought_are_refused_aloud) {
    kingdom.orders = {.refusal = "Боёв на сегодня больше нет (5 из 5) — новые после 00:00 UTC"};
    player.press("duel");
    player.wait(0.5);
    EXPECT_TRUE(player.reads("Боёв на сегодня больше нет"));
    // With no answer at all the button stays locked after 10 seconds and is free again after 21,
    // so the client's patience ends somewhere between them.
    kingdom.orders = {.lost = true};
    player.press("duel");
    player.wait(10);
    EXPECT_FALSE(player.seen<Button>("duel")->enabled());
    player.wait(11);
    EXPECT_TRUE(player.reads("Сервер не ответил"));
    EXPECT_TRUE(player.seen<Button>("duel")->enabled());
    EXPECT_FALSE(arena::layer(session_app().controls));
}

TEST_F(Duels, are_seen_again_from_the_side_of_the_player) {
    player.windows().window()->find<Button>("replay_1")->press();
    player.wait(0.2);
    player.press_text("Пропустить");
    player.wait(0.5);
    EXPECT_TRUE(player.reads("ПОРАЖЕНИЕ"));
    EXPECT_TRUE(player.reads("Рейтинг 1211  (-12)"));
}

TEST_F(Duels, are_fought_by_those_who_defend_too) {
    open(EventsTab::arena);
    const HeroId first = kingdom.city()->heroes.begin()->first;
    player.press("save_defence");
    player.wait(0.5);
    // The brackets close right after the first hero, so the defence sent consists of him alone.
    EXPECT_EQ(times_asked("social", "[\"arena_def\",[\"" + std::string(first.text()) + "\"]]"), 1);
    // The count includes the opening in the constructor, not only what follows the saving.
    EXPECT_EQ(times_asked("social", R"(["arena"])"), 2) << "it may have changed there";
}

// The war.

TEST_F(EventWindows, lead_a_city_to_the_war_and_its_soldiers_into_a_shrine) {
    live().war = dev::news::war(player.game().now(), WarPhase::war);
    open(EventsTab::war);
    kingdom.orders = {.refusal = "Сначала верните все отряды в город"};
    player.press("war_move");
    player.wait(0.5);
    EXPECT_TRUE(player.reads("Сначала верните все отряды в город"));
    kingdom.orders = {.after = 2};
    player.press("war_move");
    player.press("war_move");
    player.wait(3);
    // The refused press is one of the two; the pair of quick presses adds only one more.
    EXPECT_EQ(times_asked("war", R"(["move"])"), 2);
    EXPECT_FALSE(player.seen("reinforce_shrine_0")) << "he is still at home";

    kingdom.orders = {};
    // The accepted request has not moved the city, so the test does it by hand: it stands on the
    // war map with 7 infantry, the number that "all" must send below.
    kingdom.city()->map_id = MapName::war;
    kingdom.city()->troops = {{{TroopType::infantry, 1}, 7}};
    kingdom.city()->touch();
    const Vec2 place = player.game().home_pos() + Vec2{6, 0};
    player.game().kingdom->objects.put(
        {.id = "shrine_0"_id, .kind = ObjectKind::shrine, .x = place.x, .y = place.y});
    player.wait(0.5);
    player.windows().window()->find<Button>("reinforce_shrine_0")->press();
    player.wait(0.5);
    player.press_text("все");
    player.press("garrison_go");
    player.wait(0.5);
    EXPECT_EQ(times_asked("war", R"(["reinforce","shrine_0",{"infantry:1":7}])"), 1);
    EXPECT_TRUE(player.windows().shows(window::events));
    // The same button now asks for the way home, since the city is at the war.
    player.press("war_move");
    player.wait(0.5);
    EXPECT_EQ(times_asked("war", R"(["home"])"), 1);
}

TEST_F(EventWindows, show_the_army_that_storms_a_shrine) {
    live().war = dev::news::war(player.game().now(), WarPhase::war);
    // Needs a shrine in the news that another camp owns, as the result is dereferenced at once.
    // The reference points into the live view, so `war` must not be replaced while the test uses
    // it.
    const WarView::Shrine& shrine = *std::ranges::find_if(
        live().war->shrines, [&](const WarView::Shrine& each) { return each.owner != live().war->camp; });
    kingdom.city()->map_id = MapName::war;
    kingdom.city()->touch();
    const Vec2 place = player.game().home_pos() + Vec2{6, 0};
    player.game().kingdom->objects.put(
        {.id = shrine.id, .kind = ObjectKind::shrine, .x = place.x, .y = place.y});
    player.wait(0.5);
    // `with` names the button that sends the army: `go` sends one from the city, `field_go` the
    // one already standing outside. Either must leave no window open over the map.
    const auto storm = [&](const char* with) {
        open(EventsTab::war);
        player.press("storm_" + std::string(shrine.id.text()));
        player.wait(0.5);
        player.press(with);
        EXPECT_FALSE(player.windows().is_open());
    };
    storm("go");
    ASSERT_EQ(player.game().marches.size(), 1U);
    EXPECT_TRUE(player.screen.map_view().is_selected(player.game().marches.front().id));

    // Bands walk by the clock: none may meet the army that waits there.
    MapObjects& objects = kingdom.city()->kingdom->objects;
    while (!objects.of(ObjectKind::roam).empty()) objects.remove(objects.of(ObjectKind::roam).front()->id);
    // Replaces the march of the first storm: one idle army of 50 is left, so `front()` below can
    // only be the one that was ordered on.
    kingdom.city()->marches = {
        {.id = "m1", .phase = MarchPhase::idle, .troops = {{{TroopType::infantry, 1}, 50}}, .to = place}};
    kingdom.city()->touch();
    player.wait(0.5);
    storm("field_go");
    EXPECT_EQ(player.game().marches.front().phase, MarchPhase::out);
}

}  // namespace
