/*
 * Sends presses, moves, releases and touches into Controls and follows who hears them. An event
 * meets the hook first, then the topmost control at its place and the parents of that one, and the
 * world if none of them has taken it. Whoever gets a press also gets its moves and its end,
 * wherever these happen, so tests of buttons, taps and sliders press at one place and let go at
 * another. Time passes with stage.frame(), which matters for holding and for tooltips.
 */
#include "engine/input.h"

#include "engine/button.h"
#include "engine/containers.h"
#include "engine/slider.h"
#include "tests/engine/controls_stage.h"

namespace {

using Kind = InputEvent::Kind;
using Input = Control::Input;

/// A button of 100 x 50 that counts.
struct Pressed {
    // The callback keeps this object's address, so it must stay where it was made for as long as
    // the button can be pressed.
    explicit Pressed(Control& parent, Vec2 at = {}) : button(parent.add<Button>()) {
        button.set_min_size({100, 50});
        button.set_position(at);
        button.on_press = [this] { ++times; };
    }
    Button& button;
    int times = 0;
};

}  // namespace

TEST(Input, hook_then_top_layer_then_world) {
    ControlsStage stage;
    std::string heard;
    // The listener notes presses alone, so a tap leaves one letter. It returns false: having heard
    // an event is not the same as having used it.
    const auto listens = [&](Control& control, char sign, Input mode) {
        control.set_min_size({100, 100});
        control.listen([&heard, sign](const InputEvent& event) {
            if (event.kind == Kind::PRESS) heard += sign;
            return false;
        });
        control.set_input(mode);
    };
    Control& below = stage.layer.add<Control>();
    Control& above = stage.controls.add_layer(3).add<Control>();
    Control& inner = above.add<Control>();
    listens(below, 'b', Input::TAKE);
    listens(above, 'a', Input::TAKE);
    listens(inner, 'i', Input::PASS);
    bool hooked = false;
    stage.controls.hook = [&](const InputEvent& event) {
        if (event.kind == Kind::PRESS) heard += 'h';
        return hooked;
    };
    stage.controls.world = [&](const InputEvent& event) {
        if (event.kind == Kind::PRESS) heard += 'w';
    };

    const auto tap = [&] {
        heard.clear();
        stage.tap({50, 50});
        return heard;
    };
    // The inner control passes the press to its parent, which takes it. The control in the lower
    // layer hears nothing, though it lies at the same place.
    EXPECT_EQ(tap(), "hia") << "up through all that hold it, but not to what lies beside";
    above.set_input(Input::PASS);
    EXPECT_EQ(tap(), "hiaw");
    // TAKE on the inner control keeps the press from the world, but its parent still hears it.
    inner.set_input(Input::TAKE);
    EXPECT_EQ(tap(), "hia") << "the world is spared";
    // With both ignoring the press, it falls through to the layer below, where 'b' takes it.
    above.set_input(Input::IGNORE);
    inner.set_input(Input::IGNORE);
    EXPECT_EQ(tap(), "hb");
    below.set_visible(false);
    EXPECT_EQ(tap(), "hw");
    // Once the hook returns true, nobody else hears the event.
    hooked = true;
    EXPECT_EQ(tap(), "h");
}

TEST(Input, a_button_is_pressed_when_the_release_meets_it) {
    ControlsStage stage;
    Pressed it(stage.layer, {200, 100});
    Button& button = it.button;
    using State = Button::State;

    stage.controls.handle(InputEvent::press({250, 120}));
    EXPECT_EQ(button.state(), State::PRESSED);
    // Slid off while held: the button looks released, and letting go out here doesn't press it.
    stage.controls.handle(InputEvent::move({400, 120}));
    EXPECT_EQ(button.state(), State::NORMAL);
    stage.controls.handle(InputEvent::release({400, 120}));
    EXPECT_EQ(it.times, 0);

    stage.controls.handle(InputEvent::press({250, 120}));
    stage.frame(0.7);
    // The last point that still belongs to the button, which covers 200 to 300 and 100 to 150.
    stage.controls.handle(InputEvent::release({299, 149}));
    EXPECT_EQ(it.times, 1);
    EXPECT_NEAR(button.held_for(), 0.7, 1e-9);

    stage.tap({300, 120});
    EXPECT_EQ(it.times, 1) << "the right edge belongs to the neighbour";
    stage.controls.handle(InputEvent::press({250, 120}));
    // After a cancel the release has no press to end, though it happens on the button.
    stage.controls.handle({.kind = InputEvent::Kind::CANCEL});
    stage.controls.handle(InputEvent::release({250, 120}));
    EXPECT_EQ(it.times, 1);
    EXPECT_EQ(button.state(), State::NORMAL);

    button.set_enabled(false);
    stage.tap({250, 120});
    // A disabled button refuses a press by code as well as one by touch.
    button.press();
    EXPECT_EQ(it.times, 1);
    EXPECT_EQ(button.state(), State::DISABLED);

    button.set_enabled(true);
    // With false this is a mouse that moves without a button held down, which hovers.
    stage.controls.handle(InputEvent::move({250, 120}, false));
    EXPECT_EQ(button.state(), State::HOVERED);
    stage.controls.handle(InputEvent::move({50, 120}, false));
    EXPECT_EQ(button.state(), State::NORMAL);
}

