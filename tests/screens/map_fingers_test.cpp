/*
 * Plays touches on the kingdom map and checks which orders the armies get from them. Armies are
 * first sent to places beside the city and waited for; then taps choose them and drags give
 * orders, with positions computed from the camera at that moment. Most of the tests are about a
 * drag that is broken off by other fingers, a window, another screen or a lost connection: it must
 * leave no order behind, and the next finger must move the map as usual. One test looks at both
 * the player's state and the one held by the kingdom, the others at a single state.
 */
#include <random>

#include "base/format.h"
#include "content/heroes.h"
#include "game/march/actions.h"
#include "game/march/marches.h"
#include "game/march/position.h"
#include "game/march/targets.h"
#include "screens/dev/map_stage.h"
#include "screens/windows/city/list.h"
#include "tests/screens/player.h"

namespace {

using Kind = InputEvent::Kind;

/// Somebody who looks at his land, with some armies standing around his city.
class MapFingers : public testing::Test {
  protected:
    static void SetUpTestSuite() { use_data(Data::load("data")); }

    // The order of these members matters: each of the references below is taken from something
    // declared before it, and the stage has to outlive them.
    dev::Stage stage{session_app()};
    MapView& map = dev::at_home(stage, Race::humans, true);
    dev::Player& player = stage.player();
    GameState& game = player.game();

