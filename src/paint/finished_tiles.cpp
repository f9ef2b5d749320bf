#include "paint/finished_tiles.h"

#include <filesystem>

#include "base/base64.h"
#include "base/digest.h"
#include "base/files.h"
#include "base/json_reader.h"
#include "base/zip.h"

namespace paint {

namespace {

constexpr const char* ENDING = ".json";
constexpr std::size_t MOST_BYTES = 64 << 20;

/// A tile in its file.
struct KeptTile {
    std::string painting, pixels, cover;
    PaintedLand::File picture;

    static constexpr Fields fields{field("painting", &KeptTile::painting), field("pixels", &KeptTile::pixels),
                                   field("cover", &KeptTile::cover), field("picture", &KeptTile::picture)};
};

}  // namespace

FinishedTiles::FinishedTiles(const std::string& folder, const std::string& land) : folder_(folder) {
    const auto program = std::filesystem::last_write_time("/proc/self/exe").time_since_epoch().count();
    painting_ = digest::hex(digest::md5(land + std::to_string(program)));
}

void FinishedTiles::keep(const std::string& name, const FinishedTile& tile) const {
    const KeptTile kept{.painting = painting_,
                        .pixels = base64::encode(zip::pack(tile.pixels, zip::Effort::fast)),
                        .cover = base64::encode(land_cover::write(1, 1, {&tile.cover, 1})),
                        .picture = tile.picture};
    files::replace(folder_ + name + ENDING, json::text(kept));
}

std::optional<FinishedTile> FinishedTiles::take_up(const std::string& name) const {
    const auto text = files::read_if_exists(folder_ + name + ENDING);
    KeptTile kept;
    if (!text || json::parse(*text, kept) || kept.painting != painting_) return {};
    if (kept.picture.bytes > 0) {
        const auto picture = files::read_if_exists(folder_ + name + ".ctex");
        if (!picture || digest::hex(digest::md5(*picture)) != kept.picture.md5) return {};
    }
    auto pixels = zip::unpack(base64::decode(kept.pixels).value_or(""), MOST_BYTES);
    const auto cover = base64::decode(kept.cover);
    if (!pixels || !cover) return {};
    return FinishedTile{std::move(*pixels), land_cover::read(*cover, 0, 0), kept.picture};
}

}  // namespace paint
