#include "server/social/alliance_life.h"

#include "base/format.h"
#include "game/city/resources.h"
#include "game/march/battle_report.h"
#include "game/progress/rewards.h"
#include "protocol/messages.h"
#include "server/new_reports.h"

using namespace alliance_goods;

namespace {

const Resources DONATION{{Resource::food, 2000}, {Resource::wood, 2000}};
constexpr int TOKENS = 20;
constexpr std::int64_t TOKEN_S = 1800;  ///< in which one comes back

Bonuses buffs_of(const AllianceRecord& alliance) {
    Bonuses buffs;
    for (const Technology& each : technologies())
        if (const int level = alliance.technologies.get(each.id).level; level > 0)
            for (const Bonus bonus : each.bonuses) buffs[bonus] = each.per_level * level;
    return buffs;
}

struct Deed {
    std::string why, key;  ///< no reason: it was no great one
};

Deed deed_of(const Report& report) {
    Deed deed;
    if (report.kind == ReportKind::boss) deed.why = "бегемот: " + report.target;
    if (report.kind == ReportKind::shrine) deed.why = "святилище взято: " + report.target;
    if (report.kind == ReportKind::camp)
        if (is_undead(report.target) || (report.battle && report.battle->enemy.level >= 3))
            deed.why = "разбит " + report.target;
    const std::string_view target = report.target_id.text();
    deed.key = std::string(target.empty() ? report.target : target) + ':' + std::to_string(report.time);
    return deed;
}

}  // namespace

// Donations, and what comes of them.

/// As many as have come back by now.
AllianceRecord::Tokens AllianceLife::tokens_of(const AllianceRecord& alliance, Id uid) const {
    const std::int64_t now = realm_.now();
    AllianceRecord::Tokens tokens = alliance.tokens.get(uid, {TOKENS, now});
    const std::int64_t back = (now - tokens.since) / TOKEN_S;
    if (back <= 0) return tokens;
    tokens.count = static_cast<int>(std::min<std::int64_t>(TOKENS, tokens.count + back));
    tokens.since = tokens.count == TOKENS ? now : tokens.since + back * TOKEN_S;
    return tokens;
}

Reply AllianceLife::donate(GameState& player, Id id) {
    constexpr int POINTS = 100, RECOMMENDED = 150, OWN_POINTS = 10;
    if (player.alliance.empty()) return Reply::refused("Вклады — в альянсе");
    const Technology* const wanted = technology(id);
    if (!wanted) return Reply::refused("Нет такой технологии");
    AllianceRecord& alliance = state_.alliances[player.alliance];
    AllianceRecord::Progress& progress = alliance.technologies[id];
    if (progress.level >= Technology::LEVELS)
        return Reply::refused(text::filled("«%s» изучена до конца", wanted->name));
    const std::int64_t now = realm_.now();
    AllianceRecord::Tokens tokens = tokens_of(alliance, player.uid);
    if (tokens.count <= 0)
        return Reply::refused(
            text::filled("Вклады на исходе: 20 подряд сделаны, следующий через %s",
                         text::fmt_time(static_cast<double>(TOKEN_S - (now - tokens.since)))));
    if (!rules::can_afford(player, DONATION))
        return Reply::refused(text::filled("Нужно %s", data().res_line(DONATION)));

    rules::pay(player, DONATION);
    if (tokens.count == TOKENS) tokens.since = now;
    --tokens.count;
    alliance.tokens[player.uid] = tokens;
    const int points = alliance.recommended == id ? RECOMMENDED : POINTS;
    progress.points += points;
    alliance.points[player.uid] += OWN_POINTS;
    std::string text =
        text::filled("Вклад в «%s»: +%d очков, вам +%d очков альянса", wanted->name, points, OWN_POINTS);
    rise(player.alliance, alliance, *wanted, text);
    player.touch();
    return Reply::done(std::move(text));
}

