#pragma once

#include "content/ids.h"
#include "content/kinds.h"

/// How other players see the ruler.
struct RulerProfile {
    Id avatar;                ///< picture: "h:" and a hero's id
    std::optional<Id> frame;  ///< its frame; "" when the ruler wants none, nothing while he never chose
    int renames = 0;
    std::int64_t name_at = 0;  ///< when the name last changed

    static constexpr Fields fields{field("av", &RulerProfile::avatar, omit_empty),
                                   field("fr", &RulerProfile::frame),
                                   field("renames", &RulerProfile::renames, omit_empty),
                                   field("name_at", &RulerProfile::name_at, omit_empty)};
};

/// Heroes and troops that the player sends out together again and again.
struct MarchPreset {
    HeroId hero, hero2;
    Army army;

    static constexpr Fields fields{field("hero", &MarchPreset::hero, omit_empty),
                                   field("hero2", &MarchPreset::hero2, omit_empty),
                                   field("army", &MarchPreset::army, omit_empty)};
};
