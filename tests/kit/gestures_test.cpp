/*
 * Feeds touch, mouse and wheel events to Gestures one at a time and checks the motion, zoom or tap
 * that each returns. Gestures remembers what is down between calls, so the order of events matters
 * and each test or case starts with a new one.
 */
#include "kit/gestures.h"

#include <gtest/gtest.h>

namespace {

using Kind = InputEvent::Kind;

/// A finger's way over the city, and whether it was a tap.
struct Way {
    const char* name;
    std::vector<Vec2> points;  ///< down, moves, up
    // The moves are skipped, so the release is the first event to tell of the new place and must
    // itself rule out the tap.
    bool rises_without_move;
    bool taps;
};

TEST(gestures, taps_are_short_and_stay_where_they_begin) {
    // The farthest point decides, not the last: 12 away is still a tap, 30 is not, and 60 away and
    // back is not either.
    const Way ways[] = {{"still", {{100, 100}, {100, 100}}, false, true},
                        {"trembling", {{100, 100}, {110, 105}, {112, 100}}, false, true},
                        {"away and back", {{100, 100}, {160, 100}, {100, 100}}, false, false},
                        {"reported late", {{100, 100}, {130, 100}}, true, false}};
    for (const Way& way : ways) {
        SCOPED_TRACE(way.name);
        Gestures gestures;
        gestures.take(InputEvent::touch(Kind::PRESS, way.points.front()));
        // Motion is the step since the event before, not the way from where the finger came down.
        for (std::size_t i = 1; i < way.points.size() && !way.rises_without_move; ++i)
            EXPECT_EQ(gestures.take(InputEvent::touch(Kind::MOVE, way.points[i])).motion,
                      way.points[i] - way.points[i - 1]);
        const auto end = gestures.take(InputEvent::touch(Kind::RELEASE, way.points.back()));
        EXPECT_EQ(end.tap, way.taps ? std::optional(way.points.back()) : std::nullopt);
    }
}

TEST(gestures, two_fingers_zoom_and_never_tap) {
    Gestures gestures;
    gestures.take(InputEvent::touch(Kind::PRESS, {100, 100}, 0));
    gestures.take(InputEvent::touch(Kind::PRESS, {300, 100}, 1));
    // The fingers were 200 apart and are now 100, which gives 0.5.
    EXPECT_EQ(gestures.take(InputEvent::touch(Kind::MOVE, {200, 100}, 1)).zoom, 0.5);
    // A third finger changes nothing, nor does it when the first one leaves it in its place.
    EXPECT_EQ(gestures.take(InputEvent::touch(Kind::PRESS, {900, 100}, 2)).zoom, 1);
    gestures.take(InputEvent::touch(Kind::RELEASE, {100, 100}, 0));
    EXPECT_EQ(gestures.take(InputEvent::touch(Kind::MOVE, {200, 100}, 1)).zoom, 1);
    gestures.take(InputEvent::touch(Kind::RELEASE, {900, 100}, 2));
    // The last finger rises where it lay, yet there is no tap, since others were down with it.
    EXPECT_FALSE(gestures.take(InputEvent::touch(Kind::RELEASE, {200, 100}, 1)).tap);
}

TEST(gestures, the_mouse_works_alone_and_not_twice_for_a_finger) {
    Gestures gestures;
    gestures.take(InputEvent::press({50, 50}));
    EXPECT_TRUE(gestures.take(InputEvent::release({50, 50})).tap);
    // A notch up multiplies by 1.1 and a notch down divides by it, so the two cancel out.
    EXPECT_DOUBLE_EQ(gestures.take(InputEvent::wheel({50, 50}, 1)).zoom, 1.1);
    EXPECT_DOUBLE_EQ(gestures.take(InputEvent::wheel({50, 50}, -1)).zoom, 1 / 1.1);

    // A mouse event that stems from a touch must not act, or one finger would tap twice.
    InputEvent twin = InputEvent::press({50, 50});
    twin.from_touch = true;
    gestures.take(twin);
    twin.kind = Kind::RELEASE;
    EXPECT_FALSE(gestures.take(twin).tap);
}

TEST(gestures, what_a_window_interrupts_has_no_end) {
    Gestures gestures;
    gestures.take(InputEvent::touch(Kind::PRESS, {100, 100}));
    gestures.take(InputEvent::press({100, 100}));
    // Drops the finger and the mouse button alike, so the releases that follow belong to no press.
    gestures.forget();
    EXPECT_FALSE(gestures.take(InputEvent::touch(Kind::RELEASE, {100, 100})).tap);
    EXPECT_FALSE(gestures.take(InputEvent::release({100, 100})).tap);
}

}  // namespace
