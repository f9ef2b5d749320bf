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
    : shell_(shell),
      turn_(&root.add(UI::menu_button(
          "map", "", [this] { press(); }, SIZE))) {
    turn_->set_name("switch_btn");
    turn_->place(Control::BOTTOM_LEFT, {FROM_LEFT, -TOP, FROM_LEFT, -TOP});
    turn_->button().set_halo(true);
    add_disc();
    add_zoom(root);
    zoomed_ = shell.map.zoom_level_changed.connect([this](int level) {
        if (level >= KingdomMap::WHOLE) this->shell_.map.deselect();
        refresh();
    });
}

/// Behind the town hall, which would be lost on the map.
void ViewSwitch::add_disc() {
    constexpr double DISC = 120, AT = (SIZE - DISC) / 2;
    disc_ = &turn_->button().add(UI::spacer(DISC, DISC));
    disc_->set_position({AT, AT});
    disc_->set_drawing([](Item& item, Vec2 size) {
        Box look;
        look.fill = Colour::hex("16233f", 0.94F);
        look.border = Colour::hex("d9b25a");
        look.border_width = Sides(5);
        look.radius = Box::Corners(size.x / 2);
        look.shadow = BLACK.with_alpha(0.45F);
        look.shadow_size = 8;
        item.draw_box({0, 0, size.x, size.y}, look);
    });
    disc_->move_to(0);
}

void ViewSwitch::add_zoom(Control& root) {
    Column& column = root.add<Column>(8);
    column.set_name("zoom_box");
    column.place(Control::BOTTOM_LEFT, {44, -330, 44, -176});
    zoom_ = &column;
    const auto add = [&](const char* name, const char* sign, int dir) {
        Button& button = column.add(UI::button(
            sign, [this, dir] { shell_.map.step_zoom(dir); }, 34, 70));
        button.set_name(name);
        button.set_min_size({70, 64});
        button.set_halo(true);
    };
    add("zoom_in", "+", 1);
    add("zoom_out", "−", -1);
    zoom_label_ = &column.add(UI::outlined("", 18));
    zoom_label_->set_text_align(Align::CENTER, Align::BEGIN);
}

void ViewSwitch::refresh() {
    const bool on_map = shell_.outlook.on_map();
    turn_->button().image().set_texture(on_map ? UI::building_tex(shell_.game.race, rules::TOWN_HALL)
                                               : UI::tex("assets/sprites/ui/m_map.png"));
    turn_->caption().set_text(on_map ? "Город" : "Карта");
    disc_->set_visible(on_map);
    zoom_->set_visible(on_map);
    zoom_label_->set_text(
        ZOOM_NAMES[static_cast<std::size_t>(std::clamp(shell_.map.zoom_level(), 0, KingdomMap::WHOLE))]);
}

void ViewSwitch::press() {
    if (shell_.outlook.on_map()) return shell_.outlook.show(View::city);
    shell_.guide.focus_map(shell_.game.home_pos());
}
