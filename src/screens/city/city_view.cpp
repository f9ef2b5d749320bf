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
    : canvas(canvas),
      game(game),
      sound(sound),
      host(host),
      root(&canvas.world()),
      light(canvas.add_layer(1)),
      overlay(controls.add_layer(1)),
      marks(overlay, canvas, game, host),
      celebrations(overlay) {
    light.set_painter([&canvas](Item& item) {
        const Vec2 size = canvas.size();
        item.draw_texture_rect(Gfx::vignette(), {0, 0, size.x, size.y});
    });
    resized = controls.resized.connect([this] {
        light.repaint();
        // Also while the world stands still.
        if (this->game.has_game()) marks.update(t_anim, celebrations.celebrating());
    });
    overlay.add_tag("world");
    set_active(false);
    passed = frames::passed().connect([this](double seconds) { pass(seconds); });
    collected = game.collected.connect([this](BuildingId key, Resource resource, double amount) {
        const CitySprite* const sprite = sprite_of(key);
        if (!is_active || !sprite || amount < 1) return;
        const Rect picture = sprite->picture();
        const Vec2 point = picture.center() - Vec2{0, 0.35 * picture.height()};
        celebrations.show_gain(resource, amount, this->canvas.to_canvas(point));
    });
}

void CityView::setup() {
    scenery.reset();
    sprites.clear();
    standings.clear();
    celebrations.clear();

    plan = city::plan_city(game.race, [](const std::string& name) { return bool(city::picture(name)); });
    life.settle(plan, game.race);
    for (Item* const part : {&ground.item, &layers.life}) part->set_subtree_material(Gfx::mat("grade"));
    scenery.emplace(layers, plan, game.race);
    sprites.reserve(data().buildings.size());
    put_gate();
    put_buildings();
    for (const Placed& building : sprites) standings.push_back({building.key, &building.sprite});
    marks.set_buildings(standings);
    marks.set_visible(true);
    set_camera(city::first_look());
    refresh();
}

void CityView::put_gate() {
    const Texture texture = city::picture("gate_" + std::string(name_of(game.race)));
    if (!texture) return;
    CitySprite gate(layers.sorted,
                    {texture, CitySprite::frame_of(texture), city::iso(city::GATE), {0.95, 0.95}});
    gate.cast_shadow(layers.shadows, 0.6, 1.1, city::ON_CORNER);
    sprites.push_back({rules::WALL, std::move(gate), {}});
}

void CityView::put_buildings() {
    constexpr double FILLS = 0.92, FOOT = 0.06;  // of the plot's width, of the picture's height
    for (const Building& row : data().buildings) {
        const city::Slot* const slot = city::slot_of(row.id);
        if (!slot) continue;
        const Texture texture = UI::building_tex(game.race, row.id);
        const double scale = slot->side * city::TW * FILLS / std::max(1, texture.width());
        const Vec2 front = city::iso(slot->at) + Vec2{0, slot->side * city::TH / 2 * FILLS};
        CitySprite sprite(
            layers.sorted,
            {texture, CitySprite::frame_of(texture, FOOT * texture.height()), front, {scale, scale}});
        sprite.cast_shadow(layers.shadows, 0.62, 1, city::ON_CORNER);
        sprites.push_back({row.id, std::move(sprite), {}});
    }
}

const CitySprite* CityView::sprite_of(BuildingId key) const {
    const auto found = std::ranges::find(standings, key, &city::Standing::key);
    return found == standings.end() ? nullptr : found->sprite;
}

Vec2 CityView::on_canvas(BuildingId key) const {
    const CitySprite* const sprite = sprite_of(key);
    return sprite ? canvas.to_canvas(sprite->picture().center()) : canvas.size() / 2;
}

std::optional<Vec2> CityView::guide_point(BuildingId key) const {
    const CitySprite* const sprite = sprite_of(key);
    return sprite ? std::optional(canvas.to_canvas(sprite->above(0.45))) : std::nullopt;
}

void CityView::go_to(BuildingId key) {
    constexpr double ABOVE_FOOT = 60;
    if (const CitySprite* const sprite = sprite_of(key))
        gliding = Glide{own_camera.position, sprite->anchor() - Vec2{0, ABOVE_FOOT}};
}

/// Before all that stands on the canvas over a building is placed: an animation would move the city below it.
void CityView::glide(double seconds) {
    constexpr double SECONDS = 0.35;
    if (!gliding) return;
    gliding->passed += seconds;
    const double share = std::min(1.0, gliding->passed / SECONDS);
    Camera camera = own_camera;
    camera.position = gliding->from.lerp(gliding->to, eased(Ease::SINE_IN_OUT, share));
    set_camera(city::clamped(camera));
    if (share == 1) gliding.reset();
}

void CityView::set_active(bool on) {
    is_active = on;
    show();
    if (on)
        canvas.set_camera(own_camera);
    else
        gliding.reset();
}

