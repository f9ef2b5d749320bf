#include "game/march/scouts.h"

#include "base/format.h"
#include "base/text.h"
#include "content/world.h"
#include "game/city/resources.h"
#include "game/city/sight.h"
#include "game/defence/scouting.h"
#include "game/march/arrivals.h"
#include "game/march/marches.h"
#include "game/march/position.h"
#include "game/march/targets.h"
#include "kingdom/kingdom.h"

namespace {

/// What scouts call it; "" for what they don't tell of.
std::string_view found_word(ObjectKind kind) {
    switch (kind) {
        case ObjectKind::camp:
            return "лагерь";
        case ObjectKind::roam:
            return "бродячие гоблины";
        case ObjectKind::mana:
            return "источник маны";
        case ObjectKind::node:
            return "точка ресурсов";
        case ObjectKind::ruins:
            return "руины";
        case ObjectKind::ai:
            return "город";
        case ObjectKind::boss:
            return "логово";
        case ObjectKind::shrine:
            return "святилище";
        case ObjectKind::fort:
            return "крепость";
        case ObjectKind::gate:
            return "проход";
        case ObjectKind::holy:
            return "святыня";
        case ObjectKind::player:
        case ObjectKind::flag:
        case ObjectKind::afort:
        case ObjectKind::march:
        case ObjectKind::plot:
            break;
    }
    return "";
}

}  // namespace

std::string rules::scout_found(const GameState& state, const Fog& before, const Rect& area) {
    constexpr std::size_t MOST = 4;
    std::vector<std::pair<std::string_view, int>> found;
    for (const MapObject* const object : state.kingdom->objects.in(area)) {
        const std::string_view word = found_word(object->kind);
        const int place = before.place_of(object->at());
        if (word.empty() || !obj_alive(*object) || before.is_open(place) || !state.fog.is_open(place))
            continue;
        const auto known = std::ranges::find(found, word, &std::pair<std::string_view, int>::first);
        if (known == found.end())
            found.emplace_back(word, 1);
        else
            ++known->second;
    }
    std::ranges::stable_sort(found, std::greater(), &std::pair<std::string_view, int>::second);
    found.resize(std::min(found.size(), MOST));
    std::vector<std::string> words;
    for (const auto& [word, count] : found)
        words.push_back(count > 1 ? text::filled("%s ×%d", word, count) : std::string(word));
    return text::join(words, ", ");
}

void rules::arrive_scouts(GameState& state, Id id, std::int64_t t) {
    constexpr double FARTHER = 6;  // than the player's own sight
    fog_fit(state);
    const Fog before = state.fog;
    March& march = *march_by_id(state, id);
    reveal_path(state, march);
    const Vec2 here = march_end(march);
    const double radius = data().world.scout_radius + race_bonus(state, Bonus::scout_radius) + FARTHER;
    if (state.mode != GameState::Mode::predicting) reveal(state, here, radius);
    const Rect seen = Rect::around(march.path).grown(radius + 2 * state.fog.chunk());
    const MapObject* const city = obj(state, march.target);
    start_return(state, march, t);
    if (city && city->kind == ObjectKind::ai) return scout_ai_city(state, city->id, t);
    state.stats[Counter::scout] += 1;
    // What stood behind the fog only the kingdom knows.
    if (state.mode == GameState::Mode::predicting) return;
    const std::string found = scout_found(state, before, seen);
    state.toast("Разведка: туман рассеян — " +
                (found.empty() ? "за ним пусто, ищите дальше" : "найдено: " + found));
}
