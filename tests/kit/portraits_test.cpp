/*
 * Loads the pictures named by the game data and checks their sizes, then compares the faces with
 * each other as they look when small. Each face is reduced to a grid of mean colours, and the mean
 * distance between two such grids must exceed a limit. Paths are relative, so the tests must run
 * where the data and assets folders lie.
 */
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <array>
#include <cmath>

#include "content/data.h"
#include "content/heroes.h"
#include "engine/pictures.h"

namespace {

// These names are not taken from the data: another enemy's face is compared only when its name is
// added here.
const std::vector<std::string> ENEMIES{"goblin", "undead", "raider", "troll", "golem", "dragon"};

class Portraits : public testing::Test {
  protected:
    void SetUp() override { use_data(Data::load("data")); }

    static Picture face(const std::string& file, int width = 512, int height = 512) {
        Picture picture = pictures::load("assets/sprites/" + file);
        // A wrong size is reported with the file's name, and the picture is still returned, so the
        // remaining files are checked too.
        EXPECT_EQ(std::pair(picture.width(), picture.height()), std::pair(width, height)) << file;
        return picture;
    }

    static std::vector<std::pair<std::string, Picture>> faces() {
        std::vector<std::pair<std::string, Picture>> all;
        for (const Hero& hero : data().heroes)
            all.emplace_back(hero.id.text(), face(fmt::format("heroes/h_{}.jpg", hero.id.text())));
        for (const std::string& enemy : ENEMIES)
            all.emplace_back(enemy, face(fmt::format("heroes/e_{}.png", enemy)));
        return all;
    }
};

/// What the eye keeps of a face in a ring of 48 pixels: the mean colours of a few fields within the disc.
std::vector<std::array<double, 3>> glimpse(const Picture& face) {
    // A face 512 wide gives fields of 32 by 32 pixels.
    constexpr int FIELDS = 16;
    const int side = face.width() / FIELDS;
    std::vector<std::array<double, 3>> fields;
    for (int y = 0; y < FIELDS; ++y) {
        for (int x = 0; x < FIELDS; ++x) {
            // Measured from the field's centre to the middle of the grid: the corner field lies
            // 10.6 away and is left out, while the field at x 0, y 7 lies 7.5 away and stays.
            if (std::hypot(x + 0.5 - FIELDS / 2, y + 0.5 - FIELDS / 2) > FIELDS / 2) continue;
            std::array<double, 3> sum{};
            for (int i = 0; i < side * side; ++i) {
                // One counter walks the whole field: i = 33 with side 32 is column 1, row 1.
                const Pixel pixel = face.at(x * side + i % side, y * side + i / side);
                sum[0] += pixel.r, sum[1] += pixel.g, sum[2] += pixel.b;
            }
            for (double& part : sum) part /= side * side;
            fields.push_back(sum);
        }
    }
    return fields;
}

// The mean distance of fields at the same index, in colour steps of 0 to 255. Both lists must be
// equally long and not empty; glimpse sees to that, as its grid doesn't depend on the picture's
// size.
double difference(const std::vector<std::array<double, 3>>& a, const std::vector<std::array<double, 3>>& b) {
    double sum = 0;
    for (std::size_t i = 0; i < a.size(); ++i)
        sum += std::hypot(a[i][0] - b[i][0], a[i][1] - b[i][1], a[i][2] - b[i][2]);
    return sum / static_cast<double>(a.size());
}

}  // namespace

TEST_F(Portraits, races_and_artifacts_have_their_pictures) {
    for (const char* race : {"humans", "elves", "dwarves", "orcs"})
        face(fmt::format("races/race_{}.jpg", race), 700, 1000);
    for (const Artifact& artifact : data().artifacts)
        face(fmt::format("icons/i_art_{}.png", artifact.id.text()), 128, 128);
}

TEST_F(Portraits, no_two_are_taken_for_each_other_when_small) {
    constexpr double CLEARLY = 40;  // a new drawing of the same person differs by about 15
    std::vector<std::pair<std::string, std::vector<std::array<double, 3>>>> all;
    for (const auto& [name, face] : faces()) all.emplace_back(name, glimpse(face));
    // Since k stays below i, a pair is compared once and no face with itself.
    for (std::size_t i = 0; i < all.size(); ++i) {
        for (std::size_t k = 0; k < i; ++k)
            EXPECT_GT(difference(all[i].second, all[k].second), CLEARLY)
                << all[i].first << " looks like " << all[k].first;
    }
}
