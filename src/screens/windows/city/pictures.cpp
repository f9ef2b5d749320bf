#include "screens/windows/city/pictures.h"

#include <cmath>
#include <numbers>

#include "base/text.h"
#include "engine/image.h"
#include "game/progress/rewards.h"
#include "kit/gfx_textures.h"
#include "kit/ui.h"

std::unique_ptr<Control> UI::medal(Texture picture, bool lit, double size, double fill) {
    auto medal = std::make_unique<Control>();
    medal->set_min_size({size, size});
    medal->set_align(Align::BEGIN, Align::CENTER);
    medal->set_drawing([size, lit](Item& item, Vec2 room) {
        const Vec2 middle = room / 2, reach = Vec2{1, 1} * (size * 0.65);
        const Colour glow = lit ? Colour::hex("8fc8ff") : Colour::hex("2a3448");
        item.draw_texture_rect(Gfx::soft(), Rect::around(middle - reach, middle + reach), false,
                               glow.with_alpha(0.6F));
        item.draw_circle(middle, size * 0.43, lit ? EDGE : Colour::hex("7a6440"));
        item.draw_circle(middle, size * 0.43 - 3, Colour::hex("182338"));
    });
    auto shown = image(std::move(picture), Vec2{1, 1} * (size * fill));
    const double half = size * fill / 2;
    shown->place(Control::CENTERED, {-half, -half, half, half});
    if (!lit) shown->item().set_subtree_material(Material::grey());
    medal->add(std::move(shown));
    return medal;
}

std::unique_ptr<Control> UI::shining(Texture picture, Vec2 size, bool is_open) {
    auto stage = std::make_unique<Control>();
    stage->set_min_size(size);
    if (is_open)
        stage->set_drawing([](Item& item, Vec2 room) {
            item.draw_texture_rect(Gfx::soft(), {0, 0, room.x, room.y}, false, {0.62F, 0.78F, 1, 0.4F});
        });
    auto shown = image(std::move(picture), size);
    shown->place(Control::FULL);
    if (!is_open) shown->item().set_tint({0.42F, 0.44F, 0.5F, 1});
    stage->add(std::move(shown));
    return stage;
}

std::unique_ptr<Control> UI::points_star(double size) {
    auto badge = std::make_unique<Control>();
    badge->set_min_size({size, size});
    badge->set_align(Align::BEGIN, Align::CENTER);
    badge->set_drawing([size](Item& item, Vec2 room) {
        constexpr int POINTS = 10;
        std::vector<Vec2> star;
        for (int i = 0; i <= POINTS; ++i) {
            const double angle = std::numbers::pi * (i % POINTS * 0.2 - 0.5), radius = i % 2 ? 0.18 : 0.42;
            star.push_back(room / 2 + Vec2{std::cos(angle), std::sin(angle)} * (radius * size));
        }
        item.draw_circle(room / 2, size * 0.48, Colour::hex("3a2408"));
        item.draw_colored_polygon(std::span(star).first(POINTS), Colour::hex("ffd65a"));
        item.draw_polyline(star, Colour::hex("fff1a8"), 1.5, true);
    });
    return badge;
}

std::unique_ptr<Control> UI::hourglass(double size) {
    const Texture speedup = icon_tex("speedup", LATER);
    auto made = image(speedup, {size * 0.7, size});
    made->set_align(Align::BEGIN, Align::CENTER);
    const auto cut = [speedup, &shown = *made] {
        const Vec2 whole = speedup.size();
        shown.set_part({0.56 * whole.x, 0.2 * whole.y, 0.98 * whole.x, 0.94 * whole.y});
    };
    if (speedup)
        cut();
    else
        made->every(0.1, cut);
    return made;
}

std::string UI::reward_line(const GameState& game, const Reward& reward) {
    return text::join(text::split(rules::reward_text(game, reward), " × "), "\u00A0×\u00A0");
}
