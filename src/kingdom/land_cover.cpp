/*
 * Packs the runs of all tiles into one string and finds a single tile's runs in it without parsing
 * the rest. A table of entries of equal length comes before the runs, so the reader gets from a
 * tile's column and row straight to its entry, and from there to its runs.
 */
#include "kingdom/land_cover.h"

namespace land_cover {

namespace {

// "OCC1", columns, rows and four bytes that are not used; for each tile the place of its runs, their number
// and four bytes for an offset that is always 0; then the runs. The lower bytes come first.
constexpr std::string_view MARK = "OCC1";
constexpr std::size_t HEAD = 12, ENTRY = 12, RUN = 8;

void add(std::string& file, std::size_t value, int bytes) {
    for (int n = 0; n < bytes; ++n) file += static_cast<char>(value >> (8 * n) & 255);
}

std::size_t number(std::string_view file, std::size_t at, std::size_t bytes) {
    std::size_t value = 0;
    for (std::size_t n = 0; n < bytes; ++n)
        value |= static_cast<std::size_t>(static_cast<unsigned char>(file[at + n])) << (8 * n);
    return value;
}

}  // namespace

// Expects columns * rows tiles, row by row, as read looks for a tile at y * columns + x.
std::string write(int columns, int rows, std::span<const std::vector<Run>> tiles) {
    std::string file(MARK);
    add(file, static_cast<std::size_t>(columns), 2);
    add(file, static_cast<std::size_t>(rows), 2);
    add(file, 0, 4);
    // Two tiles put the first runs at 12 + 24 = 36; if the first tile has three, the second's
    // begin at 60.
    std::size_t start = HEAD + ENTRY * tiles.size();
    for (const std::vector<Run>& runs : tiles) {
        add(file, start, 4);
        add(file, runs.size(), 4);
        add(file, 0, 4);
        start += RUN * runs.size();
    }
    for (const std::vector<Run>& runs : tiles)
        for (const Run& run : runs)
            for (const std::int16_t v : {run.x, run.top, run.bottom, run.foot})
                add(file, static_cast<std::uint16_t>(v), 2);
    return file;
}

std::vector<Run> read(std::string_view file, int x, int y) {
    if (file.size() < HEAD || !file.starts_with(MARK)) return {};
    const int columns = static_cast<int>(number(file, 4, 2)), rows = static_cast<int>(number(file, 6, 2));
    if (x < 0 || y < 0 || x >= columns || y >= rows) return {};
    const std::size_t entry = HEAD + ENTRY * static_cast<std::size_t>(y * columns + x);
    if (entry + ENTRY > file.size()) return {};
    const std::size_t start = number(file, entry, 4), count = number(file, entry + 4, 4);
    // Dividing the room that is left, instead of multiplying the count, keeps a huge count from
    // overflowing; the first test keeps the subtraction from wrapping.
    if (start > file.size() || count > (file.size() - start) / RUN) return {};
    std::vector<Run> runs(count);
    for (std::size_t n = 0; n < count; ++n) {
        const auto field = [&](std::size_t i) {
            // The cast brings the sign back: 65535 is read as -1.
            return static_cast<std::int16_t>(number(file, start + RUN * n + 2 * i, 2));
        };
        runs[n] = {field(0), field(1), field(2), field(3)};
    }
    return runs;
}

}  // namespace land_cover
