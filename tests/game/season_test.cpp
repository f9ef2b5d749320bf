#include <gtest/gtest.h>

#include "game/season/events.h"
#include "game/season/pass.h"
#include "game/season/war.h"

TEST(LiveEvents, follow_each_other_week_after_week) {
    using live::event_at, live::EPOCH;
    struct Case {
        std::int64_t at;
        const char* id;
        std::int64_t start, end;
    };
    for (const Case& it : {Case{EPOCH, "goblins-0", EPOCH, EPOCH + 3 * DAY_S},
                           Case{EPOCH + 3 * DAY_S - 1, "goblins-0", EPOCH, EPOCH + 3 * DAY_S},
                           Case{EPOCH + 3 * DAY_S, "undead-0", EPOCH + 3 * DAY_S, EPOCH + 5 * DAY_S},
                           Case{EPOCH - 1, "power--1", EPOCH - 2 * DAY_S, EPOCH},
                           Case{EPOCH - live::CYCLE, "goblins--1", EPOCH - 7 * DAY_S, EPOCH - 4 * DAY_S}}) {
        const EventRun run = event_at(it.at);
        EXPECT_EQ(run.id, it.id);
        EXPECT_EQ(run.start, it.start) << it.id;
        EXPECT_EQ(run.end, it.end) << it.id;
    }
    std::int64_t end = 0;
    for (const LiveEvent& row : live::EVENTS) {
        EXPECT_EQ(&row, &live::row_of(row.kind)) << row.name << ": the rows stand in the order of the kinds";
        EXPECT_EQ(row.from, end) << row.name;
        end = row.to;
        for (const EventStage& stage : row.stages) EXPECT_LE(stage.to, row.to - row.from) << stage.name;
    }
    EXPECT_EQ(end, live::CYCLE) << "they fill the week";
    EXPECT_EQ(live::stage_of(event_at(EPOCH), EPOCH), std::nullopt);
    const EventRun power = event_at(EPOCH + 5 * DAY_S);
    EXPECT_EQ(live::stage_of(power, power.start + DAY_S - 1), 0);
    EXPECT_EQ(live::stage_of(power, power.start + DAY_S), 1);
}

TEST(Pass, has_a_reward_for_each_level_of_a_season) {
    struct Case {
        int level;
        Reward reward;
    };
    for (const Case& it : {Case{1, {{RewardKind::wood, 3000}}}, Case{7, {{RewardKind::mana, 600}}},
                           Case{12, {{RewardKind::food, 6000}}}, Case{13, {{RewardKind::wood, 6000}}},
                           Case{15, {{RewardKind::gold, 6000}, {RewardKind::speedup_60, 1}}},
                           Case{22, {{RewardKind::stone, 9000}}},
                           Case{30, {{RewardKind::hero_any, 1}, {RewardKind::medal, 10}}}})
        EXPECT_EQ(pass::reward(it.level), it.reward) << it.level;
    EXPECT_EQ(pass::season_at(live::EPOCH).number, 0);
    EXPECT_EQ(pass::season_at(live::EPOCH - 1).end, live::EPOCH);
    EXPECT_EQ(pass::season_at(live::EPOCH + pass::SEASON).start, live::EPOCH + pass::SEASON);
}

TEST(War, follows_the_calendar) {
    using live::EPOCH;
    struct Case {
        std::int64_t at, number;
        WarPhase phase;
    };
    for (const Case& it :
         {Case{1'800'000'000, 3, WarPhase::war}, Case{EPOCH, 0, WarPhase::prep},
          Case{EPOCH + 2 * DAY_S, 0, WarPhase::war}, Case{EPOCH + 27 * DAY_S, 0, WarPhase::end},
          Case{EPOCH + 28 * DAY_S, 1, WarPhase::prep}}) {
        const WarSeason season = war::season_at(it.at);
        EXPECT_EQ(season.number, it.number) << it.at;
        EXPECT_EQ(season.phase, it.phase) << it.at;
    }
}

TEST(War, brings_stronger_armies_each_week) {
    const auto troop = [](TroopType type, int tier) { return Troop{type, tier}; };
    EXPECT_EQ(war::rival_army(3, 2), (Army{{troop(TroopType::infantry, 2), 4800},
                                           {troop(TroopType::cavalry, 2), 3000},
                                           {troop(TroopType::archer, 2), 2700},
                                           {troop(TroopType::mage, 2), 1350}}));
}
