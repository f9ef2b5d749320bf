#include "paint/chip.h"

#include "paint/etc2.h"

namespace paint {

namespace {

Picture half(const Picture& big) {
    Picture small(std::max(1, big.width() / 2), std::max(1, big.height() / 2));
    const int right = big.width() > 1, down = big.height() > 1;
    for (int y = 0; y < small.height(); ++y)
        for (int x = 0; x < small.width(); ++x) {
            const Pixel &a = big.at(2 * x, 2 * y), &b = big.at(2 * x + right, 2 * y),
                        &c = big.at(2 * x, 2 * y + down), &d = big.at(2 * x + right, 2 * y + down);
            const auto mean = [&](auto channel) {
                return static_cast<std::uint8_t>((a.*channel + b.*channel + c.*channel + d.*channel + 2) / 4);
            };
            small.at(x, y) = {mean(&Pixel::r), mean(&Pixel::g), mean(&Pixel::b), mean(&Pixel::a)};
        }
    return small;
}

std::string bytes_of(const Picture& picture, ChipPicture::Kind kind, etc2::Packer& packer) {
    if (kind == ChipPicture::Kind::blocks || kind == ChipPicture::Kind::clear_blocks)
        return packer.pack(picture, kind == ChipPicture::Kind::clear_blocks);
    std::string bytes;
    const Pixel* const end = picture.data() + picture.width() * picture.height();
    for (const Pixel* p = picture.data(); p < end; ++p) {
        bytes += static_cast<char>(p->r);
        if (kind == ChipPicture::Kind::plain)
            for (const std::uint8_t v : {p->g, p->b, p->a}) bytes += static_cast<char>(v);
    }
    return bytes;
}

}  // namespace

ChipPicture for_chip(const Picture& picture, ChipPicture::Kind kind, bool has_copies) {
    etc2::Packer packer;
    ChipPicture chip{kind, picture.width(), picture.height(), 1, bytes_of(picture, kind, packer)};
    if (has_copies) chip.sizes = ChipPicture::all_sizes(picture.width(), picture.height());
    Picture copy = picture;
    for (int n = 1; n < chip.sizes; ++n) {
        copy = half(copy);
        chip.bytes += bytes_of(copy, kind, packer);
    }
    return chip;
}

}  // namespace paint
