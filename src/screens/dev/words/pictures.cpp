#include "screens/dev/words/pictures.h"

#include <cstdlib>

namespace {

constexpr double FRAME = 0.05;
constexpr int FRAMES_BEFORE = 20;  ///< until everything has found its place

}  // namespace

void dev::take_pictures(const DevWords& words, App& app, GameClock& clock) {
    const double start = clock.now();
    double passed = 0;
    const auto run_until = [&](double second) {
        while (passed < second) {
            passed += FRAME;
            clock.freeze(start + passed);
            app.frame(FRAME);
        }
    };
    const std::string file = words.text("shot");
    if (!words.has("shots")) {
        run_until(words.real("wait") + FRAMES_BEFORE * FRAME);
        app.canvas.picture().save_png(file);
    }
    for (const std::string& second : words.list("shots")) {
        run_until(std::strtod(second.c_str(), nullptr));
        app.canvas.picture().save_png(file + "_" + second + ".png");
    }
}
