/*
 * Opens a path through SDL's file layer, which on Android also reaches into the package, and
 * copies the bytes whole; the handle closes itself on each way out.
 */
#include "engine/assets.h"

#include <SDL.h>

#include <memory>

namespace {

struct Close {
    void operator()(SDL_RWops* file) const { SDL_RWclose(file); }
};
using File = std::unique_ptr<SDL_RWops, Close>;

}  // namespace

bool assets::exists(const std::string& path) { return File(SDL_RWFromFile(path.c_str(), "rb")) != nullptr; }

std::optional<std::string> assets::read(const std::string& path) {
    const File file(SDL_RWFromFile(path.c_str(), "rb"));
    if (!file) return {};
    const Sint64 size = SDL_RWsize(file.get());
    if (size < 0) return {};
    std::string bytes(static_cast<std::size_t>(size), '\0');
    // Cuts off the zeros that a short read leaves.
    bytes.resize(SDL_RWread(file.get(), bytes.data(), 1, bytes.size()));
    return bytes;
}
