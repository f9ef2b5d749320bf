#include "screens/city/city_view.h"

#include <cstdio>

#include "base/format.h"
#include "base/profile.h"
#include "base/text.h"
#include "engine/frames.h"
#include "game/city/buildings.h"
#include "kit/gfx.h"
#include "kit/ui.h"
#include "screens/city/camera.h"
#include "screens/city/pictures.h"

CityView::CityView(Canvas& canvas, Controls& controls, GameState& game, Sound& sound, CityHost& host)
    : canvas_(canvas),
      game_(game),
      sound_(sound),
      host_(host),
      root_(&canvas.world()),
      light_(canvas.add_layer(1)),
      overlay_(controls.add_layer(1)),
      marks_(overlay_, canvas, game, host),
      celebrations_(overlay_) {
    light_.set_painter([&canvas](Item& item) {
        const Vec2 size = canvas.size();
        item.draw_texture_rect(Gfx::vignette(), {0, 0, size.x, size.y});
    });
    resized_ = controls.resized.connect([this] {
        light_.repaint();
        // Also while the world stands still.
        if (this->game_.has_game()) marks_.update(t_anim_, celebrations_.celebrating());
    });
    overlay_.add_tag("world");
    set_active(false);
    passed_ = frames::passed().connect([this](double seconds) { pass(seconds); });
    collected_ = game.collected.connect([this](BuildingId key, Resource resource, double amount) {
        const CitySprite* const sprite = sprite_of(key);
        if (!is_active_ || !sprite || amount < 1) return;
        const Rect picture = sprite->picture();
        const Vec2 point = picture.center() - Vec2{0, 0.35 * picture.height()};
        celebrations_.show_gain(resource, amount, this->canvas_.to_canvas(point));
    });
}

void CityView::setup() {
    scenery_.reset();
    sprites_.clear();
    standings_.clear();
    celebrations_.clear();

    plan_ = city::plan_city(game_.race, [](const std::string& name) { return bool(city::picture(name)); });
    life_.settle(plan_, game_.race);
    for (Item* const part : {&ground_.item, &layers_.life}) part->set_subtree_material(Gfx::mat("grade"));
    scenery_.emplace(layers_, plan_, game_.race);
    sprites_.reserve(data().buildings.size());
    put_gate();
    put_buildings();
    for (const Placed& building : sprites_) standings_.push_back({building.key, &building.sprite});
    marks_.set_buildings(standings_);
    marks_.set_visible(true);
    set_camera(city::first_look());
    refresh();
}

void CityView::put_gate() {
    const Texture texture = city::picture("gate_" + std::string(name_of(game_.race)));
    if (!texture) return;
    CitySprite gate(layers_.sorted,
                    {texture, CitySprite::frame_of(texture), city::iso(city::GATE), {0.95, 0.95}});
    gate.cast_shadow(layers_.shadows, 0.6, 1.1, city::ON_CORNER);
    sprites_.push_back({rules::WALL, std::move(gate), {}});
}

void CityView::put_buildings() {
    constexpr double FILLS = 0.92, FOOT = 0.06;  // of the plot's width, of the picture's height
    for (const Building& row : data().buildings) {
        const city::Slot* const slot = city::slot_of(row.id);
        if (!slot) continue;
        const Texture texture = UI::building_tex(game_.race, row.id);
        const double scale = slot->side * city::TW * FILLS / std::max(1, texture.width());
        const Vec2 front = city::iso(slot->at) + Vec2{0, slot->side * city::TH / 2 * FILLS};
        CitySprite sprite(
            layers_.sorted,
            {texture, CitySprite::frame_of(texture, FOOT * texture.height()), front, {scale, scale}});
        sprite.cast_shadow(layers_.shadows, 0.62, 1, city::ON_CORNER);
        sprites_.push_back({row.id, std::move(sprite), {}});
    }
}

const CitySprite* CityView::sprite_of(BuildingId key) const {
    const auto found = std::ranges::find(standings_, key, &city::Standing::key);
    return found == standings_.end() ? nullptr : found->sprite;
}

Vec2 CityView::on_canvas(BuildingId key) const {
    const CitySprite* const sprite = sprite_of(key);
    return sprite ? canvas_.to_canvas(sprite->picture().center()) : canvas_.size() / 2;
}

std::optional<Vec2> CityView::guide_point(BuildingId key) const {
    const CitySprite* const sprite = sprite_of(key);
    return sprite ? std::optional(canvas_.to_canvas(sprite->above(0.45))) : std::nullopt;
}

void CityView::go_to(BuildingId key) {
    constexpr double ABOVE_FOOT = 60;
    if (const CitySprite* const sprite = sprite_of(key))
        gliding_ = Glide{own_camera_.position, sprite->anchor() - Vec2{0, ABOVE_FOOT}};
}

/// Before all that stands on the canvas over a building is placed: an animation would move the city below it.
void CityView::glide(double seconds) {
    constexpr double SECONDS = 0.35;
    if (!gliding_) return;
    gliding_->passed += seconds;
    const double share = std::min(1.0, gliding_->passed / SECONDS);
    Camera camera = own_camera_;
    camera.position = gliding_->from.lerp(gliding_->to, eased(Ease::SINE_IN_OUT, share));
    set_camera(city::clamped(camera));
    if (share == 1) gliding_.reset();
}

