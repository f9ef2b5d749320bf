/*
 * Builds the library of skill cards and the panel about the chosen one. CardChoice is the state
 * they share: filters and taps on tiles write to it and renew the body, after which the list, the
 * highlights and the panel are made anew from it. Actions on a card go through one wrapper that
 * shows the result and renews as well. Searching by name works differently: it hides and shows
 * tiles that already exist, and its text is kept apart from the choice.
 */
#include "screens/windows/heroes/card_library.h"

#include "base/format.h"
#include "base/text.h"
#include "content/heroes.h"
#include "content/races.h"
#include "engine/text_field.h"
#include "game/heroes/actions.h"
#include "kit/ui.h"
#include "screens/shell/toasts.h"
#include "screens/windows/heroes/card_texts.h"
#include "screens/windows/heroes/emblems.h"
#include "screens/windows/heroes/rhomb.h"
#include "screens/windows/heroes/scheme.h"

namespace {

constexpr std::size_t COLUMNS = 4;
constexpr double SCHEME_WIDTH = 264;
constexpr Colour NOT_OWNED_EDGE = Colour::hex("5a6070");
constexpr Colour CHOSEN_BG{0.3F, 0.22F, 0.08F, 0.92F};

bool passes(const SkillCard& card, const CardChoice& choice) {
    using enum CardChoice::Type;
    // An unset rarity lets each card through. Both filters have to agree, so the type is looked at
    // only after the rarity has passed.
    if (choice.rarity && card.rarity != *choice.rarity) return false;
    if (choice.type == any) return true;
    // What is neither passive nor timed counts as an event card, so a new CardType would land
    // there unless it is added here.
    const auto type = card.type == CardType::passive ? passive : card.type == CardType::every ? every : event;
    return type == choice.type;
}

/// The player's own ones first, then the rarer ones.
std::vector<const SkillCard*> shown_cards(const GameState& game, const CardChoice& choice) {
    std::vector<const SkillCard*> cards;
    for (const SkillCard& card : data().cards)
        if (passes(card, choice)) cards.push_back(&card);
    // The pair compares ownership first, so an owned common card stands before an epic one that is
    // not owned. Stable sorting keeps cards that are equal in both in the order of the game data.
    std::ranges::stable_sort(cards, std::greater(), [&game](const SkillCard* card) {
        return std::pair(rules::has_card(game, card->id), card->rarity);
    });
    return cards;
}

// Serves both the rarity and the type row. The chosen value is written through a reference kept in
// the buttons, so it must outlive them.
template <class Value>
void add_filters(Body& body, Column& column, Value& chosen,
                 std::initializer_list<std::pair<Value, const char*>> values) {
    Row& row = column.add(UI::hbox({}, 6));
    for (const auto& [value, caption] : values) {
        Button& button = row.add(UI::expand(UI::button(
            caption,
            [&body, &chosen, value = value] {
                chosen = value;
                body.renew();
            },
            19)));
        if (chosen == value) UI::style_button(button, "gold");
    }
}

// For owned cards only, as the shards are looked up with at(). A card with 12 shards and a cost of
// 20 reads "12/20"; without a further upgrade the second number is left out.
std::string owned_text(const GameState& game, CardId card) {
    const int shards = game.skills.at(card).shards;
    const auto cost = rules::card_upgrade_cost(game, card);
    return text::filled("ур. %d · осколков %d", rules::card_level(game, card), shards) +
           (cost ? text::filled("/%d", cost->shards) : "");
}

/// Who wears it, or whom it is for.
std::unique_ptr<Label> tile_mark(const GameState& game, const SkillCard& card, HeroId hero) {
    // A wearer comes before the race: the mark is golden for the hero whose slots are open and of
    // another colour for anyone else. With no wearer, a card for all races or for the player's own
    // gets no mark.
    if (const Hero* const wearer = data().hero(rules::worn_by(game, card.id)))
        return UI::label(text::filled("на %s", wearer->short_name()), 17,
                         wearer->id == hero ? UI::GOLD : UI::MANA, true);
    if (card.race == Race::none || card.race == game.race) return nullptr;
    return UI::label(text::filled("народ: %s", data().races[card.race].name), 17, UI::DIM, true);
}

std::unique_ptr<Control> tile_card(Body& body, CardChoice& choice, const SkillCard& card) {
    const GameState& game = body.game;
    const bool is_owned = rules::has_card(game, card.id), is_chosen = choice.card == card.id;
    const auto cost = rules::card_upgrade_cost(game, card.id);
    // Looks at shards alone, so a green line does not promise that the mana is there too. The
    // upgrade button asks the rules for the full answer.
    const bool can_grow = cost && game.skills.at(card.id).shards >= cost->shards;
    const Colour& colour = colour_of(card.rarity);

    const Colour& state_colour = !is_owned ? UI::DIM : can_grow ? UI::GREEN : UI::CREAM;
    auto content =
        UI::vbox({std::make_unique<Rhomb>(Rhomb::of(&card), 50),
                  UI::label(card.name, 17, is_owned ? colour : UI::DIM, true),
                  UI::label(is_owned ? owned_text(game, card.id) : "не получена", 17, state_colour, true),
                  tile_mark(game, card, choice.hero)},
                 1);
    for (Label* const label : content->all<Label>()) label->set_text_align(Align::CENTER, Align::BEGIN);
    auto tile = UI::expand(UI::card(std::move(content), is_chosen ? CHOSEN_BG : UI::NAVY_CARD,
                                    is_owned ? colour : NOT_OWNED_EDGE));
    if (!is_owned) tile->item().set_tint(WHITE.with_alpha(0.6F));
    tile->set_name("SkillTile_" + std::string(card.id.text()));
    tile->on_tap = [&body, &choice, id = card.id] {
        // A second tap on the chosen card clears the choice, and card_tip then gives an empty
        // spacer.
        choice.card = choice.card == id ? CardId() : id;
        body.renew();
    };
    return tile;
}

/// A tile, and what it is found by.
struct Found {
    // Not owned: the tile belongs to the grid, and the pointer is good as long as the grid is.
    Control* tile;
    std::string name;
};

void show_found(const std::vector<Found>& tiles, std::string_view search) {
    // The needle takes the same form as the stored names, or equal words could fail to match. An
    // empty needle is found in each name, so clearing the field brings the tiles back.
    const std::string needle = card_texts::search_form(search);
    for (const auto& [tile, name] : tiles) tile->set_visible(name.find(needle) != name.npos);
}

/// Runs an action on a card, and says how it ended.
template <class Act>
Callback<void()> doing(Body& body, Act act) {
    // The action is copied into the callback, while the body is referred to. The renewal follows a
    // refusal as well as a success, so the controls match the state either way.
    return [&body, act] {
        const Call call = act(body.game);
        body.shell.toasts.show(call.text);
        body.renew();
    };
}

/// Puts the card into the chosen slot, or takes it out.
std::unique_ptr<Button> wear_button(Body& body, const CardChoice& choice, const SkillCard& card) {
    const GameState& game = body.game;
    const HeroId hero = choice.hero, wearer = rules::worn_by(game, card.id);
    const int slot = choice.slot;
    std::unique_ptr<Button> button;
    // The slot must be a real one here; card_actions checks for NO_SLOT before it calls. The card
    // may be worn in another slot of the same hero, and then it is offered for putting on, not for
    // taking off.
    if (rules::card_slots(game, hero).at(static_cast<std::size_t>(slot)) == card.id) {
        button = UI::button("Снять", doing(body, [hero, slot](GameState& state) {
                                return action::skill_unequip(state, hero, slot);
                            }));
    } else {
        // Moving a card between the hero's own slots takes it from nobody else, so no name is
        // given in that case.
        const Hero* const other = wearer == hero ? nullptr : data().hero(wearer);
        button = UI::gold_button(
            other ? text::filled("Надеть (снять с %s)", other->short_name()) : "Надеть",
            doing(body, [hero, slot, id = card.id](
                            GameState& state) { return action::skill_equip(state, hero, slot, id); }),
            20, 160);
    }
    button->set_name("SkillEquip");
    return button;
}

std::unique_ptr<Control> card_actions(Body& body, const CardChoice& choice, const SkillCard& card) {
    const GameState& game = body.game;
    auto row = UI::vbox({}, 6);
    if (choice.slot != CardChoice::NO_SLOT) row->add(wear_button(body, choice, card));
    // No cost means that there is no upgrade to offer, and the button is left out. One that exists
    // but cannot be paid for stays visible and disabled.
    if (const auto cost = rules::card_upgrade_cost(game, card.id)) {
        Button& button = row->add(UI::yellow_button(
            text::filled("Улучшить · %d оск. · %s маны", cost->shards, text::fmt(cost->mana)),
            doing(body, [id = card.id](GameState& state) { return action::skill_upgrade(state, id); }), 20));
        button.set_name("SkillUp");
        button.set_enabled(rules::skill_upgrade_why(game, card.id).empty());
    }
    if (const int books = game.daily.summon.books; books > 0)
        row
            ->add(UI::button(
                text::filled("Книга умений: +1 осколок (%d)", books),
                doing(body, [id = card.id](GameState& state) { return action::skill_book(state, id); }), 20))
            .set_name("SkillBook");
    return row;
}

}  // namespace

