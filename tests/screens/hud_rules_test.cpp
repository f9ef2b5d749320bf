/*
 * Calls the functions behind the HUD with hand-made cities, rectangles and reports, and compares
 * the texts and coordinates they return. Some of these rules remember: the ring keeps its state in
 * a Memory, the guide takes its previous target back as an argument, and AttackWatch and
 * FinishedWork carry what they saw from one call to the next. In those tests the order of the
 * calls is part of what is checked, and a step moved or dropped changes the later answers. The
 * Russian wording and many figures of the game data are compared exactly, so a change to either
 * shows up here.
 */
#include <gtest/gtest.h>

#include "game/city/buildings.h"
#include "game/city/resources.h"
#include "game/march/battle_report.h"
#include "screens/hud/alarm.h"
#include "screens/hud/alliance_invite.h"
#include "screens/hud/field_card.h"
#include "screens/hud/fire_banner.h"
#include "screens/hud/guide_target.h"
#include "screens/hud/incoming_banner.h"
#include "screens/hud/minimap_place.h"
#include "screens/hud/numbers.h"
#include "screens/hud/quest_plaque.h"
#include "screens/hud/queue_chip.h"
#include "screens/hud/recall.h"
#include "screens/hud/ring_layout.h"
#include "screens/hud/stories.h"
#include "screens/hud/town_hall_splash.h"
#include "screens/shell/body.h"
#include "screens/windows/army/report_text.h"
#include "tests/game/city.h"

// What the HUD says and where it stands, without a screen.

