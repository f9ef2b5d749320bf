#include <gtest/gtest.h>

#include "base/random.h"
#include "content/races.h"
#include "engine/frames.h"
#include "game/city/sight.h"
#include "game/new_game.h"
#include "kingdom/settled_kingdom.h"
#include "kit/sprites.h"
#include "mapview/map_view.h"
#include "mapview/pictures.h"
#include "nav/nav_grid.h"
#include "tests/engine/stage.h"

namespace {

/// Somebody whose kingdom changes all the time, while he looks here and there.
class NeverStale : public testing::Test {
  protected:
    static void SetUpTestSuite() {
        use_data(Data::load("data"));
        UI::fonts();
        stage_window().resize(480, 270);
    }
    static void TearDownTestSuite() { stage_window().resize(1600, 900); }

    NeverStale() {
        clock.freeze(life.now);
        life.settle(30);
        new_game(game, Race::humans);
        game.settle_on(life.kingdom, grid);
        game.uid = "u1";
        game.alliance = "a1";
        game.home_cell = life.kingdom.objects.of(ObjectKind::player).front()->at();
        rules::reveal(game, *game.home_cell, 60);
        // What texts there is room for depends on those of before.
        stage().set_mask(~MapLayers::TEXTS);
    }
    ~NeverStale() override { stage().set_mask(~0U); }

    /// The game's time stands still, so that bands do, too.
    void pass(MapView& view, int frames) {
        for (int i = 0; i < frames; ++i) frames::pass(0.02);
        view.set_clock(100);
        frames::pass(0);
    }
    Picture seen(MapView& view) {
        pass(view, 12);
        stage().draw(1);
        return stage().picture();
    }

    MapObject& some(MapObject& object) {
        constexpr ObjectKind KINDS[] = {ObjectKind::camp, ObjectKind::node, ObjectKind::player,
                                        ObjectKind::flag, ObjectKind::mana, ObjectKind::afort};
        const Vec2 home = *game.home_cell;
        object.kind = KINDS[random.whole(0, std::ssize(KINDS) - 1)];
        object.id = Id("new" + std::to_string(++coming));
        object.sub = object.kind == ObjectKind::camp ? "goblin_1" : "wood";
        object.race = Race::elves;
        object.tag = "ЛИС";
        const double x = random.real(-20, 20), y = random.real(-12, 12);
        object.put_at((home + Vec2{x, y}).rounded());
        if (random.chance(0.5)) object.alliance = "a2";
        if (random.chance(0.5)) object.built_at = life.now + 1800;
        return object;
    }

    void change_something() {
        MapObjects& objects = life.kingdom.objects;
        const auto any = [&] {
            const auto near = objects.near(*game.home_cell, 30);
            return near[random.bits() % near.size()]->id;
        };
        switch (random.whole(0, 6)) {
            case 0: {
                MapObject object;
                objects.put(some(object));
                break;
            }
            case 1:
                objects.remove(any());
                break;
            case 2:
                objects.change(any(), [&](MapObject& object) { object.x += 1; });
                break;
            case 3:
                objects.change(any(), [&](MapObject& object) {
                    object.alive = !object.alive;
                    object.alliance = object.alliance.empty() ? Id("a1") : Id();
                    ++object.level;
                });
                break;
            case 4: {
                const double x = random.real(0, 240), y = random.real(0, 240);
                rules::reveal(game, {x, y}, 8);
                break;
            }
            case 5: {
                const auto& gates = objects.of(ObjectKind::gate);
                objects.change(gates[random.bits() % gates.size()]->id, [&](MapObject& gate) {
                    gate.alliance = gate.alliance.empty() ? Id("a1") : Id();
                    gate.tag = "ВОЛК";
                    ++gate.level;
                });
                break;
            }
            default:
                clock.freeze(clock.now() + 3600);
        }
    }

    void look_elsewhere(MapView& view) {
        const double x = random.real(-30, 30), y = random.real(-30, 30);
        view.look_at_cell(*game.home_cell + Vec2{x, y});
        const double zoom = std::exp(random.real(std::log(0.15), std::log(1.6)));
        view.set_camera(view.lens().zoomed(view.camera(), zoom / view.camera().zoom));
    }

    void expect_like_new(MapView& old) {
        const Camera camera = old.camera();
        const Picture picture = seen(old);
        old.set_active(false);
        {
            MapView fresh(stage(), game, host);
            fresh.setup();
            fresh.set_camera(camera);
            fresh.set_active(true);
            pass(fresh, 100);
            const Picture wanted = seen(fresh);
            int wrong = 0;
            for (int y = 0; y < wanted.height(); ++y)
                for (int x = 0; x < wanted.width(); ++x) wrong += !near(picture.at(x, y), wanted.at(x, y), 3);
            EXPECT_EQ(wrong, 0) << "at zoom " << camera.zoom;
        }
        old.set_active(true);
    }

    Random random{3};
    SettledKingdom life{7, 240, 2};
    NavGrid grid{life.kingdom};
    GameClock clock;
    GameState game{clock};
    MapHost host;
    int coming = 0;
};

TEST_F(NeverStale, an_old_view_shows_what_a_new_one_would) {
    MapView old(stage(), game, host);
    old.setup();
    old.set_active(true);
    do pass(old, 100);
    while (Texture::any_loading());
    for (int round = 0; round < 6; ++round) {
        for (int i = 0; i < 8; ++i) {
            change_something();
            look_elsewhere(old);
            pass(old, 2);
        }
        expect_like_new(old);
    }
}

/// A wide view takes several frames, in which often nothing else happens.
TEST_F(NeverStale, all_of_a_wide_view_comes_while_the_time_stands_still) {
    MapView view(stage(), game, host);
    view.setup();
    view.set_active(true);
    do pass(view, 100);
    while (Texture::any_loading());
    view.set_camera(view.lens().zoomed(view.camera(), 0.28 / view.camera().zoom));
    expect_like_new(view);
}

TEST_F(NeverStale, what_stands_nowhere_harms_nothing) {
    MapView view(stage(), game, host);
    view.setup();
    view.set_active(true);
    for (const ObjectKind kind : {ObjectKind::flag, ObjectKind::player, ObjectKind::camp, ObjectKind::roam,
                                  ObjectKind::holy, ObjectKind::afort}) {
        MapObject far, huge;
        far.kind = huge.kind = kind;
        far.id = Id("far_" + std::string(name_of(kind)));
        huge.id = Id("huge_" + std::string(name_of(kind)));
        far.alliance = huge.alliance = "a1";
        far.put_at({1e300, 0});
        huge.put_at(*game.home_cell);
        huge.land_radius = huge.radius = 1e9;
        huge.period = 60;
        life.kingdom.objects.put(far);
        life.kingdom.objects.put(huge);
    }
    for (const double zoom : {1.0, 0.3, 0.01}) {
        view.set_camera(view.lens().zoomed(view.camera(), zoom / view.camera().zoom));
        const Picture picture = seen(view);
        int lit = 0;
        for (int x = 0; x < picture.width(); ++x)
            lit += picture.at(x, picture.height() / 2) != Pixel{0, 0, 0, 255};
        EXPECT_GT(lit, picture.width() / 2);
    }
}

}  // namespace
