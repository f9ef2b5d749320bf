#include "screens/hud/view_switch.h"

#include <array>

#include "game/city/buildings.h"
#include "kit/ui.h"
#include "mapview/kingdom_map.h"
#include "screens/shell/outlook.h"

namespace {

constexpr double SIZE = 128, FROM_LEFT = 14, TOP = 168;
constexpr std::array ZOOM_NAMES{"Окрестности", "Область", "Королевство"};

}  // namespace

ViewSwitch::ViewSwitch(Control& root, Shell& shell)
    : shell(shell),
      turn(&root.add(UI::menu_button(
          "map", "Карта", [this] { press(); }, SIZE))) {
    turn->set_name("switch_btn");
    turn->place(Control::BOTTOM_LEFT, {FROM_LEFT, -TOP, FROM_LEFT, -TOP});
    turn->button().set_halo(true);
    add_disc();
    add_zoom(root);
    zoomed = shell.map.zoom_level_changed.connect([this](int level) {
        if (level >= KingdomMap::WHOLE) this->shell.map.deselect();
        refresh();
    });
}

/// Behind the town hall, which would be lost on the map.
void ViewSwitch::add_disc() {
    constexpr double DISC = 120, AT = (SIZE - DISC) / 2;
    disc = &turn->button().add(UI::spacer(DISC, DISC));
    disc->set_position({AT, AT});
    disc->set_drawing([](Item& item, Vec2 size) {
        Box look;
        look.fill = Colour::hex("16233f", 0.94F);
        look.border = Colour::hex("d9b25a");
        look.border_width = Sides(5);
        look.radius = Box::Corners(size.x / 2);
        look.shadow = BLACK.with_alpha(0.45F);
        look.shadow_size = 8;
        item.draw_box({0, 0, size.x, size.y}, look);
    });
    disc->move_to(0);
}

void ViewSwitch::add_zoom(Control& root) {
    Column& column = root.add<Column>(8);
    column.set_name("zoom_box");
    column.place(Control::BOTTOM_LEFT, {44, -330, 44, -176});
    zoom = &column;
    const auto add = [&](const char* name, const char* sign, int dir) {
        Button& button = column.add(UI::button(
            sign, [this, dir] { shell.map.step_zoom(dir); }, 34, 70));
        button.set_name(name);
        button.set_min_size({70, 64});
        button.set_halo(true);
    };
    add("zoom_in", "+", 1);
    add("zoom_out", "−", -1);
    zoom_label = &column.add(UI::outlined("", 18));
    zoom_label->set_text_align(Align::CENTER, Align::BEGIN);
}

void ViewSwitch::refresh() {
    const bool on_map = shell.outlook.on_map();
    turn->button().image().set_texture(on_map ? UI::building_tex(shell.game.race, rules::TOWN_HALL)
                                              : UI::tex("assets/sprites/ui/m_map.png"));
    turn->caption().set_text(on_map ? "Город" : "Карта");
    disc->set_visible(on_map);
    zoom->set_visible(on_map);
    zoom_label->set_text(
        ZOOM_NAMES[static_cast<std::size_t>(std::clamp(shell.map.zoom_level(), 0, KingdomMap::WHOLE))]);
}

void ViewSwitch::press() {
    if (shell.outlook.on_map()) return shell.outlook.show(View::city);
    shell.guide.focus_map(shell.game.home_pos());
}
