/*
 * Writes the runs of a grid of tiles into one string and reads them back by column and row, where
 * a place outside the grid or damaged bytes give an empty list.
 */
#include "kingdom/land_cover.h"

#include <gtest/gtest.h>

using Runs = std::vector<land_cover::Run>;

TEST(LandCover, gives_each_tile_its_runs) {
    const std::vector<Runs> tiles{
        {{0, -1, 10, 12}, {6, 3, 9, 12}}, {}, {{954, 900, 959, 1010}}, {}, {}, {{6, 0, 1, 2}}};
    const std::string file = land_cover::write(3, 2, tiles);
    // Tiles lie row by row: n = 5 is column 2 of row 1.
    for (int n = 0; n < 6; ++n)
        EXPECT_EQ(land_cover::read(file, n % 3, n / 3), tiles[static_cast<std::size_t>(n)]) << n;
    for (const auto& [x, y] : {std::pair(-1, 0), {3, 0}, {0, 2}, {0, -1}})
        EXPECT_EQ(land_cover::read(file, x, y), Runs());
}

TEST(LandCover, takes_nothing_from_damaged_files) {
    const std::string file = land_cover::write(2, 1, std::vector<Runs>{{{0, 1, 2, 3}}, {{6, 1, 2, 3}}});
    // The second tile ends the file, so a cut of even one byte costs it its run.
    for (std::size_t size = 0; size < file.size(); ++size) {
        EXPECT_EQ(land_cover::read(file.substr(0, size), 1, 0), Runs()) << size;
    }
    EXPECT_EQ(land_cover::read(file.substr(0, file.size() - 1), 0, 0).size(), 1) << "the other tile is whole";
    std::string endless = file;
    endless[12 + 7] = '\x7f';  // the number of its runs
    EXPECT_EQ(land_cover::read(endless, 0, 0), Runs());
    EXPECT_EQ(land_cover::read("XXXX" + file.substr(4), 0, 0), Runs());
}
