#pragma once

#include <memory>
#include <string>

#include "content/kinds.h"
#include "engine/button.h"
#include "engine/containers.h"
#include "engine/label.h"
#include "engine/slider.h"
#include "kit/palette.h"

/// Widgets whose content is a function. They ask it again before each frame in which they are seen:
///
///     body.add(UI::label([&] { return text::filled("Воинов: %d", count); }));
///
/// What a function refers to has to live as long as the widget does.
namespace UI {

template <class T>
using Ask = Callback<T()>;

std::unique_ptr<Label> label(Ask<std::string> text, double size = 24, const Colour& color = CREAM,
                             bool wrap = false);
/// How much of it is full, from 0 to 1.
std::unique_ptr<ProgressBar> bar(Ask<double> share, double w = 300, double h = 22,
                                 const Colour& color = Colour::hex("6fbf4a"));
/// `stock` is looked at anew, too.
std::unique_ptr<Row> cost_row(Ask<Resources> cost, const Resources& stock, double size = 22);

/// The button's caption, and why it is disabled; "" enables it.
std::unique_ptr<Button> titled(std::unique_ptr<Button> b, Ask<std::string> text);
std::unique_ptr<Button> why(std::unique_ptr<Button> b, Ask<std::string> reason);

/// Chooses a number that the caller keeps.
std::unique_ptr<Slider> slider(int& value, int from, int to);

}  // namespace UI