TEST(Input, hits_follow_scale_and_own_tests) {
    struct Round : Button {
        // The point is in the control's own coordinates, before scale and position. In a square of
        // 100, (50, 2) is 48 from the middle and inside, (5, 5) is 63.6 away and outside.
        bool hit(Vec2 point, Vec2 size) const override {
            return point.distance(size / 2) <= std::min(size.x, size.y) / 2;
        }
    };
    ControlsStage stage;
    Round& round = stage.layer.add<Round>();
    round.set_min_size({100, 100});
    EXPECT_EQ(stage.controls.at({50, 2}), &round);
    EXPECT_EQ(stage.controls.at({5, 5}), nullptr);
    round.item().set_pivot({50, 50});
    // Shrunk around its middle, the circle reaches from 25 to 75, so 24 misses it and 26 meets it.
    round.item().set_scale(0.5);
    EXPECT_EQ(stage.controls.at({50, 24}), nullptr);
    EXPECT_EQ(stage.controls.at({50, 26}), &round);
    // A scale of 0 can't be turned back to find the point in the control, so it must count as a
    // miss even at the pivot.
    round.item().set_scale(0);
    EXPECT_EQ(stage.controls.at({50, 50}), nullptr);
}

TEST(Input, a_halo_helps_fingers_to_find_a_small_button) {
    ControlsStage stage;
    Control& frame = stage.layer.add(spacer(400, 300));
    frame.set_position({100, 100});
    frame.set_input(Input::TAKE);
    // On the canvas the first one covers 450 to 490 and 80 to 120, across the upper edge of the
    // frame that holds it.
    Pressed close(frame, {350, -20}), left(stage.layer, {500, 500}), right(stage.layer, {610, 500});
    for (const Pressed* const it : {&close, &left, &right}) {
        it->button.set_min_size({40, 40});
        it->button.set_halo(true);
    }
    // Added after the button, so it lies above it, up to x = 490. The frame shows beyond that, up
    // to 500.
    Control& list = frame.add(spacer(390, 300));
    list.set_input(Input::TAKE);

    const auto at = [&](double x, double y) { return stage.controls.at({x, y}); };
    EXPECT_EQ(at(495, 520), nullptr);
    // The halo is 120 wide around the middle of a button: for the left one, at 520, from 460 to
    // 580. The right one's begins at 570, so between those the nearer middle wins: 574 is 54 from
    // the left and 56 from the right.
    stage.controls.halo = 120;
    EXPECT_EQ(at(495, 520), &left.button);
    EXPECT_EQ(at(574, 520), &left.button);
    EXPECT_EQ(at(576, 520), &right.button) << "the nearest one";
    EXPECT_EQ(at(459, 520), nullptr);
    EXPECT_EQ(at(495, 100), &close.button) << "what holds it lets it have the press";
    EXPECT_EQ(at(480, 130), &list) << "its neighbours don't";

    stage.controls.handle(InputEvent::press({495, 520}));
    EXPECT_TRUE(left.button.held());
    // The release counts within the halo as well. 440 lies outside it, so the next one is no
    // press.
    stage.controls.handle(InputEvent::release({492, 515}));
    EXPECT_EQ(left.times, 1);
    stage.controls.handle(InputEvent::press({495, 520}));
    stage.controls.handle(InputEvent::release({440, 520}));
    EXPECT_EQ(left.times, 1);
}

