/*
 * Times a window full of controls through its life: built and laid out, shown for the first time,
 * with one text changed, and left alone. Window200 builds a scrolled list of cards and runs the
 * layout through update, and the benchmarks call build and close in turn or keep one window open.
 * The theme is set before the first build.
 */
#include <benchmark/benchmark.h>

#include "benches/engine/stage.h"
#include "engine/button.h"
#include "engine/containers.h"
#include "engine/controls.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/scroll_area.h"
#include "engine/slider.h"

namespace {

std::shared_ptr<Theme> theme() {
    auto theme = std::make_shared<Theme>();
    theme->text.font = Font::load("assets/fonts/PTSans-Bold.ttf");
    theme->text.size = 24;
    theme->panel = {Box{.fill = BLACK, .radius = Box::Corners(12)}, {12, 7}};
    theme->button.styles.fill({Box{.fill = BLACK, .radius = Box::Corners(8)}, {22, 8}});
    return theme;
}

/// Nine controls: a picture, texts, a bar and two buttons in rows and columns.
void add_card(Control& list, int number) {
    Row& row = list.add<Panel>().add<Row>(10);
    row.add<Image>().set_min_size({72, 72});
    Column& texts = row.add<Column>(4);
    texts.expand_width();
    texts.add<Label>("Отряд " + std::to_string(number)).set_outline(BLACK, 6);
    Label& about = texts.add<Label>("Стоит у золотой жилы и вернётся, когда соберёт всё, что унесёт");
    about.set_font_size(18);
    about.set_fit(Label::Fit::WRAPPED);
    texts.add<ProgressBar>().set_min_size({300, 22});
    row.add<Button>("Ускорить").set_align(Align::FILL, Align::CENTER);
    row.add<Button>("Вернуть").set_align(Align::FILL, Align::CENTER);
}

struct Window200 {
    Controls controls{canvas()};
    // Set by build and of use only until close, which finds the layer through it. Each close
    // therefore needs a build before it.
    Control* column = nullptr;

    Window200() { controls.set_theme(theme()); }

    void build(int first = 0) {
        Control& layer = controls.add_layer(3);
        ScrollArea& area = layer.add<ScrollArea>();
        area.place(Control::FULL, {80, 105, -80, -45});
        column = &area.add<Column>(8);
        // 22 cards of nine controls are 198; the scroll area and the column make it 200.
        for (int i = 0; i < 22; ++i) add_card(*column, first + i);
        controls.update();
    }
    void close() {
        // Goes up from the column to the scroll area and on to the layer, so that the whole window
        // is removed and the next build starts with a new layer.
        column->parent()->parent()->remove();
        controls.update();
    }
};

void a_window_of_200_controls_built_and_laid_out(benchmark::State& state) {
    Window200 window;
    for (auto _ : state) {
        window.build();
        // Closing the window is kept out of the time, which covers only the building and its
        // layout.
        state.PauseTiming();
        window.close();
        state.ResumeTiming();
    }
    state.SetLabel("<=2ms");
}
BENCHMARK(a_window_of_200_controls_built_and_laid_out)->Unit(benchmark::kMillisecond);

void a_window_of_200_controls_with_its_first_frame(benchmark::State& state) {
    Window200 window;
    int number = 0;  // a frame that looks like the last one is not drawn
    for (auto _ : state) {
        // A new first number changes the title of every card, so the frame differs from the one
        // before. Closing comes after the measured call and is not counted.
        state.SetIterationTime(work_of_frame([&] { window.build(++number); }));
        window.close();
    }
    state.SetLabel("<=4ms");
}
BENCHMARK(a_window_of_200_controls_with_its_first_frame)->UseManualTime()->Unit(benchmark::kMillisecond);

void one_text_of_200_controls_changed(benchmark::State& state) {
    Window200 window;
    window.build();
    Label& label = *window.column->all<Label>()[20];
    int number = 0;
    for (auto _ : state) {
        // The number makes the text new each time, so update always has a change to deal with.
        label.set_text("Отряд " + std::to_string(++number));
        window.controls.update();
    }
}
BENCHMARK(one_text_of_200_controls_changed)->Unit(benchmark::kMicrosecond);

void a_still_window(benchmark::State& state) {
    Window200 window;
    // Building ends with an update, so the loop times an update that finds nothing to do.
    window.build();
    for (auto _ : state) window.controls.update();
}
BENCHMARK(a_still_window)->Unit(benchmark::kMicrosecond);

}  // namespace
