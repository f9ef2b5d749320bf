#include "screens/city/pictures.h"

#include "engine/pictures.h"
#include "kit/sprites.h"

namespace city {

Texture picture(const std::string& name) { return UI::tex("assets/sprites/city/" + name + ".png"); }
Texture ground_picture(const std::string& name) { return UI::tex("assets/sprites/bg/" + name + ".jpg"); }

const Texture& soft_spot() {
    // Never freed: at the end of the program the screen is gone before such a static would be.
    static const Texture& spot =
        *new Texture(pictures::radial(128, 128, {{0, WHITE}, {1, WHITE.with_alpha(0)}}));
    return spot;
}

}  // namespace city
