#include "server/paint_choice.h"

#include "base/files.h"
#include "base/log.h"
#include "kingdom/painted_land.h"
#include "wire/paint_names.h"

namespace {

constexpr std::int64_t PAUSE = 300;  ///< seconds, after which one that was missing is looked for again

/// Whether a folder holds the land of this kingdom.
bool holds(const std::string& folder, const std::string& name, const Kingdom& kingdom) {
    const auto text = files::read_if_exists(folder + '/' + name + '/' + std::string(paint::MANIFEST));
    PaintedLand land;
    return text && !json::parse(*text, land) && land.geo == name && land.fits(kingdom);
}

}  // namespace

std::optional<WorldMessage::Paint> PaintChoice::of(const Kingdom& kingdom, std::int64_t now) {
    if (rules_.url.empty() || kingdom.map_v() < 2 || kingdom.size() <= Kingdom::SIZE) return {};
    if (chosen_ || now < again_at_) return chosen_;
    again_at_ = now + PAUSE;
    const std::string name = pick(kingdom);
    if (name.empty()) {
        logs::info("dalvorn: земли большой карты нет — {} (мир {}, размер {}): поле paint не шлём",
                   rules_.folder, kingdom.seed(), kingdom.size());
        return {};
    }
    const std::string url = rules_.url.substr(0, rules_.url.find_last_not_of('/') + 1);
    chosen_ = {.geo = name, .url = url + '/' + name + '/'};
    logs::info("dalvorn: земля большой карты — {}", chosen_->url);
    return chosen_;
}

/// The name of the folder, which is that of the kingdom's own geography where nobody can look.
std::string PaintChoice::pick(const Kingdom& kingdom) const {
    const std::string own = geography::geo_sig(kingdom.terrain());
    if (rules_.folder.empty()) return own;
    try {
        if (holds(rules_.folder, own, kingdom)) return own;
        for (const std::string& name : files::list(rules_.folder))
            if (paint::is_geo(name) && holds(rules_.folder, name, kingdom)) return name;
    } catch (const files::Error& error) {
        logs::warning("dalvorn: {}", error.what());
    }
    return "";
}
