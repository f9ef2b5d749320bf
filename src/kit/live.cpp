/*
 * Turns widgets with fixed content into ones that ask a function for it. Each builder makes or
 * takes a plain widget and hands it to one helper, which fills it at once and then repeats the
 * same function from the widget's own frame callback. The slider goes the other way and writes the
 * player's choice into the caller's variable.
 */
#include "kit/live.h"

#include "kit/buttons.h"
#include "kit/containers.h"
#include "kit/costs.h"
#include "kit/labels.h"

namespace {

/// Asks now, and before each frame in which the control is seen.
template <class C, class Change>
std::unique_ptr<C> live(std::unique_ptr<C> made, Change change) {
    // The control stays where it is when the pointer to it is returned, so the callback can keep
    // this reference.
    C& control = *made;
    change(control);
    control.every(0, [&control, change = std::move(change)]() mutable {
        if (control.shown()) change(control);
    });
    return made;
}

}  // namespace

std::unique_ptr<Label> UI::label(Ask<std::string> text, double size, const Colour& color, bool wrap) {
    return live(label(std::string(), size, color, wrap),
                [text = std::move(text)](Label& label) { label.set_text(text()); });
}

std::unique_ptr<ProgressBar> UI::bar(Ask<double> share, double w, double h, const Colour& color) {
    return live(bar(0, 1, w, h, color),
                [share = std::move(share)](ProgressBar& bar) { bar.set_value(share()); });
}

std::unique_ptr<Row> UI::cost_row(Ask<Resources> cost, const Resources& stock, double size) {
    using Shown = std::pair<Resources, Resources>;
    return live(hbox(),
                [cost = std::move(cost), &stock, size, last = std::optional<Shown>()](Row& row) mutable {
                    const Shown now{cost(), stock};
                    // The row is rebuilt only when the cost or the stock differs from last time.
                    // `last` starts empty, so the first call fills the row.
                    if (last == now) return;
                    last = now;
                    row.clear();
                    row.add(cost_row(now.first, stock, size));
                });
}

std::unique_ptr<Button> UI::titled(std::unique_ptr<Button> b, Ask<std::string> text) {
    return live(std::move(b), [text = std::move(text)](Button& button) { button.set_text(text()); });
}

std::unique_ptr<Button> UI::why(std::unique_ptr<Button> b, Ask<std::string> reason) {
    return live(std::move(b), [reason = std::move(reason)](Button& button) { why(button, reason()); });
}

std::unique_ptr<Slider> UI::slider(int& value, int from, int to) {
    auto made = std::make_unique<Slider>();
    made->set_range(from, to);
    // The caller's number is pulled into the range at once. std::clamp needs its bounds in order,
    // so with `from` 1 and `to` 0 the upper bound becomes 1 and the value 1.
    value = std::clamp(value, from, std::max(from, to));
    made->set_value(value);
    made->on_change = [&value](double chosen) { value = static_cast<int>(chosen); };
    return made;
}
