#include "screens/windows/chat/chat_panel.h"

#include <cmath>

#include "base/format.h"
#include "base/text.h"
#include "engine/animation.h"
#include "engine/frames.h"
#include "engine/keyboard.h"
#include "game/state.h"
#include "kit/ui.h"
#include "net/net.h"
#include "screens/shell/safe_area.h"
#include "screens/shell/toasts.h"
#include "screens/shell/window_layer.h"
#include "screens/windows/chat/chat_sizes.h"
#include "screens/windows/chat/chat_text.h"

namespace {

constexpr int DEPTH = 3;  // made after the windows, it lies above them
constexpr double BETWEEN_LINES = 2;
constexpr int COUNTED_FROM = LONGEST_CHAT_LINE - 20;
constexpr double LETTERS = 26;

Style background() {
    Style style = UI::box({0.05F, 0.08F, 0.15F}, UI::EDGE, 0, 2, 0);
    style.padding = {};
    return style;
}

}  // namespace

ChatPanel::ChatPanel(Controls& controls, Shell& shell)
    : shell(shell),
      layer(controls.add_layer(DEPTH)),
      cover(layer.add<Control>()),
      panel(layer.add<Panel>(background())),
      inside(panel.add<Margins>()),
      halves(inside.add<Row>(chat_sizes::BESIDE_ROOMS)),
      rooms(halves, shell),
      talk(halves.add<Column>(10)),
      feed(talk, shell),
      input(talk.add<Row>(10)),
      field(input.add<TextField>(TextField::Lines::MANY)),
      counter(input.add(UI::label("", 18, UI::DIM))),
      send_button(input.add(UI::gold_button("Отправить", [this] { send(); }))),
      close_button(layer.add(UI::button(
          "✕", [this] { close(); }, 30, 64))) {
    layer.set_visible(false);
    cover.place(Control::FULL);
    cover.set_visible(false);
    Control& beside = layer.add<Control>();
    beside.place(Control::FULL);
    beside.move_to(0);
    beside.set_drawing([](Item& item, Vec2 size) {
        item.draw_rect({0, 0, size.x, size.y}, BLACK.with_alpha(0.25F));
    });
    beside.on_tap = [this](Vec2) { close(); };

    panel.set_name("chat_panel");
    close_button.set_name("chat_close");
    close_button.set_halo(true);
    talk.expand_width();
    rooms.on_choose = [this](std::optional<ChatRoom> chosen) { show_room(chosen); };

    field.set_name("chat_text");
    field.set_font_size(LETTERS);
    field.expand_width();
    field.on_change = [this] { typed(); };
    field.listen([this](const InputEvent& event) {
        if (event.kind != InputEvent::Kind::KEY || event.key != InputEvent::Key::ENTER) return false;
        send();
        return true;
    });
    send_button.set_name("chat_send");
    send_button.set_align(Align::FILL, Align::END);
    typed();

    const auto hear = [this](auto& signal) {
        connections.push_back(signal.connect([this] { changed = true; }));
    };
    hear(shell.net.chat_changed);
    hear(shell.game.changed);
    connections.push_back(controls.resized.connect([this] {
        if (!is_open()) return;
        arrange();
        show_room(room);
    }));
    connections.push_back(frames::passed().connect([this](double) {
        if (is_open()) pass();
    }));
}

void ChatPanel::open(std::optional<ChatRoom> chosen) {
    if (std::exchange(reader, shell.game.uid) != shell.game.uid) {
        drafts.clear();
        field.set_text("");
        typed();
    }
    if (chosen == ChatRoom::alliance && shell.game.alliance.empty()) chosen = ChatRoom::world;
    const bool appears = !is_open();
    layer.set_visible(true);
    arrange();
    show_room(chosen);
    if (appears) slide_in();
}

void ChatPanel::slide_in() {
    constexpr double SECONDS = 0.18;
    panel.animate(Animation().change(
        -panel.size().x, 0, SECONDS,
        [this](double x) {
            slid = x;
            arrange();
        },
        Ease::QUAD_OUT));
}

void ChatPanel::close() {
    if (!is_open()) return;
    if (field.has_focus()) layer.controls()->focus(nullptr);
    keyboard = 0;
    cover_all(false);
    layer.set_visible(false);
    shell.net.chat_notes.read_along({});
}

