/*
 * Carries arena, duels, alliance life and rankings to a player as plain structs, each with a table
 * that pairs its members with keys. `ArenaView`, `DuelAnswer`, `AllianceSocialView` and
 * `RankBoard` are whole answers: they begin with `ok`, `text` and `err` and go on with their data.
 * The other structs are parts that appear inside these. Several short keys recur with another
 * meaning from one table to the next, so a key has to be read together with its object.
 */
#pragma once

#include "content/rewards.h"
#include "game/season/arena.h"
#include "protocol/alliance.h"
#include "protocol/reply.h"

// What the kingdom tells of the arena, and of all that an alliance does besides fighting.

/// A hero as others see him.
struct HeroCard {
    HeroId id;
    std::string name;
    int level = 1;

    // The key is "level" here, while `MarketView`, `Technology` and `Gift` write theirs as "lv",
    // so one lookup can't serve them all.
    static constexpr Fields fields{field("id", &HeroCard::id), field("name", &HeroCard::name),
                                   field("level", &HeroCard::level)};
};

struct ArenaView {
    struct Opponent {
        Id uid;
        std::string name, tag;
        int rating = 0;
        std::int64_t power = 0;
        // Full cards with name and level, as this is somebody else's team. The player's own
        // `ArenaView::defence` is a list of bare ids under the same key "def", so its shape
        // depends on the object that holds it.
        std::vector<HeroCard> defence;
        double distance = 0;  ///< of the ratings

        static constexpr Fields fields{field("uid", &Opponent::uid),     field("name", &Opponent::name),
                                       field("tag", &Opponent::tag),     field("rating", &Opponent::rating),
                                       field("power", &Opponent::power), field("def", &Opponent::defence),
                                       field("d", &Opponent::distance)};
    };
    struct Top {
        Id uid;
        std::string name;
        int rating = 0;
        bool me = false;

        static constexpr Fields fields{field("uid", &Top::uid), field("name", &Top::name),
                                       field("rating", &Top::rating), field("me", &Top::me, omit_empty)};
    };
    /// A fight that the player has fought, as attacker or not.
    struct Fought {
        std::int64_t t = 0;
        std::string versus;
        bool win = false;
        // `delta` is signed, so it can tell a loss of rating as well as a gain.
        int delta = 0, rating = 0;
        bool attack = false;
        Written<ArenaReplay> replay;  ///< read when the player wants to see it

        static constexpr Fields fields{field("t", &Fought::t),           field("vs", &Fought::versus),
                                       field("win", &Fought::win),       field("delta", &Fought::delta),
                                       field("rating", &Fought::rating), field("attack", &Fought::attack),
                                       field("replay", &Fought::replay)};
    };

    // Nothing here ties `ok` to `err`: code that refuses a request has to set this to false as
    // well as fill in the text.
    bool ok = true;
    std::string text, err;
    // The defaults come from the constants of the arena's rules and not from copies of them, so a
    // change there reaches this view too. The cast makes the conversion to int explicit.
    int rating = static_cast<int>(arena::RATING);
    int tries = 0, tries_max = arena::TRIES;
    int wins = 0, losses = 0;
    std::vector<HeroId> defence;
    std::vector<Opponent> opponents;
    std::vector<Top> top;
    std::vector<Fought> history;  ///< the newest first
    std::int64_t reset_in = 0, week_end = 0;

    static constexpr Fields fields{field("ok", &ArenaView::ok),
                                   field("text", &ArenaView::text, omit_empty),
                                   field("err", &ArenaView::err, omit_empty),
                                   field("rating", &ArenaView::rating),
                                   field("tries", &ArenaView::tries),
                                   field("max", &ArenaView::tries_max),
                                   field("w", &ArenaView::wins),
                                   field("l", &ArenaView::losses),
                                   field("def", &ArenaView::defence),
                                   field("opp", &ArenaView::opponents),
                                   field("top", &ArenaView::top),
                                   field("hist", &ArenaView::history),
                                   field("reset_in", &ArenaView::reset_in),
                                   field("week_end", &ArenaView::week_end)};
};

struct DuelAnswer {
    bool ok = true;
    std::string text, err;
    bool win = false;
    int delta = 0, rating = 0, opponent_rating = 0;
    // Part of the answer itself, whereas `ArenaView::Fought` wraps its replays in `Written` and
    // leaves the reading for later. It can be empty, so an answer that merely reports an error
    // needs no fight to show.
    std::optional<ArenaReplay> replay;

    static constexpr Fields fields{field("ok", &DuelAnswer::ok),
                                   field("text", &DuelAnswer::text, omit_empty),
                                   field("err", &DuelAnswer::err, omit_empty),
                                   field("win", &DuelAnswer::win),
                                   field("delta", &DuelAnswer::delta),
                                   field("rating", &DuelAnswer::rating),
                                   field("opp_rating", &DuelAnswer::opponent_rating),
                                   field("replay", &DuelAnswer::replay)};
};

/// What a player's market can do today. Level 0: he has none.
struct MarketView {
    // To be checked before the other numbers: `tax` starts at 0.2 even at level 0, so a tax above
    // zero does not prove that there is a market.
    int level = 0;
    double tax = 0.2;
    double limit = 0, sent = 0, received = 0;

    static constexpr Fields fields{field("lv", &MarketView::level), field("tax", &MarketView::tax),
                                   field("limit", &MarketView::limit), field("sent", &MarketView::sent),
                                   field("recv", &MarketView::received)};
};

