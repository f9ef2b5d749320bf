#include "screens/windows/army/order_button.h"

#include "base/format.h"
#include "game/march/actions.h"
#include "game/march/marches.h"
#include "game/march/targets.h"
#include "kit/ui.h"
#include "mapview/kingdom_map.h"
#include "screens/shell/popup.h"
#include "screens/shell/toasts.h"
#include "screens/shell/window_layer.h"

namespace {

using Level = FightWarning::Level;

void carry_out(Shell& shell, const FieldOrder& order) {
    std::size_t gone = 0;
    std::string why;
    for (const Id march : order.marches) {
        const Call sent = action::redirect(shell.game, march, MarchTarget(order.object), order.kind);
        if (sent)
            ++gone;
        else
            why = sent.text;
    }
    shell.map.deselect();
    if (order.marches.size() > 1)
        shell.toasts.show(text::filled("%s: отрядов %d из %d", order.caption, gone, order.marches.size()));
    else
        shell.toasts.show(why);
}

/// Marches that gather bring home only what they have so far.
void ask_gatherers(Shell& shell, const FieldOrder& order, int gathering, Vec2 at) {
    auto loss = UI::label(text::filled("Сбор прервётся у %d %s — принесут только собранное", gathering,
                                       gathering == 1 ? "отряда" : "отрядов"),
                          18, Colour::hex("ffb070"), true);
    loss->set_min_size({300, 0});
    Popup::Question question{.at = at, .head = "Прервать сбор?"};
    question.extra = std::move(loss);
    question.choices.push_back({"Прервать и идти", [&shell, order] { carry_out(shell, order); }, "gold"});
    question.choices.push_back({"Отмена", {}});
    shell.popup.show(std::move(question));
}

int gathering_among(const GameState& game, const std::vector<Id>& marches) {
    return static_cast<int>(std::ranges::count_if(game.marches, [&](const March& march) {
        return march.phase == MarchPhase::work && march.gather &&
               std::ranges::find(marches, march.id) != marches.end();
    }));
}

std::unique_ptr<Button> go_button(Body& body, FieldOrder order, const std::string& text, bool is_strong) {
    auto made = is_strong ? UI::red_button(text, {}, 26, 340) : UI::gold_button(text, {}, 26, 340);
    made->set_min_size({340, 64});
    made->on_press = [&body, &button = *made, order = std::move(order)] {
        Shell& shell = body.shell;
        const FieldOrder own = order;  // the button goes with its window
        const Vec2 at = button.on_canvas().center();
        const int gathering = gathering_among(shell.game, own.marches);
        shell.windows.close_all();
        if (gathering > 0)
            ask_gatherers(shell, own, gathering, at);
        else
            carry_out(shell, own);
    };
    return made;
}

}  // namespace

OrderButton order_button(Body& body, FieldOrder order) {
    GameState& game = body.game;
    OrderButton made;
    std::string refusal = "Выбранный отряд не может";
    std::vector<Id> able;
    std::vector<Squad> squads;
    for (const Id id : order.marches) {
        const March* const march = rules::march_by_id(game, id);
        if (!march) continue;
        const std::string why = rules::redirect_block(game, id, order.object, order.kind, {});
        if (!why.empty()) {
            refusal = why;
            continue;
        }
        able.push_back(id);
        squads.push_back({.hero = march->hero, .hero2 = march->hero2, .troops = march->troops});
        made.seconds = std::max(made.seconds, rules::redirect_eta(game, id, order.object, {}).seconds);
    }
    if (able.empty()) {
        made.button = UI::button(order.caption + " выбранным", {}, 26, 340);
        UI::why(*made.button, refusal);
        return made;
    }
    if (const MapObject* const object = rules::obj(game, order.object))
        made.warning = rules::fight_warn(game, squads, *object, order.kind);
    const std::string text =
        text::filled("%s выбранным%s · %s", order.caption,
                     able.size() > 1 ? text::filled(" (%d)", able.size()) : "", text::fmt_time(made.seconds));
    order.marches = std::move(able);
    made.button = go_button(body, std::move(order), text, made.warning.level == Level::low);
    return made;
}

std::string warning_text(const FightWarning& warning) {
    if (warning.level == Level::none) return "";
    return text::filled("Сила: ваша %s · враг %s — шанс %s", text::fmt(warning.mine),
                        text::fmt(warning.enemy), warning.level == Level::low ? "низкий" : "средний");
}

Colour warning_colour(const FightWarning& warning) {
    return warning.level == Level::low ? Colour::hex("ff8a7a") : UI::GOLD;
}