namespace {

TEST(hud_num, is_short) {
    // The form is chosen after rounding to a whole number: 99 999.5 becomes 100 000 and so "100К".
    // Within the short forms digits are cut off, not rounded, so 999 999 stays "999К" and never
    // claims a million that isn't there. Millions keep three digits, 1,05М or 12,3М, until the
    // whole part needs more. The minus is the typographic sign, not a hyphen.
    const std::pair<double, const char*> all[] = {
        {9999, "9999"},        {99'999, "99 999"},    {99'999.5, "100К"},       {123'456, "123К"},
        {999'999, "999К"},     {1'000'000, "1,00М"},  {1'050'000, "1,05М"},     {9'999'999, "9,99М"},
        {12'345'678, "12,3М"}, {99'999'999, "99,9М"}, {2'500'000'000, "2500М"}, {-150'000, "−150К"}};
    for (const auto& [value, text] : all) EXPECT_EQ(hud_num(value), text);
}

// The buttons around a selected army.

class Ring : public testing::Test {
  protected:
    // Margins run left, top, right, bottom, as the clamped results further down show. With three
    // buttons and the army at x 800 the first one stands at 696, which is 104 to the left.
    ring_layout::Scene scene{.army = {800, 400},
                             .buttons = 3,
                             .screen = {1600, 900},
                             .margins = {24, 120, 24, 110},
                             .taken = {},
                             .plate = {},
                             .plates = {}};
    // Lives as long as one test, so successive calls of place() see what the earlier ones decided.
    // GoogleTest builds a new fixture, and with it an empty memory, for each test.
    ring_layout::Memory memory;
    auto place() { return ring_layout::place(scene, memory); }
};

TEST_F(Ring, stands_below_an_army_and_above_a_low_one) {
    EXPECT_EQ(place()->first, (Vec2{696, 470}));
    // Below the army would be 800 + 70 = 870, past the bottom margin at 900 - 110 = 790, so the
    // ring goes above, to 800 - 176 = 624.
    scene.army.y = 800;
    EXPECT_EQ(place()->first, (Vec2{696, 624}));
    // Here 660 + 70 = 730 lies above the margin line, yet the ring stays where it was. It returns
    // below at 630, so an army moving around the limit doesn't make the buttons flicker between
    // two places.
    scene.army.y = 660;
    EXPECT_LT(place()->first.y, 660) << "it doesn't jump back at once";
    scene.army.y = 630;
    EXPECT_EQ(place()->first.y, 700);
}

TEST_F(Ring, gives_way_to_the_hud_or_hides) {
    // This rectangle covers the spot below the army, so the row moves 200 to the right at first.
    // When the whole screen is taken, or the army is beyond the right edge at 1600, there is no
    // place at all and the result is empty.
    scene.taken = {{760, 430, 840, 500}};
    const Vec2 aside = place()->first;
    EXPECT_EQ(aside.x, 696 + 200);
    scene.taken = {{0, 0, 1600, 900}};
    EXPECT_FALSE(place());
    scene.taken.clear();
    scene.army = {1700, 400};
    EXPECT_FALSE(place());
}

TEST_F(Ring, steps_down_past_the_names_around_a_fight) {
    scene.fights = true;
    // The name plate spans y 430 to 460 and would touch buttons at 470, so they go one step of 40
    // down. The step is remembered: with the plates gone the second call still gives 510.
    scene.plates = {{700, 430, 800, 460}};
    EXPECT_EQ(place()->first.y, 470 + 40);
    scene.plates.clear();
    EXPECT_EQ(place()->first.y, 470 + 40) << "names move, the buttons don't follow them";
}

TEST_F(Ring, a_line_leads_to_an_army_that_is_far_off) {
    EXPECT_FALSE(place()->tail);
    scene.army = {10, 400};
    // The row is held inside the margins: 24 plus 52 gives x 76, though centring on the army would
    // put the first button off the screen. In the same way y stops at 152, since 40 + 70 = 110
    // would lie above the top margin of 120.
    EXPECT_EQ(place()->first.x, 24 + 52);
    scene.army = {800, 40};
    EXPECT_EQ(place()->first.y, 152);
    scene.army = {800, 895};
    scene.plate = Rect{700, 600, 900, 640};
    EXPECT_TRUE(place()->tail);
}

// The guide.

TEST(guide, leads_newcomers_by_itself_and_others_where_they_asked_to_go) {
    City city;
    GameState& state = city.state;
    // An empty previous target means that nobody asked for anything. In the first chapter the
    // guide still picks a target, while in chapter 2 further down the same empty target gives an
    // empty answer.
    GuideTarget target = next_guide_target(state, {}, 0);
    EXPECT_TRUE(target.points_at("town_hall"));

    state.buildings["town_hall"] = 2;
    target = next_guide_target(state, target, 0);
    EXPECT_TRUE(target.plaque) << "its reward waits";
    ASSERT_TRUE(rules::claim_quest(state, Id("c1_th2")));
    target = next_guide_target(state, target, 0);
    EXPECT_EQ(target.at.place, QuestTarget::Place::building) << "and on to the harvest";

    state.chapter = 2;
    EXPECT_TRUE(next_guide_target(state, {}, 0).empty());
    // A target with a building in it counts as the player's wish, so the guide keeps to it even in
    // a chapter where it no longer leads by itself.
    target.at.building = "market";
    EXPECT_TRUE(next_guide_target(state, target, 0).points_at("market"));
}

TEST(guide, goes_on_to_another_harvest_only_when_one_is_in) {
    City city;
    GameState& state = city.state;
    state.buildings["town_hall"] = 2;
    ASSERT_TRUE(rules::claim_quest(state, Id("c1_th2")));
    city.wait(3600);
    GuideTarget target = next_guide_target(state, {}, 0);
    const BuildingId fullest = target.at.building;
    // Moves the last harvest of the other producers an hour back, so they now hold more than the
    // one the guide points at. The arrow must stay all the same, and moves on once that building
    // has been collected.
    for (const BuildingId key : rules::PROD) state.collected_at[key] -= key == fullest ? 0 : 3600;
    target = next_guide_target(state, target, 0);
    EXPECT_TRUE(target.points_at(fullest)) << "another one is fuller by now";
    rules::collect(state, fullest, true);
    target = next_guide_target(state, target, 0);
    EXPECT_EQ(target.at.place, QuestTarget::Place::building);
    EXPECT_FALSE(target.points_at(fullest));
}

TEST(guide, goes_on_to_the_next_step) {
    City city;
    GameState& state = city.state;
    state.chapter = 3;
    state.buildings["town_hall"] = 2;
    state.buildings["wall"] = 2;
    GuideTarget target;
    // The player was sent to the wall as a step towards town hall 3. The wall already has its step
    // level 2, so the guide turns to the next unmet need, barracks 2, and names the goal in the
    // toast. With that met too it points at the goal itself and has nothing left to explain.
    target.at = {.place = QuestTarget::Place::building, .building = "wall", .step_level = 2};
    target.at.goal = {"town_hall", 3};
    target = next_guide_target(state, target, 0);
    EXPECT_TRUE(target.points_at("barracks"));
    EXPECT_EQ(target.at.toast, "Для «Ратуша 3» сначала нужно: Казармы 2");
    state.buildings["barracks"] = 2;
    target = next_guide_target(state, target, 0);
    EXPECT_TRUE(target.points_at("town_hall"));
    EXPECT_EQ(target.at.toast, "");
}

TEST(guide, stays_on_a_plot_that_the_player_asked_for) {
    City city;
    GuideTarget target;
    target.at = {.place = QuestTarget::Place::building, .building = "mine"};
    // The pin holds until second 90: at 89 the mine stays the target though no quest or goal asks
    // for it, at 91 the guide lets go.
    target.pinned_until = 90;
    city.state.buildings["town_hall"] = 3;
    EXPECT_TRUE(next_guide_target(city.state, target, 89).points_at("mine"));
    EXPECT_FALSE(next_guide_target(city.state, target, 91).points_at("mine"));
}

TEST(stories, speak_the_words_of_the_people) {
    City city(Race::orcs);
    EXPECT_EQ(first_hint(Race::orcs), "Зугра: начнём с берлоги — стрелка покажет, куда нажать");
    for (const Race race : RACE_KEYS) {
        EXPECT_TRUE(intro_lines(race));
        for (const char* const id :
             {"c1_th2", "c1_collect", "c1_farm2", "c1_train", "c2_hospital", "c1_camp"}) {
            const std::string tip = advice(Id(id), race);
            EXPECT_FALSE(tip.empty());
            // A percent sign left in the text would mean that a placeholder wasn't filled in for
            // this race.
            EXPECT_EQ(tip.find('%'), tip.npos) << tip;
        }
    }
    EXPECT_EQ(advice("c7_wall", Race::humans), "");
}

// What is told.

TEST(quest_plaque, says_what_comes_next) {
    City city;
    GameState& state = city.state;
    // The town hall starts at level 1 and the quest wants 2, hence 1/2. The plaque then goes
    // through its forms in order: a reward to take, a finished chapter, and no chapter left for a
    // number beyond the last one.
    EXPECT_EQ(plaque_text(state).text, "Улучшите ратушу  1/2");
    state.buildings["town_hall"] = 2;
    EXPECT_EQ(plaque_text(state).text, "✔ Забрать: Улучшите ратушу");
    for (const QuestTask& task : rules::current_chapter(state)->tasks) state.quest_claimed[task.id] = true;
    EXPECT_EQ(plaque_text(state).text, "Глава «Первый дымок» пройдена — заберите награду");
    state.chapter = 99;
    EXPECT_EQ(plaque_text(state).text, "Все главы пройдены");
}

TEST(recall, asks_in_whole_sentences) {
    // The first number is the armies called back, the second those that are gathering. Russian
    // needs a form for 1, for 2 to 4 and for 5 in the question, but after "у" just two, so 2 gives
    // "отряда" in one sentence and "отрядов" in the other. With nobody gathering the warning is
    // empty.
    EXPECT_EQ(recall_question(1, 1).head, "Вернуть 1 отряд в город?");
    EXPECT_EQ(recall_question(1, 1).warning, "Сбор прервётся у 1 отряда — принесут только собранное");
    EXPECT_EQ(recall_question(3, 2).head, "Вернуть 3 отряда в город?");
    EXPECT_EQ(recall_question(3, 2).warning, "Сбор прервётся у 2 отрядов — принесут только собранное");
    EXPECT_EQ(recall_question(5, 0).head, "Вернуть 5 отрядов в город?");
    EXPECT_EQ(recall_question(5, 0).warning, "");
}

TEST(fire, tells_what_ends_first) {
    // Seconds are rounded up, so the clock doesn't show 00:00 while time is left. Negative time
    // counts as zero, and minutes run on past 60 without turning into hours.
    EXPECT_EQ(mmss(59.2), "01:00");
    EXPECT_EQ(mmss(-5), "00:00");
    EXPECT_EQ(mmss(6000), "100:00");
    // The figures fit a loss of 10 durability a minute. The strong wall would last 100 minutes, so
    // its fire ends first, after 120 seconds; the weak one is down in 10 / 10 = 1 minute. The last
    // argument chooses between the words for a move of the city and for reaching zero.
    const WallView strong{.durability = 1000, .max = 1000, .burns_for = 120};
    const WallView weak{.durability = 10, .max = 1000, .burns_for = 120};
    EXPECT_EQ(fire_text(strong, 10, true), "Город горит · 02:00");
    EXPECT_EQ(fire_text(weak, 10, true), "Город горит · до переноса 01:00");
    EXPECT_EQ(fire_text(weak, 10, false), "Город горит · до нуля 01:00");
}

TEST(attack_watch, tells_of_each_attack_once) {
    City city;
    GameState& state = city.state;
    AttackWatch watch;
    EXPECT_FALSE(watch.look(state, {}).any);
    state.incoming = {{.id = "i1", .ai = {}, .arrive = state.now() + 60}};
    EXPECT_TRUE(watch.look(state, {}).is_new);
    EXPECT_FALSE(watch.look(state, {}).is_new);
    EXPECT_FALSE(watch.look(state, {}).near);
    // 10 of the 60 seconds are left now, which counts as near; the full 60 did not.
    city.wait(50);
    EXPECT_TRUE(watch.look(state, {}).near);
    // Has the same id "i1" as the attack seen before but comes from another player, and must still
    // be reported as new. The id alone therefore can't be what the watch remembers.
    const OtherMarch attack{.uid = "u2", .id = "i1", .arrive = state.now() + 30};
    const OtherMarch* const hostile = &attack;
    EXPECT_TRUE(watch.look(state, {&hostile, 1}).is_new);
}

TEST(finished_work, is_told_for_a_while_unless_it_was_paid_for) {
    FinishedWork work;
    const QueueRow farm{.kind = QueueKind::build, .building = "farm", .left = 10};
    const QueueRow wall{.kind = QueueKind::build, .building = "wall", .left = 500};
    // At 100 the farm has 10 seconds left and the wall 500. Both are gone from the queue at 110:
    // the farm was due just then and is announced, the wall was due at 600 and must have been
    // finished early, so it is left out. The news is still there after 29 seconds and gone after
    // 31.
    work.follow({farm, wall}, 100);
    work.follow({}, 110);
    EXPECT_EQ(work.size(), 1u) << "the wall ended long before its time";
    work.follow({}, 139);
    EXPECT_EQ(work.size(), 1u);
    work.follow({}, 141);
    EXPECT_EQ(work.size(), 0u);
}

TEST(report, tells_how_long_a_fight_took_where_that_is_known) {
    Report report;
    report.side = ReportSide::defense;
    report.battle.emplace().why = BattleEnd::empty;
    EXPECT_EQ(report_text::place(report, 0).find("у стены"), std::string::npos) << "its replay is gone";
    // For a city without defenders the time comes from the replay, 31 frames reading as 31
    // seconds. With no frames the phrase is left out. After a rout the same frames don't count,
    // and the report's own duration, still zero here, is shown.
    report.battle->replay.frames.resize(31);
    EXPECT_TRUE(report_text::place(report, 0).ends_with("у стены 31 с"));
    report.battle->why = BattleEnd::rout;
    EXPECT_TRUE(report_text::place(report, 0).ends_with("бой длился 0 с"));
}

TEST(outcome, is_told_line_by_line) {
    City city;
    Report report;
    report.side = ReportSide::defense;
    report.battle.emplace().why = BattleEnd::empty;
    for (const Resource res : {Resource::food, Resource::wood, Resource::stone, Resource::gold})
        report.loot[res] = 500;
    // Four equal amounts are told as "500 × 4". As soon as one differs the line falls back to the
    // sum, 700 + 3 × 500 = 2200.
    const std::vector<std::string> alike{"Войск в городе не было", "Унесли: 500 × 4"};
    EXPECT_EQ(outcome_lines(report, Race::humans), alike);
    report.loot[Resource::food] = 700;
    EXPECT_EQ(outcome_lines(report, Race::humans).back(), "Унесли: 2200");
}

TEST(field_card, keeps_clear_of_builders_and_queues) {
    const Vec2 card{400, 160}, screen{1600, 900};
    // The free place is the lower right: 1600 - 400 - 24 = 1176 and 900 - 160 - 136 = 604. A
    // rectangle in the first slot lifts the card above its top edge with a gap of 18, one in the
    // second slot pushes it left of its edge with a gap of 12.
    EXPECT_EQ(card_place(card, screen, {}, {}), (Vec2{1176, 604}));
    EXPECT_EQ(card_place(card, screen, Rect{1470, 700, 1582, 772}, {}).y, 700 - 160 - 18);
    EXPECT_EQ(card_place(card, screen, {}, Rect{1270, 76, 1586, 700}).x, 1270 - 400 - 12);
}

TEST(minimap, moves_as_little_as_it_must) {
    const Rect zoom{44, 570, 114, 724};
    // The map is 252 high and keeps 6 from what is above and below. Over the higher buttons it has
    // to start at 482 - 6 - 252 = 224, which is fine under an edge at 190. Under an edge at 288 it
    // can't start before 294, so it no longer fits between the two and goes beside the buttons, to
    // x 114 + 6 = 120.
    EXPECT_EQ(minimap_place({252, 252}, 190, zoom), (Vec2{20, 270}));
    EXPECT_EQ(minimap_place({252, 252}, 288, zoom), (Vec2{20, 294}));
    const Rect higher{44, 482, 114, 636};
    EXPECT_EQ(minimap_place({252, 252}, 190, higher), (Vec2{20, 224}));
    EXPECT_EQ(minimap_place({252, 252}, 288, higher), (Vec2{120, 294})) << "beside them";
}

TEST(town_hall, tells_what_a_level_brings) {
    City city;
    // Compares level 3 with level 2, so the first text of a pair belongs to the level before.
    const std::vector<TownHallGain> gains = town_hall_gains(3);
    EXPECT_EQ(gains[0].before + " " + gains[0].now, "10 000 15 000");
    EXPECT_EQ(gains[1].before + " " + gains[1].now, "1500 2000");
    EXPECT_EQ(gains[2].before + " " + gains[2].now, "2 3");
    const std::vector<BuildingId> opened{"mine", "stable", "academy", "watchtower"};
    EXPECT_EQ(opened_buildings(3), opened);
}

TEST(alliance_invite, offers_the_largest_with_room) {
    // An alliance of 50 is full, so the largest is passed over. Of the two with 49 the earlier row
    // wins, and if a full one is all there is the answer is null.
    const std::vector<AllianceRow> all{
        {.id = "a", .count = 50}, {.id = "b", .count = 49}, {.id = "c", .count = 49}};
    EXPECT_EQ(best_alliance(all)->id, "b"_id);
    EXPECT_EQ(best_alliance({all.data(), 1}), nullptr);
}

}  // namespace
