#include "server/services/market.h"

#include "base/format.h"
#include "content/buildings.h"
#include "game/city/buildings.h"
#include "game/city/market.h"
#include "game/city/resources.h"
#include "game/march/marches.h"
#include "game/march/refusals.h"
#include "game/march/reports.h"
#include "game/march/sending.h"
#include "server/answers.h"

namespace {

const BuildingId MARKET{"market"};

Report note(const std::string& title, const GameState& other, std::string line, std::int64_t t) {
    return {.kind = ReportKind::market,
            .side = ReportSide::market,
            .title = title,
            .time = t,
            .win = true,
            .target = other.pname,
            .extra = {std::move(line)}};
}

}  // namespace

Market::Traffic Market::today(Id uid) const {
    const std::int64_t day = realm_.now() / DAY_S;
    const Traffic* const known = days_.find(uid);
    // A later day is one of an older kingdom, where it began some hours earlier.
    return known && known->day >= day ? Traffic{day, known->sent, known->received} : Traffic{.day = day};
}

MarketView Market::view(const GameState& player) const {
    const int level = rules::building_level(player, MARKET);
    const BuildingLevel* const row = data().building_level(MARKET, level);
    const Traffic traffic = today(player.uid);
    MarketView view{.level = level, .sent = traffic.sent, .received = traffic.received};
    if (row) {
        view.tax = std::max(0.0, row->tax - player.al_buffs.get(Bonus::tax_cut));
        view.limit = row->daily_limit;
    }
    return view;
}

Reply Market::send(GameState& player, Id to, const Resources& wanted) {
    GameState* const other = realm_.player(to);
    const MapObject* const city = other ? realm_.city(to) : nullptr;
    if (!city || other == &player || other->map_id != player.map_id)
        return Reply::refused("Нет такого получателя");
    if (player.alliance.empty() || player.alliance != other->alliance)
        return Reply::refused("Ресурсы отправляют только союзнику по альянсу");
    const MarketView own = view(player), theirs = view(*other);
    if (own.level < 1) return Reply::refused("Сначала постройте рынок");
    if (theirs.level < 1)
        return Reply::refused(
            text::filled("%s ещё не построил рынок — принимать ресурсы некуда", other->pname));

    Resources load;
    for (const Resource res : rules::CART_GOODS) {
        const double amount = math::round_down(wanted.get(res));
        if (amount < 1) continue;
        if (amount > player.resources.get(res)) return Reply::refused("Столько ресурсов нет на складе");
        load[res] = amount;
    }
    const double gross = rules::load_size(load);
    if (gross < 1) return Reply::refused("Выберите, что отправить");
    if (own.sent + gross > own.limit)
        return Reply::refused(text::filled("Лимит отправки на сегодня: осталось %s из %s",
                                           text::fmt(std::max(0.0, own.limit - own.sent)),
                                           text::fmt(own.limit)));
    const Resources net = rules::after_tax(load, own.tax);
    if (theirs.received + rules::load_size(net) > theirs.limit)
        return Reply::refused(text::filled("Лимит приёма у %s на сегодня: осталось %s", other->pname,
                                           text::fmt(std::max(0.0, theirs.limit - theirs.received))));
    if (std::string why = rules::cart_block(player); !why.empty()) return Reply::refused(std::move(why));

    rules::pay(player, load);
    Traffic sent = today(player.uid), received = today(to);
    sent.sent += gross;
    received.received += rules::load_size(net);
    days_[player.uid] = sent;
    days_[to] = received;
    const Id cart =
        rules::add_march(player, {.kind = MarchKind::cart, .target = city->id, .to = city->at()}, false);
    March& march = *rules::march_by_id(player, cart);
    march.cargo = net;
    march.gross = load;
    player.touch();
    return Reply::done(text::filled("Повозка идёт к %s: %s (налог %s%%)", other->pname, data().res_line(net),
                                    rules::tax_text(own.tax)));
}

void Market::deliver(GameState& player, Id id, GameState& owner, std::int64_t t) {
    March& march = *rules::march_by_id(player, id);
    const Resources load = std::exchange(march.cargo, {});
    const std::string brought = data().res_line(load);
    const std::string sent = march.gross.empty() ? brought : data().res_line(march.gross);
    rules::start_return(player, march, t);
    rules::add_res(owner, load);
    Report received = note(text::filled("Ресурсы от %s", player.pname), player,
                           text::filled("Повозка привезла: %s", brought), t);
    received.loot = load;
    rules::add_report(owner, std::move(received));
    rules::add_report(player,
                      note(text::filled("Ресурсы доставлены: %s", owner.pname), owner,
                           text::filled("Отправлено: %s, доставлено после налога: %s", sent, brought), t));
    realm_.alert({owner.uid, text::filled("%s прислал ресурсы: %s", player.pname, brought), t + DAY_S});
}

void Market::offer(Answers& answers) {
    answers.offer(request::send_res,
                  [this](GameState& player, Id to, const Resources& load) { return send(player, to, load); });
}
