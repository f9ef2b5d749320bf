#include "base/format.h"
#include "content/game.h"
#include "content/world.h"
#include "game/city/troops.h"
#include "game/march/refusals.h"
#include "game/march/targets.h"
#include "kingdom/gates.h"
#include "kingdom/holy.h"
#include "kingdom/kingdom.h"
#include "kingdom/lands.h"
#include "kit/ui.h"
#include "mapview/colours.h"
#include "mapview/object_look.h"
#include "screens/windows/alliance/list.h"
#include "screens/windows/alliance/site_buttons.h"
#include "screens/windows/army/list.h"
#include "screens/windows/army/object_page.h"
#include "screens/windows/army/parts.h"

namespace {

constexpr double HOUR = 3600;
constexpr Colour REFUSED = Colour::hex("ff8a7a");

std::string zone_name(int zone) {
    std::string name(gates::ZONE_NAME[math::clamp(zone, 0, 3)]);
    constexpr std::string_view RING = "Кольцо";
    if (name.starts_with(RING)) name.replace(0, RING.size(), "кольцо");
    return name;
}

std::int64_t own_soldiers(const GameState& game, const MapObject& site) {
    return rules::troops_total(site.donors.get(game.uid));
}

void tell_durability(const ObjectPage& page) {
    const MapObject& object = page.object;
    if (object.durability <= 0) return;
    const bool is_low = object.durability < object.durability_max / 2;
    const bool burns = fort_burns(object, page.game().sys_time());
    page.lines.add(UI::hbox({UI::label(text::filled("Прочность %s / %s", text::fmt(object.durability),
                                                    text::fmt(object.durability_max)),
                                       22),
                             UI::bar(object.durability, object.durability_max, 260, 18,
                                     Colour::hex(is_low ? "e8553a" : "e8c23a")),
                             UI::label(burns ? "горит" : "цела", 22, burns ? UI::RED : UI::GREEN)},
                            14));
}

void tell_building(const ObjectPage& page) {
    if (page.object.built_at > page.game().now())
        page.lines.add(page.body.countdown("Строится, ещё ", static_cast<double>(page.object.built_at), 22));
}

void tell_own_soldiers(const ObjectPage& page, std::int64_t own) {
    if (own > 0)
        page.say(text::filled("Ваших войск в гарнизоне: %s", text::fmt(static_cast<double>(own))), UI::GREEN);
}

/// Whoever has left the alliance may have soldiers there.
void add_way_back(const ObjectPage& page, std::int64_t own) {
    if (own == 0) return;
    tell_own_soldiers(page, own);
    page.lines.add(garrison_buttons(page.body, page.object, {.take_back = true}));
}

/// Members of an alliance can call each other; who is none, reads who can.
void add_rally(const ObjectPage& page, const char* caption) {
    const GameState& game = page.game();
    if (!game.is_offline() && !game.alliance.empty()) {
        page.lines.add(rally_button(page.body, page.object.id, caption))
            .set_align(Align::BEGIN, Align::CENTER);
        return;
    }
    page.say(game.is_offline() ? "Сбор альянса — в королевстве онлайн." : "Сбор объявляет участник альянса.",
             UI::DIM);
}

/// What gates and holy sites have in common.
template <class Status>
void tell_holder(const ObjectPage& page, const Status& status, std::string_view unheld) {
    const GameState& game = page.game();
    if (status.alliance.empty()) {
        page.say(std::string(unheld));
    } else {
        page.say(text::filled("Держит: альянс [%s]%s", status.tag, status.own ? " — ваш" : ""),
                 alliance_colour(status.alliance, game.alliance).lightened(0.15F));
        if (status.since > 0)
            page.lines.add(UI::label(
                [&game, since = status.since] {
                    return "Удерживает " + text::fmt_time(game.sys_time() - static_cast<double>(since));
                },
                22, UI::DIM));
    }
    page.say(text::filled(
        "Гарнизон: %s бойцов · ур. %d%s", text::fmt(static_cast<double>(status.garrison_n)), status.level,
        status.donors_n > 0 ? text::filled(" · стража и войска участников: %d", status.donors_n) : ""));
    page.add_army(status.garrison);
}

/// Whether the guard of a gate will be whole again, and when.
void tell_regeneration(const ObjectPage& page, const GateStatus& gate) {
    const GateKind kind = gates::kind_of(page.object);
    if (!gate.alliance.empty()) {
        if (gate.own)
            page.say(
                    "Сам гарнизон не восполняется: павших в штурмах заменяют только войска участников "
                    "(«Укрепить гарнизон»).",
                    UI::GOLD)
                .set_name("gate_regen");
        return;
    }
    if (gate.garrison_n >= rules::troops_total(gates::guard_army(kind))) return;
    const double whole_at = static_cast<double>(page.object.hit_at) + gates::cfg(kind).regen_h * HOUR;
    if (whole_at > page.game().sys_time())
        page.lines
            .add(page.body.countdown("Стража после штурма неполная. В полную силу вернётся через ", whole_at,
                                     22, UI::GOLD))
            .set_name("gate_regen");
    else
        page.say("Стража после штурма неполная — вернётся в полную силу в течение минуты", UI::GOLD)
            .set_name("gate_regen");
}

void tell_passage(const ObjectPage& page, const GateStatus& gate, bool is_shut_throne) {
    if (gate.pass) {
        page.say("Ваши отряды здесь проходят", UI::GREEN);
        return;
    }
    if (gate.own && is_shut_throne) {
        page.say("Для ваших отрядов закрыт до Битвы за Трон", REFUSED);
        return;
    }
    const char* const way =
        page.game().alliance.empty()
            ? "Вступите в альянс или создайте свой — даже из одного игрока: проход берут сбором альянса."
            : "Возьмите его сбором альянса.";
    page.say(text::filled("Для ваших отрядов закрыт: проходят только отряды альянса-хозяина. %s", way),
             REFUSED);
}

std::string_view camp_name(Id camp) {
    if (camp == "k1"_id) return "лагерь «Тарвелия»";
    if (camp == "k2"_id) return "лагерь «Пепельный Предел»";
    if (camp == "k3"_id) return "лагерь «Северная Марка»";
    return "ничьё";
}

}  // namespace

