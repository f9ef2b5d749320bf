/*
 * Checks the sentences that explain a lost fight and its losses to the player. The tests begin
 * with the same lost attack, change single fields of the report and compare the Russian text, or
 * the building in which to train. The City is never passed on: it is there because its constructor
 * installs the tables with use_data.
 */
#include "game/march/advice.h"

#include <gtest/gtest.h>

#include "city.h"

namespace {

constexpr Troop FOOT{TroopType::infantry, 1}, ARCHER{TroopType::archer, 1};

/// Of 1000 soldiers 250 stand, 100 died, 50 are lightly wounded; of 800 enemies 400 stand.
Report lost_fight() {
    Report report{.kind = ReportKind::camp, .side = ReportSide::attack, .loss_kind = LossKind::field};
    report.light = {{FOOT, 50}};
    BattleReport battle{.seconds = 40, .why = BattleEnd::rout};
    // The heavily wounded are the 600 here; the 50 lightly wounded stand only in report.light.
    // Together with 100 dead and 250 left they make up the 1000.
    battle.troops_me = {{.key = FOOT, .initial = 1000, .wounded = 600, .dead = 100, .left = 250}};
    battle.troops_enemy = {{.key = ARCHER, .initial = 800, .dead = 400, .left = 400}};
    report.battle = std::move(battle);
    return report;
}

}  // namespace

TEST(Advice, says_why_a_fight_was_lost) {
    const City city;
    Report report = lost_fight();
    // 250 of 1000 are 25 %, 400 of 800 are 50 %. The 300 in the text are 250 left plus 50 lightly
    // wounded.
    EXPECT_EQ(rules::defeat_advice(report, Race::humans)->why,
              "Отряд разбит: в строю на поле боя у вас осталось 25 % бойцов, у врага — 50 %. Погибли 100, в "
              "«Осталось» таблицы — 300: уцелевшие и легко раненые.");
    report.battle->why = BattleEnd::retreat_a;
    EXPECT_EQ(rules::defeat_advice(report, Race::humans)->why, "Вы отвели отряд на 40 с.");
    report.battle->why = BattleEnd::time;
    // Without enemy troops there are no shares to compare, so the sentence has to do without
    // numbers.
    report.battle->troops_enemy.clear();
    EXPECT_EQ(rules::defeat_advice(report, Race::humans)->why,
              "Время вышло: для победы у вас должно остаться больше, чем у врага.");
}

TEST(Advice, names_whom_to_train) {
    const City city;
    Report report = lost_fight();
    BattleReport& battle = *report.battle;
    battle.troops_me = {{.key = FOOT, .initial = 80, .dead = 80}, {.key = ARCHER, .initial = 20, .dead = 20}};
    battle.troops_enemy = {{.key = FOOT, .initial = 150, .left = 100},
                           {.key = ARCHER, .initial = 50, .left = 50}};
    std::optional<DefeatAdvice> advice = rules::defeat_advice(report, Race::humans);
    // Strength is counted from the initial numbers, not from the survivors: 200 enemies make 400
    // and 100 own soldiers make 200, two for each of these first-tier soldiers.
    EXPECT_EQ(advice->todo, "Возьмите больше бойцов: сила врага 400, у вас 200. Обучить — Казармы.");
    EXPECT_EQ(advice->train, "barracks"_id);

    // A tenth of all damage is enough to speak of the wrong type.
    battle.taken = 1000;
    // The pair is the striking type, then the type struck. Its bonus of 100 out of 1000 damage
    // taken just reaches the tenth.
    battle.counters_enemy = {{{TroopType::archer, TroopType::infantry}, 100}};
    advice = rules::defeat_advice(report, Race::humans);
    EXPECT_TRUE(advice->todo.starts_with("Враг бил контрой: его лучники сильнее вашей пехоты. Возьмите "))
        << advice->todo;
    EXPECT_FALSE(advice->train.empty());
    // At 99 of 1000 the counter is no longer worth a word, and the advice is again to bring more
    // soldiers.
    battle.counters_enemy.front().bonus = 99;
    EXPECT_EQ(rules::defeat_advice(report, Race::humans)->train, "barracks"_id);

    // Now 5020 soldiers stood against 200, so more training would not have helped and no building
    // is named.
    battle.troops_me.front().initial = 5000;
    EXPECT_TRUE(rules::defeat_advice(report, Race::humans)->train.empty()) << "there were enough";
}

TEST(Advice, is_only_for_lost_attacks) {
    const City city;
    const std::pair<const char*, void (*)(Report&)> cases[] = {
        {"won", [](Report& report) { report.win = true; }},
        {"a behemoth", [](Report& report) { report.kind = ReportKind::boss; }},
        {"a defence", [](Report& report) { report.side = ReportSide::defense; }},
        {"nobody there", [](Report& report) { report.battle->why = BattleEnd::empty; }},
        {"not known", [](Report& report) { report.battle.reset(); }},
    };
    for (const auto& [name, change] : cases) {
        // A fresh report for each case keeps the changes from adding up. Unchanged it does get
        // advice, so a missing one is due to that single change.
        Report report = lost_fight();
        change(report);
        EXPECT_FALSE(rules::defeat_advice(report, Race::humans)) << name;
    }
}

TEST(LossReason, tells_where_losses_went) {
    const City city;
    Report report = lost_fight();
    BattleReport& battle = *report.battle;
    report.dead_rule = {{FOOT, 60}};
    report.dead_no_bed = {{FOOT, 30}};
    report.loss_kind = LossKind::assault;
    // The reasons must add up to the dead: 60 by the rule of the assault and 30 without a bed
    // leave 10 of the 100 for the rest.
    EXPECT_EQ(
        rules::loss_reason(report, Race::humans, true),
        "Легко ранены 50 — вернулись в строй. Погибли 100: штурм — 60, не хватило места в госпитале — 30, "
        "прочие — 10. Улучшите госпиталь.");

    report.light = report.dead_rule = report.dead_no_bed = {};
    // 600 are heavily wounded and 200 of them went back to the city, which leaves 400 in the
    // hospital.
    report.back_city = {{FOOT, 200}};
    battle.troops_me.front().dead = 0;
    EXPECT_TRUE(rules::loss_reason(report, Race::humans, true)
                    .starts_with("Погибших нет: в госпитале 400, ещё 200 тяжело раненым места не хватило"));
    report.loss_kind = LossKind::pve;
    EXPECT_EQ(rules::loss_reason(report, Race::humans, true),
              "Погибших нет: в бою с гоблинами и нежитью никто не гибнет. Места в госпитале не хватило 200 "
              "тяжело раненым — они вернулись в город.");
    // With no loss kind the same numbers are put down to the protection of newcomers.
    report.loss_kind.reset();
    EXPECT_TRUE(
        rules::loss_reason(report, Race::humans, true)
            .starts_with("Тяжело ранены: 600. Места в госпитале не хватило 200 из них — защита новичка"));
}
