/*
 * Checks how a layer gives way to the on-screen keyboard. The fixture puts a text field and a
 * button into the lower half of the canvas, and show_keyboard() sets the device's keyboard height
 * and runs a frame, in which the layer moves. The tests then read where the button ends up on the
 * canvas.
 */
#include "engine/button.h"
#include "engine/device.h"
#include "engine/text_field.h"
#include "tests/engine/controls_stage.h"

namespace {

struct Keyboard : testing::Test, ControlsStage {
    void SetUp() override {
        field.place(Control::TOP_LEFT, {100, height - 200, 300, height - 140});
        send.place(Control::TOP_LEFT, {100, height - 80, 300, height - 20});
        send.on_press = [this] { ++sent; };
    }
    // The device is shared beyond this fixture, so a height left behind would shift the layers of
    // later tests.
    void TearDown() override { device().keyboard_height = 0; }
    void show_keyboard(bool shown) {
        // The device counts in its own pixels, hence the canvas height is multiplied by the scale.
        device().keyboard_height = shown ? height / 2 * canvas.scale() : 0;
        frame();
    }

    const double height = canvas.size().y;
    TextField& field = layer.add<TextField>();
    Button& send = layer.add<Button>("Отправить");
    int sent = 0;
};

}  // namespace

TEST_F(Keyboard, covers_neither_the_field_nor_the_button_below_it) {
    show_keyboard(true);
    EXPECT_EQ(send.on_canvas().bottom, height - 20) << "nobody types here";
    field.focus();
    frame();
    // The button's lower edge rises from height - 20 to the keyboard's upper edge. The layer is
    // moved, not squeezed: its size stays the same.
    EXPECT_EQ(send.on_canvas().bottom, height / 2);
    EXPECT_EQ(layer.size().y, height);
    show_keyboard(false);
    EXPECT_EQ(send.on_canvas().bottom, height - 20);
}

TEST_F(Keyboard, moves_nothing_under_a_finger) {
    field.focus();
    show_keyboard(true);
    const Vec2 at = send.on_canvas().center();
    controls.handle(InputEvent::press(at));
    EXPECT_FALSE(field.has_focus());
    // This runs a frame with the finger still down and the focus gone. Were the layer to drop back
    // here, the release would miss the button and sent would stay 0.
    show_keyboard(false);
    controls.handle(InputEvent::release(at));
    EXPECT_EQ(sent, 1);
    frame();
    EXPECT_EQ(send.on_canvas().bottom, height - 20);
}
