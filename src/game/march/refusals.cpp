#include "game/march/refusals.h"

#include "base/format.h"
#include "game/city/troops.h"
#include "game/march/marches.h"
#include "game/march/targets.h"
#include "kingdom/gates.h"
#include "kingdom/holy.h"
#include "kingdom/kingdom.h"

namespace {

std::string city_block(const GameState& state, const MapObject& city) {
    if (city.uid == state.uid) return "Это ваш город";
    if (rules::is_ally(state, city.alliance)) return "Это союзник";
    return city.shield_until > state.now() ? "У города щит" : "";
}

}  // namespace

std::string rules::target_block(const GameState& state, const MarchTarget& target) {
    if (target.is_march() && state.is_offline()) return "Бой в поле — в королевстве онлайн";
    if (target.is_march()) {
        const std::optional<FieldMarch> march = state.world->field_obj(state, target);
        if (!march) return "Нет цели";
        return march->alive ? "" : "Цель пока пуста";
    }
    const MapObject* const object = obj(state, target);
    if (!object) return "Нет цели";
    if (!obj_alive(*object)) return "Цель пока пуста";
    if (object->kind != ObjectKind::ai) return "";
    const AiCityState* const city = state.ai.find(AiCityId(object->sub));
    return city && city->shield_until > state.now() ? "У города щит" : "";
}

std::string rules::foe_block(const GameState& state, const MapObject& object, MarchKind kind) {
    const bool is_own = is_ally(state, object.alliance);
    switch (object.kind) {
        case ObjectKind::player:
            return city_block(state, object);
        case ObjectKind::flag:
            return is_own ? "Это флаг вашего альянса" : "";
        case ObjectKind::shrine:
            return object.owner == state.war_camp
                       ? "Святилище вашего лагеря — его укрепляют из окна святилища"
                       : "";
        case ObjectKind::afort:
            if (is_own) return "Это крепость вашего альянса";
            return is_rally(kind) ? "" : "Крепость альянса берут только сбором — «Сбор альянса»";
        case ObjectKind::fort:
            return "Крепость королевства не атакуют — бьются за святилища";
        default:
            return "";
    }
}

std::string rules::garrison_block(const MapObject& site, std::int64_t soldiers, std::int64_t now) {
    if (site.kind == ObjectKind::afort) return site.built_at > now ? "Крепость ещё строится" : "";
    const bool is_holy = site.kind == ObjectKind::holy;
    if (!is_holy && site.kind != ObjectKind::gate) return "";
    const double cap = is_holy ? holy::cfg(holy::kind_of(site)).cap : gates::cfg(gates::kind_of(site)).cap;
    const std::int64_t room = math::to_int<std::int64_t>(cap) - troops_total(site.garrison);
    if (cap <= 0 || soldiers <= room) return "";  // without a cap there is always room
    return text::filled("Гарнизон %s примет ещё %s бойцов", is_holy ? "святыни" : "прохода",
                        text::fmt(static_cast<double>(std::max<std::int64_t>(0, room))));
}

std::string rules::cart_block(const GameState& state) {
    constexpr int BESIDE_ARMIES = 2;
    const auto carts = std::ranges::count(state.marches, MarchKind::cart, &March::kind);
    return carts >= march_slots(state) + BESIDE_ARMIES ? "Повозок в пути слишком много" : "";
}

std::string rules::field_block(const GameState& state, const MarchTarget& target, MarchKind kind) {
    const std::optional<FieldMarch> march = state.world->field_obj(state, target);
    if (!march) return "";
    if (target.uid == state.uid) return "Это ваш отряд";
    if (is_ally(state, march->alliance)) return "Это отряд союзника";
    if (kind != MarchKind::attack) return "Чужой отряд можно только атаковать";
    return march->shield_until > state.now() ? "У отряда щит новичка" : "";
}

bool rules::is_ally(const GameState& state, Id alliance) {
    return !state.alliance.empty() && state.alliance == alliance;
}

bool rules::is_on_map(const GameState& state, Vec2 point) {
    const double side = state.kingdom->size();
    return point.x >= 0 && point.y >= 0 && point.x <= side && point.y <= side;
}

void rules::give_up_shield(GameState& state, const MarchTarget& target, MarchKind kind) {
    const MapObject* const object = obj(state, target);
    if (!object || kind == MarchKind::reinforce || kind == MarchKind::move) return;
    if (object->kind == ObjectKind::player) state.shield_until = std::min(state.shield_until, state.now());
    if (object->kind == ObjectKind::ai && kind != MarchKind::scout) state.shield_until = 0;
}
