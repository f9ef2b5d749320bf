/*
 * Works out from the game state what a building has to tell, and then how much of it all buildings
 * together may show. `news_of` finds the work first, then the bubble, then the arrow, because each
 * step depends on the ones before: work holds back the collecting bubble, and work or a bubble
 * holds back the upgrade arrow. `keep_most_urgent` then needs the news of all buildings at once.
 * It only takes bubbles and arrows away and leaves the list's length and order alone.
 */
#include "screens/city/news.h"

#include <algorithm>
#include <limits>

#include "game/city/buildings.h"
#include "game/city/hospital.h"
#include "game/city/resources.h"
#include "game/city/troops.h"

namespace city {

namespace {

using Work = BuildingNews::Work;
using Bubble = BuildingNews::Bubble;
using Arrow = BuildingNews::Arrow;

constexpr std::size_t MOST_BUBBLES = 3;
constexpr double LEAST_STORED = 30, LEAST_FILL = 0.05;  ///< below, collecting isn't worth a bubble

void find_work(BuildingNews& news, const GameState& game) {
    const auto busy = [&news](Work work, const QueueEntry& entry) {
        news.work = work;
        news.time = entry;
    };
    // The first match wins: a building under construction reports that, even if it also heals,
    // researches or trains.
    if (const BuildEntry* const entry = rules::building_queue_entry(game, news.key))
        busy(Work::build, *entry);
    else if (news.key == rules::HOSPITAL && !game.heal_queue.empty())
        busy(Work::heal, game.heal_queue);
    else if (news.key == rules::ACADEMY && !game.research_queue.empty())
        busy(Work::research, game.research_queue);
    else if (const TrainEntry* const batch = rules::train_entry(game, news.key)) {
        busy(Work::train, *batch);
        news.trained = batch->key.type;
    }
}

void find_bubble(BuildingNews& news, const GameState& game) {
    if (news.level == 0) return;
    if (news.key == rules::HOSPITAL) {
        // No bubble while a healing runs, nor when nobody is wounded.
        if (!game.heal_queue.empty() || rules::troops_total(game.wounded) == 0) return;
        news.bubble = Bubble::wounded;
        // Sorts before any share of a storage, so the wounded keep their bubble however full the
        // stores are.
        news.fill = std::numeric_limits<double>::infinity();
    } else if (rules::is_production(news.key) && !news.busy()) {
        const double stored = rules::stored(game, news.key), room = rules::prod_capacity(game, news.key);
        // With room for 1000 the bubble comes at 50; with room for 400 the share would be 20, so
        // the fixed 30 counts.
        if (stored < std::max(LEAST_STORED, room * LEAST_FILL)) return;
        news.bubble = Bubble::collect;
        // The lower bound of 1 avoids a division by zero when there is no room.
        news.fill = stored / std::max(1.0, room);
    }
}

void find_arrow(BuildingNews& news, const GameState& game) {
    if (news.busy() || !rules::unlocked(game, news.key)) return;
    // An unlocked plot without work asks to be built. A standing building shows its arrow only if
    // it has no bubble and nothing blocks the upgrade.
    if (news.level == 0)
        news.arrow = Arrow::build;
    else if (news.bubble == Bubble::none && rules::upgrade_block(game, news.key).empty())
        news.arrow = Arrow::upgrade;
}

}  // namespace

BuildingNews news_of(const GameState& game, BuildingId key) {
    BuildingNews news{.key = key, .level = rules::building_level(game, key), .time = {}};
    find_work(news, game);
    find_bubble(news, game);
    find_arrow(news, game);
    return news;
}

void keep_most_urgent(std::vector<BuildingNews>& news, BuildingId guided) {
    std::vector<BuildingNews*> bubbles;
    BuildingNews* chosen = nullptr;
    // The lowest rank wins. The two special ranks are negative and so come before any level; among
    // equals the first in the list stays chosen.
    const auto rank = [guided](const BuildingNews& n) {
        return n.key == guided ? -2 : n.key == rules::TOWN_HALL ? -1 : n.level;
    };
    for (BuildingNews& n : news) {
        if (n.bubble != Bubble::none) bubbles.push_back(&n);
        if (n.arrow != Arrow::none && (!chosen || rank(n) < rank(*chosen))) chosen = &n;
    }
    // Sorts pointers, so the news keep the order that the caller's indices rely on. Equal shares
    // stay in list order, and from the fourth on bubbles are removed.
    std::ranges::stable_sort(bubbles, std::greater(), &BuildingNews::fill);
    for (std::size_t i = MOST_BUBBLES; i < bubbles.size(); ++i) bubbles[i]->bubble = Bubble::none;
    for (BuildingNews& n : news)
        if (&n != chosen) n.arrow = Arrow::none;
}

double fire_left(const GameState& game) {
    // No wall state means no fire. Otherwise an end at 100 gives 30 at time 70, and 0 rather than
    // -30 at time 130.
    return game.wall_s.empty()
               ? 0
               : std::max(0.0, static_cast<double>(game.wall_s.burns_until) - game.sys_time());
}

}  // namespace city
