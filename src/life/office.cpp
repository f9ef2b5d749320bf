#include "life/office.h"

#include "base/format.h"
#include "game/dispatch.h"
#include "game/march/actions.h"
#include "game/march/marches.h"
#include "game/season/actions.h"
#include "server/ruler_names.h"

namespace {

double sum(const Resources& load) {
    double total = 0;
    for (const auto& [res, amount] : load) total += amount;
    return total;
}

/// Marches that help others in the field: whoever calls one back loses some soldiers without a report.
bool is_helper(const GameState& player) {
    return std::ranges::any_of(player.marches, [](const March& march) { return !march.field_join.empty(); });
}

Origin origin_of(std::string_view order) {
    if (order.starts_with("collect")) return Origin::production;
    if (order.starts_with("claim")) return Origin::tasks;
    if (order == action::season_claim.name) return Origin::pass;
    if (order == request::open_gift.name) return Origin::chests;
    return order == request::alliance_buy.name ? Origin::shop : Origin::other;
}

}  // namespace

/// Hands everything on, and makes sure that nothing comes from nowhere when goods change hands.
class Office::Watch : public World {
  public:
    Watch(Office& office, World& world) : office_(office), world_(world) {}

    std::optional<FieldMarch> field_obj(const GameState& viewer, const MarchTarget& march) const override {
        return world_.field_obj(viewer, march);
    }
    GoneWhy gone_why(const MarchTarget& march, std::optional<MarchPhase> last) const override {
        return world_.gone_why(march, last);
    }
    int reinforce_room(Id uid) const override { return world_.reinforce_room(uid); }
    std::vector<Reinforcer> reinforcers(Id uid, std::int64_t t) override {
        return world_.reinforcers(uid, t);
    }
    void arrive_player(GameState& player, Id march, Id city, std::int64_t t) override {
        const MapObject* const object = office_.realm.object(city);
        GameState* const owner = object ? office_.realm.player(object->uid) : nullptr;
        if (owner) office_.realm.catch_up(*owner);
        const double before = goods_of(player) + (owner ? goods_of(*owner) : 0);
        const double stock = owner ? sum(owner->resources) : 0;
        office_.origin_ = Origin::friends;
        world_.arrive_player(player, march, city, t);
        office_.origin_.reset();
        const double after = goods_of(player) + (owner ? goods_of(*owner) : 0);
        if (std::abs(after - before) > 0.01)
            office_.breached(player.uid,
                             text::filled("в чужом городе стало товара на %.2f больше", after - before));
        if (owner && sum(owner->resources) < stock) office_.plundered += stock - sum(owner->resources);
        if (owner && sum(owner->resources) > stock) office_.traded += sum(owner->resources) - stock;
    }
    void arrive_flag(GameState& player, Id march, Id flag, std::int64_t t) override {
        world_.arrive_flag(player, march, flag, t);
    }
    void arrive_field(GameState& player, Id march, std::int64_t t) override {
        world_.arrive_field(player, march, t);
    }
    void arrive_rally(GameState& player, Id march, std::int64_t t) override {
        world_.arrive_rally(player, march, t);
    }
    bool field_retreat(GameState& player, Id march) override { return world_.field_retreat(player, march); }
    bool rally_retreat(GameState& player, Id march) override { return world_.rally_retreat(player, march); }
    void march_gone(GameState& player, Id march) override { world_.march_gone(player, march); }
    bool shrine_holds_out(const GameState& player, Id shrine, const BattleResult& result) const override {
        return world_.shrine_holds_out(player, shrine, result);
    }
    void shrine_fight(GameState& player, Id shrine, const BattleResult& result, std::int64_t t) override {
        world_.shrine_fight(player, shrine, result, t);
    }
    void relocate_city(GameState& player, std::int64_t t) override { world_.relocate_city(player, t); }
    bool season_claim(GameState& player, int level) override { return world_.season_claim(player, level); }

  private:
    Office& office_;
    World& world_;
};

double goods_of(const GameState& player) {
    double total = sum(player.resources);
    for (const March& march : player.marches) total += sum(march.cargo);
    return total;
}

