#include "mapview/holy.h"

#include "base/format.h"
#include "game/city/sight.h"
#include "kit/gfx_textures.h"
#include "mapview/badges.h"
#include "mapview/colours.h"
#include "mapview/host.h"
#include "mapview/icons.h"
#include "mapview/labels.h"
#include "mapview/object_look.h"
#include "mapview/object_size.h"

namespace {

constexpr double BESIDE_SCREEN = 400, FOOT = 0.36;
constexpr Colour UNHELD = Colour::hex("6a7a8a");
constexpr ObjectKind KINDS[] = {ObjectKind::holy, ObjectKind::shrine, ObjectKind::fort};

bool is_altar(const MapObject& site) { return site.sub == "altar"_id; }

std::string_view camp_tag(Id camp) {
    return camp == "k1"_id ? "[ТЛ]" : camp == "k2"_id ? "[ПП]" : camp == "k3"_id ? "[СМ]" : "ничьё";
}

std::string holder_name(const GameState& game, const MapObject& site) {
    if (site.kind == ObjectKind::holy) {
        if (site.alliance.empty()) return "стража";
        return text::filled("[%s]%s", site.tag, site.alliance == game.alliance ? " · ваш альянс" : "");
    }
    if (!site.holder_tag.empty()) return text::filled("[%s]", site.holder_tag);
    return std::string(camp_tag(site.owner)) + (site.owner == game.war_camp ? " · ваш лагерь" : "");
}

/// "Вересковые холмы" of "Святилище «Вересковые холмы»".
std::string own_name(const std::string& name) {
    constexpr std::string_view OPENS = "«", CLOSES = "»";
    const std::size_t begin = name.find(OPENS), end = name.rfind(CLOSES);
    if (begin == std::string::npos || end == std::string::npos || end < begin) return name;
    return name.substr(begin + OPENS.size(), end - begin - OPENS.size());
}

/// Flattened on the ground: recorded for a radius of 100.
void draw_ground_ring(Item& item, const Colour& colour, float fill, float rim, double width, double size) {
    if (fill > 0) item.draw_circle({}, 100, colour.with_alpha(fill));
    item.draw_ring({}, 100, colour.with_alpha(rim), 100 * width / size);
}

}  // namespace

Colour holder_colour(const GameState& game, const MapObject& site) {
    if (site.kind != ObjectKind::holy) return camp_colour(site.owner);
    return site.alliance.empty() ? camp_colour({}) : alliance_colour(site.alliance, game.alliance);
}

bool is_threatened(const MapObject& site, std::span<const OtherMarch> marches) {
    return site.kind != ObjectKind::holy && std::ranges::any_of(marches, [&](const OtherMarch& march) {
               return march.war_ai && march.target == MarchTarget(site.id);
           });
}

std::string site_label(const GameState& game, const MapObject& site, bool is_far) {
    const std::string holder = holder_name(game, site);
    if (is_far) {
        const bool is_held = site.kind == ObjectKind::holy && !site.alliance.empty();
        return is_held ? site.name + " " + holder : site.name;
    }
    if (site.kind == ObjectKind::holy) return text::filled("%s · ур. %d  %s", site.name, site.level, holder);
    const std::string label = object_label(site);
    return site.kind == ObjectKind::shrine ? label + "  " + holder : label;
}

void MapHolySites::update(const MapFrame& frame) {
    threats_.clear();
    if (frame.is_far()) draw_threats(frame);
    if (frame.is_far() || !frame.has_pictures) return sites_.clear();
    if (frame.is_new) {
        ++frame_number_;
        const Rect drawn = frame.view.grown(BESIDE_SCREEN);
        for (const ObjectKind kind : KINDS)
            for (const MapObject* const object : stage_.objects.of(kind))
                if (drawn.contains(object->at() * stage_.land.tile)) show(*object, frame);
        std::erase_if(sites_, [this](const auto& one) { return one.second.frame != frame_number_; });
    }
    for (auto& [id, site] : sites_)
        if (const MapObject* const object = stage_.objects.find(id)) animate(*object, site, frame.t);
}

/// Around the signs of the whole kingdom.
void MapHolySites::draw_threats(const MapFrame& frame) {
    for (const ObjectKind kind : KINDS)
        for (const MapObject* const site : stage_.objects.of(kind))
            if (is_threatened(*site, stage_.host.others())) {
                const double radius = MapIcons::width(stage_.land, *site, frame.zoom) / 2 / frame.zoom;
                threats_.draw_ring(site->at() * stage_.land.tile,
                                   radius * (1.4 + 0.15 * math::sin(6 * frame.t)), {1, 0.25F, 0.2F},
                                   4 / frame.zoom);
            }
}

