/*
 * Turns pointer events into presses and draws a caption, with an icon beside it, in the look of
 * the current state. `handle` and `let_go` track the hold and lead to `press`; the setters store a
 * value and ask for a new layout, or just a redraw where sizes can't change. Measuring and drawing
 * share `look`, `lines` and `icon_room`. Sizes come from the normal state's style, so that a
 * button keeps its size when it is hovered, pressed or disabled.
 */
#include "engine/button.h"

#include "engine/controls.h"
#include "engine/frames.h"
#include "engine/text_layout.h"

namespace {

constexpr double ICON_GAP = 6;
/// What is longer breaks its lines, so that a button leaves others their room whatever it says.
constexpr double LONGEST_LINE = 480;
/// The room for a caption is what is left of a width to which its own was added.
constexpr double ROUNDING = 0.01;

std::size_t number(ButtonState state) { return static_cast<std::size_t>(state); }

}  // namespace

Button::Button(std::string text) : own_text_(std::move(text)) { set_input(Input::TAKE); }

void Button::entered() { controls()->button_added(*this); }

// Works outside a tree as well, where `controls()` is null; `on_press` still runs then.
void Button::press() {
    if (!is_enabled_) return;
    if (controls()) controls()->button_pressed(*this);
    on_press();
}

void Button::set_enabled(bool enabled) {
    if (is_enabled_ == enabled) return;
    is_enabled_ = enabled;
    redraw();
}

// Disabled goes before all else. A held button whose pointer has moved away no longer looks
// pressed, though the hold goes on.
ButtonState Button::state() const {
    if (!is_enabled_) return State::DISABLED;
    if (is_held_ && is_over_) return State::PRESSED;
    return is_hovered_ ? State::HOVERED : State::NORMAL;
}

double Button::held_for() const { return (is_held_ ? frames::now() : until_) - since_; }

// Takes each pointer event, even one it does nothing with, and leaves the rest to others.
bool Button::handle(const InputEvent& event) {
    using Kind = InputEvent::Kind;
    if (!event.pointer()) return false;
    if (event.tap_press() && is_enabled_) {
        is_held_ = is_over_ = true;
        since_ = frames::now();
        redraw();
        on_down();
    }
    // What holds a button never takes its taps for its own, even when it is disabled.
    if (!is_held_ || event.source != InputEvent::Source::MOUSE) return true;
    // Events get here during a hold and from the MOUSE source. A cancel counts as off the button,
    // so it ends the hold without a press.
    const bool over = event.kind != Kind::CANCEL && meets(event.position);
    if (event.kind == Kind::MOVE && over != is_over_) {
        is_over_ = over;
        redraw();
    }
    if (event.kind == Kind::RELEASE || event.kind == Kind::CANCEL) let_go(over);
    return true;
}

// The time and the flags are set before any callback, so `on_press` finds the button released and
// `held_for` complete: down at 10.0 and up at 10.6 gives 0.6.
void Button::let_go(bool pressed) {
    until_ = frames::now();
    is_held_ = is_over_ = false;
    redraw();
    on_up();
    // `on_up` may have taken the button out of its tree; then no press follows.
    if (pressed && controls()) press();
}

void Button::mouse_over(std::optional<Vec2> point) {
    // Just entering and leaving matter, so moves within the button cause no redraw.
    if (is_hovered_ == point.has_value()) return;
    is_hovered_ = point.has_value();
    redraw();
}

void Button::set_text(std::string text) {
    if (own_text_ == text) return;
    own_text_ = std::move(text);
    resized();
}

void Button::set_icon(Texture new_icon, Vec2 size) {
    icon_ = std::move(new_icon);
    icon_size_ = size;
    reading_ = wait_for_icon();
}

// The size of a picture counts in the layout, so this looks again each frame until loading is over
// and then has the button measured anew.
Task<> Button::wait_for_icon() {
    while (icon_.state() == Texture::State::LOADING) co_await frames::next();
    resized();
}

void Button::set_max_width(double width) {
    max_width_ = width;
    resized();
}

void Button::set_font_size(double size) {
    own_look_.size = size;
    resized();
}

void Button::set_text_colour(State state, const Colour& colour) {
    colours_[number(state)] = colour;
    redraw();
}

void Button::set_outline(const Colour& colour, double width) {
    own_look_.outline = colour;
    own_look_.outline_width = width;
    redraw();
}

// A size from `set_font_size` stays.
void Button::reset_text_look() {
    colours_ = {};
    own_look_.outline.reset();
    own_look_.outline_width.reset();
    redraw();
}

void Button::set_style(State state, Style style) {
    styles_[number(state)] = std::make_shared<const Style>(std::move(style));
    resized();
}

void Button::set_style(Style style) {
    // All states share one Style, which is const; setting a single state later replaces just that
    // state's pointer.
    styles_.fill(std::make_shared<const Style>(std::move(style)));
    resized();
}

