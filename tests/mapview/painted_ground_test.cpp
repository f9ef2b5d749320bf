#include <gtest/gtest.h>

#include "base/chip_picture.h"
#include "base/digest.h"
#include "base/files.h"
#include "base/json_writer.h"
#include "engine/frames.h"
#include "game/city/sight.h"
#include "game/new_game.h"
#include "kit/sprites.h"
#include "mapview/map_view.h"
#include "mapview/pictures.h"
#include "nav/nav_grid.h"
#include "tests/base/deadline.h"
#include "tests/base/temporary_folder.h"
#include "tests/engine/stage.h"
#include "wire/server.h"

namespace {

/// A kingdom whose ground is green from near and red from afar, with a blue tile in its middle.
class PaintedGround : public testing::Test {
  protected:
    static constexpr int MIDDLE = 3;  // the tile's number in both directions

    static void SetUpTestSuite() {
        use_data(Data::load("data"));
        UI::fonts();
        stage_window().resize(480, 270);
    }
    static void TearDownTestSuite() { stage_window().resize(1600, 900); }

    explicit PaintedGround(int side = 240) : kingdom(7, side, 2) {
        new_game(game, Race::humans);
        game.settle_on(kingdom, grid);
        game.home_cell = Vec2{10, 10};
        rules::reveal(game, {140, 140}, 90);
        stage().set_mask(~MapLayers::TEXTS);

        const Geography marks = geography::of(kingdom.terrain());
        land.geo = marks.geo, land.geo_shape = marks.geo_shape, land.geo_v = marks.geo_v;
        if (kingdom.forest()) land.fmask = kingdom.forest()->digest;
        land.seed = kingdom.seed(), land.size = kingdom.size();
        add("overview", RED);
        add("splat_macro", GREEN);
        add("splat_weights", {1, 0, 0, 0});
        add("splat_detail", {0.5F, 0.5F, 0.5F, 0.5F});
        add("splat_var", {0.5F, 0.5F, 0.5F, 1});
        add("t_3_3", BLUE);
        write();
        LandPaint::tried = folder.path;
    }
    ~PaintedGround() override {
        LandPaint::tried.clear();
        stage().set_mask(~0U);
    }

    void add(const std::string& name, const Colour& colour) { add(name, colour, colour); }
    void add(const std::string& name, const Colour& colour, const Colour& edge) {
        constexpr int SIDE = 8;
        std::string bytes;
        for (int i = 0; i < SIDE * SIDE; ++i) {
            const int x = i % SIDE, y = i / SIDE;
            const bool is_inside = std::min(x, y) > 0 && std::max(x, y) < SIDE - 1;
            const Pixel pixel = (is_inside ? colour : edge).pixel();
            for (const std::uint8_t part : {pixel.r, pixel.g, pixel.b, pixel.a})
                bytes += static_cast<char>(part);
        }
        const ChipPicture picture{ChipPicture::Kind::plain, SIDE, SIDE, 1, bytes};
        const std::string file = picture.pack();
        files::replace(folder.path + '/' + name + ".ctex", file);
        land.files[name + ".ctex"] = {file.size(), digest::hex(digest::md5(file)), picture.weight()};
    }
    void write() { files::replace(folder.path + "/manifest.json", json::text(land)); }

    /// All of these tiles, in the middle row, is one tree that stands at this height.
    void plant(std::initializer_list<int> columns, int foot) {
        const int count = kingdom.size() / PaintedLand::TILE;
        std::vector<std::vector<land_cover::Run>> tiles(static_cast<std::size_t>(count * count));
        for (const int column : columns)
            for (int strip = 0; strip < land_cover::STRIPS; ++strip)
                tiles[static_cast<std::size_t>(MIDDLE * count + column)].push_back(
                    {static_cast<std::int16_t>(strip * land_cover::STRIP), 0, PaintedLand::TILE_PIXELS,
                     static_cast<std::int16_t>(foot)});
        files::replace(folder.path + "/occ.bin", land_cover::write(count, count, tiles));
    }

    static OtherMarch army_at(Vec2 cell) {
        return {.uid = "u2",
                .id = "m2",
                .phase = MarchPhase::idle,
                .race = Race::humans,
                .count = 800,
                .from = cell,
                .to = cell};
    }

    void look_at(Vec2 cell, double zoom) {
        view.emplace(stage(), game, host);
        view->setup();
        view->set_active(true);
        view->center_on(cell);
        view->set_camera(view->lens().zoomed(view->camera(), zoom / view->camera().zoom));
        frames::pass(0.02);
    }
    /// What the map shows of a cell where nothing stands.
    Pixel seen(Vec2 cell, double zoom) {
        look_at(cell, zoom);
        view->ground_paint().finish();
        return seen(cell);
    }
    Pixel seen(Vec2 cell) {
        for (int i = 0; i < 3; ++i) frames::pass(0.02);
        return drawn(cell);
    }
    Pixel drawn(Vec2 cell) {
        stage().draw(100);
        const Vec2 at = view->to_canvas(cell) * stage().scale();
        return stage().picture().at(static_cast<int>(at.x), static_cast<int>(at.y));
    }

