#pragma once

#include "content/bonuses.h"
#include "content/table.h"

/// The neutral guard of a gate or a holy site: an army of its own, or one of the armies of the kingdom's
/// settings, several times over. Once the tables are loaded, `army` is the whole guard either way.
struct Garrison {
    Army army;
    Id guard;
    double x = 1;
    int level = 1;

    static constexpr Fields fields{field("army", &Garrison::army), field("guard", &Garrison::guard),
                                   field("x", &Garrison::x), field("level", &Garrison::level)};
};

/// A moment of the week, in minutes since Monday began: "sat 19:00".
struct WeekTime {
    int minute = 0;

    static std::optional<WeekTime> parse(std::string_view text);
    std::string text() const;
};

enum class TimeZone : std::uint8_t { UTC, MSK };
template <>
inline constexpr auto names_of<TimeZone> = std::array{"UTC", "MSK"};

struct WeekWindow {
    TimeZone tz = TimeZone::UTC;
    WeekTime from, to;

    static constexpr Fields fields{field("tz", &WeekWindow::tz), field("from", &WeekWindow::from, required),
                                   field("to", &WeekWindow::to, required)};
};

struct GateInfo {
    std::string name;
    Garrison garrison;
    double owner_share = 0.3;          ///< share of the guard that a new holder finds
    double cap = 0;                    ///< room for troops; 0: no limit
    double regen_h = 2;                ///< quiet time until an unheld guard is whole
    double nav_r = 2.5;                ///< a march this near is not held back
    std::optional<WeekWindow> window;  ///< when the throne can be fought for

    static constexpr Fields fields{field("name", &GateInfo::name),
                                   field("garrison", &GateInfo::garrison),
                                   field("owner_share", &GateInfo::owner_share),
                                   field("cap", &GateInfo::cap),
                                   field("regen_h", &GateInfo::regen_h),
                                   field("nav_r", &GateInfo::nav_r),
                                   field("window", &GateInfo::window)};
};

/// Bonuses of a holy site, by the race of its land. The file has them by race, or once for all races.
struct HolyBonus {
    ByKind<Race, Bonuses> of;

    bool read_json(json::Reader& in);
};

struct HolyInfo {
    std::string name;
    ByKind<Race, std::string> names;  ///< altars have one for each race
    int zone = 2;
    Range<double> r{0.35, 0.65};  ///< part of the zone's width that is tried first
    Garrison garrison;
    double owner_share = 0.3;
    double cap = 0;
    double regen_h = 2;
    HolyBonus bonus;

    static constexpr Fields fields{
        field("name", &HolyInfo::name),         field("names", &HolyInfo::names),
        field("zone", &HolyInfo::zone),         field("r", &HolyInfo::r),
        field("garrison", &HolyInfo::garrison), field("owner_share", &HolyInfo::owner_share),
        field("cap", &HolyInfo::cap),           field("regen_h", &HolyInfo::regen_h),
        field("bonus", &HolyInfo::bonus)};
};

struct HolyTable {
    HolyInfo land, altar;
    ByKind<Bonus, std::string> btext;  ///< what texts call a bonus

    const HolyInfo& operator[](HolyKind kind) const { return kind == HolyKind::land ? land : altar; }

    static constexpr Fields fields{field("land", &HolyTable::land), field("altar", &HolyTable::altar),
                                   field("btext", &HolyTable::btext)};
};
