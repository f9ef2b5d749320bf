/*
 * Plays effects and music without a sound device and judges them by the mixed samples, the state
 * of the two music players and the time at which an effect was last asked for. Sound stands
 * between the controls, the settings file and Audio, so the file must be prepared by own_settings
 * before a stage is made.
 */
#include "kit/sound.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/button.h"
#include "kit/settings.h"
#include "tests/kit/kit_stage.h"
#include "tests/kit/own_settings.h"

namespace {

// Sound is built with audio and the controls of the base, so it is declared after audio and goes
// before it.
struct SoundStage : KitStage {
    Audio audio{Audio::Output::NONE};
    Sound sound{audio, controls};

    // The root of the summed squares, which is 0 only if all samples are silent.
    double loudness() {
        std::vector<float> samples(8192);
        audio.mix(samples);
        double sum = 0;
        for (const float sample : samples) sum += sample * sample;
        return std::sqrt(sum);
    }
    void pass(double seconds) {
        // What rounding leaves over costs one more step, so up to 0.1 s more may pass than was
        // asked for.
        for (; seconds > 0; seconds -= 0.1) frame(0.1);
    }
};

}  // namespace

TEST(Sound, an_effect_is_not_played_twice_at_once_and_six_at_most) {
    // Without music the loudness is that of the effect alone.
    own_settings("[sound]\nmusic_off=true\n");
    SoundStage one, many;
    one.sound.play("collect", -30);
    for (int i = 0; i < 7; ++i) many.sound.play("collect", -30);
    const double alone = one.loudness();
    ASSERT_GT(alone, 0);
    EXPECT_NEAR(many.loudness() / alone, 1, 0.01);

    // Here the effects go straight to Audio, because Sound would drop the repeats before the
    // places run out.
    SoundStage full;
    const Audio::Effect effect = Audio::Effect::load("assets/audio/collect.wav");
    for (int i = 0; i < Audio::EFFECTS; ++i) EXPECT_TRUE(full.audio.play(effect));
    EXPECT_FALSE(full.audio.play(effect));
}

TEST(Sound, a_theme_changed_during_a_fade_is_heard) {
    own_settings();
    SoundStage stage;
    EXPECT_TRUE(stage.audio.music(0).playing());
    // The new theme starts on player 1 while player 0 fades out. The next change comes amid that
    // fade and takes player 0 back.
    stage.sound.set_theme("map");
    stage.pass(0.5);
    EXPECT_TRUE(stage.audio.music(0).playing() && stage.audio.music(1).playing());
    stage.sound.set_theme("war");
    stage.pass(3);
    EXPECT_TRUE(stage.audio.music(0).playing()) << "the player that the first fade would have stopped";
    EXPECT_FALSE(stage.audio.music(1).playing());

    stage.sound.set_theme("no such music");
    stage.pass(3);
    EXPECT_TRUE(stage.audio.music(0).playing()) << "the former theme goes on";
}

TEST(Sound, silence_is_remembered) {
    const std::string path = own_settings("[ui]\nmulti=true\n");
    {
        // The block ends this stage, so the next one can know of the silence only from the file.
        SoundStage stage;
        stage.sound.set_theme("map");
        stage.sound.set_muted(true);
        EXPECT_EQ(stage.loudness(), 0) << "even what was fading out";
        stage.sound.play("built");
        EXPECT_EQ(stage.loudness(), 0);
        EXPECT_EQ(stage.sound.played_at("built"), frames::now()) << "heard or not";
        EXPECT_EQ(stage.sound.played_at("horn"), Sound::NEVER);
    }
    SoundStage again;
    EXPECT_TRUE(again.sound.muted());
    EXPECT_FALSE(again.audio.music(0).playing());
    EXPECT_TRUE(settings::get(settings::MULTI));
    // A theme set in silence starts nothing yet, but it is the one heard when the sound returns.
    again.sound.set_theme("war");
    again.sound.set_muted(false);
    EXPECT_TRUE(again.audio.music(1).playing()) << "the theme that came meanwhile";
}

TEST(Sound, every_pressed_button_clicks) {
    own_settings();
    SoundStage stage;
    auto& button = stage.layer.add<ImageButton>();
    button.place(Control::TOP_LEFT, {100, 100, 200, 200});
    const auto clicked = [&] { return stage.sound.played_at("click") == frames::now(); };

    stage.frame();
    stage.controls.handle(InputEvent::press({150, 150}));
    // The button ends at x = 200, so this release lies outside.
    stage.controls.handle(InputEvent::release({250, 150}));
    EXPECT_FALSE(clicked()) << "let go beside it";
    stage.tap({150, 150});
    EXPECT_TRUE(clicked());

    // A new frame moves the time on, or the click just heard would still count as one of now.
    stage.frame();
    button.set_enabled(false);
    stage.tap({150, 150});
    EXPECT_FALSE(clicked());
}
