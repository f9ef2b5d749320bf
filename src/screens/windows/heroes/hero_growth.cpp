/*
 * Shows how many shards a hero has and offers what they can be spent on: unlocking him, raising a
 * star, or melting what is left at the limit. Buttons call an action and pass its Call to one
 * common function, which keeps a confirmation or shows the refusal, then renews the body. On the
 * next build the heading prints the confirmation, as long as the hero's belongings are still what
 * they were right after the command. Shared tokens can fill up missing shards in both blocks.
 */
#include "base/format.h"
#include "base/text.h"
#include "content/game.h"
#include "engine/frames.h"
#include "game/heroes/actions.h"
#include "kit/sound.h"
#include "kit/ui.h"
#include "screens/shell/guide.h"
#include "screens/shell/toasts.h"
#include "screens/windows/heroes/emblems.h"
#include "screens/windows/heroes/hero_texts.h"
#include "screens/windows/heroes/hero_views.h"

// How shards make a hero whole, and then raise his stars.

namespace {

constexpr double COIN = 42;

/// All that a command for a hero can change.
struct Belongings {
    // Whatever else a hero's command comes to change needs a field here and a value in `of`;
    // otherwise a confirmation would outlive that change.
    bool is_owned;
    int stars, shards, medals;
    OrderedMap<Rarity, int> tokens;

    static Belongings of(const GameState& game, HeroId hero) {
        return {game.heroes.contains(hero), rules::hero_stars(game, hero), rules::hero_sh(game, hero),
                game.medals, game.hero_tokens};
    }
    bool operator==(const Belongings&) const = default;
};

/// Confirms a hero's last command for as long as it is the last that happened to him.
struct HeroNote {
    HeroId hero;
    std::string text;
    // What he had right after the command, to be compared with what he has at each build.
    Belongings then{};
};

std::unique_ptr<Label> note_line(Body& body, const Hero& hero) {
    HeroNote& note = body.keep<HeroNote>("note");
    // Wipes the note for good instead of merely hiding it, so it can't come back when the numbers
    // happen to return. If a command left 10 shards and an eleventh arrives, the snapshots differ
    // and the note goes. Another hero's note is wiped as well.
    if (note.hero != hero.id || note.then != Belongings::of(body.game, hero.id)) note = {};
    if (note.text.empty()) return nullptr;
    return UI::label(hero_texts::note(note.text, hero.name), 20, UI::GREEN);
}

// The snapshot is taken after the command, so what the command has already changed by then doesn't
// make its own note stale. A refusal goes to a toast and leaves an earlier note alone.
void tell(Body& body, HeroId hero, const Call& call) {
    if (call)
        body.keep<HeroNote>("note") = {hero, call.text, Belongings::of(body.game, hero)};
    else
        body.shell.toasts.show(call.text);
    body.renew();
}

void raise_star(Body& body, HeroId hero) {
    const Call call = action::hero_star(body.game, hero);
    tell(body, hero, call);
    if (!call) return;
    // The 0.0 is only the starting value of the kept entry and is overwritten at once with the
    // moment of growth.
    body.keep(GROWN_AT, 0.0) = frames::now();
    body.shell.sound.play("levelup");
}

void unlock(Body& body, HeroId hero) {
    const Call call = action::hero_unlock(body.game, hero);
    tell(body, hero, call);
    if (call) body.keep(GROWN_AT, 0.0) = frames::now();
    // The splash waits for the answer, by which time the window may be closed. So the callback
    // holds the shell's guide and a copy of the id, not the body.
    call.after_ok([&guide = body.shell.guide, hero](const ActionResult&) { guide.show_hero_splash(hero); });
}

/// Shared tokens become shards, as many as there are, or as are missing.
std::unique_ptr<Button> exchange(Body& body, const Hero& hero, int missing) {
    const int tokens = body.game.hero_tokens.get(hero.rarity);
    // Asking the rules about a single token tells whether an exchange is allowed at all. Null
    // means no button, and callers must allow for it.
    if (tokens < 1 || missing < 1 || !rules::hero_exchange_why(body.game, hero.id, 1).empty()) return nullptr;
    // 7 tokens with 3 shards missing give 3; 2 tokens with 5 missing give 2. The number is fixed
    // in both the caption and the handler, and `tell` renews the body after use so that it is
    // worked out again.
    const int count = std::min(tokens, missing);
    auto button = UI::button(
        text::filled("Общие знаки %s: %d → взять %d", RARITY_OF_PL.at(static_cast<std::size_t>(hero.rarity)),
                     tokens, count),
        [&body, id = hero.id, count] { tell(body, id, action::hero_exchange(body.game, id, count)); }, 22);
    button->set_name("HeroExchange");
    auto coin = emblems::token(hero.rarity, 38);
    // The offsets span 52 − 14 = 38 across and 18 + 20 = 38 down, the size of the token; change
    // them together.
    coin->place({0, 0.5, 0, 0.5}, {14, -20, 52, 18});
    button->add(std::move(coin));
    return button;
}

std::unique_ptr<Button> named(std::unique_ptr<Button> button, const char* name) {
    button->set_name(name);
    button->set_align(Align::FILL, Align::CENTER);
    return button;
}

/// A coin, what is counted, how the last command ended, and what can be done now.
std::unique_ptr<Row> head(Body& body, const Hero& hero, std::string title, std::unique_ptr<Button> button) {
    auto row = UI::hbox(
        {emblems::shard(hero.id, COIN), UI::label(std::move(title), 23, UI::GOLD), note_line(body, hero)});
    // An empty stretch takes up the spare width and pushes the button to the right edge.
    row->add(UI::expand(UI::spacer()));
    if (button) row->add(std::move(button));
    return row;
}

std::unique_ptr<ProgressBar> shard_bar(const Hero& hero, int have, int need) {
    // Surplus shards don't overfill the bar: 25 of 20 shows as 20 of 20.
    return UI::expand(UI::bar(std::min(have, need), need, 300, 18, colour_of(hero.rarity)));
}

std::string star_bonus(const GameState& game, const Hero& hero) {
    const double share = data().game.heroes.star_bonus;
    // The first star gives no bonus, hence `stars - 1` below. The total is rounded once and not
    // built from the rounded step: a share of 0.124 at 3 stars gives 24.8, so 25 %, where two
    // steps of 12 would make 24.
    const int stars = rules::hero_stars(game, hero.id), step = math::to_int(math::round(100 * share));
    const std::string lead =
        stars > 1 ? text::filled("Бонус звёзд: +%d %%", math::to_int(math::round(100 * share * (stars - 1))))
                  : text::filled("С 2★ — +%d %%, дальше +%d %% за звезду:", step, step);
    // Takes the part of the role before the first comma, so "Пехота, защита" would read "пехота"
    // inside the sentence.
    const std::string troop = text::lower(text::trim(text::split(hero.role, ",").front()));
    return text::filled(
        "%s атаки, защиты и здоровья роду войск героя (%s) в его отряде, когда он основной. Знаки дают "
        "повтор героя в сундуке (10), сундуки и главы.",
        lead, troop);
}

void add_personal(Column& column, const GameState& game, const Hero& hero) {
    if (!hero.personal) return;
    // Level 0 means not open yet: the texts are dimmed and the stars needed are named instead of a
    // level.
    const int level = rules::personal_level(game, hero.id);
    const std::string state = level > 0
                                  ? text::filled(" · ур. %d", level)
                                  : text::filled(" · откроется с %d★", data().game.heroes.personal_star);
    column.add(UI::label(text::filled("Личное умение «%s»", hero.personal->name) + state, 20,
                         level > 0 ? UI::MANA : UI::DIM, true));
    column.add(UI::label(hero.personal->text, 18, level > 0 ? UI::CREAM : UI::DIM, true));
}

}  // namespace

