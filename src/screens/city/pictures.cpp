/*
 * Finds the pictures of the city by name and can ask for those of a whole race in advance.
 * `read_ahead` makes a plan of that race's city just to learn which trees and decor it names. It
 * then requests these, the walls, the ground, the buildings and the troops with the `LATER` option
 * and drops the textures it gets back.
 */
#include "screens/city/pictures.h"

#include "content/data.h"
#include "engine/pictures.h"
#include "content/buildings.h"
#include "kit/sprites.h"
#include "screens/city/plan.h"
#include "screens/city/race_look.h"

namespace city {

Texture picture(const std::string& name, Texture::When when) {
    return UI::tex("assets/sprites/city/" + name + ".png", when);
}
Texture ground_picture(const std::string& name, Texture::When when) {
    return UI::tex("assets/sprites/bg/" + name + ".jpg", when);
}

void read_ahead(Race race) {
    constexpr auto LATER = Texture::When::LATER;
    // Every name is accepted here, so the plan may also name pictures that turn out to be absent.
    const CityPlan plan = plan_city(race, [](const std::string&) { return true; });
    const std::string of_race = "_" + std::string(name_of(race));
    // Must match the names under which the city is drawn, or a picture is read under one name and
    // missed under another.
    for (const std::string& name : {std::string("plaza"), "gate" + of_race, "tower" + of_race,
                                    "wall" + of_race + "_a", "wall" + of_race + "_b"})
        picture(name, LATER);
    for (const auto* const props : {&plan.trees, &plan.decor})
        for (const CityPlan::Prop& prop : *props) picture(prop.picture, LATER);
    for (const std::string& name : {std::string(look_of(race).ground), std::string("t_road")})
        ground_picture(name, LATER);
    for (const Building& building : data().buildings) UI::building_tex(race, building.id, LATER);
    for (const TroopType type : TROOP_TYPES) {
        UI::unit_tex(race, type, LATER);
        UI::icon_tex(name_of(type), LATER);
    }
}

// White in the middle and clear at the edge, so that the colour given when drawing becomes the
// colour of the spot.
const Texture& soft_spot() {
    // Never freed: at the end of the program the screen is gone before such a static would be.
    static const Texture& spot =
        *new Texture(pictures::radial(128, 128, {{0, WHITE}, {1, WHITE.with_alpha(0)}}));
    return spot;
}

}  // namespace city
