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
    : canvas_(canvas),
      game_(game),
      host_(host),
      layers_(canvas.world()),
      paint_progress_(canvas),
      armies_(game, host),
      drawn_(*this, game, host),
      taps_(*this, game, host) {
    show();
    passed_ = frames::passed().connect([this](double seconds) { pass(seconds); });
    changed_ = game.changed.connect([this] { ++frame_.world; });
}

void MapView::read_ahead() { MapGround::read_ahead(); }

void MapView::setup() {
    make_painters();
    deselect();
    zooming_.reset();
    set_camera({.position = game_.home_pos() * land_->tile, .zoom = FIRST_ZOOM, .offset = {}, .limits = {}});
}

void MapView::resume() {
    // Mostly it is the same land, and its pictures are there.
    if (!land_ || &land_->kingdom != game_.kingdom) renew();
}

void MapView::renew() {
    const Camera place = own_camera_;
    std::vector<Id> marches = chosen_;
    setup();
    set_camera(place);
    select(std::move(marches));
    forget_lost_marches();
}

/// Nothing stays of a former land.
void MapView::make_painters() {
    painters_.clear();
    land_.emplace(game_);
    objects_.emplace(land_->kingdom.objects);
    frame_.paint = nullptr;
    paint_.emplace(*land_, host_.painted_land(), all_trials_);
    trees_.emplace(*land_, *paint_, all_trials_);
    ++frame_.world;
    badges_.emplace(layers_.badges, places_);
    labels_.emplace(layers_, places_, *land_);
    const MapStage stage{*land_,   *objects_, layers_, places_,    *badges_,
                         *labels_, *trees_,   host_,   all_trials_};
    const auto add = [this](auto painter) { painters_.push_back(std::move(painter)); };
    add(std::make_unique<MapGround>(stage));
    auto ground_colours = std::make_unique<MapSoil>(stage);
    soil_ = ground_colours.get();
    add(std::move(ground_colours));
    add(std::make_unique<MapPaintedGround>(stage, *paint_));
    add(std::make_unique<MapWater>(stage));
    add(std::make_unique<MapBridges>(stage));
    add(std::make_unique<MapAreas>(stage));
    add(std::make_unique<MapScenery>(stage));
    auto all_gates = std::make_unique<MapGates>(stage);
    MapGates& gates = *all_gates;
    add(std::move(all_gates));
    add(std::make_unique<MapObjectsPainter>(stage));
    add(std::make_unique<MapHolySites>(stage));
    add(std::make_unique<MapHome>(stage, city_move_));
    add(std::make_unique<MapCityStates>(stage));
    add(std::make_unique<MapKingdomView>(stage));
    add(std::make_unique<MapIcons>(stage));
    add(std::make_unique<MapLandNames>(stage));
    add(std::make_unique<MapClouds>(stage));
    add(std::make_unique<MapFog>(stage));
    add(std::make_unique<MapRaids>(stage));
    auto all_fights = std::make_unique<MapFights>(stage, game_, armies_, chosen_);
    fights_ = all_fights.get();
    add(std::move(all_fights));
    add(std::make_unique<MapMarches>(stage, armies_, *fights_, chosen_, gates));
    add(std::make_unique<MapOwnLand>(stage, chosen_, drawn_));
    add(std::make_unique<MapOrderPreview>(stage, game_, armies_, drawn_));
    layers_.show_only_ground(all_trials_.shows_only_ground);
}

void MapView::set_active(bool on) {
    is_active_ = on && land_;
    if (paint_ && !on) paint_->leave();
    forget_fingers();
    show();
    if (is_active_) canvas_.set_camera(own_camera_);
}

void MapView::set_frozen(bool on) {
    is_frozen_ = on;
    show();
    if (!on) pass(0);  // the next frame is to show what has happened meanwhile
}

void MapView::show() { layers_.root.set_visible(is_active_ && !is_frozen_); }

// The camera.

