#include <gtest/gtest.h>

#include "content/data.h"
#include "kit/numbers.h"
#include "screens/windows/army/card_places.h"
#include "screens/windows/army/parts.h"
#include "screens/windows/army/report_chart.h"
#include "screens/windows/army/report_text.h"

namespace {

constexpr Troop FOOT{TroopType::infantry, 1}, RIDER{TroopType::cavalry, 2};
using report_text::Filter;

class ArmyTexts : public testing::Test {
  protected:
    static void SetUpTestSuite() { use_data(Data::load("data")); }
};

std::vector<std::string> texts(const std::vector<ReportLine>& lines) {
    std::vector<std::string> all;
    for (const ReportLine& line : lines) all.push_back(line.text);
    return all;
}

Report fight(int wounded, int dead, double light, double back) {
    Report report{
        .kind = ReportKind::camp, .side = ReportSide::attack, .win = true, .loss_kind = LossKind::pve};
    if (light > 0) report.light = {{FOOT, light}};
    if (back > 0) report.back_city = {{FOOT, back}};
    BattleReport battle{.seconds = 3, .why = BattleEnd::rout};
    battle.troops_me = {{.key = FOOT, .initial = 1000, .wounded = wounded, .dead = dead, .left = 700}};
    battle.replay.frames = {{.second = 0, .troops_a = 1000, .troops_b = 500},
                            {.second = 1, .troops_a = 980, .troops_b = 400},
                            {.second = 2, .troops_a = 990, .troops_b = 90}};
    report.battle = std::move(battle);
    return report;
}

}  // namespace

TEST_F(ArmyTexts, troops_tell_their_tier_where_it_matters) {
    const auto names = [](const Army& army, Race race) {
        std::string all;
        for (const TroopLine& line : troop_lines(army, race)) all += line.name + ";";
        return all;
    };
    EXPECT_EQ(names({{FOOT, 10}, {{TroopType::archer, 1}, 0.5}}, Race::none), "Пехота;");
    EXPECT_EQ(names({{FOOT, 10}, {RIDER, 5}}, Race::humans),
              data().troop_name(TroopType::infantry, Race::humans) + " I;" +
                  data().troop_name(TroopType::cavalry, Race::humans) + " II;");
}

TEST_F(ArmyTexts, losses_say_who_is_where) {
    EXPECT_EQ(texts(report_text::losses(fight(0, 0, 0, 0), Race::humans)),
              std::vector<std::string>{"Потерь нет"});
    EXPECT_EQ(texts(report_text::losses(fight(250, 0, 40, 50), Race::humans)),
              (std::vector<std::string>{"Ваши потери −250: тяжело ранены 250 · погибли 0",
                                        "Из них вернулись в город: 50 — без места в госпитале",
                                        "Они уже дома — снова в войске города, но в отряде на карте их нет.",
                                        "Легко ранены: 40 — уже в строю, в потери не входят"}));
    Report old = fight(250, 20, 0, 50);
    old.loss_kind.reset();
    EXPECT_EQ(texts(report_text::losses(old, Race::humans)),
              std::vector<std::string>{"Ваши потери: раненые 200 (50 вернулись в город) · погибли 20"});
}

TEST_F(ArmyTexts, garrisons_count_losses_from_what_was_sent) {
    Report report{.kind = ReportKind::garrison, .extra = {"Потери: 12", "Проход потерян"}};
    report.light = {{FOOT, 5}};
    EXPECT_EQ(
        texts(report_text::garrison(report, Race::humans)),
        (std::vector<std::string>{"Потерь нет", "Легко ранены: 5 — вернулись в город, в потери не входят",
                                  "• Проход потерян"}));
    report = {.kind = ReportKind::garrison};
    report.lost = {{FOOT, 100}}, report.wounded = {{FOOT, 70}}, report.dead_no_bed = {{FOOT, 10}};
    EXPECT_EQ(texts(report_text::garrison(report, Race::humans)).front(),
              "Ваши потери −100: тяжело ранены 60 · погибли 40");
}

TEST_F(ArmyTexts, reports_are_filtered_by_what_they_tell) {
    const auto head = [](ReportKind kind, bool win) {
        ReportHeader made;
        made.kind = kind, made.win = win;
        return made;
    };
    struct Case {
        ReportHeader head;
        std::vector<Filter> passes;
    };
    ReportHeader attacked = head(ReportKind::field, false);
    attacked.role = FieldRole::def;
    ReportHeader assaulted = head(ReportKind::defense, true);
    assaulted.side = ReportSide::defense;
    assaulted.enemy = ReportHeader::Enemy{.kind = ObjectKind::player};
    ReportHeader held = head(ReportKind::camp, true);
    held.hold_until = 200;
    const Case cases[] = {
        {head(ReportKind::camp, true), {Filter::all, Filter::win}},
        {head(ReportKind::boss, false), {Filter::all, Filter::loss, Filter::boss}},
        {head(ReportKind::scout, true), {Filter::all, Filter::player}},
        {head(ReportKind::market, true), {Filter::all}},
        {head(ReportKind::reinforce, true), {Filter::all, Filter::win, Filter::player}},
        {attacked, {Filter::all, Filter::loss, Filter::defense, Filter::player}},
        {assaulted, {Filter::all, Filter::win, Filter::defense, Filter::player}},
        {held, {}},
    };
    for (const Case& one : cases)
        for (const Filter filter :
             {Filter::all, Filter::win, Filter::loss, Filter::boss, Filter::defense, Filter::player})
            EXPECT_EQ(report_text::passes(one.head, filter, 100),
                      std::ranges::find(one.passes, filter) != one.passes.end())
                << name_of(one.head.kind) << " " << static_cast<int>(filter);
}

