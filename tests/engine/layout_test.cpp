/*
 * Checks the rectangles that containers give their children, on a canvas of 1600 by 900. Tests
 * build a tree, change a property and read rect() or size() straight away, mostly without running
 * a frame, so reading must bring the layout up to date. Expected numbers follow from gaps,
 * paddings and least sizes. The last two tests look at the bookkeeping: that unchanged parts are
 * left alone, and that thousands of random changes end in the same rectangles as a full new
 * measurement.
 */
#include <random>

#include "engine/button.h"
#include "engine/containers.h"
#include "engine/label.h"
#include "engine/scroll_area.h"
#include "tests/engine/controls_stage.h"

namespace {

using Rects = std::vector<Rect>;

// The rectangles are relative to the parent, in the order of the children.
Rects rects(const Control& parent) {
    Rects found;
    for (const auto& child : parent.children()) found.push_back(child->rect());
    return found;
}

/// Adds it at the corner of the layer, in a fixed size.
template <class C>
C& sized(Control& layer, std::unique_ptr<C> control, double width, double height) {
    C& added = layer.add(std::move(control));
    added.place(Control::TOP_LEFT, {0, 0, width, height});
    return added;
}

}  // namespace

TEST(Layout, anchors_tie_sides_to_shares_of_the_parent) {
    ControlsStage stage;
    Control& frame = stage.layer.add<Control>();
    // The four numbers are offsets from the anchored sides, so negative ones on the right and
    // below point inwards: 1600 - 100 = 1500 and 900 - 50 = 850.
    frame.place(Control::FULL, {100, 50, -100, -50});
    EXPECT_EQ(frame.rect(), (Rect{100, 50, 1500, 850}));

    Control& corner = frame.add<Control>();
    // Both x offsets count from the frame's right edge at 1400, so the control may stick out: 1400
    // + 22 = 1422. On the canvas the frame's own 100, 50 is added.
    corner.place(Control::TOP_RIGHT, {-50, -22, 22, 50});
    EXPECT_EQ(corner.rect(), (Rect{1350, -22, 1422, 50}));
    EXPECT_EQ(corner.on_canvas(), (Rect{1450, 28, 1522, 100}));

    Control& badge = frame.add(spacer(60, 40));
    // The offsets leave no area at all, so the least size of 60 by 40 decides, and growth says to
    // which side of the point 1380, 790 it extends. Without set_growth that is right and down.
    badge.place(Control::BOTTOM_RIGHT, {-20, -10, -20, -10});
    EXPECT_EQ(badge.rect(), (Rect{1380, 790, 1440, 830}));
    badge.set_growth(Align::END, Align::CENTER);
    EXPECT_EQ(badge.rect(), (Rect{1320, 770, 1380, 810})) << "to the left, and both up and down";
}

TEST(Layout, rows_and_columns_share_out_their_room) {
    ControlsStage stage;
    Row& row = sized(stage.layer, std::make_unique<Row>(10), 400, 50);
    row.add(spacer(40, 20));
    Control& first = row.add(spacer(10, 20));
    Control& second = row.add(spacer(100, 20));
    EXPECT_EQ(rects(row), (Rects{{0, 0, 40, 50}, {50, 0, 60, 50}, {70, 0, 170, 50}}));

    // The children and gaps take 170 of 400, so the remaining 230 goes in front: 50 + 230 = 280.
    row.set_content_align(Align::END);
    EXPECT_EQ(first.rect(), (Rect{280, 0, 290, 50}));

    first.expand_width();
    second.expand_width();
    second.set_align(Align::FILL, Align::CENTER);
    // The fixed 40 and two gaps leave 340, halved to 170 each. The least widths of 10 and 100 are
    // not added on top. Centred, the second keeps its height of 20 and starts at (50 - 20) / 2 =
    // 15.
    EXPECT_EQ(rects(row), (Rects{{0, 0, 40, 50}, {50, 0, 220, 50}, {230, 15, 400, 35}}));

    // By weight the second would get a quarter of 340, which is 85. It needs 200, so it takes
    // that, and the first is left with 140 in spite of its weight.
    first.expand_width(3);
    second.set_min_size({200, 20});
    EXPECT_EQ(rects(row), (Rects{{0, 0, 40, 50}, {50, 0, 190, 50}, {200, 15, 400, 35}}))
        << "nobody gets less than he needs";

    // A hidden child gives up its gap too: 400 - 40 - 10 = 350 for the second.
    first.set_visible(false);
    EXPECT_EQ(second.rect(), (Rect{50, 15, 400, 35}));

    // The negative gap makes neighbours overlap: the second child starts at 20 - 5 = 15 and takes
    // the rest. The column is placed 100 wide but grows to 150 for its widest child.
    Column& column = sized(stage.layer, std::make_unique<Column>(-5), 100, 200);
    column.add(spacer(40, 20)).set_align(Align::END, Align::FILL);
    column.add(spacer(150, 20)).expand_height();
    EXPECT_EQ(column.rect(), (Rect{0, 0, 150, 200}));
    EXPECT_EQ(rects(column), (Rects{{110, 0, 150, 20}, {0, 15, 150, 200}}));
}

