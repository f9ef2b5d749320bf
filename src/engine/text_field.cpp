/*
 * Edits text that is held as decoded characters, so the caret and the rows count characters and
 * not bytes. Typed text and keys come in through handle(), change the characters in insert() or
 * erase(), and then move the caret, which repaints the inner item. Rows are worked out anew from
 * the text and the width whenever they are needed, so there is no stored layout to keep up to
 * date. Painting also scrolls the text to the caret, and handle() uses that same shift to find the
 * character under a tap.
 */
#include "engine/text_field.h"

#include <algorithm>
#include <cmath>

#include "base/text.h"
#include "engine/controls.h"
#include "engine/frames.h"

namespace {

// BLINK is how long the caret stays lit or dark; CARET_WIDTH is also kept free for it at the right
// edge.
constexpr double BLINK = 0.5, CARET_WIDTH = 2;
constexpr char32_t DOT = U'•';
constexpr float FADED = 0.5F;

}  // namespace

TextField::TextField(Lines lines) : many_lines_(lines == Lines::MANY), inner_(&item()) {
    set_input(Input::TAKE);
    // The text has its own painter, so typing and blinking repaint it without the background.
    inner_.set_painter([this](Item& painted) { draw_text(painted); });
}

void TextField::set_text(std::string_view text) {
    characters_ = text::decode(text);
    // A shorter text could leave the caret behind its end. The limit isn't applied here, and
    // on_change isn't called.
    caret_at_ = std::min(caret_at_, characters_.size());
    inner_.repaint();
}

std::string TextField::text() const { return text::encode(characters_); }

void TextField::set_hint(std::string new_hint) {
    hint_ = std::move(new_hint);
    inner_.repaint();
}

void TextField::set_hidden_text(bool is) {
    is_hidden_ = is;
    inner_.repaint();
}

void TextField::set_enabled(bool enabled) {
    is_enabled_ = enabled;
    // handle() takes text and keys without asking whether the field is enabled, so a disabled one
    // gives up the focus.
    if (!enabled && has_focus()) controls()->focus(nullptr);
    inner_.repaint();
}

// A negative number would become a huge one when cast, and put the caret at the end instead of the
// beginning.
void TextField::set_caret(int character) { move_caret(static_cast<std::size_t>(std::max(0, character))); }

void TextField::move_caret(std::size_t to) {
    caret_at_ = std::min(to, characters_.size());
    // Blinking starts over with the caret lit, so that it can be seen while it moves.
    if (has_focus()) blinking_ = blink();
    inner_.repaint();
}

void TextField::focus() {
    if (is_enabled_ && controls()) controls()->focus(this);
}

bool TextField::has_focus() const { return controls() && controls()->focused() == this; }

void TextField::focused(bool is) {
    blinking_ = is ? blink() : Task<>();
    inner_.repaint();
    if (!is) on_leave();
}

// The loop has no end of its own; focused() and move_caret() replace the task that runs it.
Task<> TextField::blink() {
    for (caret_lit_ = true;; caret_lit_ = !caret_lit_) {
        inner_.repaint();
        co_await frames::after(BLINK);
    }
}

bool TextField::handle(const InputEvent& event) {
    using Kind = InputEvent::Kind;
    if (event.kind == Kind::TEXT) insert(event.text);
    if (event.kind == Kind::KEY) press_key(event.key);
    if (event.tap_release() && is_enabled_ && meets(event.position)) {
        focus();
        // From the field's coordinates to those of the whole text: with a left padding of 8 and 30
        // scrolled away, a tap at 20 means 42.
        const Vec2 point = to_local(event.position) - Vec2{room().left, room().top} + hidden_;
        const std::vector<Row> all = rows();
        const double row = std::floor(point.y / look().line_height());
        const double last = static_cast<double>(all.size()) - 1;
        move_caret(
            nearest(all[many_lines_ ? math::to_int<std::size_t>(math::clamp(row, 0, last)) : 0], point.x));
    }
    // The wheel and pinches are left to others, such as a scroll area around the field.
    return event.kind != Kind::WHEEL && event.kind != Kind::PINCH;
}

