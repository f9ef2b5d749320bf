#pragma once

#include "game/heroes/summons.h"

/// How often each outcome of a chest came, beside how often it should.
struct SummonStats {
    struct Row {
        int count = 0;
        double percent = 0;
        std::optional<double> expected;  ///< by the table, where it has such a row

        static constexpr Fields fields{field("n", &Row::count), field("pct", &Row::percent),
                                       field("table_pct", &Row::expected)};
    };
    struct Opened {
        int pulls = 0;
        OrderedMap<std::string, int> pity;  ///< sure gifts, by their reason
        int free_pulls = 0;                 ///< all others
        OrderedMap<std::string, Row> rows;

        static constexpr Fields fields{field("pulls", &Opened::pulls), field("pity", &Opened::pity),
                                       field("free_pulls", &Opened::free_pulls),
                                       field("rows", &Opened::rows)};
    };

    bool ok = true;
    std::int64_t now = 0;
    OrderedMap<std::string, OrderedMap<Chest, Opened>> days;

    static constexpr Fields fields{field("ok", &SummonStats::ok), field("now", &SummonStats::now),
                                   field("days", &SummonStats::days)};
};

/// Keeps an eye on what chests give: whether players get what the tables promise.
class SummonAudit {
  public:
    /// To be called after the player's last chests were opened; `salt` is the secret of his draws.
    void add(const GameState& player, Chest chest, std::string_view salt);

    /// Of the last days.
    SummonStats stats(std::int64_t now) const;

  private:
    OrderedMap<std::string, OrderedMap<Chest, SummonStats::Opened>> days_;
};