MapLens MapView::lens() const {
    return {land_ ? land_->size : Vec2{}, canvas_.size(), land_ && land_->is_big};
}

void MapView::set_camera(const Camera& camera) {
    const bool moved = own_camera_ != camera;
    own_camera_ = camera;
    if (is_active_) canvas_.set_camera(own_camera_);
    if (!moved) return;
    has_moved_ = true;
    view_changed();
}

/// Tells when that leads to another level.
void MapView::move_camera(const Camera& camera) {
    const int before = zoom_level();
    set_camera(camera);
    if (const int level = zoom_level(); level != before) enter_level(level);
}

void MapView::center_on(Vec2 cell) {
    Camera camera = own_camera_;
    camera.position = cell * land_->tile;
    set_camera(camera);
}

void MapView::look_at_cell(Vec2 cell) {
    center_on(cell);
    set_camera(lens().clamped(own_camera_, false));
}

void MapView::play_move(Vec2 from) {
    city_move_ = {from, game_.sys_time()};
    if (!is_active_) return;
    center_on(from);
    following_ = follow_move();
}

Task<> MapView::follow_move() {
    co_await frames::after(0.8 * CityMove::OUT);
    if (is_active_) center_on(game_.home_pos());
}

void MapView::step_zoom(int dir) { set_zoom_level(std::clamp(zoom_level() - dir, 0, 2)); }

void MapView::set_zoom_level(int level) {
    zooming_ = {.from = own_camera_.zoom, .to = lens().level_zoom(level)};
    enter_level(level);
}

/// Nobody leads armies over the whole kingdom without seeing where they go.
void MapView::enter_level(int level) {
    if (level == 2) deselect();
    zoom_level_changed(level);
}

void MapView::go_on_zooming(double seconds) {
    if (!zooming_) return;
    zooming_->passed = std::min(zooming_->passed + seconds, ZOOMS_WITHIN);
    const double share = 0.5 - 0.5 * math::cos(math::PI * zooming_->passed / ZOOMS_WITHIN);
    Camera camera = own_camera_;
    camera.zoom = math::lerp(zooming_->from, zooming_->to, share);
    set_camera(lens().clamped(camera, false));
    if (zooming_->passed == ZOOMS_WITHIN) zooming_.reset();
}

Rect MapView::view() const {
    const Vec2 half = canvas_.size() / (2 * own_camera_.zoom);
    return Rect::around(own_camera_.position - half, own_camera_.position + half);
}

Rect MapView::to_world(const Rect& on_canvas) const {
    return own_camera_.view(canvas_.size()).inverse().around(on_canvas);
}

Vec2 MapView::to_cell(Vec2 on_canvas) const {
    return own_camera_.view(canvas_.size()).inverse() * on_canvas / land_->tile;
}

Vec2 MapView::to_canvas(Vec2 cell) const { return own_camera_.view(canvas_.size()) * (cell * land_->tile); }

Rect MapView::seen_cells() const {
    const Rect seen = view();
    return {seen.left / land_->tile, seen.top / land_->tile, seen.right / land_->tile,
            seen.bottom / land_->tile};
}

// Fingers, and the armies that they choose and send.

void MapView::take(const InputEvent& event) {
    if (!is_active_) return;
    if (host_.covered()) return forget_fingers();
    const Gestures::Meaning meaning = gestures_.take(event);
    if (meaning.press) drawn_.begin(*meaning.press);
    if (meaning.broken_off) drawn_.cancel();
    if (drawn_.is_held() && !drawn_.is_outside()) {
        if (meaning.motion != Vec2{}) drawn_.move(event.position);
        if (!meaning.release) return;
        const bool is_tap = drawn_.is_tap(*meaning.release);
        drawn_.finish();
        if (is_tap) taps_.tap(*meaning.release);
        return;
    }
    if (meaning.tap) return taps_.tap(*meaning.tap);
    if (meaning.zoom != 1 || meaning.motion != Vec2{}) zooming_.reset();
    if (meaning.zoom != 1) move_camera(lens().zoomed(own_camera_, meaning.zoom));
    if (meaning.motion != Vec2{}) move_camera(lens().dragged(own_camera_, meaning.motion));
}

