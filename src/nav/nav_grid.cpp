#include "nav/nav_grid.h"

#include <algorithm>

#include "base/clock.h"
#include "base/log.h"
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

bool NavGrid::is_current() const {
    return ground_ && kingdom_.forest_version() == forest_version_ &&
           (kingdom_.forest() != nullptr) == ground_->has_forest();
}

void NavGrid::begin() {
    sky_.reset(), bare_.reset(), walking_.reset();
    forest_version_ = kingdom_.forest_version();
    ground_ = std::make_unique<Ground>(kingdom_);
}

void NavGrid::make_layers() {
    preparing_ = 0, is_prepared_ = false;
    walking_.reset(new NavLayer{ground_->terrain(), ground_->decks()});
    bare_.reset(new NavLayer{ground_->terrain(), ground_->decks(), false});
    if (ground_->side() <= AIR_MAX) sky_ = std::make_unique<Sky>(kingdom_.size());
    for (NavLayer* const layer : {walking_.get(), sky_ ? &sky_->layer : nullptr})
        if (layer) layer->mark_all(*ground_);
}

bool NavGrid::begin_follow(std::int64_t now, std::optional<Vec2> home) {
    constexpr std::size_t OBJECTS = 8000;  // in one part
    if (walking_ && is_current()) return false;
    if (!is_current())
        begin();
    else if (!ground_->is_complete())
        ground_->follow(now, home, OBJECTS);
    else
        make_layers();
    return true;
}

void NavGrid::follow(std::int64_t now, std::optional<Vec2> home) {
    const double start = clocks::steady();
    if (!is_current()) begin();
    const Ground::News news = ground_->follow(now, home);
    if (walking_) {
        if (news.changed.empty()) return;
        for (NavLayer* const layer : {walking_.get(), sky_ ? &sky_->layer : nullptr})
            for (const CellBox& area : news.changed)
                if (layer) layer->mark(*ground_, area);
        fresh_.insert(fresh_.end(), news.obstacles.begin(), news.obstacles.end());
        if (std::ssize(fresh_) > FRESH) fresh_.erase(fresh_.begin(), fresh_.end() - FRESH);
    } else {
        make_layers();  // marches have already gone around what stood there at first
    }

    const double spent = (clocks::steady() - start) * 1e6;
    stat.on_bridge += news.cut_off;
    ++stat.tick_syncs, stat.tick_sync_us += spent, stat.tick_us += spent;
}

FoundWay NavGrid::find(Vec2 from, Vec2 to, const WayOptions& options) {
    const double start = clocks::steady();
    if (!ground_) begin();
    if (!walking_) make_layers();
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
    const double start = clocks::steady();
    double spent = 0;
    bool has_more = true;
    while (has_more && spent * 1000 < budget_ms) {
        has_more = walking_->graph.prepare();
        spent = clocks::steady() - start;
    }
    if (is_prepared_) return has_more;
    preparing_ += spent;
    is_prepared_ = !has_more;
    if (is_prepared_)
        logs::info("NavGrid: граф кусков {0}×{0}, вершин {1}, {2:.0f} мс", walking_->graph.across(),
                   count_nodes(), preparing_ * 1000);
    return has_more;
}
