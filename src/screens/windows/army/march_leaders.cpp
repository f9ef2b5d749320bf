#include "base/format.h"
#include "content/heroes.h"
#include "content/table.h"
#include "game/city/troops.h"
#include "game/heroes/heroes.h"
#include "game/heroes/talents.h"
#include "game/march/actions.h"
#include "game/march/marches.h"
#include "game/march/squads.h"
#include "game/march/status.h"
#include "kit/ui.h"
#include "screens/shell/toasts.h"
#include "screens/windows/army/draft.h"
#include "screens/windows/army/order_button.h"
#include "screens/windows/army/parts.h"

// Who leads an army, and who is missing.

namespace {

constexpr double PORTRAIT = 104;

/// Another squad of the draft has him.
bool leads_another(const Draft& draft, HeroId hero) {
    return std::ranges::any_of(draft.army.squads, [&](const Squad& squad) {
        return &squad != &draft.army.squad() && squad.hero == hero;
    });
}

std::unique_ptr<Control> commander(Body& body, Draft& draft, const Hero& hero) {
    const bool is_chosen = draft.army.squad().hero == hero.id;
    const bool is_busy = rules::hero_busy(body.game, hero.id);
    const bool is_free = !is_busy && !leads_another(draft, hero.id);
    auto name = UI::label(std::string(hero.short_name()) + (is_busy ? " · в походе" : ""), 19,
                          is_chosen ? UI::GOLD : UI::CREAM);
    name->set_text_align(Align::CENTER, Align::BEGIN);
    auto card = UI::card(
        UI::vbox({UI::portrait(UI::face_tex(hero.id.text()), PORTRAIT, body.game.heroes.at(hero.id).level),
                  std::move(name)},
                 2),
        is_chosen ? Colour{0.16F, 0.22F, 0.34F, 0.95F} : UI::NAVY_CARD,
        is_chosen ? UI::GOLD : Colour{0.79F, 0.63F, 0.31F, 0.3F});
    card->set_name("hero_" + std::string(hero.id.text()));
    if (!is_free && !is_chosen) card->item().set_tint({0.55F, 0.55F, 0.6F, 0.7F});
    if (is_free && !is_chosen)
        card->on_tap = [&body, &draft, id = hero.id] {
            draft.army.squad().hero = id;
            body.renew();
        };
    return card;
}

std::string missing(const GameState& game) {
    const int out = rules::armies_out(game), slots = rules::march_slots(game);
    return out >= slots ? text::filled("Все отряды в походе (%d из %d)", out, slots) : "Все командиры заняты";
}

bool is_short_of_leaders(const GameState& game) {
    return rules::armies_out(game) >= rules::march_slots(game) ||
           std::ranges::all_of(game.heroes,
                               [&](const auto& hero) { return rules::hero_busy(game, hero.first); });
}

std::string busy_line(const GameState& game, const March& march) {
    return text::filled("%s · %s · %s бойцов", hero_word(march.hero, "Отряд"),
                        rules::march_status(game, march),
                        text::fmt(static_cast<double>(rules::soldiers_now(game, march))));
}

std::unique_ptr<Control> busy_march(Body& body, const March& march) {
    auto row = UI::hbox({UI::expand(UI::march_line(body.game, march.id, &busy_line, 20, UI::CREAM))});
    if (march.phase == MarchPhase::back) return row;
    const auto recall = [&body, id = march.id] {
        const Call called = action::recall(body.game, id);
        if (!called) body.shell.toasts.show(called.text);
        body.renew();
    };
    row->add(UI::button("Вернуть", recall, 22, 150)).set_name("busy_back");
    return row;
}

}  // namespace

std::unique_ptr<Control> squad_tabs(Body& body, Draft& draft) {
    const MapObject* const object = draft.object();
    const int level = object ? rules::rally_hero_level(*object) : 0;
    auto tabs = UI::hbox({}, 10);
    for (std::size_t i = 0; i < draft.army.squads.size(); ++i) {
        const bool is_current = i == draft.army.at;
        const auto choose = [&body, &draft, i] {
            draft.army.at = i;
            body.renew();
        };
        auto tab = is_current ? UI::gold_button("", choose, 22) : UI::button("", choose, 22);
        tab->set_name("squad" + std::to_string(i + 1));
        tabs->add(UI::expand(UI::titled(std::move(tab), [&draft, i, is_current] {
            const Army& troops = draft.army.squads[i].troops;
            return text::filled("%sОтряд %d · %s бойцов", is_current ? "▶ " : "", i + 1,
                                text::fmt(static_cast<double>(rules::troops_total(troops))));
        })));
    }
    return UI::vbox({UI::text_line(text::filled(
                         "Соберите до %d своих отрядов, у каждого свой командир. Отряды идут вместе и бьют "
                         "бегемота разом%s.",
                         draft.army.squads.size(),
                         level > 0 ? text::filled(", на дракона советуем героев %d+ уровня", level) : "")),
                     std::move(tabs)});
}