std::unique_ptr<Control> card_tip(Body& body, CardChoice& choice) {
    const GameState& game = body.game;
    const SkillCard* const card = data().card(choice.card);
    // Covers both no choice and an id that the game data does not know.
    if (!card) return UI::spacer();
    const bool is_owned = rules::has_card(game, card->id);
    // A card that is not owned is described as it would be at level 1, so the player can see what
    // it does before getting it.
    const int level = std::max(1, rules::card_level(game, card->id));
    const Colour& colour = colour_of(card->rarity);

    auto words = UI::vbox({scheme(card->target, {SCHEME_WIDTH, 128})}, 5);
    const auto say = [&words](const std::string& text, double size, const Colour& letters) {
        words->add(UI::label(text, size, letters, true));
    };
    say(text::filled("%s · %s", card->name, is_owned ? text::filled("ур. %d", level) : "не получена"), 23,
        colour);
    say(text::filled("%s · %s", text::capitalized(RARITY_NAME.at(static_cast<std::size_t>(card->rarity))),
                     card_texts::type_text(*card, level)),
        19, UI::DIM);
    say("Область: " + card_texts::form_text(*card), 19, UI::MANA);
    say(rules::card_text(*card, level), 20, UI::CREAM);
    // The preview of the next level stops at the top, where there is no further text to show. An
    // unowned card is previewed at level 2.
    if (level < TOP_CARD_LEVEL)
        say(text::filled("ур. %d: %s", level + 1, rules::card_text(*card, level + 1)), 18,
            Colour::hex("9aa2b4"));

    // The actions read the player's own state of the card, so they are offered for owned cards
    // alone.
    if (is_owned) words->add(card_actions(body, choice, *card));
    auto tip = UI::card(std::move(words), UI::NAVY_CARD, colour);
    tip->set_name("SkillTip");
    return tip;
}