// The reference can point into this button's own style, so don't keep it across a `set_style`.
const Style& Button::style(State state) const {
    const auto& own = styles_[number(state)];
    return own ? *own : theme().button.styles[number(state)];
}

// Builds up in layers: the theme's text, the theme's outline for buttons, what this button sets
// itself, and last the colour of the state.
TextLook Button::look(State state) const {
    const Theme& themed = theme();
    TextLook letters = themed.text;
    letters.outline = themed.button.outline;
    letters.outline_width = themed.button.outline_width;
    letters = own_look_.over(letters);
    letters.colour = colours_[number(state)].value_or(themed.button.text[number(state)]);
    // A largest width of 200 with 10 of padding on both sides leaves 180; a caption of 240 is then
    // drawn at 0.75 of its size. One that fits is never enlarged. An empty caption has no width to
    // divide by.
    if (max_width_ && !own_text_.empty()) {
        const Sides& padding = style(State::NORMAL).padding;
        const double room = *max_width_ - padding.left - padding.right - icon_room();
        letters.size *= std::min(1.0, room / letters.width(own_text_));
    }
    return letters;
}

/// The size in which the icon is drawn.
Vec2 Button::icon_area() const {
    if (!icon_) return {};
    const Vec2 whole = icon_.size();
    // The smaller ratio keeps the proportions: 64 by 32 in a room of 24 by 24 becomes 24 by 12.
    return whole * std::min(icon_size_.x / whole.x, icon_size_.y / whole.y);
}

// The gap counts just when there is a caption to keep away from.
double Button::icon_room() const { return icon_ ? icon_area().x + (own_text_.empty() ? 0 : ICON_GAP) : 0; }

// Breaks lines by the normal look, so that the caption doesn't rearrange itself when the state
// changes.
std::vector<std::string> Button::lines(double width) const {
    const TextLook letters = look(State::NORMAL);
    const Sides& padding = style(State::NORMAL).padding;
    const double room = width - padding.left - padding.right - icon_room();
    if (letters.width(own_text_) <= room + ROUNDING) return {own_text_};
    return text_layout::wrap(letters.font, own_text_, letters.size, room);
}

double Button::content_width() const {
    const Sides& padding = style(State::NORMAL).padding;
    // A caption of 700 asks for 480, and `lines` then breaks it to fit. Children lie over the
    // caption, so the widest counts, not the sum.
    double width = icon_room() + std::min(look(State::NORMAL).width(own_text_), LONGEST_LINE);
    for (const auto& child : children())
        if (child->visible() && !child->placed()) width = std::max(width, child->needed_width());
    return padding.left + width + padding.right;
}

double Button::content_height(double width) const {
    const Sides& padding = style(State::NORMAL).padding;
    // The height depends on the width, because a narrower button breaks its caption into more
    // lines.
    const double text = static_cast<double>(lines(width).size()) * look(State::NORMAL).line_height();
    double height = std::max(icon_area().y, text);
    for (const auto& child : children())
        if (child->visible() && !child->placed())
            height = std::max(height, child->height_in(width - padding.left - padding.right));
    return padding.top + height + padding.bottom;
}

void Button::arrange(Vec2 size) {
    const Sides& padding = style(State::NORMAL).padding;
    const Rect room{padding.left, padding.top, size.x - padding.right, size.y - padding.bottom};
    for (const auto& child : children()) {
        if (!child->visible()) continue;
        // Placed children refer to the whole button, the others to the room inside the padding.
        child->placed() ? put_placed(*child, size) : put_aligned(*child, room);
    }
}

void Button::draw(Item& item, Vec2 size) {
    const Style& behind = style(state());
    behind.draw(item, {0, 0, size.x, size.y});

    const TextLook letters = look(state());
    const std::vector<std::string> texts = lines(size.x);
    double width = 0;
    for (const std::string& line : texts) width = std::max(width, letters.width(line));
    const Sides& padding = behind.padding;
    const Vec2 picture = icon_area();
    // Icon and caption are centred as one block. In a width of 200 with 10 of padding on both
    // sides, an icon room of 30 and a caption of 90, `left` is 40 and the text runs from 70 to
    // 160.
    const double middle = (padding.top + size.y - padding.bottom) / 2, length = icon_room() + width;
    const double left = (padding.left + size.x - padding.right - length) / 2;
    item.draw_texture_rect(icon_, Rect::sized(left, middle - picture.y / 2, picture.x, picture.y));

    const double height = letters.line_height();
    double top = middle - height * static_cast<double>(texts.size()) / 2;
    for (const std::string& line : texts) {
        letters.draw(item, {left + icon_room(), top, left + length, top + height}, line, Item::Align::CENTER);
        top += height;
    }
}

ImageButton::ImageButton(Texture texture, Image::Fit fit) : picture_(&add<Image>(std::move(texture), fit)) {
    // The picture covers the whole button and, being placed, asks for no room.
    picture_->place(FULL);
}
