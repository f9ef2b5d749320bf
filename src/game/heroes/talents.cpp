/*
 * Turns a hero's stored talent points, stars, personal skill and passives into bonuses, and
 * decides which talent he may learn next. Stored points are read through `node_of` and cut to the
 * node's limit, so both the bonuses and the count of used points follow the present tables,
 * whatever the record says. Learning goes through `talent_block`, which gives the reason against
 * it or an empty string. Free points are not stored: they are the points for the hero's level less
 * those in use.
 */
#include "game/heroes/talents.h"

#include "base/format.h"
#include "content/game.h"
#include "content/heroes.h"
#include "content/talents.h"
#include "game/city/buildings.h"
#include "game/heroes/heroes.h"

namespace {

/// The node that a stored point stands for, or null: talents may have left the tables.
const TalentNode* node_of(const TalentKey& key) {
    const TalentBranch* const branch = data().talents.branches.find(key.branch);
    // The index comes from a stored record, so both ends are checked before it is used.
    const bool known = branch && key.node >= 0 && key.node < std::ssize(branch->nodes);
    return known ? &branch->nodes[static_cast<std::size_t>(key.node)] : nullptr;
}

/// Calls `use(key, node, level)` for each talent that counts, with the points that count.
template <class Use>
void each_talent(const HeroRecord& hero, Use use) {
    for (const auto& [key, level] : hero.talents)
        if (const TalentNode* const node = node_of(key); node && level > 0)
            use(key, *node, std::min(level, node->max));
}

bool is_own_talent(HeroId id, const TalentKey& key) {
    const Hero* const hero = data().hero(id);
    // The node must exist in the tables and its branch must be one of the hero's.
    return hero && node_of(key) &&
           std::ranges::find(hero->talent_branches, key.branch) != hero->talent_branches.end();
}

int points_in(const HeroRecord& hero, BranchId branch) {
    int points = 0;
    each_talent(hero, [&](const TalentKey& key, const TalentNode&, int level) {
        if (key.branch == branch) points += level;
    });
    return points;
}

void add_own(HeroBonuses& bonuses, const GameState& state, const OwnHero& hero) {
    if (hero.row.troop) {
        // The first star adds nothing: at 0.05 a star, 3 stars give 0.10 to attack, defence and
        // health of his troop kind.
        const double by_stars = data().game.heroes.star_bonus * (hero.stars - 1);
        for (const Bonus bonus :
             {atk_bonus(*hero.row.troop), def_bonus(*hero.row.troop), hp_bonus(*hero.row.troop)})
            bonuses[bonus] += by_stars;
    }
    // Level 1 is at index 0. The check also guards `personal`, which is read only for a level
    // above 0.
    if (const int level = rules::personal_level(state, hero.row.id); level > 0)
        bonuses[hero.row.personal->effect] += hero.row.personal->lv[static_cast<std::size_t>(level - 1)];
    // Passives tied to certain resources stay out of the general sum; `hero_gather` counts them
    // for the resource asked about.
    for (const PassiveBonus& passive : hero.row.passive)
        if (passive.res.empty()) bonuses[passive.effect] += passive.v;
}

}  // namespace

HeroBonuses rules::hero_bonuses(const GameState& state, HeroId id) {
    HeroBonuses bonuses;
    if (const auto hero = own_hero(state, id)) {
        each_talent(hero->record, [&](const TalentKey&, const TalentNode& node, int level) {
            bonuses[node.effect] += node.per * level;
        });
        add_own(bonuses, state, *hero);
    }
    return bonuses;
}

double rules::talent(const GameState& state, HeroId id, Bonus effect) {
    return hero_bonuses(state, id)[effect];
}

double rules::hero_gather(const GameState& state, HeroId id, Resource res) {
    const auto hero = own_hero(state, id);
    // Holds only the passives that name this resource; general gathering bonuses are in
    // `hero_bonuses`, so the two can be added without counting anything twice.
    double faster = 0;
    if (hero)
        for (const PassiveBonus& passive : hero->row.passive)
            if (passive.effect == Bonus::gather && std::ranges::find(passive.res, res) != passive.res.end())
                faster += passive.v;
    return faster;
}

