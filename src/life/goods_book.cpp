#include "life/goods_book.h"

#include "base/format.h"
#include "base/text.h"

void GoodsBook::follow(const GameState& player, Origin origin) {
    double stock = 0;
    for (const auto& [res, amount] : player.resources) stock += amount;
    const double* const known = stocks_.find(player.uid);
    if (known && stock > *known && !player.alliance.empty()) got_[origin] += stock - *known;
    stocks_[player.uid] = stock;
}

std::string GoodsBook::shares() const {
    double all = 0;
    for (std::size_t i = 0; i < names_of<Origin>.size(); ++i) all += got_[static_cast<Origin>(i)];
    std::vector<std::string> shares;
    for (std::size_t i = 0; i < names_of<Origin>.size(); ++i)
        shares.push_back(text::filled("%s %.1f%%", names_of<Origin>[i],
                                      100 * got_[static_cast<Origin>(i)] / std::max(1.0, all)));
    return text::join(shares, ", ");
}
