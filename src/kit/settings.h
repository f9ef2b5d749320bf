#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "base/settings_file.h"

/// What the player prefers on this device, in `settings.cfg`. Nothing of it concerns the game or the server.
namespace settings {

template <class T>
struct Setting {
    std::string_view section, key;
    T fallback;

    T in(const SettingsFile& file) const;
    void put(SettingsFile& file, T value) const;
};

inline constexpr Setting<bool> MUTED{"sound", "muted", false};          ///< music and effects are off
inline constexpr Setting<bool> MUSIC_OFF{"sound", "music_off", false};  ///< effects still sound
inline constexpr Setting<bool> SHARP{"video", "sharp", false};    ///< the screen's own resolution is drawn
inline constexpr Setting<bool> FX_LOW{"video", "fx_low", false};  ///< less fire and smoke
inline constexpr Setting<double> EDGE_PAD{"ui", "edge_pad", 24};  ///< of the HUD, in dp
inline constexpr Setting<bool> CHAPTER_CITY_OPEN{"ui", "chapter_city_open", true};
inline constexpr Setting<bool> MULTI{"ui", "multi", false};   ///< several marches can be chosen together
inline constexpr Setting<bool> STAY{"march", "stay", false};  ///< marches stay where they have won

SettingsFile load();

/// The quality that the player chose: "auto", "low", "mid" or "high".
std::string quality(const SettingsFile& file);
void put_quality(SettingsFile& file, std::string_view quality);

/// Changes the file at once and leaves all else in it as it was. When it cannot be written, the change holds
/// as long as the program runs.
void change(const std::function<void(SettingsFile&)>& how);

template <class T>
T get(const Setting<T>& setting) {
    return setting.in(load());
}
template <class T>
void set(const Setting<T>& setting, T value) {
    change([&](SettingsFile& file) { setting.put(file, value); });
}

}  // namespace settings
