#include "mapview/labels.h"

#include <algorithm>
#include <span>

#include "kit/phase_glyph.h"
#include "kit/sprites.h"

namespace {

constexpr double DRAWN_SIZE = 19;  ///< at which letters are recorded
constexpr double TOP_BAND = 112;   ///< the HUD's upper bar, on the screen
constexpr int ALWAYS = 5;          ///< from this priority on a label is shown where there is no room
constexpr int STEPS[] = {0, 1, -1, 2, -2, 3}, STEPS_FAR[] = {0, 1, 2};
constexpr int FIGHTS = FramePlaces::bar | FramePlaces::number;

Rect stepped(const Rect& box, int step) { return box.moved({0, step * (box.height() + 3)}); }

void draw_text(Item& item, std::string_view text, const Colour& colour, double outline) {
    const Vec2 at{-UI::font_body.width(text, DRAWN_SIZE) / 2, 0};
    item.draw_string_outline(UI::font_body, at, text, Item::Align::LEFT, -1, DRAWN_SIZE, outline,
                             BLACK.with_alpha(0.85F));
    item.draw_string(UI::font_body, at, text, Item::Align::LEFT, -1, DRAWN_SIZE, colour);
}

constexpr double PLATE_TEXT = 18;

void draw_plate(Item& item, std::string_view text, std::string_view phase, const Colour& side,
                double strength, bool is_selected) {
    const double width = UI::font_body.width(text, PLATE_TEXT) + 34;
    item.draw_rect({2, 3, width + 2, 27}, BLACK.with_alpha(0.35F));
    item.draw_rect({-2, -2, width + 2, 26},
                   is_selected ? Colour::hex("e7c46a") : Colour{0.03F, 0.04F, 0.07F, 0.9F});
    item.draw_rect({0, 0, width, 24}, {0.07F, 0.11F, 0.2F, 0.95F});
    item.draw_rect({3, 3, 21, 21}, side);
    item.draw_rect({3, 3, 21, 8}, side.lightened(0.25F));
    UI::phase_glyph(item, {12, 12}, phase);
    item.draw_string(UI::font_body, {26, 18}, text, Item::Align::LEFT, -1, PLATE_TEXT, Colour::hex("fff1cf"));
    item.draw_rect({0, 26, width, 31}, BLACK.with_alpha(0.7F));
    item.draw_rect({0, 26, width * math::clamp(strength, 0.05, 1), 31}, side);
}

}  // namespace

double MapLabels::width(std::string_view text, double size) {
    return UI::font_body.width(text, DRAWN_SIZE) * size / DRAWN_SIZE;
}

void MapLabels::begin(const MapFrame&) {
    ++frame_number_;
    entries_.clear();
    letters_.clear();
}

void MapLabels::push(Entry entry, std::string_view text) {
    entry.text_from = letters_.size();
    entry.text_size = text.size();
    letters_ += text;
    entries_.push_back(entry);
}

void MapLabels::add(const Text& text) {
    if (text.text.empty()) return;
    const double half = width(text.text, text.size) / 2 + 2, top = text.at.y - 0.85 * text.size;
    push({.key = text.key,
          .box = {text.at.x - half, top, text.at.x + half, top + 1.05 * text.size},
          .size = text.size,
          .colour = text.colour,
          .priority = text.priority,
          .icon = text.icon,
          .icon_radius = text.icon_radius},
         text.text);
}

void MapLabels::add(const Plate& plate) {
    push({.key = plate.key,
          .box = Rect::sized(plate.at.x, plate.at.y, 0, 0),  // its size follows the zoom: see `end`
          .colour = plate.colour,
          .priority = plate.priority,
          .is_plate = true,
          .is_selected = plate.is_selected,
          .phase = plate.phase,
          .strength = plate.strength},
         plate.text);
}

void MapLabels::end(const MapFrame& frame) {
    const double scale = army_scale(frame.zoom);
    for (Entry& entry : entries_)
        if (entry.is_plate) {
            const double width = UI::font_body.width(text_of(entry), PLATE_TEXT) + 34;
            entry.box = Rect::sized(entry.box.left - width * scale / 2, entry.box.top - 110 * scale,
                                    width * scale, 32 * scale);
        }
    std::ranges::stable_sort(entries_, std::greater(), &Entry::priority);
    for (Entry& entry : entries_)
        if (const auto found = place(entry, frame)) {
            places_.take(found->box, entry.is_plate ? FramePlaces::plate : FramePlaces::label);
            if (entry.is_selected) places_.selected_plate = found->box;
            show(entry, *found, frame);
        }
    std::erase_if(all_, [this](const auto& one) { return one.second.frame != frame_number_; });
    constexpr std::size_t MANY_SLOTS = 64;
    constexpr double FORGOTTEN_AFTER = 5;
    if (slots_.size() > MANY_SLOTS)
        std::erase_if(slots_,
                      [&](const auto& slot) { return frame.t - slot.second.seen_at > FORGOTTEN_AFTER; });
}

