#include "base/chip_picture.h"

#include <algorithm>
#include <bit>
#include <cstring>

#include "base/echo.h"
#include "base/zip.h"

namespace {

// "CTX1", kind, number of sizes, width, height; numbers have two bytes, the lower first.
constexpr std::string_view MARK = "CTX1";
constexpr std::size_t HEAD = 10;

using Kind = ChipPicture::Kind;

/// Blocks consist of words: the opacity, the colours, and which of them each pixel picks. In a file like
/// stands with like: for all blocks the places of their words in an `Echo`, then the words that were new.
template <class Word>
void pack_words(std::string_view blocks, std::size_t start, std::size_t step, std::string& file) {
    Echo<Word> echo;
    std::string added;
    for (std::size_t at = start; at < blocks.size(); at += step) {
        Word word;
        std::memcpy(&word, &blocks[at], sizeof word);
        const std::size_t place = echo.find(word);
        file += static_cast<char>(place);
        if (place < echo.COUNT) continue;
        echo.add(word);
        added.append(blocks, at, sizeof word);
    }
    file += added;
}

/// False when the file ends too early. What was read is taken from its front.
template <class Word>
bool unpack_words(std::string_view& file, std::size_t start, std::size_t step, std::string& blocks) {
    const std::size_t count = blocks.size() / step;
    if (file.size() < count) return false;
    const std::string_view places = file.substr(0, count);
    file.remove_prefix(count);
    Echo<Word> echo;
    char* to = blocks.data() + start;
    for (const char place : places) {
        const std::size_t known = static_cast<unsigned char>(place);
        if (known < echo.COUNT) {
            std::memcpy(to, &echo[known], sizeof(Word));
        } else {
            if (file.size() < sizeof(Word)) return false;
            Word word;
            std::memcpy(&word, file.data(), sizeof word);
            file.remove_prefix(sizeof word);
            echo.add(word);
            std::memcpy(to, &word, sizeof word);
        }
        to += step;
    }
    return true;
}

bool has_blocks(Kind kind) { return kind == Kind::blocks || kind == Kind::clear_blocks; }
std::size_t bytes_of_pixel(Kind kind) { return kind == Kind::plain ? 4 : 1; }

std::string pack_content(Kind kind, const std::string& bytes) {
    std::string file;
    if (has_blocks(kind)) {
        const std::size_t colours = kind == Kind::clear_blocks ? 8 : 0, step = colours + 8;
        if (colours) pack_words<std::uint64_t>(bytes, 0, step, file);
        pack_words<std::uint32_t>(bytes, colours, step, file);
        pack_words<std::uint32_t>(bytes, colours + 4, step, file);
        return file;
    }
    const std::size_t step = bytes_of_pixel(kind);
    for (std::size_t part = 0; part < step;
         ++part) {  // neighbours differ little: only by how much is written
        char before = 0;
        for (std::size_t at = part; at < bytes.size(); at += step) {
            file += static_cast<char>(bytes[at] - before);
            before = bytes[at];
        }
    }
    return file;
}

bool unpack_content(Kind kind, std::string_view file, std::string& bytes) {
    if (has_blocks(kind)) {
        const std::size_t colours = kind == Kind::clear_blocks ? 8 : 0, step = colours + 8;
        return (!colours || unpack_words<std::uint64_t>(file, 0, step, bytes)) &&
               unpack_words<std::uint32_t>(file, colours, step, bytes) &&
               unpack_words<std::uint32_t>(file, colours + 4, step, bytes) && file.empty();
    }
    if (file.size() != bytes.size()) return false;
    const std::size_t step = bytes_of_pixel(kind);
    const char* from = file.data();
    for (std::size_t part = 0; part < step; ++part) {
        char before = 0;
        for (std::size_t at = part; at < bytes.size(); at += step)
            before = bytes[at] = static_cast<char>(before + *from++);
    }
    return true;
}

}  // namespace

std::size_t ChipPicture::weight_of(int number) const {
    const std::size_t w = static_cast<std::size_t>(std::max(1, width >> number)),
                      h = static_cast<std::size_t>(std::max(1, height >> number));
    switch (kind) {
        case Kind::blocks:
            return (w + 3) / 4 * ((h + 3) / 4) * 8;
        case Kind::clear_blocks:
            return (w + 3) / 4 * ((h + 3) / 4) * 16;
        case Kind::grey:
            return w * h;
        default:
            return w * h * 4;
    }
}

ChipPicture::Size ChipPicture::size(int number) const {
    std::size_t start = 0;
    for (int n = 0; n < number; ++n) start += weight_of(n);
    return {std::max(1, width >> number), std::max(1, height >> number),
            std::string_view(bytes).substr(start, weight_of(number))};
}

std::size_t ChipPicture::weight() const {
    std::size_t sum = 0;
    for (int n = 0; n < sizes; ++n) sum += weight_of(n);
    return sum;
}

int ChipPicture::all_sizes(int width, int height) {
    return static_cast<int>(std::bit_width(static_cast<unsigned>(std::max(width, height))));
}

bool ChipPicture::is_one(std::string_view file) { return file.starts_with(MARK); }

std::string ChipPicture::pack() const {
    std::string file(MARK);
    for (const int number : {static_cast<int>(kind) | sizes << 8, width, height})
        for (const int byte : {number & 255, number >> 8}) file += static_cast<char>(byte);
    return file + zip::pack(pack_content(kind, bytes));
}

std::optional<ChipPicture> ChipPicture::unpack(std::string_view file) {
    if (file.size() < HEAD || !file.starts_with(MARK)) return std::nullopt;
    const auto byte = [&](std::size_t at) { return static_cast<int>(static_cast<unsigned char>(file[at])); };
    ChipPicture picture{
        static_cast<Kind>(byte(4)), byte(6) | byte(7) << 8, byte(8) | byte(9) << 8, byte(5), {}};
    const bool is_sound = picture.kind >= Kind::blocks && picture.kind <= Kind::plain &&
                          std::min(picture.width, picture.height) >= 1 &&
                          std::max(picture.width, picture.height) <= MAX_SIDE && picture.sizes >= 1 &&
                          picture.sizes <= all_sizes(picture.width, picture.height);
    if (!is_sound) return std::nullopt;
    const std::size_t weight = picture.weight();
    const std::optional<std::string> content = zip::unpack(file.substr(HEAD), 2 * weight);
    picture.bytes.resize(weight);
    if (!content || !unpack_content(picture.kind, *content, picture.bytes)) return std::nullopt;
    return picture;
}
