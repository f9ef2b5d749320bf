#include <gtest/gtest.h>

#include "engine/device.h"
#include "screens/dev/scenes.h"
#include "tests/screens/player.h"

// On every phone, and however far the player wants the HUD from the edges of his screen, its parts leave each
// other free.

namespace {

struct Phone {
    const char* name;
    int width, height;
    double density;
    std::vector<Rect> holes;
};
const Phone PHONES[] = {{"desktop", 1600, 900, 0, {}},
                        {"phone", 2400, 1080, 420, {}},
                        {"hole in the corner", 2400, 1080, 420, {{40, 30, 130, 120}}},
                        {"hole at the top right", 2400, 1080, 420, {{2270, 30, 2360, 120}}},
                        {"hole at the right", 2400, 1080, 420, {{2300, 490, 2400, 590}}},
                        {"small phone", 1280, 720, 320, {}}};
constexpr const char* SCENES[] = {"hud_young",   "hud_grown",   "hud_rich",   "hud_builders", "hud_raid",
                                  "hud_burning", "hud_kingdom", "hud_attack", "hud_lost",     "trouble"};
constexpr const char* WHOLE[] = {"number", "under_way", "incoming_force"};

void pick_up(const Phone& phone) {
    session_app().window.resize(phone.width, phone.height);
    device().system = phone.density > 0 ? "Android" : "Linux";
    device().density = phone.density;
    device().cutouts = phone.holes;
}

void expect_order(HudRoot& hud, Vec2 screen) {
    constexpr double TOUCH = 4;
    const std::vector<Control*> all = hud.parts();
    for (const Control* const part : all) {
        const Rect here = part->on_canvas();
        EXPECT_TRUE(here.left >= -1 && here.top >= -1 && here.right <= screen.x + 1 &&
                    here.bottom <= screen.y + 1)
            << part->name() << " leaves the screen";
        for (const Control* const other : all)
            if (part < other && here.grown(-TOUCH).overlaps(other->on_canvas().grown(-TOUCH)))
                ADD_FAILURE() << part->name() << " lies on " << other->name();
    }
    for (const Label* const label : hud.all<Label>())
        if (label->shown() && label->min_size().x > 0 &&
            label->look().width(label->text()) > label->size().x + 1 &&
            std::ranges::count(WHOLE, label->name()) > 0)
            ADD_FAILURE() << label->text() << " is cut";
}

TEST(HudLayout, nothing_lies_on_anything_else) {
    use_data(Data::load("data"));
    const Device before = device();
    for (const Phone& phone : PHONES) {
        pick_up(phone);
        for (const char* const scene : SCENES) {
            dev::Stage stage(session_app());
            dev::scene_called(scene)->stage(stage);
            HudRoot& hud = stage.player().screen.parts().hud;
            for (const double pad : {0.0, 24.0, 48.0}) {
                SCOPED_TRACE(testing::Message() << phone.name << ", " << scene << ", pad " << pad);
                hud.set_edge_pad(pad);
                stage.player().wait(1, 0.25);
                expect_order(hud, session_app().canvas.size());
            }
        }
    }
    device() = before;
    session_app().set_frame_cap(0);
    session_app().window.resize(800, 450);
}

TEST(HudLayout, holes_that_change_find_the_hud_somewhere_else) {
    use_data(Data::load("data"));
    const Device before = device();
    dev::Stage stage(session_app());
    dev::Player& player = stage.alone({"race=humans"});
    player.wait(1);
    const Control& portrait = *player.seen("portrait_box");
    const double usual = portrait.on_canvas().left;
    device().cutouts = {{0, 0, 60, 60}};
    player.wait(1);
    EXPECT_GT(portrait.on_canvas().left, usual);
    device() = before;
    player.wait(1);
    EXPECT_EQ(portrait.on_canvas().left, usual);
}

TEST(HudLayout, the_hero_of_an_attack_gives_way_before_the_name) {
    use_data(Data::load("data"));
    dev::Stage stage(session_app());
    dev::Player& player = stage.settle();
    GameState& game = player.game();
    game.uid = "u7";
    game.buildings["watchtower"] = 5;
    OtherMarch attack{.uid = "u2", .id = "m1", .name = "Рагнар", .hero = "Мира", .count = 512};
    attack.target = "p_u7"_id;
    attack.arrive = game.now() + 50;
    const auto told = [&](const char* name) {
        attack.name = name;
        stage.kingdom.seen.marches = {attack};
        player.wait(1);
        return player.seen<Label>("incoming_force")->text();
    };
    EXPECT_EQ(told("Ян"), " · около 510 бойцов · герой Мира");
    EXPECT_EQ(told("Рагнар Кровавый Топор"), " · около 510 бойцов");
}

}  // namespace
