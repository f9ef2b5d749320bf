#include "kit/sprites.h"

#include <fmt/core.h>

#include <unordered_map>

void UI::fonts() {
    if (font_body) return;
    font_body = Font::load("assets/fonts/PTSans-Bold.ttf");
    font_title = Font::load("assets/fonts/Philosopher-Bold.ttf");
    const Font signs = Font::load("assets/fonts/signs.ttf");
    font_body.set_fallbacks({signs, font_title});
    font_title.set_fallbacks({font_body, signs});
}

Texture UI::tex(const std::string& path) {
    // Never freed: at the end of the program the screen is gone before such a static would be.
    static auto& known = *new std::unordered_map<std::string, Texture>;
    const auto found = known.find(path);
    return found != known.end() ? found->second : known.emplace(path, Texture::load(path)).first->second;
}

Texture UI::building_tex(Race race, Id key) {
    const auto of = [key](Race owner) {
        return tex(fmt::format("assets/sprites/buildings/b_{}_{}.png", name_of(owner), key.text()));
    };
    const Texture own = of(race);
    return own ? own : of(Race::humans);
}

Texture UI::icon_tex(std::string_view name) {
    return tex(fmt::format("assets/sprites/icons/i_{}.png", name));
}

Texture UI::face_tex(std::string_view key) {
    const Texture hero = tex(fmt::format("assets/sprites/heroes/h_{}.jpg", key));
    return hero ? hero : tex(fmt::format("assets/sprites/heroes/e_{}.png", key));
}

Texture UI::unit_tex(Race race, TroopType type) {
    const Texture unit = tex(fmt::format("assets/sprites/units/u_{}_{}.png", name_of(race), name_of(type)));
    return unit ? unit : icon_tex(name_of(type));
}
