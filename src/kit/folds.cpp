/*
 * Builds a column whose title button toggles the caller's flag and shows or hides what lies below;
 * that flag has to outlive the column.
 */
#include "kit/folds.h"

#include "kit/buttons.h"

std::unique_ptr<Column> UI::fold(Fold look, bool& is_open, Callback<std::unique_ptr<Control>()> content) {
    auto made = std::make_unique<Column>(8);
    Column& column = *made;
    Button& title = column.add(button("", {}, look.size));
    title.set_name(look.name);
    title.set_align(Align::BEGIN, Align::CENTER);
    const auto show = [&column, &title, &is_open, look = std::move(look), content = std::move(content)] {
        title.set_text(is_open ? look.open : look.closed);
        // Taken before anything is added. Content that comes back empty leaves one child, so the
        // next opening asks for it again.
        const bool is_made = column.children().size() > 1;
        if (is_open && !is_made)
            if (auto unfolded = content()) column.add(std::move(unfolded));
        if (is_made) column.children().back()->set_visible(is_open);
    };
    show();
    title.on_press = [&is_open, show] {
        is_open = !is_open;
        show();
    };
    return made;
}
