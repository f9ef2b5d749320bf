/*
 * Labels the connected cells of a small grid and checks their numbers, sizes and bounds, with 0
 * for cells outside all pieces.
 */
#include "kingdom/pieces.h"

#include <gtest/gtest.h>

#include <string_view>

namespace {

TEST(Pieces, are_numbered_by_their_first_cells) {
    // The second row joins what the first one keeps apart.
    constexpr std::string_view MAP =
        "#.#.."
        "###.#"
        "...#."
        "#.#.."
        "#.###";
    const Pieces pieces(5, [&](int cell) { return MAP[static_cast<std::size_t>(cell)] == '#'; });
    std::string told;
    for (int cell = 0; cell < 25; ++cell) told += static_cast<char>('0' + pieces[cell]);
    // Cells that touch only at a corner stay apart, as 2 and 3 do. Piece 5 begins at row 3, column
    // 2: 3 * 5 + 2 = 17.
    EXPECT_EQ(told,
              "10100"
              "11102"
              "00030"
              "40500"
              "40555");
    ASSERT_EQ(pieces.count(), 5);
    EXPECT_EQ(pieces.piece(1).size, 5);
    EXPECT_EQ(pieces.piece(5).first, 17);
    EXPECT_EQ(pieces.piece(5).left, 2);
    EXPECT_EQ(pieces.piece(5).right, 4);
    EXPECT_EQ(pieces.piece(5).bottom, 4);
}

}  // namespace