TEST(Input, the_first_finger_is_followed_by_its_mouse) {
    ControlsStage stage;
    Pressed it(stage.layer);
    std::vector<InputEvent> world;
    stage.controls.world = [&](const InputEvent& event) { world.push_back(event); };

    stage.touch({{50, 25}});
    // The finger with index 1 goes down while the first holds the button. It reaches the world by
    // itself, without a mouse event beside it.
    stage.controls.handle(InputEvent::touch(Kind::PRESS, {500, 500}, 1));
    stage.lift({50, 25});
    EXPECT_EQ(it.times, 1);
    ASSERT_EQ(world.size(), 1) << "the second finger has no mouse";
    EXPECT_EQ(world[0].finger, 1);

    world.clear();
    stage.touch({{500, 500}, {50, 25}});
    stage.lift({50, 25});
    EXPECT_EQ(it.times, 1);
    // Press, move and release, each once as a touch and once as the mouse that follows it. The
    // button gets none of them, though the finger is lifted on it.
    ASSERT_EQ(world.size(), 6) << "who has the press has its moves and its release";
    EXPECT_TRUE(world[0].source == InputEvent::Source::TOUCH && !world[0].from_touch);
    EXPECT_TRUE(world[1].source == InputEvent::Source::MOUSE && world[1].from_touch);
}

TEST(Input, the_world_learns_how_each_press_ends) {
    ControlsStage stage;
    std::vector<Kind> world;
    stage.controls.world = [&](const InputEvent& event) { world.push_back(event.kind); };
    Control& column = stage.layer.add(spacer(100, 100));
    // The column hears the press without using it, so the world gets it as well. When the column
    // then uses the release, the world is told of a cancel, or it would wait for an end that never
    // comes.
    column.listen([](const InputEvent& event) { return event.tap_release(); });
    stage.tap({50, 50});
    EXPECT_EQ(world, (std::vector{Kind::PRESS, Kind::CANCEL})) << "its release was a tap on the column";

    world.clear();
    // Here the hook swallows the release. The world has to get its cancel all the same.
    stage.controls.hook = [](const InputEvent& event) { return event.kind == Kind::RELEASE; };
    stage.tap({500, 500});
    EXPECT_EQ(world, (std::vector{Kind::PRESS, Kind::CANCEL}));
}

TEST(Input, a_tap_on_a_disabled_button_is_no_tap_on_its_row) {
    ControlsStage stage;
    Panel& row = stage.layer.add<Panel>();
    int taps = 0;
    // The count is part of the condition: it rises on a tap's release alone, and the result is
    // then true, so the row uses the tap.
    row.listen([&](const InputEvent& event) { return event.tap_release() && ++taps > 0; });
    row.add<Panel>().set_min_size({300, 50});
    Button& button = row.add<Button>();
    button.set_min_size({100, 50});
    button.set_align(Align::BEGIN, Align::FILL);
    button.set_enabled(false);
    // The button is disabled but still takes the tap, so the row must not mistake it for its own.
    stage.tap({50, 25});
    EXPECT_EQ(taps, 0);
    stage.tap({200, 25});
    EXPECT_EQ(taps, 1) << "a panel in it passes the tap on";
}

TEST(Input, a_tap_is_pressed_and_let_go_inside) {
    ControlsStage stage;
    std::vector<Vec2> taps, world;
    stage.controls.world = [&](const InputEvent& event) { world.push_back(event.position); };
    Control& card = stage.layer.add(spacer(200, 100));
    card.on_tap = [&](Vec2 at) { taps.push_back(at); };
    Pressed inner(card, {0, 50});

    stage.touch({{150, 20}});
    // Touched is the card that has the press, not a button within it that lies elsewhere.
    EXPECT_TRUE(card.touched() && stage.controls.touched() && !inner.button.touched());
    stage.lift({160, 20});
    EXPECT_EQ(taps, (std::vector<Vec2>{{160, 20}})) << "once, though the touch also counts as the mouse's";
    EXPECT_FALSE(card.touched() || stage.controls.touched());

    // Three ways to miss a tap on the card: let go outside at x = 250, tap the button in it, and
    // cancel the press before the release.
    stage.touch({{150, 20}, {250, 20}});
    stage.lift({250, 20});
    stage.tap({50, 75});
    EXPECT_EQ(inner.times, 1);
    stage.controls.handle(InputEvent::press({150, 20}));
    stage.controls.handle({.kind = InputEvent::Kind::CANCEL});
    stage.controls.handle(InputEvent::release({150, 20}));
    EXPECT_EQ(taps.size(), 1) << "let go outside, taken by a button in it, cancelled";
    EXPECT_TRUE(world.empty());

    // The reverse: a finger that went down in the world stays the world's when it slides onto the
    // card.
    stage.touch({{250, 20}, {150, 20}});
    EXPECT_FALSE(stage.controls.touched()) << "it began in the world";
    stage.lift({150, 20});
    EXPECT_EQ(taps.size(), 1);
}

