/*
 * Spreads the preparation of soldiers' pictures and letters over many short calls. work() plans
 * the letters of a zoom it hasn't met, then takes one thing after another from prepare_next()
 * until its time is up. Pictures come first, and `known_` keeps letters needed by several zooms
 * from being prepared twice.
 */
#include "effects/warm_up.h"

#include <algorithm>

#include "base/clock.h"
#include "effects/battle_text.h"
#include "effects/figures.h"
#include "kit/sprites.h"

namespace {

constexpr double BUDGET = 0.0015;  // seconds

constexpr std::string_view NUMBERS = "−+0123456789 ", WORDS = "Крит!КРИТ!щит",
                           NAMES = "АБВГДЕЖЗИКЛМНОПРСТУФХЦЧШЭЮЯабвгдежзийклмнопрстуфхцчшщъыьэюяё[]·«»";

}  // namespace

WarmUp::Record WarmUp::record;

void WarmUp::work(double zoom) {
    const double start = clocks::steady();
    // Near zooms share a plan: 1 gives 8 and 0.5 gives 16. Those below 0.05 count as 0.05.
    if (zooms_.insert(static_cast<int>(math::round(8 / std::max(zoom, 0.05)))).second) plan(zoom);
    // Time is checked only between things, so each call with work left does at least one and can
    // overrun. The first one's time includes the planning.
    for (double begun = start; !is_done() && begun - start < BUDGET;) {
        std::string what = prepare_next();
        const double now = clocks::steady(), took = now - std::exchange(begun, now);
        ++record.done;
        if (took > record.longest) record.longest = took, record.what = std::move(what);
    }
}

// Needs something left to do, as it takes the front of `letters_` once the pictures are ready.
std::string WarmUp::prepare_next() {
    if (has_pictures_) {
        has_pictures_ = prepare_figures();
        return "figure";
    }
    const Letters next = letters_.front();
    letters_.pop_front();
    (next.title ? UI::font_title : UI::font_body).prepare(next.text, next.pixels, next.outline);
    return "glyph:" + std::to_string(math::to_int(next.pixels));
}

void WarmUp::plan(double zoom) {
    UI::fonts();
    // The length of a screen pixel in the world. Sizes multiplied by it keep their size on the
    // screen: at zoom 0.5, 20 becomes 40 and is shown as 20.
    const double px = 1 / std::max(zoom, 0.05);
    // Counts, names and levels on bars are drawn as on the screen, at every zoom.
    add(NUMBERS, 18, 4, 1);
    for (const double size : {16, 14}) add(NAMES, size, std::floor(size / 4), 1);
    add(NUMBERS, 11, 3, 1, true);
    // Numbers that float over them.
    for (int size = 20; size <= 44; ++size) add(NUMBERS, size * px, num_outline(px), zoom);
    for (const double size : {20, 22, 32}) add(WORDS, size * px, num_outline(px), zoom);
    const double deed = std::floor(15 * 1.1 * px);
    add(NAMES, deed, std::max(3.0, std::floor(deed / 4)), zoom);
}

void WarmUp::add(std::string_view text, double size, double outline, double zoom, bool title) {
    // The world's letters are made in few sizes.
    const double pixels =
        *std::lower_bound(std::begin(Font::WORLD_SIZES), std::end(Font::WORLD_SIZES) - 1, size * zoom);
    // The outline grows with the letters: 4 at size 18 would become 5 at 24 pixels.
    const double edge = std::max(1.0, math::round(std::max(3.0, outline) * pixels / size));
    for (const double width : {edge, 0.0})
        if (known_.emplace(text, pixels, width, title).second)
            letters_.push_back({text, pixels, width, title});
}
