#include <gtest/gtest.h>

#include <random>

#include "screens/dev/stage.h"
#include "screens/windows/account/list.h"
#include "screens/windows/city/list.h"
#include "screens/windows/season/arena_replay.h"
#include "tests/screens/player.h"

namespace {

constexpr int ORDERS = 1000, STEPS = 12;

/// Does whatever comes, as players, phones and connections do.
class Chaos {
  public:
    Chaos(dev::Stage& stage, unsigned seed) : stage_(stage), random_(seed) {}

    void step() {
        dev::Player& player = stage_.player();
        StandIn& kingdom = stage_.kingdom;
        switch (pick(13)) {
            case 0:
            case 1:
            case 2:
                return press_something();
            case 3:
                return player.tap({real(1600), real(900)});
            case 4:
                return player.back();
            case 5:
                return kingdom.cut();
            case 6:
                return kingdom.mend();
            case 7:
                if (kingdom.state() == Net::State::open)
                    kingdom.kick(pick(2) == 0 ? Net::Kick::other_device : Net::Kick::password);
                return;
            case 8:
                return player.app.window.resize(pick(2) == 0 ? 800 : 1000, 450);
            case 9:
                if (player.city().active()) player.windows().open(window::building, "town_hall");
                return;
            case 10:
                if (player.city().active()) player.windows().open(window::password);
                return;
            case 11:
                kingdom.orders = {
                    .after = real(3), .refusal = pick(2) == 0 ? "Нет" : "", .lost = pick(4) == 0};
                return;
            default:
                return player.wait(real(15), 0.5);
        }
    }

  private:
    int pick(int choices) { return std::uniform_int_distribution(0, choices - 1)(random_); }
    double real(double most) { return std::uniform_real_distribution<>(0, most)(random_); }

    void press_something() {
        std::vector<Button*> buttons;
        for (Control* const layer : stage_.player().app.controls.layers())
            for (Button* const button : layer->all<Button>())
                if (button->Control::shown()) buttons.push_back(button);
        if (buttons.empty()) return;
        stage_.player().tap(
            buttons[static_cast<std::size_t>(pick(static_cast<int>(buttons.size())))]->on_canvas().center());
    }

    dev::Stage& stage_;
    std::minstd_rand random_;
};

/// How many screens want the player's whole attention.
int screens(const dev::Player& player) {
    int count = player.seen("connecting") ? 1 : 0;
    for (Control* const layer : player.app.controls.layers())
        count += static_cast<int>(layer->all<AccountUI>().size() + layer->all<RaceSelect>().size());
    if (arena::layer(player.app.controls)) ++count;
    return count;
}

void sign_in(dev::Player& player) {
    for (const auto& [field, text] : {std::pair{"login", "hero_1"}, std::pair{"password", "12345678"}}) {
        player.seen<TextField>(field)->set_text("");
        player.type(field, text);
    }
    player.press("main_btn");
}

/// What somebody does who can read, and wants to play.
void go_on(dev::Player& player) {
    const std::array ways{"popup_btn",    "here_btn", "nonet_retry", "play",
                          "choose_elves", "to_login", "have_btn"};
    const auto* const way = std::ranges::find_if(ways, [&](const char* name) { return player.seen(name); });
    if (way != ways.end())
        player.press(*way);
    else if (player.seen("login"))
        sign_in(player);
    else if (player.windows().is_open() || !player.city().active())
        player.back();
    player.wait(5, 0.5);
}

TEST(Session, leads_on_whatever_happened) {
    use_data(Data::load("data"));
    dev::Stage stage(session_app());
    stage.settle();
    for (unsigned seed = 0; seed < ORDERS; ++seed) {
        SCOPED_TRACE(seed);
        Chaos chaos(stage, seed);
        for (int i = 0; i < STEPS; ++i) {
            chaos.step();
            stage.player().wait(0.1);
            const bool is_playing = stage.player().screen.parts().hud.shown();
            ASSERT_EQ(screens(stage.player()), is_playing ? 0 : 1) << "step " << i;
        }
        stage.kingdom.mend();
        stage.kingdom.orders = {};
        const auto plays = [&stage] {
            return stage.player().city().active() && !stage.player().windows().is_open() &&
                   stage.kingdom.state() == Net::State::open;
        };
        for (int i = 0; i < 40 && !plays(); ++i) go_on(stage.player());
        ASSERT_TRUE(plays());
    }
}

}  // namespace
