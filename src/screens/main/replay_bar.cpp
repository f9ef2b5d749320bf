#include "screens/main/replay_bar.h"

#include "base/format.h"
#include "kit/ui.h"
#include "screens/windows/army/list.h"

namespace {

constexpr int DEPTH = 10;
constexpr double TOP = 140;

}  // namespace

ReplayBar::ReplayBar(Controls& controls, Shell& shell, KingdomMap& map)
    : shell_(shell), map_(map), layer_(controls.add_layer(DEPTH)) {
    Panel& panel = layer_.add<Panel>(UI::box({0.06F, 0.12F, 0.26F, 0.95F}, Colour::hex("bfe0ff"), 12, 2, 8));
    panel.place(Control::TOP_CENTER, {0, TOP, 0, TOP});
    panel.set_growth(Align::CENTER, Align::BEGIN);
    Row& row = panel.add<Row>(14);
    text_ = &row.add(UI::label("", 22, WHITE));
    row.add(UI::yellow_button(
        "Выйти",
        [this] {
            const auto replay = this->map_.replay();
            this->map_.end_replay();
            if (replay) this->shell_.windows.open(window::report, replay->report);
        },
        21));
    layer_.every(0, [this] { pass(); });
    pass();
}

void ReplayBar::pass() {
    const std::optional<KingdomMap::Replay> replay = map_.replay();
    layer_.set_visible(replay && !shell_.windows.is_open());
    if (replay)
        text_->set_text(
            text::filled("▶ ПОВТОР БОЯ · %s · %d из %d с", replay->target, replay->second, replay->last));
}