void MapView::forget_fingers() {
    gestures_.forget();
    drawn_.cancel();
}

/// The city or a window can come amid a touch.
void MapView::watch_fingers() {
    if (host_.covered()) forget_fingers();
}

void MapView::select(std::vector<Id> marches) {
    if (marches.empty() && chosen_.empty()) return;
    chosen_ = std::move(marches);
    ++frame_.world;  // their plates tell more
    selection_changed();
}

void MapView::select_all_column(Id lead) {
    select(selection::all(game_, lead));
    game_.toast(text::filled("Выбрано отрядов: %d", chosen_.size()));
}

void MapView::select_all_in_sight(Id lead) {
    const Rect seen = seen_cells();
    select(selection::in_sight(game_, lead,
                               [&](const March& march) { return seen.contains(armies_.place(march)); }));
    game_.toast(chosen_.size() > 1 ? text::filled("Выбрано отрядов: %d — тяните любой к цели", chosen_.size())
                                   : "В кадре один отряд");
}

/// Those that are home, or lost.
void MapView::forget_lost_marches() {
    const auto is_lost = [this](Id march) { return !rules::march_by_id(game_, march); };
    if (std::ranges::none_of(chosen_, is_lost)) return;
    std::vector<Id> left = chosen_;
    std::erase_if(left, is_lost);
    select(std::move(left));
}

std::optional<Vec2> MapView::march_vis(Id id) const {
    const March* const march = rules::march_by_id(game_, id);
    if (!land_ || !march || rules::in_rally_army(*march)) return {};
    return to_canvas(armies_.place(*march));
}

std::optional<Rect> MapView::selected_plate() const {
    if (!is_active_ || places_.selected_plate.empty()) return {};
    return own_camera_.view(canvas_.size()).around(places_.selected_plate);
}

std::vector<Rect> MapView::plates() const {
    std::vector<Rect> found;
    if (!is_active_) return found;
    const Matrix view = own_camera_.view(canvas_.size());
    for (const FramePlaces::Taken& taken : places_.taken())
        if (taken.kind == FramePlaces::plate && taken.area != places_.selected_plate)
            found.push_back(view.around(taken.area));
    return found;
}

std::optional<KingdomMap::Order> MapView::order() const {
    return drawn_.is_live() ? std::optional(drawn_.order()) : std::nullopt;
}

bool MapView::column_order_begin(Id march, Vec2 on_canvas) {
    if (!is_active_ || host_.covered()) return false;
    gestures_.forget();
    return drawn_.begin_outside(march, on_canvas);
}

void MapView::column_order_move(Vec2 on_canvas) {
    if (drawn_.is_outside()) drawn_.move(on_canvas);
}

void MapView::column_order_end() {
    if (drawn_.is_outside()) drawn_.finish();
}

void MapView::column_order_cancel() {
    if (drawn_.is_outside()) drawn_.cancel();
}

// What happens in each frame.

