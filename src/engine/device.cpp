#include "engine/device.h"

#include <SDL.h>

namespace {

Device found_device() {
    Device found;
    found.system = SDL_GetPlatform();
    found.memory = SDL_GetSystemRAM();
    found.cores = SDL_GetCPUCount();
    float density = 0;
    if (SDL_WasInit(SDL_INIT_VIDEO) && SDL_GetDisplayDPI(0, &density, nullptr, nullptr) == 0)
        found.density = density;
    return found;
}

std::string own_folder() {
    char* const path = SDL_GetPrefPath("", "tarvelia");
    const std::string folder = path ? path : "./";
    SDL_free(path);
    return folder;
}

}  // namespace

Device& device() {
    static Device known = found_device();
    return known;
}

const std::string& folders::data() {
    static const std::string folder = own_folder();
    return folder;
}

const std::string& folders::external() {
#ifdef __ANDROID__
    static const std::string folder = std::string(SDL_AndroidGetExternalStoragePath()) + '/';
    return folder;
#else
    return data();
#endif
}

bool open_address(const std::string& address) { return SDL_OpenURL(address.c_str()) == 0; }
