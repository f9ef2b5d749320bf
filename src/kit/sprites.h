#pragma once

#include <string>
#include <string_view>

#include "content/kinds.h"
#include "engine/font.h"
#include "engine/texture.h"

/// The client's fonts, and its pictures by what they show. A picture is read once and kept, and a missing one
/// is remembered as absent: controls then keep their size and stay empty.
namespace UI {

/// Makes the fonts available: `font_body` for nearly everything, `font_title` for titles.
void fonts();
inline Font font_body, font_title;

Texture tex(const std::string& path);

/// Without a picture of that race, the one of humans.
Texture building_tex(Race race, Id key);
/// Resources, kinds of troops, things: "food", "infantry", "speedup".
Texture icon_tex(std::string_view name);
/// A hero's or a monster's face.
Texture face_tex(std::string_view key);
/// Without a picture of that race's troops, the icon of their kind.
Texture unit_tex(Race race, TroopType type);

}  // namespace UI