/// Technologies, shop, gifts and news of the player's alliance.
struct AllianceSocialView {
    struct Technology {
        Id id;
        std::string name, icon;
        // At level 5 of 5 there is no level above for `next` to describe, so the two numbers have
        // to be compared before it is shown.
        int level = 0, level_max = 5;
        // `need` starts at 0, so a reader that shows `pts` as a share of it has to allow for that
        // before dividing.
        std::int64_t pts = 0, need = 0;
        std::string now, next;  ///< what it gives at this level and at the one above

        static constexpr Fields fields{field("id", &Technology::id),         field("name", &Technology::name),
                                       field("icon", &Technology::icon),     field("lv", &Technology::level),
                                       field("max", &Technology::level_max), field("pts", &Technology::pts),
                                       field("need", &Technology::need),     field("now", &Technology::now),
                                       field("next", &Technology::next)};
    };
    struct Item {
        Id id;
        std::string name;
        int price = 0;
        Reward reward;

        static constexpr Fields fields{field("id", &Item::id), field("name", &Item::name),
                                       field("price", &Item::price), field("r", &Item::reward)};
    };
    struct Gift {
        // A plain string, where `Technology` and `Item` use `Id`; code that handles the three
        // alike has two types to deal with.
        std::string id;
        std::string why, who;
        // The level of this one gift, under "lv". The level that goes with `gift_exp` and
        // `gift_next` is `gift_level` of the whole view, under "gift_lv".
        int level = 1;
        std::int64_t until = 0;
        bool opened = false;

        static constexpr Fields fields{field("id", &Gift::id),       field("why", &Gift::why),
                                       field("who", &Gift::who),     field("lv", &Gift::level),
                                       field("until", &Gift::until), field("opened", &Gift::opened)};
    };
    bool ok = true;
    std::string text, err;
    std::vector<Technology> technologies;
    Id recommended;
    // The limit travels with the count, so the reader needs no number of his own; the defaults
    // read as 0 of 20.
    int tokens = 0, tokens_max = 20;
    std::int64_t token_in = 0;
    Resources cost;  ///< of a donation
    // Not the points of a technology, which has a "pts" of its own inside "techs".
    std::int64_t pts = 0;
    std::vector<Item> shop;
    std::vector<Gift> gifts;
    int gift_level = 1;
    std::int64_t gift_exp = 0, gift_next = 0;
    std::vector<NewsLine> feed;
    // Held by value: a player without a market gets a view of level 0, so there is no optional to
    // test first.
    MarketView market;

    static constexpr Fields fields{field("ok", &AllianceSocialView::ok),
                                   field("text", &AllianceSocialView::text, omit_empty),
                                   field("err", &AllianceSocialView::err, omit_empty),
                                   field("techs", &AllianceSocialView::technologies),
                                   field("rec", &AllianceSocialView::recommended),
                                   field("tokens", &AllianceSocialView::tokens),
                                   field("tokens_max", &AllianceSocialView::tokens_max),
                                   field("token_in", &AllianceSocialView::token_in),
                                   field("cost", &AllianceSocialView::cost),
                                   field("pts", &AllianceSocialView::pts),
                                   field("shop", &AllianceSocialView::shop),
                                   field("gifts", &AllianceSocialView::gifts),
                                   field("gift_lv", &AllianceSocialView::gift_level),
                                   field("gift_exp", &AllianceSocialView::gift_exp),
                                   field("gift_next", &AllianceSocialView::gift_next),
                                   field("feed", &AllianceSocialView::feed),
                                   field("market", &AllianceSocialView::market)};
};

/// A list of the kingdom's best.
struct RankBoard {
    // One row serves players and alliances alike. `members` and `head` belong to alliances, and
    // since their keys are marked `omit_empty`, a player's row can do without them.
    struct Entry {
        int place = 0;
        Id id;  ///< the player, or the alliance
        std::string name, tag;
        Id avatar, frame;
        // A double holds whole numbers exactly up to 2 to the power of 53; beyond that,
        // neighbouring values may look equal.
        double value = 0;
        int members = 0;
        std::string head;  ///< of an alliance: who leads it

        // "n" is a name in this table, but `count` in the table of the board itself; "r" is a
        // place here and a reward in `AllianceSocialView::Item`.
        static constexpr Fields fields{field("r", &Entry::place),
                                       field("id", &Entry::id, omit_empty),
                                       field("n", &Entry::name),
                                       field("tag", &Entry::tag, omit_empty),
                                       field("av", &Entry::avatar, omit_empty),
                                       field("fr", &Entry::frame, omit_empty),
                                       field("v", &Entry::value),
                                       field("m", &Entry::members, omit_empty),
                                       field("head", &Entry::head, omit_empty)};
    };
    // Apart from the rows of `top`, so that a player outside the list can still see his value:
    // place 0 with value 1200, for example.
    struct Own {
        int place = 0;  ///< 0: not in the list
        double value = 0;

        static constexpr Fields fields{field("r", &Own::place), field("v", &Own::value)};
    };

    bool ok = true;
    std::string text, err;
    Id board;
    std::vector<Entry> top;
    // There are three cases: no `Own` at all, one with place 0 and one with a real place, so the
    // optional has to be tested before the place. In `ArenaView::Top` the same key "me" is a mere
    // flag.
    std::optional<Own> me;
    std::int64_t updated_at = 0;
    int count = 0;

    static constexpr Fields fields{field("ok", &RankBoard::ok),
                                   field("text", &RankBoard::text, omit_empty),
                                   field("err", &RankBoard::err, omit_empty),
                                   field("b", &RankBoard::board),
                                   field("top", &RankBoard::top),
                                   field("me", &RankBoard::me),
                                   field("upd_t", &RankBoard::updated_at),
                                   field("n", &RankBoard::count)};
};
