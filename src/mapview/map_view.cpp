#include "mapview/map_view.h"

#include "base/format.h"
#include "base/profile.h"
#include "engine/frames.h"
#include "game/city/sight.h"
#include "game/march/marches.h"
#include "game/march/position.h"
#include "mapview/areas.h"
#include "mapview/bridges.h"
#include "mapview/city_states.h"
#include "mapview/clouds.h"
#include "mapview/fog.h"
#include "mapview/gates.h"
#include "mapview/ground.h"
#include "mapview/holy.h"
#include "mapview/hud_areas.h"
#include "mapview/icons.h"
#include "mapview/kingdom_view.h"
#include "mapview/land_names.h"
#include "mapview/marches.h"
#include "mapview/objects.h"
#include "mapview/order_preview.h"
#include "mapview/own_land.h"
#include "mapview/painted_ground.h"
#include "mapview/pictures.h"
#include "mapview/raids.h"
#include "mapview/scenery.h"
#include "mapview/selection.h"
#include "mapview/water.h"

namespace {

constexpr double FIRST_ZOOM = 0.6;
constexpr double ZOOMS_WITHIN = 0.25;  // seconds
constexpr double MARCH_SIGHT = 3;      // cells
/// Plates walk along with their armies. So often they look for room again, in seconds.
constexpr double PLATES_EVERY = 0.25;

}  // namespace

double MapFrame::label_size() const {
    constexpr double LEGIBLE = 13;  // on the canvas
    if (is_far()) return std::floor(17 / zoom);
    return math::clamp(std::floor(19 / zoom), 18, std::max(60.0, std::floor(LEGIBLE / zoom)));
}

bool MapFrame::is_beside_field(Vec2 cell) const {
    constexpr double HIGHER = 1, HALF_WIDTH = 4, AROUND = 3;
    return std::ranges::any_of(fields, [cell](Vec2 field) {
        const Vec2 away = cell - field + Vec2{0, HIGHER};
        return Vec2{std::max(0.0, std::abs(away.x) - HALF_WIDTH), away.y}.length() < AROUND;
    });
}

MapView::MapView(Canvas& canvas, GameState& game, MapHost& host)
    : canvas(canvas),
      game(game),
      host(host),
      layers(canvas.world()),
      paint_progress(canvas),
      armies(game, host),
      drawn(*this, game, host),
      taps(*this, game, host) {
    show();
    passed = frames::passed().connect([this](double seconds) { pass(seconds); });
    changed = game.changed.connect([this] { ++frame.world; });
}

void MapView::read_ahead() { MapGround::read_ahead(); }

void MapView::setup() {
    make_painters();
    deselect();
    zooming.reset();
    set_camera({.position = game.home_pos() * land->tile, .zoom = FIRST_ZOOM, .offset = {}, .limits = {}});
}

void MapView::resume() {
    const Camera place = own_camera;
    std::vector<Id> marches = chosen;
    setup();
    set_camera(place);
    select(std::move(marches));
    forget_lost_marches();
}

/// Nothing stays of a former land.
void MapView::make_painters() {
    painters.clear();
    land.emplace(game);
    frame.paint = nullptr;
    paint.emplace(*land, host.painted_land(), all_trials);
    trees.emplace(*land, *paint, all_trials);
    ++frame.world;
    badges.emplace(layers.badges, places);
    labels.emplace(layers, places, *land);
    const MapStage stage{*land, layers, places, *badges, *labels, *trees, host, all_trials};
    const auto add = [this](auto painter) { painters.push_back(std::move(painter)); };
    add(std::make_unique<MapGround>(stage));
    auto ground_colours = std::make_unique<MapSoil>(stage);
    soil = ground_colours.get();
    add(std::move(ground_colours));
    add(std::make_unique<MapPaintedGround>(stage, *paint));
    add(std::make_unique<MapWater>(stage));
    add(std::make_unique<MapBridges>(stage));
    add(std::make_unique<MapAreas>(stage));
    add(std::make_unique<MapScenery>(stage));
    auto all_gates = std::make_unique<MapGates>(stage);
    MapGates& gates = *all_gates;
    add(std::move(all_gates));
    add(std::make_unique<MapObjectsPainter>(stage));
    add(std::make_unique<MapHolySites>(stage));
    add(std::make_unique<MapHome>(stage, city_move));
    add(std::make_unique<MapCityStates>(stage));
    add(std::make_unique<MapKingdomView>(stage));
    add(std::make_unique<MapIcons>(stage));
    add(std::make_unique<MapLandNames>(stage));
    add(std::make_unique<MapClouds>(stage));
    add(std::make_unique<MapFog>(stage));
    add(std::make_unique<MapRaids>(stage));
    auto all_fights = std::make_unique<MapFights>(stage, game, armies, chosen);
    fights = all_fights.get();
    add(std::move(all_fights));
    add(std::make_unique<MapMarches>(stage, armies, *fights, chosen, gates));
    add(std::make_unique<MapOwnLand>(stage, chosen, drawn));
    add(std::make_unique<MapOrderPreview>(stage, game, armies, drawn));
    layers.show_only_ground(all_trials.shows_only_ground);
}