/// Spends a technology's points on levels, as far as they go.
void AllianceLife::rise(Id id, AllianceRecord& alliance, const Technology& technology, std::string& text) {
    AllianceRecord::Progress& progress = alliance.technologies[technology.id];
    const int before = progress.level;
    while (progress.level < Technology::LEVELS && progress.points >= points_for_next(progress.level)) {
        progress.points -= points_for_next(progress.level++);
        text += text::filled(". «%s» — уровень %d!", technology.name, progress.level);
        announce(id, alliance,
                 text::filled("Исследование «%s» достигло %d уровня: %s", technology.name, progress.level,
                              technology.text(progress.level)));
    }
    if (progress.level == before) return;
    alliance.buffs = buffs_of(alliance);
    for (GameState* const member : realm_.members(id)) share_buffs(*member);
}

Reply AllianceLife::recommend(const GameState& player, Id id) {
    const Technology* const wanted = technology(id);
    if (player.alliance.empty() || !wanted) return Reply::refused("Нельзя");
    state_.alliances[player.alliance].recommended = id;
    return Reply::done(text::filled("Рекомендовано: «%s» — вклады ×1,5", wanted->name));
}

void AllianceLife::share_buffs(GameState& player) const {
    static const Bonuses NONE;
    const AllianceRecord* const own = state_.alliances.find(player.alliance);
    const Bonuses& buffs = own ? own->buffs : NONE;
    if (player.al_buffs == buffs) return;
    player.al_buffs = buffs;
    player.touch();
}

Reply AllianceLife::buy(GameState& player, Id id) {
    if (player.alliance.empty()) return Reply::refused("Магазин — в альянсе");
    const auto item = std::ranges::find(shop(), id, &AllianceSocialView::Item::id);
    if (item == shop().end()) return Reply::refused("Нет такого товара");
    std::int64_t& points = state_.alliances[player.alliance].points[player.uid];
    if (points < item->price)
        return Reply::refused(text::filled("Нужно %d очков альянса, у вас %d", item->price, points));
    points -= item->price;
    const std::string bought = rules::give_reward(player, item->reward);
    player.touch();
    return Reply::done("Куплено: " + bought);
}

// Gifts and news.

void AllianceLife::announce(Id id, AllianceRecord& alliance, std::string text) {
    constexpr std::size_t MOST = 20;
    const std::string message = message_text(FeedMessage{text, realm_.now()});
    alliance.feed.insert(alliance.feed.begin(), {realm_.now(), std::move(text)});
    if (alliance.feed.size() > MOST) alliance.feed.pop_back();
    for (const GameState* const member : realm_.members(id)) realm_.messaged(member->uid, message);
}

void AllianceLife::add_gift(Id id, const std::string& why, const std::string& who, const std::string& key) {
    const std::int64_t now = realm_.now();
    if (state_.gift_keys.contains(key)) return;
    state_.gift_keys[key] = now;
    AllianceRecord& alliance = state_.alliances[id];
    alliance.gifts.push_back({.number = alliance.gifts.empty() ? 1 : alliance.gifts.back().number + 1,
                              .why = why,
                              .who = who,
                              .t = now,
                              .until = now + DAY_S,
                              .level = alliance.gift_level});
    announce(id, alliance, text::filled("Подарок альянса от %s: %s — сундук каждому участнику", who, why));
}

Reply AllianceLife::open(GameState& player, const std::string& id) {
    constexpr int EXP = 10;
    if (player.alliance.empty()) return Reply::refused("Подарки — в альянсе");
    AllianceRecord& alliance = state_.alliances[player.alliance];
    const auto gift = std::ranges::find(alliance.gifts, id, &AllianceRecord::Gift::id);
    if (gift == alliance.gifts.end()) return Reply::refused("Подарка нет — истёк или открыт");
    std::vector<std::int64_t>& opened = alliance.opened[player.uid];
    if (std::ranges::count(opened, gift->number) > 0) return Reply::refused("Уже открыт");
    opened.push_back(gift->number);
    std::string text =
        text::filled("Сундук %d ур.: %s", gift->level, rules::give_reward(player, chest(gift->level)));
    alliance.gift_exp += EXP;
    const auto rises = [&alliance] {
        const std::int64_t needed = exp_for_next(alliance.gift_level);
        return needed > 0 && alliance.gift_exp >= needed;
    };
    while (rises()) text += text::filled(". Уровень подарков альянса — %d!", ++alliance.gift_level);
    player.touch();
    return Reply::done(std::move(text));
}

