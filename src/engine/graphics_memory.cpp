/*
 * Adds up what all sheets take and splits it into named uses: first the shares that textures hold,
 * then what is left of each sheet. `uses` and `total` start from the same sheet sizes. The limit
 * and the wish to keep a picture go on to `TextureData`.
 */
#include "engine/graphics_memory.h"

#include <map>

#include "engine/assets.h"
#include "engine/drawing/texture_data.h"
#include "engine/drawing/texture_loader.h"

std::vector<graphics_memory::Use> graphics_memory::uses() {
    std::map<const Sheet*, std::size_t> rest;
    for (const Sheet* const sheet : Sheet::all()) rest[sheet] = sheet->bytes();

    std::vector<Use> all;
    for (const TextureData* const texture : TextureData::all())
        for (const auto& [sheet, bytes] : texture->shares())
            if (sheet) {
                all.push_back({texture->asset.empty() ? PAINTED : texture->asset, bytes});
                // A sheet of 1000 bytes with shares of 300 and 200 leaves 500 for the loop below.
                // The type is unsigned, so shares must not exceed their sheet.
                rest[sheet] -= bytes;
            }

    for (const auto& [sheet, bytes] : rest)
        if (bytes > 0)
            all.push_back({sheet->kind == Sheet::Kind::GLYPHS   ? LETTERS
                           : sheet->kind == Sheet::Kind::SHARED ? FREE
                                                                : SCREENS,
                           bytes});
    return all;
}

std::size_t graphics_memory::total() {
    std::size_t sum = 0;
    for (const Sheet* const sheet : Sheet::all()) sum += sheet->bytes();
    return sum;
}

void graphics_memory::set_limit(std::size_t bytes) { TextureData::limit = bytes; }

bool graphics_memory::keep(const Texture& texture) { return !texture || TextureData::of(texture)->keep(); }

Texture graphics_memory::load(const std::string& path, Texture::When when, double detail) {
    return assets::exists(path) ? texture_loader::load(path, when, detail) : Texture();
}
