/*
 * Lays out the summoning window: a row of switches, and under it the skill hall, the odds, or the
 * chosen chest with what it last gave. The switches change the remembered SummonChoice and then
 * renew the body, and summon_window picks the content from that choice. Opening a chest notes the
 * moment for the rocking picture, runs the action through open_and_show, and hands the rows to
 * welcome. From there the reward either flies off at once or waits behind a splash for each new
 * hero. The chest's draws are kept in the body, so all these steps work on the same ones.
 */
#include "base/format.h"
#include "content/game.h"
#include "game/heroes/actions.h"
#include "game/heroes/skill_hall.h"
#include "game/heroes/summons.h"
#include "kit/sound.h"
#include "kit/ui.h"
#include "screens/shell/guide.h"
#include "screens/windows/heroes/emblems.h"
#include "screens/windows/heroes/list.h"
#include "screens/windows/heroes/odds.h"
#include "screens/windows/heroes/reveal.h"
#include "screens/windows/heroes/summon_views.h"

namespace {

// The size of the picture's box; the pivot for the rocking is worked out from it, too.
constexpr Vec2 CHEST{262, 228};

/// How a chest and its card look.
struct ChestLook {
    // icon and key name textures, title heads the card, tab is the caption of the switch, and
    // about is the text under the title.
    const char *icon, *key, *title, *tab, *about;
    // background and edge colour the card, light is the glow behind the chest.
    Colour background, edge, light;
};
constexpr ChestLook SILVER{
    "chest_silver",
    "key_silver",
    "Серебряный сундук",
    "Серебряный",
    "Обычные и редкие герои, знаки, медали, ускорители, ресурсы. Бесплатный — раз в 4 ч, копится до 2.",
    {0.1F, 0.17F, 0.3F, 0.92F},
    Colour::hex("b9c6da"),
    Colour::hex("8fb4ff")};
constexpr ChestLook GOLD{"chest_gold",
                         "key_gold",
                         "Золотой сундук",
                         "Золотой",
                         "Редкие, эпические и легендарные герои, знаки, медали. Бесплатно раз в сутки.",
                         {0.25F, 0.16F, 0.07F, 0.92F},
                         Colour::hex("e6c06a"),
                         Colour::hex("ffb84a")};
// Whatever isn't silver looks like gold, so a further kind of chest needs a case of its own here.
const ChestLook& look_of(Chest chest) { return chest == Chest::silver ? SILVER : GOLD; }

// The one place that knows the key "chests": the window, the switches and the end of the splashes
// must all reach the same draws.
Draws<SummonRow>& chest_draws(Body& body) { return body.keep<Draws<SummonRow>>("chests"); }

/// Each of them has his own feast, one after the other.
void celebrate(Guide& guide, std::vector<HeroId> heroes, const Callback<void()>& then) {
    // The end of the chain. With no heroes at all, then runs at once.
    if (heroes.empty()) return then();
    // A copy, because the erase below moves the next hero into the place that front() refers to.
    const HeroId first = heroes.front();
    heroes.erase(heroes.begin());
    // The callback owns the heroes that remain, as the local list is gone by the time a splash
    // ends. For two heroes A and B it holds B, then nothing, and the empty list calls then.
    guide.show_hero_splash(first,
                           [&guide, heroes = std::move(heroes), then] { celebrate(guide, heroes, then); });
}

void welcome(Body& body, const std::vector<SummonRow>& rows, Vec2 from) {
    Shell& shell = body.shell;
    std::vector<HeroId> heroes;
    // Only new heroes get a splash; shards and repeated heroes don't count here.
    for (const SummonRow& row : rows)
        if (row.type == SummonType::hero && row.is_new) heroes.push_back(row.id);
    // Without a new hero there is nothing to wait for, so the summed items fly from the button and
    // the rest is skipped.
    if (heroes.empty()) return shell.guide.fly_reward(rules::summon_summary(rows).items, from, "chest");
    // The draws are revealed and the body renewed only after the last splash. That step holds body
    // by reference and runs much later than this call, hence while_open around it.
    celebrate(shell.guide, heroes, body.while_open([&body] {
        chest_draws(body).reveal();
        body.renew();
    }));
    // Skipped if the same sound was already played at this frame's time, so that it isn't doubled.
    if (shell.sound.played_at("chest") < frames::now()) shell.sound.play("chest");
}

void open_chests(Body& body, Chest chest, int count, const Control& button) {
    // Noted before the action is sent, so the chest can rock without waiting for the server and
    // even if the summon then fails.
    body.keep("knocked_at", 0.0) = frames::now();
    open_and_show(
        body, chest_draws(body),
        [chest, count](GameState& game) { return action::summon(game, chest, count); },
        "Сундук не открыт: сервер не подтвердил призыв",
        [&body, from = button.on_canvas().center()](const std::vector<SummonRow>& rows) {
            welcome(body, rows, from);
        });
}

void add_switches(Body& body, SummonChoice& choice) {
    const GameState& game = body.game;
    Row& row = body.add(UI::hbox({}, 8));
    const auto add = [&](const std::string& name, const std::string& caption, bool has_free, bool is_chosen,
                         auto change) -> Button& {
        // The handler copies change and holds only body by reference, because the local lambda and
        // its arguments are gone when the button is pressed.
        Button& button = row.add(UI::expand(UI::button(caption + (has_free ? " (!)" : ""), [&body, change] {
            change();
            body.renew();
        })));
        button.set_name(name);
        if (is_chosen) UI::style_button(button, "gold");
        return button;
    };
    const bool on_heroes = choice.tab == SummonTab::heroes;
    add("SummonTab_heroes", "Сундуки героев", false, on_heroes,
        [&choice] { choice.tab = SummonTab::heroes; });
    add("SummonTab_skills", "Зал умений", rules::free_today(game), !on_heroes,
        [&choice] { choice.tab = SummonTab::skills; });
    row.add(UI::spacer(28));
    // Two stretching blanks stand where the two chest switches would be, so the tabs keep their
    // width when the player goes from one to the other.
    if (!on_heroes) {
        for (int i = 0; i < 2; ++i) row.add(UI::expand(UI::spacer()));
        return;
    }
    for (const Chest chest : {Chest::silver, Chest::gold}) {
        // Asked for both chests, not just the chosen one, since each switch carries its own mark
        // for a free opening, which has to appear when the time comes.
        body.renew_at(static_cast<double>(rules::summon_free_at(game, chest)));
        const bool is_chosen = choice.chest == chest;
        Button& button = add("SummonKind_" + std::string(name_of(chest)), look_of(chest).tab,
                             rules::summon_free(game, chest), is_chosen, [&body, &choice, chest] {
                                 // Choosing a chest also leaves the odds and clears the kept
                                 // draws, so one chest's result doesn't stay under the other.
                                 // Pressing the chest that is already chosen does the same.
                                 choice.chest = chest;
                                 choice.odds = false;
                                 chest_draws(body).clear();
                             });
        button.set_icon(UI::icon_tex(look_of(chest).icon), {44, 36});
    }
}

/// It rocks when somebody tries to open it.
std::unique_ptr<Control> chest_picture(Body& body, const ChestLook& look) {
    auto made = UI::spacer(CHEST.x, CHEST.y);
    made->set_align(Align::CENTER, Align::CENTER);
    made->add(UI::glow({}, look.light.with_alpha(0.55F))).place(Control::FULL, {-30, -30, 30, 30});
    Image& chest = made->add<Image>(UI::icon_tex(look.icon));
    chest.place(Control::FULL);
    // Near the bottom of the picture, at 131 by 193.8, so the chest rocks on its base and doesn't
    // spin about a corner.
    chest.item().set_pivot({CHEST.x / 2, 0.85 * CHEST.y});
    // The swing starts at 0.11 radians and shrinks evenly to nothing at 0.36, with about three
    // full swings in between (52 * 0.36 / 2π). Halfway, at 0.18, at most 0.055 is left. max()
    // holds it at 0 after that, so the chest ends upright.
    reveal::play(chest, body.keep("knocked_at", 0.0), 0.36, [&chest](double passed) {
        chest.item().set_rotation(0.11 * std::sin(passed * 52) * std::max(0.0, 1 - passed / 0.36));
    });
    return made;
}

std::unique_ptr<Control> key_row(Body& body, Chest chest, bool is_free) {
    const GameState& game = body.game;
    auto free = is_free
                    ? UI::label("Бесплатно сейчас", 22, UI::GREEN)
                    : body.countdown("Бесплатно через ",
                                     static_cast<double>(rules::summon_free_at(game, chest)), 22, UI::DIM);
    return UI::hbox({UI::image(UI::icon_tex(look_of(chest).key), {36, 36}),
                     UI::label(text::filled("ключей: %d", game.daily.summon.keys(chest)), 22), UI::spacer(16),
                     std::move(free)},
                    8);
}

std::unique_ptr<Control> chest_buttons(Body& body, SummonChoice& choice, bool is_free) {
    constexpr int MANY = 10;
    const Chest chest = choice.chest;
    const int keys = body.game.daily.summon.keys(chest);
    auto row = UI::hbox();
    const auto add = [&](const char* name, std::string caption, int count) -> Button& {
        Button& button = row->add(UI::gold_button(std::move(caption), nullptr, 25, count > 1 ? 180 : 290));
        // Set after the button is made, because the handler needs the button itself to know where
        // the reward flies from.
        button.on_press = [&body, &button, chest, count] { open_chests(body, chest, count, button); };
        button.set_name(name);
        return button;
    };
    // A free opening or a single key is enough. The action isn't told which of them it is, unlike
    // in the skill hall.
    add("SummonOne", is_free ? "Открыть бесплатно" : text::filled("Открыть · ключ (%d)", keys), 1)
        .set_enabled(is_free || keys > 0);
    // Left out, not greyed, with fewer than ten keys; a free opening doesn't count towards them.
    if (keys >= MANY) add("SummonTen", "Открыть ×10", MANY);
    Button& odds = row->add(UI::button("Шансы", [&body, &choice] {
        choice.odds = true;
        body.renew();
    }));
    odds.set_name("SummonChances");
    odds.set_align(Align::FILL, Align::CENTER);
    return row;
}

/// How near the sure gifts are.
std::unique_ptr<Control> pity_lines(const GameState& game, Chest chest) {
    auto column = UI::vbox({}, 4);
    column->set_name("SummonPity");
    column->set_align(Align::FILL, Align::CENTER);
    const auto add = [&column](const std::string& text, const Colour& colour, int left, int of) {
        // The bar fills as the gift comes nearer: with 12 left of 30 it stands at 18 of 30.
        column->add(UI::label(text, 20, colour, true));
        column->add(UI::bar(of - left, of, 100, 14, colour)).expand_width();
    };
    const SummonTable& table = data().game.summon;
    // Silver has a single count and returns here; gold keeps two separate ones, for epic and for
    // legendary.
    if (chest == Chest::silver) {
        const int left = rules::summon_silver_left(game);
        add(text::filled("Знаки редкого героя ×3 — через %d", left), colour_of(Rarity::rare), left,
            table.silver.pity.every);
        return column;
    }
    const int epic = rules::summon_epic_left(game), legendary = rules::summon_leg_left(game);
    add(text::filled("Эпический или выше — через %d", epic), colour_of(Rarity::epic), epic,
        table.gold.pity_epic);
    add(text::filled("Легендарный — не позже чем через %d", legendary), colour_of(Rarity::legendary),
        legendary, table.gold.pity_legendary);
    return column;
}

std::unique_ptr<Control> chest_card(Body& body, SummonChoice& choice) {
    const ChestLook& look = look_of(choice.chest);
    // Worked out once for both the key row and the buttons, so they can't disagree about a free
    // opening.
    const bool is_free = rules::summon_free(body.game, choice.chest);
    auto words =
        UI::expand(UI::vbox({UI::title(look.title, 34), UI::label(look.about, 22, UI::CREAM, true),
                             key_row(body, choice.chest, is_free), chest_buttons(body, choice, is_free)},
                            8));
    words->set_align(Align::FILL, Align::CENTER);
    auto pity = pity_lines(body.game, choice.chest);
    // At least 352 wide but with no share in the spare width, which goes to the words.
    pity->set_min_size({352, 0});
    pity->expand_width(0);
    return UI::card(UI::hbox({chest_picture(body, look), std::move(words), std::move(pity)}, 18),
                    look.background, look.edge);
}

}  // namespace

void summon_window(Body& body, std::optional<Chest> asked) {
    body.set_title("Призыв героев");
    SummonChoice& choice = summon_choice(body);
    // A chest asked for by the caller counts only in the first build; in later ones it would throw
    // the player back from what he has chosen since. The exchange stands first, so the flag is set
    // even when nothing was asked. The assignment also resets the tab to heroes and closes the
    // odds.
    if (bool& is_open = body.keep("open", false); !std::exchange(is_open, true) && asked)
        choice = {.chest = *asked};
    Draws<SummonRow>& draws = chest_draws(body);
    draws.look(body.game.daily.summon.last);

    add_switches(body, choice);
    if (choice.tab == SummonTab::skills) {
        body.add(skill_hall(body));
    } else if (choice.odds) {
        body.add(odds_card(body, choice));
    } else {
        body.add(chest_card(body, choice));
        // summon_result reads the first row, so it must not be called with no draws.
        if (!draws.shown().empty()) body.add(summon_result(body.game, draws));
    }
}
