/*
 * Measures how smoothly the map appears and how smoothly the camera moves over it, and tells the
 * results as lines of text. open_map() switches to the map with the profile on and times the first
 * twenty frames. pan_over_map() lifts the fog, shows the map and then leads the camera from place
 * to place, or hands over to walk_behind_cover(). On the tour visit_places() builds the list of
 * steps and move_to() makes and measures one at a time. Player::is_panning stays set meanwhile,
 * and take_pictures() waits for it when `panquit` is given.
 */
#include "base/profile.h"
#include "base/smoothstep.h"
#include "base/text.h"
#include "engine/frames.h"
#include "game/city/sight.h"
#include "game/march/actions.h"
#include "game/march/routes.h"
#include "kingdom/kingdom.h"
#include "screens/dev/player.h"
#include "screens/dev/words/deeds.h"
#include "screens/dev/words/lines.h"

// How smoothly the map comes and moves.

namespace {

using dev::Player;
using dev::Said;
using dev::tell;

constexpr Rect USUAL{0, 40, 120, 160};  ///< cells

struct OpeningFrames {
    bool paint_on = false;
    double load_ms = 0;
    int loaded = 0;
    std::vector<double> frames_ms;
    double max_ms = 0;

    static constexpr Fields fields{
        field("paint_on", &OpeningFrames::paint_on), field("load_ms", &OpeningFrames::load_ms),
        field("loaded", &OpeningFrames::loaded), field("frames_ms", &OpeningFrames::frames_ms),
        field("max_ms", &OpeningFrames::max_ms)};
};

struct Thing {
    Id id;
    std::string_view kind;
    Id sub;
    double x = 0, y = 0;

    static constexpr Fields fields{field("id", &Thing::id), field("kind", &Thing::kind),
                                   field("sub", &Thing::sub), field("x", &Thing::x), field("y", &Thing::y)};
};

struct Step {
    std::string name;
    Vec2 cell;
    double zoom = 1, seconds = 3;
};

/// Over all of the area, and to its passes, bridges and rivers.
std::vector<Step> usual_steps(Vec2 middle, double far) {
    // The first step begins where visit_places() has already put the camera, so for three seconds
    // nothing moves, and its line shows what a resting map costs. Steps without a fourth value
    // take the three seconds that Step sets.
    return {{"obzor", middle, far},
            {"k_srednemu", {52, 82}, 0.45},
            {"srednij_pereval", {70, 86}, 0.45},
            {"k_mostu", {88.7, 88.7}, 1},
            {"blizhnij_most", {88.7, 92}, 1, 2},
            {"vdol_reki", {56, 118}, 0.6},
            {"nazad_obzor", middle, far}};
}

std::vector<Step> wanted_steps(GameState& game, const Said& said) {
    constexpr double SEEN = 14;
    const DevWords& words = said.all;
    // Each of the two carries its own word, because Said::number() clamps by the range in the
    // table of words: coordinates go by `panat` (0 to 1400), zooms by `panz` (0.01 to 10).
    const Said places{words, "panat"}, zooms{words, "panz"};
    std::vector<Step> steps;
    for (const std::string& place : places.list()) {
        const std::vector<std::string> parts = text::split(place, ":");
        if (parts.size() < 2) continue;
        // The zoom of the place itself goes first, then `panz`, then 1.0. With panz=2, "10:20:0.5"
        // is seen at 0.5 and "10:20" at 2. The text stays as it was typed for the step's name,
        // at_10_20_0.5, and is clamped only for the camera.
        const std::string zoom = parts.size() > 2 ? parts[2] : words.has("panz") ? words.text("panz") : "1.0";
        const Vec2 cell{places.number(parts[0]), places.number(parts[1])};
        // A place may lie outside of the area that reveal_area() opened, so the fog is lifted
        // around each one too.
        rules::reveal(game, cell, SEEN);
        steps.push_back({text::filled("at_%s_%s_%s", parts[0], parts[1], zoom), cell, zooms.number(zoom),
                         said.real("panstep", 0.6)});
    }
    return steps;
}

void reveal_area(GameState& game, const Rect& area) {
    // One look from the middle of every square of 8 cells. The corner of a square is 4·√2, about
    // 5.7 cells, from its middle, which is less than 7, so the circles overlap and leave no fog
    // between them.
    constexpr double EACH = 8, SEEN = 7;
    for (double x = area.left + EACH / 2; x < area.right; x += EACH)
        for (double y = area.top + EACH / 2; y < area.bottom; y += EACH) rules::reveal(game, {x, y}, SEEN);
}

void tell_things(const GameState& game, const Rect& area) {
    std::vector<Thing> things;
    for (const MapObject* const object : game.kingdom->objects.in(area))
        things.push_back({object->id, name_of(object->kind), object->sub, object->x, object->y});
    tell("OBJS %s", json::text(things));
}

/// Tells how an army would go there, and sends scouts.
void go_there(GameState& game, Vec2 place) {
    // These hundred foot soldiers only serve to ask for a route. The march that is sent below is
    // another one: scouts, with an empty army and no hero.
    const Route route = rules::march_route(game, game.home_pos(), place, {{{TroopType::infantry, 1}, 100}});
    tell("PATH home %s -> %s: %s", dev::cell(game.home_pos()), dev::cell(place), json::text(route.points));
    action::send_march(game, MarchTarget(), Army(), OrNone<HeroId>(), MarchKind::scout, place);
}

void show(MapView& map, Vec2 cell, double zoom) {
    map.center_on(cell);
    dev::set_zoom(map, zoom);
}

/// Gently from one place and zoom to the next.
Task<> move_to(Player& player, Step from, Step to) {
    MapView& map = player.screen.map_view();
    // Two clocks: frames::now() decides where the camera is, clocks::steady() measures how long
    // the frames took.
    const double begun = frames::now(), start = clocks::steady();
    double last = start, longest = 0;
    int count = 0;
    // The clamp makes the last round end at exactly k = 1, so the camera stops on `to` and the
    // next step can begin there without a jump. The loop runs at least once.
    for (double k = 0; k < 1; ++count) {
        co_await frames::next();
        // Counts as a touch in each frame; otherwise the rate could fall to that of an untouched
        // screen in the middle of the move.
        player.screen.frame_rate().touched();
        k = math::clamp((frames::now() - begun) / to.seconds, 0, 1);
        const double eased = math::smoothstep(0, 1, k);
        // The zoom changes by equal ratios, not by equal amounts: halfway from 0.45 to 1 it is
        // 0.45 · √(1 / 0.45), about 0.67. Hence neither zoom may be 0.
        show(map, from.cell.lerp(to.cell, eased), from.zoom * math::pow(to.zoom / from.zoom, eased));
        const double now = clocks::steady();
        longest = std::max(longest, now - std::exchange(last, now));
    }
    const double seconds = std::max(1e-3, clocks::steady() - start);
    const double pictures = dev::memory_of_pictures();
    tell("PAN %s кадров=%d кс=%.1f макс_кадр=%.1f мс static=%.0fM tex=%.0fM video=%.0fM зум=%.2f %s", to.name,
         count, count / seconds, longest * 1000, dev::memory_in_use(), pictures, pictures, to.zoom,
         dev::map_counters(map));
}

/// From one place to the next, with a line for each.
Task<> visit_places(Player& player, Said said, Rect area) {
    const DevWords& words = said.all;
    MapView& map = player.screen.map_view();
    // The zoom at which the width of the area fills the view. If 30 cells are seen at zoom 1 and
    // the area is 120 wide, it is 1 · 30 / 120 = 0.25. It is read from the map's present view, so
    // the map has to be shown before.
    const double far = map.zoom() * map.seen_cells().width() / area.width();
    std::vector<Step> steps =
        words.has("panat") ? wanted_steps(player.game(), said) : usual_steps(area.center(), far);
    if (words.has("bosspose"))
        steps.insert(steps.end(), {{"boss_troll", {61, 79}, 1.2, 2}, {"boss_golem", {99, 90}, 1.2, 2}});
    co_await frames::after(said.real("panwait", 3));
    Step from{"", area.center(), far};
    show(map, from.cell, from.zoom);
    co_await frames::after(1);
    for (const Step& step : steps) {
        auto moving = move_to(player, from, step);
        co_await std::move(moving);
        from = step;
        if (!words.has("panshot")) continue;
        // Only after this has the last position of the camera been drawn, and the picture shows
        // the place itself.
        co_await frames::drawn();
        keep_picture(player, words.text("panshot") + "/" + step.name + ".png");
    }
    tell("PAN конец");
}

}  // namespace