TEST(Layout, grids_line_up_and_flows_break) {
    ControlsStage stage;
    Grid& grid = stage.layer.add<Grid>(2, Vec2{10, 5});
    for (const Vec2 size : {Vec2{30, 10}, Vec2{20, 40}, Vec2{50, 10}}) grid.add(spacer(size.x, size.y));
    // A column is as wide as its widest cell and a row as high as its highest: 50 + 10 + 20 = 80
    // and 40 + 5 + 10 = 55.
    EXPECT_EQ(grid.rect(), (Rect{0, 0, 80, 55}));
    EXPECT_EQ(rects(grid), (Rects{{0, 0, 50, 40}, {60, 0, 80, 40}, {0, 45, 50, 55}}));

    Flow& flow = sized(stage.layer, std::make_unique<Flow>(Vec2{10, 5}), 100, 10);
    for (const Vec2 size : {Vec2{60, 10}, Vec2{30, 20}, Vec2{50, 10}}) flow.add(spacer(size.x, size.y));
    EXPECT_EQ(flow.rect(), (Rect{0, 0, 100, 35})) << "as high as its rows";
    // 60 + 10 + 30 fills the width of 100 exactly and still fits; the 50 breaks into a second row
    // at 20 + 5. Children are stretched to the height of their row.
    EXPECT_EQ(rects(flow), (Rects{{0, 0, 60, 20}, {70, 0, 100, 20}, {0, 25, 50, 35}}));
    flow.set_content_align(Align::CENTER);
    EXPECT_EQ(flow.children()[2]->rect(), (Rect{25, 25, 75, 35}));
}

TEST(Layout, wrapped_text_takes_the_height_that_its_width_asks_for) {
    ControlsStage stage;
    const auto theme = std::make_shared<Theme>();
    theme->text.font = Font::load("assets/fonts/PTSans-Bold.ttf");
    theme->text.size = 20;
    theme->panel.padding = {12, 8};
    stage.controls.set_theme(theme);
    const double line = theme->text.line_height();

    Panel& panel = sized(stage.layer, std::make_unique<Panel>(), 300, 0);
    Column& column = panel.add<Column>(0);
    Label& text = column.add<Label>("Соберите урожай и отправьте отряд к золотой жиле");
    // Unwrapped text pushes the panel past its 300; the 24 is the padding of 12 on both sides.
    EXPECT_NEAR(panel.size().x, text.look().width(text.text()) + 24, 0.01);

    text.set_fit(Label::Fit::WRAPPED);
    // Once wrapped, the text no longer asks for its full width, so the panel falls back to 300 and
    // the height follows from the lines that fit into 276.
    EXPECT_EQ(panel.size(), (Vec2{300, 2 * line + 16}));
    panel.place(Control::TOP_LEFT, {0, 0, 150, 0});
    EXPECT_EQ(panel.size(), (Vec2{150, 5 * line + 16}));
    // The second argument caps the number of lines; a shorter text still takes only the lines it
    // needs.
    text.set_fit(Label::Fit::WRAPPED, 2);
    EXPECT_EQ(panel.size().y, 2 * line + 16);
    text.set_text("Урожай");
    EXPECT_EQ(panel.size().y, line + 16);
}

