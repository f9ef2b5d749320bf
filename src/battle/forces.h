#pragma once

#include "content/effects.h"
#include "content/skills.h"

// What each side brings into a battle: soldiers, heroes with their skill and cards, and artifacts. The battle
// keeps its own copies and notes in them how they fare.

/// Soldiers of one kind. Counts are reals; whoever takes troops home rounds them.
struct BattleGroup {
    std::optional<Troop> key;  ///< none: a boss, whose count is its health
    double count = 0;
    double initial = 0;                   ///< count on entering the battle, set by the battle
    double atk = 0, def = 0, hp = 1;      ///< of one soldier
    double bonus_atk = 0, bonus_def = 0;  ///< shares, 0.15 for 15 %
    double pierce = 0;                    ///< share of the target's defence that the group ignores
    int squad = 0;
    int unit = -1;  ///< place of its unit, where the battle has units

    // Whose soldiers they are. The battle hands this through to whoever asks for its result.
    Id march;                    ///< the march
    Id player;                   ///< the player
    std::optional<int> owner;    ///< an ally in a defended city, by his place among them
    std::optional<double> gone;  ///< how many an ally took along when he left a battle in the field

    static constexpr Fields fields{field("key", &BattleGroup::key, all_or_nothing),
                                   field("n", &BattleGroup::count),
                                   field("n0", &BattleGroup::initial),
                                   field("atk", &BattleGroup::atk),
                                   field("def", &BattleGroup::def),
                                   field("hp", &BattleGroup::hp),
                                   field("bonus_atk", &BattleGroup::bonus_atk, omit_empty),
                                   field("bonus_def", &BattleGroup::bonus_def, omit_empty),
                                   field("pierce", &BattleGroup::pierce, omit_empty),
                                   field("squad", &BattleGroup::squad, omit_empty),
                                   field("u", &BattleGroup::unit),
                                   field("mid", &BattleGroup::march, omit_empty),
                                   field("uid", &BattleGroup::player, omit_empty),
                                   field("owner", &BattleGroup::owner),
                                   field("gone", &BattleGroup::gone)};
};

/// A hero's skill card at its level.
struct BattleCard {
    CardId id;
    std::string name;
    int level = 1;
    Id family;
    CardType type = CardType::passive;
    CardKind kind = CardKind::atk;
    double value = 0;   ///< what the card is worth at its level
    double mult = 1.5;  ///< skill_crit
    double atk = 0;     ///< frost
    std::optional<int> seconds;
    double chance = 0;
    int every = 0;
    double below = 0;
    CardTrigger on = CardTrigger::strike;
    std::optional<Aim> target;

    // Noted by the battle.
    int casts = 0;  ///< firings, and casts that the card made better
    double damage = 0, heal = 0;
    std::string silenced_by;  ///< the hero whose stronger card of the same family silences this one

    static constexpr Fields fields{field("id", &BattleCard::id),
                                   field("name", &BattleCard::name),
                                   field("lv", &BattleCard::level),
                                   field("fam", &BattleCard::family),
                                   field("type", &BattleCard::type),
                                   field("kind", &BattleCard::kind),
                                   field("v", &BattleCard::value),
                                   field("mult", &BattleCard::mult),
                                   field("atk", &BattleCard::atk),
                                   field("dur", &BattleCard::seconds),
                                   field("chance", &BattleCard::chance),
                                   field("every", &BattleCard::every),
                                   field("below", &BattleCard::below),
                                   field("on", &BattleCard::on),
                                   field("target", &BattleCard::target),
                                   field("casts", &BattleCard::casts, omit_empty),
                                   field("dmg", &BattleCard::damage, omit_empty),
                                   field("heal", &BattleCard::heal, omit_empty),
                                   field("off", &BattleCard::silenced_by, omit_empty)};
};

struct BattleSkill {
    std::string name;
    SkillEffect effect;

    static constexpr Fields fields{field("name", &BattleSkill::name), field("effect", &BattleSkill::effect)};
};

struct BattleHero {
    HeroId id;
    std::string name;
    int level = 0;
    int squad = -1;  ///< the squad that the hero leads; -1 for the whole side
    Id march;        ///< the march that brought the hero
    double power = 1;
    double rage = 0;
    bool second = false;  ///< a second hero, who brings only skill and cards
    BattleSkill skill;
    std::vector<BattleCard> cards;

    // Noted by the battle.
    int unit = -1;  ///< place of the hero's unit, where the battle has units
    int casts = 0;
    double damage = 0, heal = 0;
    int hits = 0, best = 0;  ///< units reached by all casts over an area, and by the widest
    double rage_plus = 0;    ///< more rage each second
    bool was_ready = false;  ///< in the arena, to cast in this second

    static constexpr Fields fields{field("id", &BattleHero::id, omit_empty),
                                   field("name", &BattleHero::name),
                                   field("level", &BattleHero::level, omit_empty),
                                   field("squad", &BattleHero::squad),
                                   field("mid", &BattleHero::march, omit_empty),
                                   field("power", &BattleHero::power),
                                   field("rage", &BattleHero::rage),
                                   field("second", &BattleHero::second, omit_empty),
                                   field("skill", &BattleHero::skill),
                                   field("cards", &BattleHero::cards, omit_empty),
                                   field("u", &BattleHero::unit),
                                   field("casts", &BattleHero::casts, omit_empty),
                                   field("dmg", &BattleHero::damage, omit_empty),
                                   field("heal", &BattleHero::heal, omit_empty),
                                   field("hits", &BattleHero::hits, omit_empty),
                                   field("best", &BattleHero::best, omit_empty),
                                   field("rage_plus", &BattleHero::rage_plus, omit_empty)};
    static constexpr auto keyless = std::tuple{&BattleHero::was_ready};
};

struct BattleArtifact {
    std::string name;
    int squad = -1;
    double power = 1;
    ArtifactEffect effect;

    // Noted by the battle.
    int fired = 0;
    double damage = 0, heal = 0;

    static constexpr Fields fields{field("name", &BattleArtifact::name),
                                   field("squad", &BattleArtifact::squad),
                                   field("power", &BattleArtifact::power),
                                   field("effect", &BattleArtifact::effect),
                                   field("fired", &BattleArtifact::fired, omit_empty),
                                   field("dmg", &BattleArtifact::damage, omit_empty),
                                   field("heal", &BattleArtifact::heal, omit_empty)};
};

/// All that enters a battle together on one side.
struct BattleForce {
    std::vector<BattleGroup> groups;
    std::vector<BattleHero> heroes;
    std::vector<BattleArtifact> arts;
};

/// The share of a target's defence that soldiers of a type ignore.
constexpr double pierce_of(TroopType type) { return type == TroopType::mage ? 0.3 : 0; }

/// Soldiers of monsters and computer cities, who have no bonus but that of their walls.
std::vector<BattleGroup> npc_groups(const Army& army, double bonus_def = 0);

/// A card as its owner has raised it.
BattleCard battle_card(const SkillCard& card, int level);
