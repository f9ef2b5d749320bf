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
constexpr double LETTERS = 26, BORDER = 2;

Style background() {
    Style style = UI::box({0.05F, 0.08F, 0.15F}, UI::EDGE, 0, BORDER, 0);
    style.padding = {};
    return style;
}

}  // namespace

ChatPanel::ChatPanel(Controls& controls, Shell& shell)
    : shell_(shell),
      layer_(controls.add_layer(DEPTH)),
      cover_(layer_.add<Control>()),
      panel_(layer_.add<Panel>(background())),
      inside_(panel_.add<Margins>()),
      halves_(inside_.add<Row>(chat_sizes::BESIDE_ROOMS)),
      rooms_(halves_, shell),
      talk_(halves_.add<Column>(10)),
      feed_(talk_, shell),
      input_(talk_.add<Row>(10)),
      field_(input_.add<TextField>(TextField::Lines::MANY)),
      counter_(input_.add(UI::label("", 18, UI::DIM))),
      send_button_(input_.add(UI::gold_button("Отправить", [this] { send(); }))),
      close_button_(layer_.add(UI::button(
          "✕", [this] { close(); }, 30, 64))) {
    layer_.set_visible(false);
    cover_.place(Control::FULL);
    cover_.set_visible(false);
    Control& beside = layer_.add<Control>();
    beside.place(Control::FULL);
    beside.move_to(0);
    beside.set_drawing([](Item& item, Vec2 size) {
        item.draw_rect({0, 0, size.x, size.y}, BLACK.with_alpha(0.25F));
    });
    beside.on_tap = [this](Vec2) { close(); };

    panel_.set_name("chat_panel");
    panel_.set_drawing([](Item& item, Vec2 size) {
        UI::draw_window_ground(item, Rect{0, 0, size.x, size.y}.grown(-BORDER));
    });
    close_button_.set_name("chat_close");
    close_button_.set_halo(true);
    talk_.expand_width();
    rooms_.on_choose = [this](std::optional<ChatRoom> chosen) { show_room(chosen); };

    field_.set_name("chat_text");
    field_.set_font_size(LETTERS);
    field_.expand_width();
    field_.on_change = [this] { typed(); };
    field_.listen([this](const InputEvent& event) {
        if (event.kind != InputEvent::Kind::KEY || event.key != InputEvent::Key::ENTER) return false;
        send();
        return true;
    });
    send_button_.set_name("chat_send");
    send_button_.set_align(Align::FILL, Align::END);
    typed();

    const auto hear = [this](auto& signal) {
        connections_.push_back(signal.connect([this] { changed_ = true; }));
    };
    hear(shell.net.chat_changed);
    hear(shell.game.changed);
    connections_.push_back(controls.resized.connect([this] {
        if (!is_open()) return;
        arrange();
        show_room(room_);
    }));
    connections_.push_back(frames::passed().connect([this](double) {
        if (is_open()) pass();
    }));
}

void ChatPanel::open(std::optional<ChatRoom> chosen) {
    if (std::exchange(reader_, shell_.game.uid) != shell_.game.uid) {
        drafts_.clear();
        field_.set_text("");
        typed();
    }
    if (chosen == ChatRoom::alliance && shell_.game.alliance.empty()) chosen = ChatRoom::world;
    const bool appears = !is_open();
    layer_.set_visible(true);
    arrange();
    show_room(chosen);
    if (appears) slide_in();
}

void ChatPanel::slide_in() {
    constexpr double SECONDS = 0.18;
    panel_.animate(Animation().change(
        -panel_.size().x, 0, SECONDS,
        [this](double x) {
            slid_ = x;
            arrange();
        },
        Ease::QUAD_OUT));
}

void ChatPanel::close() {
    if (!is_open()) return;
    if (field_.has_focus()) layer_.controls()->focus(nullptr);
    keyboard_ = 0;
    cover_all(false);
    layer_.set_visible(false);
    shell_.net.chat_notes.read_along({});
}

void ChatPanel::show_room(std::optional<ChatRoom> chosen) {
    if (chosen != room_) {
        drafts_[room_] = field_.text();
        field_.set_text(drafts_[chosen]);
        typed();
    }
    room_ = chosen;
    shell_.net.chat_notes.read_along(room_);
    shell_.net.chat_changed();  // less is unread now
    rooms_.refresh(room_);
    field_.set_enabled(can_send());
    field_.set_hint(can_send() ? "Сообщение…" : "");
    feed_.show(room_, chat_text::widest_bubble(layer_.size().x, shell_.hud.on_canvas().left));
}

