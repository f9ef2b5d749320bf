#include <array>

#include "base/hash.h"
#include "kit/gfx_textures.h"
#include "mapview/bridges.h"
#include "mapview/seats.h"
#include "mapview/soil_kind.h"

namespace {

constexpr double WIDTH = 1.3, THICK = 0.32, ONTO_BANK = 1.04;  // cells
constexpr Colour SHADE{0.03F, 0.05F, 0.1F}, TIMBER = Colour::hex("8a6238"),
                                            DARK_TIMBER = Colour::hex("765130"), EDGE = Colour::hex("4a311c"),
                                            RAIL = Colour::hex("5b3d22"), STONE{0.46F, 0.42F, 0.36F};

/// Draws one bridge. Lengths are in cells.
class BridgeBuilder {
  public:
    BridgeBuilder(Item& item, const Bridge& bridge, const MapLand& land)
        : item_(item),
          land_(land),
          tile_(land.tile),
          a_(bridge.a),
          b_(bridge.b),
          along_((b_ - a_).normalised()),
          front_(along_.normal().y < 0 ? -along_.normal() : along_.normal()),
          from_(a_ - along_ * ONTO_BANK),
          to_(b_ + along_ * ONTO_BANK) {}

    void build() {
        quad(deck_corner(0, -1) + Vec2{0.45, 0.6}, deck_corner(1, -1) + Vec2{0.45, 0.6},
             deck_corner(1, 1) + Vec2{0.45, 0.6}, deck_corner(0, 1) + Vec2{0.45, 0.6},
             SHADE.with_alpha(0.3F));
        for (const double share : {0.3, 0.7}) pier(a_.lerp(b_, share));
        abutment(from_ - along_ * 0.15);
        abutment(to_ + along_ * 0.15);
        rail(-1);
        deck();
        rail(1);
    }

  private:
    /// `side` is -1 for the edge behind and 1 for the one in front.
    Vec2 deck_corner(double share, double side) const {
        return from_.lerp(to_, share) + front_ * (side * WIDTH / 2);
    }
    void quad(Vec2 p, Vec2 q, Vec2 r, Vec2 s, const Colour& colour) {
        const std::array corners{p * tile_, q * tile_, r * tile_, s * tile_};
        item_.draw_colored_polygon(corners, colour);
    }
    void line(Vec2 p, Vec2 q, const Colour& colour, double width) {
        item_.draw_line(p * tile_, q * tile_, colour, width);
    }

    void pier(Vec2 middle) {
        constexpr double BROAD = 0.55 * WIDTH, TALL = 0.9;
        const Vec2 top = middle + front_ * (0.3 * WIDTH) + Vec2{0, THICK};
        item_.draw_set_transform((top + Vec2{0, TALL}) * tile_, 0, {1, 0.4});
        item_.draw_circle({}, 0.75 * BROAD * tile_, {0.8F, 0.9F, 0.95F, 0.22F});
        item_.draw_set_transform({});
        const auto strip = [&](double left, double right, const Colour& colour) {
            item_.draw_rect(Rect::sized((top.x + (left - 0.5) * BROAD) * tile_, top.y * tile_,
                                        (right - left) * BROAD * tile_, TALL * tile_),
                            colour);
        };
        strip(0, 1, STONE);
        strip(0, 0.22, STONE.lightened(0.18F));
        strip(0.74, 1, STONE.darkened(0.3F));
    }