std::optional<MapLabels::Place> MapLabels::place(Entry& entry, const MapFrame& frame) {
    const double pixel = 1 / frame.zoom, top = frame.view.top + TOP_BAND * pixel;
    Rect& box = entry.box;
    if (!entry.is_plate) {
        const double baseline = box.top + 0.85 * entry.size;
        if (box.top < top && baseline < top + 2.5 * entry.size) return {};
        if (box.left < 0) box = box.moved({4 - box.left, 0});
        if (box.right > land_.size.x) box = box.moved({land_.size.x - 4 - box.right, 0});
    }
    // What the text of the whole kingdom keeps around it.
    Rect needed = box;
    if (frame.is_far() && !entry.is_plate) {
        needed.left -= 4 * pixel;
        needed.right += 4 * pixel;
        needed.bottom += 4 * pixel;
    }
    const auto at = [&, away = stepped(needed, 1).top - needed.top](int step) {
        return box.moved({0, step * away});
    };
    if (const auto step = pick_slot(needed, entry.is_plate ? entry.key : 0, frame, FramePlaces::ALL))
        return Place{at(*step)};
    if (const auto beside = beside_icon(entry, frame)) return Place{*beside};
    if (entry.priority < ALWAYS) return {};

    // It is shown all the same, but never over the HUD.
    const int kinds = FramePlaces::ALL & ~FIGHTS & (frame.is_far() ? ~FramePlaces::hud : ~0);
    const bool is_over_fight = !places_.is_free(needed, FIGHTS);
    const int step = is_over_fight ? pick_slot(needed, 0, frame, kinds).value_or(0) : 0;
    const Rect forced = at(step);
    if (!entry.is_plate && !places_.is_free(forced, FramePlaces::hud)) return {};
    return Place{forced, places_.is_free(forced, FIGHTS) || entry.is_plate ? 1 : 0.3F};
}

std::optional<Rect> MapLabels::beside_icon(const Entry& entry, const MapFrame& frame) const {
    if (!frame.is_far() || entry.icon_radius <= 0) return {};
    const double away = entry.icon_radius + 4 / frame.zoom, width = entry.box.width();
    const double top = entry.icon.y - entry.box.height() / 2;
    for (const double left : {entry.icon.x + away, entry.icon.x - away - width}) {
        const Rect box = Rect::sized(left, top, width, entry.box.height());
        if (places_.is_free(box) && box.left >= 0 && box.right <= land_.size.x &&
            box.top >= frame.view.top + TOP_BAND / frame.zoom)
            return box;
    }
    return {};
}

/// A plate stays where it was, also when it is a little in the way; only after a second does it move to a
/// better place.
std::optional<int> MapLabels::pick_slot(const Rect& box, std::uint64_t key, const MapFrame& frame,
                                        int kinds) {
    constexpr double HOLD = 1, MARGIN = 8, KEEP = 4;
    const std::span<const int> steps = frame.is_far() ? std::span<const int>(STEPS_FAR) : STEPS;
    const auto is_free = [&](int step, double margin) {
        return places_.is_free(stepped(box, step).grown(margin), kinds);
    };
    Slot* const slot = key != 0 && slots_.contains(key) ? &slots_[key] : nullptr;
    if (slot && std::ranges::find(steps, slot->step) != steps.end() && is_free(slot->step, -KEEP)) {
        slot->seen_at = frame.t;
        if (frame.t - slot->taken_at < HOLD) return slot->step;
        for (const int step : steps) {
            if (step == slot->step) return step;
            if (!is_free(step, MARGIN)) continue;
            *slot = {step, frame.t, frame.t};
            return step;
        }
    }
    for (const int step : steps) {
        if (!is_free(step, 0)) continue;
        if (key != 0) slots_[key] = {step, frame.t, frame.t};
        return step;
    }
    return {};
}

void MapLabels::show(const Entry& entry, const Place& place, const MapFrame& frame) {
    const auto [found, is_new] = all_.try_emplace(entry.key);
    Shown& shown = found->second;
    shown.frame = frame_number_;
    if (is_new) shown.item.set_parent(layer_);

    const std::string_view text = text_of(entry);
    const double scale = entry.is_plate ? army_scale(frame.zoom) : entry.size / DRAWN_SIZE;
    // 7 map pixels, but at least 3 of the screen. A few widths are enough.
    const double outline = entry.is_plate ? 0 : math::round(2 * std::max(7.0, 3 / frame.zoom) / scale) / 2;
    const Look& was = shown.look;
    if (is_new || was.text != text || was.phase != entry.phase || was.colour != entry.colour ||
        was.outline != outline || was.strength != entry.strength || was.is_selected != entry.is_selected) {
        shown.look = {std::string(text), entry.phase,    entry.colour,
                      outline,           entry.strength, entry.is_selected};
        shown.item.clear();
        if (entry.is_plate)
            draw_plate(shown.item, text, entry.phase, entry.colour, entry.strength, entry.is_selected);
        else
            draw_text(shown.item, text, entry.colour, outline);
    }
    const bool is_faded = !entry.is_plate && places_.faded.overlaps(place.box);
    shown.item.set_tint(WHITE.with_alpha(is_faded ? std::min(0.25F, place.alpha) : place.alpha));
    shown.item.set_scale(scale);
    shown.at = entry.is_plate ? Vec2{place.box.left, place.box.top}
                              : Vec2{place.box.center().x, place.box.top + 0.85 * entry.size};
    shown.item.set_position(shown.at);
}

void MapLabels::move(std::uint64_t key, Vec2 by) {
    if (const auto found = all_.find(key); found != all_.end())
        found->second.item.set_position(found->second.at + by);
}