TEST_F(ArmyTexts, dates_say_whose_time_they_are) {
    constexpr std::int64_t TIME = 1'800'000'000;  // 2027-01-15, 08:00 UTC
    EXPECT_EQ(report_text::full_date(TIME, 0), "15.01.2027 08:00 UTC");
    EXPECT_EQ(report_text::full_date(TIME, 17 * 3600), "16.01.2027 01:00 у вас · 08:00 UTC");
    EXPECT_EQ(report_text::short_date(TIME, -9 * 3600), "14.01 23:00");
}

TEST_F(ArmyTexts, a_battle_is_told_second_by_second) {
    Report report = fight(0, 0, 0, 0);
    BattleReport& battle = *report.battle;
    battle.replay.frames[1].extras_a.crit = 35;
    battle.replay.frames[2].extras_b = {.crit = 7, .burnt = 3, .absorbed = 20};
    BattleEvent event{.second = 2, .side = SideKey::a, .who = "Эдгар", .name = "Удар щитом"};
    event.text = "Эдгар: «Удар щитом» — задело 2 отряда, урон 12 345";
    event.area.emplace();
    event.area->targets = {{0, 12'000}, {5, 0}};
    battle.replay.events = {event};
    battle.units = {{.name = "Пехота"}};
    battle.skills_me = {{.hero = "Эдгар", .skill = "Удар щитом", .casts = 1, .damage = 12'345, .best = 21},
                        {.hero = "Эдгар", .skill = "Молчит"}};

    const std::vector<report_text::Second> course = report_text::course(battle.replay);
    ASSERT_EQ(course.size(), 2U);
    EXPECT_EQ(course[0].own, "980  −20");
    EXPECT_EQ(course[0].marks, "ваш крит −35");
    EXPECT_EQ(course[1].own, "990  +10");
    EXPECT_EQ(course[1].marks, "крит врага −7, Удар щитом");
    EXPECT_EQ(texts(report_text::extras(battle.replay)),
              (std::vector<std::string>{
                  "Вы — критических ударов: 1, урон от них 35",
                  "Враг — критических ударов: 1, урон от них 7, горение 3, щит поглотил 20"}));
    EXPECT_EQ(report_text::events(battle.replay).at(0).what,
              "«Удар щитом» — задело 2 отряда, урон 12\u00a0345");

    const std::vector<report_text::Skill> skills = report_text::skills(battle);
    ASSERT_EQ(skills.size(), 1U) << "only those that were cast";
    EXPECT_EQ(skills[0].line.text, "Эдгар — «Удар щитом»: 1 раз, урон 12 345, задело до 21 отряда");
    EXPECT_EQ(skills[0].seconds, std::vector<std::string>{"   2 с — Пехота −12\u00a0000, отряд 6"});
    battle.skills_me[0].best = 11;
    EXPECT_TRUE(report_text::skills(battle)[0].line.text.ends_with("задело до 11 отрядов"));
}

TEST_F(ArmyTexts, counters_bow_to_their_words) {
    BattleReport battle;
    battle.counters_me = {{{TroopType::infantry, TroopType::cavalry}, 500}};
    battle.counters_enemy = {{{TroopType::mage, TroopType::infantry}, 40},
                             {{TroopType::archer, TroopType::mage}, 9}};
    EXPECT_EQ(texts(report_text::counters(battle)),
              (std::vector<std::string>{"✔ Ваши пехота били кавалерию с перевесом: +500 урона",
                                        "✘ Вражеские маги били вашу пехоту с перевесом: +40 урона",
                                        "✘ Вражеские лучники били ваших магов с перевесом: +9 урона"}));
}

TEST_F(ArmyTexts, charts_end_with_those_who_came_back) {
    const Report report = fight(10, 0, 40, 0);
    const std::optional<ReportChart> chart = report_chart(report);
    ASSERT_TRUE(chart);
    EXPECT_EQ(chart->own, (std::vector<double>{1000, 980, 990, 1030}));
    EXPECT_EQ(chart->enemy, (std::vector<double>{500, 400, 90, 90}));
    EXPECT_TRUE(chart->has_tail);
    EXPECT_EQ(chart->enemy_top(), 1030);

    Report boss = fight(10, 0, 0, 0);
    boss.kind = ReportKind::boss;
    boss.battle->boss = BossHealth{.hp0 = 500, .hp1 = 90, .max = 5000};
    EXPECT_EQ(report_chart(boss)->own_top(), 1000);
    EXPECT_EQ(report_chart(boss)->enemy_top(), 5000);

    boss.battle->replay.frames.resize(1);
    EXPECT_FALSE(report_chart(boss)) << "the replay of an old report is gone";
}

TEST(card_places, leave_their_subject_to_be_seen) {
    const Vec2 screen{1600, 900}, card{640, 300};
    EXPECT_EQ(card_places::beside({300, 450}, card, screen, 1590), (Vec2{370, 300}));
    EXPECT_EQ(card_places::beside({1500, 880}, card, screen, 1590), (Vec2{790, 460}));
    EXPECT_EQ(card_places::beside({700, 20}, card, screen, 1200), (Vec2{560, 80}));
    EXPECT_EQ(card_places::clear_of(Vec2{800, 300}, card, screen), (Vec2{480, 460}));
    EXPECT_EQ(card_places::clear_of(Vec2{800, 600}, card, screen), (Vec2{480, 80}));
}