void ChatPanel::arrange() {
    const Vec2 screen = layer_.size();
    const Rect safe = shell_.hud.on_canvas();
    const bool typing = keyboard_ > 0;
    const double width = typing ? screen.x : chat_sizes::panel_width(screen.x);
    panel_.place(Control::TOP_LEFT, {slid_, 0, slid_ + width, screen.y});
    inside_.set_margins({chat_sizes::MARGIN + safe.left, 14 + safe.top,
                         chat_sizes::MARGIN + (typing ? screen.x - safe.right : 0),
                         std::max(12 + screen.y - safe.bottom, keyboard_ + 8)});
    rooms_.box().set_visible(!typing);
    close_button_.set_visible(!typing);
    close_button_.set_position({width + 8, 0.45 * screen.y - close_button_.size().y / 2});
    cover_all(typing);
}

/// Nothing below is drawn while nobody can see it.
void ChatPanel::cover_all(bool covers) {
    if (cover_.visible() == covers) return;
    cover_.set_visible(covers);
    for (Control* const below : {static_cast<Control*>(&shell_.hud), &shell_.windows.screen()})
        below->item().set_tint(covers ? CLEAR : WHITE);
    if (covers) on_cover(cover_);
}

void ChatPanel::pass() {
    follow_keyboard();
    shell_.net.chat_notes.pass(shell_.game.now());
    if (std::exchange(changed_, false)) {
        rooms_.refresh(room_);
        field_.set_enabled(can_send());
        feed_.refresh();
    }
    feed_.pass();
    fit_field();
    send_button_.set_enabled(can_send() && frames::now() - sent_at_ >= BETWEEN_LINES &&
                             !chat_line(field_.text()).empty());
}

void ChatPanel::follow_keyboard() {
    constexpr double NOTICED = 4;
    // A press takes the focus and so the keyboard away, and would miss its button.
    if (layer_.controls()->touched()) return;
    const double height = keyboard_height(layer_.controls()->canvas());
    if (std::abs(height - keyboard_) <= NOTICED) return;
    const bool follows = feed_.at_bottom();
    keyboard_ = height;
    arrange();
    if (follows) feed_.to_bottom();
}

/// Whether there is such a room for the player. Whether anybody hears him there shows when he tries.
bool ChatPanel::can_send() const {
    return room_ && (room_ == ChatRoom::world || !shell_.game.alliance.empty());
}

void ChatPanel::typed() {
    const std::string text = field_.text();
    if (text.find('\n') != std::string::npos) {
        field_.set_text(chat_line(text));
        field_.set_caret(LONGEST_CHAT_LINE);
        return send();
    }
    if (text::length(text) > LONGEST_CHAT_LINE) {
        field_.set_text(text::cut(text, LONGEST_CHAT_LINE));
        field_.set_caret(LONGEST_CHAT_LINE);
    }
    const int length = text::length(field_.text());
    counter_.set_visible(length >= COUNTED_FROM);
    counter_.set_text(text::filled("%d/%d", length, LONGEST_CHAT_LINE));
    counter_.set_colour(length == LONGEST_CHAT_LINE ? UI::RED : UI::DIM);
}

/// It grows with its text, up to three rows.
void ChatPanel::fit_field() {
    constexpr double LEAST = 64, AROUND = 22;
    const double rows = std::clamp(field_.row_count(), 1, 3);
    const Vec2 size{0, std::max(LEAST, UI::font_body.line_height(LETTERS) * rows + AROUND)};
    if (field_.min_size() == size) return;
    const bool follows = feed_.at_bottom();
    field_.set_min_size(size);
    if (follows) feed_.to_bottom();
}

void ChatPanel::send() {
    const std::string line = chat_line(field_.text());
    if (line.empty() || !can_send() || frames::now() - sent_at_ < BETWEEN_LINES) return;
    if (!shell_.net.say(*room_, line)) return shell_.toasts.show("Чат недоступен — нет связи с королевством");
    sent_at_ = frames::now();
    field_.set_text("");
    field_.focus();
    typed();
    feed_.pass();
    feed_.to_bottom();
}
