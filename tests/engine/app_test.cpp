#include "engine/app.h"

#include <SDL.h>

#include "tests/engine/stage.h"

namespace {

/// A program of its own; afterwards the other tests draw into their window again.
class AppTest : public testing::Test {
  protected:
    ~AppTest() override {
        app.reset();
        SDL_GL_MakeCurrent(stage_window().handle(), others);
    }

    static void report(Uint32 type, Uint8 window_event = SDL_WINDOWEVENT_NONE) {
        SDL_Event event{};
        event.type = type;
        event.window.event = window_event;
        SDL_PushEvent(&event);
    }

    const SDL_GLContext others = (stage(), SDL_GL_GetCurrentContext());
    std::unique_ptr<App> app = std::make_unique<App>(Window::Options{.title = "program", .display = false});
};

}  // namespace

TEST_F(AppTest, draws_a_still_screen_again_when_the_window_lost_it) {
    Item layer = app->canvas.add_layer(1);
    layer.draw_rect({0, 0, 50, 50}, RED);
    for (int i = 0; i < 3; ++i) app->frame(0.1);
    EXPECT_FALSE(app->frame(0.1));
    report(SDL_WINDOWEVENT, SDL_WINDOWEVENT_EXPOSED);
    EXPECT_TRUE(app->frame(0.1)) << "it was covered";
    report(SDL_APP_DIDENTERFOREGROUND);
    EXPECT_TRUE(app->frame(0.1)) << "the program was in the background";
    app->window.resize(2000, 900);
    EXPECT_TRUE(app->frame(0.1));
    EXPECT_EQ(app->controls.size(), (Vec2{2000, 900}));
    EXPECT_FALSE(app->frame(0.1));
}

TEST_F(AppTest, ends_in_order_when_the_graphics_context_is_lost) {
    int saved = 0;
    const Connection closing = app->closing.connect([&] { ++saved; });
    report(SDL_RENDER_DEVICE_RESET);
    app->run();
    EXPECT_EQ(saved, 1);
}