void tell_gate(const ObjectPage& page) {
    const GameState& game = page.game();
    const GateStatus gate = gates::view(*game.kingdom, page.object, game.alliance, game.uid, game.now());
    const bool is_throne = gates::kind_of(page.object) == GateKind::throne;
    const bool is_shut_throne = is_throne && !gate.throne_open;
    page.say(text::filled("%s — проход между землями: %s ↔ %s", gate.name,
                          zone_name(page.object.zone_outside.value_or(1)),
                          zone_name(page.object.zone_inside.value_or(2))));
    tell_holder(page, gate, "Держит: стража, проход ничей");
    tell_regeneration(page, gate);
    if (is_throne)
        page.say(gate.throne_open
                     ? "Идёт Битва за Трон: Врата Трона пропускают только альянс-хозяина"
                     : text::filled("Врата Трона открываются только в Битву за Трон (%s), до неё %s. Вне "
                                    "битвы закрыты для всех, и для хозяина.",
                                    gates::throne_window_text(), gates::fmt_wait(gate.throne_wait)),
                 UI::DIM);
    else if (gate.alliance.empty())
        page.say("Стража не пропускает никого: проход откроется только альянсу, который его возьмёт",
                 UI::DIM);
    tell_passage(page, gate, is_shut_throne);
    if (gate.own) {
        tell_own_soldiers(page, gate.mine);
        page.say(text::filled("Гарнизон примет до %s бойцов. Чужие альянсы берут проход сбором — чем больше "
                              "гарнизон, тем вернее он устоит.",
                              text::fmt(static_cast<double>(gate.cap))),
                 UI::DIM);
        page.lines.add(
            garrison_buttons(page.body, page.object, {.reinforce = true, .take_back = gate.mine > 0}));
        return;
    }
    add_way_back(page, gate.mine);
    page.say(
        "Проход берут только сбором альянса: победа над гарнизоном — проход у вашего альянса, союзники "
        "проходят в кольцо.",
        UI::DIM);
    if (is_shut_throne) {
        page.say("Врата Трона берут только в Битву за Трон", REFUSED);
        return;
    }
    if (!game.is_offline() && game.alliance.empty())
        page.lines
            .add(UI::yellow_button("Альянс",
                                   [&shell = page.body.shell] { shell.windows.open(window::alliance); }))
            .set_align(Align::BEGIN, Align::CENTER);
    else
        add_rally(page, "Сбор альянса на проход");
}

void tell_holy(const ObjectPage& page) {
    const GameState& game = page.game();
    const HolyStatus site = holy::view(page.object, game.alliance, game.uid);
    const std::string_view land = lands::land_of(game.kingdom->terrain(), page.object.at());
    page.say(text::filled(
        "%s — %s%s%s", holy::kind_of(page.object) == HolyKind::land ? "Святилище земель" : "Алтарь",
        zone_name(page.object.zone > 0 ? page.object.zone : 2), land.empty() ? "" : ", ", land));
    page.say(text::filled("Бонус всему альянсу-хозяину: %s", site.btext), UI::GREEN);
    tell_holder(page, site, "Держит: стража, святыня ничья");
    if (site.own) {
        tell_own_soldiers(page, site.mine);
        page.say(text::filled("Гарнизон примет до %s бойцов. Стража сама не восполняется — держат войска "
                              "альянса.",
                              text::fmt(static_cast<double>(site.cap))),
                 UI::DIM);
        page.lines.add(
            garrison_buttons(page.body, page.object, {.reinforce = true, .take_back = site.mine > 0}));
        return;
    }
    add_way_back(page, site.mine);
    page.say(
        "Святыню берут только сбором альянса: победа над гарнизоном — бонус вашему альянсу. Одинаковые "
        "бонусы нескольких святынь не складываются.",
        UI::DIM);
    add_rally(page, "Сбор альянса на святыню");
}

