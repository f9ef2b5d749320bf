/*
 * Tests the rewards and tasks of the quest and game tables and records the place of whatever does
 * not hold. Functions take the loaded tables and a Places collector, and a place goes on record
 * when the condition given to unless is false, so a bad entry does not stop the rest from being
 * tested. Rewards go through test_reward, which asks fits about one part after another; tasks go
 * through can_be_done and a Goals object that remembers earlier goals, so tasks must reach it in
 * the order players meet them. The table at the end ties each function to the file it judges and
 * to the message shown.
 */
#include <algorithm>
#include <map>
#include <set>

#include "content/check.h"
#include "content/tables.h"

// Tasks and rewards, wherever they stand.

namespace {

using content::Places;

// Which field of a part counts depends on its kind: id, troops or amount. A kind without a case of
// its own needs just an amount above zero.
bool fits(const Data& data, const RewardPart& part) {
    switch (part.kind) {
        case RewardKind::hero:
            // Existence is asked first because hero_hidden answers false for an unknown id as
            // well, so alone it would let a mistyped id through.
            if (!part.id.empty()) return data.hero(part.id) && !data.hero_hidden(part.id);
            // Without an id the amount is a position in the race's hero list, counted from 0, and
            // must be valid for every race in RACE_KEYS. An amount of 2 needs at least three
            // heroes in each list; one race with two heroes makes the part unfit.
            return std::ranges::all_of(RACE_KEYS, [&](Race race) {
                return part.amount >= 0 && part.amount < static_cast<double>(data.race_heroes(race).size());
            });
        case RewardKind::artifact:
            return data.artifact(part.id);
        case RewardKind::skill_card:
            return data.card(part.id);
        case RewardKind::frame:
            return part.id == "bronze"_id;
        case RewardKind::skin:
            return part.id == "autumn"_id;
        case RewardKind::troops:
            return army_size(part.troops) > 0;
        default:
            return part.amount > 0;
    }
}

/// Whether the reward window has something to show.
bool has_picture(const Reward& reward) {
    // Kinds that do not count as a picture. One part of another kind is enough for the whole
    // reward, while an empty reward has no picture, since any_of over nothing is false.
    constexpr std::array BARE{RewardKind::hero, RewardKind::hero_any, RewardKind::frame, RewardKind::skin};
    return std::ranges::any_of(
        reward, [&](const RewardPart& part) { return std::ranges::find(BARE, part.kind) == BARE.end(); });
}

// An empty reward is recorded under its own place, an unfit part under that place plus the name of
// its kind, such as "daily[3].troops".
void test_reward(const Data& data, Places& places, const Reward& reward, const std::string& place) {
    places.unless(!reward.empty(), "{}", place);
    for (const RewardPart& part : reward) places.unless(fits(data, part), "{}.{}", place, name_of(part.kind));
}

void quest_rewards(const Data& data, Places& places) {
    for (std::size_t i = 0; i < data.quests.chapters.size(); ++i) {
        const QuestChapter& chapter = data.quests.chapters[i];
        test_reward(data, places, chapter.reward, fmt::format("chapters[{}].reward", i));
        for (const QuestTask& task : chapter.tasks) {
            const std::string place = fmt::format("chapters[{}].tasks.{}.reward", i, task.id.text());
            test_reward(data, places, task.reward, place);
            // The picture is asked for only here, for tasks; chapter rewards may consist of a hero
            // or a frame alone.
            places.unless(has_picture(task.reward), "{}", place);
        }
    }
}

void game_rewards(const Data& data, Places& places) {
    const GameTable& game = data.game;
    for (std::size_t i = 0; i < game.daily.size(); ++i)
        test_reward(data, places, game.daily[i], fmt::format("daily[{}]", i));
    for (const ActivityChest& chest : game.activity.chests)
        test_reward(data, places, chest.reward, fmt::format("activity.chests ({})", chest.at));
    for (const ShopItem& item : game.shop.items)
        test_reward(data, places, item.reward, fmt::format("shop.items.{}.reward", item.id.text()));
    for (std::size_t i = 0; i < game.rookie_path.days.size(); ++i)
        test_reward(data, places, game.rookie_path.days[i].reward,
                    fmt::format("rookie_path.days[{}].reward", i));
}

/// These grow with the player's streak, and ten summons are added up.
void plain_amounts(const Data& data, Places& places) {
    const auto is_plain = [](const Reward& reward) {
        // The comparison relies on the order in which RewardKind is declared: whatever stands up
        // to and including skill_book is plain. A new kind put before skill_book becomes plain by
        // its position alone.
        return std::ranges::all_of(
            reward, [](const RewardPart& part) { return part.kind <= RewardKind::skill_book; });
    };
    for (const ActivityChest& chest : data.game.activity.chests)
        places.unless(is_plain(chest.reward), "activity.chests ({})", chest.at);
    // The list holds pointers so that the loop walks the tables themselves and does not copy them.
    for (const auto* const rates : {&data.game.summon.silver.rates, &data.game.summon.gold.rates})
        for (const Chance& chance : *rates)
            places.unless(is_plain(chance.give.items), "summon ({} %)", chance.percent);
}

bool can_be_done(const Data& data, const QuestTask& task) {
    switch (task.type) {
        case TaskType::building:
            // A null level means that either the building or that level of it does not exist, so
            // one lookup covers both.
            return data.building_level(task.key, task.level);
        case TaskType::defeat_camp:
            return task.level >= 1 && task.level <= 3 && task.count >= 1;
        case TaskType::hero_level:
            // One hero able to reach the level is enough; the task does not say which hero it must
            // be.
            return std::ranges::any_of(data.heroes,
                                       [&](const Hero& hero) { return hero.max_level >= task.level; });
        case TaskType::boss:
            return data.behemoth(task.id_boss);
        default:
            return task.goal() >= 1;
    }
}

void chapters(const Data& data, Places& places) {
    const auto& all = data.quests.chapters;
    places.unless(all.size() == 7, "chapters");
    for (std::size_t i = 0; i < all.size(); ++i)
        places.unless(!all[i].tasks.empty(), "chapters[{}].tasks", i);
    // Positions count from 0, so these are the first and the fourth chapter. The size is tested
    // before the element is read, because a table with too few chapters still comes this far.
    for (const std::size_t with_hero : {0u, 3u})
        places.unless(all.size() > with_hero && all[with_hero].reward.find(RewardKind::hero),
                      "chapters[{}].reward", with_hero);
}

/// Goals are counts of a whole life, so the same kind of task has to ask for more each time.
class Goals {
  public:
    // Each call changes what is remembered, so ask once per task and in playing order. The new
    // goal is stored even when it fails: goals 5, 3, 4 of one kind give true, false, true, and a
    // single slip is recorded once.
    bool rises(const QuestTask& task) {
        std::string what = fmt::format("{} {} {} {}", name_of(task.type), task.key.text(), task.res.text(),
                                       task.id_boss.text());
        // Only camps are split by level, so 5 camps of level 1 followed by 3 of level 2 are two
        // separate series that both rise. For other types a different level stays in the same
        // series.
        if (task.type == TaskType::defeat_camp) what += std::to_string(task.level);
        // A kind seen for the first time starts at 0, so its first goal must be above 0.
        double& before = reached_[what];
        return task.goal() > std::exchange(before, task.goal());
    }

