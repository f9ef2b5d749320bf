#include "screens/hud/alarm.h"

#include <array>

#include "base/format.h"
#include "engine/frames.h"
#include "kit/sound.h"
#include "kit/ui.h"

namespace {

constexpr double DEPTH = 40;  ///< of the red edges

/// From the edge of the screen inwards.
struct Stop {
    double at;
    Colour colour;
};
constexpr std::array STOPS{Stop{0, {0.95F, 0.08F, 0.05F, 0.9F}}, Stop{0.35, {0.9F, 0.06F, 0.04F, 0.6F}},
                           Stop{1, {0.8F, 0, 0, 0}}};

/// One edge: `from` and `to` are its ends, `inwards` leads into the screen.
void draw_edge(Item& item, Vec2 from, Vec2 to, Vec2 inwards) {
    for (std::size_t i = 0; i + 1 < STOPS.size(); ++i) {
        const Vec2 outer = inwards * STOPS[i].at, inner = inwards * STOPS[i + 1].at;
        const Colour &a = STOPS[i].colour, &b = STOPS[i + 1].colour;
        const std::array corners{from + outer, to + outer, to + inner,
                                 from + outer, to + inner, from + inner};
        const std::array colours{a, a, b, a, b, b};
        item.draw_triangles(corners, colours);
    }
}

void draw_edges(Item& item, Vec2 size) {
    draw_edge(item, {0, 0}, {size.x, 0}, {0, DEPTH});
    draw_edge(item, {0, size.y}, size, {0, -DEPTH});
    draw_edge(item, {0, 0}, {0, size.y}, {DEPTH, 0});
    draw_edge(item, {size.x, 0}, size, {-DEPTH, 0});
}

void let_pulse(Control& control, double seconds) {
    constexpr double FAINT = 0.45;
    const auto fade = [&control](double alpha) {
        control.item().set_tint(WHITE.with_alpha(static_cast<float>(alpha)));
    };
    control.animate(Animation().change(1, FAINT, seconds, fade).change(FAINT, 1, seconds, fade).repeat());
}

std::unique_ptr<Control> make_swords() {
    auto holder = UI::spacer(56, 56);
    holder->add(UI::image(UI::tex("assets/sprites/ui/m_army.png"), {56, 56}))
        .item()
        .set_tint({1, 0.32F, 0.26F});
    return holder;
}

}  // namespace

AttackWatch::News AttackWatch::look(const GameState& game, std::span<const OtherMarch* const> hostile) {
    constexpr double NEAR = 10;
    News news;
    const auto meet = [&](std::string key, std::int64_t arrive) {
        news.any = true;
        news.near |= static_cast<double>(arrive) - game.sys_time() <= NEAR;
        news.is_new |= told_.insert(std::move(key)).second;
    };
    for (const IncomingRaid& raid : game.incoming) meet(std::string(raid.id.text()), raid.arrive);
    for (const OtherMarch* const march : hostile)
        meet(text::filled("pm:%s:%s", march->uid.text(), march->id.text()), march->arrive);
    return news;
}

Alarm::Alarm(Control& layer, UI::MenuButton& map_button, Shell& shell)
    : shell_(shell), edges_(layer.add<Control>()), swords_(map_button.button().add(make_swords())) {
    edges_.set_name("alarm_frame");
    edges_.place(Control::FULL);
    edges_.set_drawing(&draw_edges);
    edges_.move_to(0);
    swords_.set_name("alarm_swords");
    swords_.set_position({80, -4});
    let_pulse(edges_, 0.55);
    let_pulse(swords_, 0.4);
    edges_.set_visible(false);
    swords_.set_visible(false);
}

void Alarm::update(std::span<const OtherMarch* const> hostile, bool at_wall) {
    const AttackWatch::News news = watch_.look(shell_.game, hostile);
    if (news.is_new) horn();
    edges_.set_visible(news.near || at_wall);
    swords_.set_visible(news.any || at_wall);
}

void Alarm::horn() {
    constexpr double GAP = 30;
    if (frames::now() < last_horn_ + GAP) return;
    last_horn_ = frames::now();
    shell_.sound.play("horn", -2);
}