void MapView::set_active(bool on) {
    is_active = on && land;
    if (paint && !on) paint->leave();
    forget_fingers();
    show();
    if (is_active) canvas.set_camera(own_camera);
}

void MapView::set_frozen(bool on) {
    is_frozen = on;
    show();
}

void MapView::show() { layers.root.set_visible(is_active && !is_frozen); }

// The camera.

MapLens MapView::lens() const { return {land ? land->size : Vec2{}, canvas.size(), land && land->is_big}; }

void MapView::set_camera(const Camera& camera) {
    const bool moved = own_camera != camera;
    own_camera = camera;
    if (is_active) canvas.set_camera(own_camera);
    if (!moved) return;
    has_moved = true;
    view_changed();
}

/// Tells when that leads to another level.
void MapView::move_camera(const Camera& camera) {
    const int before = zoom_level();
    set_camera(camera);
    if (const int level = zoom_level(); level != before) enter_level(level);
}

void MapView::center_on(Vec2 cell) {
    Camera camera = own_camera;
    camera.position = cell * land->tile;
    set_camera(camera);
}

void MapView::look_at_cell(Vec2 cell) {
    center_on(cell);
    set_camera(lens().clamped(own_camera, false));
}

void MapView::play_move(Vec2 from) {
    city_move = {from, game.sys_time()};
    if (!is_active) return;
    center_on(from);
    following = follow_move();
}

Task<> MapView::follow_move() {
    co_await frames::after(0.8 * CityMove::OUT);
    if (is_active) center_on(game.home_pos());
}

void MapView::step_zoom(int dir) { set_zoom_level(std::clamp(zoom_level() - dir, 0, 2)); }

void MapView::set_zoom_level(int level) {
    zooming = {.from = own_camera.zoom, .to = lens().level_zoom(level)};
    enter_level(level);
}

/// Nobody leads armies over the whole kingdom without seeing where they go.
void MapView::enter_level(int level) {
    if (level == 2) deselect();
    zoom_level_changed(level);
}

void MapView::go_on_zooming(double seconds) {
    if (!zooming) return;
    zooming->passed = std::min(zooming->passed + seconds, ZOOMS_WITHIN);
    const double share = 0.5 - 0.5 * math::cos(math::PI * zooming->passed / ZOOMS_WITHIN);
    Camera camera = own_camera;
    camera.zoom = math::lerp(zooming->from, zooming->to, share);
    set_camera(lens().clamped(camera, false));
    if (zooming->passed == ZOOMS_WITHIN) zooming.reset();
}

Rect MapView::view() const {
    const Vec2 half = canvas.size() / (2 * own_camera.zoom);
    return Rect::around(own_camera.position - half, own_camera.position + half);
}

Rect MapView::to_world(const Rect& on_canvas) const {
    return own_camera.view(canvas.size()).inverse().around(on_canvas);
}

Vec2 MapView::to_cell(Vec2 on_canvas) const {
    return own_camera.view(canvas.size()).inverse() * on_canvas / land->tile;
}

Vec2 MapView::to_canvas(Vec2 cell) const { return own_camera.view(canvas.size()) * (cell * land->tile); }

