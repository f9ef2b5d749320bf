#include "base/profile.h"
#include "base/text.h"
#include "engine/frames.h"
#include "engine/gpu_time.h"
#include "engine/graphics_memory.h"
#include "kingdom/kingdom.h"
#include "screens/dev/player.h"
#include "screens/dev/words/deeds.h"
#include "screens/dev/words/lines.h"

// Lines that go on until the client ends.

namespace {

using dev::Player;
using dev::tell;
using dev::yes;

const char* screen_name(Player& player) { return player.screen.parts().outlook.on_map() ? "map" : "city"; }

bool replays_wall_fight(Player& player) {
    const auto replay = player.screen.map_view().replay();
    if (!replay) return false;
    const auto& reports = player.game().reports;
    const auto report = std::ranges::find(reports, replay->report, &Report::id);
    return report != reports.end() && report->kind == ReportKind::defense;
}

void tell_moment(Player& player, std::string_view event, double moved_at) {
    constexpr double VORTEX_LASTS = 3;
    const GameState& game = player.game();
    const Vec2 home = game.has_game() ? game.home_pos() : Vec2();
    const MapView& map = player.screen.map_view();
    const Vec2 camera = map.shown_land() ? map.seen_cells().center() : Vec2();
    std::string fire;
    if (Control* const banner = player.seen("fire_banner"))
        for (const Label* const label : banner->all<Label>())
            fire += (fire.empty() ? "" : " ") + label->text();
    const auto whole = [](double value) { return math::to_int(math::round(value)); };
    tell("MOVETRACE %s screen=%s home=%d,%d cam=%d,%d vortex=%s fire=%s", event, screen_name(player),
         whole(home.x), whole(home.y), whole(camera.x), whole(camera.y),
         yes(frames::now() < moved_at + VORTEX_LASTS), fire.empty() ? "-" : fire);
}

/// What happens in a frame is told at its end.
class MoveTrace {
  public:
    explicit MoveTrace(Player& player) : player_(player) {
        Net& net = player.screen.parts().net;
        heard_[0] = net.entered.connect([this] { news_.emplace_back("entered"); });
        heard_[1] = net.city_moved.connect([this](Vec2 from) {
            moved_at_ = frames::now();
            news_.push_back(
                text::filled("city_moved from=(%d,%d)", math::to_int(from.x), math::to_int(from.y)));
        });
    }

    void tell(std::string_view event) { tell_moment(player_, event, moved_at_); }
    void tell_news() {
        for (const std::string& event : std::exchange(news_, {})) tell(event);
    }

  private:
    Player& player_;
    double moved_at_ = -1e9;
    std::vector<std::string> news_;
    Connection heard_[2];
};

/// Some frames, and the longest spans in them, in microseconds.
struct Spans {
    int frames = 0;
    double tree = 0, draw = 0;
    int slow = 0, slow_ticks = 0;
};

/// Time by its names, sorted.
std::string profile_text(int frames) {
    std::vector<std::string> spent;
    for (const auto& [key, us] : profile::spent)
        spent.push_back(text::filled("%s=%.2f", key, us / 1000 / std::max(1, frames)));
    std::ranges::sort(spent);
    return text::join(spent, " ");
}

/// How painted ground comes from the server, where it does.
void tell_paint(const MapView& map) {
    PaintCache* const server = map.ground_server();
    if (!server || server->url().empty()) return;
    const PaintCache::Progress progress = server->progress();
    const PaintCache::Cost cost = server->take_cost();
    tell("PAINT got=%d conns=%d step_max=%.2f frame_max=%.2f read_max=%d busy=%s", cost.files,
         cost.connections, cost.longest_step * 1000, cost.longest_frame * 1000, cost.most_bytes,
         yes(progress.have < progress.wanted));
}

void tell_performance(Player& player, const Spans& spans, double tick_max, double every) {
    constexpr double MS = 1000;
    const Canvas::Cost& cost = player.app.canvas.cost();
    const MapView& map = player.screen.map_view();
    const auto in_frame = [&](const char* what) {
        return profile::spent.get(what) / MS / std::max(1, spans.frames);
    };
    tell("FRAME tree_max=%.1f draw_max=%.1f slow=%d slow_tick=%d tick_max=%.1f", spans.tree / MS,
         spans.draw / MS, spans.slow, spans.slow_ticks, tick_max / MS);
    tell(
        "PERF scr=%s max_fps=%d battle=%s fps=%d proc=%.1f map_draw=%.1f max_draw=%.1f rcpu=%.1f rgpu=%.1f "
        "calls=%d prims=%d items=%d vram=%dM",
        screen_name(player), player.app.frames_at_most(), yes(map.battle_on_screen()),
        math::to_int(spans.frames / every), in_frame("pulse.update"), in_frame("map_view"), spans.draw / MS,
        cost.own_seconds * MS, gpu_time::last * MS, cost.draw_calls, cost.corners / 2, cost.items,
        math::to_int(dev::memory_of_pictures()));
    tell("MEM static=%dM %s nav_maps=%d", math::to_int(dev::memory_in_use()), dev::map_counters(map),
         player.game().nav ? 1 : 0);
    tell("PROF ms/кадр: %s", profile_text(spans.frames));
    tell_paint(map);
}

}  // namespace

