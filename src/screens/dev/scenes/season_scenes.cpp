/*
 * Shows the windows of a season: the path of a newcomer's first days, the week's calendar, and the
 * expedition with its fights. A scene makes a grown city, writes its age and progress straight
 * into the game, and only then opens the window, which is given time to appear. The fights go on
 * from the expedition window by its button, and the seconds waited choose the moment shown.
 */
#include "content/heroes.h"
#include "game/heroes/heroes.h"
#include "game/progress/expeditions.h"
#include "game/season/events.h"
#include "screens/dev/scenes.h"
#include "screens/windows/season/list.h"

namespace {

using dev::Player;

Player& newcomer(dev::Stage& stage, Race race, int days) {
    Player& player = stage.alone({"race=" + std::string(name_of(race)), "setup=grown"});
    GameState& game = player.game();
    // The city is in its day number `days`: for 3, it was founded two days and an hour ago. The
    // hour keeps it clear of the border between two days.
    game.created_at = game.now() - (days - 1) * DAY_S - 3600;
    // The first day's reward counts as taken, which path_ready undoes.
    game.daily.rookie.add(1);
    game.touch();
    return player;
}

constexpr double APPEARS = 1;

// `days` is the age of the city, `day` the page that is opened; they differ when an earlier day is
// looked at.
void path(dev::Stage& stage, Race race, int days, int day) {
    Player& player = newcomer(stage, race, days);
    player.windows().open(window::rookie, day);
    player.wait(APPEARS);
}

/// Its tasks are done, and nobody has taken the reward.
void path_ready(dev::Stage& stage) {
    Player& player = newcomer(stage, Race::dwarves, 3);
    player.game().stats[Counter::trained] = player.game().stats[Counter::collect] = 50;
    // Has to follow newcomer(), which marks the first day as taken; here its reward must still be
    // waiting.
    player.game().daily.rookie = {};
    player.game().touch();
    player.windows().open(window::rookie, 1);
    player.wait(APPEARS);
}

/// The week as it looks on one of its days, 0 being Monday.
template <int DAY>
void calendar(dev::Stage& stage) {
    constexpr std::int64_t MORNING = 9 * 3600;
    Player& player = stage.alone({"race=dwarves", "setup=grown"});
    // Nine in the morning of the chosen day: 2 gives Wednesday, two days and nine hours after the
    // epoch. The founding below is counted from this time, so it comes afterwards.
    player.screen.clock.freeze(static_cast<double>(live::EPOCH + DAY * DAY_S + MORNING));
    player.game().created_at = player.game().now() - 2 * DAY_S;
    player.windows().open(window::events, EventsTab::calendar);
    player.wait(APPEARS);
}

/// `stages` of the ladder are won, with fewer and fewer stars.
void ladder(dev::Stage& stage, Race race, int stages) {
    Player& player = newcomer(stage, race, 9);
    ExpeditionState& record = player.game().daily.expedition.emplace();
    // The first two thirds get 3 stars, then odd stages get 2 and even ones 1. Of 14 stages, 1 to
    // 9 have 3 stars (27 is within 28), and 10 to 14 have 1, 2, 1, 2, 1. With 0 stages the record
    // exists but stays empty.
    for (int i = 1; i <= stages; ++i)
        record.stars[Id(std::to_string(i))] = i * 3 <= stages * 2 ? 3 : 1 + i % 2;
    record.coins = 10 * stages;
    player.game().touch();
    player.windows().open(window::events, EventsTab::expedition);
    player.wait(APPEARS);
}

void fight(dev::Stage& stage, int step, double seconds, int heroes = 3) {
    Player& player = newcomer(stage, Race::humans, 9);
    ExpeditionState& record = player.game().daily.expedition.emplace();
    // Wins the stages before `step` with 2 stars each: for 4 these are 1, 2 and 3, which leaves
    // the fourth to be fought. For 1 nothing is won yet.
    for (int i = 1; i < step; ++i) record.stars[Id(std::to_string(i))] = 2;
    // Fewer than three heroes are wanted, so they are taken from the end of the list until that
    // many remain. The usual 3 leaves the list as it is.
    if (heroes < 3)
        while (static_cast<int>(player.game().heroes.size()) > heroes)
            player.game().heroes.erase(std::prev(player.game().heroes.end())->first);
    player.game().touch();
    player.windows().open(window::events, EventsTab::expedition);
    // The window needs to be there before its button can be pressed.
    player.wait(0.5);
    player.press("fight");
    player.wait_for_pictures();  // the result lies above a still of the arena
    player.wait(seconds);
}

}  // namespace

dev::Scenes dev::season_scenes() {
    return {
        {"rookie_open", [](Stage& stage) { path(stage, Race::humans, 3, 0); }},
        {"rookie_taken", [](Stage& stage) { path(stage, Race::elves, 4, 1); }},
        {"rookie_last", [](Stage& stage) { path(stage, Race::orcs, 7, 7); }},
        {"rookie_ready", &path_ready},
        {"events_monday", &calendar<0>},
        {"events_tuesday", &calendar<1>},
        {"events_wednesday", &calendar<2>},
        {"events_thursday", &calendar<3>},
        {"events_friday", &calendar<4>},
        {"events_saturday", &calendar<5>},
        {"events_sunday", &calendar<6>},
        {"expedition_new", [](Stage& stage) { ladder(stage, Race::humans, 0); }},
        {"expedition_half", [](Stage& stage) { ladder(stage, Race::elves, 14); }},
        {"expedition_done", [](Stage& stage) { ladder(stage, Race::dwarves, 30); }},
        {"arena_march_in", [](Stage& stage) { fight(stage, 4, 1.5); }},
        {"arena_fight", [](Stage& stage) { fight(stage, 4, 16); }},
        {"arena_one_squad", [](Stage& stage) { fight(stage, 1, 12, 1); }},
        {"arena_won", [](Stage& stage) { fight(stage, 1, 45); }},
        {"arena_lost", [](Stage& stage) { fight(stage, 30, 45); }},
    };
}
