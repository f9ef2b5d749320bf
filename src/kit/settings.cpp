/*
 * Reads and writes preferences through a settings file. The specialisations tie a setting to the
 * accessors for its type, bool or double. Putting a value only alters the file object in memory;
 * `change` is what loads it, lets the caller edit it and saves it.
 */
#include "kit/settings.h"

#include "base/files.h"
#include "base/log.h"
#include "engine/device.h"

namespace settings {

template <>
bool Setting<bool>::in(const SettingsFile& file) const {
    return file.flag(section, key, fallback);
}
template <>
void Setting<bool>::put(SettingsFile& file, bool value) const {
    file.set_flag(section, key, value);
}
template <>
double Setting<double>::in(const SettingsFile& file) const {
    return file.real(section, key, fallback);
}
template <>
void Setting<double>::put(SettingsFile& file, double value) const {
    file.set_real(section, key, value);
}

SettingsFile load() { return SettingsFile(folders::data() + "settings.cfg"); }

void change(const std::function<void(SettingsFile&)>& how) {
    SettingsFile file = load();
    how(file);
    try {
        // A failed write ends in the log, so callers of `change` do not learn of it.
        file.save();
    } catch (const files::Error& error) {
        logs::warning("{}", error.what());
    }
}

// A stored quality comes first. Without one, FX_LOW is asked before SHARP, so a file with both set
// counts as "low".
std::string quality(const SettingsFile& file) {
    // Files from before there was a choice tell it by what followed from it.
    const char* const otherwise = FX_LOW.in(file) ? "low" : SHARP.in(file) ? "high" : "auto";
    return file.text("video", "quality", otherwise);
}

void put_quality(SettingsFile& file, std::string_view quality) { file.set_text("video", "quality", quality); }

}  // namespace settings
