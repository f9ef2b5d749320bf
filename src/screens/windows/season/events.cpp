#include "kit/ui.h"
#include "net/net.h"
#include "screens/shell/waiting.h"
#include "screens/windows/ranks/list.h"
#include "screens/windows/season/arena_news.h"
#include "screens/windows/season/list.h"
#include "screens/windows/season/parts.h"

namespace {

void show(Body& body, EventsTab& chosen, EventsTab tab) {
    chosen = tab;
    if (tab == EventsTab::arena) ask_arena(body.shell, arena_news(body));
}

std::unique_ptr<Control> tabs(Body& body, EventsTab& chosen) {
    constexpr std::array CAPTIONS{
        std::pair(EventsTab::calendar, "Календарь"), std::pair(EventsTab::expedition, "Экспедиция"),
        std::pair(EventsTab::event, "Событие"),      std::pair(EventsTab::pass, "Пропуск"),
        std::pair(EventsTab::war, "Война"),          std::pair(EventsTab::arena, "Арена")};
    auto row = UI::hbox({}, 8);
    for (const auto& [tab, caption] : CAPTIONS) {
        Button& button = row->add(UI::expand(UI::button(
            caption,
            [&body, &chosen, tab = tab] {
                show(body, chosen, tab);
                body.renew();
            },
            24)));
        if (tab == chosen) UI::style_button(button, "gold");
    }
    row->add(UI::expand(ranks_button(body, 24))).set_name("ev_ranks");
    return row;
}

std::unique_ptr<Control> told_tab(Body& body, std::unique_ptr<Control> (*tab)(Body&)) {
    body.renew_on(body.shell.net.live_changed);
    if (auto made = tab(body)) return made;
    return waiting_for("Связь с королевством… события придут через пару секунд.", "", {});
}

std::unique_ptr<Control> content(Body& body, EventsTab tab) {
    switch (tab) {
        case EventsTab::expedition:
            return expedition_tab(body);
        case EventsTab::event:
            return told_tab(body, &event_tab);
        case EventsTab::pass:
            return told_tab(body, &pass_tab);
        case EventsTab::war:
            return told_tab(body, &war_tab);
        case EventsTab::arena:
            return arena_tab(body);
        default:
            return calendar_tab(body);
    }
}

}  // namespace

std::unique_ptr<Button> ring_stage(std::string text, StageLook look) {
    constexpr double SIZE = 72, DARKER = 0.3;
    constexpr std::array FILLS{Colour::hex("2f5fb0"), Colour::hex("3f9a3a"), Colour::hex("e0a832"),
                               Colour::hex("5a5a62")};
    const Colour fill = FILLS[static_cast<std::size_t>(look)];
    const Colour edge = look == StageLook::grey ? Colour{0.4F, 0.4F, 0.45F} : Colour::hex("f3d27a");
    auto button = std::make_unique<Button>(std::move(text));
    button->set_style(UI::box(fill, edge, SIZE / 2, 3, 0));
    button->set_style(ButtonState::DISABLED, UI::box(fill.darkened(DARKER), edge, SIZE / 2, 3, 0));
    button->set_font_size(22);
    for (const ButtonState state :
         {ButtonState::NORMAL, ButtonState::HOVERED, ButtonState::PRESSED, ButtonState::DISABLED})
        button->set_text_colour(state, WHITE);
    button->set_min_size({SIZE, SIZE});
    return button;
}

void events_window(Body& body, EventsTab tab) {
    EventsTab& chosen = body.remember("events_tab", EventsTab::calendar);
    if (bool& is_open = body.keep("open", false); !std::exchange(is_open, true))
        show(body, chosen, tab == EventsTab::last ? chosen : tab);
    body.set_title("События королевства");
    body.renew_at(body.game.sys_time() + day_left(body.game.sys_time()));
    body.add(tabs(body, chosen));
    body.add(content(body, chosen));
}
