/*
 * Fills the shop window, which has three tabs: offers for gems, the VIP levels and packs that
 * cannot be bought yet. The chosen tab is kept by the body; a tab button changes it and renews the
 * window, which is then filled with that tab alone. A purchase goes the same way: the action
 * changes the game state, a toast tells the outcome and the renewal shows new gems and offers.
 * Prices, levels and rewards come from the rules and the content at each filling.
 */
#include "base/format.h"
#include "content/game.h"
#include "game/progress/actions.h"
#include "kit/ui.h"
#include "screens/shell/reward_display.h"
#include "screens/shell/toasts.h"
#include "screens/windows/heroes/emblems.h"
#include "screens/windows/heroes/list.h"

namespace {

constexpr std::size_t COLUMNS = 3;
constexpr Colour VIOLET = Colour::hex("d9a8ff");

std::unique_ptr<Label> centred(std::unique_ptr<Label> label) {
    label->set_text_align(Align::CENTER, Align::BEGIN);
    return label;
}

void add_tabs(Body& body, ShopTab& tab) {
    Row& row = body.add(UI::hbox());
    // The first entry names std::pair because the type of the whole list is taken from it; the
    // bare braces after it could not tell.
    for (const auto& [value, caption] :
         {std::pair(ShopTab::shop, "Магазин"), {ShopTab::vip, "VIP"}, {ShopTab::packs, "Наборы"}}) {
        Button& button = row.add(UI::button(
            caption,
            [&body, &tab, value = value] {
                // The tab is the one kept by the body, so it must be set before renew for the new
                // filling to find it.
                tab = value;
                body.renew();
            },
            24, 170));
        if (tab == value) UI::style_button(button, "gold");
    }
    row.add(UI::image(UI::icon_tex("gems"), {40, 40}));
    row.add(UI::expand(UI::label(
        text::filled("Самоцветы: %d — только из игры: главы, дела дня, путь новичка", body.game.gems), 20,
        VIOLET, true)));
}

/// Tokens look as they do beside the heroes, so that nobody takes them for medals.
std::unique_ptr<Control> picture(RewardKind kind, const ShownReward& shown) {
    constexpr double SIZE = 78;
    if (kind == RewardKind::token_epic) return emblems::token(Rarity::epic, SIZE);
    if (kind == RewardKind::token_legendary) return emblems::token(Rarity::legendary, SIZE);
    return UI::image(shown.icon, {SIZE, SIZE});
}

/// The reward, large enough to want it.
std::unique_ptr<Control> goods(const GameState& game, const Reward& reward, bool is_bought) {
    auto row = UI::hbox({}, 12);
    row->set_content_align(Align::CENTER);
    // Each part is turned into pictures by itself, so that its kind is still known when a picture
    // is chosen for it; passing the whole reward at once would lose that link.
    for (const RewardPart& part : reward)
        for (const ShownReward& shown : reward_parts(game, Reward{part})) {
            auto icon = picture(part.kind, shown);
            icon->set_align(Align::CENTER, Align::BEGIN);
            row->add(
                UI::vbox({std::move(icon), centred(UI::outlined(shown.text, 24, Colour::hex("fff2b0")))}, 2));
        }
    // Fades the goods but not the name or the button of the card.
    if (is_bought) row->item().set_tint(WHITE.with_alpha(0.45F));
    return row;
}

std::unique_ptr<Control> offer(Body& body, const ShopItem& item) {
    const GameState& game = body.game;
    const bool is_bought = rules::shop_bought(game, item.id);
    // The handler takes a copy of the id and not the item, and buys from the state as it is at the
    // press. The toast shows the action's text whatever came of it, and the renewal comes last so
    // that it shows the result.
    auto buy = UI::gold_button(
        is_bought ? "Куплено" : text::filled("%d самоцветов", item.cost),
        [&body, id = item.id] {
            const Call call = action::buy(body.game, id);
            body.shell.toasts.show(call.text);
            body.renew();
        },
        24);
    buy->set_name("Buy_" + std::string(item.id.text()));
    // Gems equal to the cost are enough. This follows the state at the time of filling, so the
    // card must be renewed when gems change.
    buy->set_enabled(!is_bought && game.gems >= item.cost);
    return UI::expand(UI::card(UI::vbox(
        {centred(UI::label(item.name, 23, UI::GOLD)), goods(game, item.reward, is_bought), std::move(buy)},
        8)));
}

void add_offers(Body& body) {
    const GameState& game = body.game;
    // The countdown is given a moment and not a length: what is left of the day by the system's
    // clock, added to the game's present time.
    body.add(body.countdown("Обновление предложений через ",
                            static_cast<double>(game.now() + day_left(game.sys_time())), 21, UI::DIM));
    Grid& grid = body.add<Grid>(COLUMNS, Vec2{14, 12});
    for (const ShopItem* const item : rules::shop_offers(game)) grid.add(offer(body, *item));
}

void add_vip(Body& body) {
    const GameState& game = body.game;
    const ShopRules& shop = data().game.shop;
    const int level = rules::vip_level(game), points = rules::vip_points(game);
    body.add(UI::title(text::filled("VIP %d · очков %d", level, points), 30));
    body.add(
        UI::label("Очки VIP: 10 за каждый день входа подряд и 1 за каждый потраченный самоцвет. Купить VIP "
                  "нельзя.",
                  21, UI::CREAM, true));
    // Also the place of the next level in shop.vip. With six entries the levels go up to 5; at
    // level 5 next is 6, so there is no bar and no card is set off.
    const auto next = static_cast<std::size_t>(level) + 1;
    // Measures all points against the next threshold and does not begin from 0 at each level: 150
    // points with the next level at 200 fill three quarters.
    if (next < shop.vip.size()) body.add(UI::bar(points, shop.vip[next], 300, 24, Colour::hex("a45ae0")));
    Grid& grid = body.add<Grid>(COLUMNS, Vec2{10, 10});
    // Begins at 1, since entry 0 stands for having no level and gets no card.
    for (std::size_t i = 1; i < shop.vip.size(); ++i) {
        const bool is_reached = static_cast<int>(i) <= level;
        // The list of bonuses may be shorter than that of levels; a level without one gets an
        // empty line instead of reading past the end.
        auto words = UI::vbox({UI::label(text::filled("VIP %d", i), 24, is_reached ? UI::GOLD : UI::DIM),
                               UI::label(i < shop.vip_bonus.size() ? shop.vip_bonus[i] : "", 20,
                                         is_reached ? UI::CREAM : UI::DIM, true),
                               UI::label(text::filled("с %d очков", math::to_int(shop.vip[i])), 18, UI::DIM)},
                              4);
        grid.add(UI::expand(i == next ? UI::card(std::move(words), UI::NAVY_CARD, Colour::hex("ffd34d"))
                                      : UI::card(std::move(words))));
    }
    body.add(
        UI::label("Бонусы VIP показаны как план: в этой версии они ещё не действуют.", 20, UI::DIM, true));
}

void add_packs(Body& body) {
    body.add(UI::label("Наборы и премиум-дорожка пропуска появятся позже. Цен нет, оплаты в игре нет.", 22,
                       UI::CREAM, true));
    Row& row = body.add(UI::hbox({}, 14));
    // The names are fixed here and the buttons have neither a handler nor a price; they are turned
    // off so that they do not look ready to press.
    for (const char* const name : {"Набор строителя", "Набор полководца", "Премиум-пропуск"}) {
        auto chest = UI::image(UI::icon_tex("chest"), {130, 110});
        chest->set_align(Align::CENTER, Align::BEGIN);
        auto soon = UI::button("Скоро", {});
        soon->set_enabled(false);
        row.add(UI::expand(UI::card(
            UI::vbox({centred(UI::label(name, 24, UI::GOLD)), std::move(chest), std::move(soon)}, 10))));
    }
}

}  // namespace

void shop_window(Body& body, ShopTab asked) {
    body.set_title("Магазин");
    // The tab asked for counts only at the first filling; afterwards the player's own choice stays
    // through every renewal. It has to be a reference, as the tab buttons write to it later.
    ShopTab& tab = body.keep("tab", asked);
    add_tabs(body, tab);
    if (tab == ShopTab::shop) add_offers(body);
    if (tab == ShopTab::vip) add_vip(body);
    if (tab == ShopTab::packs) add_packs(body);
}
