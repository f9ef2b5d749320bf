/*
 * Follows controls through their life: how they are removed, moved to another parent, ordered,
 * found, themed and laid out. Each test builds a ControlsStage, adds controls to its layer and
 * lets time pass with stage.frame(), which moves the clock and then updates the controls. Much of
 * what is tested lies between two frames: a removed control is out of reach at once but destroyed
 * later, and a new size is told during the frame that lays it out.
 */
#include "engine/control.h"

#include "engine/animation.h"
#include "engine/button.h"
#include "engine/containers.h"
#include "engine/label.h"
#include "tests/engine/controls_stage.h"

namespace {

/// Tells when it is destroyed.
struct Mortal : Control {
    // Keeps a reference, so the flag has to live until the control is destroyed.
    explicit Mortal(bool& gone) : gone(gone) {}
    ~Mortal() override { gone = true; }
    bool& gone;
};

}  // namespace

TEST(Control, removed_in_its_own_callback_is_gone_at_the_end_of_the_frame) {
    ControlsStage stage;
    bool gone = false;
    Panel& window = stage.layer.add<Panel>();
    window.add<Mortal>(gone);
    Button& close = window.add<Button>("Закрыть");
    close.set_min_size({100, 50});
    const Handle<Button> handle = close;
    bool reached_the_end = false;
    // The callback owns a pointer, which makes it a closure that can be moved but not copied.
    // Reading that pointer at the end shows that the closure is still alive after its window was
    // removed and its own slot was emptied.
    close.on_press = [&, captured = std::make_unique<int>(7)] {
        window.remove();
        EXPECT_FALSE(handle) << "handles go empty at once, below what was removed too";
        EXPECT_FALSE(Handle<Button>(close)) << "and new ones are empty from the start";
        EXPECT_FALSE(gone);
        // Clearing a window already removed must not destroy its children early either: the
        // button's callback is still running.
        window.clear();
        close.on_press = nullptr;
        reached_the_end = *captured == 7;
    };
    stage.tap({50, 25});
    EXPECT_TRUE(reached_the_end);
    EXPECT_FALSE(gone);
    // No frame has passed and the button still exists, yet a touch can't find it any more.
    EXPECT_EQ(stage.controls.at({50, 25}), nullptr);
    stage.frame();
    EXPECT_TRUE(gone);
}

TEST(Control, what_it_runs_ends_with_it) {
    ControlsStage stage;
    Signal<int> signal;
    std::string heard;
    Control& window = stage.layer.add<Control>();
    Label& label = window.add<Label>();
    // Makes a callback that takes no arguments and adds its sign to what was heard. hear() accepts
    // it though the signal carries an int.
    const auto say = [&](char sign) { return [&heard, sign] { heard += sign; }; };
    label.hear(signal, say('s'));
    label.after(0.05, say('a'));
    label.every(0.03, say('e'));
    label.every(0, say('.'));
    label.animate(Animation().change(0, 1, 1, [&](double) { heard += '~'; }));
    signal(1);
    stage.frame();
    EXPECT_EQ(heard, "s.~");
    stage.frame();
    stage.frame();
    // Frames of 0.02 s: at 0.04 the 0.03 of 'e' have passed, at 0.06 the 0.05 of 'a'. The timer of
    // 0 runs once a frame, and the animation comes after the timers.
    EXPECT_EQ(heard, "s.~e.~a.~");

    heard.clear();
    window.remove();
    signal(2);
    // Moves the clock without updating the controls, so the label is still waiting to be destroyed
    // while its timers would be due.
    frames::pass(0.1);
    EXPECT_EQ(heard, "") << "even before it is gone";
}

TEST(Control, can_be_removed_by_what_it_runs) {
    ControlsStage stage;
    Signal<> signal;
    // Lets a control remove itself from within its own callback, which arrange() attaches in one
    // of four ways. True if the callback ran exactly once and the layer is empty afterwards.
    const auto removes = [&](const auto& arrange) {
        Control& control = stage.layer.add<Control>();
        int times = 0;
        // Forty characters are more than common strings store in themselves, so the text lies on
        // the heap. Reading it after remove() would go wrong if the closure had been destroyed
        // with the control.
        arrange(control, [&control, &times, kept = std::string(40, 'x')] {
            control.remove();
            times += kept.back() == 'x';
        });
        // Matters to the control that hears the signal. The other three ways run by the frames
        // below.
        signal();
        for (int i = 0; i < 3; ++i) stage.frame();
        return times == 1 && stage.layer.children().empty();
    };
    EXPECT_TRUE(removes([&](Control& c, auto act) { c.hear(signal, act); }));
    EXPECT_TRUE(removes([](Control& c, auto act) { c.after(0.01, act); }));
    EXPECT_TRUE(removes([](Control& c, auto act) { c.every(0, act); }));
    // The wait leaves the animation unfinished when its control goes, so it has to stop in the
    // middle.
    EXPECT_TRUE(removes([](Control& c, auto act) { c.animate(Animation().call(act).wait(9)); }));
}

