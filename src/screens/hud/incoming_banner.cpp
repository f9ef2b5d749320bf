#include "screens/hud/incoming_banner.h"

#include "base/format.h"
#include "engine/controls.h"
#include "game/march/actions.h"
#include "kit/ui.h"
#include "net/net.h"
#include "screens/shell/popup.h"
#include "screens/shell/toasts.h"

namespace {

constexpr double WIDTH = 640, ICON = 34, TIME = 64, MARGINS = 34, BETWEEN = 12;

std::vector<Id> can_return(const GameState& game) {
    std::vector<Id> marches;
    for (const March& march : game.marches)
        if (march.phase == MarchPhase::out || march.phase == MarchPhase::work) marches.push_back(march.id);
    return marches;
}

std::unique_ptr<Label> named(std::unique_ptr<Label> label, const char* name) {
    label->set_name(name);
    return label;
}

}  // namespace

std::optional<Incoming> next_attack(const GameState& game, std::span<const OtherMarch* const> hostile) {
    if (!game.incoming.empty()) {
        const IncomingRaid& raid = game.incoming.front();
        const double left = static_cast<double>(raid.arrive) - game.sys_time();
        if (left > 0) return Incoming{rules::threat(raid), left};
    }
    if (hostile.empty()) return {};
    const OtherMarch& march = *hostile.front();
    return Incoming{rules::threat(game, march), static_cast<double>(march.arrive) - game.sys_time()};
}

IncomingBanner::IncomingBanner(Control& root, Shell& shell)
    : shell_(shell),
      banner_(&root.add<Panel>(UI::box({0.4F, 0.05F, 0.04F, 0.94F}, Colour::hex("ff9a7a"), 12, 2, 8))) {
    banner_->set_name("incoming_banner");
    banner_->set_growth(Align::CENTER, Align::BEGIN);
    banner_->set_visible(false);
    banner_->on_tap = [this] { ask(); };
    Row& row = banner_->add<Row>(BETWEEN);
    row.add(UI::image(UI::tex("assets/sprites/ui/m_army.png"), {ICON, ICON}))
        .item()
        .set_tint({1, 0.82F, 0.75F});
    Row& words = row.add<Row>(0);
    who_ = &words.add(UI::label("", 21, WHITE));
    who_->set_fit(Label::Fit::CUT);
    rest_ = &words.add(UI::label("", 21, WHITE));
    rest_->set_name("incoming_force");
    Panel& pill = row.add<Panel>(UI::box(BLACK.with_alpha(0.4F), CLEAR, 10, 0, 4));
    pill.set_input(Control::Input::IGNORE);
    pill.set_min_size({TIME, 0});
    pill.set_align(Align::FILL, Align::CENTER);
    time_ = &pill.add(UI::label("", 21, Colour::hex("ffe08a")));
    time_->set_text_align(Align::CENTER, Align::CENTER);
}

void IncomingBanner::update(std::span<const OtherMarch* const> hostile, bool hidden, double top) {
    const std::optional<Incoming> next = next_attack(shell_.game, hostile);
    banner_->set_visible(next && !hidden);
    if (!next) return;
    banner_->place(Control::TOP_CENTER, {0, top, 0, top});
    time_->set_text(text::fmt_time(next->left));
    const rules::Threat& threat = next->threat;
    attack_ = threat.text();
    who_->set_text(threat.who);
    who_->set_tooltip(attack_);
    // The hero gives way first, then the end of a long name.
    const double needed = who_->look().width(threat.who) + 2;
    double room = 0;
    for (const std::string& told : {threat.count + threat.hero, threat.count}) {
        rest_->set_text(told);
        room = WIDTH - MARGINS - ICON - rest_->needed_width() - time_->parent()->needed_width() - 2 * BETWEEN;
        if (needed <= room) break;
    }
    who_->set_min_size({std::min(needed, room), 0});
}

/// What he can do now: everything is as it was when he asked.
void IncomingBanner::ask() {
    const Vec2 screen = banner_->controls()->size();
    const std::string head = attack_, left = time_->text();
    Popup::Question question{.at = {screen.x / 2 - 194, screen.y / 2}, .head = head, .extra = situation()};
    if (const std::vector<Id> marches = can_return(shell_.game); !marches.empty()) {
        const std::size_t n = marches.size();
        question.choices.push_back({text::filled("Собрать войска · %d %s", n,
                                                 n == 1  ? "отряд"
                                                 : n < 5 ? "отряда"
                                                         : "отрядов"),
                                    [this, marches] { call_home(marches); }, "gold"});
    }
    if (!shell_.game.is_offline() && !shell_.game.alliance.empty())
        question.choices.push_back({"Позвать союз", [this, head, left] { call_alliance(head, left); }});
    question.choices.push_back({"Закрыть", {}});
    shell_.popup.show(std::move(question));
}

std::unique_ptr<Control> IncomingBanner::situation() const {
    const GameState& game = shell_.game;
    auto block = UI::vbox(
        {named(UI::label("Придут через " + time_->text(), 20, Colour::hex("ffe08a")), "alarm_eta")}, 4);
    const auto shield = static_cast<double>(game.shield_until - game.now());
    Label& line = block->add(named(
        shield > 0
            ? UI::label(text::filled("Щит над городом ещё %s — напасть не смогут", text::fmt_time(shield)),
                        20, UI::GREEN, true)
            : UI::label("Щита над городом нет", 20, UI::DIM, true),
        "alarm_shield"));
    line.set_min_size({300, 0});
    if (can_return(game).empty())
        block->add(named(UI::label("Все отряды в городе", 20, UI::DIM), "alarm_home"));
    return block;
}

void IncomingBanner::call_home(const std::vector<Id>& marches) {
    int returning = 0;
    for (const Id id : marches) returning += action::recall(shell_.game, id).ok;
    shell_.toasts.show(returning > 0 ? text::filled("Возвращаются в город: %d", returning)
                                     : "Отряды сейчас не вернуть");
}

void IncomingBanner::call_alliance(const std::string& head, const std::string& left) {
    const GameState& game = shell_.game;
    const Vec2 home = game.home_pos();
    const std::string call =
        text::filled("Тревога! %s — на мой город %s (%d, %d) через %s. Нужна помощь!", head, game.pname,
                     static_cast<int>(home.x), static_cast<int>(home.y), left);
    if (shell_.net.say(ChatRoom::alliance, call)) shell_.toasts.show("Просьба ушла в чат альянса");
}