void MapHolySites::show(const MapObject& object, const MapFrame& frame) {
    const auto [found, is_new] = sites_.try_emplace(object.id);
    Site& site = found->second;
    site.frame = frame_number_;
    const bool is_holy = object.kind == ObjectKind::holy;
    Look look{.picture = object_picture(object, frame.now),
              .colour = holder_colour(stage_.land.game, object),
              .is_seen = rules::is_revealed(stage_.land.game, object.at()),
              .is_threatened = is_threatened(object, stage_.host.others()),
              .flies = !is_holy && camp_tag(object.owner) != camp_tag({})};
    if (is_new || look != site.look) {
        site.look = std::move(look);
        site.size = object_size(object.kind) * (!is_altar(object) ? 1 : is_holy ? 1.15 : 1.25);
        record(object, site);
    }
    site.item.set_position(object.at() * stage_.land.tile + Vec2{0, FOOT * site.size});
    add_label(object, site, frame);
}

void MapHolySites::record(const MapObject& object, Site& site) {
    const bool is_holy = object.kind == ObjectKind::holy;
    const Look& look = site.look;
    const double s = site.size;
    const Vec2 middle{0, -FOOT * s};
    site.item.set_parent(look.is_seen ? &stage_.layers.objects : &stage_.layers.above_fog);
    for (Item* const part : {&site.ring, &site.threat, &site.glow, &site.cloth}) {
        part->set_parent(&site.item);
        part->clear();
    }
    for (Item* const ring : {&site.ring, &site.threat}) {
        ring->set_behind(true);
        ring->set_position(middle + Vec2{0, 0.28 * s});
    }
    draw_ground_ring(site.ring, look.colour, is_holy ? 0.16F : 0.18F, 0.85F, 5, 0.6 * s);
    if (look.is_threatened) draw_ground_ring(site.threat, {1, 0.2F, 0.15F}, 0, 0.9F, 7, 0.72 * s);

    site.item.clear();
    site.item.draw_texture_rect(look.picture, Rect::around(middle, middle).grown(s / 2), false,
                                look.is_seen ? WHITE : Colour{0.8F, 0.8F, 0.88F, 0.95F});
    if (look.flies) {
        const Vec2 foot = middle + Vec2{0.42, -0.05} * s;
        site.item.draw_line(foot, foot - Vec2{0, 0.55 * s}, Colour::hex("4a3015"), 4);
    }
    if (look.is_seen && object.kind != ObjectKind::fort)
        site.glow.draw_texture_rect(Gfx::soft(),
                                    Rect::around(middle, middle).moved({0, -0.12 * s}).grown(0.4 * s), false,
                                    is_altar(object) ? Colour{1, 0.85F, 0.4F} : Colour{0.55F, 0.8F, 1});
}

void MapHolySites::animate(const MapObject& object, Site& site, double t) {
    const double pulse = 1 + 0.04 * math::sin(2 * t + object.x), s = site.size;
    const double radius = (object.kind == ObjectKind::holy ? 0.6 : 0.62) * s * pulse / 100;
    site.ring.set_scale({radius, radius / 2});
    const double threat = s * (0.72 + 0.05 * math::sin(7 * t)) / 100;
    site.threat.set_scale({threat, threat / 2});
    site.glow.set_tint(WHITE.with_alpha(static_cast<float>(0.36 + 0.16 * math::sin(3 * t + object.y))));
    if (!site.look.flies) return;

    // A pennant whose free end waves most.
    constexpr int PARTS = 6;
    const Vec2 top = Vec2{0.42, -0.6 - FOOT} * s;
    std::vector<Vec2> points;
    const auto edge = [&](double u, double down) {
        return top + Vec2{0.26 * s * u, down * s + 4 * u * math::sin(5 * t + 4 * u)};
    };
    for (int i = 0; i <= PARTS; ++i) points.push_back(edge(1.0 * i / PARTS, 0.075 * i / PARTS));
    for (int i = PARTS; i >= 0; --i) points.push_back(edge(1.0 * i / PARTS, 0.15 - 0.075 * i / PARTS));
    points.push_back(points.front());
    site.cloth.clear();
    site.cloth.draw_colored_polygon(std::span(points).first(points.size() - 1), site.look.colour);
    site.cloth.draw_polyline(points, site.look.colour.darkened(0.45F), 2);
}

void MapHolySites::add_label(const MapObject& object, const Site& site, const MapFrame& frame) {
    const Vec2 at = object.at() * stage_.land.tile;
    const bool is_short = frame.paint && object.kind == ObjectKind::holy;
    if (is_short)
        stage_.badges.put(object.id, at + Vec2{0.3, 0.26} * site.size,
                          {object.level, object.alliance.empty() ? UNHELD : site.look.colour});
    stage_.labels.add(MapLabels::Text{
        .key = MapLabels::key_of(object.id),
        .at = at + Vec2{0, 0.5 * site.size + 6},
        .text = is_short ? own_name(object.name) : site_label(stage_.land.game, object, false),
        .size = frame.label_size(),
        .colour = site.look.colour.lightened(0.45F),
        .priority = site.look.is_threatened ? 3 : 2});
}
