#include "screens/shell/outlook.h"

#include "game/state.h"
#include "mapview/kingdom_map.h"
#include "screens/city/city_view.h"
#include "screens/shell/popup.h"
#include "screens/shell/window_layer.h"

void Outlook::show(View view) {
    current = view;
    shell.popup.hide();
    resume();
}

void Outlook::resume() {
    city.set_active(on_city());
    shell.map.set_active(on_map());
    if (on_city()) shell.map.deselect();
    switched();
}

void Outlook::hide() {
    city.set_active(false);
    shell.map.set_active(false);
}

void Outlook::freeze(bool frozen) {
    city.set_frozen(frozen);
    shell.map.set_frozen(frozen);
}

bool Outlook::in_battle() const {
    return on_map() &&
           (shell.map.battle_on_screen() || std::ranges::any_of(shell.game.marches, [](const March& march) {
                return march.phase == MarchPhase::fight || march.phase == MarchPhase::fight_join;
            }));
}

bool Outlook::is_calm() const { return !shell.windows.is_open() && !in_battle(); }
