/*
 * Places the holy sites of a ring map and works out what they give their holders. make goes
 * through the kinds and the sectors, has one Finder draw cells from a seeded stream until
 * Placement accepts one, and turns that cell into a guarded site. The sites are returned and not
 * put into objects. Once they stand in a kingdom, buffs_for gathers the bonuses of an alliance and
 * view builds what one player is shown.
 */
#include "kingdom/holy.h"

#include <fmt/core.h>

#include "base/format.h"
#include "base/log.h"
#include "base/random.h"
#include "base/text.h"
#include "content/world.h"
#include "kingdom/garrison.h"
#include "kingdom/placement.h"
#include "kingdom/ring_map.h"

namespace holy {

namespace {

// The order counts: sites of the first kind are placed for all sectors before the second kind gets
// its turn, from the same random stream.
constexpr std::array KINDS{HolyKind::land, HolyKind::altar};

std::string name_in(HolyKind kind, const Sector& sector) {
    if (kind == HolyKind::land) return text::filled("%s «%s»", cfg(kind).name, sector.land2);
    const std::string& own = cfg(kind).names[sector.race];
    return own.empty() ? cfg(kind).name : own;
}

// The id comes from kind and race alone, so a second site of the same pair would get the same id.
// The position is still unset; make adds it.
MapObject new_site(HolyKind kind, const Sector& sector) {
    const HolyInfo& info = cfg(kind);
    MapObject site;
    site.id = Id(fmt::format("holy_{}_{}", name_of(kind), name_of(sector.race)));
    site.kind = ObjectKind::holy;
    site.sub = name_of(kind);
    site.race = sector.race;
    site.name = name_in(kind, sector);
    site.level = info.garrison.level;
    site.zone = info.zone;
    site.bonus = info.bonus.of[sector.race];
    site.garrison = guard_army(kind);
    return site;
}

class Finder {
  public:
    Finder(const Terrain& terrain, std::int64_t seed, Placement& placement)
        : terrain_(terrain), random_(seed * 17 + 4049), placement_(placement) {}

    /// Looks in the middle of the land first, then ever more widely.
    std::optional<Vec2> find(const HolyInfo& info, const Sector& sector) {
        const auto zone = static_cast<Zone>(info.zone);
        const auto [throne, venets, ridge] = ring_map::ring_r(data().world.rings, terrain_.size());
        const double inner = zone == RING_III ? throne : venets, outer = zone == RING_III ? venets : ridge;
        for (int attempt = 0; attempt < 1600; ++attempt) {
            // Starts at a quarter of the width and reaches the full one at attempt 300. With the
            // factor 0.9 the first draw lies between 0.3875 and 0.6125 of the sector's angle, a
            // late one between 0.05 and 0.95.
            const double spread = std::min(1.0, 0.25 + attempt / 400.0);
            const double aside = (random_.real() - 0.5) * spread * 0.9;
            const double angle = math::to_radians(math::lerp(sector.a0, sector.a1, 0.5 + aside));
            // The configured depth gets 400 tries; after that nearly the whole ring is open.
            const double depth =
                attempt < 400 ? random_.real(info.r.from, info.r.to) : random_.real(0.15, 0.85);
            const Vec2 way = Vec2::at_angle(angle) * math::lerp(inner, outer, depth);
            const Vec2 cell = (terrain_.zones.center + way).rounded();
            if (terrain_.zones.zone_of(cell) != zone) continue;
            if (zone == RING_II && terrain_.zones.sector_of(cell) != sector.race) continue;
            if (placement_.spot_ok(ObjectKind::holy, cell)) return cell;
        }
        return {};
    }

  private:
    const Terrain& terrain_;
    Random random_;
    // A reference, so that each search sees what make has taken since the last one.
    const Placement& placement_;
};

}  // namespace

Army owner_guard(HolyKind kind) { return garrison::owner_guard(guard_army(kind), cfg(kind).owner_share); }

// An unknown sub counts as land, so view then shows the cap of that kind.
HolyKind kind_of(const MapObject& site) {
    return kind_named<HolyKind>(site.sub.text()).value_or(HolyKind::land);
}

std::vector<MapObject> make(const Terrain& terrain, std::int64_t seed, const MapObjects& objects,
                            const FieldMask* forest) {
    Placement placement(terrain, objects, forest);
    Finder finder(terrain, seed, placement);
    std::vector<MapObject> made;
    for (const HolyKind kind : KINDS)
        for (const Sector& sector : data().world.rings.sectors) {
            const auto cell = finder.find(cfg(kind), sector);
            if (!cell) {
                // No place is no error: the result is just one site shorter.
                logs::warning("Holy.make: нет места для {} в секторе {}", name_of(kind),
                              name_of(sector.race));
                continue;
            }
            // The new sites are missing from objects, so without this a later one could land on
            // top of this one.
            placement.take(ObjectKind::holy, *cell);
            made.push_back(new_site(kind, sector));
            made.back().put_at(*cell);
        }
    return made;
}

std::string btext(const Bonuses& bonus) {
    std::vector<std::string> parts;
    for (const auto& [key, share] : bonus) {
        const std::string& known = data().world.holy.btext[key];
        const std::string_view name = known.empty() ? name_of(key) : std::string_view(known);
        // Keeps one decimal of the percentage: 0.0754 becomes 75.4, then 75, then 7.5.
        parts.push_back(fmt::format("{} +{} %", name, math::round(share * 1000) / 10));
    }
    return text::join(parts, ", ");
}

Bonuses buffs_for(const Kingdom& kingdom, Id aid) {
    Bonuses buffs;
    // Without this, an empty id would equal that of sites without an alliance and collect their
    // bonuses.
    if (aid.empty()) return buffs;
    for (const MapObject* site : kingdom.objects.of(ObjectKind::holy))
        if (site->alliance == aid)
            for (const auto& [key, share] : site->bonus) buffs[key] = std::max(buffs[key], share);
    return buffs;
}

HolyStatus view(const MapObject& site, Id aid, Id uid) {
    // The fields have to follow the order of HolyStatus; ok and kind are left at their defaults.
    return {.id = site.id,
            .sub = site.sub,
            .name = site.name,
            .level = site.level,
            .alliance = site.alliance,
            .tag = site.tag,
            .since = site.since,
            .garrison = site.garrison,
            .garrison_n = garrison::troops_n(site.garrison),
            .cap = math::to_int<std::int64_t>(cfg(kind_of(site)).cap),
            .donors_n = static_cast<int>(site.donors.size()),
            .mine = garrison::troops_n(site.donors.get(uid)),
            .bonus = site.bonus,
            .btext = btext(site.bonus),
            .own = !aid.empty() && site.alliance == aid};
}

}  // namespace holy
