#include "mapview/army_look.h"

#include "base/format.h"
#include "base/tagged.h"
#include "base/text.h"
#include "content/heroes.h"
#include "game/city/troops.h"
#include "game/march/gathering.h"
#include "game/march/marches.h"
#include "game/march/orders.h"
#include "game/march/refusals.h"
#include "game/march/targets.h"
#include "mapview/army_signs.h"
#include "mapview/colours.h"

namespace {

std::string first_word(std::string_view text) { return std::string(text.substr(0, text.find(' '))); }

ArmyLook::Form form_of(MarchKind kind) {
    if (kind == MarchKind::scout) return ArmyLook::Form::scouts;
    return kind == MarchKind::cart ? ArmyLook::Form::cart : ArmyLook::Form::soldiers;
}

/// Until it arrives, or has done its work; "" when that doesn't matter.
std::string time_left(const GameState& game, const March& march) {
    if (march.phase != MarchPhase::out && march.phase != MarchPhase::work) return "";
    const auto left = rules::phase_eta(march, static_cast<std::int64_t>(game.sys_time())).first;
    return left > 0 ? " · " + text::fmt_time(static_cast<double>(left)) : "";
}

}  // namespace

ArmyLook army_look(const GameState& game, const March& march, double soldiers, bool is_selected) {
    ArmyLook look{
        .form = form_of(march.kind), .race = game.race, .side = side::OWN, .priority = is_selected ? 5 : 4};
    if (look.form == ArmyLook::Form::scouts) {
        look.side = Colour::hex("ffe7a8");
        return look;
    }
    if (look.form == ArmyLook::Form::cart) {
        double load = 0;
        for (const auto& [resource, amount] : march.cargo) load += amount;
        look.plate = "Повозка · " + text::fmt(load);
        look.has_banner = false;
        look.priority = 3;
        return look;
    }
    const Hero* const hero = data().heroes.find(march.hero);
    std::string name = hero ? first_word(hero->name) : "Отряд";
    const auto squads = std::max<std::size_t>(1, march.squads.size());
    std::string tail;
    if (march.kind == MarchKind::rally_go && !march.squads.empty()) {
        name = "Сбор: " + (game.pname.empty() ? name : game.pname);
        tail = rally_tail(static_cast<int>(squads));
    } else if (squads > 1) {
        name += text::filled(" ×%d", squads);
    }
    if (march.phase == MarchPhase::work && march.gather)
        tail = text::filled(" · сбор %s/%s", text::fmt(rules::gather_got(game, march, game.now())),
                            text::fmt(march.gather->amount));
    look.plate = name + " · " + text::fmt(soldiers) + tail;
    if (is_selected) look.plate += time_left(game, march);
    look.strength = soldiers / std::max(1.0, static_cast<double>(squads) * rules::march_capacity(game));
    return look;
}

bool is_hostile(const MapLand& land, const OtherMarch& march) {
    const GameState& game = land.game;
    if (march.war_ai) {
        const MapObject* const target = land.kingdom.objects.find(march.target.object);
        return target && target->owner == game.war_camp;
    }
    constexpr double AT_HOME = 0.6;
    const bool means_harm = march.kind == MarchKind::attack || march.kind == MarchKind::scout ||
                            march.kind == MarchKind::rally_go;
    if (!means_harm) return false;
    const MapObject* const target = land.kingdom.objects.find(march.target.object);
    return (target && target->kind == ObjectKind::player && target->uid == game.uid) ||
           march.to.distance(game.home_pos()) <= AT_HOME;
}

ArmyLook army_look(const MapLand& land, const OtherMarch& march) {
    const bool hostile = is_hostile(land, march);
    ArmyLook look{.form = form_of(march.kind),
                  .race = march.race,
                  .side = hostile                                     ? side::ENEMY
                          : rules::is_ally(land.game, march.alliance) ? side::ALLY
                                                                      : side::STRANGER,
                  .priority = hostile ? 4 : 3};
    const std::string soldiers = " · " + text::fmt(static_cast<double>(march.count));
    look.has_banner = march.kind == MarchKind::rally_go;
    if (look.form == ArmyLook::Form::scouts) return look;
    if (look.form == ArmyLook::Form::cart) {
        look.plate = text::tagged(march.tag, "повозка " + march.name);
        look.priority = 2;
    } else if (march.war_ai) {
        const MapObject* const target = land.kingdom.objects.find(march.target.object);
        look.plate =
            text::filled("[%s] %s → %s", march.tag, march.name, target ? target->name : "") + soldiers;
    } else if (march.kind == MarchKind::rally_go && march.squads > 0) {
        look.plate = "Сбор: " + text::tagged(march.tag, march.name) + soldiers + rally_tail(march.squads);
    } else {
        look.plate = text::tagged(march.tag, march.name) + soldiers;
    }
    return look;
}
