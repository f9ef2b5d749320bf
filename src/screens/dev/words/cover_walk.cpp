/*
 * Leads one army along the places of "occwalk" while the camera follows, and tells at evenly
 * spread moments how many cover pieces were counted and how fast frames came. walk_behind_cover()
 * prepares the land, the troops and the way, adds a single march, and then has film() walk it anew
 * for each zoom. The films run strictly one after another, because they share that march and the
 * map's counters. A film finds its march by id again after each wait for a new frame, and ends
 * early once it is gone.
 */
#include <iterator>

#include "base/text.h"
#include "content/races.h"
#include "engine/frames.h"
#include "game/city/sight.h"
#include "game/march/marches.h"
#include "game/march/position.h"
#include "game/march/routes.h"
#include "screens/dev/player.h"
#include "screens/dev/words/deeds.h"
#include "screens/dev/words/lines.h"
#include "staging/states/parts.h"

// An army walks behind what stands on the painted ground, and the camera goes with it.

namespace {

using dev::Player;
using dev::Said;
using dev::tell;

constexpr int SOLDIERS = 3000;
Army walkers() { return {{staging::FOOT, SOLDIERS}}; }

/// The places of "10:20,30:40".
std::vector<Vec2> places_of(const Said& said) {
    // An entry with fewer than two parts is skipped and further parts are ignored: "10:20:5,7"
    // gives only the place 10, 20.
    const Said way{said.all, "occwalk"};
    std::vector<Vec2> places;
    for (const std::string& place : way.list())
        if (const auto parts = text::split(place, ":"); parts.size() >= 2)
            places.push_back({way.number(parts[0]), way.number(parts[1])});
    return places;
}

/// How armies would go from each place to the next.
std::vector<Vec2> way_over(GameState& game, const std::vector<Vec2>& places) {
    // Needs at least one place; a single one comes back as the whole way.
    std::vector<Vec2> way{places.front()};
    for (std::size_t i = 1; i < places.size(); ++i) {
        const Route route = rules::march_route(game, places[i - 1], places[i], walkers());
        // The first point of a route is left out, since the way already ends where that route
        // begins. A route must therefore have at least one point.
        way.insert(way.end(), std::next(route.points.begin()), route.points.end());
    }
    return way;
}

void tell_things_in(const GameState& game, const std::vector<double>& corners) {
    constexpr std::array KINDS{ObjectKind::camp, ObjectKind::ai,   ObjectKind::ruins,
                               ObjectKind::node, ObjectKind::boss, ObjectKind::afort};
    // Takes the four numbers of a rectangle; with another count nothing is told.
    if (corners.size() != 4) return;
    std::vector<std::tuple<std::string_view, Id, double, double>> things;
    for (const MapObject* const object :
         game.kingdom->objects.in({corners[0], corners[1], corners[2], corners[3]}))
        if (std::ranges::count(KINDS, object->kind) > 0)
            things.emplace_back(name_of(object->kind), object->sub, object->x, object->y);
    tell("OCCOBJ %s", json::text(things));
}

struct Walk {
    Id army;
    std::vector<Vec2> way;
    double seconds;
    int shots;
    std::string folder;  ///< for pictures, if any
};

// Puts the march straight into the game instead of ordering it, so no soldiers are taken from the
// city here. Path, start and arrival are left for film() to set before it walks.
Id send(GameState& game, const std::vector<Vec2>& way) {
    const Id id(text::filled("m%d", game.next_id++));
    game.marches.push_back({.id = id,
                            .kind = MarchKind::move,
                            .hero = data().races[game.race].start_hero,
                            .troops = walkers(),
                            .initial = SOLDIERS,
                            .from = way.front(),
                            .to = way.back()});
    return id;
}

/// From the way's begin to its end, seen from so near.
Task<> film(Player& player, Walk walk, std::string zoom, double factor) {
    constexpr Vec2 HIGHER{0, -0.6};
    // Walk and zoom are taken by value, so they live in the coroutine through its waits; the
    // player is only referred to and has to outlive it.
    GameState& game = player.game();
    March* march = rules::march_by_id(game, walk.army);
    if (!march) co_return;
    // Each film puts the same march back to the start of its way, whatever phase the one before
    // left it in. Fractions of a second are cut off: 12.7 seconds become 12.
    march->phase = MarchPhase::out;
    march->path = walk.way;
    march->start = game.now();
    march->arrive = march->start + static_cast<std::int64_t>(walk.seconds);
    MapView& map = player.screen.map_view();
    dev::set_zoom(map, factor);
    const double begun = clocks::steady();
    int frames_seen = 0;
    for (int shot = 0; shot < walk.shots;) {
        // Cleared before each frame, so that the number told for a shot doesn't add up over the
        // frames before it.
        map.trials().cover_pieces = 0;
        co_await frames::next();
        march = rules::march_by_id(game, walk.army);
        if (!march) co_return;
        player.screen.frame_rate().touched();
        const Vec2 at = rules::march_pos(game, *march);
        map.center_on(at + HIGHER);
        co_await frames::drawn();
        ++frames_seen;
        // An army that is no longer out counts as having come all the way, which makes the
        // remaining shots due and lets the loop end.
        const double come = march->phase == MarchPhase::out ? rules::march_k(*march, game.sys_time()) : 1;
        // Shot k is due at k / (shots - 1) of the way, with 0.001 to spare for rounding: of 9
        // shots in 12 seconds one falls due every 1.5 seconds. A slow frame can make several due
        // at once. With a single shot the divisor stays 1 and it is taken at the start.
        for (; shot < walk.shots && come >= shot / std::max(1.0, walk.shots - 1.0) - 0.001; ++shot) {
            // The mean since this film began, not the rate of the moment.
            const double fps = frames_seen / std::max(1e-3, clocks::steady() - begun);
            if (!walk.folder.empty())
                dev::keep_picture(player, text::filled("%s/occ_%s_%d.png", walk.folder, zoom, shot));
            const LandPaint::Held tiles = map.ground_paint().held();
            tell("OCC зум=%s кадр=%d клетка=%.1f:%.1f отрезков=%d кусков=%d кадров=%d кс=%.1f", zoom, shot,
                 at.x, at.y, map.trials().cover_pieces, tiles.covers, tiles.pictures, fps);
        }
    }
}

}  // namespace

