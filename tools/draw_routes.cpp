/// Paints the ways of 300 marches over a map on which players have settled, and below it some places
/// enlarged:
///
///     draw_routes SEED SIDE VERSION FILE.png
///
/// In a row stand: armies that leave a wall together; a bridge; a gate; a way around a city; fights beside
/// one. Squads are light rectangles, fights red ones.

#include <fmt/core.h>

#include <charconv>
#include <exception>

#include "content/game.h"
#include "kingdom/settled_kingdom.h"
#include "kingdom_map.h"
#include "nav/fight_spot.h"
#include "nav/router.h"

namespace {

constexpr Pixel WAY{20, 20, 20, 255}, TURN{255, 0, 200, 255}, SQUAD{255, 255, 255, 90},
    FIGHT{255, 40, 40, 90};
constexpr int PANEL = 480, SCALE = 16;

class Marches {
  public:
    explicit Marches(SettledKingdom& life) : life_(life), grid_(life.kingdom) {
        grid_.follow(life.now);
        life.kingdom.test_open = true;
    }

    /// From a city to something on the map, beside those who have just left it.
    Route send(const MapObject& city, const MapObject& target) {
        const Traveller who{
            .home = city.at(), .race = city.race, .uid = city.uid, .standing = left_, .at_walls = left_};
        Router router(grid_, who, life_.now);
        const std::array free{target.id};
        Route route = router.exit_edge(router.march_route(city.at(), target.at(), free), free);
        route = router.edge_path_to(std::move(route), target);
        left_.push_back(route.points.front());
        return route;
    }
    Route walk(Vec2 from, Vec2 to) { return Router(grid_, {}, life_.now).march_route(from, to); }

    void forget_who_left() { left_.clear(); }

  private:
    SettledKingdom& life_;
    NavGrid grid_;
    std::vector<Vec2> left_;
};

void draw(KingdomMap& map, const Route& route, double width) {
    map.line(route.points, width, WAY);
    for (const Vec2 point : route.points) map.disc(point, width, TURN);
}

void draw_squad(KingdomMap& map, Vec2 at) { map.fill(data().game.kingdom.city_edge.squad.moved(at), SQUAD); }

class Sheet {
  public:
    explicit Sheet(SettledKingdom& life) : life_(life), marches_(life) {}

    Picture paint() {
        KingdomMap map(life_.kingdom);
        Random random(life_.kingdom.seed());
        const auto& cities = life_.kingdom.objects.of(ObjectKind::player);
        const auto& camps = life_.kingdom.objects.of(ObjectKind::camp);
        const auto any_of = [&random](const std::vector<const MapObject*>& list) -> const MapObject& {
            return *list[static_cast<std::size_t>(random.whole(0, static_cast<int>(list.size()) - 1))];
        };
        for (int i = 0; i < 300; ++i) {
            const MapObject& city = any_of(cities);
            draw(map, marches_.send(city, any_of(camps)), 1.5);
            marches_.forget_who_left();
        }
        add(map.picture(), 0, 0);
        paint_wall(any_of(cities));
        for (const bool gate : {false, true}) paint_crossing(gate);
        paint_city(any_of(cities));
        paint_fights(any_of(cities));
        return std::move(sheet_);
    }

  private:
    /// Some places around another one, seen enlarged.
    template <class Paint>
    void panel(Vec2 middle, Paint paint) {
        KingdomMap map(life_.kingdom, Rect::around(middle, middle).grown(PANEL / SCALE / 2), SCALE);
        paint(map);
        add(map.picture(), PANEL * panels_++, 1200);
    }

    void paint_wall(const MapObject& city) {
        panel(city.at(), [&](KingdomMap& map) {
            int sent = 0;
            for (const MapObject* target : life_.kingdom.objects.near(city.at() + Vec2{12, 0}, 8)) {
                if (target->kind != ObjectKind::camp && target->kind != ObjectKind::node) continue;
                if (++sent > 4) break;
                const Route route = marches_.send(city, *target);
                draw(map, route, 0.15);
                draw_squad(map, route.points.front()), draw_squad(map, route.points[1]);
            }
        });
        marches_.forget_who_left();
    }

    void paint_crossing(bool gate) {
        for (const WaterLine& line : life_.kingdom.terrain().lines())
            for (const Bridge& bridge : line.bridges) {
                if (bridge.kind.has_value() != gate || !life_.kingdom.terrain().is_ring()) continue;
                const Vec2 along = (bridge.b - bridge.a).normalised() * 12, aside = along.normal();
                panel(bridge.p, [&](KingdomMap& map) {
                    for (const double from : {-1.0, 0.0, 1.0})
                        for (const double to : {-1.0, 0.2, 1.0})
                            draw(
                                map,
                                marches_.walk(bridge.p - along + aside * from, bridge.p + along + aside * to),
                                0.15);
                });
                return;
            }
    }

    void paint_city(const MapObject& city) {
        panel(city.at(), [&](KingdomMap& map) {
            for (int i = 0; i < 8; ++i) {
                const Vec2 way = Vec2::at_angle(math::TAU * i / 8) * 14;
                draw(map, marches_.walk(city.at() + way, city.at() - way + way.normal() * 0.1), 0.15);
            }
        });
    }

    void paint_fights(const MapObject& city) {
        panel(city.at(), [&](KingdomMap& map) {
            for (const MapObject* target : life_.kingdom.objects.near(city.at(), 13)) {
                if (target->kind != ObjectKind::camp && target->kind != ObjectKind::mana) continue;
                const Route route = marches_.send(city, *target);
                marches_.forget_who_left();
                draw(map, route, 0.15);
                const CityEdge& edge = data().game.kingdom.city_edge;
                const Vec2 spot = route.points.back(),
                           out = (spot - target->at()).normalised() * edge.fight_off;
                map.fill(edge.fight.moved(spot + out), FIGHT);
            }
        });
    }

    void add(const Picture& part, int left, int top) {
        for (int y = 0; y < part.height(); ++y)
            for (int x = 0; x < part.width(); ++x) sheet_.at(left + x, top + y) = part.at(x, y);
    }

    SettledKingdom& life_;
    Marches marches_;
    Picture sheet_{5 * PANEL, 1200 + PANEL};
    int panels_ = 0;
};

std::optional<int> number(std::string_view text) {
    int value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(value) : std::nullopt;
}

}  // namespace

int main(int count, char** words) try {
    const auto seed = count == 5 ? number(words[1]) : std::nullopt;
    const auto side = count == 5 ? number(words[2]) : std::nullopt;
    const auto version = count == 5 ? number(words[3]) : std::nullopt;
    if (!seed || !side || !version) {
        fmt::print(stderr, "usage: draw_routes SEED SIDE VERSION FILE.png\n");
        return 2;
    }
    use_data(Data::load("data"));
    SettledKingdom life(*seed, *side, *version);
    life.settle(*side * *side / 1125);
    Sheet(life).paint().save_png(words[4]);
    return 0;
} catch (const std::exception& error) {
    fmt::print(stderr, "draw_routes: {}\n", error.what());
    return 1;
}
