#include "base/format.h"
#include "game/city/market.h"
#include "game/march/refusals.h"
#include "kit/ui.h"
#include "screens/shell/errand.h"
#include "screens/shell/guide.h"
#include "screens/windows/alliance/affairs.h"
#include "screens/windows/alliance/list.h"

namespace {

/// What the player puts on the cart. Small stocks go sack by sack.
std::unique_ptr<Control> choice(Body& body, Resources& load, Resource res, double left) {
    constexpr double MANY = 2000, STEP = 1000, NUMBER = 120;
    const double have = std::floor(std::min(body.game.resources.get(res), left));
    load[res] = std::min(load.get(res), std::max(0.0, have));
    auto slider = std::make_unique<Slider>();
    slider->set_name("load_" + std::string(name_of(res)));
    slider->set_range(0, std::max(have, 1.0), have >= MANY ? STEP : 1);
    slider->set_value(load[res]);
    slider->set_enabled(have > 0);
    slider->on_change = [&load, res](double chosen) { load[res] = chosen; };
    slider->set_align(Align::FILL, Align::CENTER);
    auto number = UI::label([&load, res] { return text::fmt(load.get(res)); }, 24, UI::GOLD);
    number->set_min_size({NUMBER, 0});
    number->set_text_align(Align::END, Align::CENTER);
    return UI::hbox(
        {UI::image(UI::icon_tex(name_of(res)), {52, 52}), UI::expand(std::move(slider)), std::move(number)},
        16);
}

std::string summary(const Resources& load, double tax) {
    const double gross = rules::load_size(load), net = rules::load_size(rules::after_tax(load, tax));
    return text::filled("В повозке %s, дойдёт %s (налог %s)", text::fmt(gross), text::fmt(net),
                        text::fmt(gross - net));
}

std::string refusal(const Resources& load, double left) {
    const double gross = rules::load_size(load);
    if (gross <= 0) return "Выберите, что отправить";
    return gross > left ? text::filled("Сегодня можно отправить ещё %s", text::fmt(left)) : "";
}

}  // namespace

void send_goods_window(Body& body, Id ally, std::string name) {
    body.set_title("Ресурсы для " + name);
    body.set_compact({1100, 0});
    const AllianceSocialView* const affairs = alliance_affairs(body, "market");
    if (!affairs) return;
    const MarketView& market = affairs->market;
    if (market.level < 1) {
        body.add(UI::label(
            body.game.bw(
                "Сначала постройте рынок в городе (с ратуши 4) — через него идут повозки союзникам."),
            24, UI::RED, true));
        return;
    }
    const double left = std::max(0.0, market.limit - market.sent);
    body.add(UI::label(text::filled("Налог %s%% · сегодня отправлено %s из %s", rules::tax_text(market.tax),
                                    text::fmt(market.sent), text::fmt(market.limit)),
                       22, UI::DIM));
    Resources& load = body.keep<Resources>("load");
    for (const Resource res : rules::CART_GOODS) body.add(choice(body, load, res, left));
    auto words = UI::expand(UI::label([&load, tax = market.tax] { return summary(load, tax); }, 24));
    words->set_align(Align::FILL, Align::CENTER);
    auto send = UI::gold_button("Отправить", {}, 26, 240);
    send->set_name("send_goods");
    make_errand(
        body, *send, [&net = body.shell.net, ally, &load] { return net.ask(request::send_res, ally, load); },
        [&body](const Reply& answer) {
            if (!answer) return;
            Guide& guide = body.shell.guide;
            body.shell.windows.close_all();
            guide.show_screen(View::map);
        },
        [&game = body.game, &load, left] {
            const std::string why = refusal(load, left);
            return why.empty() ? rules::cart_block(game) : why;
        });
    body.add(UI::hbox({std::move(words), std::move(send)}, 16));
}
