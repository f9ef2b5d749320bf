#include "base/text.h"
#include "engine/frames.h"
#include "game/march/marches.h"
#include "game/march/position.h"
#include "kingdom/kingdom.h"
#include "mapview/gate_passage.h"
#include "mapview/pictures.h"
#include "nav/city_wall.h"
#include "screens/dev/player.h"
#include "screens/dev/words/deeds.h"
#include "screens/dev/words/lines.h"

// What developers try out on the map's ground, and what they ask about all that stands on it.

namespace {

using dev::Player;
using dev::Said;
using dev::tell;

void draw_passage(Item& item, const MapView& map, const GatePassage& passage) {
    constexpr double LENGTH = 6, WIDTH = 2;  // cells; pixels
    constexpr Colour WAY{0.5F, 0.8F, 1}, FRONT{1, 0.4F, 0.1F}, BACK{1, 0.9F, 0.2F}, DOOR{0.2F, 1, 0.3F};
    const Vec2 ahead = passage.forward * LENGTH, aside = passage.forward.normal();
    const auto line = [&](Vec2 middle, double half, const Colour& colour, double width) {
        item.draw_line(map.to_canvas(middle - aside * half), map.to_canvas(middle + aside * half), colour,
                       width);
    };
    std::vector<Vec2> way;
    for (const auto& [along, across] : {std::pair{-1, -1}, {1, -1}, {1, 1}, {-1, 1}})
        way.push_back(
            map.to_canvas(passage.door + ahead * along + aside * (GatePassage::DOOR_HALF * across)));
    item.draw_colored_polygon(way, WAY.with_alpha(0.25F));
    line(passage.door + passage.forward * (GatePassage::FRONT + GatePassage::HYST), GatePassage::WALL_HALF,
         FRONT, WIDTH);
    line(passage.door - passage.forward * GatePassage::BACK, GatePassage::WALL_HALF, BACK, WIDTH);
    line(passage.door, GatePassage::DOOR_HALF, DOOR, 2 * WIDTH);
    item.draw_line(map.to_canvas(passage.door - ahead), map.to_canvas(passage.door + ahead), WAY, WIDTH);
    if (const auto hole = passage.hole()) {
        std::vector<Vec2> outline;
        for (const Vec2 corner : *hole) outline.push_back(map.to_canvas(corner));
        outline.push_back(outline.front());
        item.draw_polyline(outline, WHITE, WIDTH);
    }
}

/// The picture of an army, as the map shows it before the player's city; in cells.
struct Icon {
    Rect area;
    Texture picture;

    bool covers(Vec2 at, bool by_rectangle) const {
        if (!area.contains(at)) return false;
        const Vec2 share{(at.x - area.left) / area.width(), (at.y - area.top) / area.height()};
        return by_rectangle || picture.opacity(static_cast<int>(share.x * picture.width()),
                                               static_cast<int>(share.y * picture.height())) > 127;
    }
};

std::vector<Icon> icons_before(const GameState& game, const CityPicture& home, const MapLand& land) {
    constexpr double SIZE = 120, ABOVE = 88, NEAR = 6;  // map pixels; cells
    std::vector<Icon> icons;
    for (const March& march : game.marches) {
        const Vec2 at = rules::march_pos(game, march);
        if (at.distance(home.at) > NEAR || !city_wall::wall_front(home, at)) continue;
        icons.push_back({Rect::sized(at.x - SIZE / 2 / land.tile, at.y - ABOVE / land.tile, SIZE / land.tile,
                                     SIZE / land.tile),
                         map_picture("army_" + std::string(name_of(game.race)))});
    }
    return icons;
}

/// The share of the city's front that no army hides.
double free_front(std::span<const Icon> icons, const CityPicture& home, bool by_rectangle) {
    constexpr double STEP = 0.1, HEIGHT = 1.2, AROUND = 8;
    int count = 0, free = 0;
    Vec2 last;
    for (double angle = 0; angle <= math::PI; angle += 0.01) {
        const Vec2 foot =
            city_wall::feet_of(city_wall::wall_spot(home, home.at + Vec2::at_angle(angle) * AROUND));
        if (foot.distance(last) < STEP) continue;
        last = foot;
        for (double up = 0; up <= HEIGHT; up += STEP, ++count)
            free += std::ranges::none_of(icons, [&](const Icon& icon) {
                return icon.covers(foot - Vec2{0, up}, by_rectangle);
            });
    }
    return 1.0 * free / std::max(1, count);
}

}  // namespace

void dev::choose_ground(Player& player, const Said& said) {
    MapView& map = player.screen.map_view();
    const std::string folder = said.text();
    map.trials().has_paint = folder != "0";
    player.change(LandPaint::tried, folder == "0" || folder == "1" ? "" : folder);
    map.renew();
}

std::array<double, 3> dev::three_of(const Said& said) {
    std::array<double, 3> numbers{0, 1, 0};
    const std::vector<double> given = said.numbers(":");
    std::copy_n(given.begin(), std::min(given.size(), numbers.size()), numbers.begin());
    return numbers;
}

void dev::show_stand(MapTrials& trials, const Said& said) {
    trials.stand = SplatStand{.folder = said.text(),
                              .is_flat = said.word == "splatcur",
                              .has_scenery = said.all.text("splatnodecor") != "1"};
    trials.shows_only_ground = said.all.text("splatonly") == "1";
    trials.ground.fade = {0.05, 0.08};
}

void dev::fetch_ground(Player& player, const Said& said) {
    player.screen.map_view().ground_server()->try_out(
        {.url = said.all.text("paintnet"),
         .takes_any_certificate = said.all.has("paintunsafe") && said.all.text("paintunsafe") != "0",
         .bytes_in_a_frame = static_cast<std::size_t>(said.real("paintbytes", 0))});
}

Task<> dev::show_passages(Player& player) {
    constexpr int ABOVE_MAP = 1;
    Item sheet = player.app.canvas.add_layer(ABOVE_MAP);
    for (;; co_await frames::next()) {
        sheet.clear();
        const MapView& map = player.screen.map_view();
        if (!player.screen.parts().outlook.on_map() || !map.shown_land()->is_ring) continue;
        for (const WaterLine& line : player.game().kingdom->terrain().lines())
            for (const Bridge& gate : line.bridges)
                if (gate.kind == GateKind::pass1 || gate.kind == GateKind::throne)
                    draw_passage(sheet, map, GatePassage(gate.p, gate.a, gate.b));
    }
}

Task<> dev::log_names(Player& player) {
    constexpr double EVERY = 10;
    for (;;) {
        co_await frames::after(EVERY);
        MapView& map = player.screen.map_view();
        tell("NAMES 10s place=%d layout=%d zoom=%.3f cam_x=%.1f", std::exchange(map.trials().names_placed, 0),
             std::exchange(map.trials().names_laid_out, 0), map.zoom(), map.seen_cells().center().x);
    }
}

Task<> dev::watch_front(Player& player, Said said) {
    constexpr double EVERY = 0.5;
    const bool by_rectangle = said.all.text("facaderect") == "1";
    for (;; co_await frames::after(EVERY)) {
        const MapView& map = player.screen.map_view();
        if (!said.is_on() || !player.screen.parts().outlook.on_map()) continue;
        const GameState& game = player.game();
        const Vec2 at = game.home_pos();
        const CityPicture home = city_wall::city_spr_at(*game.kingdom, at, at, game.race);
        const std::vector<Icon> icons = icons_before(game, home, *map.shown_land());
        tell("FACADE t=%.1f fronts=%d free=%.0f%%", frames::now(), icons.size(),
             100 * free_front(icons, home, by_rectangle));
    }
}
