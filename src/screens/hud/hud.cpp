#include "screens/hud/hud.h"

#include "engine/frames.h"
#include "mapview/kingdom_map.h"
#include "net/net.h"
#include "screens/shell/outlook.h"
#include "screens/shell/safe_area.h"

namespace {

constexpr double REFRESH_EVERY = 0.5;  // seconds: much of it goes by the clock

/// Keeps the numbers readable over a bright sky.
Control& add_shade(Control& layer) {
    constexpr double HEIGHT = 110;
    Control& shade = layer.add<Control>();
    shade.place(Control::TOP, {0, 0, 0, HEIGHT});
    shade.set_drawing([](Item& item, Vec2 size) {
        const Colour dark = BLACK.with_alpha(0.55F);
        const Vec2 corners[] = {{0, 0}, {size.x, 0}, size, {0, 0}, size, {0, size.y}};
        const Colour colours[] = {dark, dark, CLEAR, dark, CLEAR, CLEAR};
        item.draw_triangles(corners, colours);
    });
    return shade;
}

}  // namespace

Hud::Hud(Control& layer, Shell& shell)
    : shell(shell),
      ruler((add_shade(layer).move_to(1), shell.hud), shell),
      top(shell.hud, shell),
      plaque(shell.hud, shell),
      arrow(shell.hud, shell, plaque.box()),
      view_switch(shell.hud, shell),
      sections(shell.hud, shell),
      chat(shell.hud, shell) {
    connections.push_back(shell.outlook.switched.connect([this] { view_switch.refresh(); }));
    connections.push_back(shell.hud.size_changed().connect([this] { arrange(); }));
}

void Hud::start() { arrow.reset(); }

void Hud::pass() {
    if (frames::now() >= next_refresh) refresh();
    plaque.box().set_visible(shell.outlook.is_calm());
    arrow.update();
}

void Hud::refresh() {
    next_refresh = frames::now() + REFRESH_EVERY;
    const HudView& city = shown.look(shell.game, shell.net.fights());
    ruler.refresh(city);
    top.refresh(city);
    plaque.refresh();
    view_switch.refresh();
    sections.refresh();
    chat.refresh();
    arrange();
}

void Hud::arrange() {
    const double sections_from = shell.hud.size().x - sections.from_right();
    chat.keep_left_of(sections_from);
}

std::optional<Rect> Hud::bottom_bar() {
    return sections.row().shown() ? std::optional(sections.row().on_canvas()) : std::nullopt;
}

void Hud::show_screen(View view) { shell.outlook.show(view); }

void Hud::focus_map(Vec2 cell) {
    shell.outlook.show(View::map);
    shell.map.center_on(cell);
}

double Hud::shown_wounded() { return shown.look(shell.game, shell.net.fights()).wounded; }

const QuestTask* Hud::current_quest() const { return rules::current_quest(shell.game); }
