#include "base/format.h"
#include "base/text.h"
#include "game/progress/rewards.h"
#include "game/progress/ruler.h"
#include "game/season/actions.h"
#include "kit/ui.h"
#include "protocol/season.h"
#include "screens/shell/errand.h"
#include "screens/shell/guide.h"
#include "screens/shell/reward_display.h"
#include "screens/windows/season/parts.h"

namespace {

constexpr Colour ROUND_LEVEL = Colour::hex("ffd34d");

bool is_claimed(const PassView& pass, const PassView::Level& level) {
    return std::ranges::count(pass.claimed, level.level) > 0;
}
bool is_ready(const PassView& pass, const PassView::Level& level) {
    return pass.points >= level.need && !is_claimed(pass, level);
}

std::int64_t per_level(const PassView& pass) { return std::max<std::int64_t>(1, pass.per_level); }

int level_of(const PassView& pass) {
    return static_cast<int>(std::min(pass.points / per_level(pass), std::ssize(pass.levels)));
}

// What the levels bring.

/// What only few levels have: a hero, or something to wear. Null for the others.
const RewardPart* treasure(const Reward& reward) {
    for (const RewardKind kind : {RewardKind::hero, RewardKind::frame, RewardKind::skin})
        if (const RewardPart* const part = reward.find(kind)) return part;
    return nullptr;
}

std::unique_ptr<Control> picture(const GameState& game, const RewardPart& treasure, double size) {
    if (treasure.kind == RewardKind::hero) return UI::portrait(UI::face_tex(treasure.id.text()), size);
    if (treasure.kind == RewardKind::frame)
        return UI::avatar(rules::ruler_prof(game).avatar.text(), treasure.id.text(), size);
    constexpr Colour AUTUMN{1.12F, 0.9F, 0.66F};
    auto city = UI::image(UI::building_tex(game.race, "town_hall"), {size, size});
    city->item().set_tint(AUTUMN);
    return city;
}

std::string words_for(const GameState& game, const Reward& reward) {
    std::vector<std::string> parts;
    for (const RewardPart& part : reward)
        if (part.kind == RewardKind::frame || part.kind == RewardKind::skin)
            parts.push_back(rules::cosmetic_name(part.id));
    if (std::string rest = rules::reward_text(game, reward); !rest.empty()) parts.push_back(std::move(rest));
    return text::join(parts, ", ");
}

std::unique_ptr<Control> treasures(const GameState& game, const PassView& pass) {
    auto row = UI::hbox({}, 12);
    for (const PassView::Level& level : pass.levels) {
        const Reward reward = rules::reward_now(game, level.reward);
        const RewardPart* const best = treasure(reward);
        if (!best) continue;
        row->add(UI::expand(UI::card(
            UI::hbox({picture(game, *best, 76),
                      UI::label(text::filled("Уровень %d — %s", level.level, words_for(game, Reward{*best})),
                                22, UI::CREAM, true)},
                     12))));
    }
    return row;
}

/// What nobody has taken when the season ends. Empty while nothing waits.
std::string lost_text(const GameState& game, const PassView& pass) {
    std::vector<std::string> parts;
    int others = 0;
    for (const PassView::Level& level : pass.levels) {
        if (!is_ready(pass, level)) continue;
        const Reward reward = rules::reward_now(game, level.reward);
        if (const RewardPart* const best = treasure(reward))
            parts.push_back(words_for(game, Reward{*best}));
        else
            ++others;
    }
    if (others > 0)
        parts.push_back((parts.empty() ? "" : "ещё ") +
                        text::counted(others, "награда", "награды", "наград"));
    return parts.empty() ? "" : "Заберите, иначе пропадёт с сезоном: " + text::join(parts, ", ");
}

std::unique_ptr<Control> head(Body& body, const PassView& pass) {
    const int level = level_of(pass), last = static_cast<int>(pass.levels.size());
    const std::int64_t above = level == last ? per_level(pass) : pass.points % per_level(pass);
    auto bar = UI::expand(UI::bar(static_cast<double>(above), static_cast<double>(per_level(pass))));
    bar->set_align(Align::FILL, Align::CENTER);
    auto lost = UI::expand(UI::label(lost_text(body.game, pass), 20, UI::RED, true));
    lost->set_text_align(Align::END, Align::CENTER);
    auto words = UI::expand(UI::vbox(
        {UI::hbox({UI::title(text::filled("Сезон %d · уровень %d из %d", pass.number, level, last), 30),
                   std::move(lost)},
                  16),
         UI::label(text::filled("Очки сезона: %d. Дают очки событий и %d за каждую победу. Покупок "
                                "нет — всё только игрой.",
                                pass.points, ::pass::POINTS_PER_WIN),
                   20, UI::CREAM, true),
         UI::hbox({std::move(bar), UI::label(text::filled("%d / %d", above, per_level(pass)), 20),
                   body.countdown("сезон закончится через ", static_cast<double>(pass.end), 20, UI::GOLD)},
                  16)},
        6));
    return UI::card(
        UI::hbox({UI::image(UI::tex("assets/sprites/ui/m_pass.png"), {92, 92}), std::move(words)}, 18));
}

// The lane of all levels.

void celebrate(Guide& guide, const Reward& reward, int level) {
    const std::string why = text::filled("Пропуск, уровень %d", level);
    const auto show_all = [&guide, reward, why] { guide.show_received(reward, why); };
    if (const RewardPart* const hero = reward.find(RewardKind::hero))
        guide.show_hero_splash(HeroId(hero->id), show_all);
    else
        show_all();
}

std::unique_ptr<Button> claim_button(Body& body, int level, const Reward& reward) {
    auto button = UI::gold_button("Забрать", {}, 24);
    const std::string name = text::filled("claim_%d", level);
    button->set_name(name);
    const Errands errands = errands_of(body);
    button->on_press = [&body, errands, name, level, reward] {
        if (!errands->insert(name).second) return;
        // The link lets go of it, whatever the kingdom answers.
        const std::shared_ptr<void> errand(nullptr, [errands, name](void*) { errands->erase(name); });
        const Call call = action::season_claim(body.game, level);
        call.after_ok([errand, &guide = body.shell.guide, reward, level](const ActionResult&) {
            celebrate(guide, reward, level);
        });
    };
    const auto show = [&button = *button, errands, name] { button.set_enabled(!errands->contains(name)); };
    show();
    button->every(0, show);
    return button;
}

std::unique_ptr<Control> state_of(Body& body, const PassView& pass, const PassView::Level& level,
                                  const Reward& reward) {
    constexpr double HEIGHT = 64;  // of the button
    if (is_ready(pass, level)) return claim_button(body, level.level, reward);
    auto words = pass.points >= level.need ? UI::label("✔ забрано", 22, UI::GREEN)
                                           : UI::label(text::filled("%d очков", level.need), 22, UI::DIM);
    words->set_text_align(Align::CENTER, Align::CENTER);
    words->set_min_size({0, HEIGHT});
    return words;
}

/// A treasure is named; all else its pictures tell.
std::unique_ptr<Control> goods(const GameState& game, const Reward& reward, bool is_claimed) {
    constexpr double ICON = 66, TREASURE = 100;
    const RewardPart* const best = treasure(reward);
    auto icons = UI::reward_icons(game, reward, is_claimed, best ? 52 : ICON);
    if (!best) {
        icons->set_content_align(Align::CENTER);
        return icons;
    }
    auto name = UI::label(text::capitalized(words_for(game, Reward{*best})), 20, UI::CREAM, true);
    auto shown = picture(game, *best, TREASURE);
    if (is_claimed) shown->item().set_tint(WHITE.with_alpha(0.45F));
    return UI::hbox({std::move(shown), UI::expand(UI::vbox({std::move(name), std::move(icons)}, 4))}, 10);
}

std::unique_ptr<Control> level_card(Body& body, const PassView& pass, const PassView::Level& level) {
    constexpr double WIDTH = 170, WIDTH_OF_TWO = 230, WIDEST = 390;
    const GameState& game = body.game;
    const Reward reward = rules::reward_now(game, level.reward);
    const bool has_it = is_claimed(pass, level), can_take_it = is_ready(pass, level);

    auto number = UI::title(text::filled("Ур. %d", level.level), 24,
                            level.level % 10 == 0 ? ROUND_LEVEL
                            : can_take_it         ? UI::GOLD
                                                  : UI::DIM);
    number->set_text_align(Align::CENTER, Align::CENTER);
    auto middle = goods(game, reward, has_it);
    middle->expand_height();
    middle->set_align(Align::FILL, Align::CENTER);
    auto column = UI::vbox({std::move(number), std::move(middle), state_of(body, pass, level, reward)}, 6);
    column->set_min_size({treasure(reward) ? WIDEST : reward.size() > 1 ? WIDTH_OF_TWO : WIDTH, 0});
    return can_take_it ? UI::card(std::move(column), Colour::hex("4a3510"), Colour::hex("ffd65a"))
                       : UI::card(std::move(column));
}

/// The first reward that waits; without one, the level that comes next.
std::size_t next_level(const PassView& pass) {
    for (std::size_t i = 0; i < pass.levels.size(); ++i)
        if (!is_claimed(pass, pass.levels[i])) return i;
    return pass.levels.size() - 1;
}

std::unique_ptr<Control> lane(Body& body, const PassView& pass) {
    constexpr double UNKNOWN = -1, BEFORE = 120, BAR = 14;
    double& offset = body.keep("lane", UNKNOWN);
    auto made = std::make_unique<ScrollArea>(ScrollArea::Way::SIDEWAYS);
    ScrollArea& lane = *made;
    lane.set_name("lane");
    Row& row = lane.add<Margins>(Sides{0, 0, 0, BAR}).add(UI::hbox({}, 10));
    for (const PassView::Level& level : pass.levels) row.add(level_card(body, pass, level));
    if (pass.levels.empty()) return made;
    lane.hear(lane.size_changed(), [&lane, &row, &offset, next = next_level(pass)] {
        lane.set_offset(offset == UNKNOWN ? row.children()[next]->rect().left - BEFORE : offset);
    });
    lane.hear(lane.scrolled, [&lane, &offset] { offset = lane.offset(); });
    return made;
}

std::unique_ptr<Control> premium() {
    auto soon = UI::button("Скоро", {}, 24, 180);
    soon->set_align(Align::END, Align::CENTER);
    UI::why(*soon, "Премиум-дорожка появится позже");
    return UI::card(UI::hbox(
        {UI::expand(UI::vbox(
             {UI::label("Премиум-дорожка", 24, UI::GOLD),
              UI::label("вторая награда на каждом уровне — облики, рамки, ускорители", 20, UI::DIM, true)},
             2)),
         std::move(soon)},
        16));
}

}  // namespace

std::unique_ptr<Control> pass_tab(Body& body) {
    const Net& net = body.shell.net;
    // Which hero comes at the end depends on those that the player has.
    body.set_signature([&net, &game = body.game] {
        return text::filled("%d %s", game.heroes.size(), json::text(net.live().season, Form::wire));
    });
    if (!net.live().season) return nullptr;
    const PassView& pass = *net.live().season;
    return UI::vbox({head(body, pass), treasures(body.game, pass), lane(body, pass), premium()}, 12);
}