void add_unlocking(Body& body, Column& column, const Hero& hero) {
    const GameState& game = body.game;
    // The same two numbers feed the caption, the bar and the exchange. Once `have` reaches `need`,
    // nothing is missing and the exchange button disappears.
    const int have = rules::hero_sh(game, hero.id), need = data().game.heroes.unlock_shards;
    auto open = named(UI::yellow_button(
                          "Открыть героя", [&body, id = hero.id] { unlock(body, id); }, 24, 220),
                      "HeroUnlock");
    UI::why(*open, rules::hero_unlock_why(game, hero.id));
    column.add(UI::card(UI::vbox(
        {head(body, hero, text::filled("Знаки героя %d / %d", have, need), std::move(open)),
         shard_bar(hero, have, need),
         UI::label(text::filled("%d знаков открывают героя. Знаки выпадают в сундуках призыва.", need), 18,
                   UI::DIM, true),
         exchange(body, hero, need - have)},
        8)));
}

void add_stars(Body& body, Column& column, const Hero& hero) {
    const GameState& game = body.game;
    const int have = rules::hero_sh(game, hero.id), cost = rules::hero_star_cost(game, hero.id);
    std::string title =
        text::filled("Звёзды %d / %d", rules::hero_stars(game, hero.id), rules::hero_star_max(hero.id));
    title += cost > 0 ? text::filled(" · знаки %d / %d", have, cost) : " · предел";

    std::unique_ptr<Button> button;
    // A cost above 0 means there is a next star. At the limit, leftover shards can be melted, all
    // of them at once; with none left there is no button.
    if (cost > 0) {
        button = named(UI::yellow_button(
                           "Звезда ★", [&body, id = hero.id] { raise_star(body, id); }, 24, 190),
                       "HeroStar");
        UI::why(*button, rules::hero_star_why(game, hero.id));
    } else if (have > 0) {
        button =
            named(UI::button(
                      text::filled("В медали · %d", have),
                      [&body, id = hero.id, have] { tell(body, id, action::hero_melt(body.game, id, have)); },
                      24, 190),
                  "HeroMelt");
    }
    auto block = UI::vbox({head(body, hero, std::move(title), std::move(button))}, 4);
    if (cost > 0) block->add(shard_bar(hero, have, cost));
    block->add(UI::label(star_bonus(game, hero), 18, UI::DIM, true));
    // Tokens can be swapped even when the shards suffice: with 12 of 10 the difference is −2,
    // which `exchange` would refuse, so it is raised to 1. With 4 of 10 it stays 6.
    if (cost > 0)
        if (auto swap = exchange(body, hero, std::max(1, cost - have))) block->add(std::move(swap));
    add_personal(*block, game, hero);
    column.add(UI::card(std::move(block)));
}