TEST(Control, tells_of_a_new_size_before_it_is_seen) {
    ControlsStage stage;
    Column& column = stage.layer.add<Column>(0);
    Control& banner = column.add(spacer(100, 40));
    Control& toast = stage.layer.add(spacer(50, 50));
    int told = 0;
    column.hear(column.size_changed(), [&] {
        ++told;
        toast.set_position({0, column.size().y});
    });
    stage.frame();
    // The first layout gives the column its size but is not told as a change.
    EXPECT_EQ(told, 0);
    banner.set_min_size({100, 60});
    stage.frame();
    EXPECT_EQ(told, 1);
    // The toast was moved by the callback within the same frame, so it is never seen at its old
    // place.
    EXPECT_EQ(toast.item().position().y, 60);
    // Hidden and shown again before the next frame: sizes are compared when the layout is done,
    // not at each call.
    banner.set_visible(false);
    banner.set_visible(true);
    stage.frame();
    EXPECT_EQ(told, 1) << "as large as before";

    // The caller owns the column now. Outside the tree it is not laid out, so the height of 70 is
    // told once it is back.
    std::unique_ptr<Control> taken = column.take();
    banner.set_min_size({100, 70});
    stage.frame();
    EXPECT_EQ(told, 1);
    stage.layer.add(std::move(taken));
    stage.frame();
    EXPECT_EQ(told, 2);
}

TEST(Control, moves_to_another_parent_with_its_handles) {
    ControlsStage stage;
    Control& first = stage.layer.add<Control>();
    Control& second = stage.layer.add<Control>();
    second.set_position({500, 0});
    Label& label = first.add<Label>("Отряд");
    const Handle<Label> handle = label;

    // Unlike remove(), take() hands the control over alive, so handles to it stay valid while it
    // has no parent.
    std::unique_ptr<Control> taken = label.take();
    EXPECT_TRUE(first.children().empty());
    EXPECT_FALSE(label.shown());
    EXPECT_EQ(handle.get(), &label);
    second.add(std::move(taken));
    EXPECT_TRUE(label.shown());
    EXPECT_EQ(label.on_canvas().left, 500);
}

TEST(Control, later_siblings_lie_above_and_can_be_moved) {
    ControlsStage stage;
    const auto colour = [&](const Colour& colour) -> Control& {
        Control& square = stage.layer.add(spacer(20, 20));
        // Keeps the colour by value, since the parameter is a reference that ends with the call.
        square.set_drawing([colour](Item& item, Vec2 size) {
            item.draw_rect({0, 0, size.x, size.y}, colour);
        });
        square.set_input(Control::Input::TAKE);
        return square;
    };
    Control& red = colour(RED);
    Control& green = colour(GREEN);
    Control& blue = colour(BLUE);
    // The control found at a point, after checking that its colour is also the one drawn there:
    // drawing and touching must agree on the order. No control at all would count as blue here, so
    // the caller compares the pointer too.
    const auto top = [&] {
        stage.frame();
        stage.canvas.draw(0);
        const Pixel seen = stage.canvas.picture().at(10, 10);
        Control* const met = stage.controls.at({10, 10});
        EXPECT_EQ(seen, (met == &red ? RED : met == &green ? GREEN : BLUE).pixel());
        return met;
    };
    EXPECT_EQ(top(), &blue);
    // -1 means the last place, which is on top. From red, green, blue the order becomes green,
    // blue, red, then green, red, blue, then blue, green, red.
    red.move_to(-1);
    EXPECT_EQ(top(), &red);
    red.move_to(1);
    EXPECT_EQ(top(), &blue);
    blue.move_to(0);
    EXPECT_EQ(top(), &red);
    red.set_visible(false);
    EXPECT_EQ(top(), &green);
}

TEST(Control, is_found_by_name_tag_and_kind) {
    ControlsStage stage;
    std::vector<Button*> made;
    const Connection connection =
        stage.controls.button_added.connect([&](Button& button) { made.push_back(&button); });
    auto row = std::make_unique<Row>();
    Button& army = row->add<Button>("Войска");
    army.set_name("army");
    army.add_tag("touch_halo");
    row->add<Label>("Герои").set_name("caption");
    // The row belongs to no stage yet. The button is announced when the row joins the layer,
    // however deep it lies in it.
    EXPECT_TRUE(made.empty());

    stage.layer.add(std::move(row));
    EXPECT_EQ(made, std::vector{&army});
    EXPECT_EQ(stage.layer.all<Button>(), std::vector{&army});
    EXPECT_EQ(stage.layer.find<Button>("army"), &army);
    EXPECT_EQ(stage.layer.find<Button>("caption"), nullptr) << "that one is a label";
    EXPECT_TRUE(army.has_tag("touch_halo"));
}

TEST(Control, follows_the_nearest_theme_unless_it_says_otherwise) {
    ControlsStage stage;
    const auto theme = [](double size) {
        const auto made = std::make_shared<Theme>();
        made->text.size = size;
        return made;
    };
    Control& window = stage.layer.add<Control>();
    Label& label = window.add<Label>("Сила");
    stage.controls.set_theme(theme(24));
    // Asked without a frame in between: a change of theme counts at once.
    EXPECT_EQ(label.look().size, 24);
    window.set_theme(theme(30));
    EXPECT_EQ(label.look().size, 30);
    label.set_font_size(18);
    EXPECT_EQ(label.look().size, 18);
}

TEST(Control, a_still_screen_is_not_drawn_again) {
    ControlsStage stage;
    Label& label = stage.layer.add<Label>("Еда 100");
    label.set_font(Font::load("assets/fonts/PTSans-Bold.ttf"));
    stage.frame();
    stage.canvas.draw(0);
    // A frame in which nothing changes must not record anything that makes the canvas draw again.
    stage.frame();
    EXPECT_FALSE(stage.canvas.draw(0));
    label.set_text("Еда 101");
    stage.frame();
    EXPECT_TRUE(stage.canvas.draw(0));
}