Office::Office(Realm& realm, Books& books) : realm(realm), books_(books) {
    for (const auto& service : realm.services()) service->offer(answers_);
    answers_.offer(request::rename, [&realm](GameState& player, const std::string& name) {
        return rename(realm, player, name);
    });
    watch_ = std::make_unique<Watch>(*this, *realm.meetings);
    realm.meetings = watch_.get();
    for (GameState* const player : realm.players()) listen(*player);
    heard_.push_back(realm.reported.connect([this](const GameState& player, const Report& report) {
        books_.soldiers.bury(player, report);
        books_.prizes.count(player, report, this->realm.now());
        if (report.kind == ReportKind::arena && !books_.prizes.give(player.uid, report.title))
            breached(player.uid, "ещё раз: " + report.title);
    }));
    heard_.push_back(
        realm.garrison_fought.connect([this](const MapObject& garrison) { books_.soldiers.bury(garrison); }));
    heard_.push_back(realm.alerted.connect([this](const Alert& alert) {
        if (!books_.prizes.hear(alert.uid, alert.text, this->realm.now()))
            breached(alert.uid, "ещё раз: " + alert.text);
    }));
}

Office::~Office() = default;

void Office::listen(GameState& player) {
    heard_.push_back(player.changed.connect([this, &player] {
        const Origin by_itself = std::exchange(is_rewarded_, false) ? Origin::events : Origin::armies;
        books_.soldiers.follow(player);
        books_.goods.follow(player, origin_.value_or(by_itself));
    }));
    heard_.push_back(player.toast.connect(
        [this](const Toast& toast) { is_rewarded_ |= toast.about == Toast::About::reward; }));
}

void Office::note(Order order) {
    constexpr std::size_t MOST = 400;
    orders_.push_back(std::move(order));
    if (orders_.size() > MOST) orders_.pop_front();
}

/// Whoever plays by the rules never has to wait with an order.
void Office::look_whether_refused(const GameState& player, std::string_view order) {
    if (realm.purse.refuses(player.uid, order, realm.now()) ||
        limit_.refusal(player.uid, order, static_cast<double>(realm.now())))
        breached(player.uid, text::filled("слишком часто — %s", order));
}

void Office::call(GameState& player, std::string_view method, const std::string& arguments) {
    note({player.uid, false, std::string(method), arguments});
    look_whether_refused(player, method);
    const Realm::Deed deed(realm, player);
    realm.catch_up(player);
    const bool may_lose =
        is_helper(player) &&
        (method == action::recall.name || method == action::redirect.name || method == action::retreat.name);
    const bool may_gain = method.starts_with("claim");
    const Army before = SoldiersBook::all_of(realm, player), dead = books_.soldiers.dead;
    origin_ = origin_of(method);
    dispatch(player, method, arguments);
    origin_.reset();
    if (may_lose || may_gain) {
        Army after = SoldiersBook::all_of(realm, player);
        for (const auto& [troop, n] : books_.soldiers.dead) after[troop] += n - dead.get(troop);
        books_.soldiers.give(player, before, after);
    }
    realm.mark(player);
    realm.catch_up(player);
}

json::Raw Office::request(GameState& player, const std::string& method, const std::string& arguments) {
    note({player.uid, true, method, arguments});
    const Realm::Deed deed(realm, player);
    const Answers::Offer* const offer = answers_.find(method, arguments);
    if (!offer) return {json::text(Reply::refused())};
    look_whether_refused(player, offer->name);
    realm.catch_up(player);
    const double before = goods_of(player);
    origin_ = origin_of(offer->name);
    auto work = offer->run(player, arguments);
    origin_.reset();
    if (!work.done()) return {json::text(Reply::refused())};
    const auto answer = work.take();
    if (offer->name == request::send_res.name && !player.marches.empty() && goods_of(player) < before) {
        const March& cart = player.marches.back();
        const double tax = sum(cart.gross) - sum(cart.cargo);
        taxed += tax;
        if (std::abs(before - goods_of(player) - tax) > 0.01) breached(player.uid, "повозка растеряла товар");
    }
    Reply reply;
    if (offer->name == request::open_gift.name && answer && !json::parse(answer->text, reply) && reply.ok)
        note_chest(player, arguments);
    realm.mark(player);
    return answer.value_or(json::Raw{json::text(Reply::refused())});
}

void Office::note_chest(GameState& player, const std::string& arguments) {
    const auto& asked = request::alliance_life;
    const std::string text = asked.arguments_text({});
    const AllianceSocialView view =
        asked.answer(*answers_.find(asked.method, text)->run(player, text).take());
    for (const AllianceSocialView::Gift& gift : view.gifts)
        if (arguments.find('"' + gift.id + '"') != arguments.npos &&
            !books_.prizes.give(player.uid,
                                text::filled("%s %s %d", player.alliance.text(), gift.id, gift.until)))
            breached(player.uid, "открыл сундук ещё раз");
}
