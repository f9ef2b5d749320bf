#include <fmt/format.h>
#include <gtest/gtest.h>

#include <array>
#include <bitset>
#include <cmath>
#include <filesystem>
#include <string>
#include <vector>

#include "base/picture.h"

// From afar a town shows whose it is: each people builds in outlines of its own.

namespace {

constexpr int COLUMNS = 60;
constexpr int SOLID = 128;
constexpr double FRONT_CORNER = 0.94;  // the row on which every building's ground ends
constexpr double COMMON_LIMIT = 0.80;

/// What a building covers when it is drawn 60 pixels wide; rows count upwards from its front corner.
using Outline = std::bitset<COLUMNS * 2 * COLUMNS>;

Outline outline(const Picture& picture) {
    const double scale = COLUMNS / static_cast<double>(picture.width());
    const int front = static_cast<int>(std::lround(FRONT_CORNER * picture.height()));
    std::vector<int> opacity(Outline().size()), pixels(Outline().size());
    for (int y = 0; y < front; ++y) {
        for (int x = 0; x < picture.width(); ++x) {
            const int row = static_cast<int>((front - 1 - y) * scale), column = static_cast<int>(x * scale);
            opacity.at(row * COLUMNS + column) += picture.at(x, y).a;
            ++pixels.at(row * COLUMNS + column);
        }
    }
    Outline covered;
    for (std::size_t i = 0; i < covered.size(); ++i)
        covered[i] = pixels[i] > 0 && opacity[i] >= SOLID * pixels[i];
    return covered;
}

std::vector<std::string> building_kinds() {
    const std::string prefix = "b_humans_";
    std::vector<std::string> kinds;
    for (const auto& file : std::filesystem::directory_iterator("assets/sprites/buildings")) {
        const std::string name = file.path().stem().string();
        if (name.starts_with(prefix)) kinds.push_back(name.substr(prefix.size()));
    }
    return kinds;
}

TEST(Outlines, tell_the_peoples_apart) {
    const std::array peoples = {"humans", "elves", "dwarves", "orcs"};
    const std::vector<std::string> kinds = building_kinds();
    ASSERT_FALSE(kinds.empty());
    double worst = 0;
    std::string pair;
    for (const std::string& kind : kinds) {
        std::vector<Outline> outlines;
        for (const char* people : peoples) {
            const std::string path = fmt::format("assets/sprites/buildings/b_{}_{}.png", people, kind);
            outlines.push_back(outline(Picture::load_png(path)));
        }
        for (std::size_t a = 0; a < peoples.size(); ++a) {
            for (std::size_t b = a + 1; b < peoples.size(); ++b) {
                const double common = static_cast<double>((outlines[a] & outlines[b]).count()) /
                                      static_cast<double>((outlines[a] | outlines[b]).count());
                if (common <= worst) continue;
                worst = common;
                pair = fmt::format("{} of {} and {}", kind, peoples[a], peoples[b]);
            }
        }
    }
    EXPECT_LT(worst, COMMON_LIMIT) << pair;
}

}  // namespace