void CityView::set_frozen(bool on) {
    is_frozen = on;
    show();
}

void CityView::show() {
    const bool seen = is_active && !is_frozen;
    root.set_visible(seen);
    light.set_visible(seen);
    overlay.set_visible(seen);
}

void CityView::refresh() {
    if (!game.has_game() || standings.empty()) return;
    marks.count_beds();
    for (Placed& building : sprites) {
        const bool stands = building.key == rules::WALL || rules::building_level(game, building.key) > 0;
        building.sprite.set_visible(stands && !cut.contains("sprites"));
        const bool smokes = stands && !cut.contains("smoke");
        if (smokes && !building.smoke)
            building.smoke = city::chimney_smoke(building.key, building.sprite, layers.effects);
        else if (building.smoke && building.smoke->emitting() != smokes)
            building.smoke->set_emitting(smokes);
    }
    marks.update(t_anim, celebrations.celebrating());
    draw_ground();
}

void CityView::draw_ground() {
    const double t0 = clocks::steady();
    ground.draw(game, plan, cut, layers.badges);
    profile::add("city_view.ground", t0);
}

void CityView::pass(double seconds) {
    if (!is_active) return;
    t_anim += seconds;
    glide(seconds);
    if (is_frozen || !game.has_game()) return;
    double t0 = clocks::steady();
    marks.update(t_anim, celebrations.celebrating());
    t0 = profile::lap("city_view.marks", t0);
    life.walk(seconds);
    life.draw(game, plan, cut, t_anim);
    t0 = profile::lap("city_view.life", t0);
    draw_effects();
    profile::add("city_view.fx", t0);
    if (cut.contains("fullredraw")) draw_ground();
}

void CityView::draw_effects() {
    layers.effects.clear();
    fire.draw(standings, scenery->gate_towers, city::fire_left(game), t_anim, host.low_effects());
    sites.draw(game, t_anim);
    city::draw_birds(layers.effects, plan.birds, t_anim);
}

void CityView::celebrate(BuildingId key, int level) {
    constexpr double PAUSE = 2.5;  // seconds from one "built" to the next
    const CitySprite* const sprite = sprite_of(key);
    if (!sprite) return;
    celebrations.celebrate(
        key, text::filled("%s — %d уровень", data().building_name(key, game.race), level),
        [this, sprite] { return canvas.to_canvas(sprite->above(0.4)); }, [this] { return between_lists(); });
    if (frames::now() - sound.played_at("built") >= PAUSE) sound.play("built");
}

/// The tasks stand on the left, the queues on the right.
CityCelebrations::Room CityView::between_lists() const {
    CityCelebrations::Room room{0, canvas.size().x};
    for (const char* const tasks : {"quest_box", "chapter_box"})
        if (const auto list = host.hud_part(tasks)) room.left = std::max(room.left, list->right);
    if (const auto queues = host.hud_part("queue_box"); queues && !queues->empty()) room.right = queues->left;
    return room;
}

bool CityView::celebrating(BuildingId key) const {
    const BuildingId now = celebrations.celebrating();
    return key.empty() ? !now.empty() : now == key;
}

void CityView::take(const InputEvent& event) {
    if (!is_active) return;
    if (host.covered()) return gestures.forget();
    if (event.kind == InputEvent::Kind::PRESS) gliding.reset();
    const Gestures::Meaning meaning = gestures.take(event);
    if (meaning.zoom != 1) set_camera(city::zoomed(own_camera, meaning.zoom));
    if (meaning.motion != Vec2{}) {
        // From where the limits hold it: else the finger would first have to bring back what they held off.
        Camera seen = own_camera;
        seen.position = canvas.to_world(canvas.size() / 2);
        set_camera(city::dragged(seen, meaning.motion));
    }
    if (meaning.tap) tap(*meaning.tap);
}

void CityView::apply_cut(const std::vector<std::string>& parts) {
    std::printf("CITYCUT %s\n", text::join(parts, " ").c_str());
    cut = CityCut(parts.begin(), parts.end());
    if (cut.contains("fx")) layers.effects.set_visible(false);
    if (cut.contains("shadows")) layers.shadows.set_visible(false);
    if (cut.contains("water")) layers.water.set_visible(false);
    if (cut.contains("marks")) marks.set_visible(false);
    if (cut.contains("grade"))
        for (Item* const part : {&ground.item, &layers.life}) part->set_subtree_material({});
    refresh();
}

void CityView::set_camera(const Camera& camera) {
    own_camera = camera;
    if (is_active) canvas.set_camera(camera);
}

void CityView::tap(Vec2 on_canvas) {
    const std::optional<CityGuide> guide = host.guide();
    const BuildingId building =
        city::tapped(canvas.to_world(on_canvas), standings, guide ? guide->building : BuildingId(),
                     city::on_guide(guide, on_canvas));
    if (!building.empty()) host.open_building(building);
}
