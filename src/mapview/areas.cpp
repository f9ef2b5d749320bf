#include "mapview/areas.h"

#include <array>

#include "base/format.h"
#include "mapview/colours.h"
#include "mapview/labels.h"

namespace {

constexpr double CITY_LAND = 7, FLAG_LAND = 5;  // cells

double land_of(const MapObject& object) {
    constexpr double MOST = 100;
    if (object.kind == ObjectKind::player) return CITY_LAND;
    return object.land_radius > 0 ? std::min(object.land_radius, MOST) : FLAG_LAND;
}

}  // namespace

void MapAreas::update(const MapFrame& frame) {
    near_.set_visible(!frame.is_far());
    far_.set_visible(frame.is_far());
    if (!frame.is_far()) {
        if (std::exchange(near_world_, frame.world) == frame.world) return;
        near_.clear();
        draw_flags(near_, frame.now);
        return;
    }
    const bool is_changed = std::exchange(far_world_, frame.world) != frame.world;
    if (is_changed) find_alliances();
    if (std::exchange(drawn_zoom_, frame.zoom) != frame.zoom || is_changed) draw_alliances(frame);
    if (frame.is_new) add_tags(frame);
}

void MapAreas::draw_flags(Item& item, double now) {
    const MapLand& land = stage_.land;
    for (const MapObject* const flag : stage_.objects.of(ObjectKind::flag)) {
        if (!land.holds(flag->at())) continue;
        const Vec2 at = flag->at() * land.tile;
        const double radius = land_of(*flag) * land.tile;
        const Colour colour = alliance_colour(flag->alliance, land.game.alliance);
        const bool is_built = now >= static_cast<double>(flag->built_at);
        item.draw_circle(at, radius, colour.with_alpha(is_built ? 0.09F : 0.04F));
        item.draw_ring(at, radius, colour.with_alpha(is_built ? 0.75F : 0.35F), 4);
    }
}

void MapAreas::find_alliances() {
    const MapLand& land = stage_.land;
    alliances_.clear();
    for (const ObjectKind kind : {ObjectKind::player, ObjectKind::flag, ObjectKind::afort})
        for (const MapObject* const object : stage_.objects.of(kind))
            if (!object->alliance.empty() && land.holds(object->at()))
                add(object->alliance, object->tag, {object->at() * land.tile, land_of(*object) * land.tile},
                    kind == ObjectKind::player);
    if (!land.game.alliance.empty())
        add(land.game.alliance, land.game.alliance_tag,
            {land.game.home_pos() * land.tile, CITY_LAND * land.tile}, true);
}

void MapAreas::add(Id id, const std::string& tag, const Spot& spot, bool is_city) {
    auto found = std::ranges::find(alliances_, id, &Alliance::id);
    if (found == alliances_.end()) found = alliances_.insert(found, Alliance{.id = id, .tag = tag});
    found->spots.push_back(spot);
    if (!is_city) return;
    if (!tag.empty()) found->tag = tag;
    found->cities += spot.at;
    ++found->city_count;
}

void MapAreas::draw_alliances(const MapFrame& frame) {
    constexpr Colour DUSK{0.08F, 0.12F, 0.1F, 0.22F}, SMOKE{0.25F, 0.2F, 0.18F, 0.35F},
        SAND{0.78F, 0.66F, 0.44F, 0.16F};
    const MapLand& land = stage_.land;
    const double pixel = 1 / frame.zoom;
    far_.clear();
    far_.draw_rect(land.area_with_sea(), DUSK);
    if (land.is_war) far_.draw_rect(land.area_with_sea(), SMOKE);
    draw_flags(far_, frame.now);
    far_.draw_rect(land.area_with_sea(), SAND);
    for (const Alliance& alliance : alliances_) {
        const bool is_own = alliance.id == land.game.alliance;
        const Colour colour = alliance_colour(alliance.id, land.game.alliance);
        for (const Spot& spot : alliance.spots)
            far_.draw_circle(spot.at, spot.radius, colour.with_alpha(is_own ? 0.42F : 0.36F));
        for (const Spot& spot : alliance.spots)
            far_.draw_ring(spot.at, spot.radius, colour.lightened(0.2F).with_alpha(0.95F),
                           (is_own ? 7 : 4) * pixel);
        draw_crest(crest_at(alliance, frame.zoom), colour, is_own, pixel);
    }
}

Vec2 MapAreas::crest_at(const Alliance& alliance, double zoom) const {
    const Vec2 middle =
        alliance.city_count > 0 ? alliance.cities / alliance.city_count : alliance.spots.front().at;
    return middle - Vec2{0, 60 / zoom};
}

void MapAreas::draw_crest(Vec2 at, const Colour& colour, bool is_own, double pixel) {
    std::array<Vec2, 5> shield{{{-22, -26}, {22, -26}, {22, 4}, {0, 28}, {-22, 4}}}, shadow = shield;
    for (Vec2& p : shield) p = at + p * pixel;
    for (Vec2& p : shadow) p = at + (p + Vec2{3, 4}) * pixel;
    far_.draw_colored_polygon(shadow, BLACK.with_alpha(0.45F));
    far_.draw_colored_polygon(shield, colour.darkened(0.15F));
    const Vec2 outline[] = {shield[0], shield[1], shield[2], shield[3], shield[4], shield[0]};
    far_.draw_polyline(outline, is_own ? Colour::hex("ffd76a") : Colour{0.06F, 0.05F, 0.05F},
                       (is_own ? 4 : 2.5) * pixel);
}

void MapAreas::add_tags(const MapFrame& frame) {
    for (const Alliance& alliance : alliances_) {
        const bool is_own = alliance.id == stage_.land.game.alliance;
        const std::string text = alliance.tag.empty() ? "альянс" : text::filled("[%s]", alliance.tag);
        stage_.labels.add(MapLabels::Text{
            .key = MapLabels::key_of(alliance.id, 3),
            .at = crest_at(alliance, frame.zoom) + Vec2{0, 52 / frame.zoom},
            .text = text,
            .size = std::floor(22 / frame.zoom),
            .colour = is_own ? Colour::hex("ffe7a8")
                             : alliance_colour(alliance.id, stage_.land.game.alliance).lightened(0.5F),
            .priority = 4});
    }
}
