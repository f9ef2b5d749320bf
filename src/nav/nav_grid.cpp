#include "nav/nav_grid.h"

#include <algorithm>

#include "base/clock.h"
#include "nav/taut.h"

namespace {

constexpr int AIR_MAX = 241;  ///< cells a side up to which those who fly go around obstacles
constexpr std::ptrdiff_t FRESH = 500;

}  // namespace

/// Small maps have another one for those who fly: water, rock and forest don't stop them.
struct NavGrid::Sky {
    explicit Sky(int size) : open(size + 1), decks(Terrain(size, {}, {}), open) {}

    Cells open;
    Decks decks;
    NavLayer layer{open, decks};
};

NavGrid::NavGrid(const Kingdom& kingdom) : kingdom_(kingdom) {}
NavGrid::~NavGrid() = default;

void NavGrid::begin() {
    sky_.reset(), bare_.reset(), walking_.reset();
    forest_version_ = kingdom_.forest_version();
    ground_ = std::make_unique<Ground>(kingdom_);
    walking_.reset(new NavLayer{ground_->terrain(), ground_->decks()});
    bare_.reset(new NavLayer{ground_->terrain(), ground_->decks(), false});
    if (ground_->side() <= AIR_MAX) sky_ = std::make_unique<Sky>(kingdom_.size());
    is_new_ = true;
}

void NavGrid::follow(std::int64_t now, std::optional<Vec2> home) {
    const double start = clocks::steady();
    const bool has_forest = kingdom_.forest() != nullptr;
    if (!ground_ || kingdom_.forest_version() != forest_version_ || has_forest != ground_->has_forest())
        begin();
    const Ground::News news = ground_->follow(now, home);
    const bool is_first = std::exchange(is_new_, false);
    if (news.changed.empty()) return;
    for (NavLayer* const layer : {walking_.get(), sky_ ? &sky_->layer : nullptr}) {
        if (!layer) continue;
        if (is_first)
            layer->mark_all(*ground_);
        else
            for (const CellBox& area : news.changed) layer->mark(*ground_, area);
    }
    // Marches have already gone around what stood there at first.
    if (!is_first) fresh_.insert(fresh_.end(), news.obstacles.begin(), news.obstacles.end());
    if (std::ssize(fresh_) > FRESH) fresh_.erase(fresh_.begin(), fresh_.end() - FRESH);

    const double spent = (clocks::steady() - start) * 1e6;
    stat.on_bridge += news.cut_off;
    ++stat.tick_syncs, stat.tick_sync_us += spent, stat.tick_us += spent;
}

FoundWay NavGrid::find(Vec2 from, Vec2 to, const WayOptions& options) {
    const double start = clocks::steady();
    if (!ground_) begin();
    const double end = ground_->side() - 1;
    const auto clamped = [end](Vec2 p) { return Vec2{math::clamp(p.x, 0, end), math::clamp(p.y, 0, end)}; };
    from = clamped(from), to = clamped(to);
    FoundWay way;
    if (options.flies && !sky_) {
        way.points = {from, to};
    } else {
        NavLayer& layer = options.flies ? sky_->layer : options.all ? *bare_ : *walking_;
        way = WayFinder(*ground_, layer, cells_, from, to, options).way();
    }
    const double spent = (clocks::steady() - start) * 1e6;
    ++stat.n, stat.us += spent, stat.tick_us += spent;
    stat.max_us = std::max(stat.max_us, spent);
    if (way.points.empty() && !options.exact) ++stat.fail;
    return way;
}

void NavGrid::pull(std::vector<Vec2>& way) const {
    constexpr double STEP = 0.3;
    const Cells& closed = walking_->closed;
    pull_taut(closed, way);
    if (way.size() < 3 || way.end()[-2].distance(way.back()) > STEP) return;
    // The last step is none. Without it the leg before may not touch more than it did.
    if (closed.clear(way.end()[-3], way.back()) || !closed.clear(way.end()[-3], way.end()[-2]))
        way.erase(way.end() - 2);
}

bool NavGrid::prep(double budget_ms) {
    const double end = clocks::steady() + budget_ms / 1000;
    do {
        if (!walking_->graph.prepare()) return false;
    } while (clocks::steady() < end);
    return true;
}
