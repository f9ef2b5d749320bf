/*
 * Feeds hand-made SDL events to DeviceInput and looks at what reaches the controls and the world
 * behind them. Fingers get small numbers in place of SDL's ids, and their places become units of
 * the canvas. Keys and text go to the field that has the focus, which also switches SDL's text
 * input on and off.
 */
#include "engine/device_input.h"

#include <SDL.h>

#include "engine/text_field.h"
#include "tests/engine/controls_stage.h"

namespace {

using Kind = InputEvent::Kind;

// SDL gives the place of a finger as a part of the window, from 0 to 1: 0.5, 0.5 is 800, 450 on a
// canvas of 1600 x 900.
SDL_Event finger(Uint32 type, SDL_FingerID id, float x, float y) {
    SDL_Event event{};
    event.tfinger = {.type = type, .touchId = 1, .fingerId = id, .x = x, .y = y};
    return event;
}

SDL_Event key(SDL_Keycode code) {
    SDL_Event event{};
    event.key.type = SDL_KEYDOWN;
    event.key.keysym.sym = code;
    return event;
}

}  // namespace

TEST(DeviceInput, numbers_the_fingers_on_the_screen) {
    ControlsStage stage;
    DeviceInput device(stage.controls, stage_window());
    std::vector<std::pair<int, Vec2>> presses;
    stage.controls.world = [&](const InputEvent& event) {
        // The first finger is reported a second time as a mouse, so presses from other sources are
        // left out.
        if (event.kind == Kind::PRESS && event.source == InputEvent::Source::TOUCH)
            presses.emplace_back(event.finger, event.position);
    };
    device.take(finger(SDL_FINGERDOWN, 70, 0.5F, 0.5F));
    device.take(finger(SDL_FINGERDOWN, 71, 0.25F, 0));
    device.take(finger(SDL_FINGERUP, 70, 0.5F, 0.5F));
    // Finger 70 was lifted and its number 0 is free again, so 72 gets it, while 71 keeps 1. Finger
    // 99 never went down, and its motion must not count as a press.
    device.take(finger(SDL_FINGERDOWN, 72, 0, 0.5F));
    device.take(finger(SDL_FINGERMOTION, 99, 0, 0));
    const std::vector<std::pair<int, Vec2>> wanted{{0, {800, 450}}, {1, {400, 0}}, {0, {0, 450}}};
    EXPECT_EQ(presses, wanted);
}

TEST(DeviceInput, lets_go_when_the_program_leaves_the_screen) {
    ControlsStage stage;
    DeviceInput device(stage.controls, stage_window());
    int taps = 0, cancelled = 0;
    stage.layer.add(spacer(800, 900)).on_tap = [&] { ++taps; };
    stage.controls.world = [&](const InputEvent& event) { cancelled += event.kind == Kind::CANCEL; };
    device.take(finger(SDL_FINGERDOWN, 70, 0.1F, 0.5F));
    // At x = 1440 this one misses the spacer, which ends at 800, and belongs to the world. So the
    // world hears one cancel, and the other finger's touch ends without a tap.
    device.take(finger(SDL_FINGERDOWN, 71, 0.9F, 0.5F));
    device.let_go();
    EXPECT_FALSE(stage.controls.touched());
    EXPECT_EQ(cancelled, 1);
    // The release may still arrive after everything was let go. It must not complete the tap.
    device.take(finger(SDL_FINGERUP, 70, 0.1F, 0.5F));
    EXPECT_EQ(taps, 0);
}

TEST(DeviceInput, types_into_the_field_that_has_the_focus) {
    ControlsStage stage;
    DeviceInput device(stage.controls, stage_window());
    EXPECT_FALSE(SDL_IsTextInputActive());
    TextField& field = stage.layer.add<TextField>();
    field.focus();
    EXPECT_TRUE(SDL_IsTextInputActive());

    SDL_Event typed{};
    typed.text.type = SDL_TEXTINPUT;
    // SDL's text is UTF-8, where each of these letters takes two bytes. Backspace has to remove
    // the whole letter, not its last byte.
    SDL_strlcpy(typed.text.text, "Щит", sizeof typed.text.text);
    device.take(typed);
    device.take(key(SDLK_BACKSPACE));
    EXPECT_EQ(field.text(), "Щи");

    bool back = false;
    // Gathers with |=, so that a later event of another kind doesn't wipe out the answer.
    stage.controls.world = [&](const InputEvent& event) { back |= event.kind == Kind::BACK; };
    device.take(key(SDLK_AC_BACK));
    EXPECT_TRUE(back);
    device.take(key(SDLK_RETURN));
    EXPECT_FALSE(SDL_IsTextInputActive());
}
