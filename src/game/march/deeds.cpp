#include "game/march/deeds.h"

#include "game/march/refusals.h"
#include "kingdom/map_object.h"

std::optional<rules::MarchDeed> rules::march_deed(const GameState& state, const MapObject& object) {
    using enum MarchKind;
    const auto unless = [](bool is_friend, MarchDeed deed) {
        return is_friend ? std::nullopt : std::optional(deed);
    };
    switch (object.kind) {
        case ObjectKind::camp:
        case ObjectKind::roam:
            return MarchDeed{attack, "Атаковать"};
        case ObjectKind::ai:
            return MarchDeed{attack, "Набег"};
        case ObjectKind::mana:
        case ObjectKind::node:
            return MarchDeed{gather, "Собирать"};
        case ObjectKind::ruins:
            return MarchDeed{ruins, "Обыскать"};
        case ObjectKind::player:
            return unless(object.uid == state.uid || is_ally(state, object.alliance), {attack, "Атаковать"});
        case ObjectKind::flag:
            return unless(is_ally(state, object.alliance), {attack, "Сжечь флаг"});
        case ObjectKind::shrine:
            return unless(object.owner == state.war_camp, {attack, "Штурмовать"});
        case ObjectKind::boss:
        case ObjectKind::afort:
        case ObjectKind::gate:
        case ObjectKind::holy:
        case ObjectKind::fort:
        case ObjectKind::march:
        case ObjectKind::plot:
            break;
    }
    return {};
}

std::optional<rules::MarchDeed> rules::march_deed(const GameState& state, const FieldMarch& march) {
    if (is_ally(state, march.alliance)) return {};
    return MarchDeed{MarchKind::attack, "Атаковать отряд"};
}
