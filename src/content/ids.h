#pragma once

#include "base/id.h"

/// The id of a row of one table. What a player sends becomes one only when that table holds it, so that
/// "infantry" is no building; tables, saves and our own code make them of any text.
template <class Row>
class IdOf : public Id {
  public:
    constexpr IdOf() = default;
    constexpr explicit IdOf(Id id) : Id(id) {}
    explicit IdOf(std::string_view text) : Id(text) {}
    IdOf(const char* text) : Id(text) {}

    static std::optional<IdOf> known(std::string_view text);
};

/// Such an id where a player may choose nothing, which is "".
template <class Kind>
class OrNone : public Kind {
  public:
    using Kind::Kind;
    constexpr OrNone(Kind id) : Kind(id) {}

    static std::optional<OrNone> known(std::string_view text) {
        if (text.empty()) return OrNone{};
        return Kind::known(text);
    }
};

template <class Row>
struct std::hash<IdOf<Row>> : std::hash<Id> {};

using BuildingId = IdOf<struct Building>;
using HeroId = IdOf<struct Hero>;
using ArtifactId = IdOf<struct Artifact>;
using CardId = IdOf<struct SkillCard>;
using ResearchId = IdOf<struct ResearchItem>;
using BranchId = IdOf<struct TalentBranch>;
using CampId = IdOf<struct Camp>;
using BehemothId = IdOf<struct Behemoth>;
using AiCityId = IdOf<struct AiCity>;
using ShopItemId = IdOf<struct ShopItem>;
