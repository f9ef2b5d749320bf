/*
 * Builds the part of a hero's window where his skill cards are chosen: the slots, a button that
 * fills them, and the library below. What is chosen lives in a CardChoice kept by the Body, so it
 * survives when the views are built anew. Both entry points fetch it through the same helper,
 * which first turns it to the hero on show. A tap changes that choice and renews the body; the
 * next build then shows the new state. Slot 0 is the hero's own skill, slots 1 and 2 are for
 * training.
 */
#include "base/format.h"
#include "base/text.h"
#include "content/game.h"
#include "game/heroes/actions.h"
#include "game/heroes/card_pick.h"
#include "kit/ui.h"
#include "screens/shell/toasts.h"
#include "screens/windows/heroes/card_library.h"
#include "screens/windows/heroes/card_texts.h"
#include "screens/windows/heroes/emblems.h"
#include "screens/windows/heroes/hero_views.h"
#include "screens/windows/heroes/list.h"
#include "screens/windows/heroes/rhomb.h"
#include "screens/windows/heroes/summon_views.h"

namespace {

constexpr double SLOT = 96;

// The comparison has to come before `turn_to`, which overwrites `choice.hero`; afterwards a change
// of hero could no longer be noticed and the old search would stay. The reference is captured by
// tap handlers, so the choice must outlive the views.
CardChoice& card_choice(Body& body, const Hero& hero) {
    CardChoice& choice = body.remember<CardChoice>("card_choice");
    if (choice.hero != hero.id) card_search(body).clear();
    choice.turn_to(hero.id);
    return choice;
}

/// Chooses a training slot with the card in it, or neither when it was chosen already.
void select(Body& body, CardChoice& choice, int slot) {
    // The second line relies on this one having run: `choice.slot == slot` now means that the slot
    // has just been chosen. With slot 1 chosen, a tap on 1 gives NO_SLOT and an empty card, while
    // a tap on 2 gives slot 2 and whatever card lies in it.
    choice.slot = choice.slot == slot ? CardChoice::NO_SLOT : slot;
    choice.card = choice.slot == slot
                      ? rules::card_slots(body.game, choice.hero).at(static_cast<std::size_t>(slot))
                      : CardId();
    body.renew();
}

struct SlotTexts {
    std::string caption, below;
    Colour colour, below_colour;
};

std::unique_ptr<Control> slot_view(Rhomb::Look look, const SlotTexts& texts) {
    auto caption = UI::label(texts.caption, 20, texts.colour, true);
    auto below = UI::label(texts.below, 18, texts.below_colour, true);
    for (Label* const label : {caption.get(), below.get()})
        label->set_text_align(Align::CENTER, Align::BEGIN);
    return UI::expand(
        UI::vbox({std::make_unique<Rhomb>(std::move(look), SLOT), std::move(caption), std::move(below)}, 2));
}

// Takes for granted that the player owns the hero, as the record is dereferenced unchecked. It
// gets no tap handler, so slot 0 can't be chosen.
std::unique_ptr<Control> own_skill(const GameState& game, const Hero& hero) {
    return slot_view(
        {.picture = UI::face_tex(hero.id.text(), Texture::When::LATER), .edge = UI::GOLD},
        {hero.active_skill.name, text::filled("родное · %d / 5", rules::own_hero(game, hero.id)->skill),
         UI::GOLD, UI::CREAM});
}

std::unique_ptr<Control> training_slot(Body& body, CardChoice& choice, int slot) {
    const GameState& game = body.game;
    const auto place = static_cast<std::size_t>(slot);
    std::unique_ptr<Control> view;
    const SkillCard* const card = data().card(rules::card_slots(game, choice.hero).at(place));
    // `open_slots` counts the own skill too: 1 means that no training slot is open, 2 opens slot
    // 1, and 3 opens slot 2 as well.
    const bool is_chosen = choice.slot == slot, is_open = slot < rules::open_slots(game, choice.hero);
    if (!is_open) {
        // `slot_levels` lists training slots only, so slot 1 finds its level at index 0.
        view = slot_view(
            {.fill = Colour::hex("20242e"), .edge = Colour::hex("6a7080"), .locked = true},
            {SLOT_NAME.at(place), text::filled("ур. %d", data().game.skills.slot_levels.at(place - 1)),
             UI::DIM, UI::DIM});
    } else if (!card) {
        view = slot_view({.glyph = "+", .selected = is_chosen},
                         {SLOT_NAME.at(place), "пусто — нажмите", UI::CREAM, UI::GREEN});
    } else {
        Rhomb::Look look = Rhomb::of(card);
        look.selected = is_chosen;
        view =
            slot_view(std::move(look), {card->name, text::filled("ур. %d", rules::card_level(game, card->id)),
                                        colour_of(card->rarity), UI::CREAM});
    }
    // A closed slot gets no handler. `slot` is copied, while `body` and `choice` are references
    // that have to live as long as the view.
    if (is_open) view->on_tap = [&body, &choice, slot] { select(body, choice, slot); };
    return view;
}

/// Fills the open slots with the best free cards.
void auto_pick(Body& body, HeroId hero) {
    GameState& game = body.game;
    const std::vector<CardId> wanted = rules::pick_list(game, hero);
    if (wanted.empty()) return body.shell.toasts.show("Свободных карт нет");
    // One less than the open slots, as slot 0 isn't for training. With 3 open and one card wanted
    // the count is 1, and slot 2 is left as it was. The button is enabled only with more than one
    // slot open, which keeps the subtraction above zero before the unsigned cast.
    const auto count = std::min(static_cast<std::size_t>(rules::open_slots(game, hero) - 1), wanted.size());
    for (std::size_t i = 0; i < count; ++i) {
        const int slot = static_cast<int>(i) + 1;
        // Reads the slots anew on each pass, because the command before may have changed them, and
        // sends nothing for a card already in its place.
        if (rules::card_slots(game, hero).at(i + 1) == wanted[i]) continue;
        const Call call = action::skill_equip(game, hero, slot, wanted[i]);
        // The first refusal ends the whole pick; commands accepted before it are not taken back.
        if (!call) return body.shell.toasts.show(call.text);
    }
    std::vector<std::string> names;
    // Names what the open slots hold now, not what was sent, so cards that were already in place
    // are listed too.
    const CardSlots slots = rules::card_slots(game, hero);
    for (int slot = 1; slot < rules::open_slots(game, hero); ++slot)
        if (const SkillCard* const card = data().card(slots.at(static_cast<std::size_t>(slot))))
            names.push_back(card->name);
    body.shell.toasts.show("Подобрано: " + text::join(names, ", "));
}

std::unique_ptr<Row> pick_bar(Body& body, HeroId hero) {
    const GameState& game = body.game;
    const auto owned = std::ranges::count_if(
        data().cards, [&](const SkillCard& card) { return rules::has_card(game, card.id); });
    auto pick = UI::gold_button(
        "Подобрать", [&body, hero] { auto_pick(body, hero); }, 24, 190);
    pick->set_name("SkillPick");
    // With only the own skill open, or without a single card, there is nothing to pick.
    pick->set_enabled(rules::open_slots(game, hero) > 1 && owned > 0);
    auto row = UI::hbox(
        {std::move(pick), UI::expand(UI::label(text::filled("карт: %d из %d · книг умений: %d", owned,
                                                            data().cards.size(), game.daily.summon.books),
                                               20, UI::CREAM, true))});
    row->add(UI::button(
                 "Зал умений",
                 [&body] {
                     // The tab is set before the window opens, so that it finds the choice already
                     // made.
                     summon_choice(body).tab = SummonTab::skills;
                     body.shell.windows.open_above(window::summon, std::nullopt);
                 },
                 22, 170))
        .set_name("SkillHall");
    return row;
}

// The closed slots are explained first, since advice to tap one would be of no use then. An empty
// answer adds no label.
std::string hint(const GameState& game, const CardChoice& choice) {
    const auto& levels = data().game.skills.slot_levels;
    if (rules::open_slots(game, choice.hero) <= 1)
        return text::filled(
            "Первая ячейка выучки откроется на %d-м уровне героя, вторая — на %d-м. Карты дают «Зал умений» "
            "(призыв героев), путь новичка, дела дня и экспедиция.",
            levels[0], levels[1]);
    if (choice.slot == CardChoice::NO_SLOT && choice.card.empty())
        return "Нажмите на ячейку выучки, чтобы выбрать карту из библиотеки.";
    return "";
}

}  // namespace

