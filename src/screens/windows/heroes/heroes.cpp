#include "game/heroes/heroes.h"

#include "base/format.h"
#include "content/game.h"
#include "content/races.h"
#include "engine/controls.h"
#include "engine/frames.h"
#include "engine/scroll_area.h"
#include "game/heroes/summons.h"
#include "game/heroes/talents.h"
#include "kit/ui.h"
#include "screens/windows/heroes/emblems.h"
#include "screens/windows/heroes/hero_texts.h"
#include "screens/windows/heroes/hero_views.h"
#include "screens/windows/heroes/list.h"
#include "screens/windows/heroes/reveal.h"

namespace {

constexpr double ROSTER = 286, FACE = 82;
constexpr double CARD = 312;  ///< where the chosen card stands instead of the hero
/// The portrait makes room for talents.
constexpr Vec2 PICTURE{272, 400}, SMALL_PICTURE{196, 270};
constexpr std::array RARITY_PL{"Обычные", "Редкие", "Эпические", "Легендарные"};
constexpr Colour NOT_OWNED{0.35F, 0.35F, 0.35F};
constexpr Colour CHOSEN_BG{0.3F, 0.22F, 0.08F, 0.92F}, CHOSEN_EDGE = Colour::hex("ffe9a8");

/// Such values as some hero has, each once.
template <class T, class Value>
std::vector<T> values_of(const std::vector<const Hero*>& heroes, Value value) {
    std::vector<T> values;
    for (const Hero* const hero : heroes)
        if (const std::optional<T> one = value(*hero); one && std::ranges::find(values, *one) == values.end())
            values.push_back(*one);
    return values;
}

/// The filter after this one; after the last value come all heroes.
template <class T>
std::optional<T> next(const std::vector<T>& values, std::optional<T> now) {
    auto place = values.begin();
    if (now) place = std::ranges::find(values, *now);
    if (now && place != values.end()) ++place;
    return place == values.end() ? std::nullopt : std::optional(*place);
}

std::unique_ptr<Button> filter(const char* name, std::string caption, Callback<void()> change) {
    auto made = UI::expand(UI::button(std::move(caption), std::move(change), 18, 0.47 * ROSTER));
    made->set_name(name);
    return made;
}

std::unique_ptr<Row> filters(Body& body, HeroChoice& choice) {
    const GameState& game = body.game;
    const auto& heroes = data().race_heroes(game.race);
    auto rarities = values_of<Rarity>(heroes, [](const Hero& hero) { return std::optional(hero.rarity); });
    std::ranges::sort(rarities, std::greater());
    const auto troops = values_of<TroopType>(heroes, [](const Hero& hero) { return hero.troop; });
    return UI::hbox(
        {filter("HeroRarity",
                choice.rarity ? RARITY_PL.at(static_cast<std::size_t>(*choice.rarity)) : "Все редкости",
                [&body, &choice, rarities] {
                    choice.rarity = next(rarities, choice.rarity);
                    body.renew();
                }),
         filter("HeroTroop", choice.troop ? data().troop_name(*choice.troop, game.race) : "Все рода войск",
                [&body, &choice, troops] {
                    choice.troop = next(troops, choice.troop);
                    body.renew();
                })},
        6);
}

std::unique_ptr<Control> roster_card(Body& body, HeroChoice& choice, const Hero& hero) {
    const HeroRecord* const own = body.game.heroes.find(hero.id);
    const bool is_chosen = choice.hero == hero.id;
    auto face = UI::portrait(UI::face_tex(hero.id.text(), Texture::When::LATER), FACE, own ? own->level : 0);
    if (!own) face->item().set_tint(NOT_OWNED);

    auto words = UI::expand(
        UI::vbox({UI::label(std::string(hero.short_name()), 23, is_chosen ? UI::GOLD : UI::CREAM)}, 3));
    words->set_align(Align::FILL, Align::CENTER);
    if (own) {
        auto stars = emblems::stars(rules::hero_stars(body.game, hero.id), rules::hero_star_max(hero.id), 18);
        stars->set_align(Align::BEGIN, Align::CENTER);
        words->add(std::move(stars));
    }
    const auto [growth, is_ready] = hero_texts::growth(body.game, hero.id);
    if (!growth.empty()) words->add(UI::label(growth, 18, is_ready ? UI::GREEN : UI::DIM));

    auto content = UI::hbox({std::move(face), std::move(words)}, 8);
    if (is_ready) {
        auto badge = emblems::ready_badge(34);
        badge->set_align(Align::CENTER, Align::CENTER);
        content->add(std::move(badge));
    }
    auto card = UI::card(std::move(content), is_chosen ? CHOSEN_BG : UI::NAVY_CARD,
                         is_chosen ? CHOSEN_EDGE : colour_of(hero.rarity).darkened(0.25F));
    card->set_name("Hero_" + std::string(hero.id.text()));
    card->on_tap = [&body, &choice, id = hero.id] {
        choice.hero = id;
        body.renew();
    };
    return card;
}

std::unique_ptr<Column> roster(Body& body, HeroChoice& choice) {
    const GameState& game = body.game;
    auto column = UI::vbox({filters(body, choice)}, 6);
    column->set_min_size({ROSTER, 0});
    column->expand_width(0);
    bool is_empty = true;
    for (const Hero* const hero : data().race_heroes(game.race)) {
        if (choice.rarity && choice.rarity != hero->rarity) continue;
        if (choice.troop && choice.troop != hero->troop) continue;
        column->add(roster_card(body, choice, *hero));
        is_empty = false;
    }
    if (is_empty) column->add(UI::label("Таких героев нет", 20, UI::DIM));

    bool has_free = false;
    for (const Chest chest : {Chest::silver, Chest::gold}) {
        has_free |= rules::summon_free(game, chest);
        body.renew_at(static_cast<double>(rules::summon_free_at(game, chest)));
    }
    column
        ->add(UI::gold_button(has_free ? "Призыв (!)" : "Призыв",
                              [&body] { body.shell.windows.open_above(window::summon, std::nullopt); }))
        .set_name("HeroSummon");
    return column;
}

/// The star that has just come shines up and lands beside the others.
void add_stars_below(Control& picture, int lit, int of, double star, double grown_at) {
    const bool is_new = frames::now() - grown_at < 1 && lit > 0;
    auto stars = emblems::stars(is_new ? lit - 1 : lit, of, star);
    const double left = -stars->min_size().x / 2, step = (stars->min_size().x - star) / std::max(1, of - 1);
    stars->place(Control::BOTTOM_CENTER, {left, -star - 10, -left, -10});
    picture.add(std::move(stars));
    if (!is_new) return;
    Control& flash = picture.add<Control>();
    flash.place(Control::FULL);
    flash.set_drawing([](Item& item, Vec2 size) {
        item.draw_rect({0, 0, size.x, size.y}, Colour::hex("ffe9a8"));
    });
    reveal::flash(flash, grown_at);
    Control& last = picture.add(emblems::stars(1, 1, star));
    const double at = left + step * (lit - 1);
    last.place(Control::BOTTOM_CENTER, {at, -star - 10, at + star, -10});
    reveal::land(last, grown_at);
}

std::unique_ptr<Control> picture(Body& body, const Hero& hero, Vec2 area) {
    const GameState& game = body.game;
    const bool is_owned = game.heroes.contains(hero.id);
    const double star = area.x / 7.6;
    auto made = UI::spacer(area.x, area.y);
    made->set_align(Align::CENTER, Align::BEGIN);
    if (is_owned) {
        constexpr double BEYOND = 46;
        made->add(UI::glow({}, colour_of(hero.rarity).with_alpha(0.5F)))
            .place(Control::FULL, {-BEYOND, -BEYOND, BEYOND, BEYOND});
    }
    Image& face = made->add<Image>(UI::face_tex(hero.id.text(), Texture::When::LATER), Image::Fit::COVER);
    face.place(Control::FULL, {3, 3, -3, -3});
    if (!is_owned) face.item().set_tint(NOT_OWNED);
    Control& frame = made->add<Control>();
    frame.place(Control::FULL);
    frame.set_drawing([colour = colour_of(hero.rarity), star](Item& item, Vec2 size) {
        item.draw_box({4, size.y - star - 16, size.x - 4, size.y - 4},
                      {.fill = {0.02F, 0.03F, 0.08F, 0.72F}});
        item.draw_box({0, 0, size.x, size.y},
                      {.border = colour, .radius = Box::Corners(8), .border_width = Sides(4)});
    });
    add_stars_below(*made, rules::hero_stars(game, hero.id), rules::hero_star_max(hero.id), star,
                    body.keep(GROWN_AT, 0.0));
    return made;
}

std::unique_ptr<Control> portrait(Body& body, const Hero& hero, Vec2 area) {
    auto name = UI::title(hero.name, area == PICTURE ? 28 : 24);
    name->set_fit(Label::Fit::WRAPPED);
    auto role = UI::label(hero.role, 20, UI::CREAM, true);
    for (Label* const label : {name.get(), role.get()}) label->set_text_align(Align::CENTER, Align::BEGIN);
    auto column = UI::vbox({picture(body, hero, area), std::move(name), std::move(role)}, 8);
    column->set_min_size({area.x, 0});
    column->expand_width(0);
    return column;
}

void add_tabs(Body& body, Column& column, HeroChoice& choice, const Hero& hero) {
    const GameState& game = body.game;
    Row& row = column.add(UI::hbox());
    const auto add = [&](HeroTab tab, const char* name, std::string caption) {
        Button& button = row.add(UI::expand(UI::button(std::move(caption), [&body, &choice, tab] {
            choice.tab = tab;
            body.renew();
        })));
        button.set_name(name);
        if (choice.tab == tab) UI::style_button(button, "gold");
    };
    add(HeroTab::info, "HeroTab_info", "Сведения");
    add(HeroTab::skills, "HeroTab_skills", "Умения");
    add(HeroTab::talents, "HeroTab_talents",
        text::filled("Таланты (%d/%d)", rules::talent_used(game, hero.id),
                     rules::talent_points(game, hero.id)));
}

void add_missing_hero(Body& body, Column& column, const Hero& hero) {
    column.add(UI::label("Где взять: " + hero_texts::where(hero), 22, UI::CREAM, true));
    const ActiveSkill& skill = hero.active_skill;
    column.add(UI::label(text::filled("Умение «%s»: %s", skill.name, skill.description), 22, UI::MANA, true));
    if (const std::string note = hero_texts::area_note(hero); !note.empty())
        column.add(UI::label(note, 18, UI::DIM, true));
    add_unlocking(body, column, hero);
}

std::unique_ptr<Column> details(Body& body, HeroChoice& choice, const Hero& hero) {
    auto column = UI::expand(UI::vbox({}, 7));
    if (!body.game.heroes.contains(hero.id)) {
        add_missing_hero(body, *column, hero);
        return column;
    }
    add_tabs(body, *column, choice, hero);
    if (choice.tab == HeroTab::info) add_hero_info(body, *column, hero);
    if (choice.tab == HeroTab::skills) add_hero_cards(body, *column, hero);
    if (choice.tab == HeroTab::talents) add_talents(body, *column, hero);
    return column;
}

/// What stands between roster and details.
std::unique_ptr<Control> middle(Body& body, HeroTab tab, const Hero& hero) {
    if (!body.game.heroes.contains(hero.id) || tab == HeroTab::info) return portrait(body, hero, PICTURE);
    if (tab == HeroTab::talents) return portrait(body, hero, SMALL_PICTURE);
    auto card = chosen_card(body, hero);
    if (!card) card = portrait(body, hero, PICTURE);
    card->set_min_size({CARD, 0});
    card->expand_width(0);
    card->set_align(Align::FILL, Align::BEGIN);
    return card;
}

/// The details scroll by themselves, so that the others stay in sight. They begin at their top whenever the
/// player turns to something else.
ScrollArea& add_scrolled(Row& row, std::unique_ptr<Control> content, double height) {
    ScrollArea& area = row.add<ScrollArea>();
    area.set_min_size({0, height});
    area.add<Margins>(Sides(0, 0, 12, 0)).add(std::move(content));
    return area;
}

}  // namespace

void heroes_window(Body& body, HeroId asked) {
    const GameState& game = body.game;
    body.set_title("Командиры");
    HeroChoice& choice = body.remember<HeroChoice>("hero_choice");
    if (bool& is_open = body.keep("open", false); !std::exchange(is_open, true)) {
        if (!asked.empty()) choice.hero = asked;
        if (!rules::own_hero(game, choice.hero)) choice.hero = data().races[game.race].start_hero;
    }
    const Hero& hero = data().heroes.at(choice.hero);
    Row& row = body.add(UI::hbox({roster(body, choice), middle(body, choice.tab, hero)}, 16));
    ScrollArea& area = add_scrolled(row, details(body, choice, hero),
                                    window_layout::room(body.shell.windows.screen().size()));

    struct Place {
        HeroChoice seen;
        double offset = 0;
    };
    Place& place = body.keep<Place>("place");
    if (place.seen != choice) place = {choice};
    area.set_offset(place.offset);
    area.hear(area.scrolled, [&area, &place] { place.offset = area.offset(); });
    body.renew_on(body.controls()->resized);
}
