#include "game/progress/shop.h"

#include <numeric>

#include "base/format.h"
#include "base/random.h"
#include "content/game.h"
#include "game/progress/rewards.h"

std::vector<const ShopItem*> rules::shop_offers(const GameState& state) {
    const ShopRules& shop = data().game.shop;
    // The seed of a kingdom's map changes with the map on which the city stands; its player's id does not.
    const std::int64_t world = state.uid.empty() ? state.world_seed : 0;
    std::vector<int> order(shop.items.size());
    std::iota(order.begin(), order.end(), 0);
    Random(hash_of(state.today().text(), world, state.uid.text())).shuffle(order);
    order.resize(std::min(order.size(), static_cast<std::size_t>(shop.offers)));
    std::vector<const ShopItem*> offers;
    for (const int place : order) offers.push_back(&*(shop.items.begin() + place));
    return offers;
}

bool rules::shop_bought(const GameState& state, ShopItemId id) {
    return state.daily.shop && state.daily.shop->day >= state.today() &&
           std::ranges::count(state.daily.shop->bought, id) > 0;
}

std::string rules::buy_block(const GameState& state, ShopItemId id) {
    const std::vector<const ShopItem*> offers = shop_offers(state);
    const auto item = std::ranges::find(offers, id, [](const ShopItem* each) { return each->id; });
    if (item == offers.end()) return "Этого предложения сегодня нет";
    if (shop_bought(state, id)) return "Уже куплено сегодня — обновление в 00:00 UTC";
    if (state.gems < (*item)->cost)
        return text::filled("Не хватает самоцветов: нужно %d, есть %d", (*item)->cost, state.gems);
    return "";
}

ActionResult rules::buy(GameState& state, ShopItemId id) {
    if (std::string why = buy_block(state, id); !why.empty()) return ActionResult::refused(std::move(why));
    const ShopItem& item = *data().game.shop.items.find(id);
    state.gems -= item.cost;
    state.gems_spent += item.cost;
    if (!state.daily.shop || state.daily.shop->day < state.today())
        state.daily.shop = ShopState{.day = state.today()};
    state.daily.shop->bought.push_back(id);
    const std::string given = give_reward(state, item.reward);
    state.commit();
    return {.text = "Куплено: " + given};
}

int rules::vip_login(const GameState& state) {
    constexpr int PER_DAY = 10;
    return state.daily.vip.value_or(state.daily.streak * PER_DAY);
}

int rules::vip_points(const GameState& state) { return vip_login(state) + state.gems_spent; }

int rules::vip_level(const GameState& state) {
    const std::vector<double>& needs = data().game.shop.vip;
    int level = 0;
    for (std::size_t i = 0; i < needs.size(); ++i)
        if (vip_points(state) >= needs[i]) level = static_cast<int>(i);
    return level;
}
