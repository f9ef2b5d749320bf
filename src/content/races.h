#pragma once

#include "content/bonuses.h"
#include "content/ids.h"
#include "content/table.h"

struct RaceInfo {
    std::string name;
    std::string city;  ///< the race's capital
    std::string style;
    std::string weakness;
    Bonuses bonus;
    HeroId start_hero;

    static constexpr Fields fields{
        field("name", &RaceInfo::name, required),   field("city", &RaceInfo::city, required),
        field("style", &RaceInfo::style, required), field("weakness", &RaceInfo::weakness, required),
        field("bonus", &RaceInfo::bonus),           field("start_hero", &RaceInfo::start_hero, required)};
};

using RaceTable = EachKind<Race, RaceInfo>;

extern template bool json::read(json::Reader&, RaceTable&);