std::vector<Id> add_field_marches(Body& body, Draft& draft) {
    GameState& game = body.game;
    const bool can_be_sent =
        draft.kind == MarchKind::attack || draft.kind == MarchKind::gather || draft.kind == MarchKind::ruins;
    std::vector<Id> offered;
    if (draft.has_squads() || draft.target.object.empty() || !can_be_sent) return offered;
    for (const Id id : rules::march_ids(game)) {
        const March& march = *rules::march_by_id(game, id);
        if (march.phase != MarchPhase::idle ||
            !rules::redirect_block(game, id, draft.target, draft.kind, {}).empty())
            continue;
        offered.push_back(id);
        auto words = UI::text_line(
            text::filled("В поле стоит отряд: %s · %s бойцов", hero_word(march.hero, "без командира"),
                         text::fmt(static_cast<double>(rules::troops_total(march.troops)))));
        OrderButton order = order_button(body, {{id}, draft.target.object, draft.kind});
        order.button->set_text("Послать его · " + text::fmt_time(order.seconds));
        order.button->set_name("field_go");
        if (const std::string fear = warning_text(order.warning); !fear.empty())
            words->set_text(words->text() + "\n" + fear);
        body.add(UI::card(UI::hbox({UI::expand(std::move(words)), std::move(order.button)}, 16)));
    }
    return offered;
}

std::unique_ptr<Control> commanders(Body& body, Draft& draft) {
    auto cards = std::make_unique<Flow>(Vec2{10, 10});
    for (const Hero& hero : data().heroes)
        if (body.game.heroes.contains(hero.id)) cards->add(commander(body, draft, hero));
    const std::string title =
        draft.has_squads() ? text::filled("Командир отряда %d", draft.army.at + 1) : "Командир";
    return UI::vbox({UI::title(title, 24), std::move(cards)}, 6);
}

std::unique_ptr<Control> busy_block(Body& body, const std::vector<Id>& listed) {
    const GameState& game = body.game;
    if (!is_short_of_leaders(game)) return nullptr;
    auto rows = UI::vbox({UI::text_line(missing(game) + " — верните отряд, и он освободится, когда дойдёт до "
                                                        "города:",
                                        Colour::hex("ffb0a0"))});
    bool has_any = false;
    for (const March& march : game.marches) {
        const bool can_come_back = march.kind != MarchKind::scout && march.kind != MarchKind::cart &&
                                   !rules::in_rally_army(march) &&
                                   std::ranges::find(listed, march.id) == listed.end();
        if (!can_come_back) continue;
        has_any = true;
        rows->add(busy_march(body, march));
    }
    if (!has_any) return nullptr;
    auto card = UI::card(std::move(rows), UI::NAVY_CARD, UI::RED);
    card->set_name("busy_block");
    return card;
}

std::unique_ptr<Control> second_commanders(Body& body, Draft& draft) {
    const GameState& game = body.game;
    if (!rules::second_hero_open(game)) return nullptr;
    auto row = std::make_unique<Flow>(Vec2{10, 8});
    Squad& squad = draft.army.squad();
    for (const Hero& hero : data().heroes) {
        if (!game.heroes.contains(hero.id) || hero.id == squad.hero) continue;
        const auto choose = [&body, &squad, id = hero.id] {
            squad.hero2 = squad.hero2 == id ? HeroId() : id;
            body.renew();
        };
        const std::string name(hero.short_name());
        auto button =
            squad.hero2 == hero.id ? UI::yellow_button(name, choose, 20) : UI::button(name, choose, 20);
        button->set_icon(UI::face_tex(hero.id.text()), {40, 40});
        button->set_name("second_" + std::string(hero.id.text()));
        UI::why(*button, rules::hero_busy(game, hero.id) ? "Второй герой уже в походе" : "");
        row->add(std::move(button));
    }
    if (row->children().empty()) return nullptr;
    return UI::vbox(
        {UI::text_line("Второй командир — работает только его умение", UI::DIM, 20), std::move(row)}, 6);
}
