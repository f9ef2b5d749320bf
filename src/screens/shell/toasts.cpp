#include "screens/shell/toasts.h"

#include <algorithm>

#include "base/text.h"
#include "engine/animation.h"
#include "engine/frames.h"
#include "kit/ui.h"

namespace {

constexpr int DEPTH = 10;
constexpr std::size_t MOST = 2;
constexpr double WIDTH = 720, TOP = 74;
constexpr double REPEATED_AFTER = 1.5, STAYS = 3.2, LEAVES = 0.2;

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

}  // namespace

Toasts::Toasts(Controls& controls) : layer(controls.add_layer(DEPTH)), box(layer.add<Column>(6)) {
    box.place(Control::TOP_CENTER, {-WIDTH / 2, TOP, WIDTH / 2, TOP});
}

void Toasts::show(const Toast& shown) {
    const std::string& text = shown.text;
    if (text::trim(text).empty()) return;
    const double now = frames::now();
    std::erase_if(last, [now](const Shown& shown) { return shown.at + REPEATED_AFTER <= now; });
    if (std::ranges::find(last, text, &Shown::text) != last.end()) return;
    last.push_back({text, now});

    Panel& toast = box.add<Panel>(UI::box({0.04F, 0.08F, 0.17F}, UI::EDGE, 12, 2));
    toast.set_input(Control::Input::IGNORE);
    Label& label = toast.add(UI::label(text, 22));
    label.set_text_align(Align::CENTER, Align::CENTER);
    while (box.children().size() > MOST) box.children().front()->remove();
    toast.after(STAYS, [&toast] { leave(toast); });
}
