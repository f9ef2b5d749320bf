#include "base/format.h"
#include "content/game.h"
#include "content/races.h"
#include "content/resources.h"
#include "content/world.h"
#include "game/city/troops.h"
#include "game/march/gathering.h"
#include "game/march/refusals.h"
#include "game/march/squads.h"
#include "game/march/status.h"
#include "game/march/targets.h"
#include "game/progress/ruler.h"
#include "kingdom/kingdom.h"
#include "kit/ui.h"
#include "screens/windows/army/list.h"
#include "screens/windows/army/object_page.h"
#include "screens/windows/army/parts.h"
#include "screens/windows/heroes/list.h"

namespace {

int percent(double share) { return math::to_int(share * 100 + 1e-9); }

std::optional<ObjectOrder> tell_camp(const ObjectPage& page) {
    const bool is_band = page.object.kind == ObjectKind::roam;
    const Camp* const camp = data().camp(page.object.sub);
    if (is_band)
        page.say("Бродят по кругу и нападают на отряды, которые стоят или идут рядом (до 1,5 клетки).",
                 UI::DIM);
    if (!page.is_card) page.say(is_band ? "Войско отряда:" : "Войско лагеря:");
    page.add_army(rules::obj_army(page.game(), page.object));
    if (camp) {
        page.say(text::filled("Награда: %s, опыт героя %s%s", data().res_line(camp->reward.res),
                              text::fmt(camp->reward.commander_exp),
                              camp->reward.speedup ? ", ускоритель 60 мин" : ""),
                 UI::GREEN);
        const bool comes_back = page.game().is_offline() || page.object.born == 0;
        if (!page.is_card && comes_back)
            page.say(text::filled("Появляется снова через %d мин после разгрома", camp->respawn_min), UI::DIM)
                .set_name("respawn_line");
    }
    return ObjectOrder{MarchKind::attack, "Атаковать"};
}

// Where armies gather.

/// What own armies have gathered there and not yet taken out of the stock.
double gathered_at(const GameState& game, Id object) {
    double sum = 0;
    for (const March& march : game.marches)
        if (march.target.object == object && march.gather) sum += rules::gather_got(game, march, game.now());
    return sum;
}

std::string stock_line(const GameState& game, Id id) {
    const MapObject* const object = rules::obj(game, id);
    const double stock = object ? object->left.value_or(0) : 0, gathered = gathered_at(game, id);
    if (gathered <= 0) return text::filled("Запас: %s", text::fmt(stock));
    return text::filled("Осталось: %s из %s", text::fmt(std::max(0.0, stock - gathered)), text::fmt(stock));
}

std::string gathering_line(const GameState& game, Id id) {
    const auto march = std::ranges::find(game.marches, id, &March::id);
    if (march == game.marches.end() || march->phase != MarchPhase::work || !march->gather)
        return "Ваш отряд закончил сбор";
    return text::filled("Собирает %s: %s · ещё %s", hero_word(march->hero, "ваш отряд"),
                        rules::gather_line(game, *march),
                        text::fmt_time(static_cast<double>(march->work_end) - game.sys_time()));
}

std::optional<ObjectOrder> tell_source(const ObjectPage& page) {
    const GameState& game = page.game();
    const MapObject& object = page.object;
    const Id id = object.id;
    page.lines.add(UI::label([&game, id] { return stock_line(game, id); })).set_name("node_left");
    for (const March& march : game.marches)
        if (march.target.object == id && march.phase == MarchPhase::work && march.gather)
            page.lines
                .add(UI::label([&game, own = march.id] { return gathering_line(game, own); }, 22, UI::GREEN))
                .set_name("gather_here");

    const int mult = data().game.gather_speed_mult;
    if (object.kind == ObjectKind::node) {
        const Source* const source = data().game.resource_node.levels.find(object.level);
        page.say(text::filled("Сбор: %s в час. Объём сбора ограничен грузом отряда.",
                              text::fmt(source ? source->per_hour * mult : 0)),
                 UI::DIM);
        return ObjectOrder{MarchKind::gather, "Собирать"};
    }
    const Source* const source = data().resources.mana_points.find(object.level);
    page.say(text::filled("Сбор: %s маны в час × %d (ускорение этапа 1). Мана в городе не производится — "
                          "только здесь.",
                          text::fmt(source ? source->per_hour : 0), mult),
             UI::DIM);
    if (object.guard) {
        page.say("Проигранный бой охрану не ослабит — её нужно разбить за один бой.", UI::GOLD);
        page.say("Охрана (сначала бой):");
        page.add_army(rules::obj_army(game, object));
    }
    return ObjectOrder{MarchKind::gather, "Собирать"};
}

std::optional<ObjectOrder> tell_boss(const ObjectPage& page) {
    const MapObject& object = page.object;
    const Behemoth* const behemoth = data().behemoth(object.sub);
    if (!behemoth) return {};
    const double health = object.hp_left.value_or(behemoth->hp);
    page.say(behemoth->trait);
    page.say(text::filled("Здоровье: %s из %s", text::fmt(health), text::fmt(behemoth->hp)), UI::RED);
    page.lines.add(UI::bar(health, behemoth->hp, 520, 18, Colour::hex("d84a3a")))
        .set_align(Align::BEGIN, Align::CENTER);
    page.say(text::filled("Награда: %s", behemoth->reward), UI::GREEN);
    page.say(text::filled("Сбор: до %d своих отрядов, каждый со своим героем. Бегемот не лечится между "
                          "атаками.",
                          rules::rally_size(object)),
             UI::DIM);
    return ObjectOrder{MarchKind::attack, "Начать сбор"};
}

// Cities.

std::optional<ObjectOrder> tell_ai_city(const ObjectPage& page) {
    GameState& game = page.game();
    const AiCityId id(page.object.sub);
    const AiCity* const city = data().ai_city(id);
    if (!city) return {};
    const AiCityState* const state = game.ai.find(id);
    const Race race = state ? state->race : city->race;
    page.say(text::filled("Раса: %s · сила %s · %s", data().races[race].name,
                          text::fmt(rules::ai_power(game, id)), city->note));
    page.say("Гарнизон:");
    page.add_army(rules::ai_garrison(game, id), race);
    page.say(text::filled("Добыча с набега: %d%% незащищённых ресурсов. Ответный удар — через %s–%s\u00a0ч.",
                          percent(city->loot_share), text::fmt(city->revenge_hours.from),
                          text::fmt(city->revenge_hours.to)),
             UI::DIM);
    if (game.shield_until > game.now()) page.say("Нападение снимает ваш щит.", UI::RED);
    if (state && state->shield_until > game.now())
        page.lines.add(
            page.body.countdown("Щит ещё ", static_cast<double>(state->shield_until), 22, UI::MANA));
    return ObjectOrder{MarchKind::attack, "Набег"};
}

void tell_ally(const ObjectPage& page) {
    const MapObject& city = page.object;
    page.say(
        "Союзник по альянсу: на него нападать нельзя. Пришлите подкрепление — ваш отряд встанет в его "
        "городе и будет оборонять его вместе с хозяином.");
    const int room = page.game().world->reinforce_room(city.uid);
    page.say(data().race_words(
                 room > 0 ? text::filled("Посольство союзника примет ещё %s бойцов", text::fmt(room))
                          : "Мест для подкрепления у союзника нет — нужно посольство со свободными местами",
                 city.race),
             room > 0 ? UI::CREAM : UI::RED);
    auto button = UI::gold_button("Подкрепление", [&shell = page.body.shell, id = city.id] {
        shell.windows.open(window::march, id, MarchKind::reinforce, Vec2());
    });
    UI::why(*button, room > 0 ? "" : data().race_words("У союзника нет мест в посольстве", city.race));
    button->set_align(Align::BEGIN, Align::CENTER);
    page.lines.add(std::move(button));
}

std::optional<ObjectOrder> tell_city(const ObjectPage& page) {
    GameState& game = page.game();
    const MapObject& city = page.object;
    const bool is_mine = !city.uid.empty() && city.uid == game.uid;
    const bool is_ally = !is_mine && rules::is_ally(game, city.alliance);
    const bool has_shield = city.shield_until > game.now();
    page.say(text::filled("%s · %s %d · сила %s",
                          city.race == Race::none ? "?" : data().races[city.race].name,
                          building_word("town_hall", city.race), city.level, text::fmt(city.power)));
    page.say(city.tag.empty() ? "Без альянса" : text::filled("Альянс [%s]", city.tag),
             is_ally ? UI::GOLD : UI::CREAM);
    if (has_shield)
        page.lines.add(page.body.countdown("Щит ещё ", static_cast<double>(city.shield_until), 22, UI::MANA));
    const std::optional<PublicProfile> whose =
        is_mine ? std::nullopt : std::optional(rules::seen_profile(city));
    page.lines
        .add(UI::button("Профиль", [&shell = page.body.shell,
                                    whose] { shell.windows.open_above(window::profile, whose); }))
        .set_align(Align::BEGIN, Align::CENTER);
    if (is_mine) {
        page.say("Это ваш город.");
        return {};
    }
    if (is_ally) {
        tell_ally(page);
        return {};
    }
    page.say(text::filled("Победа — добыча с незащищённых ресурсов (%d%%) и щит проигравшему на %d ч. "
                          "Нападение снимает ваш щит новичка.",
                          percent(data().game.pvp.loot_share), math::to_int(data().game.pvp.loser_shield_h)),
             UI::DIM);
    if (!has_shield) return ObjectOrder{MarchKind::attack, "Атаковать город"};
    const std::string why =
        text::filled("Город под щитом ещё %s: напасть и разведать нельзя.",
                     text::fmt_time(static_cast<double>(city.shield_until) - game.sys_time()));
    page.say(why, UI::RED);
    auto button = UI::gold_button("У города щит", {});
    UI::why(*button, why);
    button->set_align(Align::BEGIN, Align::CENTER);
    page.lines.add(std::move(button));
    return {};
}

}  // namespace

