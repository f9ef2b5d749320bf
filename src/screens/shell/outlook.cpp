/*
 * Switches between city and map and keeps just one of them active. show() stores the view and
 * closes the popup, then resume() applies it and fires switched last, when both screens are
 * already set.
 */
#include "screens/shell/outlook.h"

#include "game/state.h"
#include "mapview/kingdom_map.h"
#include "screens/city/city_view.h"
#include "screens/shell/popup.h"
#include "screens/shell/window_layer.h"

void Outlook::show(View view) {
    current_ = view;
    shell_.popup.hide();
    resume();
}

void Outlook::resume() {
    city.set_active(on_city());
    shell_.map.set_active(on_map());
    if (on_city()) shell_.map.deselect();
    switched();
}

void Outlook::hide() {
    city.set_active(false);
    shell_.map.set_active(false);
}

void Outlook::freeze(bool frozen) {
    city.set_frozen(frozen);
    shell_.map.set_frozen(frozen);
}

// False in the city, even while armies fight. On the map a fight in the list of marches is enough,
// wherever it takes place.
bool Outlook::in_battle() const {
    return on_map() &&
           (shell_.map.battle_on_screen() || std::ranges::any_of(shell_.game.marches, [](const March& march) {
                return march.phase == MarchPhase::fight || march.phase == MarchPhase::fight_join;
            }));
}

bool Outlook::is_calm() const { return !shell_.windows.is_open() && !in_battle(); }
