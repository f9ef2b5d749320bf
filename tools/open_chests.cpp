#include <fmt/core.h>

#include <charconv>
#include <span>

#include "content/game.h"
#include "content/races.h"
#include "content/skills.h"
#include "content/summon.h"
#include "game/heroes/draws.h"
#include "game/heroes/heroes.h"
#include "game/heroes/skill_hall.h"
#include "game/heroes/summons.h"

// Shows that chests and the skill hall keep what they promise, or repeats what one player has drawn.

namespace {

constexpr int MANY = 1'000'000;

constexpr const char* USAGE = R"(open_chests
    opens a million chests of each kind, for each people

open_chests SALT PLAYER PEOPLE silver|gold|skill FROM TO [HERO…]
    repeats a player's draws of these numbers; HERO… are those whom he had before the first of them
)";

/// Somebody who opens chests and has nothing else to do.
struct Player {
    GameClock clock;
    GameState state{clock};

    Player(Race race, std::string_view uid, std::span<const HeroId> heroes) {
        state.race = race;
        state.uid = Id(uid);
        own(heroes);
    }
    void own(std::span<const HeroId> heroes) {
        state.heroes.clear();
        for (const HeroId hero : heroes) rules::unlock_hero(state, hero);
    }
    SummonRow open(std::string_view salt, Chest chest) {
        SummonRow row = rules::draw_chest(state, salt, chest);
        if (row.type == SummonType::hero) rules::unlock_hero(state, row.id);
        return row;
    }
};

/// "hero epic", "shard_rare 6", "food 2500".
std::string name_of_give(const Give& give) {
    if (give.kind == Give::Kind::hero) return fmt::format("hero {}", name_of(give.rarity));
    if (give.kind == Give::Kind::shards) return fmt::format("shard_{} {}", name_of(give.rarity), give.shards);
    std::string name;
    for (const RewardPart& part : give.items)
        name += fmt::format("{}{} {}", name.empty() ? "" : " + ", name_of(part.kind), part.amount);
    return name;
}

bool came_of(const SummonRow& row, const Give& give) {
    if (give.kind == Give::Kind::items) return row.type == SummonType::item && row.give == give.items;
    const bool is_whole = give.kind == Give::Kind::hero;
    return row.type == (is_whole ? SummonType::hero : SummonType::shard) && row.rarity == give.rarity &&
           (is_whole || row.count == give.shards);
}

void print_chest(Race race, Chest chest) {
    const SummonTable& table = data().game.summon;
    const std::vector<Chance>& rates = chest == Chest::silver ? table.silver.rates : table.gold.rates;
    std::vector<int> drawn(rates.size());
    std::array<int, names_of<Pity>.size()> sure{};
    std::array<int, names_of<Rarity>.size()> whole{};
    Player player(race, name_of(race), std::array{data().races[race].start_hero});
    for (int i = 0; i < MANY; ++i) {
        const SummonRow row = player.open("a million", chest);
        ++sure.at(static_cast<std::size_t>(row.pity));
        if (row.type == SummonType::hero) ++whole.at(static_cast<std::size_t>(*row.rarity));
        const auto from =
            std::ranges::find_if(rates, [&](const Chance& one) { return came_of(row, one.give); });
        if (row.pity == Pity::none && from != rates.end())
            ++drawn.at(static_cast<std::size_t>(from - rates.begin()));
    }

    const double by_luck = sure.front();
    fmt::print("\n{} chests of {}        drawn   told\n", name_of(chest), name_of(race));
    for (std::size_t i = 0; i < rates.size(); ++i)
        fmt::print("  {:<24}{:8.2f}{:7.1f} %\n", name_of_give(rates[i].give), 100 * drawn[i] / by_luck,
                   rates[i].percent);
    if (chest == Chest::gold)
        fmt::print("  after {} chests without one, each further chest makes a legendary hero {} % likelier\n",
                   table.gold.soft_legendary_from - 1, table.gold.soft_legendary_step);
    for (std::size_t i = 1; i < sure.size(); ++i)
        if (sure.at(i) > 0)
            fmt::print("  guarantee {:<14}{:8.2f} % of all\n", names_of<Pity>.at(i),
                       100.0 * sure.at(i) / MANY);
    for (std::size_t i = 0; i < whole.size(); ++i)
        if (whole.at(i) > 0)
            fmt::print("  one {:<9} hero in {:6.1f} chests\n", names_of<Rarity>.at(i),
                       static_cast<double>(MANY) / whole.at(i));
}

