#pragma once

#include "content/bonuses.h"
#include "content/effects.h"
#include "content/ids.h"

struct ActiveSkill {
    std::string name;
    std::string description;
    SkillEffect effect;

    static constexpr Fields fields{field("name", &ActiveSkill::name, required),
                                   field("description", &ActiveSkill::description, required),
                                   field("effect", &ActiveSkill::effect, required)};
};

struct PassiveBonus {
    Bonus effect{};
    double v = 0;
    std::vector<Resource> res;  ///< gathering only of these; of everything when empty

    static constexpr Fields fields{field("effect", &PassiveBonus::effect, required),
                                   field("v", &PassiveBonus::v, required), field("res", &PassiveBonus::res)};
};

struct PersonalSkill {
    std::string name;
    Bonus effect{};
    std::array<double, 5> lv{};  ///< the last one only for an awakened hero
    std::string text;

    static constexpr Fields fields{
        field("name", &PersonalSkill::name, required), field("effect", &PersonalSkill::effect, required),
        field("lv", &PersonalSkill::lv, required), field("text", &PersonalSkill::text, required)};
};

struct Hero {
    HeroId id;
    std::string name;
    Race race = Race::none;  ///< a hero without a race stands in no race's list
    Rarity rarity = Rarity::epic;
    std::string role;
    std::optional<TroopType> troop;
    std::optional<std::vector<std::string>> source;  ///< where to get the hero; present and empty: nowhere
    std::optional<int> order;
    std::vector<double> exp_curve;  ///< experience from level 1 to 2, and so on; the last one repeats
    int max_level = 0;
    std::vector<BranchId> talent_branches;
    ActiveSkill active_skill;
    std::string passive_bonus;
    std::vector<PassiveBonus> passive;
    std::optional<PersonalSkill> personal;

    bool hidden() const { return source && source->empty(); }
    /// Heroes of events and behemoths are in no chest.
    bool in_chests() const;
    /// The soldiers he leads best, by the first word of his role.
    TroopType type() const { return type_of_role(role).value_or(TroopType::infantry); }
    static std::optional<TroopType> type_of_role(std::string_view role);
    /// The first word of the name.
    std::string_view short_name() const { return std::string_view(name).substr(0, name.find(' ')); }

    static constexpr Fields fields{field("id", &Hero::id, required),
                                   field("name", &Hero::name, required),
                                   field("race", &Hero::race, required),
                                   field("rarity", &Hero::rarity),
                                   field("role", &Hero::role, required),
                                   field("troop", &Hero::troop),
                                   field("source", &Hero::source),
                                   field("order", &Hero::order),
                                   field("exp_curve", &Hero::exp_curve, required),
                                   field("max_level", &Hero::max_level, required),
                                   field("talent_branches", &Hero::talent_branches, required),
                                   field("active_skill", &Hero::active_skill, required),
                                   field("passive_bonus", &Hero::passive_bonus),
                                   field("passive", &Hero::passive, required),
                                   field("personal", &Hero::personal)};
};

struct ArtifactActive {
    std::string name;
    std::string effect;  ///< in words
    ArtifactEffect fx;

    static constexpr Fields fields{field("name", &ArtifactActive::name, required),
                                   field("effect", &ArtifactActive::effect, required),
                                   field("fx", &ArtifactActive::fx, required)};
};

/// What a worn artifact adds at level 1: "+12% защиты кавалерии", or "отряда" for all types.
struct ArtifactStat {
    std::string written;
    Bonus effect{};
    double share = 0;

    static std::optional<ArtifactStat> parse(std::string_view text);
    const std::string& text() const { return written; }
};

struct Artifact {
    ArtifactId id;
    std::string name;
    ArtifactStat stat;
    int max_level = 0;
    std::vector<double> upgrade_mana;  ///< from level 1 to 2, and so on
    ArtifactActive active;

    static constexpr Fields fields{field("id", &Artifact::id, required),
                                   field("name", &Artifact::name, required),
                                   field("stat", &Artifact::stat, required),
                                   field("max_level", &Artifact::max_level, required),
                                   field("upgrade_mana", &Artifact::upgrade_mana, required),
                                   field("active", &Artifact::active, required)};
};

struct HeroTable {
    Table<Hero> heroes;
    Table<Artifact> artifacts;

    static constexpr Fields fields{field("heroes", &HeroTable::heroes, required),
                                   field("artifacts", &HeroTable::artifacts, required)};
};

extern template bool json::read(json::Reader&, HeroTable&);