// Null while no card is chosen; the caller has to expect that.
std::unique_ptr<Control> chosen_card(Body& body, const Hero& hero) {
    CardChoice& choice = card_choice(body, hero);
    return choice.card.empty() ? nullptr : card_tip(body, choice);
}

void add_hero_cards(Body& body, Column& column, const Hero& hero) {
    const GameState& game = body.game;
    CardChoice& choice = card_choice(body, hero);

    Row& slots = column.add(UI::hbox());
    slots.add(own_skill(game, hero)).set_name("SkillSlot0");
    for (const int slot : {1, 2})
        slots.add(training_slot(body, choice, slot)).set_name(text::filled("SkillSlot%d", slot));
    column.add(pick_bar(body, hero.id));
    const auto say = [&column](const std::string& text, const Colour& colour) {
        if (!text.empty()) column.add(UI::label(text, 20, colour, true));
    };
    // Only tells the player; the slots above stay open to taps, and whether a card may be changed
    // is left to the rules.
    if (rules::hero_busy(game, hero.id))
        say("Герой в походе: карты меняются, только когда он дома.", UI::RED);
    say(card_texts::cap_text(game, hero.id), UI::GOLD);
    say(hint(game, choice), UI::DIM);
    // The library is there only while a slot is chosen, so a second tap on the same slot folds it
    // away.
    if (choice.slot != CardChoice::NO_SLOT) column.add(card_library(body, choice));
}