Task<> dev::open_map(Player& player, Said said) {
    constexpr int FRAMES = 20;
    const std::string wait = said.all.has("panwait") ? said.all.text("panwait") : "5";
    tell("PAINTOPEN ждёт %s с", wait);
    co_await frames::after(said.real("panwait", 5));
    tell("PAINTOPEN start");
    player.change(profile::on, true);
    // The counter runs on from earlier work, so its value is kept here and subtracted below;
    // load_ms then holds only what this opening took.
    const double pictures = profile::spent.get("pictures");
    player.screen.show_screen(View::map);
    OpeningFrames opening;
    // The clock starts once show_screen() has returned, so the first of the times reaches from
    // there to the next frame and leaves out the call itself.
    for (double last = clocks::steady(); std::ssize(opening.frames_ms) < FRAMES;) {
        co_await frames::next();
        const double now = clocks::steady();
        opening.frames_ms.push_back(dev::tenth((now - std::exchange(last, now)) * 1000));
    }
    opening.max_ms = std::ranges::max(opening.frames_ms);
    const LandPaint& paint = player.screen.map_view().ground_paint();
    opening.paint_on = paint.set() != nullptr;
    opening.loaded = paint.held().pictures;
    opening.load_ms = tenth((profile::spent.get("pictures") - pictures) / 1000);
    tell("PAINTOPEN %s", json::text(opening));
}

Task<> dev::pan_over_map(Player& player, Said said) {
    player.is_panning = true;
    GameState& game = player.game();
    const DevWords& words = said.all;
    if (words.has("paintobjs")) tell_things(game, USUAL);
    const double side = game.kingdom->size();
    // The area is not only what is opened but also what the usual tour centres on and fits into
    // the view, so `panreveal` changes the zoom of the overview as well.
    const Rect area = words.text("panreveal") == "1" ? Rect{0, 0, side, side} : USUAL;
    reveal_area(game, area);
    player.screen.show_screen(View::map);
    if (words.has("paintpath")) go_there(game, {said.real("scoutx", 40), said.real("scouty", 140)});
    auto moving = words.has("occwalk") ? walk_behind_cover(player, said) : visit_places(player, said, area);
    co_await std::move(moving);
    player.is_panning = false;
    // With `shot` it is take_pictures() that ends the program, after its picture; ending it here
    // could come too early for that.
    if (words.has("panquit") && !words.has("shot")) player.end();
}