Task<> dev::walk_behind_cover(Player& player, Said said) {
    GameState& game = player.game();
    const DevWords& words = said.all;
    const std::vector<Vec2> places = places_of(said);
    if (places.empty()) co_return;
    for (const Vec2 place : places) rules::reveal(game, place, 12);
    if (words.has("occobjs")) tell_things_in(game, Said{words, "occobjs"}.numbers(":"));
    co_await frames::after(said.real("panwait", 3));
    // A reference into the game's troops: the city gets at least as many foot soldiers as walk,
    // and keeps what it has beyond that.
    double& soldiers = game.troops[staging::FOOT];
    soldiers = std::max<double>(soldiers, SOLDIERS);
    std::vector<Vec2> way = places;
    if (words.text("occroute") == "1") {
        way = way_over(game, places);
        tell("OCCROUTE %s", json::text(way));
    }
    const Walk walk{.army = send(game, way),
                    .way = way,
                    .seconds = said.real("occsec", 12),
                    .shots = static_cast<int>(said.real("occshots", 9)),
                    .folder = words.text("panshot")};
    const Said given{words, "occzooms"};
    // The text of a zoom names its pictures and lines, and its number sets the camera, so the
    // usual ones are texts too.
    std::vector<std::string> zooms = given.list();
    if (zooms.empty()) zooms = {"1.0", "0.6", "0.45"};
    for (const std::string& zoom : zooms) {
        auto filming = film(player, walk, zoom, given.number(zoom));
        co_await std::move(filming);
    }
    tell("OCC конец");
}
