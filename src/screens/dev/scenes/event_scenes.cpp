#include "content/heroes.h"
#include "engine/scroll_area.h"
#include "screens/dev/kingdom_news.h"
#include "screens/dev/scenes.h"
#include "screens/windows/season/arena_replay.h"
#include "screens/windows/season/list.h"

namespace {

using dev::Player;
using dev::Stage;

constexpr double APPEARS = 1, GREETING = 4;

/// Somebody in the kingdom who has played for a while.
Player& settle(Stage& stage, Race race = Race::humans) {
    Player& player = stage.settle(race);
    GameState& city = *stage.kingdom.city();
    for (const Hero* const hero : data().race_heroes(race))
        if (city.heroes.size() < 4) city.heroes[hero->id].level = 18;
    city.touch();
    player.wait(GREETING);
    return player;
}

template <class Change>
void tell(Stage& stage, EventsTab tab, Race race, Change change) {
    Player& player = settle(stage, race);
    change(stage.kingdom.seen.live, player.game().now());
    player.windows().open(window::events, tab);
    player.wait(APPEARS);
}

void show_event(Stage& stage, EventKind kind) {
    tell(stage, EventsTab::event, Race::humans, [kind](LiveView& live, std::int64_t now) {
        live.event = dev::news::event(kind, now);
        live.next = {"Неделя гоблинов", live.event->end};
    });
}

void event_begins(Stage& stage) {
    tell(stage, EventsTab::event, Race::elves, [](LiveView& live, std::int64_t now) {
        EventView& event = live.event.emplace(dev::news::event(EventKind::power, now));
        event.pts = event.rank = event.players = event.stage = 0;
        event.got.clear();
        event.top = {};
        event.blood = {};
        std::vector<EventView::Stage> stages = event.stages;
        for (EventView::Stage& stage : stages) stage.start += DAY_S, stage.end += DAY_S;
        event.stages = std::move(stages);
    });
}

void show_pass(Stage& stage, Race race, std::int64_t points, int claimed) {
    tell(stage, EventsTab::pass, race,
         [=](LiveView& live, std::int64_t now) { live.season = dev::news::pass(now, points, claimed); });
}

void show_war(Stage& stage, WarPhase phase) {
    tell(stage, EventsTab::war, Race::dwarves,
         [phase](LiveView& live, std::int64_t now) { live.war = dev::news::war(now, phase); });
}

/// His city stands among the shrines.
void show_war_there(Stage& stage) {
    Player& player = settle(stage);
    stage.kingdom.seen.live.war = dev::news::war(player.game().now(), WarPhase::war);
    player.game().map_id = MapName::war;
    player.windows().open(window::events, EventsTab::war);
    player.wait(APPEARS);
}

void show_arena(Stage& stage, const StandIn::Manner& manner = {}, bool is_alone = false) {
    Player& player = settle(stage);
    ArenaView view = dev::news::arena(*stage.kingdom.city());
    if (is_alone) view.opponents.clear(), view.history.clear();
    stage.kingdom.answer(request::arena, view);
    stage.kingdom.orders = manner;
    player.windows().open(window::events, EventsTab::arena);
    player.wait(APPEARS);
}

/// The open window's lower end.
void scroll_down(Stage& stage) {
    ScrollArea& area = *stage.player().windows().window()->all<ScrollArea>().front();
    area.set_offset(area.max_offset());
}

/// A fight of which the arena's list tells, to its end.
void fought(Stage& stage, const char* which) {
    show_arena(stage);
    Player& player = stage.player();
    player.windows().window()->find<Button>(which)->press();
    player.wait_for_pictures();  // the result lies above a still of the arena
    player.wait(APPEARS);
    arena::go_on(player.app.controls);
    player.wait(APPEARS);
}

}  // namespace

dev::Scenes dev::event_scenes() {
    return {
        {"event_waits", [](Stage& stage) { tell(stage, EventsTab::event, Race::humans, [](auto&&...) {}); }},
        {"event_goblins", [](Stage& stage) { show_event(stage, EventKind::goblins); }},
        {"event_blood", [](Stage& stage) { show_event(stage, EventKind::power); }},
        {"event_begins", &event_begins},
        {"pass_new", [](Stage& stage) { show_pass(stage, Race::elves, 40, 0); }},
        {"pass_half", [](Stage& stage) { show_pass(stage, Race::humans, 1250, 7); }},
        {"pass_full", [](Stage& stage) { show_pass(stage, Race::orcs, 3400, 28); }},
        {"war_waits", [](Stage& stage) { tell(stage, EventsTab::war, Race::humans, [](auto&&...) {}); }},
        {"war_prepares", [](Stage& stage) { show_war(stage, WarPhase::prep); }},
        {"war_at_home", [](Stage& stage) { show_war(stage, WarPhase::war); }},
        {"war_there", &show_war_there},
        {"war_there_below", [](Stage& stage) { show_war_there(stage), scroll_down(stage); }},
        {"war_over", [](Stage& stage) { show_war(stage, WarPhase::end); }},
        {"arena_loading", [](Stage& stage) { show_arena(stage, {.after = 60}); }},
        {"arena_refused", [](Stage& stage) { show_arena(stage, {.refusal = "Королевство спит"}); }},
        {"arena_alone", [](Stage& stage) { show_arena(stage, {}, true); }},
        {"arena_full", [](Stage& stage) { show_arena(stage); }},
        {"arena_full_below", [](Stage& stage) { show_arena(stage), scroll_down(stage); }},
        {"duel_won", [](Stage& stage) { fought(stage, "replay_0"); }},
        {"duel_defended", [](Stage& stage) { fought(stage, "replay_1"); }},
    };
}