std::unique_ptr<Control> card_library(Body& body, CardChoice& choice) {
    using enum CardChoice::Type;
    // The slot picks the heading through at(), so it must be a valid index of SLOT_NAME when the
    // library is opened.
    auto column = UI::vbox(
        {UI::label(text::filled("Библиотека — %s", SLOT_NAME.at(static_cast<std::size_t>(choice.slot))), 23,
                   UI::GOLD)},
        8);
    add_filters<std::optional<Rarity>>(body, *column, choice.rarity,
                                       {{std::nullopt, "Все"},
                                        {Rarity::common, "Обычные"},
                                        {Rarity::rare, "Редкие"},
                                        {Rarity::epic, "Эпические"}});
    add_filters<CardChoice::Type>(
        body, *column, choice.type,
        {{any, "Любые"}, {passive, "Постоянные"}, {every, "По времени"}, {event, "По событию"}});

    TextField& field = column->add<TextField>();
    field.set_name("SkillSearch");
    field.set_hint("Поиск по имени");
    // The search text lives outside the field, which is made anew on each call. Without it a tap
    // on a tile or filter would lose what was typed.
    std::string& search = card_search(body);
    field.set_text(search);

    std::vector<Found> tiles;
    Grid& grid = column->add<Grid>(COLUMNS, Vec2{8, 8});
    for (const SkillCard* const card : shown_cards(body.game, choice)) {
        Control& tile = grid.add(tile_card(body, choice, *card));
        // The name is brought to its search form once, and not again at each typed letter.
        tiles.push_back({&tile, card_texts::search_form(card->name)});
    }
    // Speaks of the rarity and type filters alone; a search that hides every tile leaves the grid
    // empty without this line.
    if (tiles.empty()) column->add(UI::label("Нет карт под этот фильтр.", 20, UI::DIM));
    // Applies the remembered search to the new tiles. It has to come before the list is moved into
    // the callback below.
    show_found(tiles, search);
    // Typing does not renew the body, as that would replace the very field the player is typing
    // in. The tile pointers stay good because the grid and the field sit in the same column.
    field.on_change = [&field, &search, tiles = std::move(tiles)] {
        search = field.text();
        show_found(tiles, search);
    };
    return UI::card(std::move(column));
}
