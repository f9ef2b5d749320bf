#include "screens/hud/sections.h"

#include "base/format.h"
#include "game/heroes/heroes.h"
#include "game/heroes/talents.h"
#include "game/march/reports.h"
#include "game/progress/activity.h"
#include "game/progress/login.h"
#include "game/progress/quests.h"
#include "kit/streak.h"
#include "kit/ui.h"
#include "net/net.h"
#include "screens/windows/list.h"

namespace {

const BuildingId ACADEMY{"academy"};
constexpr double FROM_RIGHT = 16, FROM_BOTTOM = 6;

int unread(const GameState& game) {
    return static_cast<int>(
        std::ranges::count_if(game.reports, [now = game.sys_time()](const Report& report) {
            return !report.read && !rules::report_held(report, now);
        }));
}

/// Heroes who can rise or join, and those with talent points to spend.
int busy_heroes(const GameState& game) {
    return rules::heroes_ready(game) +
           static_cast<int>(std::ranges::count_if(game.heroes, [&](const auto& hero) {
               return rules::talent_points(game, hero.first) > rules::talent_used(game, hero.first);
           }));
}

int done_quests(const GameState& game) {
    const QuestChapter* const chapter = rules::current_chapter(game);
    if (!chapter) return 0;
    return static_cast<int>(std::ranges::count_if(
        chapter->tasks, [&](const QuestTask& task) { return rules::can_claim_quest(game, task.id); }));
}

/// What his alliance wants of the player.
int alliance_events(const Net& net) {
    const AllianceView& alliance = net.alliance();
    return alliance.help + alliance.gifts +
           static_cast<int>(std::ranges::count(alliance.rallies, false, &AllianceView::Rally::joined));
}

}  // namespace

Sections::Sections(Control& root, Shell& shell) : shell(shell), buttons(&root.add<Row>(6)) {
    buttons->set_name("nav_bottom");
    buttons->place(Control::BOTTOM_RIGHT, {-FROM_RIGHT, -FROM_BOTTOM, -FROM_RIGHT, -FROM_BOTTOM});
    buttons->set_growth(Align::END, Align::END);

    WindowLayer& windows = shell.windows;
    army = &add("army", "army", "Войска", [&windows] { windows.open(window::army); });
    heroes = &add("heroes", "heroes", "Герои", [&windows] { windows.open(window::heroes, HeroId()); });
    research =
        &add("research", "research", "Академия", [&windows] { windows.open(window::building, ACADEMY); });
    quests = &add("quests", "quests", "Задания", [&windows] { windows.open(window::quests); });
    reports = &add("reports", "reports", "Отчёты", [&windows] { windows.open(window::reports); });
    daily = &add("daily", "daily", "Дела дня", [&windows] { windows.open(window::daily); });
    events =
        &add("events", "events", "События", [&windows] { windows.open(window::events, EventsTab::last); });
    alliance = &add("alliance", "alliance", "Альянс", [&windows] { windows.open(window::alliance); });

    streak = &daily->button().add(UI::streak_badge());
    streak->set_position({-6, -4});
}

UI::MenuButton& Sections::add(const char* name, const char* icon, const char* caption,
                              Callback<void()> open) {
    constexpr double SIZE = 92;
    UI::MenuButton& button = buttons->add(UI::menu_button(icon, caption, std::move(open), SIZE));
    button.set_name(name);
    button.button().set_halo(true);
    return button;
}

double Sections::from_right() const { return FROM_RIGHT + buttons->needed_width(); }

void Sections::refresh() {
    const GameState& game = shell.game;
    const bool online = !game.is_offline();
    events->set_visible(online);
    alliance->set_visible(online);

    research->caption().set_text(data().building_name(ACADEMY, game.race));
    UI::set_badge(*reports, unread(game));
    UI::set_badge(*daily, rules::daily_available(game) + rules::activity_ready(game));
    UI::set_badge(*heroes, busy_heroes(game));
    UI::set_badge(*quests, done_quests(game));
    UI::set_badge(*alliance, online ? alliance_events(shell.net) : 0);
    show_streak();
}

/// In red it is about to end.
void Sections::show_streak() {
    const int days = rules::streak_now(shell.game);
    const bool at_risk = days > 0 && rules::daily_available(shell.game);
    streak->set_visible(days > 0);
    if (days == 0) return;
    streak->find<Label>("n")->set_text(std::to_string(days));
    streak->set_style(
        UI::box({0.16F, 0.06F, 0.02F, 0.95F}, Colour::hex(at_risk ? "ff5a4a" : "ffb04a"), 14, 2, 4));
}