    void abutment(Vec2 middle) {
        constexpr double LONG = 0.95, BROAD = 1.45 * WIDTH, DEEP = 1.5 * THICK, SHIFT = 0.16, SHRUNK = 0.86;
        constexpr int STRIPS = 4, STONES = 3;
        const auto at = [&](double forth, double aside) {  // shares from -0.5 to 0.5
            return middle + along_ * (forth * LONG) + front_ * (aside * BROAD);
        };
        const Vec2 half = Vec2{0.8, 0.5} * BROAD, down{0, DEEP}, low = middle + down;
        item_.draw_texture_rect(Gfx::soft(), Rect::around((low - half) * tile_, (low + half) * tile_), false,
                                SHADE.with_alpha(0.45F));
        quad(at(-0.5, 0.5), at(0.5, 0.5), at(0.5, 0.5) + down, at(-0.5, 0.5) + down, STONE.darkened(0.35F));
        const double lower = along_.y > 0 ? 0.5 : -0.5;
        quad(at(lower, -0.5), at(lower, 0.5), at(lower, 0.5) + down, at(lower, -0.5) + down,
             STONE.darkened(0.5F));
        quad(at(-0.5, -0.5), at(0.5, -0.5), at(0.5, 0.5), at(-0.5, 0.5), STONE.darkened(0.2F));
        for (int strip = 0; strip < STRIPS; ++strip)
            for (int stone = -1; stone < STONES; ++stone) {
                const double shift = strip % 2 * SHIFT;
                const double start = std::max(1.0 * stone / STONES + shift, 0.0),
                             end = std::min(1.0 * (stone + 1) / STONES + shift, 1.0);
                if (end - start < 0.05) continue;
                const double forth = (start + end) / 2 - 0.5, aside = (strip + 0.5) / STRIPS - 0.5,
                             u = (end - start) / 2 * SHRUNK, v = 0.5 / STRIPS * SHRUNK;
                const float shade = static_cast<float>(hash_of(strip, stone, middle.x, middle.y) % 5) * 0.05F;
                quad(at(forth - u, aside - v), at(forth + u, aside - v), at(forth + u, aside + v),
                     at(forth - u, aside + v), Colour{0.6F, 0.55F, 0.47F}.darkened(shade));
            }
        const Vec2 corner = middle * tile_;
        draw_stones(item_, low * tile_, Vec2{0.55 * BROAD, 0.5 * LONG} * tile_, 8,
                    static_cast<std::uint64_t>(corner.x), tile_);
        draw_tufts(item_, low * tile_, Vec2{0.6 * BROAD, 0.45 * LONG} * tile_, 9,
                   static_cast<std::uint64_t>(corner.y),
                   soil_at(land_.kingdom.terrain(), middle) != SoilKind::grass, tile_);
    }

    void deck() {
        constexpr int PLANKS = 14;
        const Vec2 down{0, THICK};
        quad(deck_corner(0, 1), deck_corner(1, 1), deck_corner(1, 1) + down, deck_corner(0, 1) + down, EDGE);
        line(deck_corner(0, 1) + down / 2, deck_corner(1, 1) + down / 2, EDGE.lightened(0.2F), 2);
        for (int i = 0; i < PLANKS; ++i) {
            const double start = 1.0 * i / PLANKS, end = 1.0 * (i + 1) / PLANKS;
            quad(deck_corner(start, -1), deck_corner(end, -1), deck_corner(end, 1), deck_corner(start, 1),
                 i % 2 ? DARK_TIMBER : TIMBER);
            line(deck_corner(start, -1), deck_corner(start, 1), EDGE, 1.5);
        }
        line(deck_corner(0, -1), deck_corner(1, -1), TIMBER.lightened(0.4F).with_alpha(0.5F), 1.5);
    }

    void rail(double side) {
        constexpr int POSTS = 8;
        const Vec2 up{0, -0.32};
        for (int i = 0; i < POSTS; ++i) {
            const Vec2 foot = deck_corner(1.0 * i / (POSTS - 1), side);
            line(foot, foot + up, EDGE, 4);
        }
        line(deck_corner(0, side) + up, deck_corner(1, side) + up, RAIL, 4);
        const Vec2 above = up - Vec2{0, 1.5 / tile_};
        line(deck_corner(0, side) + above, deck_corner(1, side) + above, RAIL.lightened(0.35F), 1.5);
    }

    Item& item_;
    const MapLand& land_;
    const double tile_;
    const Vec2 a_, b_, along_, front_;  ///< the last one points across it, towards the viewer
    const Vec2 from_, to_;              ///< its ends on the banks
};

}  // namespace

void draw_painted_bridge(Item& item, const Bridge& bridge, const MapLand& land) {
    BridgeBuilder(item, bridge, land).build();
}