std::optional<ObjectOrder> tell_object(const ObjectPage& page) {
    switch (page.object.kind) {
        case ObjectKind::camp:
        case ObjectKind::roam:
            return tell_camp(page);
        case ObjectKind::mana:
        case ObjectKind::node:
            return tell_source(page);
        case ObjectKind::ruins:
            page.say(
                "Любой отряд обыщет руины за 1 минуту: 60% — сундук с ресурсами, 30% — ускоритель, "
                "10% — медаль героя.");
            return ObjectOrder{MarchKind::ruins, "Обыскать"};
        case ObjectKind::boss:
            return tell_boss(page);
        case ObjectKind::ai:
            return tell_ai_city(page);
        case ObjectKind::player:
            return tell_city(page);
        case ObjectKind::flag:
            return tell_flag(page);
        case ObjectKind::shrine:
            return tell_shrine(page);
        case ObjectKind::afort:
            tell_fort(page);
            return {};
        case ObjectKind::gate:
            tell_gate(page);
            return {};
        case ObjectKind::holy:
            tell_holy(page);
            return {};
        case ObjectKind::fort:
            page.say(
                "Крепость королевства: здесь встают перенесённые города, её не штурмуют. Бьются за "
                "святилища.");
            return {};
        case ObjectKind::march:
        case ObjectKind::plot:
            break;
    }
    return {};
}