Rect MapView::seen_cells() const {
    const Rect seen = view();
    return {seen.left / land->tile, seen.top / land->tile, seen.right / land->tile, seen.bottom / land->tile};
}

// Fingers, and the armies that they choose and send.

void MapView::take(const InputEvent& event) {
    if (!is_active) return;
    if (host.covered()) return forget_fingers();
    const Gestures::Meaning meaning = gestures.take(event);
    if (meaning.press) drawn.begin(*meaning.press);
    if (meaning.broken_off) drawn.cancel();
    if (drawn.is_held() && !drawn.is_outside()) {
        if (meaning.motion != Vec2{}) drawn.move(event.position);
        if (!meaning.release) return;
        const bool is_tap = drawn.is_tap(*meaning.release);
        drawn.finish();
        if (is_tap) taps.tap(*meaning.release);
        return;
    }
    if (meaning.tap) return taps.tap(*meaning.tap);
    if (meaning.zoom != 1 || meaning.motion != Vec2{}) zooming.reset();
    if (meaning.zoom != 1) move_camera(lens().zoomed(own_camera, meaning.zoom));
    if (meaning.motion != Vec2{}) move_camera(lens().dragged(own_camera, meaning.motion));
}

void MapView::forget_fingers() {
    gestures.forget();
    drawn.cancel();
}

/// The city or a window can come amid a touch.
void MapView::watch_fingers() {
    if (host.covered()) forget_fingers();
}

void MapView::select(std::vector<Id> marches) {
    if (marches.empty() && chosen.empty()) return;
    chosen = std::move(marches);
    ++frame.world;  // their plates tell more
    selection_changed();
}

void MapView::select_all_column(Id lead) {
    select(selection::all(game, lead));
    game.toast(text::filled("Выбрано отрядов: %d", chosen.size()));
}

void MapView::select_all_in_sight(Id lead) {
    const Rect seen = seen_cells();
    select(selection::in_sight(game, lead,
                               [&](const March& march) { return seen.contains(armies.place(march)); }));
    game.toast(chosen.size() > 1 ? text::filled("Выбрано отрядов: %d — тяните любой к цели", chosen.size())
                                 : "В кадре один отряд");
}

/// Those that are home, or lost.
void MapView::forget_lost_marches() {
    const auto is_lost = [this](Id march) { return !rules::march_by_id(game, march); };
    if (std::ranges::none_of(chosen, is_lost)) return;
    std::vector<Id> left = chosen;
    std::erase_if(left, is_lost);
    select(std::move(left));
}

std::optional<Vec2> MapView::march_vis(Id id) const {
    const March* const march = rules::march_by_id(game, id);
    if (!land || !march || rules::in_rally_army(*march)) return {};
    return to_canvas(armies.place(*march));
}

std::optional<Rect> MapView::selected_plate() const {
    if (!is_active || places.selected_plate.empty()) return {};
    return own_camera.view(canvas.size()).around(places.selected_plate);
}

std::vector<Rect> MapView::plates() const {
    std::vector<Rect> found;
    if (!is_active) return found;
    const Matrix view = own_camera.view(canvas.size());
    for (const FramePlaces::Taken& taken : places.taken())
        if (taken.kind == FramePlaces::plate && taken.area != places.selected_plate)
            found.push_back(view.around(taken.area));
    return found;
}

std::optional<KingdomMap::Order> MapView::order() const {
    return drawn.is_live() ? std::optional(drawn.order()) : std::nullopt;
}

bool MapView::column_order_begin(Id march, Vec2 on_canvas) {
    if (!is_active || host.covered()) return false;
    gestures.forget();
    return drawn.begin_outside(march, on_canvas);
}

void MapView::column_order_move(Vec2 on_canvas) {
    if (drawn.is_outside()) drawn.move(on_canvas);
}

void MapView::column_order_end() {
    if (drawn.is_outside()) drawn.finish();
}

void MapView::column_order_cancel() {
    if (drawn.is_outside()) drawn.cancel();
}

// What happens in each frame.

