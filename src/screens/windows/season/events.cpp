#include "kit/ui.h"
#include "screens/windows/season/list.h"
#include "screens/windows/season/parts.h"

namespace {

std::unique_ptr<Button> tab_button(Body& body, EventsTab& chosen, EventsTab tab, const char* text) {
    auto button = UI::button(
        text,
        [&body, &chosen, tab] {
            chosen = tab;
            body.renew();
        },
        24, 220);
    if (tab == chosen) UI::style_button(*button, "gold");
    return button;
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
    if (bool& is_open = body.keep("open", false); !std::exchange(is_open, true) && tab != EventsTab::last)
        chosen = tab;
    body.set_title("События королевства");
    body.renew_at(body.game.sys_time() + day_left(body.game.sys_time()));
    body.add(UI::hbox({tab_button(body, chosen, EventsTab::calendar, "Календарь"),
                       tab_button(body, chosen, EventsTab::expedition, "Экспедиция")},
                      10));
    body.add(chosen == EventsTab::expedition ? expedition_tab(body) : calendar_tab(body));
}
