#include "base/format.h"
#include "base/text.h"
#include "content/world.h"
#include "game/actions.h"
#include "game/march/squads.h"
#include "game/march/targets.h"
#include "kingdom/kingdom.h"
#include "kit/settings.h"
#include "kit/ui.h"
#include "mapview/kingdom_map.h"
#include "screens/shell/guide.h"
#include "screens/shell/toasts.h"
#include "screens/windows/army/draft.h"
#include "screens/windows/army/parts.h"
#include "screens/windows/list.h"

namespace {

using Level = FightWarning::Level;

std::string target_name(const Draft& draft) {
    if (draft.target.empty()) return cell_text(draft.to);
    if (const MapObject* const object = draft.object()) return rules::obj_name(*object);
    const std::optional<FieldMarch> march = draft.game->world->field_obj(*draft.game, draft.target);
    return march ? rules::obj_name(*march) : "";
}

std::string title_of(const Draft& draft) {
    const char* const what = draft.is_rally()                     ? "Сбор на бегемота: "
                             : draft.kind == MarchKind::reinforce ? "Подкрепление: "
                                                                  : "Поход: ";
    return what + target_name(draft);
}

// Where it goes, and with what chances.

std::string strength_line(Draft& draft) {
    const MarchProspect& prospect = draft.prospect();
    return text::filled("Бойцов: %s · сила %s · груз %s", text::fmt(prospect.soldiers),
                        text::fmt(prospect.power), text::fmt(prospect.load));
}

std::string way_line(Draft& draft) {
    const MarchProspect& prospect = draft.prospect();
    std::vector<std::string> parts;
    if (prospect.faster > 0) parts.push_back(text::filled("быстрее: по своей земле +%d %%", prospect.faster));
    std::vector<std::string> over;
    if (prospect.crossings.bridges > 0) over.emplace_back(prospect.crossings.bridges > 1 ? "мосты" : "мост");
    if (prospect.crossings.passes > 0)
        over.emplace_back(prospect.crossings.passes > 1 ? "перевалы" : "перевал");
    if (prospect.flies)
        parts.emplace_back("летуны — напрямик");
    else if (!over.empty())
        parts.push_back("через " + text::join(over, " и "));
    return text::join(parts, " · ");
}

std::string enemy_line(Draft& draft) {
    const MapObject* const object = draft.object();
    if (!object) return "";
    if (const Behemoth* const behemoth = data().behemoth(object->sub);
        behemoth && object->kind == ObjectKind::boss)
        return text::filled("Здоровье бегемота: %s из %s", text::fmt(object->hp_left.value_or(behemoth->hp)),
                            text::fmt(behemoth->hp));
    const double enemy = draft.prospect().fight.enemy;
    return enemy > 0 ? text::filled("Сила врага: %s", text::fmt(enemy)) : "";
}

std::string chances(const FightWarning& warning) {
    if (warning.level == Level::low)
        return text::filled("Враг сильнее: шанс низкий (ваша сила %s против %s)", text::fmt(warning.mine),
                            text::fmt(warning.enemy));
    if (warning.level == Level::none || !warning.forecast) return "";
    return text::filled("Шанс средний: в %d из %d боёв поражение (%s против %s)",
                        warning.forecast->runs - warning.forecast->wins, warning.forecast->runs,
                        text::fmt(warning.mine), text::fmt(warning.enemy));
}

std::string go_text(Draft& draft) {
    const MarchProspect& prospect = draft.prospect();
    if (!prospect.refusal.empty()) return prospect.refusal;
    if (draft.is_rally()) return "Начать сбор";
    const char* const text = draft.kind == MarchKind::reinforce ? "В подкрепление"
                             : draft.kind == MarchKind::move    ? "Марш"
                                                                : "В поход";
    return prospect.seconds ? text::filled("%s · ⏱ %s", text, text::fmt_time(*prospect.seconds)) : text;
}

// Off it goes.

Call send(Draft& draft) {
    GameState& game = *draft.game;
    const std::vector<Squad> squads = rules::chosen_squads(draft.army);
    if (squads.empty()) return {ActionResult::refused("Выберите войска")};
    if (draft.is_rally()) {
        std::vector<SquadOrder> orders;
        for (const Squad& squad : squads) orders.push_back({squad.hero, squad.troops});
        return action::send_rally(game, draft.target, orders);
    }
    const Squad& squad = squads.front();
    const OrderPoint to = draft.target.empty() ? OrderPoint(draft.to) : OrderPoint();
    return action::send_march(game, draft.target, squad.troops, OrNone<HeroId>(squad.hero), draft.kind, to,
                              OrNone<HeroId>(squad.hero2), draft.stays);
}

void go(Body& body, Draft& draft) {
    Shell& shell = body.shell;
    const bool is_rally = draft.is_rally();
    const Call sent = send(draft);
    if (!sent) return shell.toasts.show(sent.text);
    const Id march = shell.game.marches.empty() ? Id() : shell.game.marches.back().id;
    body.close();
    shell.guide.show_screen(View::map);
    shell.map.select({march});
    shell.guide.mute_ring(march);
    shell.toasts.show(is_rally ? "Сбор выступил" : "Отряд выступил");
}

std::unique_ptr<Control> go_button(Body& body, Draft& draft) {
    auto made = UI::gold_button(
        "", [&body, &draft] { go(body, draft); }, 28, 420);
    made->set_name("go");
    made->set_min_size({420, 84});
    made->set_align(Align::END, Align::CENTER);
    const auto show = [&button = *made, &draft, was_strong = false]() mutable {
        const MarchProspect& prospect = draft.prospect();
        button.set_text(go_text(draft));
        UI::why(button, prospect.refusal);
        const bool is_strong = prospect.fight.level == Level::low;
        if (std::exchange(was_strong, is_strong) != is_strong)
            UI::style_button(button, is_strong ? "red" : "green");
    };
    made->every(0, show);
    return made;
}

/// Only what defends a place for good is worth staying at.
bool can_stay(const Draft& draft) {
    const MapObject* const object = draft.object();
    if (!object || draft.kind != MarchKind::attack || draft.is_rally()) return false;
    switch (object->kind) {
        case ObjectKind::ai:
        case ObjectKind::boss:
        case ObjectKind::shrine:
        case ObjectKind::fort:
        case ObjectKind::afort:
            return true;
        default:
            return false;
    }
}

std::unique_ptr<Control> stay_box(Draft& draft) {
    constexpr double BOX = 28;
    auto box = UI::spacer(BOX, BOX);
    box->set_align(Align::BEGIN, Align::CENTER);
    Control& sign = *box;
    sign.set_drawing([&draft](Item& item, Vec2 size) {
        item.draw_rect({0, 0, size.x, size.y}, {0, 0, 0, 0.4F});
        item.draw_rect_outline({1, 1, size.x - 1, size.y - 1}, UI::GOLD, 2);
        if (!draft.stays) return;
        const Vec2 tick[] = {{6, 14}, {12, 21}, {23, 7}};
        item.draw_polyline(tick, UI::GOLD, 4, true);
    });
    auto row = UI::hbox({std::move(box), UI::label("Оставаться на месте после победы", 22),
                         UI::label("(отряд займёт слот)", 20, UI::DIM)});
    row->set_min_size({0, 48});
    row->set_name("stay");
    row->on_tap = [&draft, &sign] {
        draft.stays = !draft.stays;
        settings::set(settings::STAY, draft.stays);
        sign.redraw();
    };
    return row;
}

std::unique_ptr<Control> warning_row(Body& body, Draft& draft) {
    auto row = UI::hbox({}, 14);
    Label& words = row->add(UI::label("", 22, UI::GOLD, true));
    words.set_name("warning");
    row->add(UI::button(
        "Обучить", [&shell = body.shell] { shell.windows.open(window::building, "barracks"); }, 22, 150));
    const auto show = [&row = *row, &words, &draft] {
        const FightWarning& warning = draft.prospect().fight;
        const std::string text = chances(warning);
        row.set_visible(!text.empty());
        words.set_text(text);
        words.set_colour(warning.level == Level::low ? UI::RED : UI::GOLD);
    };
    row->every(0, show);
    show();
    return row;
}

/// Lines that have nothing to say take no room.
std::unique_ptr<Column> lines(Draft& draft) {
    auto made = UI::vbox({}, 4);
    const auto add = [&](std::string (*tell)(Draft&), double size, const Colour& colour, const char* name) {
        Label& line = made->add(UI::label("", size, colour, true));
        line.set_name(name);
        const auto show = [&line, &draft, tell] {
            line.set_text(tell(draft));
            line.set_visible(!line.text().empty());
        };
        show();
        made->every(0, show);
    };
    add(&strength_line, 24, UI::CREAM, "strength");
    add(&enemy_line, 22, UI::CREAM, "enemy");
    add(&way_line, 20, UI::DIM, "way");
    return made;
}

std::unique_ptr<Control> summary(Body& body, Draft& draft) {
    auto words = UI::expand(lines(draft));
    words->set_align(Align::FILL, Align::CENTER);
    auto content =
        UI::vbox({UI::hbox({std::move(words), go_button(body, draft)}, 20), warning_row(body, draft)}, 8);
    if (can_stay(draft)) content->add(stay_box(draft)).move_to(0);
    return UI::card(std::move(content));
}

}  // namespace

