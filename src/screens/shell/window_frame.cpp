#include "screens/shell/window_frame.h"

#include <algorithm>
#include <cmath>

#include "base/text.h"
#include "engine/animation.h"
#include "engine/frames.h"
#include "kit/buttons.h"
#include "kit/labels.h"
#include "kit/sprites.h"
#include "kit/styles.h"

namespace {

constexpr double MOST_WIDTH = 1500, BESIDE = 160, ABOVE_AND_BELOW = 150, LEAST_HEIGHT = 480;
constexpr double LOWERED = 30;  ///< the title stands out above the frame
constexpr Sides INNER{40, 62, 40, 30}, CONTENT{6, 6, 14, 0};
constexpr Sides CARD_INNER{16, 14, 8, 14};
constexpr double CARD_WIDEST = 900, CARD_BESIDE = 10, CARD_ABOVE_AND_BELOW = 100;
constexpr double SPARE = 44;  ///< for the ornament at the bottom
constexpr double WIN_PIN_H = 84, WIN_PIN_BOTTOM = 44, PIN_BESIDE = 56;
constexpr double FOOTER = WIN_PIN_H + WIN_PIN_BOTTOM - 18;

constexpr double TITLE_SIZE = 34, LONG_TITLE_SIZE = 22, LEAST_TITLE_SIZE = 18, TITLE_LENGTH = 20;
constexpr double RIBBON_PADDING = 2 * 70 + 24, LEAST_RIBBON = 560, MOST_RIBBON = 760;

}  // namespace

double window_layout::room(Vec2 screen) {
    return screen.y - ABOVE_AND_BELOW - INNER.top - INNER.bottom - CONTENT.top;
}

double window_layout::width(Vec2 screen, const std::optional<Vec2>& compact) {
    return std::min(screen.x - BESIDE, compact ? compact->x : MOST_WIDTH);
}

Rect window_layout::place(Vec2 screen, double content, bool footer, const std::optional<Vec2>& compact) {
    const double most = screen.y - ABOVE_AND_BELOW;
    const double least = std::min(compact ? compact->y : LEAST_HEIGHT, most);
    const double needed = content + INNER.top + INNER.bottom + SPARE + (footer ? FOOTER : 0);
    const double w = width(screen, compact), h = std::clamp(needed, least, most);
    return Rect::sized((screen.x - w) / 2, (screen.y - (compact ? h : most)) / 2 + LOWERED, w, h);
}

WindowFrame::WindowFrame() : dim_(&add<Control>()), frame_(&add(UI::frame_panel())) {
    set_input(Input::TAKE);
    dim_->set_drawing([](Item& item, Vec2 size) {
        item.draw_rect({0, 0, size.x, size.y}, BLACK.with_alpha(0.6F));
    });
    dim_->on_tap = [this](Vec2 at) { on_beside(at); };
    card_back_ = &frame_->add<Panel>(UI::box(Colour{0.04F, 0.08F, 0.17F, 0.96F}, UI::EDGE, 14, 2, 12));
    card_back_->place(FULL);
    card_back_->set_visible(false);
    inner_ = &frame_->add<Margins>(INNER);
    inner_->place(FULL);
    scrolled_ = &inner_->add<ScrollArea>();
    held_ = &scrolled_->add<Margins>(CONTENT);
    pinned_ = &frame_->add<Margins>();
    pinned_->place(BOTTOM, {PIN_BESIDE, -WIN_PIN_BOTTOM - WIN_PIN_H, -PIN_BESIDE, -WIN_PIN_BOTTOM});
    pinned_->set_visible(false);
    ribbon_ = &frame_->add(UI::ribbon("", LEAST_RIBBON));
    ribbon_->set_name("title");

    auto& button = frame_->add<RoundButton>(UI::tex("assets/sprites/ui/dot.png"));
    closing_ = &button;
    button.set_name("close");
    button.set_halo(true);
    button.place(TOP_RIGHT, {-50, -22, 22, 50});
    button.on_press = [this] { on_close(); };
    Label& sign = button.add(UI::outlined("✕", 30, WHITE));
    sign.set_text_align(Align::CENTER, Align::CENTER);
    sign.place(FULL);
}

void WindowFrame::set_title(const std::string& title) {
    const Font font = UI::font_title;
    double size =
        std::clamp(std::floor(TITLE_SIZE * TITLE_LENGTH / std::max(TITLE_LENGTH, 1.0 * text::length(title))),
                   LONG_TITLE_SIZE, TITLE_SIZE);
    const auto needed = [&] { return font.width(title, size) + RIBBON_PADDING; };
    while (size > LEAST_TITLE_SIZE && needed() > MOST_RIBBON) --size;
    ribbon_->label().set_text(title);
    ribbon_->label().set_font_size(size);
    const double half = std::clamp(std::ceil(needed() / 2), LEAST_RIBBON / 2, MOST_RIBBON / 2);
    ribbon_->place(TOP_CENTER, {-half, -46, half, 50});
}

void WindowFrame::set_compact(std::optional<Vec2> size) {
    compact_ = size;
    resized();
}

void WindowFrame::set_card(std::optional<CardLook> look) {
    card_ = std::move(look);
    dim_->item().set_own_tint(card_ ? CLEAR : WHITE);
    frame_->item().set_own_tint(card_ ? CLEAR : WHITE);
    card_back_->set_visible(is_card());
    closing_->set_visible(!is_card());
    ribbon_->set_visible(!is_card());
    resized();
}

void WindowFrame::set_footer(std::unique_ptr<Control> footer) {
    Sides margins = card_ ? CARD_INNER : INNER;
    if (footer) margins.bottom += FOOTER;
    inner_->set_margins(margins);
    pinned_->clear();
    pinned_->set_visible(footer != nullptr);
    if (footer) pinned_->add(std::move(footer));
    resized();
}

void WindowFrame::wait_for_fingers() { opened_at_ = frames::now(); }

bool WindowFrame::takes_fingers() const {
    constexpr double WAITS = 0.3;
    return frames::now() >= opened_at_ + WAITS;
}

void WindowFrame::pop_in() {
    constexpr double FROM = 0.92, GROWS = 0.16, APPEARS = 0.12;
    Item& whole = item();
    Item& window = frame_->item();
    window.set_pivot(frame_->size() / 2);
    const auto grow = [&window](double scale) { window.set_scale(scale); };
    const auto appear = [&whole](double alpha) {
        whole.set_tint(WHITE.with_alpha(static_cast<float>(alpha)));
    };
    grow(FROM), appear(0);
    animate(Animation().change(FROM, 1, GROWS, grow, Ease::BACK_OUT).beside(0, 1, APPEARS, appear));
}

void WindowFrame::arrange(Vec2 size) {
    if (card_) {
        const double beside = CARD_INNER.left + CARD_INNER.right;
        const double width = std::min({std::max(card_->least_width, held_->needed_width() + beside),
                                       CARD_WIDEST, size.x - 2 * CARD_BESIDE});
        const double height =
            std::min(std::ceil(held_->height_in(width - beside)) + CARD_INNER.top + CARD_INNER.bottom,
                     size.y - CARD_ABOVE_AND_BELOW);
        const Vec2 at = card_->place({width, height}, size);
        put(*dim_, {0, 0, size.x, size.y});
        put(*frame_, Rect::sized(at.x, at.y, width, height));
        return;
    }
    const double room = window_layout::width(size, compact_) - INNER.left - INNER.right;
    put(*dim_, {0, 0, size.x, size.y});
    put(*frame_, window_layout::place(size, held_->height_in(room), pinned_->visible(), compact_));
}
