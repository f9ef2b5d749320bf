/*
 * These tests cut one JSON value into world parts and check both the cut and the way back.
 * parts_of() runs cut() and Packer, shape() turns the parts into short lines to compare, and the
 * second test sends each part through JSON text into an Assembly that must give back the same
 * text.
 */
#include "server/world_parts.h"

#include <gtest/gtest.h>

namespace {

// A JSON string of exactly `size` characters, quotes included, so `size` must be at least 2.
std::string text_of(std::size_t size) { return '"' + std::string(size - 2, 'x') + '"'; }

/// What each part holds: "set d; append d.objs 120003".
std::vector<std::string> shape(const std::vector<WorldPart>& parts) {
    std::vector<std::string> lines;
    for (const WorldPart& part : parts) {
        std::string& line = lines.emplace_back();
        for (const WorldPiece& piece : part.pieces) {
            if (!line.empty()) line += "; ";
            line += names_of<PieceMode>[static_cast<std::size_t>(piece.mode)];
            for (const std::string& key : piece.path) line += (&key == &piece.path[0] ? " " : ".") + key;
            // Values of two characters, such as {} or [], show no size, hence the bare "set d".
            if (piece.value.text.size() > 2) line += " " + std::to_string(piece.value.text.size());
        }
    }
    return lines;
}

std::vector<WorldPart> parts_of(std::string_view value) {
    std::vector<WorldPiece> pieces;
    cut({"d"}, value, pieces);
    Packer packer(7);
    std::vector<WorldPart> parts;
    for (WorldPiece& piece : pieces)
        if (auto full = packer.add(std::move(piece))) parts.push_back(std::move(*full));
    // add() hands out a part only once it is full, so the rest has to be fetched here.
    if (auto last = packer.finish()) parts.push_back(std::move(*last));
    return parts;
}

}  // namespace

TEST(WorldParts, fill_up_in_the_order_of_the_world) {
    const std::string object = text_of(60'000);
    const std::string world = "{\"objs\":[" + object + "," + object + "," + object + "," + object + "," +
                              object + R"(],"rallies":[],"events":{},"social":{},"alog":{}})";
    const std::vector<WorldPart> parts = parts_of(world);
    // Two objects, a comma and the brackets make 60000 + 1 + 60000 + 2 = 120003. The fifth object
    // alone makes 60002, and the four small members with commas and braces 48.
    EXPECT_EQ(shape(parts), (std::vector<std::string>{
                                "set d; set d.objs; append d.objs 120003",
                                "append d.objs 120003",
                                "append d.objs 60002; merge d 48",
                            }));
}

TEST(WorldParts, come_back_as_they_were) {
    const std::string large = text_of(PART_LIMIT + 1);
    const std::string values[] = {
        "{}",
        R"({"a":[],"b":{},"c":"x,]}\"{[","d":-1.5,"e":null})",
        R"({"\"key\"":{"a":[1,)" + large + R"(,[2,{"b":"\\"}],3],"c":true},"d":)" + large + "}",
        "[" + large + "," + text_of(100'000) + "," + text_of(100'000) + ",5]",
    };
    for (const std::string& value : values) {
        Assembly whole;
        for (const WorldPart& part : parts_of(value)) {
            WorldPart read;
            // parse() returns something true on failure.
            ASSERT_FALSE(json::parse(json::text(part), read));
            EXPECT_EQ(read.generation, 7);
            for (WorldPiece& piece : read.pieces) whole.apply(std::move(piece));
        }
        EXPECT_EQ(whole.text_of("d"), value);
        EXPECT_FALSE(whole.text_of("e"));
    }
}
