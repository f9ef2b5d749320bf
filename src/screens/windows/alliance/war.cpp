#include <algorithm>

#include "base/format.h"
#include "content/game.h"
#include "game/march/refusals.h"
#include "kit/ui.h"
#include "net/net.h"
#include "screens/windows/alliance/list.h"
#include "screens/windows/alliance/parts.h"
#include "screens/windows/alliance/site_buttons.h"

namespace {

constexpr Colour LOW = Colour::hex("e8553a"), GOOD = Colour::hex("e8c23a"), FAILED = Colour::hex("e8a23a");

std::string durability(std::int64_t now, std::int64_t most) {
    return text::filled("%s / %s", text::fmt(static_cast<double>(now)), text::fmt(static_cast<double>(most)));
}

void tell_how_to_build(Body& body) {
    const KingdomRules& rules = data().game.kingdom;
    body.add(UI::label(
        text::filled("Крепости нет. Заложить: коснитесь клетки на своей земле (в круге готового флага) → "
                     "«Заложить крепость альянса» (%s, строится %s). Крепость даёт землю %d клеток и держит "
                     "гарнизон из войск участников; чужие альянсы берут её только сбором.",
                     data().res_line(rules.fort_cost), text::fmt_time(rules.fort_build_s),
                     math::to_int(rules.fort_radius)),
        22, UI::CREAM, true));
}

std::unique_ptr<Column> fort_state(Body& body, const AllianceView::Fort& fort) {
    const auto now = static_cast<double>(fort.durability), most = static_cast<double>(fort.durability_max);
    const auto number = [](std::int64_t n) { return text::fmt(static_cast<double>(n)); };
    auto lines = UI::expand(UI::vbox(
        {UI::label("Прочность " + durability(fort.durability, fort.durability_max), 24),
         UI::bar(now, most, 320, 20, now * 2 < most ? LOW : GOOD),
         UI::label(
             text::filled("Гарнизон %s (игроков %d) + стража %s%s", number(fort.garrison), fort.donors.size(),
                          number(fort.guard), fort.mine > 0 ? " · ваших " + number(fort.mine) : ""),
             22, UI::CREAM, true)},
        6));
    lines->set_align(Align::FILL, Align::CENTER);
    if (const auto built_at = static_cast<double>(fort.built_at); built_at > body.game.sys_time())
        lines->add(body.countdown("строится, ещё ", built_at, 22, UI::GOLD));
    return lines;
}

void add_fort(Body& body, const AllianceView::Fort& fort) {
    constexpr double PICTURE = 130;
    auto reinforce = UI::gold_button(
        "Укрепить",
        [&windows = body.shell.windows, id = fort.id] { windows.open_above(window::garrison, id); }, 24, 180);
    reinforce->set_name("reinforce");
    UI::why(*reinforce, rules::garrison_block(fort_of(body.shell.net.alliance()), 1, body.game.now()));
    auto buttons = UI::vbox({std::move(reinforce), map_button(body, {fort.x, fort.y}, MapName::home)}, 8);
    buttons->set_align(Align::END, Align::CENTER);
    body.add(UI::card(UI::hbox(
        {UI::image(UI::tex("assets/sprites/map/m_afort.png", Texture::When::LATER), {PICTURE, PICTURE}),
         fort_state(body, fort), std::move(buttons)},
        16)));
}

void add_flag(Body& body, const AllianceView::DamagedFlag& flag) {
    auto words = UI::expand(
        UI::label(text::filled("Флаг (%d, %d) подбит: прочность %s", math::to_int(flag.x),
                               math::to_int(flag.y), durability(flag.durability, flag.durability_max)),
                  23, UI::RED, true));
    words->set_align(Align::FILL, Align::CENTER);
    body.add(UI::card(UI::hbox({std::move(words), map_button(body, {flag.x, flag.y}, MapName::home)}, 14)));
}

Colour colour_of(AllianceNews::Kind kind) {
    switch (kind) {
        case AllianceNews::Kind::attacked:
        case AllianceNews::Kind::lost:
            return UI::RED;
        case AllianceNews::Kind::held:
        case AllianceNews::Kind::win:
            return UI::GREEN;
        case AllianceNews::Kind::fail:
            return FAILED;
        case AllianceNews::Kind::info:
            break;
    }
    return UI::CREAM;
}

void add_log(Body& body, const std::vector<AllianceNews>& log) {
    constexpr double TIME = 190;
    body.add(UI::title("Журнал войны", 26));
    for (const AllianceNews& news : log) {
        auto when = UI::label(
            [&game = body.game, t = static_cast<double>(news.t)] {
                return text::fmt_time(std::max(0.0, game.sys_time() - t)) + " назад";
            },
            20, UI::DIM);
        when->set_min_size({TIME, 0});
        when->set_align(Align::BEGIN, Align::BEGIN);
        body.add(UI::hbox({std::move(when), UI::label(news.text, 21, colour_of(news.kind), true)}, 12));
    }
    if (log.empty())
        body.add(UI::label("Пока тихо: здесь будут нападения на флаги и крепость, сборы и бои за святилища.",
                           22, UI::DIM, true));
}

}  // namespace

int alarms(const std::vector<AllianceNews>& log, std::int64_t now) {
    constexpr std::int64_t HOT = 3600;
    return static_cast<int>(std::ranges::count_if(log, [now](const AllianceNews& news) {
        return now - news.t < HOT &&
               (news.kind == AllianceNews::Kind::attacked || news.kind == AllianceNews::Kind::lost);
    }));
}

void add_war(Body& body) {
    const AllianceView& alliance = body.shell.net.alliance();
    body.add(UI::title("Крепость альянса", 26));
    if (alliance.fort)
        add_fort(body, *alliance.fort);
    else
        tell_how_to_build(body);
    for (const AllianceView::DamagedFlag& flag : alliance.flags_hit) add_flag(body, flag);
    body.add(UI::title("Сборы альянса", 26));
    add_rallies(body,
                "Сборов нет. Объявить: коснитесь чужой крепости, флага или святилища → «Сбор альянса».");
    add_log(body, alliance.war_log);
}
