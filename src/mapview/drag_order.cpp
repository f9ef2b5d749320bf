#include "mapview/drag_order.h"

#include "base/format.h"
#include "game/march/actions.h"
#include "game/march/forecast.h"
#include "game/march/marches.h"
#include "mapview/map_view.h"
#include "mapview/selection.h"

namespace {

constexpr double LIVE_AFTER = 24;  ///< on the canvas

constexpr const char* STRONGER = "Враг сильнее: шанс низкий — отряд всё равно пошёл, отступить можно в бою";

/// Several armies that are sent to one point stand side by side there.
Vec2 place_beside(Vec2 point, std::size_t i, std::size_t count) {
    constexpr double APART = 2;
    return point + Vec2{(static_cast<double>(i) - static_cast<double>(count - 1) / 2) * APART, 0};
}

bool is_outmatched(const GameState& game, Id id, const MapOrder& order) {
    const March* const march = rules::march_by_id(game, id);
    if (!march) return false;
    const std::vector<Squad> squads = rules::squads_of(*march);
    if (order.target.is_march()) {
        const auto enemy = game.world->field_obj(game, order.target);
        return enemy && rules::fight_warn(squads, *enemy, order.kind).level == FightWarning::Level::low;
    }
    const MapObject* const object = game.kingdom->objects.find(order.target.object);
    return object && rules::fight_warn(game, squads, *object, order.kind).level == FightWarning::Level::low;
}

}  // namespace

bool DragOrder::begin(Vec2 on_canvas) {
    held_.reset();
    const MapSight sight = map_.sight();
    const Vec2 point = map_.to_cell(on_canvas);
    if (const March* const march = picks::army_at(sight, point)) {
        if (!selection::takes_orders(*march)) return false;
        held_ = Held{{.marches = with_selection(march->id)}, on_canvas, on_canvas};
    } else if (map_.zoom_level() == 0 && picks::is_home(sight, point, picks::HOME_GOAL)) {
        held_ = Held{{.from_home = true}, on_canvas, on_canvas};
    }
    return is_held();
}

bool DragOrder::begin_outside(Id id, Vec2 on_canvas) {
    const March* const march = rules::march_by_id(game_, id);
    if (!march || !selection::takes_orders(*march)) return false;
    held_ = Held{{.marches = with_selection(id), .from_column = true}, on_canvas, on_canvas, true};
    return true;
}

/// Whoever draws one of the selected armies means all of them.
std::vector<Id> DragOrder::with_selection(Id march) const {
    const std::span<const Id> chosen = map_.selection();
    if (std::ranges::find(chosen, march) == chosen.end()) return {march};
    return {chosen.begin(), chosen.end()};
}

void DragOrder::move(Vec2 on_canvas) {
    if (!held_) return;
    held_->at = on_canvas;
    held_->live |= on_canvas.distance(held_->from) > LIVE_AFTER;
}

bool DragOrder::is_tap(Vec2 on_canvas) const {
    return held_ && !held_->live && on_canvas.distance(held_->from) <= LIVE_AFTER;
}

DragOrder::Goal DragOrder::goal() const {
    const MapSight sight = map_.sight();
    const Vec2 point = map_.to_cell(held_->at);
    Goal goal{.at = picks::cell_on(sight.land, point),
              .is_home = picks::is_home(sight, point, picks::HOME_GOAL)};
    if (!goal.is_home) goal.aim = picks::aim_at(sight, point);
    goal.order = picks::order_for(goal.aim);
    return goal;
}

void DragOrder::finish() {
    if (!is_live()) return cancel();
    const Goal there = goal();
    const KingdomMap::Order order = std::exchange(held_, std::nullopt)->order;
    if (order.from_home) return send_new(there);
    send(order.marches, there);
    map_.deselect();
}

void DragOrder::send_new(const Goal& goal) {
    if (goal.is_home) return;
    if (goal.order.target.empty())
        host_.open_march({}, MarchKind::move, goal.at.rounded());
    else
        host_.open_march(goal.order.target, goal.order.kind);
}

/// All go who can; the player reads why the last of the others cannot.
void DragOrder::send(const std::vector<Id>& marches, const Goal& goal) {
    const bool fights =
        goal.aim && goal.aim->deed && !goal.order.target.empty() && goal.order.kind != MarchKind::reinforce;
    std::string told;
    int done = 0;
    for (std::size_t i = 0; i < marches.size(); ++i) {
        const Id march = marches[i];
        if (goal.is_home) {
            done += action::recall(game_, march).ok;
            continue;
        }
        const MarchTarget target = fights ? goal.order.target : MarchTarget();
        const MarchKind kind = fights ? goal.order.kind : MarchKind::move;
        const Vec2 cell =
            picks::cell_on(map_.sight().land, place_beside(goal.at, i, marches.size()).rounded());
        const OrderPoint to = fights ? OrderPoint() : OrderPoint(cell);
        if (std::string why = rules::redirect_block(game_, march, target, kind, to); !why.empty()) {
            told = std::move(why);
            continue;
        }
        const bool is_weak = fights && is_outmatched(game_, march, goal.order);
        const Call call = action::redirect(game_, march, target, kind, to);
        done += call.ok;
        if (!call.ok && !call.text.empty()) told = call.text;
        if (is_weak) call.after_ok([&game = game_](const ActionResult&) { game.toast(STRONGER); });
    }
    if (!told.empty())
        game_.toast(told);
    else if (marches.size() > 1)
        game_.toast(text::filled("%s: отрядов %d из %d", goal.is_home ? "Домой" : goal.order.caption, done,
                                 marches.size()));
}