void TextField::press_key(InputEvent::Key key) {
    using Key = InputEvent::Key;
    const std::vector<Row> all = rows();
    const Row& row = all[row_of_caret(all)];
    switch (key) {
        case Key::BACKSPACE:
            if (caret_at_ > 0) erase(caret_at_ - 1, caret_at_);
            break;
        case Key::DELETE:
            if (caret_at_ < characters_.size()) erase(caret_at_, caret_at_ + 1);
            break;
        case Key::ENTER:
            if (many_lines_) return insert("\n");
            on_submit();
            // on_submit may already have moved the focus elsewhere, which must not be taken away
            // again.
            if (has_focus()) controls()->focus(nullptr);
            break;
        case Key::LEFT:
            if (caret_at_ > 0) move_caret(caret_at_ - 1);
            break;
        case Key::RIGHT:
            move_caret(caret_at_ + 1);
            break;
        case Key::UP:
            step_rows(-1);
            break;
        case Key::DOWN:
            step_rows(1);
            break;
        case Key::HOME:
            move_caret(row.from);
            break;
        case Key::END:
            move_caret(row.to);
            break;
    }
}

void TextField::step_rows(int by) {
    const std::vector<Row> all = rows();
    // A step of -1 wraps around as an unsigned number: from row 2 it still gives 1, but from row 0
    // the largest number there is, which the check below turns down like a step past the last row.
    const std::size_t at = row_of_caret(all), to = at + static_cast<std::size_t>(by);
    if (to < all.size()) move_caret(nearest(all[to], x_of(all[at], caret_at_)));
}

void TextField::insert(std::string_view typed) {
    std::u32string added = text::decode(typed);
    // Control characters are dropped, so "a\r\nb" becomes "a\nb" with many lines and "ab" with
    // one.
    std::erase_if(added, [this](char32_t c) { return c < U' ' && !(many_lines_ && c == U'\n'); });
    if (limit_ > 0) {
        const std::size_t most = static_cast<std::size_t>(limit_);
        // With a limit of 10 and 8 characters there, 2 of 5 typed ones stay. The inner minimum
        // keeps the difference from going below 0 when set_text() brought more than the limit.
        added.resize(std::min(added.size(), most - std::min(most, characters_.size())));
    }
    if (added.empty()) return;
    characters_.insert(caret_at_, added);
    // The characters must be in place first, as move_caret() goes no further than the end of the
    // text.
    move_caret(caret_at_ + added.size());
    on_change();
}

void TextField::erase(std::size_t from, std::size_t to) {
    characters_.erase(from, to - from);
    move_caret(from);
    on_change();
}

void TextField::set_font_size(double size) {
    own_look_.size = size;
    resized();
}

void TextField::set_colours(const Colour& text, const Colour& of_hint) {
    own_look_.colour = text;
    hint_colour_ = of_hint;
    inner_.repaint();
}

void TextField::set_style(Style style) {
    own_style_ = std::move(style);
    resized();
}

TextLook TextField::look() const {
    TextLook letters = theme().text;
    letters.colour = theme().text_field.text;
    return own_look_.over(letters);
}

double TextField::content_height(double) const {
    return style().padding.top + look().line_height() + style().padding.bottom;
}

Rect TextField::room() const {
    const Sides& padding = style().padding;
    const Rect inside{padding.left, padding.top, size().x - padding.right, size().y - padding.bottom};
    const double row = look().line_height();
    // Whole rows only, so that none is cut in half: 50 units hold 2 rows of 20, and the spare 10
    // are shared between top and bottom.
    const double height = row * (many_lines_ ? std::max(1.0, std::floor(inside.height() / row)) : 1);
    return Rect::sized(inside.left, inside.center().y - height / 2, inside.width(), height);
}

void TextField::arrange(Vec2 size) {
    Control::arrange(size);
    inner_.repaint();
}

void TextField::draw(Item& item, Vec2 size) { style().draw(item, {0, 0, size.x, size.y}); }

