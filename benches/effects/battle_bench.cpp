#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>

#include <algorithm>

#include "content/data.h"
#include "content/heroes.h"
#include "effects/arena_fx.h"
#include "effects/battle_fx.h"
#include "effects/staged_battle.h"
#include "engine/app.h"
#include "engine/camera.h"
#include "engine/work_time.h"
#include "kit/sprites.h"

// Battles as the map draws them. The time is ours alone: what the program does itself until it hands a frame
// to the graphics chip.

namespace {

constexpr double ZOOM = 0.6;

App& app() {
    static App& one = []() -> App& {
        use_data(Data::load("data"));
        return *new App({.title = "measurements", .display = false});
    }();
    return one;
}

/// Six battles in sight: two with five squads, one at a wall, one in the field.
class Battles {
  public:
    Battles() {
        app().canvas.set_camera(
            Camera{.position = Vec2{800, 450} / ZOOM, .zoom = ZOOM, .offset = {}, .limits = {}});
        const auto add = [this](const StagedBattle::Plan& plan) {
            all_.push_back(std::make_unique<StagedBattle>(plan));
        };
        add({.enemy = ObjectKind::boss, .squads = 5, .soldiers = 3000});
        add({.enemy = ObjectKind::boss, .squads = 5, .race = Race::dwarves, .soldiers = 3000, .seed = 2});
        add({.enemy = ObjectKind::player, .squads = 2, .race = Race::orcs, .soldiers = 3000, .seed = 3});
        add({.enemy = ObjectKind::march, .race = Race::elves, .soldiers = 3000, .seed = 4, .in_field = true});
        add({.enemy = ObjectKind::roam, .soldiers = 3000, .foes = 3000, .seed = 5});
        add({.enemy = ObjectKind::camp, .soldiers = 3000, .foes = 3000, .seed = 6});
    }

    /// What one frame takes. Without a second they are fought on and on.
    double frame(std::optional<double> second = {}) {
        const double start = own_time();
        t_ += 1 / 60.0;
        item_.clear();
        places_.begin({0, 0, 1600 / ZOOM, 900 / ZOOM});
        fx_.begin({.t = t_, .zoom = ZOOM});
        for (std::size_t i = 0; i < all_.size(); ++i) {
            BattleView& view = all_[i]->view;
            view.sec = second.value_or(std::fmod(t_, all_[i]->last()));
            const Vec2 at{450 + 850.0 * static_cast<double>(i % 3), 450 + 650.0 * static_cast<double>(i / 3)};
            if (view.enemy.kind == ObjectKind::march)
                fx_.draw_field(item_, at, {1, 0}, view);
            else
                fx_.draw(item_, at, view);
        }
        fx_.end(item_);
        const double passed = own_time() - start;
        app().canvas.draw(t_);
        glFinish();  // so that a software renderer is not still busy when the next frame is measured
        return passed + app().canvas.cost().own_seconds;
    }

    void warm() { fx_.warm(ZOOM); }
    /// In each of them one hero casts his skill at that second, and nothing else happens; or not even that.
    void cast_at(std::optional<int> second) {
        casts_.clear();
        for (const auto& battle : all_) {
            const BattleView& view = battle->view;
            const BattleView::Leader& hero = view.heroes_a.front();
            casts_.push_back({.second = second.value_or(0),
                              .side = view.outer,
                              .kind = BattleEventKind::skill,
                              .who = std::string(hero.name),
                              .name = data().hero(hero.id)->active_skill.name});
        }
        for (std::size_t i = 0; i < all_.size(); ++i)
            all_[i]->view.events = std::span(casts_).subspan(i, second ? 1 : 0);
    }
    /// What has been seen before they begin: a land full of trees, cities, and the faces of heroes.
    void draw_map(Item& to) const {
        for (int i = 0; i < 5000; ++i)
            to.draw_texture_rect(UI::tex("assets/sprites/map/m_ruins.png"),
                                 Rect::sized(i % 100, i / 100, 9, 9));
        for (const auto& battle : all_) {
            to.draw_texture_rect(battle->view.wall_tex, {0, 0, 100, 100});
            to.draw_texture_rect(battle->view.face_b, {0, 0, 50, 50});
            for (const BattleView::Leader& hero : battle->view.heroes_a)
                to.draw_texture_rect(UI::face_tex(hero.id.text()), {0, 0, 50, 50});
        }
    }

