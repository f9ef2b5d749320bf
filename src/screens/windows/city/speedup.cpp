#include "base/format.h"
#include "base/text.h"
#include "content/game.h"
#include "content/research.h"
#include "game/city/actions.h"
#include "kit/ui.h"
#include "screens/shell/toasts.h"
#include "screens/windows/city/list.h"
#include "screens/windows/city/pictures.h"
#include "screens/windows/city/speedup_texts.h"

namespace {

/// What is under way, as the window remembers it once it has ended.
struct Work {
    std::string title, result;
    Texture picture;
};

std::string troops_text(const GameState& game, const Army& troops) {
    std::vector<std::string> kinds;
    for (const auto& [troop, n] : troops)
        if (n >= 1)
            kinds.push_back(text::filled("%s × %s", data().troop_name(troop.type, game.race), text::fmt(n)));
    return text::join(kinds, ", ");
}

Work work_of(const GameState& game, QueueKind kind, BuildingId ref) {
    switch (kind) {
        case QueueKind::build: {
            const int level = rules::building_queue_entry(game, ref)->level;
            const std::string& name = data().building_name(ref, game.race);
            return {text::filled("%s → %d уровень", name, level), text::filled("%s, %d ур.", name, level),
                    UI::building_tex(game.race, ref, UI::LATER)};
        }
        case QueueKind::train: {
            const TrainEntry& entry = *rules::train_entry(game, ref);
            const std::string troops =
                text::filled("%s × %s", data().troop_name(entry.key.type, game.race), text::fmt(entry.count));
            return {"Обучение: " + troops, "Обучено: " + troops,
                    UI::icon_tex(name_of(entry.key.type), UI::LATER)};
        }
        case QueueKind::heal: {
            const Army& troops = game.heal_queue.troops;
            const std::string total = text::fmt(army_size(troops)), kinds = troops_text(game, troops);
            return {"Лечение раненых: " + total,
                    kinds.empty() ? "" : text::filled("Вылечено %s: %s", total, kinds),
                    UI::building_tex(game.race, rules::HOSPITAL, UI::LATER)};
        }
        case QueueKind::research: {
            const std::string& name = data().research.list.at(game.research_queue.id).name;
            return {"Исследование: " + name, text::filled("%s, %d ур.", name, game.research_queue.level),
                    UI::building_tex(game.race, rules::ACADEMY, UI::LATER)};
        }
    }
    return {};
}

Toast::About about(QueueKind kind) {
    constexpr std::array ABOUT{Toast::About::built, Toast::About::trained, Toast::About::healed,
                               Toast::About::researched};
    return ABOUT[static_cast<std::size_t>(kind)];
}

template <class C>
std::unique_ptr<C> centred(std::unique_ptr<C> control) {
    control->set_align(Align::CENTER, Align::BEGIN);
    return control;
}

/// The work has ended while the player looked on.
void show_done(Body& body, QueueKind kind, BuildingId ref, const Work& work) {
    constexpr double HUSHED = 2.5, SHOWN = 1.5, WIDTH = 960;
    body.set_compact({WIDTH, 0});
    body.add(centred(UI::image(work.picture, {220, 180})));
    body.add(centred(UI::title(speedups::done_text(body.game, kind) + " ✓", 32, UI::GREEN)));
    if (!work.result.empty()) {
        Label& result = body.add(UI::label(work.result, 24, UI::CREAM, true));
        result.set_text_align(Align::CENTER, Align::BEGIN);
    }
    body.add(centred(UI::gold_button(
        "Закрыть", [&body] { body.close(); }, 26, 260)));
    body.shell.toasts.hush({about(kind)}, HUSHED);
    body.after(SHOWN, [&body, kind, ref] {
        if (!rules::queue_ref(body.game, kind, ref)) body.close();
    });
}

/// Leaves the window when nothing is left to hurry.
void leave_when_done(Body& body, QueueKind kind, BuildingId ref) {
    if (rules::queue_ref(body.game, kind, ref)) return;
    body.shell.toasts.show(speedups::done_text(body.game, kind, ref));
    body.close();
}

void use(Body& body, QueueKind kind, BuildingId ref, const SpeedupPlan& plan) {
    for (const Speedup size : SPEEDUPS)
        for (int i = 0; i < plan.counts[size] && rules::queue_ref(body.game, kind, ref); ++i)
            if (!action::use_speedup(body.game, kind, OrNone<BuildingId>(ref), size)) break;
    leave_when_done(body, kind, ref);
}

double seconds_left(const GameState& game, QueueKind kind, BuildingId ref) {
    const QueueEntry* const entry = rules::queue_ref(game, kind, ref);
    return entry ? static_cast<double>(entry->end) - game.sys_time() : 0;
}

/// One tap for all that the work still needs.
void add_quick(Body& body, QueueKind kind, BuildingId ref) {
    const GameState& game = body.game;
    const auto plan = [&game, kind, ref] {
        return rules::speedup_plan(seconds_left(game, kind, ref), game.speedups);
    };
    if (!plan()) return;
    auto button = UI::gold_button("", [&body, kind, ref, plan] {
        if (const auto chosen = plan()) use(body, kind, ref, *chosen);
    });
    button->set_name("quick");
    button->set_icon(UI::icon_tex("speedup", UI::LATER), {36, 36});
    // Each minute that passes can need another plan.
    body.add(UI::titled(std::move(button), [&game, kind, ref, plan] {
        const auto now = plan();
        return now ? "Быстро: " + speedups::quick_text(*now, seconds_left(game, kind, ref)) : "";
    }));
}

void add_help(Body& body, const BuildEntry& entry) {
    GameState& game = body.game;
    if (game.is_offline() || (!entry.help_ask && rules::can_finish_free(game, entry.key))) return;
    auto icon = UI::image(UI::tex("assets/sprites/ui/m_help.png", UI::LATER), {44, 44});
    icon->set_align(Align::BEGIN, Align::CENTER);
    std::unique_ptr<Control> line;
    if (game.alliance.empty()) {
        icon->item().set_tint({1, 1, 1, 0.5F});
        line = UI::label("Помощь альянса: вступите в альянс — каждый союзник снимает часть времени стройки",
                         22, UI::DIM, true);
    } else if (entry.help_ask) {
        line = UI::label(text::filled("Помощь альянса: %d из %d — каждая снимает часть времени", entry.helps,
                                      data().game.kingdom.help_max),
                         22, UI::GREEN, true);
    } else {
        line = UI::button("Попросить помощь · бесплатно",
                          [&game, key = entry.key] { action::ask_help(game, key); });
    }
    body.add(UI::hbox({std::move(icon), std::move(line)}, 12));
}

std::unique_ptr<Control> badge(Speedup size) {
    constexpr double SIDE = 78;
    constexpr std::array COLOURS{Colour::hex("3f8f45"), Colour::hex("2f62b8"), Colour::hex("a0622c")};
    const Colour colour =
        COLOURS[static_cast<std::size_t>(std::ranges::find(speedups::SIZES, size) - speedups::SIZES.begin())];
    auto disc = std::make_unique<Control>();
    disc->set_min_size({SIDE, SIDE});
    disc->set_align(Align::BEGIN, Align::CENTER);
    disc->set_drawing([colour](Item& item, Vec2 room) {
        item.draw_circle(room / 2, SIDE / 2, UI::EDGE);
        item.draw_circle(room / 2, SIDE / 2 - 3, colour);
    });
    disc->add(UI::image(UI::icon_tex("speedup", UI::LATER), {46, 46}))
        .place(Control::CENTERED, {-23, -31, 23, 15});
    Label& tag = disc->add(UI::outlined(text::filled("%s мин", name_of(size)), 18));
    tag.set_text_align(Align::CENTER, Align::CENTER);
    tag.place(Control::BOTTOM, {0, -26, 0, -4});
    return disc;
}

std::unique_ptr<Control> size_card(Body& body, QueueKind kind, BuildingId ref, Speedup size) {
    const int have = body.game.speedups.get(size);
    auto words = UI::vbox({UI::label(text::filled("Ускорение %s мин", name_of(size)), 24),
                           UI::label(text::filled("есть: %d", have), 20, have > 0 ? UI::GREEN : UI::DIM)},
                          2);
    words->set_align(Align::FILL, Align::CENTER);
    auto button = UI::button(
        "Использовать",
        [&body, kind, ref, size] {
            if (action::use_speedup(body.game, kind, OrNone<BuildingId>(ref), size))
                leave_when_done(body, kind, ref);
        },
        24, 220);
    button->set_name("use_" + std::string(name_of(size)));
    button->set_align(Align::FILL, Align::CENTER);
    UI::why(*button, speedups::lack(body.game, size));
    return UI::card(UI::hbox({badge(size), UI::expand(std::move(words)), std::move(button)}, 16));
}

}  // namespace