    MapFingers() {
        // Runs after all members have been built, so "told" can be used although it is declared
        // further down.
        heard = game.toast.connect([this](const Toast& toast) { told = toast.text; });
        // Nothing but the city and the armies is left on the land, so a touch beside the home
        // can't hit a camp or a field instead.
        game.kingdom->objects.clear();
        game.buildings["town_hall"] = 15;
        game.troops = {{{TroopType::infantry, 1}, 20'000}};
        // Naming the entry is enough to create the hero with default values; stand() later picks
        // heroes by their index in the same list.
        for (const Hero* const hero : data().race_heroes(game.race)) game.heroes[hero->id];
        // The state was edited directly, past the game's own actions, so the change has to be
        // announced.
        game.touch();
    }

    std::string told;  ///< last
    // Keeps the toast handler attached for the length of a test. Declared after the text it writes
    // to, so it is destroyed first.
    Connection heard;

    /// An army that has come to a place beside the city.
    Id stand(std::size_t hero, Vec2 beside_home) {
        // Goes through the same action as a real order, and each army takes 500 of the 20 000
        // soldiers and a hero of its own.
        const ActionResult sent =
            action::send_march(game, MarchTarget(), Army{{{TroopType::infantry, 1}, 500}},
                               OrNone<HeroId>(data().race_heroes(game.race).at(hero)->id), MarchKind::move,
                               OrderPoint((game.home_pos() + beside_home).rounded()));
        EXPECT_TRUE(sent) << sent.text;
        // The march just sent is the last in the list. Its id is kept rather than a reference, and
        // march() looks it up again on each use, as the list may change while time passes.
        const Id id = game.marches.back().id;
        while (march(id).phase == MarchPhase::out) player.wait(5, 1);
        return id;
    }
    // The id must belong to a march that still exists, as the result of the search is used
    // unchecked.
    const March& march(Id id) const { return *rules::march_by_id(game, id); }
    std::vector<Id> chosen() const { return {map.selection().begin(), map.selection().end()}; }

    // Aims 20 pixels above the point where the army is drawn. It has to be asked anew for each
    // touch, because both the army and the camera may have moved.
    Vec2 seen(Id id) const { return map.march_vis(id).value() - Vec2{0, 20}; }
    Vec2 cell(Vec2 beside_home) const { return map.to_canvas(game.home_pos() + beside_home); }
    Vec2 home() const { return cell({}); }
};

TEST_F(MapFingers, two_armies_go_where_they_are_drawn_and_come_home) {
    const Id first = stand(0, {9, 3}), second = stand(1, {9, -5});
    map.center_on(game.home_pos() + Vec2{6, 0});
    player.tap(seen(first));
    EXPECT_EQ(chosen(), std::vector{first});
    // Without this pause the next tap would pair with the last one and choose everybody in view,
    // instead of letting go of the army.
    player.wait(1);
    player.tap(seen(first));
    EXPECT_TRUE(chosen().empty());
    player.tap(seen(first));
    player.tap(seen(first));  // twice in a moment: all that are seen
    EXPECT_EQ(chosen(), (std::vector{first, second}));

    // The finger starts on the second army, but both are chosen and so both go.
    player.drag(seen(second), cell({15, 0}));
    const Vec2 goal = picks::cell_on(*map.shown_land(), game.home_pos() + Vec2{15, 0});
    EXPECT_EQ(told, "Идти сюда: отрядов 2 из 2");
    // The two don't share a cell: they are set one cell to the left and one to the right of the
    // goal.
    EXPECT_EQ(march(first).to, (goal - Vec2{1, 0}).rounded());
    EXPECT_EQ(march(second).to, (goal + Vec2{1, 0}).rounded());
    EXPECT_TRUE(chosen().empty());

    player.wait(2);
    // The choice was dropped when the order was given, so this drag concerns the first army alone
    // and the second keeps marching.
    player.drag(seen(first), home());
    EXPECT_EQ(march(first).phase, MarchPhase::back);
    EXPECT_EQ(march(second).phase, MarchPhase::out);
}

TEST_F(MapFingers, whatever_comes_amid_a_drag_ends_it) {
    const Id army = stand(0, {9, 3});
    map.center_on(game.home_pos() + Vec2{6, 0});
    const auto draw = [&] {
        // Leaves the finger down with an order being drawn, so that something can come in between
        // before it is lifted.
        player.touch(Kind::PRESS, seen(army));
        player.touch(Kind::MOVE, cell({15, 0}));
        EXPECT_TRUE(map.order());
    };
    const auto expect_forgotten = [&](std::string_view what) {
        EXPECT_FALSE(map.order()) << what;
        // The first finger is still down from the interrupted drag. Moving and lifting it now must
        // not bring the order back to life, so the army still stands idle.
        player.touch(Kind::MOVE, cell({15, 2}));
        player.touch(Kind::RELEASE, cell({15, 2}));
        EXPECT_EQ(march(army).phase, MarchPhase::idle) << what;
        player.wait(1);
        const Vec2 place = map.camera().position;
        player.drag({800, 700}, {700, 700});  // the next finger is the first one again
        // A pull of 100 pixels to the left moves the camera 100 / zoom to the right. If an old
        // finger were still counted, this one would not drag the map like that.
        EXPECT_NEAR(map.camera().position.x, place.x + 100 / map.camera().zoom, 1) << what;
        // Puts the camera back, so the next round finds the army in view again.
        map.set_camera({.position = place, .zoom = map.camera().zoom, .offset = {}, .limits = {}});
    };

    draw();
    player.touch(Kind::PRESS, {300, 300}, 1);
    player.touch(Kind::PRESS, {500, 600}, 2);
    // The fingers go up in another order than they came down, while finger 0 stays until
    // expect_forgotten() lifts it.
    player.touch(Kind::RELEASE, {60, 60}, 2);  // over the HUD
    player.touch(Kind::RELEASE, {300, 300}, 1);
    expect_forgotten("more fingers");

    draw();
    player.windows().open(window::building, "farm");
    player.wait(0.1);
    // The order has to be gone while the window is open, not just after it has closed.
    EXPECT_FALSE(map.order());
    player.windows().close();
    player.wait(1);
    expect_forgotten("a window");

    draw();
    // Off to the city and back with no time in between, so the order can't rely on a later frame
    // to be cleared.
    player.screen.show_screen(View::city);
    player.screen.show_screen(View::map);
    expect_forgotten("the city");
}

TEST(MapFingersInKingdom, a_drag_ends_with_the_connection) {
    use_data(Data::load("data"));
    dev::Stage stage{session_app()};
    dev::Player& player = stage.settle();
    // The state held by the kingdom, which is edited directly here; the player's own state is
    // taken further down, after a second in which the change can arrive.
    GameState& city = *stage.kingdom.city();
    const Army soldiers{{{TroopType::infantry, 1}, 500}};
    const HeroId hero = data().race_heroes(city.race).front()->id;
    city.buildings["town_hall"] = 15;
    city.troops = soldiers;
    city.heroes[hero];
    city.touch();
    player.wait(1);
    MapView& map = dev::look_out(player);
    GameState& game = player.game();
    const Vec2 beside_home{8, 1};
    const ActionResult sent =
        action::send_march(game, MarchTarget(), soldiers, OrNone<HeroId>(hero), MarchKind::move,
                           OrderPoint((game.home_pos() + beside_home).rounded()));
    ASSERT_TRUE(sent) << sent.text;
    while (game.marches.empty() || game.marches.front().phase == MarchPhase::out) player.wait(5, 1);
    // Where the army stands. Any order that slipped through would change this goal.
    const Vec2 place = game.marches.front().to;

    const auto draw = [&] {
        map.center_on(game.home_pos() + beside_home);
        player.touch(Kind::PRESS, map.march_vis(game.marches.front().id).value() - Vec2{0, 20});
        player.touch(Kind::MOVE, {500, 300});
        EXPECT_TRUE(map.order());
        // Cut after the order has begun, so the drag starts with a connection and ends without
        // one.
        stage.kingdom.cut();
    };
    // A band of goblins may come along meanwhile.
    const auto expect_stays = [&](std::string_view when) {
        EXPECT_FALSE(map.order()) << when;
        // Looks at both sides: the player's picture must not show a move that the kingdom never
        // accepted, and the kingdom must not have got one either.
        for (const GameState* const state : {&game, &city}) {
            const March& march = state->marches.front();
            EXPECT_TRUE(march.phase == MarchPhase::idle || march.phase == MarchPhase::fight) << when;
            EXPECT_EQ(march.to, place) << when;
        }
    };
    draw();
    player.touch(Kind::RELEASE, {500, 300});
    expect_stays("dropped without a connection");
    EXPECT_TRUE(player.reads("Нет связи — действие не выполнено"));

    stage.kingdom.mend();
    player.wait(5);
    draw();
    // The connection is lost and found again while the finger rests on the screen. The drag
    // belongs to the old connection, so lifting the finger in the new one must not send the army
    // off.
    stage.kingdom.mend();
    player.wait(5);  // the finger is still down
    player.touch(Kind::MOVE, {500, 310});
    player.touch(Kind::RELEASE, {500, 310});
    player.wait(1);
    expect_stays("dropped in the next connection");
}

TEST_F(MapFingers, after_a_thousand_random_touches_none_sticks_and_no_army_has_moved_unasked) {
    // The number of marches so far is used as the hero's index, so the three armies get heroes 0,
    // 1 and 2.
    for (const Vec2 place : {Vec2{9, 3}, {7, -4}, {-8, 2}}) stand(game.marches.size(), place);
    map.center_on(game.home_pos());
    // A fixed seed gives the same touches on each run, so a failure at step i can be repeated.
    std::minstd_rand random(5);
    const auto below = [&](int end) { return static_cast<int>(random() % static_cast<unsigned>(end)); };
    const auto point = [&](int width, int height) {
        const double x = below(width), y = below(height);
        return Vec2{x, y};
    };
    const auto orders = [&] {
        std::vector<std::tuple<Id, MarchPhase, Vec2>> all;
        for (const March& march : game.marches) all.emplace_back(march.id, march.phase, march.to);
        return all;
    };
    std::array<bool, 3> is_down{};
    for (int i = 0; i < 1000; ++i) {
        const int finger = below(3);
        bool& down = is_down[static_cast<std::size_t>(finger)];
        // A finger that is up can only press. One that is down lifts with a chance of 1 in 3, is
        // cancelled in 1 of 20 of the other cases, and moves otherwise, so the sequence stays
        // possible for a real hand.
        const Kind kind = !down            ? Kind::PRESS
                          : below(3) == 0  ? Kind::RELEASE
                          : below(20) == 0 ? Kind::CANCEL
                                           : Kind::MOVE;
        // Half of them near an army or the city.
        const Vec2 at = below(2) == 0 ? point(1600, 900)
                        : below(3) == 0
                            ? home()
                            : seen(game.marches[static_cast<std::size_t>(below(3))].id) + point(60, 60);
        down = kind == Kind::PRESS || kind == Kind::MOVE;
        // Must be read before the touch is handled, since lifting the finger uses up the order.
        const bool is_asked = map.order() && kind == Kind::RELEASE;
        const auto before = orders();
        player.app.controls.handle(InputEvent::touch(kind, at, finger));
        // An army may change its phase or goal only when a finger is lifted while an order is
        // being drawn. Stops at the first breach, as later steps would build on it.
        ASSERT_TRUE(is_asked || orders() == before) << i;
        // Now and then a window or the city comes in between; both are gone again before the next
        // touch, so the run always continues on the map.
        if (below(50) == 0) player.windows().open(window::building, "farm");
        if (below(50) == 0) player.screen.show_screen(View::city);
        if (player.windows().is_open()) player.windows().close();
        player.screen.parts().popup.hide();
        player.screen.show_screen(View::map);
        // Everybody stands again, where he can be touched.
        for (March& march : game.marches) {
            if (march.phase == MarchPhase::idle) continue;
            march.phase = MarchPhase::idle;
            // The rows are 4, 1 or -2 cells from the home, 7 to its side. Set directly, since
            // waiting for real marches would take far longer.
            march.to = (game.home_pos() + Vec2{7, 4 - 3.0 * below(3)}).rounded();
        }
        if (below(4) == 0) player.wait(0.1);
    }
    // Lifts what is still down, in the corner and away from the armies, so that the check below
    // starts with no finger on the screen.
    for (int finger = 0; finger < 3; ++finger)
        if (is_down[static_cast<std::size_t>(finger)]) player.touch(Kind::RELEASE, {1590, 890}, finger);
    player.screen.parts().popup.hide();
    player.wait(1);
    EXPECT_FALSE(map.order());
    // Looks away from the city and its armies, so the drag starts on bare land and has to move the
    // map.
    map.center_on(game.home_pos() + Vec2{40, 20});
    const Vec2 place = map.camera().position;
    player.drag({800, 700}, {700, 700});
    EXPECT_NEAR(map.camera().position.x, place.x + 100 / map.camera().zoom, 1);
}

TEST_F(MapFingers, orders_come_from_the_column_too) {
    const Id army = stand(0, {9, 3});
    map.center_on(game.home_pos() + Vec2{6, 0});
    // An order can also start outside the map, from the column at the side. Cancelling it must
    // leave the army idle.
    ASSERT_TRUE(map.column_order_begin(army, {1500, 300}));
    map.column_order_cancel();
    EXPECT_EQ(march(army).phase, MarchPhase::idle);

    ASSERT_TRUE(map.column_order_begin(army, {1500, 300}));
    map.column_order_move(cell({14, 4}));
    // A second finger on the map ends the order from the column as well, so the end that follows
    // does nothing. The same steps without that finger, below, do send the army out.
    player.touch(Kind::PRESS, {300, 300});  // another finger on the map
    map.column_order_end();
    player.touch(Kind::MOVE, {400, 300});
    player.touch(Kind::RELEASE, {400, 300});
    EXPECT_EQ(march(army).phase, MarchPhase::idle);

    ASSERT_TRUE(map.column_order_begin(army, {1500, 300}));
    map.column_order_move(cell({14, 4}));
    map.column_order_end();
    EXPECT_EQ(march(army).phase, MarchPhase::out);
}

TEST_F(MapFingers, each_tap_does_one_thing_where_everything_is_near) {
    map.center_on(game.home_pos());
    // Just five cells from the home, so the army and the city lie close together under a finger.
    const Id army = stand(0, {5, 1});
    player.tap(seen(army));
    EXPECT_EQ(chosen(), std::vector{army});
    // The tap on the army must not open the city too; the tap on the home does, and also drops the
    // choice.
    EXPECT_TRUE(map.exists());
    player.wait(1);
    player.tap(home());
    EXPECT_TRUE(player.city().active());
    EXPECT_TRUE(chosen().empty());
}

}  // namespace