void MapView::pass(double seconds) {
    // The player has left this land, and nobody has shown him the next one yet.
    if (!land || !game.has_game() || game.kingdom != &land->kingdom) return;
    const bool has_pictures = map_pictures::ready();
    has_moved |= std::exchange(frame.has_pictures, has_pictures) != has_pictures;
    for (const auto& painter : painters) painter->work();
    forget_lost_marches();
    frame.city = &shown_city.look(game, host.fights());
    armies.pass(seconds, *land);
    paint->look(view(), own_camera.zoom);
    paint_progress.tell(is_active ? paint->progress() : PaintCache::Progress(), host.hud_part("nav_bottom"));
    if (!is_active) return;
    paint->keep();
    frame.t += seconds;
    go_on_zooming(seconds);
    watch_fingers();
    reveal_marches();
    if (is_frozen) return;

    const double start = clocks::steady();
    frame.now = game.sys_time();
    frame.zoom = own_camera.zoom;
    frame.level = zoom_level();
    frame.view = view();
    if (const PaintedLand* const now = paint->set(); std::exchange(frame.paint, now) != now) ++frame.world;
    look_for_fights();
    look_for_news();
    if (frame.is_new) {
        places.begin(frame.view);
        if (!faded.empty()) places.faded = to_world(faded);
        for (const Rect& area : hud_areas(host, canvas.size(), frame.is_far()))
            places.take(to_world(area), FramePlaces::hud);
        badges->begin(frame);
        labels->begin(frame);
    }
    for (const auto& painter : painters) painter->update(frame);
    if (frame.is_new) {
        badges->end();
        labels->end(frame);
    }
    tremble(seconds);
    profile::add("map_view", start);
}

void MapView::look_for_news() {
    const std::uint64_t objects_before = objects_place;
    land->kingdom.objects.changes_since(objects_place);
    const auto second = static_cast<std::int64_t>(frame.now);
    if (objects_place != objects_before || game.fog_v != last_fog || second != last_second) ++frame.world;
    last_fog = game.fog_v;
    last_second = second;
    const Vec2 size = canvas.size();
    has_moved |= std::exchange(last_size, size) != size;
    has_moved |= faded != next_faded;
    faded = std::exchange(next_faded, {});
    has_moved |= !game.incoming.empty();  // armies move in each frame, and their plates with them
    if (const bool walks = !game.marches.empty() || !host.others().empty(); walks && frame.t >= plates_at) {
        plates_at = frame.t + PLATES_EVERY;
        has_moved = true;
    }
    frame.is_new = std::exchange(has_moved, false) || std::exchange(last_world, frame.world) != frame.world;
}

void MapView::look_for_fights() {
    std::vector<Id> fought = fights->fought();
    std::vector<Vec2> fields = fights->in_field();
    const double fire = fights->raid_fire();
    if (fought != frame.fought || fields != frame.fields || fire != frame.raid_fire ||
        fights->is_at_home() != frame.is_raided)
        ++frame.world;
    frame.fought = std::move(fought);
    frame.fields = std::move(fields);
    frame.raid_fire = fire;
    frame.is_raided = fights->is_at_home();
}

/// Heavy blows shake the ground.
void MapView::tremble(double seconds) {
    constexpr double FARTHEST = 7;  // on the canvas
    const double strength = fights->take_shake(seconds);
    if (strength == 0 && !trembles) return;
    trembles = strength > 0;
    Camera camera = own_camera;
    camera.offset =
        Vec2{math::sin(97 * frame.t), math::sin(131 * frame.t + 1)} * (strength * FARTHEST / camera.zoom);
    canvas.set_camera(camera);
}

std::optional<KingdomMap::Replay> MapView::replay() const {
    return is_active && fights ? fights->shown_replay() : std::nullopt;
}

void MapView::play_replay(Id report) {
    constexpr Vec2 MIDDLE{0.5, -1};  // of what the fight covers
    if (!fights || !fights->play(report)) return;
    set_zoom_level(0);
    center_on(fights->replay_place().value_or(game.home_pos()) + MIDDLE);
}

void MapView::end_replay() {
    if (fights) fights->end_replay();
}

void MapView::reveal_marches() {
    for (const March& march : game.marches)
        rules::reveal(game, rules::march_pos(game, march, game.sys_time()), MARCH_SIGHT);
}
