/*
 * Checks delays, animations and easing curves against a clock that moves only when frames::pass is
 * called, so each expected value follows from the seconds passed so far.
 */
#include <gtest/gtest.h>

#include <string>

#include "engine/animation.h"
#include "engine/frames.h"

TEST(Frames, delays_end_in_their_order_and_with_their_owner) {
    std::string log;
    // The coroutine body reaches log through the lambda object, so say must outlive its tasks.
    // They are declared after it and thus destroyed first.
    const auto say = [&](const char* what, double seconds) -> Task<> {
        co_await frames::after(seconds);
        log += what;
        co_await frames::next();
        log += "!";
    };
    Tasks tasks;
    tasks.add(say("c", 3));
    tasks.add(say("a", 1));
    {
        // At 1.5 s this one still has half a second to wait. It is destroyed with the block, so
        // the next 5 s must not write "b".
        const Task<> dropped = say("b", 2);
        frames::pass(1.5);
        EXPECT_EQ(log, "a!");
    }
    frames::pass(5);
    EXPECT_EQ(log, "a!c!");
}

TEST(Animation, runs_steps_in_turn_and_side_by_side) {
    double x = 0, y = 0;
    int rounds = 0;
    Animation animation = Animation()
                              .change(0, 10, 1, [&](double value) { x = value; })
                              .beside(
                                  0, 4, 1, [&](double value) { y = value; }, Ease::LINEAR, 1)
                              .change(
                                  10, 20, 1, [&](double value) { x = value; }, Ease::QUAD_IN)
                              .call([&] { ++rounds; })
                              .repeat(2);
    frames::pass(1);
    EXPECT_EQ(x, 0) << "it waits for its start";
    animation.start();
    frames::pass(0.5);
    EXPECT_EQ(x, 5);
    frames::pass(1);
    EXPECT_EQ(x, 10);
    EXPECT_EQ(y, 2);
    frames::pass(1);
    EXPECT_EQ(y, 4);
    // The first step ends at 2 s, when y arrives, in the middle of this frame. The next one counts
    // from there and is half done at 2.5 s: 10 + 10 * 0.5 * 0.5 = 12.5.
    EXPECT_EQ(x, 12.5) << "a late frame takes nothing from the next step";
    frames::pass(1);
    EXPECT_EQ(rounds, 1);
    // A round lasts 3 s, so the second ends at 6 s, and this loop runs to 7.5 s.
    for (int i = 0; i < 8; ++i) frames::pass(0.5);
    EXPECT_EQ(rounds, 2);
    EXPECT_FALSE(animation.running());
}

TEST(Animation, may_end_in_its_own_call) {
    auto animation = std::make_unique<Animation>();
    int calls = 0;
    *animation = Animation()
                     .call([&] {
                         ++calls;
                         // Destroys the animation while its own step is running; neither the next
                         // call nor a repetition may follow.
                         animation.reset();
                     })
                     .call([&] { ++calls; })
                     .repeat();
    animation->start();
    frames::pass(1);
    frames::pass(1);
    EXPECT_EQ(calls, 1);
}

TEST(Animation, back_swings_a_tenth_beyond_the_end) {
    double highest = 0;
    for (int i = 0; i <= 1000; ++i) highest = std::max(highest, eased(Ease::BACK_OUT, i / 1000.0));
    EXPECT_NEAR(highest, 1.1, 0.001);
    for (int ease = 0; ease <= static_cast<int>(Ease::BACK_IN_OUT); ++ease) {
        EXPECT_NEAR(eased(static_cast<Ease>(ease), 0), 0, 1e-12);
        EXPECT_NEAR(eased(static_cast<Ease>(ease), 1), 1, 1e-12);
    }
}
