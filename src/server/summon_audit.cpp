#include "server/summon_audit.h"

#include <fmt/core.h>

#include "base/log.h"
#include "content/game.h"
#include "game/heroes/draws.h"

namespace {

std::string row_of(const Reward& items) {
    std::string row;
    for (const RewardPart& part : items) {
        if (part.kind == RewardKind::hero && !part.id.empty()) return "hero " + std::string(part.id.text());
        row += fmt::format("{}{} {}", row.empty() ? "" : " + ", name_of(part.kind), part.amount);
    }
    return row;
}

std::string row_of(const Give& give) {
    switch (give.kind) {
        case Give::Kind::hero:
            return fmt::format("hero {}", name_of(give.rarity));
        case Give::Kind::shards:
            return fmt::format("shard_{} {}", name_of(give.rarity), give.shards);
        case Give::Kind::items:
            break;
    }
    return row_of(give.items);
}

/// The same for what a player got of it.
std::string row_of(const SummonRow& got) {
    const std::string_view rarity = got.rarity ? name_of(*got.rarity) : "";
    switch (got.type) {
        case SummonType::hero:
            return fmt::format("hero {}", rarity);
        case SummonType::shard:
            return fmt::format("shard_{} {}", rarity, got.count);
        case SummonType::medal:
            return got.rarity ? fmt::format("hero {}", rarity) : fmt::format("medal {}", got.count);
        case SummonType::item:
            break;
    }
    return row_of(got.give);
}

const std::vector<Chance>& rates_of(Chest chest) {
    const SummonTable& table = data().game.summon;
    return chest == Chest::silver ? table.silver.rates : table.gold.rates;
}

/// A chest as the log tells of it.
struct Pull {
    Id uid;
    Chest pool{};
    int number = 0;
    std::string roll, got;
    HeroId id;
    Pity pity{};

    static constexpr Fields fields{field("uid", &Pull::uid),  field("pool", &Pull::pool),
                                   field("n", &Pull::number), field("roll", &Pull::roll),
                                   field("got", &Pull::got),  field("id", &Pull::id),
                                   field("pity", &Pull::pity)};
};

}  // namespace

void SummonAudit::add(const GameState& player, Chest chest, std::string_view salt) {
    constexpr std::size_t MOST_DAYS = 8;
    const SummonState& state = player.daily.summon;
    if (!state.last) return;
    SummonStats::Opened& opened = days_[player.today().text()][chest];
    const int count = chest == Chest::silver ? state.silver_opened : state.gold_opened;
    int number = count - static_cast<int>(state.last->got.size());
    for (const SummonRow& got : state.last->got) {
        ++number;
        ++opened.pulls;
        if (got.pity == Pity::none)
            ++opened.rows[row_of(got)].count;
        else
            ++opened.pity[std::string(name_of(got.pity))];
        const double roll = rules::roll(salt, player.uid.text(), name_of(chest), number);
        const Pull pull{player.uid,  chest,  number,  fmt::format("{:.6f}", roll),
                        row_of(got), got.id, got.pity};
        logs::info("dalvorn: summon {}", json::text(pull));
    }
    while (days_.size() > MOST_DAYS) days_.erase(days_.begin()->first);
}

SummonStats SummonAudit::stats(std::int64_t now) const {
    const auto percent = [](int part, int all) {
        return all > 0 ? std::round(part * 10000.0 / all) / 100 : 0;
    };
    SummonStats stats{.now = now};
    for (const auto& [day, chests] : days_)
        for (const auto& [chest, counted] : chests) {
            SummonStats::Opened& opened = stats.days[day][chest] = counted;
            for (const auto& [row, n] : counted.rows) opened.free_pulls += n.count;
            for (const Chance& chance : rates_of(chest)) {
                SummonStats::Row& row = opened.rows[row_of(chance.give)];
                row.expected = row.expected.value_or(0) + chance.percent;
            }
            for (auto& [name, row] : opened.rows) row.percent = percent(row.count, opened.free_pulls);
        }
    return stats;
}