void TextField::draw_text(Item& painted) {
    const Rect area = room();
    painted.set_position({area.left, area.top});
    painted.set_clip(Rect{0, 0, area.width(), area.height()});
    TextLook letters = look();
    const double height = letters.line_height();
    if (!is_enabled_) letters.colour = letters.colour.faded(FADED);

    const std::vector<Row> all = rows();
    const std::size_t caret_row = row_of_caret(all);
    const double caret_x = x_of(all[caret_row], caret_at_), caret_y = height * static_cast<double>(caret_row);
    // Scrolls no further than the caret needs: in a width of 100, a caret at 130 moves the shift
    // from 0 to 32, and one that goes back to 20 brings it to 20.
    hidden_.x = math::clamp(hidden_.x, caret_x + CARET_WIDTH - area.width(), caret_x);
    if (many_lines_) hidden_.y = math::clamp(hidden_.y, caret_y + height - area.height(), caret_y);

    if (characters_.empty()) {
        // The colour may be overwritten, as the one row drawn below is empty.
        letters.colour = hint_colour_.value_or(theme().text_field.hint);
        letters.draw(painted, {0, 0, area.width(), height}, hint_);
    }
    double y = -hidden_.y;
    for (const Row& row : all) {
        if (y + height > 0 && y < area.height())
            letters.draw(painted, {-hidden_.x, y, area.width(), y + height}, shown(row.from, row.to));
        y += height;
    }
    if (has_focus() && caret_lit_)
        painted.draw_rect(Rect::sized(caret_x - hidden_.x, caret_y - hidden_.y, CARET_WIDTH, height),
                          theme().text_field.caret);
}

std::string TextField::shown(std::size_t from, std::size_t to) const {
    // Measuring goes through here too, so the caret and taps fit the dots and not the letters they
    // hide.
    return text::encode(is_hidden_ ? std::u32string(to - from, DOT) : characters_.substr(from, to - from));
}

double TextField::x_of(const Row& row, std::size_t character) const {
    return look().width(shown(row.from, character));
}

/// The place between two characters of the row that is nearest to `x`.
std::size_t TextField::nearest(const Row& row, double x) const {
    // The middle of each character decides: with letters 10 wide, 14 gives the place after the
    // first, and 16 the place after the second.
    std::size_t at = row.from;
    while (at < row.to && (x_of(row, at) + x_of(row, at + 1)) / 2 < x) ++at;
    return at;
}

std::vector<TextField::Row> TextField::rows() const {
    if (!many_lines_) return {{0, characters_.size()}};
    const double width = room().width();
    std::vector<Row> all;
    for (std::size_t from = 0;;) {
        const std::size_t end = std::min(characters_.find(U'\n', from), characters_.size());
        std::size_t to = end;
        if (x_of({from, end}, end) > width) {
            // The longest beginning that fits, but never nothing; then back to the last blank in it.
            std::size_t fits = from + 1;
            // Halves the distance between a beginning that fits and one that doesn't. Starting at
            // one character makes each row move on, however narrow the field is.
            for (std::size_t beyond = end; beyond - fits > 1;) {
                const std::size_t middle = (fits + beyond) / 2;
                (x_of({from, middle}, middle) <= width ? fits : beyond) = middle;
            }
            // The blank may be the first character that no longer fits: "ab cd" with room for 2
            // letters becomes "ab " and "cd". A blank at or before the row's beginning doesn't
            // count, as breaking there would not help.
            const std::size_t blank = characters_.rfind(U' ', fits);
            to = blank != std::u32string::npos && blank > from ? blank + 1 : fits;
        }
        all.push_back({from, to});
        if (to == characters_.size()) return all;
        // A line break belongs to no row and is skipped; a wrapped row goes on with the very next
        // character. Text that ends in a line break so gets an empty last row.
        from = to == end ? to + 1 : to;
    }
}

/// At the end of a row that was broken, the caret stands at the beginning of the next.
std::size_t TextField::row_of_caret(const std::vector<Row>& rows) const {
    const auto next =
        std::find_if(rows.begin(), rows.end(), [this](const Row& row) { return row.from > caret_at_; });
    // The first row begins at 0, never beyond the caret, so there is always a row before `next`.
    return static_cast<std::size_t>(next - rows.begin()) - 1;
}
