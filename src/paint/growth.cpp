#include "paint/growth.h"

#include "paint/lying.h"

namespace paint {

namespace {

Sprites::Kind tree_for(const Terrain& terrain, float x, float y, float grove) {
    // Neighbours' trees mix along the borders.
    const Vec2 p{x + 9 * noise(x / 8, y / 8, 225, 2), y + 9 * noise(x / 8, y / 8, 226, 2)};
    const bool is_outer = terrain.zones.zone_of(p) == RING_I;
    switch (terrain.zones.sector_of(p)) {
        case Race::elves:
            if (is_outer)
                return grove > 0.38f    ? Sprites::AMBER
                       : grove > 0.05f  ? Sprites::LIME
                       : grove > -0.25f ? Sprites::OAK
                                        : Sprites::FIR;
            return grove > 0.5f ? Sprites::BLOSSOM : grove > -0.05f ? Sprites::SILVER : Sprites::BLUE_FIR;
        case Race::humans:
            return grove > 0.25f ? Sprites::LIME : grove > -0.25f ? Sprites::OAK : Sprites::FIR;
        case Race::dwarves:
            return grove > 0.3f ? Sprites::OAK : grove > -0.1f ? Sprites::FIR : Sprites::BLUE_FIR;
        case Race::orcs: {
            // Dry woods are large: whole stretches have their own colour.
            const float stretch = noise(x / 15, y / 12, 227, 2) + 0.5f * grove;
            if (grove > 0.55f) return Sprites::AMBER;
            if (grove < -0.62f) return Sprites::DEAD;
            return stretch > 0.28f ? Sprites::RUST : stretch < -0.22f ? Sprites::OLIVE : Sprites::ACACIA;
        }
        default:
            return grove > 0 ? Sprites::OAK : Sprites::FIR;
    }
}

Sprites::Kind bush_for(const Spot& s) {
    return s[Spot::FROST] > 0.3f     ? Sprites::SNOW_BUSH
           : s[Spot::PARCHED] > 0.2f ? Sprites::DRY_BUSH
                                     : Sprites::BUSH;
}

Sprites::Kind flowers_for(const Terrain& terrain, float x, float y) {
    switch (terrain.zones.sector_of({x, y})) {
        case Race::humans:
            return Sprites::RED_FLOWERS;
        case Race::dwarves:
            return Sprites::BLUE_FLOWERS;
        default:
            return Sprites::GOLD_FLOWERS;
    }
}

}  // namespace

Growth::Growth(Tile& tile, const Rock& rock, const Sprites& sprites, float size)
    : tile_(tile), sprites_(sprites), size_(size), step_(0.46f * size) {
    const Rect area = tile.area().grown(Land::MARGIN);
    for (const WaterLine& river : tile.world.kingdom.terrain().rivers())
        for (const Bridge& b : river.bridges)
            if (area.contains(b.p)) bridges_.push_back(b.p);
    // Trees below the tile reach up into it, shadows from its left.
    const auto number = [&](int cell) { return whole(static_cast<float>(cell) / step_); };
    for (int j = number(tile.top - 2); j <= number(tile.top + tile.side + 3); ++j)
        for (int i = number(tile.left - 2); i <= number(tile.left + tile.side + 2); ++i) consider(i, j, rock);
    std::sort(plants_.begin(), plants_.end(),
              [](const Plant& a, const Plant& b) { return a.y != b.y ? a.y < b.y : a.x < b.x; });
}

void Growth::consider(int i, int j, const Rock& rock) {
    const float x = (static_cast<float>(i) + 0.9f * chance(i, j, 200)) * step_,
                y = (static_cast<float>(j) + 0.9f * chance(i, j, 201)) * step_;
    const Spot s = tile_.land.at(x, y);
    if (s[Spot::SHORE] < 0 || s[Spot::PATH] < 0.5f || s[Spot::SEAT] > 0.1f || coast(tile_.world, x, y) < 0.6f)
        return;
    if (std::any_of(bridges_.begin(), bridges_.end(), [&](Vec2 p) { return p.distance({x, y}) < 2.9; }))
        return;
    const float luck = chance(i, j, 202);
    const float lift = s[Spot::RIDGE] < 9 || s[Spot::ROCKS] > 0.2f ? rock.height_at(x, y) : 0;
    if (luck > smooth(1.35f, 0.35f, lift)) return;  // few climb high
    const FieldMask* const forest = tile_.world.kingdom.forest();
    const bool is_wooded = forest && forest->kind_at(Vec2{x, y}.rounded()) == FieldMask::FOREST;
    grow({i, j, x, y, lift, sunlight(x, y, s), s}, is_wooded, luck);
}

void Growth::grow(const Place& at, bool is_wooded, float luck) {
    const Spot& s = at.s;
    const float x = at.x, y = at.y, wood = s[Spot::WOOD];
    const float gaps =
        0.45f * smooth(0.1f, 0.3f, s[Spot::PARCHED]) * smooth(6, 10, s[Spot::RIDGE]);  // dry woods are thin
    if (is_wooded && s[Spot::SHORE] > 0.75f &&
        luck < smooth(0.30f, 0.62f, wood + 0.42f * noise(x / 3.2f, y / 2.6f, 203, 2)) *
                   (1 - gaps * (1 + noise(x / 1.6f, y / 1.3f, 216, 2)))) {
        add_tree(at);
    } else if (wood > 0.04f && wood < 0.62f && s[Spot::SHORE] > 0.5f &&
               luck < 0.55f * smooth(-0.2f, 0.4f, noise(x / 2, y / 2, 204))) {
        add(bush_for(s), 205, at, at.light + 0.1f);
    } else if (s[Spot::SHORE] < 0.6f) {
        const float clump = noise(x / 1.8f, y / 1.8f, 206, 2);
        if (clump > 0.16f && luck < 0.75f)
            add(Sprites::REEDS, 207, at, 0.2f);
        else if (clump < -0.28f && luck < 0.5f)
            add(Sprites::STONE, 208, at, 0.2f);
    } else if (s[Spot::SWAMP] > 0.25f) {
        if (luck < 0.75f * smooth(0.25f, 0.55f, noise(x / 2.2f, y / 1.6f, 209, 2)))
            add(Sprites::REEDS, 210, at, 0.1f);
        else if (luck > 0.988f)
            add(Sprites::DEAD, 211, at, 0.1f);
        else if (luck > 0.965f)
            add(Sprites::BUSH, 212, at, -0.2f);
    } else if (s[Spot::RIDGE] < 5.5f && luck < 0.22f * smooth(5.5f, 2.5f, s[Spot::RIDGE])) {
        add(Sprites::STONE, 213, at, at.light);
    } else if (luck < 0.6f * smooth(0.55f, 0.8f, noise(x / 4.6f, y / 3, 214, 2)) *
                          smooth(-0.1f, 0.2f, noise(x / 19, y / 15, 217))) {  // rare thickets, no dots
        add(luck < 0.05f + 0.2f * s[Spot::STONY]      ? Sprites::STONE
            : luck < 0.12f && s[Spot::PARCHED] > 0.4f ? Sprites::DEAD
                                                      : bush_for(s),
            215, at, at.light);
    } else if (luck < 0.5f * s[Spot::BLOOMS] * smooth(0.35f, 0.75f, noise(x / 8, y / 4.5f, 52)) *
                          smooth(0, 0.4f, noise(x / 1.7f, y / 1.1f, 218)) * (1 - s[Spot::PARCHED])) {
        add(flowers_for(tile_.world.kingdom.terrain(), x, y), 219, at, 0.25f);
    }
}

/// A wood is one body: bright on the side of the sun, dark behind, and it rolls with the land.
float Growth::sunlight(float x, float y, const Spot& s) const {
    const float rise =
        tile_.land.at(x + 1.3f, y + 0.5f, Spot::CANOPY) - tile_.land.at(x - 1.3f, y - 0.5f, Spot::CANOPY);
    return 1.5f * rise + 0.35f * s[Spot::LIGHT] + 0.42f * noise(x / 4.5f, y / 2.8f, 220, 2) - 0.06f;
}

void Growth::add_tree(const Place& at) {
    const Spot& s = at.s;
    const float grove = noise(at.x / 6, at.y / 6, 221, 2) + 0.55f * (chance(at.i, at.j, 222) - 0.5f);
    const bool is_high = s[Spot::RIDGE] < 7 + 3 * grove;
    Sprites::Kind kind = tree_for(tile_.world.kingdom.terrain(), at.x, at.y, grove);
    if (s[Spot::FROST] + 0.25f * grove > 0.42f)
        kind = Sprites::SNOW_FIR;
    else if (is_high && (kind == Sprites::SILVER || kind == Sprites::BLOSSOM))
        kind = Sprites::BLUE_FIR;
    else if (is_high && kind != Sprites::BLUE_FIR && chance(at.i, at.j, 224) < 0.9f)
        kind = Sprites::FIR;
    add(kind, 223, at, at.light, s[Spot::CANOPY]);
}

void Growth::add(Sprites::Kind kind, int seed, const Place& at, float light, float canopy) {
    const std::uint32_t any = dice(at.i, at.j, seed);
    const bool is_tree = kind < Sprites::BUSH,
               is_flower = kind >= Sprites::GOLD_FLOWERS && kind <= Sprites::BLUE_FLOWERS;
    const int size =
        std::clamp(static_cast<int>(static_cast<float>(any % Sprites::EACH) * 0.8f + 2.5f * canopy), 0,
                   Sprites::EACH - 1);
    const Sprite& sprite =
        sprites_.all[kind][is_tree ? static_cast<std::size_t>(size) : std::size_t{any % Sprites::EACH}];
    // Few shades, since equal trees are packed closer.
    const float shade =
        std::clamp(light + 0.12f * (static_cast<float>(any >> 8 & 255) / 255 - 0.5f), -1.f, 1.f);
    plants_.push_back(
        {at.x, at.y, at.lift, &sprite, static_cast<float>(whole(4 * shade + 0.5f)) / 4, is_tree});
    if (at.lift <= 0.05f && kind != Sprites::REEDS && kind != Sprites::DEAD && !is_flower)
        cast_shadow(plants_.back(), is_tree ? 1 : 0.55f);
}

/// Where a plant's picture begins.
std::pair<int, int> Growth::corner_of(const Plant& plant) const {
    // All stand on the corners of the blocks in which pictures are packed: equal trees give equal blocks.
    const int block = size_ > 1 ? 1 : 4;
    const auto corner = [&](float at) { return whole(at / static_cast<float>(block)) * block; };
    return {corner(tile_.column(plant.x) - plant.sprite->foot_x),
            corner(tile_.row(plant.y - plant.lift) - plant.sprite->foot_y)};
}

void Growth::cast_shadow(const Plant& plant, float strong) {
    const auto [x0, top] = corner_of(plant);
    const int y0 = top + whole(plant.sprite->foot_y);
    const Grid<float>& shadow = plant.sprite->shadow;
    for (int y = std::max(0, -y0); y < shadow.height && y0 + y < tile_.shade.height; ++y)
        for (int x = std::max(0, -x0); x < shadow.width && x0 + x < tile_.shade.width; ++x) {
            float& to = tile_.shade.at(x0 + x, y0 + y);
            to = std::max(to, strong * shadow.at(x, y));
        }
}

void Growth::set_down() {
    for (const Plant& plant : plants_) set_down(plant);
}

void Growth::set_down(const Plant& plant) {
    const float foot = plant.y - static_cast<float>(tile_.top);
    const auto [x0, y0] = corner_of(plant);
    const Canvas& paint = plant.sprite->paint;
    const Tone tint = lit({1, 1, 1}, plant.light);
    for (int y = std::max(0, -y0); y < paint.height && y0 + y < tile_.canvas.height; ++y)
        for (int x = std::max(0, -x0); x < paint.width && x0 + x < tile_.canvas.width; ++x) {
            const Paint& top = paint.at(x, y);
            float& covered = tile_.foot.at(x0 + x, y0 + y);
            if (top.a <= 0 || covered > foot) continue;
            tile_.canvas.at(x0 + x, y0 + y).lay(Paint{top.c * tint, top.a});
            if (plant.is_tree && top.a > 0.5f) covered = foot;
        }
}

}  // namespace paint
