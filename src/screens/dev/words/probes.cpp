/*
 * Draws marks over the map, hides it, moves it or tells what it shows, so that it can be judged
 * while the game goes on. Each public function is an endless task that does one round and then
 * waits, for the next frame or, in draw_orders(), for a second. They end only when whoever holds
 * the task lets go of it. Most look at the outlook first and leave the map alone while the city is
 * shown.
 */
#include "base/text.h"
#include "engine/frames.h"
#include "game/city/sight.h"
#include "game/march/orders.h"
#include "game/march/position.h"
#include "kingdom/kingdom.h"
#include "kit/ui.h"
#include "nav/city_wall.h"
#include "screens/dev/player.h"
#include "screens/dev/words/deeds.h"
#include "screens/dev/words/lines.h"
#include "staging/land.h"

// What is drawn over the map or moves it, to judge the map by it.

namespace {

using dev::Player;

constexpr int ABOVE_MAP = 1;  ///< and below the HUD

/// The foot of the city's wall, and how far from it the armies around stand.
void draw_base(Item& item, const MapView& map, const GameState& game) {
    constexpr int POINTS = 64;
    constexpr double AROUND = 8, CROSS = 6, SIZE = 16, NEAR = 0.5;
    const Colour red = Colour::hex("ff3030"), yellow = Colour::hex("ffe040"), pink = Colour::hex("ff70c0");
    const Vec2 home = game.home_pos();
    const CityPicture city = city_wall::city_spr_at(*game.kingdom, home, home, game.race);
    std::vector<Vec2> line;
    // Runs to POINTS inclusive: the last point lies at the full turn, on top of the first, and
    // closes the line.
    for (int i = 0; i <= POINTS; ++i) {
        const Vec2 outside = home + AROUND * Vec2::at_angle(2 * math::PI * i / POINTS);
        // A point 8 cells out in each direction is led back to its spot on the wall, so the line
        // follows the wall and not the circle.
        line.push_back(map.to_canvas(city_wall::feet_of(city_wall::wall_spot(city, outside))));
    }
    item.draw_polyline(line, red, 2);
    for (const March& march : game.marches) {
        const Vec2 at = rules::march_pos(game, march);
        if (at.distance(home) > AROUND) continue;
        // Measured in cells of the map, before anything is turned into canvas points. Up to 0.5
        // the number is yellow, beyond that pink.
        const double gap = city_wall::wall_feet_gap(city, at);
        const Vec2 feet = map.to_canvas(city_wall::feet_of(at));
        item.draw_line(feet - Vec2{CROSS, CROSS}, feet + Vec2{CROSS, CROSS}, yellow, 2);
        item.draw_line(feet - Vec2{CROSS, -CROSS}, feet + Vec2{CROSS, -CROSS}, yellow, 2);
        item.draw_string(UI::font_body, feet + Vec2{CROSS, 0}, text::filled("%.2f", gap), Item::Align::LEFT,
                         -1, SIZE, gap <= NEAR ? yellow : pink);
    }
}

/// The first army that is on its way by itself.
const March* walking(const GameState& game) {
    // The pointer that this leads to points into game.marches, so it must not be kept across a
    // wait, during which the marches may change.
    const auto found = std::ranges::find_if(game.marches, [](const March& march) {
        return march.phase == MarchPhase::out && march.squads.empty();
    });
    return found == game.marches.end() ? nullptr : &*found;
}

}  // namespace

Task<> dev::mark_base(Player& player) {
    Item sheet = player.app.canvas.add_layer(ABOVE_MAP);
    for (;; co_await frames::next()) {
        sheet.clear();
        if (player.screen.parts().outlook.on_map()) draw_base(sheet, player.screen.map_view(), player.game());
    }
}

/// Its work is still done and measured.
Task<> dev::hide_map(Player& player) {
    // Shows the world again when the task is destroyed, since the endless loop below has no end at
    // which to do so.
    const struct Hidden {
        Item& world;
        ~Hidden() { world.set_visible(true); }
    } hidden{player.app.canvas.world()};
    for (;; co_await frames::next()) hidden.world.set_visible(!player.screen.parts().outlook.on_map());
}

Task<> dev::trace_marches(Player& player) {
    const MapView& map = player.screen.map_view();
    // Puts a fresh, empty list into the map's trials. The reference holds as long as nobody
    // replaces that list.
    auto& fights = player.screen.map_view().trials().fights.emplace();
    for (;; co_await frames::next()) {
        for (const March& march : player.game().marches)
            if (const auto at = map.march_vis(march.id))
                tell("TRACE id=%s x=%.1f y=%.1f", march.id.text(), at->x, at->y);
        for (MapTrials::Fight& fight : fights) {
            const Vec2 at = map.to_canvas(fight.at);
            tell("TRACEX x=%.1f y=%.1f enemy=%s", at.x, at.y, fight.enemy);
            if (fight.wall_gaps.empty()) continue;
            // Sorted in place, which does no harm to later rounds: the list is cleared at the end
            // of this one, and that also keeps a fight from being told twice.
            std::ranges::sort(fight.wall_gaps);
            std::vector<std::string> gaps;
            for (const double gap : fight.wall_gaps) gaps.push_back(text::filled("%.1f", gap));
            tell("WALLGAP %s", text::join(gaps, " "));
        }
        fights.clear();
    }
}

Task<> dev::pan_map(Player& player, double speed) {
    MapView& map = player.screen.map_view();
    // `last` is taken anew after a `continue` too, so time spent in the city doesn't turn into one
    // long leap on return.
    for (double last = frames::now();; last = frames::now()) {
        co_await frames::next();
        if (!player.screen.parts().outlook.on_map()) continue;
        const double step = speed * (frames::now() - last), before = map.seen_cells().center().x;
        map.look_at_cell(map.seen_cells().center() + Vec2{step, 0});
        // At the edge the map can't follow. If it moved by less than half of the step, say 0.05 of
        // 0.2 cells, the direction turns round.
        if (std::abs(map.seen_cells().center().x - before) < std::abs(step) / 2) speed = -speed;
    }
}

Task<> dev::draw_orders(Player& player) {
    constexpr double FIRST = 1;
    MapView& map = player.screen.map_view();
    GameState& game = player.game();
    // The pause stands in the head of the loop, so each `continue` waits too, and the first try
    // comes without one.
    for (;; co_await frames::after(FIRST)) {
        const March* const march = walking(game);
        if (!player.screen.parts().outlook.on_map() || map.order() || !march) continue;
        // The nearest camp that isn't waiting and to which the army isn't already going, so that
        // the order is a real change of target.
        const MapObject* const camp = staging::nearest(game, ObjectKind::camp, [&](const MapObject& object) {
            return !object.is_waiting() && march->target != MarchTarget(object.id);
        });
        const Id id = march->id;
        // The order is begun at the army and drawn to the camp but not ended here. While the map
        // still has it, map.order() above skips the round.
        if (!camp || !map.column_order_begin(id, map.to_canvas(rules::march_pos(game, *march)))) continue;
        map.column_order_move(map.to_canvas(camp->at()));
        const MarchEta eta = rules::redirect_eta(game, id, camp->id, {});
        tell("ORDERDRAG %s → %s: %s · %d кл.", id.text(), camp->id.text(), text::fmt_time(eta.seconds),
             math::to_int(eta.cells));
    }
}
