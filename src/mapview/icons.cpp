#include "mapview/icons.h"

#include <cmath>

#include "base/format.h"
#include "content/object_traits.h"
#include "game/city/sight.h"
#include "game/march/targets.h"
#include "mapview/colours.h"
#include "mapview/holy.h"
#include "mapview/labels.h"
#include "mapview/object_look.h"

namespace {

/// Signs shrink a little where a whole large kingdom is seen.
double icon_scale(const MapLand& land, double zoom) {
    return land.is_big ? math::clamp(zoom / 0.03, 0.7, 1) : 1;
}

/// The signs of cities keep their size on the screen, but leave most of a crowded kingdom to be seen.
double city_side(const MapLand& land, double zoom) {
    constexpr double SIDE = 22, MOST_COVERED = 0.2;
    const auto count = static_cast<double>(land.kingdom.objects.of(ObjectKind::player).size());
    return std::min(SIDE, land.size.x * zoom * std::sqrt(MOST_COVERED / std::max(1.0, count)));
}

/// The radius of a site's sign, in pixels of the screen.
double site_radius(const MapObject& site) {
    const bool is_altar = site.sub == "altar"_id;
    if (site.kind == ObjectKind::holy) return is_altar ? 32 : 26;
    return is_altar || site.kind == ObjectKind::fort ? 34 : 26;
}

Colour marker_colour(const MapObject& object) {
    const Colour colour = [&] {
        switch (object.kind) {
            case ObjectKind::camp:
                return Colour::hex("c0583a");
            case ObjectKind::mana:
                return Colour::hex("63c8ff");
            case ObjectKind::node:
                return Colour::hex("d9c27a");
            case ObjectKind::ruins:
                return Colour::hex("b9a7d8");
            case ObjectKind::boss:
                return Colour::hex("ff3b30");
            case ObjectKind::ai:
                return race_colour(object.race);
            default:
                return WHITE;
        }
    }();
    return rules::obj_alive(object) ? colour : colour.darkened(0.5F);
}

/// Calls `look(object)` for all that have a sign, the most important ones last.
template <class Look>
void for_all_icons(const MapStage& stage, Look look) {
    const MapLand& land = stage.land;
    for (const ObjectKind kind : MapIcons::kinds(land))
        for (const MapObject* const object : stage.objects.of(kind))
            if (land.holds(object->at()) &&
                (traits_of(kind).in_fog == InFog::shown || rules::is_revealed(land.game, object->at())))
                look(*object);
}

void draw_square(Item& item, Vec2 at, double side, const Colour& colour) {
    item.draw_rect(Rect::around(at, at).grown(side / 2), colour);
}

}  // namespace

std::span<const ObjectKind> MapIcons::kinds(const MapLand& land) {
    using enum ObjectKind;
    static constexpr ObjectKind ALL[] = {node,  camp, ruins, mana, flag,   player,
                                         afort, ai,   boss,  holy, shrine, fort};
    static constexpr ObjectKind WITHOUT[] = {roam, gate, march, plot};
    static_assert(std::size(ALL) + std::size(WITHOUT) == names_of<ObjectKind>.size(),
                  "Each kind has a sign or is named as one without, small ones first.");
    static constexpr auto SMALL = static_cast<std::size_t>(
        std::ranges::count_if(ALL, [](ObjectKind kind) { return traits_of(kind).is_small; }));
    return std::span(ALL).subspan(land.is_big ? SMALL : 0);
}

double MapIcons::width(const MapLand& land, const MapObject& object, double zoom) {
    const double scale = icon_scale(land, zoom);
    if (land.is_big && traits_of(object.kind).is_small) return 0;
    switch (object.kind) {
        case ObjectKind::roam:
        case ObjectKind::gate:
        case ObjectKind::march:
            return 0;
        case ObjectKind::ai:
        case ObjectKind::boss:
            return 64 * scale;
        case ObjectKind::holy:
        case ObjectKind::shrine:
        case ObjectKind::fort:
            return 2 * site_radius(object) * scale;
        case ObjectKind::player:
            return object.uid == land.game.uid ? 0 : city_side(land, zoom);
        case ObjectKind::afort:
            return 30;
        case ObjectKind::flag:
            return 12;
        case ObjectKind::mana:
        case ObjectKind::ruins:
            return 26;
        case ObjectKind::camp:
            return object.level == 3 ? 26 : 15;
        default:
            return 15;
    }
}

void MapIcons::update(const MapFrame& frame) {
    item_.set_visible(frame.is_far());
    if (!frame.is_far() || !frame.has_pictures || !frame.is_new) return;
    const bool is_changed = std::exchange(world_, frame.world) != frame.world;
    if (is_changed) find_names();
    if (std::exchange(drawn_zoom_, frame.zoom) != frame.zoom || is_changed) draw(frame);
    take_places(frame);
    add_names(frame);
}

void MapIcons::draw(const MapFrame& frame) {
    item_.clear();
    for_all_icons(stage_, [&](const MapObject& object) {
        draw_icon(object, object.at() * stage_.land.tile, 1 / frame.zoom, frame.zoom, frame.now);
    });
}

