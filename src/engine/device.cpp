/*
 * Asks SDL and the C library what the program runs on and where its files belong. The answers are
 * found at the first call and kept; `device()` hands out a reference through which others can
 * change them. If that first call comes before SDL's video has started, density and refresh rate
 * are not asked for and stay 0.
 */
#include "engine/device.h"

#include <SDL.h>

#include <ctime>

namespace {

Device found_device() {
    Device found;
    found.system = SDL_GetPlatform();
    // SDL counts in MiB. The value is widened before the shift, as 4096 << 20 would overflow an
    // `int`.
    found.memory = std::int64_t{SDL_GetSystemRAM()} << 20;
    found.cores = SDL_GetCPUCount();
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    found.utc_offset = static_cast<int>(local.tm_gmtoff);

    if (!SDL_WasInit(SDL_INIT_VIDEO)) return found;
    float density = 0;
    if (SDL_GetDisplayDPI(0, &density, nullptr, nullptr) == 0) found.density = density;
    SDL_DisplayMode mode{};
    if (SDL_GetCurrentDisplayMode(0, &mode) == 0) found.refresh_rate = mode.refresh_rate;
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

void show_notice(const std::string& title, const std::string& text) {
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, title.c_str(), text.c_str(), nullptr);
}