/// Nothing of the map is kept in chunks.
std::string dev::map_counters(const MapView& map) {
    static std::size_t most = 0;
    std::size_t bytes = 0;
    int count = 0;
    for (const graphics_memory::Use& use : graphics_memory::uses())
        if (use.what.ends_with(".ctex")) ++count, bytes += use.bytes;
    most = std::max(most, bytes);
    const std::string paint =
        count > 0 ? text::filled("%d/%dM/max%dM", count, bytes >> 20, most >> 20) : "нет";
    return text::filled("chunks=0 badges=%d paint_tex=%s water_quads=%d chunk_draw=0/0ms", map.count_badges(),
                        paint, map.trials().water_pieces);
}

Task<> dev::trace_moves(Player& player) {
    MoveTrace trace(player);
    trace.tell("ready");
    for (double told = frames::now();; co_await frames::ended()) {
        trace.tell_news();
        if (frames::now() < told + 1) continue;
        told = frames::now();
        trace.tell("tick");
    }
}

Task<> dev::log_frames(Player& player) {
    constexpr double EVERY = 1;
    const WarmUp::Record& warm = WarmUp::record;
    for (;;) {
        const double start = clocks::steady(), until = frames::now() + EVERY;
        int count = 0;
        for (; frames::now() < until; ++count) co_await frames::drawn();
        const double ms = std::max(1.0, (clocks::steady() - start) * 1000);
        tell("FPS t=%.1f frames=%.1f max_fps=%d engine_fps=%d scr=%s battle=%s wall=%s warm=%d/%dus(%s)",
             frames::now(), count * 1000 / ms, player.app.frames_at_most(), math::to_int(count / EVERY),
             screen_name(player), yes(player.screen.map_view().battle_on_screen()),
             yes(replays_wall_fight(player)), warm.done, math::to_int(warm.longest * 1e6), warm.what);
    }
}

Task<> dev::log_performance(Player& player, Said said) {
    constexpr double EVERY = 2, SLOW_US = 40'000;
    if (said.is_on())
        player.screen.map_view().trials().fog_painted = [](int width, int height, bool all, double seconds) {
            tell("PERF fog_bake %d×%d %s %d мкс", width, height, all ? "целиком" : "куски",
                 math::to_int(seconds * 1e6));
        };
    player.change(profile::on, true);
    player.change(gpu_time::on, true);
    Spans spans;
    Pulse& pulse = player.screen.beats();
    double told = frames::now(), ended = clocks::steady();
    for (;;) {
        co_await frames::next();
        const double begun = clocks::steady();
        const bool ticks = pulse.tick_frame;
        co_await frames::drawn();
        const double now = clocks::steady(), own = player.app.canvas.cost().own_seconds;
        spans.tree = std::max(spans.tree, (now - begun - own) * 1e6);
        spans.draw = std::max(spans.draw, own * 1e6);
        if ((now - std::exchange(ended, now)) * 1e6 > SLOW_US) {
            ++spans.slow;
            spans.slow_ticks += ticks || pulse.tick_frame;
        }
        ++spans.frames;
        if (frames::now() < told + EVERY) continue;
        tell_performance(player, std::exchange(spans, {}), std::exchange(pulse.tick_max, 0), EVERY);
        profile::spent.clear();
        told = frames::now();
    }
}
