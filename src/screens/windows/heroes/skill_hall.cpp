/*
 * Builds the panel where skill cards are drawn for scrolls, or without one while rules::free_today
 * allows it. Each build hands the state's last cards to the kept Draws and then shows either
 * question marks with the chances, or the cards that came. A press goes through draw_cards into
 * open_and_show, which gets the action, the words for a failure and the sound to play. Scrolls,
 * the free draw and the distance to the sure rarity are read from the game state while building,
 * so a change in them shows only in a new build.
 */
#include "game/heroes/skill_hall.h"

#include "base/format.h"
#include "base/text.h"
#include "content/game.h"
#include "content/skills.h"
#include "game/heroes/actions.h"
#include "game/heroes/skill_cards.h"
#include "game/heroes/skill_hall.h"
#include "kit/sound.h"
#include "kit/ui.h"
#include "screens/windows/heroes/emblems.h"
#include "screens/windows/heroes/reveal.h"
#include "screens/windows/heroes/rhomb.h"
#include "screens/windows/heroes/summon_views.h"

namespace {

constexpr std::size_t COLUMNS = 5;
constexpr int MANY = 10;
constexpr Colour PURPLE{0.16F, 0.08F, 0.26F, 0.94F};
// The question marks and the line of shares both run over this list, so a rarity left out here
// shows in neither.
constexpr std::array RARITIES{Rarity::common, Rarity::rare, Rarity::epic};

const CardSummonRules& chances() { return data().game.skills.summon; }

std::string share_text(Rarity rarity) {
    // The rarity's number is the index into both the names and the configured rates, so both must
    // follow the order of the enum; at() throws if either is too short.
    const auto place = static_cast<std::size_t>(rarity);
    return text::filled("%s %s %%", RARITY_NAME.at(place), rules::percent(chances().rates.at(place)));
}

std::unique_ptr<Label> centred(std::unique_ptr<Label> label) {
    label->set_text_align(Align::CENTER, Align::BEGIN);
    return label;
}

/// What can come, before anything has.
std::unique_ptr<Control> unknown_cards() {
    auto row = UI::hbox({}, 60);
    row->set_content_align(Align::CENTER);
    for (const Rarity rarity : RARITIES) {
        const Colour& colour = colour_of(rarity);
        row->add(UI::vbox({std::make_unique<Rhomb>(
                               Rhomb::Look{.fill = colour.darkened(0.5F), .edge = colour, .glyph = "?"}, 130),
                           centred(UI::label(share_text(rarity), 21, colour))},
                          4));
    }
    return row;
}

std::unique_ptr<Control> got_card(const CardRow& row, bool is_alone) {
    // Null for an id that the content doesn't know: the card then shows the bare id in cream
    // instead of a name in the colour of its rarity.
    const SkillCard* const card = data().card(row.id);
    auto name = centred(UI::label(card ? card->name : std::string(row.id.text()), is_alone ? 26 : 20,
                                  card ? colour_of(card->rarity) : UI::CREAM, true));
    auto news = centred(
        row.is_new ? UI::label("Новая!", is_alone ? 24 : 19, UI::GREEN)
                   : UI::label(text::filled("+%d осколков", data().game.skills.dup_shards), 19, UI::DIM));
    return UI::expand(UI::vbox(
        {std::make_unique<Rhomb>(Rhomb::of(card), is_alone ? 140 : 70), std::move(name), std::move(news)},
        2));
}

std::unique_ptr<Control> got_row(const Draws<CardRow>& draws) {
    constexpr double EACH = 0.12;
    const std::vector<CardRow>& rows = draws.shown();
    // One card gets one column, ten get two rows of five. There must be at least one card, which
    // skill_hall checks, or the grid would be asked for zero columns.
    auto grid = std::make_unique<Grid>(std::min(COLUMNS, rows.size()), Vec2{12, 8});
    for (std::size_t i = 0; i < rows.size(); ++i) {
        Control& card = grid->add(got_card(rows[i], rows.size() == 1));
        card.set_name(text::filled("SkillGot%d", i));
        // Each card is 0.12 later than the one before it, counted from shown_at, so the tenth
        // comes 1.08 after the first.
        reveal::pop(card, draws.shown_at(), EACH * static_cast<double>(i));
    }
    return grid;
}

std::unique_ptr<Label> shares_line() {
    std::vector<std::string> shares;
    for (const Rarity rarity : RARITIES) shares.push_back(share_text(rarity));
    return centred(UI::label(text::join(shares, " · "), 19, UI::DIM));
}

void draw_cards(Body& body, Draws<CardRow>& draws, int count, bool is_free) {
    open_and_show(
        body, draws, [count, is_free](GameState& game) { return action::skill_summon(game, count, is_free); },
        "Призыв не выполнен: сервер не подтвердил",
        [&sound = body.shell.sound](const std::vector<CardRow>&) { sound.play("chest"); });
}

std::unique_ptr<Control> buttons(Body& body, Draws<CardRow>& draws) {
    const int scrolls = body.game.daily.summon.scrolls;
    // Read once, so that the caption, the enabling and the action of the single draw agree on
    // whether it is free.
    const bool is_free = rules::free_today(body.game);
    auto one = UI::gold_button(
        is_free ? "Призвать бесплатно" : text::filled("Призвать · свиток (%d)", scrolls),
        [&body, &draws, is_free] { draw_cards(body, draws, 1, is_free); }, 25, 320);
    one->set_name("SkillSummon1");
    one->set_enabled(is_free || scrolls > 0);
    auto ten = UI::button(
        "Призвать ×10", [&body, &draws] { draw_cards(body, draws, MANY, false); }, 24, 220);
    ten->set_name("SkillSummon10");
    // Ten cards need ten scrolls even while a draw is free, since this press passes false for
    // is_free.
    ten->set_enabled(scrolls >= MANY);
    ten->set_align(Align::FILL, Align::CENTER);

    // The countdown gets a moment, not a length: what is left of the day by sys_time() is added to
    // now().
    auto free = is_free
                    ? UI::label("Бесплатно сейчас", 22, UI::GREEN)
                    : body.countdown("Бесплатно через ",
                                     static_cast<double>(body.game.now() + day_left(body.game.sys_time())),
                                     22, UI::DIM);
    return UI::hbox({std::move(one), std::move(ten), UI::spacer(20),
                     UI::label(text::filled("свитков: %d", scrolls), 22, UI::GOLD), UI::spacer(10),
                     std::move(free)});
}

}  // namespace