  private:
    std::map<std::string, double> reached_;
};

void quest_tasks(const Data& data, Places& places) {
    std::set<std::string_view> ids;
    Goals goals;
    for (const QuestChapter& chapter : data.quests.chapters)
        for (const QuestTask& task : chapter.tasks) {
            // The set lives outside the loops, which makes ids unique across all chapters and not
            // just within one. It keeps views, so the text of the ids must outlive it.
            places.unless(!task.id.empty() && ids.insert(task.id.text()).second, "tasks.{}.id",
                          task.id.text());
            // The call to rises stands first on purpose: behind can_be_done it would be skipped
            // for a task that cannot be done, and that goal would not be remembered for the next
            // comparison.
            places.unless(goals.rises(task) && can_be_done(data, task), "tasks.{}", task.id.text());
        }
}

void rookie_tasks(const Data& data, Places& places) {
    // The path has its own Goals, so its tasks are compared from day to day, and within a day, but
    // not with those of the chapters.
    Goals goals;
    const auto& days = data.game.rookie_path.days;
    for (std::size_t i = 0; i < days.size(); ++i) {
        places.unless(!days[i].tasks.empty(), "rookie_path.days[{}].tasks", i);
        for (const QuestTask& task : days[i].tasks)
            places.unless(goals.rises(task) && can_be_done(data, task), "rookie_path.days[{}].tasks ({})", i,
                          name_of(task.type));
    }
}

// The file of a row must be the one whose tables its function reads, because the functions name
// only the place inside it.
constexpr content::Rule ROWS_OF_REWARD[] = {
    {"quests.json", "такой награды нет, или нечего показать", quest_rewards},
    {"game.json", "такой награды нет", game_rewards},
    {"game.json", "здесь годятся только простые количества", plain_amounts},
    {"quests.json", "нужны семь глав с заданиями и герой за первую и четвёртую", chapters},
    {"quests.json", "задание с таким id уже есть, его нельзя выполнить, или оно просит не больше прежнего",
     quest_tasks},
    {"game.json", "задание нельзя выполнить, или оно просит не больше прежнего", rookie_tasks},
};

}  // namespace

// With constinit the span is filled at compile time, so static initialisers elsewhere cannot find
// it still empty.
constinit const std::span<const content::Rule> content::REWARD_RULES = ROWS_OF_REWARD;