TEST(Layout, wrapped_text_takes_the_width_that_others_leave) {
    ControlsStage stage;
    const auto theme = std::make_shared<Theme>();
    theme->text.font = Font::load("assets/fonts/PTSans-Bold.ttf");
    stage.controls.set_theme(theme);

    Row& row = sized(stage.layer, std::make_unique<Row>(10), 400, 50);
    row.add(spacer(40, 20));
    Panel& card = row.add<Panel>();
    Label& text = card.add<Column>().add<Label>("Соберите урожай");
    text.set_fit(Label::Fit::WRAPPED);
    row.add(spacer(60, 20));
    // 400 less the spacers of 40 and 60 and two gaps of 10. The wish for the spare width has to
    // pass up from the label through the column and the panel to the row.
    EXPECT_EQ(text.size().x, 280) << "also from within other containers";
    text.set_align(Align::CENTER, Align::CENTER);
    EXPECT_EQ(text.size().x, 280);
    // An explicit weight of 0 overrules the wish that comes from the text inside.
    card.expand_width(0);
    EXPECT_EQ(card.size().x, 0) << "unless somebody says otherwise";
    card.remove();

    Flow& flow = row.add<Flow>();
    flow.add(spacer(20, 10));
    flow.add<Label>("Соберите урожай").set_fit(Label::Fit::WRAPPED);
    EXPECT_EQ(flow.children()[1]->size().x, 280) << "in a row of its own";
}

TEST(Layout, a_button_holds_what_it_shows) {
    ControlsStage stage;
    const auto theme = std::make_shared<Theme>();
    theme->text.font = Font::load("assets/fonts/PTSans-Bold.ttf");
    theme->text.size = 20;
    theme->button.styles.fill({Box{}, Sides(20, 10)});
    stage.controls.set_theme(theme);

    Button& button = stage.layer.add<Button>();
    button.add(spacer(200, 80));
    Control& dot = button.add(spacer(30, 30));
    dot.place(Control::TOP_RIGHT, {-25, -5, 5, 25});
    // The padding surrounds the spacer: 200 + 2 * 20 and 80 + 2 * 10. The dot has a place of its
    // own, so it is measured from the button's full edge, 240 - 25 = 215, and adds nothing to the
    // size.
    EXPECT_EQ(button.size(), (Vec2{240, 100}));
    EXPECT_EQ(rects(button), (Rects{{20, 10, 220, 90}, {215, -5, 245, 25}}));

    const std::string refusal =
        "Кольцо закрыто: перевалы держит стража — пройти может только альянс, который их возьмёт";
    Row& row = sized(stage.layer, std::make_unique<Row>(), 1000, 0);
    Label& beside = row.add<Label>("Бойцов: 500 · сила 4200 · груз 9000");
    beside.set_fit(Label::Fit::WRAPPED);
    Button& refused = row.add<Button>(refusal);
    // The long button text must not squeeze its neighbour into a second line.
    EXPECT_EQ(beside.needed_height(beside.size().x), theme->text.line_height()) << "whatever the button says";
    // With a widest size set, the text shrinks instead of breaking, so the height ends up below
    // one normal line plus 20 of padding.
    refused.set_max_width(240);
    EXPECT_NEAR(refused.size().x, 240, 0.01) << "in smaller letters";
    EXPECT_LT(refused.needed_height(240), theme->text.line_height() + 20);

    ScrollArea& list = stage.layer.add<ScrollArea>();
    list.place(Control::TOP_LEFT, {0, 200, 150, 600});
    Button& narrow = list.add<Column>().add<Button>("Ускорить за сто самоцветов");
    // The list is 150 wide and the button may not exceed it, so here the text breaks into three
    // lines.
    EXPECT_EQ(narrow.size(), (Vec2{150, 3 * theme->text.line_height() + 20}));
    stage.frame();
    stage.canvas.draw(0);
    const Picture seen = stage.canvas.paint_picture(narrow.item(), 200, 200);
    // The box paints nothing, so what is seen is lettering. It has to stay within the padding,
    // from x 20 to 130 and below y 10.
    for (int y = 0; y < 200; ++y)
        for (int x = 0; x < 200; ++x)
            ASSERT_TRUE((x > 19 && x < 131 && y > 10) || seen.at(x, y).a == 0) << x << ", " << y;
}