  private:
    std::vector<std::unique_ptr<StagedBattle>> all_;
    std::vector<BattleEvent> casts_;
    Item item_{&app().canvas.world()};
    FramePlaces places_;
    BattleFx fx_{places_};
    double t_ = 2;
};

// It comes first, since pictures and letters are prepared only once.
void first_frame(benchmark::State& state) {
    for (auto _ : state) {
        Battles battles;
        Item map = app().canvas.add_layer(1);
        for (int i = 0; i < 120; ++i) {  // an army has left two seconds ago
            battles.warm();
            map.clear();
            battles.draw_map(map);
            app().canvas.draw(i);
        }
        while (Texture::any_loading() || Texture::any_arriving()) app().canvas.draw(0);
        state.SetIterationTime(battles.frame());
    }
    state.SetLabel("<=4ms");
}
BENCHMARK(first_frame)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(1)->Repetitions(1);

void six_battles(benchmark::State& state) {
    Battles battles;
    for (int i = 0; i < 30; ++i) battles.frame();
    double draws = 0;
    for (auto _ : state) {
        state.SetIterationTime(battles.frame());
        draws = std::max(draws, static_cast<double>(app().canvas.cost().draw_calls));
    }
    state.counters["draws"] = draws;
    state.counters["corners"] = app().canvas.cost().corners;
    state.SetLabel("<=1ms <=30draws");
}
BENCHMARK(six_battles)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(200);

/// As many corners, all of them of bare sprites.
void six_battles_baseline(benchmark::State& state) {
    int count = 0;
    {
        Battles battles;
        battles.frame();
        battles.frame();
        count = app().canvas.cost().corners / 4;
    }
    const Texture picture = UI::tex("assets/sprites/map/m_ruins.png");
    Item layer = app().canvas.add_layer(1);
    Item item(&layer);
    for (int i = 0; auto _ : state) {
        const double start = own_time();
        ++i;
        item.clear();
        for (int sprite = 0; sprite < count; ++sprite)
            item.draw_texture_rect(
                picture, Rect::sized(sprite % 125 * 12.8, sprite / 125 % 70 * 12.8 + i % 2, 16, 16));
        const double passed = own_time() - start;
        app().canvas.draw(0);
        glFinish();
        state.SetIterationTime(passed + app().canvas.cost().own_seconds);
    }
}
BENCHMARK(six_battles_baseline)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(200);

/// What six skills at work add to them, from the first to the last moment of a second.
void skills_in_six_battles(benchmark::State& state) {
    constexpr int SECOND = 10, FRAMES = 60;
    Battles battles;
    const auto usual_frame = [&battles] {
        std::vector<double> times;
        for (int i = 0; i < FRAMES; ++i) times.push_back(battles.frame(SECOND + 1.0 * i / FRAMES));
        std::ranges::nth_element(times, times.begin() + FRAMES / 2);
        return times[FRAMES / 2];
    };
    for (auto _ : state) {
        battles.cast_at({});
        usual_frame();
        const double without = usual_frame();
        battles.cast_at(SECOND);
        usual_frame();
        state.SetIterationTime(std::max(0.0, usual_frame() - without));
    }
    state.SetLabel("<=0.4ms");
}
BENCHMARK(skills_in_six_battles)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(1);

/// Three squads on each side, and a skill of every hero at work.
struct Arena {
    Arena() : rep(staged_arena(3, 3)) {
        rep.events.clear();
        for (const SideKey side : {SideKey::a, SideKey::b})
            for (const ArenaHero& hero : side == SideKey::a ? rep.heroes_a : rep.heroes_b)
                rep.events.push_back({.second = 5,
                                      .side = side,
                                      .kind = BattleEventKind::skill,
                                      .who = hero.name,
                                      .name = data().hero(hero.id)->active_skill.name});
        while (Texture::any_loading()) frame();
        for (int i = 0; i < 30; ++i) frame();
    }

    double frame() {
        const double start = own_time();
        sec = sec > 7.4 ? 6.5 : sec + 1 / 60.0;
        item.clear();
        ArenaFx::draw(item, app().canvas.size(), rep, sec);
        const double passed = own_time() - start;
        app().canvas.draw(sec);
        glFinish();
        return passed + app().canvas.cost().own_seconds;
    }

    ArenaReplay rep;
    Item item{app().canvas.add_layer(50)};
    double sec = 6.5;
};

void arena(benchmark::State& state) {
    Arena arena;
    for (auto _ : state) state.SetIterationTime(arena.frame());
    state.counters["draws"] = app().canvas.cost().draw_calls;
    state.SetLabel("<=0.8ms <=15draws");
}
BENCHMARK(arena)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(100);

}  // namespace
