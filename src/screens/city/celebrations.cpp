#include "screens/city/celebrations.h"

#include <numbers>

#include "base/format.h"
#include "engine/animation.h"
#include "engine/frames.h"
#include "kit/ui.h"

namespace {

using Room = CityCelebrations::Room;

constexpr double LASTS = 1.5;

/// Rings and sparks around the building, and the text that rises from it.
struct Fireworks {
    std::string text;
    std::function<Vec2()> point;
    std::function<Room()> room;
    double start = frames::now();

    void draw(Item& item) const {
        const double k = (frames::now() - start) / 1.4;
        const Vec2 c = point();
        draw_rings(item, c, k);
        draw_text(item, c, k);
    }

  private:
    static void draw_rings(Item& item, Vec2 c, double k) {
        const auto a = static_cast<float>(math::clamp(1 - k, 0, 1));
        const double radius = 40 + 160 * k;
        item.draw_circle(c, radius, {1, 0.9F, 0.5F, 0.25F * a});
        item.draw_ring(c, radius, {1, 0.85F, 0.3F, a}, 6);
        for (int i = 0; i < 10; ++i) {
            const Vec2 way = Vec2::at_angle(2 * std::numbers::pi * i / 10 + k);
            item.draw_circle(c + way * (30 + 190 * k), 6 * a + 1, {1, 0.95F, 0.6F, a});
        }
    }

    void draw_text(Item& item, Vec2 c, double k) const {
        constexpr double SIZE = 34, AROUND = 26;
        const auto a = static_cast<float>(math::clamp((1 - k) / 0.4, 0, 1));
        const double width = UI::font_body.width(text, SIZE);
        const Room free = room();
        const double least = free.left + AROUND, most = std::max(least, free.right - AROUND - width);
        const Vec2 at{math::clamp(c.x - width / 2, least, most), c.y - 90 - 60 * k};
        item.draw_box(Rect::sized(at.x - 16, at.y - 0.98 * SIZE, width + 32, 1.36 * SIZE),
                      {.fill = {0.04F, 0.03F, 0.02F, 0.7F * a}, .radius = Box::Corners(12)});
        item.draw_string_outline(UI::font_body, at, text, Item::Align::LEFT, -1, SIZE, 8,
                                 BLACK.with_alpha(0.95F * a));
        item.draw_string(UI::font_body, at, text, Item::Align::LEFT, -1, SIZE, {1, 0.88F, 0.4F, a});
    }
};

Task<> play(Control& surface) {
    const double end = frames::now() + LASTS;
    while (frames::now() < end) {
        surface.redraw();
        co_await frames::next();
    }
    surface.remove();
}

}  // namespace

CityCelebrations::CityCelebrations(Control& layer) : root_(layer.add<Control>()) {
    root_.place(Control::FULL);
}

void CityCelebrations::celebrate(BuildingId key, std::string text, std::function<Vec2()> point,
                                 std::function<Room()> room) {
    Control& surface = root_.add<Control>();
    surface.place(Control::FULL);
    surface.set_drawing([show = Fireworks{std::move(text), std::move(point), std::move(room)}](
                            Item& item, Vec2) { show.draw(item); });
    surface.tasks().add(play(surface));
    last_ = key;
    until_ = frames::now() + LASTS;
}

BuildingId CityCelebrations::celebrating() const { return frames::now() < until_ ? last_ : BuildingId(); }

void CityCelebrations::show_gain(Resource resource, double amount, Vec2 from) {
    auto number = UI::outlined("+" + text::fmt(amount), 30, Colour::hex("fff2b0"));
    number->set_text_align(Align::BEGIN, Align::CENTER);
    Row& row =
        root_.add(UI::hbox({UI::image(UI::icon_tex(name_of(resource)), {44, 44}), std::move(number)}, 4));
    const Vec2 size = row.size();
    row.item().set_pivot(size / 2);
    const Vec2 corner = from - size / 2;
    row.tasks().add([](Row& row, Vec2 corner) -> Task<> {
        Animation rise =
            Animation()
                .change(
                    0.6, 1, 0.18, [&row](double k) { row.item().set_scale(k); }, Ease::BACK_OUT)
                .beside(0, 90, 1.1,
                        [&row, corner](double up) {
                            row.set_position(corner - Vec2{0, up});
                        })
                .beside(
                    1, 0, 0.4,
                    [&row](double a) { row.item().set_tint(WHITE.with_alpha(static_cast<float>(a))); },
                    Ease::LINEAR, 0.75);
        rise.start();
        while (rise.running()) co_await frames::next();
        row.remove();
    }(row, corner));
}
