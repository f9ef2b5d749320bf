/*
 * Finds the client's fonts and pictures. `tex` keeps one texture for each path, and the functions
 * for buildings, icons, faces and units only form a path and go through it. Some of them name a
 * second picture for when the first is absent. The fonts are loaded together, once.
 */
#include "kit/sprites.h"

#include <fmt/core.h>

#include <unordered_map>

#include "engine/graphics_memory.h"
#include "kit/picture_detail.h"

namespace {

/// The picture, unless there is none: what is still being read counts as there.
template <class Other>
Texture first_there(Texture texture, const Other& other) {
    // `other` is called only when it is needed, so the second picture is not loaded for nothing.
    return texture.state() != Texture::State::ABSENT ? texture : other();
}

}  // namespace

void UI::fonts() {
    // `font_body` stands for all the fonts, so later calls return at once.
    if (font_body) return;
    font_body = Font::load("assets/fonts/PTSans-Bold.ttf");
    font_title = Font::load("assets/fonts/Philosopher-Bold.ttf");
    const Font signs = Font::load("assets/fonts/signs.ttf");
    font_body.set_fallbacks({signs, font_title});
    font_title.set_fallbacks({font_body, signs});
}

Texture UI::tex(const std::string& path, Texture::When when) {
    // Never freed: at the end of the program the screen is gone before such a static would be.
    static auto& known = *new std::unordered_map<std::string, Texture>;
    // The path alone is the key: `when` and the share of detail count for loading only at the
    // first request, and a new screen size leaves known pictures as they are.
    const auto found = known.find(path);
    const Texture& texture =
        found != known.end()
            ? found->second
            : known.emplace(path, graphics_memory::load(path, when, picture_detail::of(path))).first->second;
    // A picture first asked for with LATER may still be on its way, so NOW waits for known ones as
    // well.
    return when == Texture::When::NOW ? texture.wait() : texture;
}

// Goes past the map in `tex`, which would hold on to the picture until the program ends.
Texture UI::backdrop(const std::string& path) { return Texture::load(path, Texture::When::LATER); }

Texture UI::building_tex(Race race, Id key, Texture::When when) {
    const auto of = [&](Race owner) {
        return tex(fmt::format("assets/sprites/buildings/b_{}_{}.png", name_of(owner), key.text()), when);
    };
    // A race without its own picture of a building gets the humans' one. For humans the second
    // path is the same, and the map answers it.
    return first_there(of(race), [&] { return of(Race::humans); });
}

Texture UI::icon_tex(std::string_view name, Texture::When when) {
    return tex(fmt::format("assets/sprites/icons/i_{}.png", name), when);
}

Texture UI::face_tex(std::string_view key, Texture::When when) {
    return first_there(tex(fmt::format("assets/sprites/heroes/h_{}.jpg", key), when),
                       [&] { return tex(fmt::format("assets/sprites/heroes/e_{}.png", key), when); });
}

Texture UI::unit_tex(Race race, TroopType type, Texture::When when) {
    // Falls back to the icon of the troop type, which is the same for every race.
    return first_there(
        tex(fmt::format("assets/sprites/units/u_{}_{}.png", name_of(race), name_of(type)), when),
        [&] { return icon_tex(name_of(type), when); });
}