void CityView::set_active(bool on) {
    is_active_ = on;
    show();
    if (on)
        canvas_.set_camera(own_camera_);
    else
        gliding_.reset();
}

void CityView::set_frozen(bool on) {
    is_frozen_ = on;
    show();
    if (!on) pass(0);  // the next frame is to show what has happened meanwhile
}

void CityView::show() {
    const bool seen = is_active_ && !is_frozen_;
    root_.set_visible(seen);
    light_.set_visible(seen);
    overlay_.set_visible(seen);
}

void CityView::refresh() {
    if (!game_.has_game() || standings_.empty()) return;
    marks_.count_beds();
    for (Placed& building : sprites_) {
        const bool stands = building.key == rules::WALL || rules::building_level(game_, building.key) > 0;
        building.sprite.set_visible(stands && !cut_.contains("sprites"));
        const bool smokes = stands && !cut_.contains("smoke");
        if (smokes && !building.smoke)
            building.smoke = city::chimney_smoke(building.key, building.sprite, layers_.effects);
        else if (building.smoke && building.smoke->emitting() != smokes)
            building.smoke->set_emitting(smokes);
    }
    marks_.update(t_anim_, celebrations_.celebrating());
    draw_ground();
}

void CityView::draw_ground() {
    const double t0 = clocks::steady();
    ground_.draw(game_, plan_, cut_, layers_.badges);
    profile::add("city_view.ground", t0);
}

void CityView::pass(double seconds) {
    if (!is_active_) return;
    t_anim_ += seconds;
    glide(seconds);
    if (is_frozen_ || !game_.has_game()) return;
    double t0 = clocks::steady();
    marks_.update(t_anim_, celebrations_.celebrating());
    t0 = profile::lap("city_view.marks", t0);
    life_.walk(seconds);
    life_.draw(game_, plan_, cut_, t_anim_);
    t0 = profile::lap("city_view.life", t0);
    draw_effects();
    profile::add("city_view.fx", t0);
    if (cut_.contains("fullredraw")) draw_ground();
}

void CityView::draw_effects() {
    layers_.effects.clear();
    fire_.draw(standings_, scenery_->gate_towers, city::fire_left(game_), t_anim_, host_.low_effects());
    sites_.draw(game_, t_anim_);
    city::draw_birds(layers_.effects, plan_.birds, t_anim_);
}

void CityView::celebrate(BuildingId key, int level) {
    constexpr double PAUSE = 2.5;  // seconds from one "built" to the next
    const CitySprite* const sprite = sprite_of(key);
    if (!sprite) return;
    celebrations_.celebrate(
        key, text::filled("%s — %d уровень", data().building_name(key, game_.race), level),
        [this, sprite] { return canvas_.to_canvas(sprite->above(0.4)); }, [this] { return between_lists(); });
    if (frames::now() - sound_.played_at("built") >= PAUSE) sound_.play("built");
}

/// The tasks stand on the left, the queues on the right.
CityCelebrations::Room CityView::between_lists() const {
    CityCelebrations::Room room{0, canvas_.size().x};
    for (const char* const tasks : {"quest_box", "chapter_box"})
        if (const auto list = host_.hud_part(tasks)) room.left = std::max(room.left, list->right);
    if (const auto queues = host_.hud_part("queue_box"); queues && !queues->empty())
        room.right = queues->left;
    return room;
}

bool CityView::celebrating(BuildingId key) const {
    const BuildingId now = celebrations_.celebrating();
    return key.empty() ? !now.empty() : now == key;
}

void CityView::take(const InputEvent& event) {
    if (!is_active_) return;
    if (host_.covered()) return gestures_.forget();
    if (event.kind == InputEvent::Kind::PRESS) gliding_.reset();
    const Gestures::Meaning meaning = gestures_.take(event);
    if (meaning.zoom != 1) set_camera(city::zoomed(own_camera_, meaning.zoom));
    if (meaning.motion != Vec2{}) {
        // From where the limits hold it: else the finger would first have to bring back what they held off.
        Camera seen = own_camera_;
        seen.position = canvas_.to_world(canvas_.size() / 2);
        set_camera(city::dragged(seen, meaning.motion));
    }
    if (meaning.tap) tap(*meaning.tap);
}

void CityView::apply_cut(const std::vector<std::string>& parts) {
    std::printf("CITYCUT %s\n", text::join(parts, " ").c_str());
    cut_ = CityCut(parts.begin(), parts.end());
    if (cut_.contains("fx")) layers_.effects.set_visible(false);
    if (cut_.contains("shadows")) layers_.shadows.set_visible(false);
    if (cut_.contains("water")) layers_.water.set_visible(false);
    if (cut_.contains("marks")) marks_.set_visible(false);
    if (cut_.contains("grade"))
        for (Item* const part : {&ground_.item, &layers_.life}) part->set_subtree_material({});
    refresh();
}

void CityView::set_camera(const Camera& camera) {
    own_camera_ = camera;
    if (is_active_) canvas_.set_camera(camera);
}

void CityView::tap(Vec2 on_canvas) {
    const std::optional<CityGuide> guide = host_.guide();
    const BuildingId building =
        city::tapped(canvas_.to_world(on_canvas), standings_, guide ? guide->building : BuildingId(),
                     city::on_guide(guide, on_canvas));
    if (!building.empty()) host_.open_building(building);
}
