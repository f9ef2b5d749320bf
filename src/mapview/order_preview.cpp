#include "mapview/order_preview.h"

#include "base/format.h"
#include "base/hash.h"
#include "content/game.h"
#include "engine/frames.h"
#include "game/march/forecast.h"
#include "game/march/marches.h"
#include "game/march/orders.h"
#include "game/march/position.h"
#include "game/march/routes.h"
#include "game/march/speed.h"
#include "kit/sprites.h"
#include "mapview/lines.h"
#include "mapview/object_size.h"

namespace {

constexpr double NEW_WAY_EVERY = 0.1;  ///< seconds: finding one takes a millisecond
constexpr Colour FIGHT{1, 0.35F, 0.3F}, HELP{0.55F, 0.9F, 1}, GO{0.6F, 1, 0.6F};

/// Ways to cells that lie beside each other are the same for the eye.
std::uint64_t key_of(const DragOrder::Goal& goal) {
    if (goal.is_home) return 0;
    const Vec2 cell = goal.at.rounded();
    const std::uint64_t point = static_cast<std::uint64_t>(cell.x) << 16 |
                                static_cast<std::uint64_t>(cell.y) | std::uint64_t{1} << 32;
    const MarchTarget& target = goal.order.target;
    if (target.empty() || goal.order.kind == MarchKind::reinforce) return point;
    return std::uint64_t{1} << 63 | hash_of(target.text());
}

Colour colour_of(const DragOrder::Goal& goal) {
    if (goal.is_home || goal.order.kind == MarchKind::reinforce) return HELP;
    return goal.order.kind == MarchKind::attack ? FIGHT : GO;
}

}  // namespace

std::string order_caption(const DragOrder::Goal& goal, const OrderCaption& about) {
    std::string text = about.is_new ? "Новый отряд: " : "";
    if (goal.is_home) {
        text = "Домой";
    } else {
        constexpr std::string_view HERE = " сюда";
        std::string_view order = goal.order.caption;
        if (order.ends_with(HERE)) order.remove_suffix(HERE.size());
        text += order;
        if (goal.aim && goal.aim->kind != ObjectKind::march && goal.aim->kind != ObjectKind::player) {
            text += " → " + goal.aim->name;
            if (goal.aim->level > 0) text += text::filled(", ур. %d", goal.aim->level);
        }
    }
    text +=
        text::filled(" · %s · %d кл.", text::fmt_time(about.seconds), math::to_int(math::round(about.cells)));
    if (!goal.is_home && about.own_cells >= 0.5)
        text += text::filled(" · +%d %% своя земля",
                             math::to_int(math::round(100 * data().game.kingdom.land_speed)));
    if (about.warns) text += " · враг сильнее!";
    return text;
}

MapOrderPreview::MapOrderPreview(const MapStage& stage, GameState& game, const MapArmies& armies,
                                 const DragOrder& drawn)
    : stage_(stage),
      game_(game),
      armies_(armies),
      drawn_(drawn),
      ways_(&stage.layers.orders),
      plate_(&stage.layers.orders) {}

void MapOrderPreview::update(const MapFrame& frame) {
    ways_.clear();
    plate_.clear();
    if (!drawn_.is_held()) {
        all_.clear();
        enemy_.reset();
    }
    if (!drawn_.is_live()) return;
    const KingdomMap::Order& order = drawn_.order();
    const DragOrder::Goal goal = drawn_.goal();
    if (order.from_home && goal.is_home) return;
    const double tile = stage_.land.tile;
    const Colour colour = colour_of(goal);
    const Vec2 end = (goal.aim ? goal.aim->at : goal.at) * tile;

    OrderCaption about{.is_new = order.from_home};
    const auto add = [&](Id march, std::optional<Vec2> start) {
        const Way& way = way_of(march, goal);
        std::vector<Vec2> line = way.path;
        if (line.size() < 2) line = {start.value_or(game_.home_pos()), end / tile};
        if (start) line.front() = *start;
        for (Vec2& point : line) point *= tile;
        lines::draw_way(ways_, line, {colour, std::max(7.0, 4 / frame.zoom), std::max(24.0, 14 / frame.zoom)},
                        frame.view);
        about.seconds = std::max(about.seconds, way.seconds);
        about.cells = std::max(about.cells, way.cells);
        about.own_cells = std::max(about.own_cells, way.own_cells);
    };
    if (order.from_home) add({}, {});
    for (const Id id : order.marches)
        if (const March* const march = rules::march_by_id(game_, id)) add(id, armies_.place(*march));

    if (goal.aim)
        ways_.draw_ring(end, 0.55 * object_size(goal.aim->kind), colour, 6);
    else
        ways_.draw_ring(end, 22, colour, 5);
    about.warns = !order.from_home && is_stronger(goal);
    draw_plate(end, order_caption(goal, about), about.warns, frame);
}