void MapView::pass(double seconds) {
    // The player has left this land, and nobody has shown him the next one yet.
    if (!land_ || !game_.has_game() || game_.kingdom != &land_->kingdom) return;
    const bool has_pictures = map_pictures::ready();
    has_moved_ |= std::exchange(frame_.has_pictures, has_pictures) != has_pictures;
    for (const auto& painter : painters_) painter->work();
    forget_lost_marches();
    frame_.city = &shown_city_.look(game_, host_.fights());
    if (objects_->look(game_, host_, fights_->undecided())) ++frame_.world;
    armies_.pass(seconds, *land_);
    if (is_active_) go_on_zooming(seconds);
    paint_->look(view(), own_camera_.zoom);
    paint_progress_.tell(is_active_ ? paint_->progress() : PaintCache::Progress(),
                         host_.hud_part("nav_bottom"));
    if (!is_active_) return;
    paint_->keep();
    frame_.t += seconds;
    watch_fingers();
    reveal_marches();
    if (is_frozen_) return;

    const double start = clocks::steady();
    frame_.now = game_.sys_time();
    frame_.zoom = own_camera_.zoom;
    frame_.level = zoom_level();
    frame_.view = view();
    if (const PaintedLand* const now = paint_->set(); std::exchange(frame_.paint, now) != now) ++frame_.world;
    look_for_fights();
    look_for_news();
    if (frame_.is_new) {
        places_.begin(frame_.view);
        if (!faded_.empty()) places_.faded = to_world(faded_);
        for (const Rect& area : hud_areas(host_, canvas_.size(), frame_.is_far()))
            places_.take(to_world(area), FramePlaces::hud);
        badges_->begin(frame_);
        labels_->begin(frame_);
    }
    for (const auto& painter : painters_) painter->update(frame_);
    if (frame_.is_new) {
        badges_->end();
        labels_->end(frame_);
    }
    tremble(seconds);
    profile::add("map_view", start);
}

void MapView::look_for_news() {
    const std::uint64_t objects_before = objects_place_;
    land_->kingdom.objects.changes_since(objects_place_);
    const auto second = static_cast<std::int64_t>(frame_.now);
    if (objects_place_ != objects_before || game_.fog_v != last_fog_ || second != last_second_)
        ++frame_.world;
    last_fog_ = game_.fog_v;
    last_second_ = second;
    const Vec2 size = canvas_.size();
    has_moved_ |= std::exchange(last_size_, size) != size;
    has_moved_ |= faded_ != next_faded_;
    faded_ = std::exchange(next_faded_, {});
    has_moved_ |= !game_.incoming.empty();  // armies move in each frame, and their plates with them
    if (const bool walks = !game_.marches.empty() || !host_.others().empty();
        walks && frame_.t >= plates_at_) {
        plates_at_ = frame_.t + PLATES_EVERY;
        has_moved_ = true;
    }
    frame_.is_new =
        std::exchange(has_moved_, false) || std::exchange(last_world_, frame_.world) != frame_.world;
}

void MapView::look_for_fights() {
    std::vector<Id> fought = fights_->fought();
    std::vector<Vec2> fields = fights_->in_field();
    const double fire = fights_->raid_fire();
    if (fought != frame_.fought || fields != frame_.fields || fire != frame_.raid_fire ||
        fights_->is_at_home() != frame_.is_raided)
        ++frame_.world;
    frame_.fought = std::move(fought);
    frame_.fields = std::move(fields);
    frame_.raid_fire = fire;
    frame_.is_raided = fights_->is_at_home();
}

/// Heavy blows shake the ground.
void MapView::tremble(double seconds) {
    constexpr double FARTHEST = 7;  // on the canvas
    const double strength = fights_->take_shake(seconds);
    if (strength == 0 && !trembles_) return;
    trembles_ = strength > 0;
    Camera camera = own_camera_;
    camera.offset =
        Vec2{math::sin(97 * frame_.t), math::sin(131 * frame_.t + 1)} * (strength * FARTHEST / camera.zoom);
    canvas_.set_camera(camera);
}

std::optional<KingdomMap::Replay> MapView::replay() const {
    return is_active_ && fights_ ? fights_->shown_replay() : std::nullopt;
}

void MapView::play_replay(Id report) {
    constexpr Vec2 MIDDLE{0.5, -1};  // of what the fight covers
    if (!fights_ || !fights_->play(report)) return;
    set_zoom_level(0);
    center_on(fights_->replay_place().value_or(game_.home_pos()) + MIDDLE);
}

void MapView::end_replay() {
    if (fights_) fights_->end_replay();
}

void MapView::reveal_marches() {
    for (const March& march : game_.marches)
        rules::reveal(game_, rules::march_pos(game_, march, game_.sys_time()), MARCH_SIGHT);
}
