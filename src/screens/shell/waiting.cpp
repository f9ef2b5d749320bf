#include "screens/shell/waiting.h"

#include "kit/ui.h"

std::unique_ptr<Column> waiting_for(std::string what, const std::string& failure, Callback<void()> again) {
    constexpr double ABOVE = 60;
    const bool failed = !failure.empty();
    auto words = UI::label(failed ? failure : std::move(what), 26, failed ? UI::RED : UI::DIM, true);
    words->set_text_align(Align::CENTER, Align::BEGIN);
    auto column = UI::vbox({UI::spacer(0, ABOVE), std::move(words)}, 20);
    if (!failed) return column;
    Button& button = column->add(UI::gold_button("Повторить", std::move(again), 26, 260));
    button.set_name("again");
    button.set_align(Align::CENTER, Align::BEGIN);
    return column;
}