TEST(Input, what_a_press_opens_does_not_hear_its_release) {
    ControlsStage stage;
    int pressed = 0;
    Control& row = stage.layer.add(spacer(100, 100));
    row.listen([&](const InputEvent& event) {
        if (!event.tap_press()) return false;
        // The listener goes on using its captures after this, so the row must not be destroyed
        // while it runs.
        row.remove();
        Button& next = stage.layer.add<Button>();
        next.set_min_size({100, 100});
        next.on_press = [&] { ++pressed; };
        return true;
    });
    // The press removes the row and puts a button under the finger. The release then falls on a
    // button that had no press, so it doesn't count. The second tap belongs to the button from the
    // start, though no frame has passed.
    stage.tap({50, 50});
    EXPECT_EQ(pressed, 0);
    stage.tap({50, 50});
    EXPECT_EQ(pressed, 1);
}

TEST(Input, a_slider_follows_the_finger_in_steps) {
    ControlsStage stage;
    const auto theme = std::make_shared<Theme>();
    theme->slider.knob = Texture(Picture(20, 20, WHITE.pixel()));
    stage.controls.set_theme(theme);
    Slider& slider = stage.layer.add<Slider>();
    slider.set_min_size({220, 30});
    slider.set_range(0, 50, 5);
    std::vector<double> heard;
    slider.on_change = [&](double value) { heard.push_back(value); };

    // The knob is 20 wide, so its middle travels from 10 to 210: 10 + 200 * 25 / 50 = 110.
    EXPECT_EQ(slider.place_of(25), 110);
    // 111 would be 25.25, which is 25 again and not told. 131 gives 30.25, so 30, and 900 is held
    // at the end, 50. At y = 60 the finger has left the slider, which still follows it.
    stage.touch({{110, 15}, {111, 15}, {131, 60}, {900, 60}});
    EXPECT_EQ(heard, (std::vector<double>{25, 30, 50}));
    stage.lift({900, 60});
    slider.set_value(13);
    // Values set by code are rounded to the step as well: of 10 and 15, 13 is nearer to 15.
    EXPECT_EQ(slider.value(), 15);
    EXPECT_EQ(heard.size(), 3) << "only the player's changes are told";
    slider.set_enabled(false);
    stage.tap({20, 15});
    EXPECT_EQ(slider.value(), 15);
}

TEST(Input, a_tooltip_shows_beside_a_mouse_at_rest) {
    ControlsStage stage;
    const auto theme = std::make_shared<Theme>();
    theme->tooltip.style = {Box{.fill = RED}, Sides(20)};
    stage.controls.set_theme(theme);
    Pressed it(stage.layer);
    it.button.set_tooltip("Сначала постройте казарму");
    // Looks for the red of the tooltip's box at one pixel below the button, after the given time
    // has passed.
    const auto shown_after = [&](double seconds) {
        stage.frame(seconds);
        stage.canvas.draw(0);
        return stage.canvas.picture().at(80, 60) == RED.pixel();
    };
    stage.controls.handle(InputEvent::move({50, 25}, false));
    EXPECT_FALSE(shown_after(0.3));
    // The waiting adds up over frames: 0.3 s are too few, 0.6 s are enough.
    EXPECT_TRUE(shown_after(0.3));
    // A move by one pixel hides the tooltip and starts the waiting anew.
    stage.controls.handle(InputEvent::move({51, 25}, false));
    EXPECT_FALSE(shown_after(0.3));
}