void print_hall(Race race) {
    const CardSummonRules& table = data().game.skills.summon;
    std::array<int, 3> drawn{}, sure{};
    Player player(race, name_of(race), {});
    for (int n = 1; n <= MANY; ++n) {
        const CardId card = rules::draw_card(player.state, "a million");
        const auto rarity = static_cast<std::size_t>(data().cards.at(card).rarity);
        ++(n % table.pity == 0 ? sure : drawn).at(rarity);
    }
    const double by_luck = drawn[0] + drawn[1] + drawn[2];
    fmt::print("\nskill hall of {}           drawn   told     by guarantee\n", name_of(race));
    for (std::size_t i = 0; i < drawn.size(); ++i)
        fmt::print("  {:<24}{:8.2f}{:7.1f} %{:9.2f} % of all\n", names_of<Rarity>.at(i),
                   100 * drawn.at(i) / by_luck, 100 * table.rates.at(i), 100.0 * sure.at(i) / MANY);
}

struct Draws {
    std::string_view salt, uid, pool;
    Race race = Race::none;
    int from = 0, to = 0;
    std::vector<HeroId> heroes;
};

std::string told(const SummonRow& row) {
    std::string text(name_of(row.type));
    if (!row.id.empty()) text += fmt::format(" {}", row.id.text());
    if (row.type == SummonType::shard || row.type == SummonType::medal)
        text += fmt::format(" × {}", row.count);
    if (!row.give.empty()) text += ' ' + json::text(row.give);
    if (row.is_new) text += ", new";
    return row.pity == Pity::none ? text : fmt::format("{}, guaranteed ({})", text, name_of(row.pity));
}

/// Guarantees depend on every draw before, so all of them are repeated.
void repeat(const Draws& draws) {
    const auto chest = kind_named<Chest>(draws.pool);
    Player player(draws.race, draws.uid, {});
    for (int n = 1; n <= draws.to; ++n) {
        if (n == draws.from) player.own(draws.heroes);
        const std::string got = chest ? told(player.open(draws.salt, *chest))
                                      : std::string(rules::draw_card(player.state, draws.salt).text());
        if (n >= draws.from)
            fmt::print("{:6}  {:.9f}  {}\n", n, rules::roll(draws.salt, draws.uid, draws.pool, n), got);
    }
}

std::optional<Draws> read_draws(std::span<char*> words) {
    if (words.size() < 6) return std::nullopt;
    const auto number = [](std::string_view word) {
        int value = 0;
        std::from_chars(word.data(), word.data() + word.size(), value);
        return value;
    };
    Draws draws{.salt = words[0],
                .uid = words[1],
                .pool = words[3],
                .race = kind_named<Race>(words[2]).value_or(Race::none),
                .from = number(words[4]),
                .to = number(words[5])};
    for (const char* const hero : words.subspan(6)) draws.heroes.emplace_back(hero);
    const bool sound =
        draws.race != Race::none && (draws.pool == "skill" || kind_named<Chest>(draws.pool)) &&
        draws.from >= 1 && draws.to >= draws.from &&
        std::ranges::all_of(draws.heroes, [](HeroId hero) { return data().hero(hero) != nullptr; });
    return sound ? std::optional(std::move(draws)) : std::nullopt;
}

}  // namespace

int main(int argc, char** argv) {
    try {
        use_data(Data::load("data"));
    } catch (const std::runtime_error& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
    if (argc > 1) {
        const auto draws = read_draws({argv + 1, argv + argc});
        if (!draws) {
            fmt::print(stderr, "{}", USAGE);
            return 2;
        }
        repeat(*draws);
        return 0;
    }
    for (const Race race : RACE_KEYS) {
        print_chest(race, Chest::silver);
        print_chest(race, Chest::gold);
        print_hall(race);
    }
}
