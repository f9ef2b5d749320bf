#include "server/war/standings.h"

#include <algorithm>

std::vector<const war::Camp*> standings::camps(const WarState& season) {
    std::vector<const war::Camp*> list;
    for (const war::Camp& camp : war::camps()) list.push_back(&camp);
    std::ranges::stable_sort(list, std::greater(),
                             [&](const war::Camp* camp) { return season.score.get(camp->id); });
    return list;
}

std::vector<standings::Alliance> standings::alliances(const WarState& season) {
    std::vector<Alliance> list;
    for (const auto& [id, points] : season.alliance_points) {
        const war::Camp* const camp = war::camp(season.camps.get(id));
        list.push_back({id, season.tags.get(id, "?"), points, camp ? camp : &war::camps().front()});
    }
    std::ranges::stable_sort(list, std::greater(), &Alliance::points);
    return list;
}

std::vector<standings::Player> standings::players(const WarState& season, std::size_t most) {
    std::vector<Player> list;
    for (const auto& [uid, points] : season.points) list.push_back({uid, points});
    std::ranges::stable_sort(list, std::greater(), &Player::points);
    if (list.size() > most) list.resize(most);
    return list;
}

WarResult standings::result(const Realm& realm, const WarState& season) {
    constexpr std::size_t MOST = 5;
    std::vector<WarResult::Camp> by_place;
    for (const war::Camp* const camp : camps(season))
        by_place.push_back({camp->id, camp->name, season.score.get(camp->id), tags(season, camp->id)});
    std::vector<WarResult::Alliance> best;
    for (const Alliance& each : alliances(season))
        if (best.size() < MOST) best.push_back({each.tag, each.points, each.camp->id});
    std::vector<TopRow> best_players;
    for (const Player& each : players(season, MOST)) {
        const GameState* const player = realm.player(each.uid);
        best_players.push_back({.name = player ? player->pname : "?", .pts = each.points});
    }
    return {static_cast<int>(season.number) + 1, std::move(by_place), std::move(best),
            std::move(best_players)};
}

std::vector<std::string> standings::tags(const WarState& season, Id camp) {
    std::vector<std::string> tags;
    for (const auto& [alliance, sworn_to] : season.camps)
        if (sworn_to == camp) tags.push_back(season.tags.get(alliance, "?"));
    return tags;
}
