/*
 * Times the project's own sine, angle, power, random numbers and noise. Apart from the noise, each
 * has a baseline that does the same with the standard library on the same inputs, so the two times
 * can be compared directly. Results go through DoNotOptimize, without which the compiler could
 * drop the calls.
 */
#include <benchmark/benchmark.h>

#include <cmath>
#include <random>
#include <vector>

#include "base/hash.h"
#include "base/math.h"
#include "base/noise.h"
#include "base/random.h"

namespace {

// Calls a function of one number with values as rules have them.
template <class Function>
void measure(benchmark::State& state, Function function) {
    double v = 0;
    for (auto _ : state) {
        // The argument changes on each pass, so no result can be computed in advance. It climbs in
        // steps of 0.37 to about 100.27, then starts again at 0.1.
        v = v < 100 ? v + 0.37 : 0.1;
        benchmark::DoNotOptimize(function(v));
    }
}

void sine(benchmark::State& state) { measure(state, math::sin); }
void sine_baseline(benchmark::State& state) {
    measure(state, [](double v) { return std::sin(v); });
}
BENCHMARK(sine);
BENCHMARK(sine_baseline);

void angle(benchmark::State& state) {
    measure(state, [](double v) { return math::atan2(v, 9); });
}
void angle_baseline(benchmark::State& state) {
    measure(state, [](double v) { return std::atan2(v, 9); });
}
BENCHMARK(angle);
BENCHMARK(angle_baseline);

void power(benchmark::State& state) {
    measure(state, [](double v) { return math::pow(v, 1.3); });
}
void power_baseline(benchmark::State& state) {
    measure(state, [](double v) { return std::pow(v, 1.3); });
}
BENCHMARK(power);
BENCHMARK(power_baseline);

// What a battle does three times a second: a generator of its own for that second, and a few draws.
void seed_and_draw(benchmark::State& state) {
    int second = 0;
    for (auto _ : state) {
        Random random(hash_of(77, ++second, 11));
        double first = random.real();
        benchmark::DoNotOptimize(first + random.real());
    }
}
void seed_and_draw_baseline(benchmark::State& state) {
    int second = 0;
    for (auto _ : state) {
        // Seeding fills the whole state of this generator, 624 words, before the first draw, and
        // that is part of the time.
        std::mt19937 random(hash_of(77, ++second, 11));
        std::uniform_real_distribution<double> real(0, 1);
        double first = real(random);
        benchmark::DoNotOptimize(first + real(random));
    }
}
BENCHMARK(seed_and_draw);
BENCHMARK(seed_and_draw_baseline);

void noise_over_the_kingdom(benchmark::State& state) {
    constexpr int SIDE = 1200;
    std::vector<float> heights(SIDE * SIDE);
    // The argument of the benchmark is the number of octaves, so 1 and 3 show what further ones
    // cost over the same 1,440,000 points.
    Noise noise{.seed = 7, .frequency = 0.035, .octaves = static_cast<int>(state.range(0))};
    for (auto _ : state) {
        for (int y = 0; y < SIDE; ++y) {
            for (int x = 0; x < SIDE; ++x) heights[y * SIDE + x] = static_cast<float>(noise.at(x, y));
        }
        benchmark::DoNotOptimize(heights.data());
    }
}
BENCHMARK(noise_over_the_kingdom)->Arg(1)->Arg(3)->Unit(benchmark::kMillisecond);

}  // namespace