// The state is unused; the parameter keeps this overload in the same shape as the one for chests.
std::string drawn_text(const GameState& /*game*/, const std::vector<CardRow>& rows) {
    std::vector<std::string> names;
    for (const CardRow& row : rows)
        if (const SkillCard* const card = data().card(row.id)) names.push_back(card->name);
    return text::join(names, ", ");
}

std::unique_ptr<Control> skill_hall(Body& body) {
    const GameState& game = body.game;
    Draws<CardRow>& draws = body.keep<Draws<CardRow>>("cards");
    // Done before shown() is read, so that the choice between question marks and cards is made
    // with the state's last cards already handed over.
    draws.look(game.daily.summon.last_cards);

    auto column = UI::vbox({UI::title("Зал умений", 30)}, 10);
    if (draws.shown().empty()) {
        column->add(unknown_cards());
    } else {
        column->add(got_row(draws));
        column->add(shares_line());
    }
    // max() keeps a configured 0 from becoming a division by zero. With a pity of 10 and 23 cards
    // drawn, 10 - 23 % 10 leaves 7; with 20 drawn it leaves 10, so the count goes from 10 down to
    // 1 and never shows 0.
    const int every = std::max(1, chances().pity), left = every - game.daily.summon.cards_drawn % every;
    column->add(
        UI::label(text::filled("Свиток призыва умений — одна карта. Повтор карты даёт %d осколков. Каждый "
                               "%d-й призыв — редкая или выше (ещё %d). Народная эпическая выпадает "
                               "только своему народу.",
                               data().game.skills.dup_shards, every, left),
                  20, UI::CREAM, true));
    column->add(buttons(body, draws));
    return UI::card(std::move(column), PURPLE, colour_of(Rarity::epic));
}