void ChatPanel::show_room(std::optional<ChatRoom> chosen) {
    if (chosen != room) {
        drafts[room] = field.text();
        field.set_text(drafts[chosen]);
        typed();
    }
    room = chosen;
    shell.net.chat_notes.read_along(room);
    shell.net.chat_changed();  // less is unread now
    rooms.refresh(room);
    field.set_enabled(can_send());
    field.set_hint(can_send() ? "Сообщение…" : "");
    feed.show(room, chat_text::widest_bubble(layer.size().x, shell.hud.on_canvas().left));
}

void ChatPanel::arrange() {
    const Vec2 screen = layer.size();
    const Rect safe = shell.hud.on_canvas();
    const bool typing = keyboard > 0;
    const double width = typing ? screen.x : chat_sizes::panel_width(screen.x);
    panel.place(Control::TOP_LEFT, {slid, 0, slid + width, screen.y});
    inside.set_margins({chat_sizes::MARGIN + safe.left, 14 + safe.top,
                        chat_sizes::MARGIN + (typing ? screen.x - safe.right : 0),
                        std::max(12 + screen.y - safe.bottom, keyboard + 8)});
    rooms.box().set_visible(!typing);
    close_button.set_visible(!typing);
    close_button.set_position({width + 8, 0.45 * screen.y - close_button.size().y / 2});
    cover_all(typing);
}

/// Nothing below is drawn while nobody can see it.
void ChatPanel::cover_all(bool covers) {
    if (cover.visible() == covers) return;
    cover.set_visible(covers);
    for (Control* const below : {static_cast<Control*>(&shell.hud), &shell.windows.screen()})
        below->item().set_tint(covers ? CLEAR : WHITE);
    if (covers) on_cover(cover);
}

void ChatPanel::pass() {
    follow_keyboard();
    shell.net.chat_notes.pass(shell.game.now());
    if (std::exchange(changed, false)) {
        rooms.refresh(room);
        field.set_enabled(can_send());
        feed.refresh();
    }
    feed.pass();
    fit_field();
    send_button.set_enabled(can_send() && frames::now() - sent_at >= BETWEEN_LINES &&
                            !chat_line(field.text()).empty());
}

void ChatPanel::follow_keyboard() {
    constexpr double NOTICED = 4;
    // A press takes the focus and so the keyboard away, and would miss its button.
    if (layer.controls()->touched()) return;
    const double height = keyboard_height(layer.controls()->canvas());
    if (std::abs(height - keyboard) <= NOTICED) return;
    const bool follows = feed.at_bottom();
    keyboard = height;
    arrange();
    if (follows) feed.to_bottom();
}

/// Whether there is such a room for the player. Whether anybody hears him there shows when he tries.
bool ChatPanel::can_send() const { return room && (room == ChatRoom::world || !shell.game.alliance.empty()); }

void ChatPanel::typed() {
    const std::string text = field.text();
    if (text.find('\n') != std::string::npos) {
        field.set_text(chat_line(text));
        field.set_caret(LONGEST_CHAT_LINE);
        return send();
    }
    if (text::length(text) > LONGEST_CHAT_LINE) {
        field.set_text(text::cut(text, LONGEST_CHAT_LINE));
        field.set_caret(LONGEST_CHAT_LINE);
    }
    const int length = text::length(field.text());
    counter.set_visible(length >= COUNTED_FROM);
    counter.set_text(text::filled("%d/%d", length, LONGEST_CHAT_LINE));
    counter.set_colour(length == LONGEST_CHAT_LINE ? UI::RED : UI::DIM);
}

/// It grows with its text, up to three rows.
void ChatPanel::fit_field() {
    constexpr double LEAST = 64, AROUND = 22;
    const double rows = std::clamp(field.row_count(), 1, 3);
    const Vec2 size{0, std::max(LEAST, UI::font_body.line_height(LETTERS) * rows + AROUND)};
    if (field.min_size() == size) return;
    const bool follows = feed.at_bottom();
    field.set_min_size(size);
    if (follows) feed.to_bottom();
}

void ChatPanel::send() {
    const std::string line = chat_line(field.text());
    if (line.empty() || !can_send() || frames::now() - sent_at < BETWEEN_LINES) return;
    if (!shell.net.say(*room, line)) return shell.toasts.show("Чат недоступен — нет связи с королевством");
    sent_at = frames::now();
    field.set_text("");
    field.focus();
    typed();
    feed.pass();
    feed.to_bottom();
}
