#include "kingdom/field_mask.h"

#include <algorithm>

#include "base/base64.h"
#include "base/digest.h"
#include "base/zip.h"

namespace {

using Cells = std::vector<std::uint8_t>;

std::string_view bytes_of(const Cells& cells) {
    return {reinterpret_cast<const char*>(cells.data()), cells.size()};
}

std::string digest_of(const Cells& cells) { return digest::hex(digest::md5(bytes_of(cells))).substr(0, 12); }

std::string packed(const Cells& cells) { return base64::encode(zip::pack(bytes_of(cells))); }

}  // namespace

bool FieldMask::rect_field(const Rect& area) const {
    const int left = std::max(0, math::to_int(std::floor(area.left)));
    const int top = std::max(0, math::to_int(std::floor(area.top)));
    const int right = std::min(width - 1, math::to_int(std::ceil(area.right)));
    const int bottom = std::min(width - 1, math::to_int(std::ceil(area.bottom)));
    for (int y = top; y <= bottom; ++y)
        for (int x = left; x <= right; ++x)
            if (!is_field({1.0 * x, 1.0 * y})) return false;
    return true;
}

int FieldMask::count(Kind kind) const {
    return static_cast<int>(std::count(decor.begin(), decor.end(), kind));
}

void FieldMask::sign() { digest = digest_of(decor), reach_digest = digest_of(reach); }

FieldMaskPack FieldMask::pack() const {
    return {.width = width,
            .cells = static_cast<int>(decor.size()),
            .digest = digest,
            .share = share,
            .forest = count(FOREST),
            .rocks = count(ROCKS),
            .swamp = count(SWAMP),
            .cuts = cuts,
            .reach_digest = reach_digest,
            .kinds = packed(decor),
            .reach = packed(reach)};
}

std::optional<Cells> field_mask::unpack_cells(std::string_view text, std::size_t count) {
    const auto stream = base64::decode(text);
    const auto bytes = stream ? zip::unpack(*stream, count) : std::nullopt;
    if (!bytes || bytes->size() != count) return std::nullopt;
    return Cells(bytes->begin(), bytes->end());
}

std::optional<FieldMask> FieldMask::unpack(const FieldMaskPack& pack, int side) {
    const int w = side + 1;
    if (pack.width != w || pack.cells != w * w) return std::nullopt;
    auto decor = field_mask::unpack_cells(pack.kinds, static_cast<std::size_t>(pack.cells));
    auto reach = field_mask::unpack_cells(pack.reach, static_cast<std::size_t>(pack.cells));
    if (!decor || !reach) return std::nullopt;
    if (std::any_of(decor->begin(), decor->end(), [](std::uint8_t kind) { return kind > SWAMP; }))
        return std::nullopt;
    FieldMask mask{.width = w,
                   .decor = std::move(*decor),
                   .reach = std::move(*reach),
                   .share = pack.share,
                   .cuts = pack.cuts};
    mask.sign();
    if (mask.digest != pack.digest || mask.reach_digest != pack.reach_digest) return std::nullopt;
    return mask;
}
