#pragma once

#include "content/kinds.h"

/// How large objects are drawn, in map pixels.
constexpr double object_size(ObjectKind kind) {
    switch (kind) {
        case ObjectKind::camp:
            return 150;
        case ObjectKind::mana:
            return 130;
        case ObjectKind::ai:
            return 220;
        case ObjectKind::boss:
        case ObjectKind::shrine:
        case ObjectKind::holy:
            return 230;
        case ObjectKind::roam:
        case ObjectKind::march:
            return 110;
        case ObjectKind::player:
            return 210;
        case ObjectKind::flag:
            return 130;
        case ObjectKind::fort:
            return 250;
        case ObjectKind::afort:
            return 270;
        case ObjectKind::gate:
            return 300;
        default:
            return 120;
    }
}