/// New ways are found now and then; until then the last one of that army is shown.
const MapOrderPreview::Way& MapOrderPreview::way_of(Id march, const DragOrder::Goal& goal) {
    constexpr std::size_t MANY = 24;
    Ways& found = all_[march];
    const std::uint64_t key = key_of(goal);
    if (const auto known = found.known.find(key); known != found.known.end()) {
        found.last = key;
        return known->second;
    }
    const double now = frames::now();
    if (const auto last = found.known.find(found.last);
        last != found.known.end() && now < found_at_ + NEW_WAY_EVERY)
        return last->second;
    if (found.known.size() > MANY) found.known.clear();
    found_at_ = now;
    found.last = key;
    return found.known[key] = find_way(march, goal);
}

MapOrderPreview::Way MapOrderPreview::find_way(Id id, const DragOrder::Goal& goal) {
    const March* const march = rules::march_by_id(game_, id);
    const Army army = march ? march->troops : Army{{{TroopType::infantry, 1}, 1}};
    const double speed = rules::army_speed(game_, army, march ? march->hero : HeroId());
    const bool is_point = goal.order.target.empty() || goal.order.kind == MarchKind::reinforce;
    Way way;
    if (!march || goal.is_home) {
        way.path = march ? rules::home_path(game_, armies_.place(*march), army, {}, id)
                         : rules::path_for(game_, army, goal.order.target,
                                           goal.aim ? goal.aim->at : goal.at.rounded())
                               .points;
        way.cells = geometry::length(way.path);
        way.seconds = static_cast<double>(rules::travel_time(game_, way.path, speed, 1));
    } else {
        MarchEta eta = rules::redirect_eta(game_, id, is_point ? MarchTarget() : goal.order.target,
                                           is_point ? OrderPoint(goal.at.rounded()) : OrderPoint());
        way = {.seconds = eta.seconds, .cells = eta.cells, .path = std::move(eta.path)};
    }
    if (way.path.size() > 1) way.own_cells = path_bonus(way.path, rules::territory_of(game_)) * way.cells;
    return way;
}

bool MapOrderPreview::is_stronger(const DragOrder::Goal& goal) {
    const MarchTarget& target = goal.order.target;
    if (goal.is_home || goal.order.kind != MarchKind::attack || target.empty()) return false;
    if (enemy_ && enemy_->first == target) return enemy_->second;
    std::vector<Squad> squads;
    for (const Id id : drawn_.order().marches)
        if (const March* const march = rules::march_by_id(game_, id))
            for (Squad& squad : rules::squads_of(*march)) squads.push_back(std::move(squad));
    FightWarning warning;
    if (const auto field = target.is_march() ? game_.world->field_obj(game_, target) : std::nullopt)
        warning = rules::fight_warn(squads, *field, goal.order.kind);
    else if (const MapObject* const object = game_.kingdom->objects.find(target.object))
        warning = rules::fight_warn(game_, squads, *object, goal.order.kind);
    enemy_ = {target, warning.enemy > warning.mine};
    return enemy_->second;
}

/// Above the goal, so that the finger doesn't hide it; at the edges of the screen it stays readable.
void MapOrderPreview::draw_plate(Vec2 at, const std::string& text, bool warns, const MapFrame& frame) {
    constexpr double SIZE = 26, ABOVE = 70, BESIDE = 12, HEIGHT = 36, EDGE = 20, TOP = 120;
    constexpr Colour WARNING{0.45F, 0.06F, 0.04F, 0.9F}, GROUND{0.04F, 0.08F, 0.17F, 0.85F};
    const double width = UI::font_body.width(text, SIZE), half = width / 2 + BESIDE;
    plate_.draw_rect({-half, -SIZE, half, HEIGHT - SIZE}, warns ? WARNING : GROUND);
    plate_.draw_string(UI::font_body, {-width / 2, 0}, text, Item::Align::LEFT, -1, SIZE);
    const double pixel = 1 / frame.zoom, beside = (half + EDGE) * pixel;
    Vec2 place = at - Vec2{0, ABOVE * pixel};
    double top = frame.view.top + TOP * pixel;
    if (const Rect toasts = stage_.host.toast_area(); !toasts.empty()) {
        const Rect read =
            Rect::sized(frame.view.left + toasts.left * pixel, frame.view.top + toasts.top * pixel,
                        toasts.width() * pixel, toasts.height() * pixel);
        const Rect own{place.x - half * pixel, place.y - SIZE * pixel, place.x + half * pixel,
                       place.y + (HEIGHT - SIZE) * pixel};
        if (read.overlaps(own)) top = std::max(top, read.bottom + (SIZE + BESIDE) * pixel);
    }
    if (place.y < top) place.y = std::max(top, at.y + 1.3 * ABOVE * pixel);
    if (2 * beside < frame.view.width())
        place.x = math::clamp(place.x, frame.view.left + beside, frame.view.right - beside);
    plate_.set_position(place);
    plate_.set_scale(pixel);
}