std::optional<ObjectOrder> tell_flag(const ObjectPage& page) {
    const MapObject& flag = page.object;
    page.say(
        text::filled("Земля альянса — круг %d клеток: +25%% к сбору ресурсов и маны, своим отрядам "
                     "быстрее.",
                     flag.land_radius > 0 ? static_cast<int>(flag.land_radius) : 5));
    tell_durability(page);
    tell_building(page);
    if (rules::is_ally(page.game(), flag.alliance)) return {};
    page.say("Охрана флага:");
    page.add_army(rules::obj_army(page.game(), flag));
    page.say(
        "Победа над охраной сбивает прочность на число уцелевших бойцов (не меньше 500). На нуле флаг "
        "сгорает. Без атак прочность через 10 минут чинится.",
        UI::DIM);
    return ObjectOrder{MarchKind::attack, "Атаковать флаг"};
}

void tell_fort(const ObjectPage& page) {
    const GameState& game = page.game();
    const MapObject& fort = page.object;
    page.say(text::filled("Владелец: альянс [%s]", fort.tag));
    page.say(text::filled("Крепость альянса: земля %d клеток вокруг, гарнизон из войск участников и стража.",
                          fort.land_radius > 0 ? static_cast<int>(fort.land_radius) : 8));
    tell_durability(page);
    tell_building(page);
    page.say(text::filled("Гарнизон — войска участников (%d) и стража:", fort.donors.size()));
    page.add_army(rules::obj_army(game, fort));
    const std::int64_t own = own_soldiers(game, fort);
    if (rules::is_ally(game, fort.alliance)) {
        tell_own_soldiers(page, own);
        page.lines.add(garrison_buttons(page.body, fort, {.reinforce = true, .take_back = own > 0}));
        return;
    }
    add_way_back(page, own);
    page.say(
        "Крепость берут только сбором альянса: победа над гарнизоном разбивает его и сбивает прочность "
        "на число уцелевших (не меньше 1000). На нуле крепость разрушена.",
        UI::DIM);
    add_rally(page, "Сбор альянса на крепость");
}

std::optional<ObjectOrder> tell_shrine(const ObjectPage& page) {
    const GameState& game = page.game();
    const MapObject& shrine = page.object;
    const bool is_own = shrine.owner == game.war_camp;
    const int level = shrine.level;
    page.say(text::filled("Альянс: %s", shrine.holder_tag.empty() ? "нет" : "[" + shrine.holder_tag + "]"));
    page.say(
        text::filled("Лагерь: %s%s · уровень %d", camp_name(shrine.owner), is_own ? " (ваш)" : "", level),
        shrine.owner.empty() ? UI::CREAM : camp_colour(shrine.owner));
    page.say(text::filled("Бонус лагерю-хозяину: %s", shrine.bonus_text), UI::GREEN);
    page.say(text::filled("Очки удержания: лагерю +%d/мин, альянсу +%d/мин", level, level));
    page.say(text::filled(
        "Гарнизон%s:",
        shrine.donors.empty() ? "" : text::filled(" — войска %d игроков и стража", shrine.donors.size())));
    page.add_army(shrine.garrison);
    if (const std::int64_t own = own_soldiers(game, shrine); own > 0)
        page.say(text::filled("Ваших войск в гарнизоне: %s — вернутся в город в конце войны",
                              text::fmt(static_cast<double>(own))),
                 UI::GREEN);
    if (is_own) {
        page.say(
            "Святилище вашего лагеря. Чужие альянсы и королевства-соперники приходят штурмом и сборами "
            "— чем больше гарнизон, тем вернее оно устоит.",
            UI::DIM);
        page.lines.add(garrison_buttons(page.body, shrine, {.reinforce = true}));
        return {};
    }
    page.say(text::filled("Победа — святилище вашего лагеря и альянса: бонус, %d очков лагерю и альянсу, %d "
                          "личных очков. Гарнизон хозяев будет разбит.",
                          100 * level, 200 * level),
             UI::DIM);
    return ObjectOrder{MarchKind::attack, "Штурм"};
}
