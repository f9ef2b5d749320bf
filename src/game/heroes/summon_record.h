#pragma once

#include "content/ids.h"
#include "content/kinds.h"
#include "content/rewards.h"
#include "game/progress/day.h"

// What a player has drawn so far: heroes from chests, and skill cards.

enum class Chest : std::uint8_t { silver, gold };
template <>
inline constexpr auto names_of<Chest> = std::array{"silver", "gold"};

enum class SummonType : std::uint8_t { hero, shard, medal, item };
template <>
inline constexpr auto names_of<SummonType> = std::array{"hero", "shard", "medal", "item"};

/// A guarantee that has decided what a chest holds.
enum class Pity : std::uint8_t { none, silver, epic, legendary };
template <>
inline constexpr auto names_of<Pity> = std::array{"", "silver", "epic", "legendary"};

/// What one chest held.
struct SummonRow {
    SummonType type = SummonType::item;
    HeroId id;
    int count = 1;          ///< shards or medals
    bool is_new = false;    ///< a hero whom the player did not have
    bool was_full = false;  ///< the hero had all his stars, so that medals came instead
    Pity pity = Pity::none;
    std::optional<Rarity> rarity;  ///< of the hero
    Reward give;                   ///< items

    static constexpr Fields fields{
        field("type", &SummonRow::type),     field("id", &SummonRow::id),
        field("n", &SummonRow::count),       field("new", &SummonRow::is_new),
        field("full", &SummonRow::was_full), field("pity", &SummonRow::pity),
        field("rarity", &SummonRow::rarity), field("give", &SummonRow::give, omit_empty)};
};

/// A card that was drawn.
struct CardRow {
    CardId id;
    bool is_new = false;

    static constexpr Fields fields{field("id", &CardRow::id), field("new", &CardRow::is_new)};
};

/// What was drawn together last, and how much had been drawn by then.
template <class Row>
struct LastDraw {
    int count = 0;
    std::vector<Row> got;

    static constexpr Fields fields{field("n", &LastDraw::count), field("got", &LastDraw::got)};
};

/// Keys, free chests, and the counts that draws and guarantees follow from.
struct SummonState {
    int silver_free = 0;         ///< free silver chests that wait, as of the last one opened
    std::int64_t silver_at = 0;  ///< when the next one comes; 0 while they are all there
    Day gold_day;                ///< of the last free gold chest
    int silver_keys = 0, gold_keys = 0;

    int opened = 0;  ///< chests of both kinds
    int silver_opened = 0, gold_opened = 0;
    int since_silver = 0;     ///< silver chests since the last guaranteed gift
    int since_epic = -1;      ///< gold chests since an epic hero or better; -1 only in older records
    int since_legendary = 0;  ///< gold chests since a legendary hero
    std::optional<LastDraw<SummonRow>> last;

    int scrolls = 0;  ///< for cards
    int books = 0;    ///< each is a shard of any card
    int cards_drawn = 0;
    Day card_day;  ///< of the last free card
    std::optional<LastDraw<CardRow>> last_cards;

    int old_gold = 0;  ///< `gold_opened` in older records, until they are read

    // Of chests at events, which there are none of; kept for when they return.
    int event_opened = 0;
    json::Raw event_pity;

    int& keys(Chest chest) { return chest == Chest::silver ? silver_keys : gold_keys; }
    int keys(Chest chest) const { return chest == Chest::silver ? silver_keys : gold_keys; }

    static constexpr Fields fields{field("silver_at", &SummonState::silver_at, omit_empty),
                                   field("free_s", &SummonState::silver_free, omit_empty),
                                   field("gold_day", &SummonState::gold_day, omit_empty),
                                   field("n", &SummonState::opened, omit_empty),
                                   field("keys_s", &SummonState::silver_keys, omit_empty),
                                   field("keys_g", &SummonState::gold_keys, omit_empty),
                                   field("n_silver", &SummonState::silver_opened, omit_empty),
                                   field("n_gold", &SummonState::gold_opened, omit_empty),
                                   field("s_pity", &SummonState::since_silver, omit_empty),
                                   field("g_epic", &SummonState::since_epic),
                                   field("g_leg", &SummonState::since_legendary, omit_empty),
                                   field("gold_n", &SummonState::old_gold, omit_empty),
                                   field("n_ev", &SummonState::event_opened, omit_empty),
                                   field("ev_pity", &SummonState::event_pity, omit_empty),
                                   field("last", &SummonState::last),
                                   field("sk_scroll", &SummonState::scrolls, omit_empty),
                                   field("sk_book", &SummonState::books, omit_empty),
                                   field("sk_n", &SummonState::cards_drawn, omit_empty),
                                   field("sk_free", &SummonState::card_day, omit_empty),
                                   field("sk_last", &SummonState::last_cards)};
};
