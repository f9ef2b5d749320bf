#include "base/format.h"
#include "game/city/resources.h"
#include "kit/ui.h"
#include "screens/windows/alliance/affairs.h"
#include "screens/windows/alliance/parts.h"
#include "screens/windows/city/pictures.h"

namespace {

using Technology = AllianceSocialView::Technology;

constexpr double BUTTONS = 230;

/// Why the player can't donate, or "".
std::string donation_block(const GameState& game, const AllianceSocialView& affairs) {
    if (affairs.tokens <= 0) return "Вклады закончились — скоро появится следующий";
    if (!rules::can_afford(game, affairs.cost)) return "Нужно " + data().res_line(affairs.cost);
    return "";
}

std::unique_ptr<Column> description(const Technology& technology, bool is_recommended) {
    const bool is_known = technology.level >= technology.level_max;
    auto words = UI::expand(UI::vbox(
        {UI::label(text::filled("%s%s · %d / %d ур.", is_recommended ? "★ " : "", technology.name,
                                technology.level, technology.level_max),
                   25, is_recommended ? UI::GOLD : UI::CREAM),
         UI::label(is_known ? "Изучено: " + technology.now
                            : text::filled("Сейчас: %s · дальше: %s", technology.now, technology.next),
                   20, is_known ? UI::GREEN : UI::DIM, true)},
        5));
    words->set_align(Align::FILL, Align::CENTER);
    if (is_known) return words;
    const auto pts = static_cast<double>(technology.pts), need = static_cast<double>(technology.need);
    words->add(UI::hbox({UI::expand(UI::bar(pts, need, 200, 20)),
                         UI::label(text::filled("%s / %s", text::fmt(pts), text::fmt(need)), 20)},
                        12));
    return words;
}

std::unique_ptr<Control> technology_card(Body& body, const AllianceSocialView& affairs,
                                         const Technology& technology) {
    const bool is_recommended = technology.id == affairs.recommended;
    auto row = UI::hbox({UI::medal(UI::icon_tex(technology.icon, UI::LATER), technology.level > 0, 92),
                         description(technology, is_recommended)},
                        16);
    if (technology.level < technology.level_max) {
        auto buttons = UI::vbox(
            {affair_button(body, UI::gold_button(is_recommended ? "Вклад ×1,5" : "Вклад", {}, 24, BUTTONS),
                           request::donate, technology.id, donation_block(body.game, affairs)),
             is_recommended ? nullptr
                            : affair_button(body, UI::button("Рекомендовать", {}, 20, BUTTONS),
                                            request::recommend, technology.id)},
            6);
        buttons->set_align(Align::END, Align::CENTER);
        row->add(std::move(buttons));
    }
    return UI::card(std::move(row));
}

}  // namespace

void add_technologies(Body& body) {
    const AllianceSocialView* const affairs = alliance_affairs(body, "technologies");
    if (!affairs) return;
    AllianceAffairs& source = AllianceAffairs::of(body);
    const double token_at = source.token_at();
    const bool is_missing = affairs->tokens < affairs->tokens_max;
    const std::string tokens = text::filled("Вкладов: %d из %d", affairs->tokens, affairs->tokens_max);
    const std::string rest = text::filled(" · вклад — %s, даёт альянсу 100 очков, вам 10 очков магазина",
                                          data().res_line(affairs->cost));
    if (is_missing) {
        body.renew_at(token_at);
        // Once only: without a connection nothing newer comes.
        double& asked_for = body.keep("token", 0.0);
        if (body.game.sys_time() >= token_at && std::exchange(asked_for, token_at) != token_at)
            source.refresh();
    }
    body.add(UI::label(
        [&game = body.game, tokens, rest, is_missing, token_at] {
            const double left = std::max(0.0, token_at - game.sys_time());
            return tokens + (is_missing ? " · следующий через " + text::fmt_time(left) : "") + rest;
        },
        21, UI::CREAM, true));
    for (const Technology& technology : affairs->technologies)
        body.add(technology_card(body, *affairs, technology));
}