    const TemporaryFolder folder;
    PaintedLand land;
    Kingdom kingdom;
    NavGrid grid{kingdom};
    GameClock clock;
    GameState game{clock};
    struct Host : MapHost {
        PaintCache* cache = nullptr;
        std::vector<OtherMarch> marches;
        PaintCache* painted_land() override { return cache; }
        std::span<const OtherMarch> others() const override { return marches; }
    } host;
    std::optional<MapView> view;
};

/// Clouds and light change a colour, but not which one it is.
char main_part(Pixel p) { return p.r > p.g && p.r > p.b ? 'r' : p.g > p.b ? 'g' : 'b'; }

TEST_F(PaintedGround, shows_grain_and_tiles_from_near_and_one_picture_from_afar) {
    const double tile = PaintedLand::TILE;
    const Vec2 inside = Vec2{MIDDLE + 0.5, MIDDLE + 0.5} * tile,
               beside = Vec2{MIDDLE + 1.5, MIDDLE + 0.5} * tile;
    EXPECT_EQ(main_part(seen(inside, 1)), 'b');
    EXPECT_EQ(main_part(seen(beside, 1)), 'g');
    EXPECT_EQ(main_part(seen(beside, 0.2)), 'r');
}

TEST_F(PaintedGround, is_never_bare_while_the_player_comes_nearer) {
    const Vec2 inside = Vec2{MIDDLE + 0.5, MIDDLE + 0.5} * PaintedLand::TILE;
    EXPECT_EQ(main_part(seen(inside, 0.2)), 'r');
    view->set_zoom_level(1);
    while (view->camera().zoom < 0.4) {
        frames::pass(0.06);  // so that one frame shows the far view, and the next one only the near ground
        EXPECT_NE(main_part(drawn(inside)), 'g') << view->camera().zoom;
    }
    EXPECT_EQ(main_part(seen(inside, 0.29)), 'b') << "nor where he stays";
}

TEST_F(PaintedGround, leaves_the_rim_of_a_tile_to_its_neighbours) {
    add("t_3_3", BLUE, RED);
    land.rim = 1;
    write();
    const Vec2 corner = Vec2{MIDDLE, MIDDLE} * PaintedLand::TILE;
    EXPECT_EQ(main_part(seen(corner + Vec2{4, 4}, 1)), 'b');
    EXPECT_EQ(main_part(seen(corner - Vec2{1, 1}, 1)), 'g');
}

TEST_F(PaintedGround, has_from_afar_what_is_built_on_it) {
    const Terrain& terrain = kingdom.terrain();
    const auto is_built = [](Pixel p) { return 2 * p.g > p.r; };  // the ground is all red
    while (!map_pictures::ready()) frames::pass(0.02);
    EXPECT_TRUE(is_built(seen(terrain.rivers().back().bridges.at(0).p, 0.2)));
    EXPECT_FALSE(is_built(seen(terrain.zones.center, 0.2)));
    const Picture picture = stage().picture();
    const WaterLine& wall = *std::ranges::find_if(terrain.ridges(), &WaterLine::wall);
    const auto rocks = std::ranges::count_if(wall.points, [&](Vec2 place) {
        const Vec2 at = view->to_canvas(place) * stage().scale();
        return is_built(picture.at(static_cast<int>(at.x), static_cast<int>(at.y)));
    });
    EXPECT_GT(rocks, std::ssize(wall.points) / 2);
}

TEST_F(PaintedGround, is_not_taken_from_a_set_for_another_land) {
    land.fmask = "0123456789ab";
    write();
    const Vec2 inside = Vec2{MIDDLE + 0.5, MIDDLE + 0.5} * PaintedLand::TILE;
    EXPECT_NE(main_part(seen(inside, 1)), 'b');
    EXPECT_EQ(view->ground_paint().set(), nullptr);
}

TEST_F(PaintedGround, hides_who_stands_behind_its_trees) {
    const Vec2 inside = Vec2{MIDDLE + 0.5, MIDDLE + 0.5} * PaintedLand::TILE;
    host.marches.push_back(army_at(inside));
    const auto sees_somebody = [&](int foot) {
        plant({MIDDLE}, foot);
        seen(inside, 1);
        for (const double up : {0.2, 0.4, 0.6, 0.8, 1.0, 1.2})
            for (const double aside : {-0.6, -0.3, 0.0, 0.3, 0.6})
                if (main_part(seen(inside + Vec2{aside, -up})) != 'b') return true;
        return false;
    };
    constexpr int ARMY = PaintedLand::TILE_PIXELS / 2;
    EXPECT_TRUE(sees_somebody(ARMY - 100)) << "the tree stands behind the army";
    EXPECT_FALSE(sees_somebody(ARMY + 100));
}

TEST_F(PaintedGround, leaves_gates_to_the_map_that_nothing_could_cover) {
    const auto& lines = kingdom.terrain().ridges();
    const Bridge& gate =
        *std::ranges::find_if(lines.front().bridges, [](const Bridge& b) { return !!b.kind; });
    land.gates_in_ground = {gate.p};
    write();
    seen({140, 140}, 1);
    ASSERT_NE(view->ground_paint().set(), nullptr);
    EXPECT_FALSE(view->ground_paint().set()->has_gate(gate));
}

/// So large that what stands there is seen from where the ground is one picture.
class WidePaintedGround : public PaintedGround {
  protected:
    WidePaintedGround() : PaintedGround(600) {}
};

TEST_F(WidePaintedGround, leaves_no_trees_behind_when_the_player_looks_from_afar) {
    // One of its two tiles is still missing.
    const Vec2 edge = Vec2{MIDDLE + 1.0, MIDDLE + 0.5} * PaintedLand::TILE;
    MapObject camp{.id = "camp", .kind = ObjectKind::camp, .sub = "goblin_1", .level = 1};
    camp.put_at(edge);
    kingdom.objects.put(std::move(camp));
    plant({MIDDLE, MIDDLE + 1}, PaintedLand::TILE_PIXELS);
    host.marches.push_back(army_at(edge + Vec2{0, 4}));
    while (!map_pictures::ready()) frames::pass(0.02);
    seen(edge, 1);
    ASSERT_GT(view->trials().cover_pieces, 0);
    view->set_camera(view->lens().zoomed(view->camera(), 0.2));
    for (double aside = 0.2; aside < 3; aside += 0.2)
        EXPECT_NE(main_part(seen(edge - Vec2{aside, 0})), 'b') << aside;
    view->trials().cover_pieces = 0;
    frames::pass(0.02);
    EXPECT_EQ(view->trials().cover_pieces, 0) << "before the army";
}

/// The ground of a large one lies on a server.
class LargePaintedGround : public PaintedGround {
  protected:
    LargePaintedGround() : PaintedGround(600) { LandPaint::tried.clear(); }
};

TEST_F(LargePaintedGround, comes_while_the_player_looks) {
    const TemporaryFolder phone;
    PaintCache cache({.folder = phone.path + '/', .pause = 0.01});
    host.cache = &cache;
    Wire wire;
    bool is_up = false;
    const Server server(wire, {}, [&](HttpRequest request) -> Task<HttpAnswer> {
        co_return is_up ? HttpAnswer{.file = folder.path + request.path} : HttpAnswer{503};
    });
    cache.open(land.geo, "http://127.0.0.1:" + std::to_string(server.port()));
    const auto pass = [&] {
        wire.wait(0.002);
        cache.pass();
        frames::pass(0.02);
    };
    const Vec2 inside = Vec2{MIDDLE + 0.5, MIDDLE + 0.5} * PaintedLand::TILE;
    const auto is_painted = [&] {
        const Pixel p = seen(inside);
        return p.b > 2 * std::max(p.r, p.g);
    };
    look_at(inside, 1);
    for (int i = 0; i < 20; ++i) pass();
    EXPECT_FALSE(is_painted()) << "without a server, the plain land";

    is_up = true;
    for (const Deadline end; !is_painted() && !end.is_over();) pass();
    EXPECT_TRUE(is_painted());
    const PaintCache::Progress all = view->ground_paint().progress();
    EXPECT_EQ(all.have, all.wanted);
    EXPECT_EQ(PaintProgress::text(all), "");
    EXPECT_EQ(PaintProgress::text({2, 30, true}),
              "Земля карты: 2 из 30 · мало места на телефоне — освободите память");
}

TEST_F(LargePaintedGround, can_be_tried_out_from_a_folder_of_plain_pictures) {
    const TemporaryFolder stand;
    files::make_folders(stand.path + "/decor");
    const auto save = [&](const std::string& name, const Colour& colour) {
        Picture(8, 8, colour.pixel()).save_png(stand.path + '/' + name);
    };
    save("overview.webp", RED);
    save("macro.png", GREEN);
    save("weights.png", {1, 0, 0, 0});
    save("d_pack.png", {0.5F, 0.5F, 0.5F, 0.5F});
    save("d_var.png", {0.5F, 0.5F, 0.5F, 1});
    save("decor/t_3_3.png", BLUE);
    files::replace(stand.path + "/splat.json", R"({"decor":["3_3"],"exact":true})");
    const Vec2 inside = Vec2{MIDDLE + 0.5, MIDDLE + 0.5} * PaintedLand::TILE;
    look_at(inside, 1);
    for (const bool has_scenery : {true, false}) {
        view->trials().stand = SplatStand{.folder = stand.path, .has_scenery = has_scenery};
        view->renew();
        seen(inside);
        view->ground_paint().finish();
        EXPECT_EQ(main_part(seen(inside)), has_scenery ? 'b' : 'g');
    }
}

}  // namespace