void MapIcons::draw_icon(const MapObject& object, Vec2 at, double pixel, double zoom, double now) {
    const GameState& game = stage_.land.game;
    const double scale = icon_scale(stage_.land, zoom) * pixel;
    const Colour colour = marker_colour(object);
    switch (object.kind) {
        case ObjectKind::player: {
            if (object.uid == game.uid) return;
            const double side = city_side(stage_.land, zoom) * pixel;
            draw_square(item_, at, side, BLACK.with_alpha(0.65F));
            draw_square(item_, at, 16.0 / 22 * side,
                        object.alliance.empty() ? Colour{0.95F, 0.95F, 0.95F}
                                                : alliance_colour(object.alliance, game.alliance));
            return;
        }
        case ObjectKind::flag:
            return item_.draw_circle(at, 6 * pixel, alliance_colour(object.alliance, game.alliance));
        case ObjectKind::afort:
            draw_square(item_, at, 30 * pixel, BLACK.with_alpha(0.7F));
            draw_square(item_, at, 22 * pixel, alliance_colour(object.alliance, game.alliance));
            item_.draw_rect(Rect::sized(at.x - 5 * pixel, at.y - 11 * pixel, 10 * pixel, 6 * pixel), WHITE);
            return;
        case ObjectKind::ai:
        case ObjectKind::boss: {
            const double s = 64 * scale;
            item_.draw_circle(at, 0.55 * s, BLACK.with_alpha(0.55F));
            item_.draw_circle(at, 0.5 * s, colour);
            item_.draw_texture_rect(object_picture(object, now), Rect::around(at, at).grown(0.45 * s), false,
                                    rules::obj_alive(object) ? WHITE : Colour{0.6F, 0.6F, 0.6F});
            return;
        }
        case ObjectKind::holy:
        case ObjectKind::shrine:
        case ObjectKind::fort: {
            const double r = site_radius(object) * scale;
            item_.draw_circle(at, 1.15 * r, BLACK.with_alpha(0.6F));
            item_.draw_circle(at, r, holder_colour(game, object));
            item_.draw_texture_rect(object_picture(object, now), Rect::around(at, at).grown(0.85 * r));
            return;
        }
        default:
            break;
    }
    const bool is_large = width(stage_.land, object, zoom) > 20;
    const double rim = (is_large ? 13 : 7.5) * pixel;
    item_.draw_circle(at + Vec2{is_large ? 2.0 : 1.5, is_large ? 3.0 : 2.0} * pixel, rim,
                      BLACK.with_alpha(is_large ? 0.4F : 0.35F));
    item_.draw_circle(at, rim, {1, 0.95F, 0.8F, is_large ? 0.9F : 0.85F});
    item_.draw_circle(at, (is_large ? 10.5 : 6) * pixel, colour);
    if (is_large) item_.draw_circle(at - Vec2{2.5, 3} * pixel, 4 * pixel, WHITE.with_alpha(0.45F));
}

void MapIcons::find_names() {
    names_.clear();
    const GameState& game = stage_.land.game;
    for_all_icons(stage_, [&](const MapObject& object) {
        Name name{.key = MapLabels::key_of(object.id), .at = object.at() * stage_.land.tile};
        switch (object.kind) {
            case ObjectKind::player:
                // Those of an alliance have its crest.
                if (!object.alliance.empty() || object.uid == game.uid) return;
                name.text = object_label(object);
                name.colour = Colour::hex("ffd9a0");
                name.priority = 2;
                name.below = 30;
                break;
            case ObjectKind::afort:
                name.text = text::filled("[%s] крепость", object.tag);
                name.colour = alliance_colour(object.alliance, game.alliance).lightened(0.5F);
                name.priority = 3;
                name.below = 34;
                break;
            case ObjectKind::ai:
            case ObjectKind::boss:
                name.text = object_label(object);
                name.colour = object.kind == ObjectKind::boss ? Colour::hex("ffe7a8") : WHITE;
                name.priority = 2;
                name.icon_radius = 32;
                break;
            case ObjectKind::holy:
            case ObjectKind::shrine:
            case ObjectKind::fort:
                name.text = site_label(game, object, true);
                name.colour = holder_colour(game, object).lightened(0.35F);
                name.priority = 3;
                name.icon_radius = site_radius(object);
                break;
            default:
                return;
        }
        names_.push_back(std::move(name));
    });
}

void MapIcons::add_names(const MapFrame& frame) {
    constexpr double LONGEST = 200;  // pixels of the screen
    const double pixel = 1 / frame.zoom, size = frame.label_size(),
                 scale = icon_scale(stage_.land, frame.zoom);
    const Rect seen = frame.view.grown(LONGEST * pixel);
    for (const Name& name : names_) {
        if (!seen.contains(name.at)) continue;
        const double radius = name.icon_radius * scale * pixel;
        const double below = name.below > 0 ? name.below * pixel : radius + 0.9 * size;
        stage_.labels.add(MapLabels::Text{.key = name.key,
                                          .at = name.at + Vec2{0, below},
                                          .text = name.text,
                                          .size = size,
                                          .colour = name.colour,
                                          .priority = name.priority,
                                          .icon_radius = radius,
                                          .icon = name.at});
    }
}

void MapIcons::take_places(const MapFrame& frame) {
    const double tile = stage_.land.tile;
    const Rect& view = frame.view;
    for_all_icons(stage_, [&](const MapObject& object) {
        const double half = width(stage_.land, object, frame.zoom) / (2 * frame.zoom);
        const Rect area = Rect::around(object.at() * tile, object.at() * tile).grown(half);
        if (half > 0 && area.overlaps(view)) stage_.places.take(area, FramePlaces::icon);
    });
    if (!stage_.land.is_big) return;
    for (const WaterLine& line : stage_.land.kingdom.terrain().lines())
        for (const Bridge& bridge : line.bridges)
            if (bridge.kind)
                stage_.places.take(Rect::around(bridge.p * tile, bridge.p * tile)
                                       .grown(2.5 * tile * stage_.land.kingdom.size() / 240.0),
                                   FramePlaces::icon);
}