int AllianceLife::unopened(const GameState& player) const {
    const AllianceRecord* const alliance = state_.alliances.find(player.alliance);
    if (!alliance) return 0;
    const std::vector<std::int64_t>* const opened = alliance->opened.find(player.uid);
    return static_cast<int>(alliance->gifts.size() - (opened ? opened->size() : 0));
}

/// A player who has just joined may have won some of his battles before.
void AllianceLife::look_at_reports(GameState& player) {
    if (!player.reports.empty() && player.alliance.empty()) return;
    look_at_new_reports(player, state_.reports_seen, [&](const Report& report) {
        const bool can_be_great = report.kind == ReportKind::camp || report.kind == ReportKind::boss ||
                                  report.kind == ReportKind::shrine;
        if (!report.win || !can_be_great) return;
        if (const Deed deed = deed_of(report); !deed.why.empty())
            add_gift(player.alliance, deed.why, player.pname, deed.key);
    });
}

// Time.

void AllianceLife::begin() {
    for (auto& [id, alliance] : state_.alliances) {
        alliance.buffs = buffs_of(alliance);
        std::int64_t number = 0;
        for (AllianceRecord::Gift& gift : alliance.gifts) {
            if (gift.number == 0) gift.number = number + 1;
            number = gift.number;
            for (const Id uid : std::exchange(gift.openers, {})) alliance.opened[uid].push_back(number);
        }
    }
}

void AllianceLife::second(std::int64_t t) {
    constexpr std::int64_t HOUR = 3600;
    for (auto& [id, alliance] : state_.alliances) {
        if (alliance.gifts.empty() || alliance.gifts.front().until > t) continue;
        std::erase_if(alliance.gifts, [t](const AllianceRecord::Gift& gift) { return gift.until <= t; });
        const std::int64_t first =
            alliance.gifts.empty() ? std::numeric_limits<std::int64_t>::max() : alliance.gifts.front().number;
        for (auto& [uid, opened] : alliance.opened)
            std::erase_if(opened, [first](std::int64_t gift) { return gift < first; });
        alliance.opened.erase_if([](const auto& member) { return member.second.empty(); });
    }
    if (t % HOUR == 0) state_.gift_keys.erase_if([t](const auto& key) { return key.second <= t - DAY_S; });
}

void AllianceLife::changed(GameState& player) {
    share_buffs(player);
    look_at_reports(player);
}

AllianceSocialView AllianceLife::view(const GameState& player) const {
    constexpr std::size_t MOST_NEWS = 8;
    if (player.alliance.empty()) return {.ok = false};
    static const AllianceRecord NEW;
    const AllianceRecord* const known = state_.alliances.find(player.alliance);
    const AllianceRecord& alliance = known ? *known : NEW;
    AllianceSocialView view;
    for (const Technology& each : technologies()) {
        const auto& [level, points] = alliance.technologies.get(each.id);
        view.technologies.push_back({.id = each.id,
                                     .name = each.name,
                                     .icon = each.icon,
                                     .level = level,
                                     .level_max = Technology::LEVELS,
                                     .pts = points,
                                     .need = points_for_next(level),
                                     .now = each.text(level),
                                     .next = each.text(level + 1)});
    }
    view.recommended = alliance.recommended;
    const AllianceRecord::Tokens tokens = tokens_of(alliance, player.uid);
    view.tokens = tokens.count;
    view.tokens_max = TOKENS;
    view.token_in = tokens.count < TOKENS ? TOKEN_S - (realm_.now() - tokens.since) : 0;
    view.cost = DONATION;
    view.pts = alliance.points.get(player.uid);
    view.shop = shop();
    const std::vector<std::int64_t> opened = alliance.opened.get(player.uid);
    for (const AllianceRecord::Gift& gift : alliance.gifts)
        view.gifts.push_back({.id = gift.id(),
                              .why = gift.why,
                              .who = gift.who,
                              .level = gift.level,
                              .until = gift.until,
                              .opened = std::ranges::count(opened, gift.number) > 0});
    view.gift_level = alliance.gift_level;
    view.gift_exp = alliance.gift_exp;
    view.gift_next = exp_for_next(alliance.gift_level);
    view.feed.assign(alliance.feed.begin(), alliance.feed.begin() + static_cast<std::ptrdiff_t>(std::min(
                                                                        MOST_NEWS, alliance.feed.size())));
    view.market = market_.view(player);
    return view;
}