namespace {

// Counts its own arranging and otherwise behaves as a plain Row.
struct Counted : Row {
    using Row::Row;
    int arranged = 0;
    void arrange(Vec2 size) override {
        ++arranged;
        Row::arrange(size);
    }
};

}  // namespace

TEST(Layout, runs_only_where_something_changed) {
    ControlsStage stage;
    Column& column = stage.layer.add<Column>(0);
    Counted& still = column.add<Counted>(0);
    still.add(spacer(50, 10));
    Counted& busy = column.add<Counted>(0);
    Control& changing = busy.add(spacer(10, 10));
    // The first frame settles the new tree; the counters are reset after it so that this work is
    // not counted.
    stage.frame();
    still.arranged = busy.arranged = 0;

    stage.frame();
    EXPECT_EQ(busy.arranged, 0);
    // 20 is still below the 50 that the other row needs, so the column keeps its width and that
    // row has no cause to be arranged again.
    changing.set_min_size({20, 10});
    stage.frame();
    EXPECT_EQ(busy.arranged, 1);
    EXPECT_EQ(still.arranged, 0);
}

namespace {

/// Places and sizes of a whole tree.
Rects everything(Control& top) {
    Rects found;
    for (const Control* control : top.all())
        if (control->shown()) found.push_back(control->rect());
    return found;
}

std::unique_ptr<Control> random_container(std::mt19937& random) {
    switch (random() % 7) {
        case 0:
            return std::make_unique<Row>(3);
        case 1:
            return std::make_unique<Column>(3);
        case 2:
            return std::make_unique<Grid>(2, Vec2{2, 2});
        case 3:
            return std::make_unique<Flow>(Vec2{2, 2});
        case 4:
            return std::make_unique<Margins>(Sides(4));
        case 5:
            return std::make_unique<ScrollArea>();
        default:
            return std::make_unique<Control>();
    }
}

}  // namespace

TEST(Layout, changes_in_any_order_end_as_if_laid_out_anew) {
    ControlsStage stage;
    Control& top = stage.layer.add<Column>(0);
    // A fixed seed repeats the same run, so the change number in a failure message leads back to
    // the same spot.
    std::mt19937 random(7);
    for (int change = 0; change < 3000; ++change) {
        // Taken anew for each change, because remove() can leave pointers in an older list
        // dangling.
        const std::vector<Control*> all = top.all();
        Control& one = *all[random() % all.size()];
        const auto number = [&] { return static_cast<double>(random() % 90); };
        switch (random() % 9) {
            case 0:
            case 1:
                // The limit keeps the tree small enough to compare; adding is drawn more often
                // than removing, so it does not die out.
                if (all.size() < 40) one.add(random_container(random));
                break;
            case 2:
                one.set_min_size({number(), number()});
                break;
            case 3:
                one.set_visible(random() % 5 != 0);
                break;
            case 4:
                one.expand_width(static_cast<double>(random() % 3));
                break;
            case 5:
                one.set_align(static_cast<Align>(random() % 4), static_cast<Align>(random() % 4));
                break;
            case 6:
                one.place(Control::FULL, {number(), number(), -number(), -number()});
                break;
            case 7:
                if (&one != &top && random() % 4 == 0) one.remove();
                break;
            default: {
                Control& other = *all[random() % all.size()];
                // A control hung below its own descendant would form a loop cut off from the tree.
                if (!other.inside(one)) other.add(one.take());
            }
        }
        if (random() % 2 == 0) top.needed_height(top.needed_width());  // measured, but not laid out
        // Skips two comparisons in three on average, so that several changes pile up before the
        // layout is read.
        if (random() % 3 != 0) continue;
        // Must be read before the theme is set, for that discards the very measurements under
        // test.
        const Rects now = everything(stage.layer);
        top.set_theme(nullptr);  // what depends on a theme is all measured anew
        ASSERT_EQ(now, everything(stage.layer)) << "after change " << change;
    }
}
