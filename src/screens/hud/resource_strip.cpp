#include "screens/hud/resource_strip.h"

#include "base/format.h"
#include "kit/ui.h"

ResourceStrip::ResourceStrip(Control& layer) {
    Row& row = layer.add<Row>(10);
    strip = &row;
    row.set_position({20, 16});
    for (const Resource resource : RES_KEYS) {
        auto amount = UI::outlined("0", 24);
        amount->set_text_align(Align::BEGIN, Align::CENTER);
        amounts[resource] = amount.get();
        row.add(UI::plaque(
            UI::hbox({UI::image(UI::icon_tex(name_of(resource)), {40, 40}), std::move(amount)}, 6)));
    }
}

void ResourceStrip::refresh(const GameState& game) {
    for (const Resource resource : RES_KEYS)
        amounts[resource]->set_text(text::fmt(std::floor(game.resources.get(resource))));
}
