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

Sections::Sections(Control& root, Shell& shell) : shell_(shell), buttons_(&root.add<Row>(6)) {
    buttons_->set_name("nav_bottom");
    buttons_->place(Control::BOTTOM_RIGHT, {-FROM_RIGHT, -FROM_BOTTOM, -FROM_RIGHT, -FROM_BOTTOM});
    buttons_->set_growth(Align::END, Align::END);

    WindowLayer& windows = shell.windows;
    army_ = &add("army", "army", "Войска", [&windows] { windows.open(window::army); });
    heroes_ = &add("heroes", "heroes", "Герои", [&windows] { windows.open(window::heroes, HeroId()); });
    research_ = &add("research", "research", "", [&windows] { windows.open(window::building, ACADEMY); });
    quests_ = &add("quests", "quests", "Задания", [&windows] { windows.open(window::quests); });
    reports_ = &add("reports", "reports", "Отчёты", [&windows] { windows.open(window::reports); });
    daily_ = &add("daily", "daily", "Дела дня", [&windows] { windows.open(window::daily); });
    events_ =
        &add("events", "events", "События", [&windows] { windows.open(window::events, EventsTab::last); });
    alliance_ = &add("alliance", "alliance", "Альянс", [&windows] { windows.open(window::alliance); });

    streak_ = &daily_->button().add(UI::streak_badge());
    streak_->set_position({-6, -4});
}

UI::MenuButton& Sections::add(const char* name, const char* icon, const char* caption,
                              Callback<void()> open) {
    constexpr double SIZE = 92;
    UI::MenuButton& button = buttons_->add(UI::menu_button(icon, caption, std::move(open), SIZE));
    button.set_name(name);
    button.button().set_halo(true);
    return button;
}

double Sections::from_right() const { return FROM_RIGHT + buttons_->needed_width(); }

void Sections::refresh() {
    const GameState& game = shell_.game;
    const bool online = !game.is_offline();
    events_->set_visible(online);
    alliance_->set_visible(online);

    research_->caption().set_text(data().building_name(ACADEMY, game.race));
    UI::set_badge(*reports_, unread(game));
    UI::set_badge(*daily_, rules::daily_available(game) + rules::activity_ready(game));
    UI::set_badge(*heroes_, busy_heroes(game));
    UI::set_badge(*quests_, done_quests(game));
    UI::set_badge(*alliance_, online ? alliance_events(shell_.net) : 0);
    show_streak();
}

/// In red it is about to end.
void Sections::show_streak() {
    const int days = rules::streak_now(shell_.game);
    const bool at_risk = days > 0 && rules::daily_available(shell_.game);
    streak_->set_visible(days > 0);
    if (days == 0) return;
    streak_->find<Label>("n")->set_text(std::to_string(days));
    streak_->set_style(
        UI::box({0.16F, 0.06F, 0.02F, 0.95F}, Colour::hex(at_risk ? "ff5a4a" : "ffb04a"), 14, 2, 4));
}
