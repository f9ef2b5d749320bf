/*
 * Runs a map view frame by frame without a display and reports how long frames take, how much
 * memory the map needs and how soon a new view is complete. app(), resident() and map() build
 * their objects on first use and keep them, so the measurements share one camera, one clock and
 * one host; whoever adds marches or fights to the host clears them again. frame() moves the frozen
 * clock on, lets the program work, draws and returns the seconds. Registration order matters:
 * first_opening needs pictures not yet loaded, and wait_for_pictures() loads them for later
 * measurements.
 */
#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>
#include <malloc.h>

#include <algorithm>
#include <atomic>
#include <cstdlib>
#include <filesystem>
#include <limits>
#include <new>

#include "base/chip_picture.h"
#include "base/files.h"
#include "base/json_writer.h"
#include "base/log.h"
#include "battle/battle_sim.h"
#include "engine/app.h"
#include "engine/frames.h"
#include "engine/work_time.h"
#include "game/city/sight.h"
#include "game/new_game.h"
#include "kingdom/settled_kingdom.h"
#include "kit/sprites.h"
#include "mapview/map_view.h"
#include "nav/fight_spot.h"
#include "nav/nav_grid.h"

// The map of a kingdom with 1,500 cities and 30,000 objects. The time is ours alone: what the program does
// itself until it hands a frame to the graphics chip.

namespace {

/// What the program itself has asked for. The renderer, which here keeps the graphics chip's memory, too,
/// asks elsewhere.
std::atomic<std::size_t> memory_in_use = 0;

// Adds what the allocator really set aside, not what was asked for: delete can ask for the same
// figure again from the bare pointer, so the sum comes out even without a size stored beside each
// block.
void* counted(void* memory) {
    if (!memory) throw std::bad_alloc();
    memory_in_use += malloc_usable_size(memory);
    return memory;
}

}  // namespace

// Not inlined: GCC would warn of malloc meeting delete.
[[gnu::noinline]] void* operator new(std::size_t size) { return counted(std::malloc(size)); }
// Deleting null changes nothing: malloc_usable_size gives 0 for it and free ignores it. The size
// must be read before the block is freed.
[[gnu::noinline]] void operator delete(void* memory) noexcept {
    memory_in_use -= malloc_usable_size(memory);
    std::free(memory);
}
// The other forms of delete all end in the plain one, so a block is subtracted once whichever form
// the compiler picks. This also suits aligned blocks, since free takes what aligned_alloc returns.
void operator delete(void* memory, std::size_t /*size*/) noexcept { operator delete(memory); }
[[gnu::noinline]] void* operator new(std::size_t size, std::align_val_t alignment) {
    // aligned_alloc wants a size that is a multiple of the alignment, so the size is rounded up:
    // 100 bytes at an alignment of 64 become (100 + 63) / 64 * 64 = 128.
    const std::size_t side = std::max(sizeof(void*), static_cast<std::size_t>(alignment));
    return counted(std::aligned_alloc(side, (size + side - 1) / side * side));
}
void operator delete(void* memory, std::align_val_t /*alignment*/) noexcept { operator delete(memory); }
void operator delete(void* memory, std::size_t /*size*/, std::align_val_t /*alignment*/) noexcept {
    operator delete(memory);
}

