#pragma once

#include "content/ids.h"
#include "content/kinds.h"
#include "game/places.h"

/// A point spent on talents: the branch and the node's place in it, "war:3".
struct TalentKey {
    BranchId branch;
    int node = 0;

    static std::optional<TalentKey> parse(std::string_view text);
    std::string text() const;

    friend bool operator==(const TalentKey&, const TalentKey&) = default;
};

template <>
struct std::hash<TalentKey> {
    std::size_t operator()(const TalentKey& talent) const noexcept {
        return talent.branch.number() * 8 + static_cast<std::size_t>(talent.node);
    }
};

/// The places for a hero's skills. The first one is the active skill's own and holds no card.
using CardSlots = Places<CardId, 3>;

/// A hero that the player owns.
struct HeroRecord {
    int level = 1;
    double experience = 0;  ///< towards the next level
    int skill = 1;          ///< level of the active skill
    ArtifactId artifact;
    int stars = 0;          ///< 0 only in records older than stars, until they are read
    int shards = 0;         ///< kept for the next stars
    bool awakened = false;  ///< his personal skill is at its last level
    OrderedMap<TalentKey, int> talents;
    std::optional<CardSlots> cards;

    static constexpr Fields fields{
        field("level", &HeroRecord::level), field("exp", &HeroRecord::experience),
        field("skill", &HeroRecord::skill), field("artifact", &HeroRecord::artifact),
        field("star", &HeroRecord::stars),  field("sh", &HeroRecord::shards),
        field("aw", &HeroRecord::awakened), field("talents", &HeroRecord::talents, omit_empty),
        field("sl", &HeroRecord::cards)};
};

/// A skill card that the player owns: `[level, shards]`.
struct CardRecord {
    int level = 1;
    int shards = 0;

    static constexpr auto row = std::tuple{&CardRecord::level, &CardRecord::shards};
};
