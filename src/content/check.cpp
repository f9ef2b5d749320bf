/*
 * Runs each area's rules over the loaded tables and turns every reported place into a problem.
 */
#include "content/check.h"

#include "content/data.h"

namespace content {

std::vector<Problem> check(const Data& data) {
    std::vector<Problem> problems;
    for (const auto& rules : {CITY_RULES, HERO_RULES, WORLD_RULES, GAME_RULES, REWARD_RULES})
        for (const Rule& rule : rules) {
            // Fresh for each rule, or earlier places would be repeated under the next demand.
            Places places;
            rule.test(data, places);
            for (const std::string& place : places.found())
                problems.push_back({rule.file, place, rule.demand});
        }
    return problems;
}

}  // namespace content
