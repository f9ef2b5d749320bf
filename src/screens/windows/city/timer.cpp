#include "base/format.h"
#include "content/game.h"
#include "game/city/actions.h"
#include "kit/ui.h"
#include "screens/windows/city/pictures.h"
#include "screens/windows/city/sections.h"
#include "screens/windows/city/speedup_texts.h"

namespace {

std::unique_ptr<Control> speedup_row(GameState& game, QueueKind kind, BuildingId ref) {
    auto row = UI::hbox({}, 10);
    for (const Speedup size : speedups::SIZES) {
        auto button = UI::button(
            text::filled("Ускорить %s мин (%d)", name_of(size), game.speedups.get(size)),
            [&game, kind, ref, size] { action::use_speedup(game, kind, OrNone<BuildingId>(ref), size); }, 21);
        button->set_icon(UI::icon_tex("speedup", UI::LATER), {28, 28});
        UI::why(*button, speedups::lack(game, size));
        row->add(UI::expand(std::move(button)));
    }
    return row;
}

std::unique_ptr<Control> help_line(GameState& game, BuildingId key) {
    const BuildEntry& entry = *rules::building_queue_entry(game, key);
    if (entry.help_ask)
        return UI::label(text::filled("Помощь альянса: %d из %d", entry.helps, data().game.kingdom.help_max),
                         22, UI::GREEN);
    if (!rules::can_ask_help(game, key)) return nullptr;
    return UI::button("Попросить помощь альянса", [&game, key] { action::ask_help(game, key); });
}

}  // namespace

void section::timer(Body& body, Column& column, std::string title, QueueKind kind, BuildingId ref) {
    GameState& game = body.game;
    const QueueEntry& entry = *rules::queue_ref(game, kind, ref);
    const auto start = static_cast<double>(entry.start), end = static_cast<double>(entry.end);
    auto bar = UI::expand(body.time_bar(start, end));
    bar->set_align(Align::FILL, Align::CENTER);
    auto card = UI::vbox(
        {UI::title(std::move(title), 26),
         UI::hbox({std::move(bar), body.countdown("осталось ", end, 22)}, 14), speedup_row(game, kind, ref)},
        10);
    if (kind == QueueKind::build && !game.is_offline() && !game.alliance.empty())
        if (auto help = help_line(game, ref)) card->add(std::move(help));
    column.add(UI::card(std::move(card)));
}