double rules::skill_power(const GameState& state, HeroId id) {
    const auto hero = own_hero(state, id);
    if (!hero) return 1;
    // Three factors multiply. Skill level 3 at 0.1 a level, hero level 20 and a bonus of 0.15 give
    // 1.2 * 1.2 * 1.15 = 1.656.
    return (1 + data().game.skill_level_bonus * (hero->skill - 1)) * (1 + 0.01 * hero->level) *
           (1 + talent(state, id, Bonus::skill_dmg));
}

int rules::talent_points(const GameState& state, HeroId id) {
    const auto hero = own_hero(state, id);
    return hero ? hero->level * data().talents.points_per_level : 0;
}

int rules::talent_used(const GameState& state, HeroId id) {
    int used = 0;
    // Points in nodes that have left the tables are not counted, so they are free to spend again.
    if (const HeroRecord* const hero = state.heroes.find(id))
        each_talent(*hero, [&](const TalentKey&, const TalentNode&, int level) { used += level; });
    return used;
}

int rules::talent_level(const GameState& state, HeroId id, BranchId branch, int node) {
    const HeroRecord* const hero = state.heroes.find(id);
    const TalentNode* const row = node_of({branch, node});
    // Gives 0 for a hero whom the player lacks and for an unknown node.
    return hero && row ? math::clamp(hero->talents.get({branch, node}), 0, row->max) : 0;
}

std::vector<const TalentBranch*> rules::hero_branches(HeroId id) {
    std::vector<const TalentBranch*> branches;
    if (const Hero* const hero = data().hero(id))
        for (const BranchId branch : hero->talent_branches)
            branches.push_back(&data().talents.branches.at(branch));
    return branches;
}

std::string rules::talent_block(const GameState& state, HeroId id, BranchId branch, int node) {
    // Comes first because the lookups of the branch and the node below rely on both being there.
    if (!is_own_talent(id, {branch, node})) return "У героя нет такого таланта";
    const TalentBranch& row = data().talents.branches.at(branch);
    const auto place = static_cast<std::size_t>(node);
    if (talent_level(state, id, branch, node) >= row.nodes.at(place).max) return "Изучено";
    // A hero whom the player lacks has 0 points and 0 used, so he stops here, and `heroes.at`
    // below finds a record.
    if (talent_used(state, id) >= talent_points(state, id))
        return "Нет свободных очков — очко даёт каждый уровень героя";
    // The last node of a branch asks for points in the branch as a whole, not for the node before
    // it.
    if (place + 1 == row.nodes.size()) {
        const int need = data().talents.special_need, have = points_in(state.heroes.at(id), branch);
        return have < need
                   ? text::filled("Нужно %d очков в ветке «%s» (сейчас %d)", need, branch.text(), have)
                   : "";
    }
    // One point in the node above is enough; it need not be full.
    if (node > 0 && talent_level(state, id, branch, node - 1) < 1)
        return text::filled("Сначала «%s» — таланты ветки берутся сверху вниз", row.nodes[place - 1].name);
    return "";
}

bool rules::learn_talent(GameState& state, HeroId id, BranchId branch, int node) {
    if (!talent_block(state, id, branch, node).empty()) return false;
    const int level = talent_level(state, id, branch, node);
    // The new level builds on the level that counts, not on the raw stored one.
    state.heroes[id].talents[{branch, node}] = level + 1;
    state.touch();
    return true;
}

bool rules::reset_talents(GameState& state, HeroId id) {
    HeroRecord* const hero = state.heroes.find(id);
    if (!hero) return false;
    // With the record empty, `talent_used` gives 0, so all his points are free again.
    hero->talents.clear();
    state.touch();
    return true;
}

bool rules::second_hero_open(const GameState& state) {
    return building_level(state, TOWN_HALL) >= data().talents.second_hero_town_hall;
}
