#include "screens/hud/race_intro.h"

#include "base/format.h"
#include "base/text.h"
#include "content/data.h"
#include "content/heroes.h"
#include "content/races.h"
#include "engine/animation.h"
#include "engine/text_layout.h"
#include "kit/ui.h"
#include "screens/hud/stories.h"
#include "screens/shell/safe_area.h"
#include "screens/shell/toasts.h"

namespace {

constexpr int DEPTH = 9;
constexpr double TEXT = 840;

void add_pictures(Control& layer, const std::string& race) {
    Image& ground =
        layer.add<Image>(UI::backdrop("assets/sprites/bg/city_bg_" + race + ".jpg"), Image::Fit::COVER);
    ground.place(Control::FULL);
    ground.item().set_tint({0.5F, 0.48F, 0.5F});
    layer.add<Image>(UI::backdrop("assets/sprites/races/race_" + race + ".jpg"), Image::Fit::COVER)
        .place(Control::TOP_LEFT, {40, 60, 600, 860});
}

}  // namespace

RaceIntro::~RaceIntro() {
    if (layer_) layer_->remove();
}

void RaceIntro::show(Race of) {
    if (!intro_lines(of)) return;
    if (layer_) layer_->remove();
    race_ = of;
    line_ = 0;
    Control& screen = shell_.hud.controls()->add_layer(DEPTH);
    layer_ = screen;
    screen.add_tag("splash");
    Control& ground = screen.add<Control>();
    ground.place(Control::FULL);
    ground.on_tap = [this] { next(); };
    add_pictures(screen, std::string(name_of(race_)));

    Panel& panel = screen.add<Panel>(UI::box({0.04F, 0.07F, 0.15F, 0.94F}, UI::GOLD, 16, 3, 28));
    panel.set_input(Control::Input::IGNORE);
    panel.set_min_size({900, 260});
    panel.set_position({640, 420});
    Column& column = panel.add<Column>(12);
    const Hero* const mentor = data().hero(data().races[race_].start_hero);
    column.add(UI::outlined(mentor ? mentor->name : "", 30, UI::GOLD));
    story_ = &column.add(UI::label("", 28, UI::CREAM, true));
    story_->set_name("story");
    story_->set_min_size({TEXT, 0});
    hint_ = &column.add(UI::label("", 18, UI::DIM));

    Button& skip = screen.add(UI::button(
        "Пропустить", [this] { end(); }, 22, 200));
    skip.set_name("skip_intro");
    skip.place(Control::TOP_RIGHT, {-240, 30, -40, 30});
    next();
}

/// Letter by letter, each in its final place.
void RaceIntro::next() {
    constexpr double SECONDS = 0.8;
    const auto& lines = *intro_lines(race_);
    if (line_ == lines.size()) return end();
    const TextLook look = story_->look();
    const std::vector<std::string> rows = text_layout::wrap(look.font, lines[line_++], look.size, TEXT);
    hint_->set_text(text::filled("%d / %d · коснитесь, чтобы продолжить", line_, lines.size()));
    story_->set_min_size({TEXT, static_cast<double>(rows.size()) * look.line_height()});
    const auto show = [this, text = text::join(rows, "\n"), now = line_](double share) {
        if (line_ == now) story_->set_text(std::string(text_layout::shown(text, share)));
    };
    story_->animate(Animation().change(0, 1, SECONDS, show));
}

void RaceIntro::end() {
    layer_->remove();
    layer_ = {};
    shell_.toasts.show(first_hint(race_));
}
