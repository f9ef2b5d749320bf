/*
 * Shows amounts of resources as chips, each an icon with a number. `cost_row` compares cost and
 * stock for one resource after another and puts a chip into a framed cell, whose border and text
 * colour both tell whether the stock suffices.
 */
#include "kit/costs.h"

#include "base/format.h"
#include "content/data.h"
#include "content/resources.h"
#include "kit/containers.h"
#include "kit/labels.h"
#include "kit/sprites.h"

namespace {

Style cell_style(bool payable) {
    const Box box{.fill = {0, 0, 0, 0.3F},
                  .border = payable ? Colour{1, 1, 1, 0.08F} : Colour{1, 0.4F, 0.35F, 0.5F},
                  .radius = Box::Corners(9),
                  .border_width = Sides(1)};
    return {box, {8, 2}};
}

}  // namespace

std::unique_ptr<Row> UI::cost_row(const Resources& cost, const Resources& stock, double size) {
    auto made = hbox({}, 14);
    for (const Resource res : RES_KEYS) {
        const double amount = cost.get(res);
        // Resources that cost nothing get no cell, so a free thing gives an empty row.
        if (amount <= 0) continue;
        // The margin forgives fractions: a stock of 99.995 pays for 100.
        const bool payable = stock.get(res) + 0.01 >= amount;
        Panel& cell = made->add<Panel>(cell_style(payable));
        cell.set_input(Control::Input::IGNORE);
        cell.add(res_chip(res, text::fmt(amount), size, payable ? CREAM : RED));
    }
    return made;
}

std::unique_ptr<Row> UI::res_chip(Resource res, std::string text, double size, const Colour& color) {
    auto made = hbox({}, 4);
    // Without an icon the resource's name stands in its place.
    if (const Texture icon = icon_tex(name_of(res)))
        made->add(image(icon, {size + 10, size + 10}));
    else
        made->add(label(data().resources.resources[res].name + ":", size, DIM));
    made->add(label(std::move(text), size, color));
    return made;
}

std::unique_ptr<Image> UI::troop_icon(TroopType type, double size) {
    return image(icon_tex(name_of(type)), {size, size});
}
