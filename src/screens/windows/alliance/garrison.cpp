/*
 * Lets the player send soldiers into a garrison of his alliance and call them back.
 * garrison_window() finds the site, trims the earlier choice to the soldiers still in town, and
 * adds a card for each kind of troop. The cards change the kept army and renew the body, so the
 * total, the buttons and the reason for a refusal are worked out anew. garrison_buttons() makes
 * the row that opens this window or takes the troops back.
 */
#include <cmath>

#include "base/format.h"
#include "game/city/troops.h"
#include "game/march/refusals.h"
#include "game/march/targets.h"
#include "kit/ui.h"
#include "screens/shell/errand.h"
#include "screens/windows/alliance/list.h"
#include "screens/windows/alliance/site_buttons.h"

namespace {

const char* explanation(ObjectKind kind) {
    switch (kind) {
        case ObjectKind::afort:
            return "Войска уходят из города в гарнизон крепости альянса и бьются со сборами чужих альянсов "
                   "вместе со стражей. Забрать их можно в любой момент из окна крепости; если гарнизон "
                   "разобьют, половина павших — в госпиталь.";
        case ObjectKind::holy:
            return "Войска уходят из города в гарнизон святыни и вместе со стражей держат её от сборов чужих "
                   "альянсов. Забрать их можно в любой момент из окна святыни; если гарнизон разобьют, "
                   "половина павших — в госпиталь.";
        case ObjectKind::gate:
            return "Войска уходят из города в гарнизон прохода и вместе со стражей держат его от сборов "
                   "чужих альянсов. Забрать их можно в любой момент из окна прохода; если гарнизон разобьют, "
                   "половина павших — в госпиталь.";
        default:
            return "Войска уходят из города в гарнизон святилища и защищают его от чужих альянсов и походов "
                   "соперников. Уцелевшие вернутся в конце войны; если святилище падёт, половина павших — в "
                   "госпиталь.";
    }
}

// The kind of site picks the request: a fort has its own, gates and holy sites share one, and the
// rest counts as a site of the war.
Task<Reply> send(Net& net, ObjectKind kind, Id site, Army army) {
    if (kind == ObjectKind::afort) return net.ask(request::fort_reinforce, site, std::move(army));
    if (kind == ObjectKind::gate || kind == ObjectKind::holy)
        return net.ask(request::gate_reinforce, site, std::move(army));
    return net.ask(request::war_reinforce, site, std::move(army));
}

// There are two requests here against three in send(): whatever is not a fort goes to gate_back.
// The caller decides through GarrisonOrders whether this is offered.
Task<Reply> take_back(Net& net, ObjectKind kind, Id site) {
    return kind == ObjectKind::afort ? net.ask(request::fort_back, site) : net.ask(request::gate_back, site);
}

/// From the map of the war the alliance's fort is not to be seen, but the kingdom tells of it.
std::optional<MapObject> site_of(const Body& body, Id site) {
    // What stands on the present map comes first; the alliance's own fort steps in only if its id
    // is the one asked for.
    if (const MapObject* const object = rules::obj(body.game, site)) return *object;
    const AllianceView& alliance = body.shell.net.alliance();
    if (!alliance.fort || alliance.fort->id != site) return std::nullopt;
    return fort_of(alliance);
}

std::unique_ptr<Control> troop_card(Body& body, Army& chosen, Troop troop, double have) {
    struct Step {
        const char* text;
        double share;
    };
    constexpr Step STEPS[] = {{"+10%", 0.1}, {"+50%", 0.5}, {"все", 1}};
    // The tier is written as that many strokes, so tier 3 reads "III".
    auto row = UI::hbox(
        {UI::troop_icon(troop.type, 44),
         UI::expand(UI::label(text::filled("%s %s: %s из %s", data().troop_name(troop.type, body.game.race),
                                           std::string(static_cast<std::size_t>(troop.tier), 'I'),
                                           text::fmt(chosen.get(troop)), text::fmt(have)),
                              24))},
        12);
    for (const Step& step : STEPS) {
        auto more = UI::button(
            step.text,
            [&body, &chosen, troop, have, share = step.share] {
                // chosen outlives this filling of the window, while share is copied because step
                // ends with the loop. Renewing brings the numbers and the refusal up to date.
                chosen[troop] = more_soldiers(chosen.get(troop), have, share);
                body.renew();
            },
            22, 110);
        // The step is part of the name, so the three buttons of a card can be told apart.
        more->set_name(troop.text() + step.text);
        row->add(std::move(more));
    }
    return UI::card(std::move(row));
}

}  // namespace

