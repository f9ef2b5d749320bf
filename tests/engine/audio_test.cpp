/*
 * Mixes sound into memory, with no output device, and judges the numbers that come out. Each test
 * makes its own Audio, starts effects or music on it and then calls mix(), which also moves the
 * playing time on. So the order and the size of the mixes decide which part of a sound is
 * measured.
 */
#include "engine/audio.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

namespace {

// The root of the mean square of the next frames, two samples to a frame. It uses those frames up:
// a second call measures what comes after them.
double loudness(Audio& audio, int frames = 4096) {
    std::vector<float> samples(static_cast<std::size_t>(frames) * 2);
    audio.mix(samples);
    double sum = 0;
    for (const float sample : samples) sum += sample * sample;
    return std::sqrt(sum / static_cast<double>(samples.size()));
}

}  // namespace

TEST(Audio, six_effects_sound_at_once) {
    Audio audio(Audio::Output::NONE);
    const auto effect = Audio::Effect::load("assets/audio/collect.wav");
    ASSERT_TRUE(effect);
    // Nothing is mixed between these calls, so no effect can end and the seventh finds no room.
    for (int i = 0; i < 6; ++i) EXPECT_TRUE(audio.play(effect, -20));
    EXPECT_FALSE(audio.play(effect));
    EXPECT_GT(loudness(audio), 0);
    // Called for its side effect: it plays RATE * 2 frames, by which time the effects have ended.
    // After that the mix is exactly 0, and there is room for a new effect.
    loudness(audio, Audio::RATE * 2);
    EXPECT_EQ(loudness(audio), 0);
    EXPECT_TRUE(audio.play(effect));
    EXPECT_FALSE(audio.play(Audio::Effect::load("assets/audio/none.wav")));
}

TEST(Audio, grows_quieter_instead_of_cracking) {
    // How sharply the wave bends at most, for its height: where it is cut off, one hears a crack.
    const auto sharpness = [](int effects) {
        Audio audio(Audio::Output::NONE);
        const auto effect = Audio::Effect::load("assets/audio/done.wav");
        for (int i = 0; i < effects; ++i) audio.play(effect);
        float height = 0, bend = 0;
        std::vector<float> block(2048), wave;
        for (int i = 0; i < 40; ++i) {
            audio.mix(block);
            wave.insert(wave.end(), block.begin(), block.end());
        }
        // Neighbouring samples belong to different channels, so the bend is taken from samples two
        // apart. A straight run like 0.1, 0.2, 0.3 gives 0, a peak like 0.2, 0.9, 0.2 gives 1.4.
        for (std::size_t i = 2; i + 2 < wave.size(); ++i) {
            height = std::max(height, std::abs(wave[i]));
            bend = std::max(bend, std::abs(wave[i - 2] - 2 * wave[i] + wave[i + 2]));
        }
        EXPECT_LT(height, 1);
        // Divided by the height, so that six effects are not called sharper just for being louder
        // than one.
        return bend / height;
    };
    EXPECT_LT(sharpness(6), 1.5 * sharpness(1));
}

TEST(Audio, music_repeats_without_a_seam) {
    Audio audio(Audio::Output::NONE);
    Audio::Music& music = audio.music(0);
    music.play();
    EXPECT_FALSE(music.playing()) << "there is nothing to play yet";
    ASSERT_TRUE(music.load("assets/audio/music_war.mp3"));
    // A load that fails must leave the music loaded before it in place, as that is what plays
    // next.
    EXPECT_FALSE(music.load("assets/audio/music_none.mp3"));
    music.play();
    // The first two mixes make RATE * 120 frames together, one whole pass of the piece, so the
    // third starts where the first did.
    std::vector<float> first(2000), again(2000), rest(Audio::RATE * 2 * 120 - 2000);
    audio.mix(first);
    audio.mix(rest);
    audio.mix(again);
    for (std::size_t i = 0; i < first.size(); ++i) ASSERT_NEAR(again[i], first[i], 0.01) << i;

    // The wave bends no more where it begins anew than around there: else one hears a click.
    std::vector<float> wave(rest.end() - 2000, rest.end());
    // The seam lies at index 2000, and the samples from 1961 to 2039 count as being at it. Silence
    // would fail as well, since 0 is not less than 0.
    wave.insert(wave.end(), again.begin(), again.end());
    float at_seam = 0, around = 0;
    for (std::size_t i = 2; i + 2 < wave.size(); ++i) {
        float& most = i > 1960 && i < 2040 ? at_seam : around;
        most = std::max(most, std::abs(wave[i - 2] - 2 * wave[i] + wave[i + 2]));
    }
    EXPECT_LT(at_seam, around);

    music.set_volume(-60);
    // Thrown away: the new volume is measured from the second mix on.
    loudness(audio);
    EXPECT_LT(loudness(audio), 0.001);
}