namespace {

// In seconds. The game clock and frames::pass both move by this step, however long a frame really
// takes, so a run shows the same scenes on a slow machine as on a quick one.
constexpr double FRAME = 1 / 60.0;

/// Small: a software renderer shall not take minutes. The canvas is as large as ever, and so is our own work.
App& app() {
    // Never deleted, so the canvas outlives the map view and the items that are bound to it, and
    // nothing is torn down at exit.
    static App& one = *new App({.title = "measurements", .width = 320, .height = 180, .display = false});
    return one;
}

/// Somebody who lives there, and has seen all of it.
struct Resident {
    // The order counts: the clock stands still before a game is made on it, the kingdom is settled
    // before the grid is built from it, and the fog gets its size before the loop opens every
    // place of it. The kingdom and the grid are static, because the game goes on using them after
    // this constructor.
    Resident() {
        clock.freeze(1'700'000'000);
        new_game(game, Race::humans);
        static SettledKingdom& life = *new SettledKingdom(42, 1200, 2);
        life.settle(1500);
        static NavGrid grid(life.kingdom);
        game.settle_on(life.kingdom, grid);
        const MapObject& city = *life.kingdom.objects.of(ObjectKind::player).front();
        game.uid = city.uid;
        game.home_cell = city.at();
        rules::fog_fit(game);
        for (int place = 0; place < game.fog.size(); ++place) game.fog.open(place);
        ++game.fog_v;
    }

    // Must stay above game, which is built with a reference to it: members are initialised in the
    // order in which they are declared.
    GameClock clock;
    GameState game{clock};
};

// The data and the fonts are loaded before the Resident is made, and once for the whole run.
Resident& resident() {
    static Resident& one = []() -> Resident& {
        use_data(Data::load("data"));
        UI::fonts();
        return *new Resident;
    }();
    return one;
}

/// What the kingdom tells of others.
struct Others : MapHost {
    // The spans point straight into these vectors, so one that was handed out is void as soon as a
    // vector grows. The measurements therefore change them between frames, not during one.
    std::vector<OtherMarch> marches;
    std::vector<FightView> battles;
    std::span<const OtherMarch> others() const override { return marches; }
    std::span<const FightView> fights() const override { return battles; }
};
// The map view gets this one object when it is built. Later measurements change what is in it and
// needn't touch the view.
Others host;

// The first call brings up the player and the canvas as well. setup() is called here once;
// measurements that want a fresh view call it again themselves.
MapView& map() {
    static MapView& one = []() -> MapView& {
        Resident& player = resident();
        MapView& view = *new MapView(app().canvas, player.game, host);
        view.setup();
        return view;
    }();
    return one;
}

/// What one frame takes.
double frame() {
    // The clock is moved before frames::pass, so the work of this frame sees the new time. Two
    // parts are added up: the program's own work here, and what the canvas reports as its own
    // share of drawing.
    const double start = own_time();
    resident().clock.freeze(resident().clock.now() + FRAME);
    frames::pass(FRAME);
    const double passed = own_time() - start;
    // If the canvas drew nothing, there is no drawing to add.
    if (!app().canvas.draw(frames::now())) return passed;
    glFinish();  // so that a software renderer is not still busy when the next frame is measured
    return passed + app().canvas.cost().own_seconds;
}

// Makes the map active on every call, but waits on the first one only: exchange returns the old
// false once and true from then on. At least one frame is made before asking whether textures are
// loading, and 400 more follow so that what comes after the loading is done, too.
void wait_for_pictures() {
    map().set_active(true);
    if (static bool have_come = false; std::exchange(have_come, true)) return;
    do frame();
    while (Texture::any_loading());
    for (int i = 0; i < 400; ++i) frame();
}

void look_from(double zoom) {
    map().center_on(resident().game.home_pos());
    map().set_camera(map().lens().zoomed(map().camera(), zoom / map().camera().zoom));
}

// It comes first, since pictures are read only once.
void first_opening(benchmark::State& state) {
    // 120 frames are two seconds of game time. The result is the longest single frame among them,
    // not their sum, since one long frame is what a player notices.
    constexpr int UNTIL_ALL_IS_THERE = 120;
    for (auto _ : state) {
        map().set_active(true);
        double longest = 0;
        for (int i = 0; i < UNTIL_ALL_IS_THERE; ++i) longest = std::max(longest, frame());
        state.SetIterationTime(longest);
    }
    // The reporter looks in this label for the unit of a figure, so the unit here must be the one
    // given to Unit() below, or the name of a counter.
    state.SetLabel("<=8ms");
}
// A second iteration or repetition would find the pictures loaded already. The number given here
// goes before the five repetitions that main asks for.
BENCHMARK(first_opening)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(1)->Repetitions(1);

// Before the other journeys, since memory for items is kept for the next ones.
void flown_over(benchmark::State& state) {
    // The pictures are loaded first, so their memory is part of the starting figure and not of the
    // result.
    wait_for_pictures();
    for (auto _ : state) {
        map().set_active(false);
        map().setup();
        for (int i = 0; i < 300; ++i) frame();  // the lands' colours need memory only until they are painted
        // Taken while the map is inactive but set up, so the difference is what showing the map
        // adds.
        const std::size_t before = memory_in_use;
        map().set_active(true);
        std::size_t most = before;
        // Sweeps the whole kingdom twice. At 0.13 it stops at 12 rows of 6 places for ten frames
        // each; at 0.6 it passes 60 rows of 30 places with one frame each. The closer view shows
        // less at once and so needs the finer steps.
        for (const double zoom : {0.13, 0.6})
            for (double y = 0; y < 1200; y += zoom < 0.3 ? 100 : 20)
                for (double x = 0; x < 1200; x += zoom < 0.3 ? 200 : 40) {
                    // look_from() would go back to the home city, so the centre and the zoom are
                    // set directly.
                    map().center_on({x, y});
                    Camera camera = map().camera();
                    camera.zoom = zoom;
                    map().set_camera(camera);
                    for (int i = 0; i < (zoom < 0.3 ? 10 : 1); ++i) frame();
                    most = std::max(most, memory_in_use.load());
                }
        // The peak and not the final figure. most began at before, so this unsigned difference
        // can't fall below zero.
        state.counters["MB"] = static_cast<double>(most - before) / 1e6;
    }
    state.SetLabel("<=30MB");
}
BENCHMARK(flown_over)->Unit(benchmark::kSecond)->Iterations(1)->Repetitions(1);

// The 60 frames ahead let the view settle after the camera has moved. The counters are read once
// after the loop and describe the last frame drawn. Callers set the label, since the limits differ
// by view.
void measure_at(benchmark::State& state, double zoom) {
    wait_for_pictures();
    look_from(zoom);
    for (int i = 0; i < 60; ++i) frame();
    for (auto _ : state) state.SetIterationTime(frame());
    state.counters["draws"] = app().canvas.cost().draw_calls;
    state.counters["corners"] = app().canvas.cost().corners;
}

/// As many corners, all of them of bare sprites.
void measure_sprites(benchmark::State& state, double zoom) {
    // Looks at the same view as measure_at() to learn how many corners it has, then hides the map
    // and draws as many sprites with four corners each: 120,000 corners make 30,000 sprites.
    wait_for_pictures();
    look_from(zoom);
    for (int i = 0; i < 60; ++i) frame();
    const int count = app().canvas.cost().corners / 4;
    map().set_active(false);
    const Texture picture = UI::tex("assets/sprites/map/m_ruins.png");
    Item layer = app().canvas.add_layer(1);
    // Declared after layer, so the sprites go before the layer they hang on.
    std::vector<Item> sprites;
    for (int i = 0; i < count; ++i) {
        Item& sprite = sprites.emplace_back(&layer);
        sprite.draw_texture_rect(picture, {-8, -8, 8, 8});
        // Rows of 125, and 70 rows. Sprite 126 starts the second row, and sprite 8,751 lies on the
        // first one again, so however many there are, they stay within the same area.
        sprite.set_position({i % 125 * 12.8, i / 125 % 70 * 12.8});
    }
    for (int i = 0; auto _ : state) {
        // The layer moves to and fro by half a unit, so that every frame has a change to draw.
        layer.set_position({++i % 2 * 0.5, 0});
        app().canvas.draw(0);
        glFinish();
        state.SetIterationTime(app().canvas.cost().own_seconds);
    }
    map().set_active(true);
}

// The reporter splits the label at spaces: "<=30draws" gives the limit "<=30" for the counter
// draws, and "<=0.5ms" the one for the time.
void at_rest(benchmark::State& state) {
    measure_at(state, 0.6);
    state.SetLabel("<=0.5ms <=30draws");
}
BENCHMARK(at_rest)->UseManualTime()->Unit(benchmark::kMillisecond);
// Found by its name: the reporter adds "_baseline" to at_rest and shows this figure in the same
// line.
void at_rest_baseline(benchmark::State& state) { measure_sprites(state, 0.6); }
BENCHMARK(at_rest_baseline)->UseManualTime()->Unit(benchmark::kMillisecond);

void widest_land(benchmark::State& state) {
    measure_at(state, 0.1201);
    state.SetLabel("<=2ms <=120000corners");
}
BENCHMARK(widest_land)->UseManualTime()->Unit(benchmark::kMillisecond);
// Must use the zoom of widest_land, since the number of sprites is taken from that view.
void widest_land_baseline(benchmark::State& state) { measure_sprites(state, 0.1201); }
BENCHMARK(widest_land_baseline)->UseManualTime()->Unit(benchmark::kMillisecond);

// A zoom of 0 makes the factor in look_from() 0 as well, and the lens decides what comes of it. It
// has no baseline, so the reporter prints "-" there.
void whole_kingdom(benchmark::State& state) {
    measure_at(state, 0);
    state.SetLabel("<=2ms");
}
BENCHMARK(whole_kingdom)->UseManualTime()->Unit(benchmark::kMillisecond);

/// The longest frame of a journey. It is made several times: what the rest of the machine disturbs is never
/// the same frame.
template <class Journey>
void measure_longest(benchmark::State& state, int frames, Journey journey) {
    // Keeps the least time of each frame over the four journeys, then reports the largest of
    // these. A frame that took 3, 9, 3 and 3 ms counts as 3; one that is slow every time stays
    // slow. frames must be above zero, or there is no largest.
    constexpr int TIMES = 4;
    wait_for_pictures();
    for (auto _ : state) {
        std::vector<double> quickest(static_cast<std::size_t>(frames), std::numeric_limits<double>::max());
        for (int time = 0; time < TIMES; ++time) {
            // Each journey starts from a new setup, the same place and 300 unmeasured frames, so
            // that frame i shows the same thing every time and its times can be compared.
            map().setup();
            look_from(0.6);
            for (int i = 0; i < 300; ++i) frame();
            for (int i = 0; i < frames; ++i) {
                // The journey moves the camera before frame() starts its clock, so its own sums
                // aren't counted.
                journey(i);
                double& least = quickest[static_cast<std::size_t>(i)];
                least = std::min(least, frame());
            }
        }
        state.SetIterationTime(std::ranges::max(quickest));
    }
    state.SetLabel("<=4ms");
}

// Over 240 frames the drag adds up to 6,000 by 2,880, so new land keeps coming into view.
void pan(benchmark::State& state) {
    measure_longest(state, 240, [](int) {
        map().set_camera(map().lens().dragged(map().camera(), {-25, -12}));
    });
}
// One iteration is enough: it already holds four journeys of 300 + 240 frames.
BENCHMARK(pan)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(1);

/// Painted ground as large as the real one. What it shows doesn't matter here.
class PaintedSet {
  public:
    // mkdtemp writes the real name over the six X's in the string itself, so folder must end in
    // them and is right only after this call.
    PaintedSet() : folder(std::filesystem::temp_directory_path() / "painted.XXXXXX") {
        if (!mkdtemp(folder.data())) throw std::bad_alloc();
        const Kingdom& kingdom = *resident().game.kingdom;
        const Geography marks = geography::of(kingdom.terrain());
        // The marks, the forest's digest, the seed and the size come from the kingdom on the map,
        // so that the painted set describes that very land.
        land_.geo = marks.geo, land_.geo_shape = marks.geo_shape, land_.geo_v = marks.geo_v;
        land_.fmask = kingdom.forest()->digest;
        land_.seed = kingdom.seed(), land_.size = kingdom.size();
        using Kind = ChipPicture::Kind;
        add("overview", Kind::blocks, 4096);
        add("splat_macro", Kind::blocks, 4096);
        add("splat_weights", Kind::plain, 1200);
        add("splat_detail", Kind::plain, 1024);
        add("splat_var", Kind::grey, 512);
        add("t_0_0", Kind::clear_blocks, PaintedLand::TILE_PIXELS);
        const std::string first = folder + "/t_0_0.ctex";
        // A copy, because the loop adds entries to the container it comes from.
        const PaintedLand::File weight = *land_.files.find("t_0_0.ctex");
        // One tile is written and the others are hard links to it, so the set has its full number
        // of files but takes the disk space of one. n starts at 1, as t_0_0 exists; n = TILES
        // gives t_0_1.
        for (int n = 1; n < TILES * TILES; ++n) {
            const std::string name = fmt::format("t_{}_{}.ctex", n % TILES, n / TILES);
            std::filesystem::create_hard_link(first, folder + '/' + name);
            land_.files[name] = weight;
        }
        // Written last, when land_ lists all the files that add() and the loop have entered.
        files::replace(folder + "/manifest.json", json::text(land_));
    }
    ~PaintedSet() { std::filesystem::remove_all(folder); }