Draft::Draft(GameState& game, MarchTarget target, MarchKind kind, Vec2 to)
    : game(&game), target(target), kind(kind), to(to), stays(settings::get(settings::STAY)) {
    const MapObject* const at = object();
    army = rules::compose(
        game, at && kind == MarchKind::attack ? static_cast<std::size_t>(rules::rally_size(*at)) : 1);
}

const MapObject* Draft::object() const { return rules::obj(*game, target); }

const MarchProspect& Draft::prospect() {
    return prospects.of(*game, target, kind, to, rules::chosen_squads(army), is_rally());
}

void Draft::renew() {
    rules::recompose(*game, army);
    prospects.forget();
}

void march_window(Body& body, MarchTarget target, MarchKind kind, Vec2 to) {
    GameState& game = body.game;
    auto& kept = body.keep<std::optional<Draft>>("draft");
    if (!kept) kept.emplace(game, target, kind, to);
    Draft& draft = *kept;
    draft.renew();
    body.set_title(title_of(draft));

    if (draft.is_rally()) body.add(squad_tabs(body, draft));
    const std::vector<Id> in_field = add_field_marches(body, draft);
    body.add(commanders(body, draft));
    if (!draft.is_rally()) {
        const bool has_troops = !draft.army.squad().troops.empty();
        if (auto block = busy_block(body, has_troops ? std::vector<Id>() : in_field))
            body.add(std::move(block));
        if (auto second = second_commanders(body, draft)) body.add(std::move(second));
        body.add(presets(body, draft));
    }
    body.add(summary(body, draft));
    add_troops(body, draft, !in_field.empty());
}