// alliance.fort must be set. Only id, kind, tag and building time are filled in; all else keeps
// its default.
MapObject fort_of(const AllianceView& alliance) {
    MapObject fort{.id = alliance.fort->id, .kind = ObjectKind::afort, .tag = alliance.tag};
    fort.built_at = alliance.fort->built_at;
    return fort;
}

// Adds a share of all that are there, not of those still left, but at least one soldier and never
// beyond have. With 25 at home, 10% adds floor(2.5) = 2; with 5 at home it would add 0, so 1 is
// added. From 20 chosen of 25, 50% gives 20 + 12 = 32, cut to 25.
double more_soldiers(double chosen, double have, double share) {
    return std::min(have, chosen + std::max(1.0, std::floor(have * share)));
}

void garrison_window(Body& body, Id site) {
    const GameState& game = body.game;
    body.set_compact({1180, 0});
    body.renew_with(site);
    const std::optional<MapObject> object = site_of(body, site);
    if (!object) {
        body.set_title("Гарнизон");
        body.add(UI::label("Здесь больше ничего нет.", 22, UI::CREAM, true));
        return;
    }
    const ObjectKind kind = object->kind;
    body.set_title(kind == ObjectKind::afort
                       ? text::filled("Гарнизон крепости [%s]", object->tag)
                       : "Гарнизон: " + (object->name.empty() ? "святилище" : object->name));
    body.add(UI::label(game.bw(explanation(kind)), 22, UI::CREAM, true));

    Army& chosen = body.keep<Army>("chosen");
    // Soldiers may have left the town since they were chosen. If 30 were chosen and 12.7 are there
    // now, 12 remain chosen. Kinds with nobody left are not copied, so an empty army means that
    // nobody is chosen, which the buttons below rely on.
    Army can_go;
    for (const auto& [troop, n] : game.troops) {
        const double have = std::floor(n);
        if (have < 1) continue;
        if (const double wanted = std::min(chosen.get(troop), have); wanted > 0) can_go[troop] = wanted;
    }
    // The kept object itself is filled again, because the buttons hold references to it.
    chosen = std::move(can_go);
    bool has_soldiers = false;
    for (const auto& [troop, n] : game.troops) {
        // Counts can have fractions; 0.8 of a soldier gets no card, just as it was skipped above.
        if (n < 1) continue;
        has_soldiers = true;
        body.add(troop_card(body, chosen, troop, std::floor(n)));
    }
    if (!has_soldiers) {
        body.add(UI::label("В городе нет свободных войск.", 22, UI::DIM, true));
        return;
    }
    auto go = UI::gold_button("Отправить в гарнизон", {}, 26, 340);
    go->set_name("garrison_go");
    // The army is read when the button is pressed, but the refusal is worked out now. Whatever
    // changes chosen must therefore renew the body.
    make_errand(
        body, *go, [&net = body.shell.net, kind, site, &chosen] { return send(net, kind, site, chosen); },
        [&body](const Reply& answer) {
            if (answer) body.close();
        },
        chosen.empty() ? "Выберите войска"
                       : rules::garrison_block(*object, rules::troops_total(chosen), game.now()));
    const auto reset = [&body, &chosen] {
        chosen.clear();
        body.renew();
    };
    auto none = UI::button("Сбросить", reset, 24, 180);
    UI::why(*none, chosen.empty() ? "Пока никто не выбран" : "");
    body.add(UI::hbox(
        {std::move(none), UI::expand(UI::label("В гарнизон: " + text::fmt(army_size(chosen)), 24, UI::GOLD)),
         std::move(go)},
        14));
}

// With neither order allowed the row is empty, not null.
std::unique_ptr<Row> garrison_buttons(Body& body, const MapObject& site, GarrisonOrders orders) {
    auto row = UI::hbox({}, 14);
    if (orders.reinforce) {
        Button& reinforce = row->add(UI::gold_button(
            "Укрепить гарнизон",
            [&windows = body.shell.windows, id = site.id] { windows.open(window::garrison, id); }, 26, 300));
        reinforce.set_name("reinforce");
        // Checked for a single soldier, as the real number is chosen later in the window that
        // opens.
        UI::why(reinforce, rules::garrison_block(site, 1, body.game.now()));
    }
    if (!orders.take_back) return row;
    Button& back = row->add(UI::button("Забрать свои войска", {}, 24, 300));
    back.set_name("take_back");
    // Kind and id are copied, since site is only borrowed for this call.
    make_errand(
        body, back,
        [&net = body.shell.net, kind = site.kind, id = site.id] { return take_back(net, kind, id); },
        [&body](const Reply&) { body.close(); });
    return row;
}
