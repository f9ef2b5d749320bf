#include "screens/shell/toasts.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <tuple>

#include "base/text.h"
#include "engine/animation.h"
#include "engine/frames.h"
#include "engine/keyboard.h"
#include "engine/scroll_area.h"
#include "engine/text_field.h"
#include "kit/ui.h"
#include "screens/shell/overlap.h"
#include "screens/shell/window_layer.h"

namespace {

constexpr int LAYER_OF_TOASTS = 10;
constexpr std::size_t MOST = 2;
constexpr double WIDTH = 720, TOP = 74, GAP = 6;
constexpr double REPEATED_AFTER = 1.5, STAYS = 3.2, LEAVES = 0.2;
constexpr double TALLEST_BANNER = 0.3;  ///< of the screen's height: more is still being laid out

void leave(Control& toast) {
    toast.item().set_pivot(toast.size() / 2);
    toast.animate(Animation()
                      .change(
                          1, 0, LEAVES,
                          [&toast](double k) {
                              toast.item().set_scale(Vec2{1, k});
                          },
                          Ease::QUAD_IN)
                      .call([&toast] { toast.remove(); }));
}

/// What a scrolled list shows of it.
Rect seen_part(const Control& control) {
    Rect seen = control.on_canvas();
    for (const Control* above = control.parent(); above; above = above->parent())
        if (dynamic_cast<const ScrollArea*>(above)) seen = common_part(seen, above->on_canvas());
    return seen;
}

template <class C>
std::vector<Rect> seen_parts(const std::vector<C*>& controls) {
    std::vector<Rect> parts;
    for (const C* const control : controls)
        if (control->Control::shown()) parts.push_back(seen_part(*control));
    std::erase_if(parts, &Rect::empty);
    return parts;
}

}  // namespace

double toast_layout::below(const std::vector<Rect>& banners, Vec2 screen, double height) {
    double top = TOP;
    for (const Rect& banner : banners)
        if (banner.height() <= TALLEST_BANNER * screen.y) top = std::max(top, banner.bottom + GAP);
    return std::min(top, screen.y - height - GAP);
}

double toast_layout::left(double screen, double width) {
    return std::max(0.0, std::min((screen - WIDTH) / 2, screen - width - GAP));
}

double toast_layout::at_window(const Rect& window, const std::vector<Rect>& buttons,
                               const std::vector<Rect>& texts, Vec2 screen, Vec2 size) {
    constexpr double BELOW = 4, FREE = 100, INSIDE = 22;
    constexpr int ROWS = 3;  // of buttons that it may climb over
    if (window.bottom + BELOW + size.y <= screen.y - FREE) return window.bottom + BELOW;
    const auto at = [&](double top) { return Rect::sized(left(screen.x, size.x), top, size.x, size.y); };
    const double foot = std::min(window.bottom, screen.y) - size.y - INSIDE;
    double top = foot;
    for (int climbed = 0;; ++climbed) {
        double highest = screen.y;
        for (const Rect& button : buttons)
            if (button.overlaps(at(top)) && button.overlaps(window)) highest = std::min(highest, button.top);
        if (highest == screen.y) return top;
        if (climbed == ROWS) break;
        top = std::max(window.top, highest - size.y - GAP);
    }

    // The best place is beside something: at a distance, or where that is missing right at its edge.
    std::tuple best{std::numeric_limits<std::ptrdiff_t>::max(), 0.0, 0.0, 0.0};
    const auto look_at = [&](double wanted, double gap) {
        const double place = math::clamp(wanted, 0, screen.y - size.y);
        const Rect box = at(place);
        double text = 0;
        for (const Rect& one : texts) text += overlap(box, one);
        const std::tuple cost{
            std::ranges::count_if(buttons, [&](const Rect& one) { return one.overlaps(box); }), text,
            GAP - gap, std::abs(place - foot)};
        if (cost < best) best = cost, top = place;
    };
    for (const auto* const all : {&buttons, &texts})
        for (const Rect& one : *all)
            for (const double gap : {GAP, 0.0}) {
                look_at(one.top - gap - size.y, gap);
                look_at(one.bottom + gap, gap);
            }
    return top;
}

std::unique_ptr<Panel> toast_panel(const std::string& text) {
    auto panel = std::make_unique<Panel>(UI::box({0.04F, 0.08F, 0.17F}, UI::EDGE, 12, 2));
    panel->set_input(Control::Input::IGNORE);
    panel->add(UI::label(text, 22)).set_text_align(Align::CENTER, Align::CENTER);
    return panel;
}

Toasts::Toasts(Controls& controls, Shell& shell)
    : shell_(shell), layer_(controls.add_layer(LAYER_OF_TOASTS)), box_(layer_.add<Column>(GAP)) {
    layer_.every(0, [this] { place(); });
}

void Toasts::show(const Toast& toast) {
    if (text::trim(toast.text).empty() || hushed(toast.about)) return;
    if (std::ranges::any_of(told_elsewhere_, [&toast](const auto& told) { return told(toast); })) return;
    if (toast.about == Toast::About::hero_level && fight_is_open()) return held_.push_back(toast);
    const double now = frames::now();
    std::erase_if(said_, [now](const Said& last) { return last.at + REPEATED_AFTER <= now; });
    if (std::ranges::find(said_, toast.text, &Said::text) != said_.end()) return;
    said_.push_back({toast.text, now});

    Panel& panel = box_.add(toast_panel(toast.text));
    if (const double widest = layer_.size().x - 2 * GAP; panel.needed_width() > widest) {
        for (Label* const words : panel.all<Label>()) words->set_fit(Label::Fit::WRAPPED);
        panel.set_min_size({widest, 0});
    }
    panel.after(STAYS, [&panel] { leave(panel); });
    shown_.push_back({panel, toast.about});
    while (box_.children().size() > MOST) box_.children().front()->remove();
    place();
}

void Toasts::hush(std::vector<Toast::About> things, double seconds) {
    hushed_things_ = std::move(things);
    hushed_until_ = frames::now() + seconds;
    for (const Shown& toast : shown_)
        if (toast.panel && hushed(toast.about)) toast.panel->remove();
}

bool Toasts::hushed(Toast::About about) const {
    return frames::now() < hushed_until_ && std::ranges::find(hushed_things_, about) != hushed_things_.end();
}

void Toasts::place() {
    if (!held_.empty() && !fight_is_open())
        for (const Toast& toast : std::exchange(held_, {})) show(toast);
    std::erase_if(shown_, [](const Shown& toast) { return !toast.panel; });
    if (shown_.empty()) return;
    const Vec2 screen = layer_.size() - Vec2{0, keyboard_height(layer_.controls()->canvas())};
    const double width = std::max(WIDTH, box_.needed_width()), left = toast_layout::left(screen.x, width);
    const double height = box_.needed_height(width);
    double top = 0;
    if (Control* const window = shell_.windows.window()) {
        std::vector<Rect> buttons = seen_parts(shell_.windows.buttons());
        std::ranges::copy(seen_parts(window->all<TextField>()), std::back_inserter(buttons));
        top = toast_layout::at_window(window->on_canvas(), buttons, seen_parts(window->all<Label>()), screen,
                                      {width, height});
    } else {
        std::vector<Rect> above;
        for (const Handle<Control>& banner : banners_)
            if (banner && banner->shown()) above.push_back(banner->on_canvas());
        top = toast_layout::below(above, screen, height);
    }
    box_.place(Control::TOP_LEFT, {left, top, left + width, top});
}
