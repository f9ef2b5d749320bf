#include "game/progress/rookie.h"

#include "base/format.h"
#include "base/text.h"
#include "content/game.h"
#include "content/heroes.h"
#include "game/heroes/heroes.h"
#include "game/progress/actions.h"
#include "game/progress/guidance.h"
#include "kit/ui.h"
#include "screens/shell/guide.h"
#include "screens/shell/reward_display.h"
#include "screens/windows/season/list.h"
#include "screens/windows/season/parts.h"

namespace {

const RookieDay& day_of(int day) { return data().game.rookie_path.days[static_cast<std::size_t>(day - 1)]; }

/// The bars of all tasks stand below each other, whatever follows them.
constexpr double COUNT_WIDTH = 165, GO_WIDTH = 170;

int last_day() { return static_cast<int>(data().game.rookie_path.days.size()); }

enum class Stand : std::uint8_t { claimed, ready, locked, open };
constexpr std::array STANDS{"claimed", "ready", "locked", "open"};

Stand stand_of(const GameState& game, int day) {
    if (rules::rookie_claimed(game, day)) return Stand::claimed;
    if (day > rules::account_day(game)) return Stand::locked;
    return rules::rookie_day_done(game, day) ? Stand::ready : Stand::open;
}

std::unique_ptr<Button> day_tab(Body& body, int& chosen, int day) {
    const Stand stand = stand_of(body.game, day);
    auto tab = UI::button((stand == Stand::claimed ? "✔ " : "") + text::filled("День %d", day),
                          [&body, &chosen, day] {
                              chosen = day;
                              body.renew();
                          },
                          22);
    tab->set_name(text::filled("rookie_tab_%d", day));
    tab->add_tag(STANDS[static_cast<std::size_t>(stand)]);
    if (day == chosen)
        UI::style_button(*tab, "gold");
    else if (stand == Stand::ready)
        UI::style_button(*tab, "green");
    if (const HeroId hero = rules::rookie_hero(body.game); day == last_day() && !hero.empty())
        tab->set_icon(UI::face_tex(hero.text()), {44, 44});
    else if (stand == Stand::ready)
        tab->set_icon(UI::icon_tex("chest_gold"), {44, 44});
    if (stand == Stand::locked) UI::why(*tab, text::filled("Откроется на %d-й день игры", day));
    return tab;
}

void claim(Shell& shell, int day) {
    const Call call = action::claim_rookie(shell.game, day);
    call.after_ok([&guide = shell.guide, day](const ActionResult&) {
        guide.show_received(day_of(day).reward, text::filled("Награда дня %d пути новичка", day));
    });
}

std::unique_ptr<Control> hero_face(const GameState& game, const Reward& reward) {
    const RewardPart* const part = reward.find(RewardKind::hero);
    const Hero* const hero = part ? data().hero(rules::reward_hero_id(game, *part)) : nullptr;
    if (!hero) return nullptr;
    auto name = UI::label(std::string(hero->short_name()), 18);
    name->set_align(Align::CENTER, Align::BEGIN);
    auto face = UI::vbox({UI::portrait(UI::face_tex(hero->id.text()), 76), std::move(name)}, 2);
    face->set_name("rookie_hero");
    return face;
}

std::unique_ptr<Control> reward_card(Body& body, int day) {
    const GameState& game = body.game;
    const Reward& reward = day_of(day).reward;
    const bool is_claimed = rules::rookie_claimed(game, day);
    auto title = UI::title(text::filled("Награда дня %d", day), 26);
    title->set_align(Align::BEGIN, Align::CENTER);
    auto icons = UI::expand(UI::reward_icons(game, reward, is_claimed));
    icons->set_align(Align::FILL, Align::CENTER);
    auto take = UI::gold_button(
        is_claimed ? "Получено" : "Забрать", [&shell = body.shell, day] { claim(shell, day); }, 26, 240);
    take->set_name("claim_rookie");
    take->set_align(Align::END, Align::CENTER);
    if (is_claimed)
        UI::why(*take, "Награда этого дня уже у вас");
    else if (!rules::can_claim_rookie(game, day))
        UI::why(*take, "Сначала выполните все задания дня");
    auto row = UI::hbox({std::move(title)}, 18);
    if (auto face = hero_face(game, reward)) row->add(std::move(face));
    row->add(std::move(icons));
    row->add(std::move(take));
    return UI::card(std::move(row));
}

bool leads_anywhere(const GameState& game, const QuestTask& task) {
    const QuestTarget target = rules::quest_target(game, task);
    return target.place != QuestTarget::Place::none || !target.toast.empty();
}

std::unique_ptr<Control> task_card(Body& body, const QuestTask& task) {
    const GameState& game = body.game;
    const TaskProgress progress = rules::quest_progress(game, task);
    const auto have = static_cast<double>(progress.have), need = static_cast<double>(progress.need);
    auto words = UI::expand(UI::label((progress.done() ? "✔ " : "") + data().quest_text(task, game.race), 24,
                                      progress.done() ? UI::DIM : UI::CREAM, true));
    words->set_align(Align::FILL, Align::CENTER);
    auto bar = UI::bar(have, need, 300);
    bar->set_align(Align::BEGIN, Align::CENTER);
    auto count = UI::label(text::filled("%s / %s", text::fmt(have), text::fmt(need)), 22);
    count->set_min_size({COUNT_WIDTH, 0});
    auto row = UI::hbox(
        {UI::image(UI::quest_icon(game, task), {56, 56}), std::move(words), std::move(bar), std::move(count)},
        16);
    if (!progress.done() && leads_anywhere(game, task)) {
        auto go = UI::button(
            "Перейти",
            [&shell = body.shell, &task] {
                shell.windows.close_all();
                shell.guide.goto_quest(task);
            },
            24, GO_WIDTH);
        go->set_align(Align::END, Align::CENTER);
        row->add(std::move(go));
    } else {
        row->add(UI::spacer()).set_min_size({GO_WIDTH, 0});
    }
    return UI::card(std::move(row));
}

}  // namespace

void rookie_window(Body& body, int day) {
    const GameState& game = body.game;
    const int now = std::min(rules::account_day(game), last_day());
    int& chosen = body.keep("day", day > 0 ? day : now);
    chosen = std::min(chosen, now);

    body.set_title(text::filled("Путь новичка · день %d из %d", now, last_day()));
    const std::int64_t ends = game.created_at + last_day() * DAY_S;
    if (game.sys_time() < static_cast<double>(ends))
        body.add(body.countdown("До конца пути: ", static_cast<double>(ends), 22, UI::DIM));
    body.renew_at(static_cast<double>(game.created_at + now * DAY_S));

    auto tabs = UI::hbox({}, 8);
    for (int each = 1; each <= last_day(); ++each) tabs->add(UI::expand(day_tab(body, chosen, each)));
    body.add(std::move(tabs));
    body.add(reward_card(body, chosen));
    for (const QuestTask& task : day_of(chosen).tasks) body.add(task_card(body, task));
}
