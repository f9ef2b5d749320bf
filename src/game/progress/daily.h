#pragma once

#include <algorithm>

#include "content/counters.h"
#include "content/ids.h"
#include "content/table.h"
#include "game/heroes/summon_record.h"
#include "game/progress/day.h"

// What a player has done and used up of all that renews daily.

/// Numbers in a list, each once. Older versions may have stored other things among them.
class NumberSet {
  public:
    bool has(int place) const { return std::ranges::find(places_, place) != places_.end(); }
    void add(int place) {
        if (!has(place)) places_.push_back(place);
    }
    bool empty() const { return places_.empty(); }

    void write_json(json::Writer& out) const { json::write(out, places_); }
    bool read_json(json::Reader& in);

    friend bool operator==(const NumberSet&, const NumberSet&) = default;

  private:
    std::vector<int> places_;
};

/// The day's tasks count from where the player's counters stood when the day began.
struct ActivityState {
    Day day;
    OrderedMap<Counter, double> base;
    NumberSet opened;  ///< opened chests

    static constexpr Fields fields{field("day", &ActivityState::day), field("base", &ActivityState::base),
                                   field("got", &ActivityState::opened)};
};

struct ShopState {
    Day day;
    std::vector<ShopItemId> bought;

    static constexpr Fields fields{field("day", &ShopState::day), field("got", &ShopState::bought)};
};

struct ExpeditionState {
    OrderedMap<Id, int> stars;  ///< by the stage's number
    Day day;
    int tries = 0;
    int coins = 0;
    std::vector<Id> bought;
    Day bought_day;

    static constexpr Fields fields{field("stars", &ExpeditionState::stars),
                                   field("day", &ExpeditionState::day),
                                   field("tries", &ExpeditionState::tries),
                                   field("coins", &ExpeditionState::coins, omit_empty),
                                   field("bought", &ExpeditionState::bought, omit_empty),
                                   field("bought_day", &ExpeditionState::bought_day, omit_empty)};
};

struct DailyState {
    int streak = 0;  ///< days in a row on which the login reward was taken
    Day last;        ///< when it was taken last
    Id time_zone;    ///< "utc" once the days are those of UTC
    std::optional<int> vip;
    std::vector<Id> cosmetics;  ///< owned frames and city looks
    std::optional<ActivityState> activity;
    std::optional<ShopState> shop;
    SummonState summon{.silver_free = 1, .since_epic = 0};  ///< where none is stored, a new player's
    std::optional<ExpeditionState> expedition;
    NumberSet rookie;  ///< claimed days of the newcomers' path

    /// Brings what older versions stored into the form of today.
    void repair(Day today);

    static constexpr Fields fields{field("streak", &DailyState::streak),
                                   field("last", &DailyState::last),
                                   field("tz", &DailyState::time_zone, omit_empty),
                                   field("vip", &DailyState::vip),
                                   field("cosm", &DailyState::cosmetics, omit_empty),
                                   field("act", &DailyState::activity),
                                   field("shop", &DailyState::shop),
                                   field("summon", &DailyState::summon),
                                   field("exp", &DailyState::expedition),
                                   field("rookie", &DailyState::rookie, omit_empty)};
};
