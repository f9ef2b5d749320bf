#pragma once

#include <string>
#include <string_view>

#include "content/kinds.h"
#include "engine/font.h"
#include "engine/texture.h"

/// The client's fonts, and its pictures by what they show. A picture is read once and kept, and a missing one
/// is remembered as absent: controls then keep their size and stay empty.
///
/// Reading takes milliseconds for each. A screen with many pictures asks for them `LATER` while another one
/// is shown, waits until no `Texture::any_loading`, and then opens at once.
namespace UI {

/// Makes the fonts available: `font_body` for nearly everything, `font_title` for titles.
void fonts();
inline Font font_body, font_title;

Texture tex(const std::string& path, Texture::When when = Texture::When::NOW);
/// One as large as the screen: read in the background, and freed with the last who shows it.
Texture backdrop(const std::string& path);

/// Without a picture of that race, the one of humans.
Texture building_tex(Race race, Id key, Texture::When when = Texture::When::NOW);
/// Resources, kinds of troops, things: "food", "infantry", "speedup".
Texture icon_tex(std::string_view name, Texture::When when = Texture::When::NOW);
/// A hero's or a monster's face.
Texture face_tex(std::string_view key, Texture::When when = Texture::When::NOW);
/// Without a picture of that race's troops, the icon of their kind.
Texture unit_tex(Race race, TroopType type, Texture::When when = Texture::When::NOW);

}  // namespace UI
