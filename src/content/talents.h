#pragma once

#include "content/bonuses.h"
#include "content/ids.h"
#include "content/table.h"

struct TalentNode {
    std::string name;
    std::string text;  ///< "{v}" is the bonus
    Bonus effect{};
    double per = 0;  ///< bonus for each point
    int max = 0;

    static constexpr Fields fields{
        field("name", &TalentNode::name, required), field("text", &TalentNode::text, required),
        field("effect", &TalentNode::effect, required), field("per", &TalentNode::per, required),
        field("max", &TalentNode::max, required)};
};

/// A column of the talent window. Its id is a readable word that players see.
struct TalentBranch {
    BranchId id;
    std::array<TalentNode, 5> nodes;  ///< the last one is the special node

    bool read_json(json::Reader& in) { return json::read(in, nodes); }
};

struct TalentTable {
    Table<TalentBranch> branches;
    int points_per_level = 0;
    int special_need = 0;  ///< points in a branch that open its special node
    int second_hero_town_hall = 0;

    static constexpr Fields fields{
        field("branches", &TalentTable::branches, required),
        field("points_per_level", &TalentTable::points_per_level, required),
        field("special_need", &TalentTable::special_need, required),
        field("second_hero_town_hall", &TalentTable::second_hero_town_hall, required)};
};

extern template bool json::read(json::Reader&, TalentTable&);
