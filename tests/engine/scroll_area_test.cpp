#include "engine/scroll_area.h"

#include "engine/button.h"
#include "engine/containers.h"
#include "engine/slider.h"
#include "tests/engine/controls_stage.h"

namespace {

/// A list of 20 buttons, 50 high each, seen through a window of 300 x 400.
struct List : ControlsStage {
    ScrollArea& area = layer.add<ScrollArea>();
    Column& column = area.add<Column>(0);
    int pressed = 0;

    List() {
        area.place(Control::TOP_LEFT, {100, 100, 400, 500});
        for (int i = 0; i < 20; ++i) {
            Button& button = column.add<Button>();
            button.set_min_size({300, 50});
            button.on_press = [this] { ++pressed; };
        }
    }
};

}  // namespace

TEST(ScrollArea, moves_its_content_within_its_ends) {
    List list;
    EXPECT_EQ(list.area.max_offset(), 600);
    list.area.set_offset(130.4);
    EXPECT_EQ(list.area.offset(), 130);
    EXPECT_EQ(list.column.on_canvas(), (Rect{100, -30, 400, 970}));
    EXPECT_EQ(list.controls.at({200, 99}), nullptr) << "what is scrolled away cannot be pressed";

    list.area.reveal(*list.column.children()[19]);
    EXPECT_EQ(list.area.offset(), 600);
    list.area.reveal(*list.column.children()[3]);
    EXPECT_EQ(list.area.offset(), 150);

    list.area.set_offset(600);
    while (list.column.children().size() > 10) list.column.children().back()->remove();
    EXPECT_EQ(list.area.offset(), 100) << "a list that has become shorter";
    list.column.clear();
    EXPECT_EQ(list.area.offset(), 0);
}

TEST(ScrollArea, draws_what_is_far_away_when_it_comes_near) {
    List list;
    int drawn = 0;
    list.column.children()[19]->set_drawing([&drawn](Item&, Vec2) { ++drawn; });
    list.canvas.draw(0);
    EXPECT_EQ(drawn, 0);
    EXPECT_TRUE(list.column.children()[19]->shown()) << "it is there all the same";
    list.area.set_offset(600);
    list.canvas.draw(1);
    EXPECT_EQ(drawn, 1);
}

TEST(ScrollArea, a_drag_scrolls_and_presses_nothing) {
    List list;
    list.touch({{200, 320}, {200, 308}});
    list.lift({200, 308});
    EXPECT_EQ(list.pressed, 1) << "a tap that trembled";
    EXPECT_EQ(list.area.offset(), 0);

    bool let_go = false;
    const Connection connection = list.area.let_go.connect([&] { let_go = true; });
    list.touch({{200, 320}, {200, 307}, {200, 220}});
    EXPECT_EQ(list.area.offset(), 88) << "without a jump by the dead zone";
    EXPECT_TRUE(list.area.touched());
    list.frame(0.1);
    list.lift({200, 220});
    EXPECT_TRUE(let_go);
    EXPECT_EQ(list.pressed, 1);
    list.frame();
    EXPECT_EQ(list.area.offset(), 88) << "a finger that rested does not fling";
}

TEST(ScrollArea, outlives_the_row_under_the_finger) {
    List list;
    list.touch({{200, 320}});
    list.column.clear();
    list.frame();
    EXPECT_TRUE(list.area.touched());
    list.lift({200, 320});
    EXPECT_FALSE(list.area.touched());
}

TEST(ScrollArea, glides_on_after_a_swipe_until_an_end) {
    List list;
    list.touch({{200, 450}, {200, 430}, {200, 410}, {200, 390}});  // 1000 units a second
    list.lift({200, 390});
    const double let_go = list.area.offset();
    list.frame(0.1);
    EXPECT_NEAR(list.area.offset() - let_go, 100, 1);
    list.frame(0.1);
    EXPECT_NEAR(list.area.offset() - let_go, 100 + 100 * std::pow(0.04, 0.1), 1);

    list.controls.handle(InputEvent::press({200, 300}));
    const double held = list.area.offset();
    list.frame(0.1);
    EXPECT_EQ(list.area.offset(), held) << "a touch stops it";
    list.controls.handle({.kind = InputEvent::Kind::CANCEL});

    list.touch({{200, 450}, {200, 350}, {200, 250}, {200, 150}});
    list.lift({200, 150});
    for (int i = 0; i < 20; ++i) list.frame(0.05);
    EXPECT_EQ(list.area.offset(), 600);
}

TEST(ScrollArea, leaves_a_slider_its_drags) {
    List list;
    Slider& slider = list.column.add<Slider>();
    slider.set_min_size({300, 50});
    slider.move_to(0);
    list.touch({{200, 120}, {200, 220}, {300, 250}});
    EXPECT_EQ(list.area.offset(), 0);
    EXPECT_TRUE(list.area.touched());
    EXPECT_GT(slider.value(), 60);
    list.lift({300, 250});
    EXPECT_FALSE(list.area.touched());
}

TEST(ScrollArea, follows_the_wheel_and_its_bar) {
    List list;
    const auto theme = std::make_shared<Theme>();
    theme->scroll_bar.track.padding = Sides(4);
    list.controls.set_theme(theme);
    list.controls.handle(InputEvent::wheel({200, 300}, -1));
    EXPECT_EQ(list.area.offset(), 90);
    list.area.set_offset(0);

    // The thumb is 160 of 400 high.
    list.controls.handle(InputEvent::press({396, 110}));
    list.controls.handle(InputEvent::move({396, 230}));
    EXPECT_EQ(list.area.offset(), 300);
    list.controls.handle(InputEvent::release({396, 230}));
    EXPECT_EQ(list.pressed, 0);
    list.tap({396, 110});
    EXPECT_EQ(list.pressed, 1) << "beside the thumb the bar is only drawn";

    list.area.place(Control::TOP_LEFT, {100, 100, 400, 1100 - 1e-9});
    EXPECT_EQ(list.area.max_offset(), 0) << "all of it is seen";
}

TEST(ScrollArea, scrolls_sideways_within_one_that_scrolls_down) {
    List list;
    ScrollArea& lane = list.column.add<ScrollArea>(ScrollArea::Way::SIDEWAYS);
    lane.move_to(0);
    Row& row = lane.add<Row>(0);
    for (int i = 0; i < 10; ++i) row.add(spacer(100, 60));
    EXPECT_EQ(lane.size(), (Vec2{300, 60}));
    EXPECT_EQ(lane.max_offset(), 700);

    list.touch({{300, 130}, {280, 128}, {200, 105}});
    list.lift({200, 105});
    EXPECT_EQ(lane.offset(), 88);
    EXPECT_EQ(list.area.offset(), 0);
    list.touch({{200, 130}, {198, 100}, {100, 50}});
    EXPECT_EQ(lane.offset(), 88);
    EXPECT_EQ(list.area.offset(), 68);
    list.lift({100, 50});

    list.area.set_offset(0);
    lane.reveal(*row.children()[9]);
    EXPECT_EQ(lane.offset(), 700);
    list.controls.handle(InputEvent::wheel({200, 130}, -1));
    EXPECT_EQ(list.area.offset(), 90) << "the wheel is not for it";
}
