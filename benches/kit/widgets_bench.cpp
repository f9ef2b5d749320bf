/*
 * Times how long a window takes to be emptied and built again, without a display. Each iteration
 * adds a ribbon and a list of 15 building cards and then updates the controls. With 13 controls a
 * card, that makes 195, and the ribbon and the list bring it to 197.
 */
#include <benchmark/benchmark.h>

#include "engine/controls.h"
#include "kit/ui.h"

namespace {

/// Thirteen controls: a building with its price and what can be done with it.
std::unique_ptr<Panel> building(int number) {
    auto words = UI::vbox({UI::title("Лесопилка " + std::to_string(number)), UI::bar(number, 25),
                           UI::cost_row({{Resource::food, 12'000}}, {})});
    // Kept in a variable because the reason is attached to the button before it is moved into the
    // row.
    auto build = UI::gold_button("Улучшить", {});
    UI::why(*build, "Не хватает дерева.");
    return UI::card(UI::hbox({UI::image(UI::building_tex(Race::humans, "sawmill"), {120, 100}),
                              UI::expand(std::move(words)), std::move(build), UI::button("Снести", {})}));
}

void a_window_of_200_widgets_rebuilt(benchmark::State& state) {
    // Static, because the library may call this function several times while it looks for a good
    // number of iterations.
    static Window window({.title = "measurements", .display = false});
    static Canvas canvas(window);
    Controls controls(canvas);
    controls.set_theme(UI::make_theme());
    Control& frame = controls.add_layer(3).add(UI::frame_panel());
    frame.place(Control::FULL, {80, 60, -80, -20});
    for (auto _ : state) {
        // Empties the frame but keeps it in its layer, so widgets do not pile up between
        // iterations.
        frame.clear();
        frame.add(UI::ribbon("Город"));
        auto list = UI::vbox();
        for (int i = 0; i < 15; ++i) list->add(building(i));
        frame.add(std::move(list)).place(Control::FULL, {40, 70, -40, -40});
        controls.update();
    }
    state.SetLabel("<=4ms");
}
BENCHMARK(a_window_of_200_widgets_rebuilt)->Unit(benchmark::kMillisecond);

}  // namespace
