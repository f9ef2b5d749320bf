#include "mapview/splat_stand.h"

#include <algorithm>

#include "base/files.h"
#include "base/json_reader.h"
#include "base/log.h"
#include "kingdom/kingdom.h"

namespace {

struct Listed {
    std::vector<std::string> tiles, decor;  ///< "3_12" and the like
    bool exact = false;
    std::vector<Vec2> gates_in_ground, bridges_in_ground;

    static constexpr Fields fields{field("tiles", &Listed::tiles), field("decor", &Listed::decor),
                                   field("exact", &Listed::exact),
                                   field("gates_in_ground", &Listed::gates_in_ground),
                                   field("bridges_in_ground", &Listed::bridges_in_ground)};
};

constexpr std::pair<std::string_view, std::string_view> GROUND[] = {{"splat_macro", "macro.png"},
                                                                    {"splat_weights", "weights.png"},
                                                                    {"splat_detail", "d_pack.png"},
                                                                    {"splat_var", "d_var.png"}};

bool wears_the_earth(ObjectKind kind) {
    constexpr ObjectKind KINDS[] = {ObjectKind::camp, ObjectKind::node,   ObjectKind::ruins,
                                    ObjectKind::mana, ObjectKind::player, ObjectKind::ai,
                                    ObjectKind::holy, ObjectKind::boss};
    return std::ranges::find(KINDS, kind) != std::end(KINDS);
}

}  // namespace

PaintedLand SplatStand::set() const {
    Listed listed;
    const auto text = files::read_if_exists(folder + "/splat.json");
    if (!text || json::parse(*text, listed)) listed = {};
    PaintedLand set{.exact = listed.exact,
                    .splat_mid = 0.6,
                    .splat_far = 1,
                    .gates_in_ground = std::move(listed.gates_in_ground),
                    .bridges_in_ground = std::move(listed.bridges_in_ground)};
    const auto add = [&](const std::string& name) {
        if (const std::string path = path_of(name); files::exists(path))
            set.files[name + ".ctex"] = {};
        else
            logs::warning("splat: нет {}", path);
    };
    add("overview");
    if (!is_flat)
        for (const auto& [name, file] : GROUND) add(std::string(name));
    if (has_scenery)
        for (const std::string& tile : is_flat ? listed.tiles : listed.decor) add("t_" + tile);
    return set;
}

std::string SplatStand::path_of(std::string_view name) const {
    const auto* const ground = std::ranges::find(GROUND, name, [](const auto& one) { return one.first; });
    const std::string file = ground != std::end(GROUND) ? std::string(ground->second)
                             : name == "overview"       ? "overview.webp"
                             : name == "occ.bin"        ? "decor/occ.bin"
                             : is_flat                  ? std::string(name) + ".webp"
                                                        : "decor/" + std::string(name) + ".png";
    return folder + '/' + file;
}

Picture SplatStand::worn_earth(const Kingdom& kingdom) {
    constexpr int TO_A_CELL = 2;
    constexpr double RADIUS = 3.5 * TO_A_CELL, MOST = 0.95 * 255;
    const int side = TO_A_CELL * kingdom.size();
    Picture earth(side, side, {0, 0, 0, 255});
    for (const MapObject& object : kingdom.objects) {
        if (!wears_the_earth(object.kind)) continue;
        const Vec2 middle = object.at() * TO_A_CELL;
        const auto place = [side](double at) { return std::clamp(math::to_int(std::floor(at)), 0, side); };
        for (int y = place(middle.y - RADIUS); y < place(middle.y + RADIUS + 1); ++y)
            for (int x = place(middle.x - RADIUS); x < place(middle.x + RADIUS + 1); ++x) {
                const double share = middle.distance({x + 0.5, y + 0.5}) / RADIUS;
                if (share >= 1) continue;
                std::uint8_t& worn = earth.at(x, y).r;
                worn = std::max(worn, math::to_int<std::uint8_t>(std::floor((1 - share * share) * MOST)));
            }
    }
    return earth;
}