    std::string folder;

  private:
    static constexpr int TILES = 1200 / PaintedLand::TILE;

    // Writes one picture with all its smaller sizes and enters its weight under the file name. The
    // bytes follow a fixed formula: they stay 0 up to i = 63 and become 1 at 64, since 64 * 64 /
    // 4093 is 1, so each run gets the same files.
    void add(const std::string& name, ChipPicture::Kind kind, int side) {
        ChipPicture picture{kind, side, side, ChipPicture::all_sizes(side, side), {}};
        picture.bytes.resize(picture.weight());
        for (std::size_t i = 0; i < picture.bytes.size(); ++i)
            picture.bytes[i] = static_cast<char>(i * i / 4093);
        files::replace(folder + '/' + name + ".ctex", picture.pack());
        land_.files[name + ".ctex"].chip = picture.weight();
    }

    PaintedLand land_;
};

/// Its tiles arrive on the way.
void painted_pan(benchmark::State& state) {
    // The folder is named before measure_longest() sets the map up. Afterwards the name is cleared
    // and the map set up again while the set still exists, since its destructor deletes the files.
    const PaintedSet set;
    LandPaint::tried = set.folder;
    measure_longest(state, 120, [](int) {
        map().set_camera(map().lens().dragged(map().camera(), {-25, -12}));
    });
    LandPaint::tried.clear();
    map().setup();
}
BENCHMARK(painted_pan)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(1);

void pinch(benchmark::State& state) {
    // share climbs from 0 at frame 0 to 1 at frame 30 and is back at 0 at frame 60; the last ten
    // frames hold still and catch work that comes late. Logarithms make every step the same
    // factor: between 1.6 and a least zoom of 0.1, halfway is 0.4.
    measure_longest(state, 70, [](int i) {
        if (i >= 60) return;
        const double share = 1 - std::abs(i - 30) / 30.0;
        look_from(std::exp(math::lerp(std::log(1.6), std::log(map().lens().min_zoom()), share)));
    });
}
BENCHMARK(pinch)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(1);

void jump(benchmark::State& state) {
    // Goes to the mirror image of home: from (300, 500) to (900, 700). The 19 frames after it are
    // measured too, since what the new place needs may come later than the jump.
    measure_longest(state, 20, [](int i) {
        if (i == 0) map().look_at_cell(Vec2{1200, 1200} - resident().game.home_pos());
    });
}
BENCHMARK(jump)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(1);

/// What is drawn while nothing moves by itself.
int still_corners() {
    // With the map's clock held at 0 and the player's clock not moved, a change in the number of
    // corners comes from parts that have arrived, not from movement.
    map().set_clock(0);
    frames::pass(FRAME);
    app().canvas.draw(frames::now());
    return app().canvas.cost().corners;
}

/// After how many frames all is there that a new view shows once it has had its time.
int frames_until_complete() {
    // Call it right after the camera has moved. It counts corners for 60 frames, then builds the
    // same view anew and gives it 400 frames to learn the full number.
    constexpr int ENOUGH = 60, FOR_A_NEW_VIEW = 400;
    std::vector<int> corners;
    for (int i = 0; i < ENOUGH; ++i) corners.push_back(still_corners());
    const Camera camera = map().camera();
    map().setup();
    map().set_camera(camera);
    int all = 0;
    for (int i = 0; i < FOR_A_NEW_VIEW; ++i) all = still_corners();
    // Searches from the back for the last frame that differed. With counts 10, 20, 30, 30 and a
    // full 30 that is the second, so the answer is 3. If none differed it is 1; if the 60th still
    // did, 61.
    const auto last_without =
        std::find_if(corners.rbegin(), corners.rend(), [all](int count) { return count != all; });
    return static_cast<int>(corners.rend() - last_without) + 1;
}

/// The widest view of the land, after a pinch and after a jump to the other end of the kingdom.
void arrival(benchmark::State& state) {
    wait_for_pictures();
    for (auto _ : state) {
        // The jump starts from the view that the first count left complete. The slower of the two
        // arrivals is reported.
        map().setup();
        for (int i = 0; i < 300; ++i) frame();
        look_from(0.1201);
        const int after_pinch = frames_until_complete();
        map().look_at_cell(Vec2{1200, 1200} - resident().game.home_pos());
        state.counters["frames"] = std::max(after_pinch, frames_until_complete());
    }
    state.SetLabel("<=10frames");
}
BENCHMARK(arrival)->Unit(benchmark::kSecond)->Iterations(1);

// Armies and their fights.

/// Some that walk through what is seen, and come from everywhere.
void send_others(int count) {
    // Ten in a row around home, each heading another way. They left 10 seconds ago and arrive in
    // 3,000, which is 180,000 frames, so they keep walking while they are measured.
    const Vec2 home = resident().game.home_pos();
    const auto now = static_cast<std::int64_t>(resident().clock.now());
    for (int i = 0; i < count; ++i) {
        const Vec2 way = Vec2::at_angle(i * 0.7) * 12,
                   start = home + Vec2{i % 10 * 4.0 - 18, i / 10 * 2.5 - 11};
        const std::string number = std::to_string(i);
        host.marches.push_back({.uid = Id("u" + number),
                                .id = Id("m" + number),
                                .race = RACE_KEYS[static_cast<std::size_t>(i) % RACE_KEYS.size()],
                                .name = "Правитель " + number,
                                .tag = "ЛИС",
                                .count = 1000 + i,
                                .from = start,
                                .to = start + way,
                                .path = {start, start + way},
                                .start = now - 10,
                                .arrive = now + 3000});
    }
}

// The marches are there before the settling frames of measure_at(), so their first appearance
// isn't counted. They are cleared each time, since the library may call this function again to
// find its number of iterations.
void a_hundred_marches(benchmark::State& state) {
    send_others(100);
    measure_at(state, 0.6);
    host.marches.clear();
    state.SetLabel("<=1ms");
}
BENCHMARK(a_hundred_marches)->UseManualTime()->Unit(benchmark::kMillisecond);

// Each squad gets both kinds of troops, so the force has 2 * soldiers * squads in all.
BattleForce force(double soldiers, int squads) {
    BattleForce force;
    for (int squad = 0; squad < squads; ++squad)
        for (BattleGroup& group :
             npc_groups({{{TroopType::infantry, 1}, soldiers}, {{TroopType::archer, 1}, soldiers}})) {
            group.squad = squad;
            force.groups.push_back(std::move(group));
        }
    return force;
}

FightView battle(Vec2 at, int squads, bool at_wall) {
    FightView fight;
    // Fills only the Replay part of the fight; the rest is set below. The enemy's single squad is
    // as strong as all of ours: five squads of 800 of each kind meet one of 4,000. The fixed seed
    // gives the same fight each time.
    static_cast<Replay&>(fight) = replay_of(
        BattleSim::fight(force(800, squads), force(800.0 * squads, 1), {.max_t = 60, .seed = 3}), SideKey::a);
    fight.uid = "u2";
    fight.name = "Мира";
    fight.race = Race::elves;
    fight.enemy = {.kind = at_wall ? ObjectKind::player : ObjectKind::camp, .name = "Лагерь", .level = 3};
    fight.pos = at;
    const std::vector<Vec2> dirs = fight_spot::fan_dirs({-1, 0}, squads);
    for (int squad = 0; squad < squads; ++squad)
        fight.slots.push_back({.squad = squad, .dir = dirs[static_cast<std::size_t>(squad)]});
    // Already five seconds old, so the map has to show it in full course.
    fight.start = resident().clock.now() - 5;
    if (at_wall) fight.outer = SideKey::b;
    return fight;
}

// One fight is at the home city's wall, and the two on the right have five squads each: 14 squads
// altogether.
void six_fights(benchmark::State& state) {
    const Vec2 home = resident().game.home_pos();
    const Vec2 places[] = {{}, {12, -6}, {12, 6}, {-12, -6}, {-12, 6}, {0, -8}};
    for (int i = 0; i < 6; ++i)
        host.battles.push_back(battle(home + places[i], i == 1 || i == 2 ? 5 : 1, i == 0));
    measure_at(state, 0.6);
    host.battles.clear();
    state.SetLabel("<=1ms <=30draws");
}
BENCHMARK(six_fights)->UseManualTime()->Unit(benchmark::kMillisecond);

// The 60 frames let the last fight vanish first. The battle is worked out before frame() starts
// its clock, so the time is that of showing it, not of fighting it.
void first_frame_of_a_fight(benchmark::State& state) {
    wait_for_pictures();
    look_from(1);
    const Vec2 place = resident().game.home_pos() + Vec2{6, 4};
    for (auto _ : state) {
        for (int i = 0; i < 60; ++i) frame();
        host.battles.push_back(battle(place, 1, false));
        state.SetIterationTime(frame());
        host.battles.clear();
    }
    state.SetLabel("<=4ms");
}
BENCHMARK(first_frame_of_a_fight)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(5);

void dry_place(benchmark::State& state) {
    const Vec2 home = resident().game.home_pos();
    const std::vector<FightSlot> slots{{.dir = {-1, 0}}};
    // x moves on by 0.37 each time and FieldPlaces is built anew, so no answer can be taken from
    // the one before.
    for (double x = 0; auto _ : state) {
        FieldPlaces places(*map().shown_land());
        benchmark::DoNotOptimize(places.of(home + Vec2{x += 0.37, 6}, slots, 2.6));
    }
    state.SetLabel("<=1ms");
}
BENCHMARK(dry_place)->Unit(benchmark::kMillisecond);

}  // namespace
