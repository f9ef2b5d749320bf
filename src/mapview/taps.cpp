#include "mapview/taps.h"

#include "base/format.h"
#include "content/game.h"
#include "engine/frames.h"
#include "game/city/sight.h"
#include "game/march/actions.h"
#include "game/march/routes.h"
#include "kit/ui.h"
#include "mapview/map_view.h"
#include "mapview/selection.h"

void MapTaps::tap(Vec2 on_canvas) {
    const MapSight sight = map_.sight();
    const Vec2 point = map_.to_cell(on_canvas);
    if (const March* const march = picks::army_at(sight, point)) return tap_army(march->id);
    if (picks::is_home(sight, point, picks::HOME_TAP)) {
        map_.deselect();
        return host_.open_city();
    }
    if (const auto aim = picks::aim_at(sight, point)) return tap_aim(*aim, on_canvas);
    if (!map_.selection().empty()) return map_.deselect();
    ask_about_cell(picks::cell_on(sight.land, point).rounded(), on_canvas);
}

void MapTaps::tap_army(Id march) {
    constexpr double TWICE_WITHIN = 0.4;
    const double now = frames::now();
    const bool is_second = march == last_army_ && now - last_at_ < TWICE_WITHIN;
    last_army_ = march;
    last_at_ = now;
    const std::span<const Id> chosen = map_.selection();
    if (is_second)
        map_.select_all_in_sight(march);
    else if (chosen.size() == 1 && chosen.front() == march && !host_.is_muted(march))
        map_.deselect();
    else
        map_.select({march});
}

void MapTaps::tap_aim(const MapAim& aim, Vec2 on_canvas) {
    const std::vector<Id> chosen(map_.selection().begin(), map_.selection().end());
    const bool is_meant = !chosen.empty() && aim.deed && aim.is_alive;
    if (!aim.target.is_march())
        return host_.open_object(aim.target.object, is_meant ? chosen : std::vector<Id>());
    if (is_meant) return ask_about_army(aim, on_canvas);
    if (aim.deed)
        host_.open_march(aim.target, aim.deed->kind);
    else
        game_.toast(aim.name);
}

void MapTaps::ask_about_army(const MapAim& aim, Vec2 on_canvas) {
    const Id first = map_.selection().front();
    const MarchKind kind = aim.deed->kind;
    const std::string refusal = rules::redirect_block(game_, first, aim.target, kind, {});
    std::vector<MapHost::Choice> choices;
    if (refusal.empty())
        choices.push_back({text::filled("%s выбранным", aim.deed->caption), "green",
                           [this, first, target = aim.target, kind] {
                               const Call call = action::redirect(game_, first, target, kind);
                               if (!call.text.empty()) game_.toast(call.text);
                               map_.deselect();
                           }});
    choices.push_back({"Новый отряд на него", "blue",
                       [this, target = aim.target, kind] { host_.open_march(target, kind); }});
    host_.ask(on_canvas, refusal.empty() ? aim.name : aim.name + "\n" + refusal, std::move(choices), nullptr);
}

void MapTaps::ask_about_cell(Vec2 cell, Vec2 on_canvas) {
    const bool is_revealed = rules::is_revealed(game_, cell);
    const bool is_forest = is_revealed && rules::forest_cell(game_, cell);
    std::string head = text::filled("Клетка %d, %d", static_cast<int>(cell.x), static_cast<int>(cell.y));
    if (!is_revealed) head += " · туман";
    if (is_forest) head += "\nЛес непроходим";
    if (is_revealed && !is_forest && rules::in_territory(game_, cell))
        head += text::filled("\nСвоя земля: марш сюда на %d %% быстрее",
                             math::to_int(math::round(100 * data().game.kingdom.land_speed)));
    std::vector<MapHost::Choice> choices;
    std::unique_ptr<Column> prices;
    const auto take_land = [&](ObjectKind kind, const char* what, const char* name, const Resources& price) {
        choices.push_back({what, "gold", [this, kind, cell] { host_.take_land(kind, cell); }});
        if (!prices) prices = UI::vbox({}, 4);
        prices->add(UI::hbox({UI::expand(UI::label(name, 18)), UI::cost_row(price, game_.resources, 18)}));
    };
    if (is_revealed && !is_forest)
        choices.push_back(
            {"Новый отряд сюда", "green", [this, cell] { host_.open_march({}, MarchKind::move, cell); }});
    if (is_revealed && !game_.is_offline() && !game_.alliance.empty() && game_.map_id == MapName::home) {
        const KingdomRules& kingdom = data().game.kingdom;
        take_land(ObjectKind::flag, "Поставить флаг альянса", "Флаг", kingdom.flag_cost);
        if (!host_.has_fort() && rules::in_territory(game_, cell))
            take_land(ObjectKind::afort, "Заложить крепость альянса", "Крепость", kingdom.fort_cost);
    }
    if (!is_revealed) choices.push_back({"Разведать", "gold", [this, cell] { host_.open_scout(cell); }});
    host_.ask(on_canvas, std::move(head), std::move(choices), std::move(prices));
}
