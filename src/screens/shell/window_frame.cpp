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

WindowFrame::WindowFrame() : dim(&add<Control>()), frame(&add(UI::frame_panel())) {
    set_input(Input::TAKE);
    dim->set_drawing([](Item& item, Vec2 size) {
        item.draw_rect({0, 0, size.x, size.y}, BLACK.with_alpha(0.6F));
    });
    dim->on_tap = [this](Vec2 at) { on_beside(at); };
    card_back = &frame->add<Panel>(UI::box(Colour{0.04F, 0.08F, 0.17F, 0.96F}, UI::EDGE, 14, 2, 12));
    card_back->place(FULL);
    card_back->set_visible(false);
    inner = &frame->add<Margins>(INNER);
    inner->place(FULL);
    scrolled = &inner->add<ScrollArea>();
    held = &scrolled->add<Margins>(CONTENT);
    pinned = &frame->add<Margins>();
    pinned->place(BOTTOM, {PIN_BESIDE, -WIN_PIN_BOTTOM - WIN_PIN_H, -PIN_BESIDE, -WIN_PIN_BOTTOM});
    pinned->set_visible(false);
    ribbon = &frame->add(UI::ribbon("", LEAST_RIBBON));
    ribbon->set_name("title");

    auto& button = frame->add<RoundButton>(UI::tex("assets/sprites/ui/dot.png"));
    closing = &button;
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
    ribbon->label().set_text(title);
    ribbon->label().set_font_size(size);
    const double half = std::clamp(std::ceil(needed() / 2), LEAST_RIBBON / 2, MOST_RIBBON / 2);
    ribbon->place(TOP_CENTER, {-half, -46, half, 50});
}

void WindowFrame::set_compact(std::optional<Vec2> size) {
    compact = size;
    resized();
}

void WindowFrame::set_card(std::optional<CardLook> look) {
    card = std::move(look);
    dim->item().set_own_tint(card ? CLEAR : WHITE);
    frame->item().set_own_tint(card ? CLEAR : WHITE);
    card_back->set_visible(is_card());
    closing->set_visible(!is_card());
    ribbon->set_visible(!is_card());
    resized();
}

void WindowFrame::set_footer(std::unique_ptr<Control> footer) {
    Sides margins = card ? CARD_INNER : INNER;
    if (footer) margins.bottom += FOOTER;
    inner->set_margins(margins);
    pinned->clear();
    pinned->set_visible(footer != nullptr);
    if (footer) pinned->add(std::move(footer));
    resized();
}

void WindowFrame::wait_for_fingers() { opened_at = frames::now(); }

bool WindowFrame::takes_fingers() const {
    constexpr double WAITS = 0.3;
    return frames::now() >= opened_at + WAITS;
}

void WindowFrame::pop_in() {
    constexpr double FROM = 0.92, GROWS = 0.16, APPEARS = 0.12;
    Item& whole = item();
    Item& window = frame->item();
    window.set_pivot(frame->size() / 2);
    const auto grow = [&window](double scale) { window.set_scale(scale); };
    const auto appear = [&whole](double alpha) {
        whole.set_tint(WHITE.with_alpha(static_cast<float>(alpha)));
    };
    grow(FROM), appear(0);
    animate(Animation().change(FROM, 1, GROWS, grow, Ease::BACK_OUT).beside(0, 1, APPEARS, appear));
}

void WindowFrame::arrange(Vec2 size) {
    if (card) {
        const double beside = CARD_INNER.left + CARD_INNER.right;
        const double width = std::min({std::max(card->least_width, held->needed_width() + beside),
                                       CARD_WIDEST, size.x - 2 * CARD_BESIDE});
        const double height =
            std::min(std::ceil(held->height_in(width - beside)) + CARD_INNER.top + CARD_INNER.bottom,
                     size.y - CARD_ABOVE_AND_BELOW);
        const Vec2 at = card->place({width, height}, size);
        put(*dim, {0, 0, size.x, size.y});
        put(*frame, Rect::sized(at.x, at.y, width, height));
        return;
    }
    const double room = window_layout::width(size, compact) - INNER.left - INNER.right;
    put(*dim, {0, 0, size.x, size.y});
    put(*frame, window_layout::place(size, held->height_in(room), pinned->visible(), compact));
}