void speedup_window(Body& body, QueueKind kind, BuildingId ref) {
    const GameState& game = body.game;
    body.set_title("Ускорение");
    auto& seen = body.keep<std::optional<Work>>("work");
    const QueueEntry* const entry = rules::queue_ref(game, kind, ref);
    if (!entry && seen) return show_done(body, kind, ref, *seen);
    if (!entry) return leave_when_done(body, kind, ref);
    const Work& work = seen.emplace(work_of(game, kind, ref));

    const auto start = static_cast<double>(entry->start), end = static_cast<double>(entry->end);
    auto title = UI::title(work.title);
    title->set_align(Align::FILL, Align::CENTER);
    body.add(UI::hbox({UI::image(work.picture, {100, 84}), std::move(title)}, 16));
    auto bar = UI::expand(body.time_bar(start, end, 300, 30));
    bar->set_align(Align::FILL, Align::CENTER);
    body.add(UI::hbox({body.countdown("", end, 40, UI::GOLD), std::move(bar)}, 20));

    if (kind == QueueKind::build) {
        body.renew_at(end - data().game.free_finish_s);
        if (rules::can_finish_free(game, ref))
            body.add(UI::gold_button("Бесплатно — закончить сейчас",
                                     [&body, ref] {
                                         if (action::free_finish(body.game, ref)) body.close();
                                     }))
                .set_name("free");
        add_help(body, *rules::building_queue_entry(game, ref));
    }
    if (kind != QueueKind::build || !rules::can_finish_free(game, ref)) add_quick(body, kind, ref);
    body.add(UI::title("Ускорители", 26));
    for (const Speedup size : speedups::SIZES) body.add(size_card(body, kind, ref, size));
    if (rules::speedup_minutes(game) == 0)
        body.add(UI::label("Ускорителей нет: они приходят из сундуков дел дня, заданий главы и магазина.", 20,
                           UI::DIM, true));
}
