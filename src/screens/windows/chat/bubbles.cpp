#include "screens/windows/chat/bubbles.h"

#include <cmath>

#include "base/hash.h"
#include "base/tagged.h"
#include "base/text.h"
#include "engine/device.h"
#include "kit/ui.h"
#include "net/net.h"
#include "screens/shell/toasts.h"
#include "screens/windows/chat/chat_text.h"

namespace {

constexpr double TEXT = 24, SMALL = 18, PADDING = 18, FACE = 48;

Style look(const Colour& fill, const Colour& border) {
    Style style = UI::box(fill, border, 14, 2, 0);
    style.padding = {PADDING, 10, PADDING, 10};
    return style;
}

std::unique_ptr<Panel> bubble(const std::string& text, const Style& style, const Colour& colour,
                              double widest) {
    auto panel = std::make_unique<Panel>(style);
    panel->set_input(Control::Input::IGNORE);
    Label& label = panel->add(UI::label(text, TEXT, colour, true));
    const double width = std::ceil(UI::font_body.width(text, TEXT)) + 4;
    label.expand_width(0);  // the bubble is as wide as its text
    label.set_min_size({std::min(width, widest - 2 * PADDING), 0});
    return panel;
}

Colour of_hue(double hue, double saturation, double value) {
    const auto part = [&](double shift) {
        const double k = std::fmod(shift + hue * 6, 6);
        return static_cast<float>(value - value * saturation * std::max(0.0, std::min({k, 4 - k, 1.0})));
    };
    return {part(5), part(3), part(1)};
}

std::unique_ptr<Control> face(const std::string& sender) {
    const double hue = hash_of(sender) % 360 / 360.0;
    auto face = std::make_unique<Panel>(UI::box(of_hue(hue, 0.45, 0.55), UI::GOLD, FACE / 2, 2, 0));
    face->set_input(Control::Input::IGNORE);
    face->set_min_size({FACE, FACE});
    face->set_align(Align::BEGIN, Align::BEGIN);
    face->add(UI::label(text::upper(text::cut(sender, 1)), TEXT, WHITE))
        .set_text_align(Align::CENTER, Align::CENTER);
    return face;
}

std::unique_ptr<Control> news(const std::string& text, double widest) {
    static const Style GREY = look({0.2F, 0.22F, 0.26F, 0.8F}, {0.45F, 0.47F, 0.5F, 0.6F});
    auto card = bubble("◆ " + text, GREY, Colour::hex("c8ccd2"), widest);
    card->set_align(Align::CENTER, Align::BEGIN);
    return card;
}

std::unique_ptr<Panel> own(const std::string& text, double widest) {
    static const Style BROWN = look(Colour::hex("5a4220", 0.95F), UI::GOLD);
    auto card = bubble(text, BROWN, UI::CREAM, widest);
    card->set_align(Align::END, Align::BEGIN);
    return card;
}

std::unique_ptr<Control> from_other(const ChatMessage& line, const std::string& time, double widest) {
    static const Style BLUE = look(Colour::hex("14233f", 0.95F), Colour::hex("4a78b8"));
    const std::string sender = chat_text::sender(line);
    auto card = bubble(line.text, BLUE, UI::CREAM, widest - FACE - 10);
    card->set_align(Align::BEGIN, Align::BEGIN);
    auto head =
        UI::label(text::tagged(line.tag, sender) + (time.empty() ? "" : " · " + time), SMALL, UI::MANA);
    head->set_fit(Label::Fit::CUT);
    return UI::hbox({face(sender), UI::expand(UI::vbox({std::move(head), std::move(card)}, 4))}, 10);
}

std::unique_ptr<Label> at_right(std::string text, const Colour& colour) {
    auto label = UI::label(std::move(text), SMALL, colour);
    label->set_align(Align::END, Align::BEGIN);
    return label;
}

}  // namespace

std::unique_ptr<Control> bubbles::line(const ChatMessage& line, double widest, std::int64_t now) {
    if (line.system) return news(line.text, widest);
    const std::string time = chat_text::time(line.sent_at(), now, device().utc_offset);
    if (!line.mine) return from_other(line, time, widest);
    return UI::vbox({time.empty() ? nullptr : at_right(time, UI::GOLD), own(line.text, widest)}, 4);
}

std::unique_ptr<Control> bubbles::sent(const ChatNotes::Sent& line, double widest, Shell& shell) {
    constexpr float ON_ITS_WAY = 0.55F;
    auto card = own(line.text, widest);
    if (!line.failed) {
        card->item().set_tint(WHITE.with_alpha(ON_ITS_WAY));
        return UI::vbox({std::move(card), at_right("отправляется…", UI::DIM)}, 4);
    }
    auto whole = UI::vbox({std::move(card), at_right("Не отправлено · Повторить", UI::RED)}, 4);
    whole->set_align(Align::END, Align::BEGIN);
    whole->on_tap = [&shell, room = line.room, text = line.text](Vec2) {
        if (!shell.net.say(room, text)) shell.toasts.show("Чат недоступен — нет связи с королевством");
    };
    return whole;
}
