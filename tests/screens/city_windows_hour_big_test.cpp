#include <gtest/gtest.h>

#include "game/city/buildings.h"
#include "game/march/sending.h"
#include "game/new_game.h"
#include "kingdom/kingdom.h"
#include "screens/dev/stage.h"
#include "screens/windows/list.h"
#include "tests/screens/player.h"

namespace {

constexpr double MINUTE = 60, HOUR = 60 * MINUTE;

/// A newcomer with eyes and one finger. He knows no rule: he does what the buttons in his city say.
class Newcomer {
  public:
    Newcomer(dev::Player& player) : player_(player) {}

    void play_a_minute() {
        player_.wait(MINUTE - 20, 0.5);
        leave();
        take_rewards();
        if (minute_ % 3 == 1) collect();
        follow_task(minute_ % 3);
        build();
        heal();
        look_at_map();
        ++minute_;
    }

    int refusals = 0, hurried = 0, chapters = 0, days = 0, armies = 0;

  private:
    /// A button in the window that can be pressed and says so, from the top.
    Button* find(std::string_view words, int place = 0) const {
        for (Button* const button : player_.windows().buttons())
            if (button->enabled() && button->input() != Control::Input::IGNORE &&
                button->text().find(words) != std::string::npos && place-- == 0)
                return button;
        return nullptr;
    }

    /// Scrolls to it, and taps.
    bool press(std::string_view words, int place = 0) {
        for (int tries = 0; tries < 12; ++tries) {
            const Button* const button = find(words, place);
            if (!button) return false;
            const Vec2 at = button->on_canvas().center();
            const Rect window = player_.windows().window()->on_canvas();
            // What is pinned at the foot never scrolls.
            if (at.y > window.top + 70 && (at.y < window.bottom - 150 || tries > 8)) {
                player_.tap(at);
                return true;
            }
            const double way = at.y < 450 ? 200 : -200;
            player_.drag({window.left + 60, 450 - way / 2}, {window.left + 60, 450 + way / 2});
            player_.wait(0.5);
        }
        return false;
    }

    void leave() {
        for (int i = 0; i < 5 && player_.windows().is_open(); ++i) player_.press("close");
        player_.wait(1);
    }

    void go_to(BuildingId key) {
        leave();
        for (int i = 0; i < 8 && !player_.windows().is_open(); ++i) {
            const Vec2 at = player_.city().on_canvas(key), middle{800, 450};
            const Vec2 off = middle - at;
            if (std::abs(off.x) > 450 || std::abs(off.y) > 200) {
                player_.drag(middle,
                             middle + Vec2{math::clamp(off.x, -600, 600), math::clamp(off.y, -300, 300)});
                player_.wait(1);
            } else {
                player_.tap(at);  // the first tap may only collect
                player_.wait(0.6);
            }
        }
    }

    void take_rewards() {
        player_.press("quests");
        player_.wait(0.3);
        while (press("Забрать")) player_.wait(0.3);
        if (press("Завершить главу")) ++chapters;
        leave();
        player_.press("daily");
        player_.wait(0.3);
        if (press("Забрать · день")) ++days;
        leave();
    }

    void collect() {
        go_to("farm");
        press("Собрать со всех");
    }

    /// Where a task leads him, he does what the window there says.
    void follow_task(int place) {
        player_.press("quests");
        player_.wait(0.3);
        if (!press("Перейти", place)) return leave();
        player_.wait(1.5);
        if (!player_.city().active()) return player_.press("switch_btn");
        for (int i = 0; i < 2 && !player_.windows().is_open(); ++i) {
            player_.tap(player_.city().on_canvas(nearest_to_the_middle()));
            player_.wait(0.6);
        }
        if (!press("Обучить")) raise();
        leave();
    }

    BuildingId nearest_to_the_middle() const {
        const auto& all = player_.city().buildings();
        return std::ranges::min_element(
                   all, {},
                   [this](const city::Standing& standing) {
                       return player_.city().on_canvas(standing.key).distance({800, 450});
                   })
            ->key;
    }

    void build() {
        go_to(rules::TOWN_HALL);
        raise();
    }

    /// The building in the window, or what it waits for, or what that waits for.
    void raise() {
        for (int depth = 0; depth < 4; ++depth) {
            if (press("Бесплатно")) return;
            if (press("Улучшить ·") || press("Построить ·") || !press("Перейти")) break;
            player_.wait(0.2);
        }
        if (player_.reads("Не хватает ресурсов") || player_.reads("Очередь стройки занята")) ++refusals;
        if (press("Ускорить") && press("Быстро: ")) ++hurried;
    }

    void heal() {
        if (player_.game().wounded.empty()) return;
        go_to(rules::HOSPITAL);
        press("Лечить");
    }

    /// Armies that have won stand about until they are called home.
    void call_home() {
        player_.press("army");
        player_.wait(0.3);
        const auto is_idle = [](const March& march) { return march.phase == MarchPhase::idle; };
        if (std::ranges::any_of(player_.game().marches, is_idle)) press("Отозвать");
        leave();
    }

    /// Drags the map until he sees a cell well, and taps it.
    void tap_cell(Vec2 cell) {
        const Vec2 middle{800, 420};
        for (int i = 0; i < 12; ++i) {
            const Vec2 off = middle - player_.screen.map_view().to_canvas(cell);
            if (std::abs(off.x) < 350 && std::abs(off.y) < 180) break;
            player_.drag(middle, middle + Vec2{math::clamp(off.x, -500, 500), math::clamp(off.y, -250, 250)});
            player_.wait(0.5);
        }
        player_.tap(player_.screen.map_view().to_canvas(cell));
        player_.wait(0.6);
    }

    void look_at_map() {
        GameState& game = player_.game();
        call_home();
        player_.press("switch_btn");
        player_.wait(0.5);
        const MapObject* const camp = game.marches.empty() ? nearest_camp() : nullptr;
        if (camp && army_size(game.troops) > 60) {
            tap_cell(camp->at());
            if (press("Атаковать") && press("В поход")) ++armies;
            leave();
        }
        if (std::ranges::find(game.marches, MarchKind::scout, &March::kind) == game.marches.end()) {
            // The first tap may only put down the army that has just left.
            for (int i = 0; i < 2 && !player_.seen("popup"); ++i)
                tap_cell(game.home_pos() + Vec2{9.0 + minute_, 3});
            if (player_.button("Разведать")) player_.press_text("Разведать");
            player_.wait(0.3);
            press("Разведать");
            leave();
            if (player_.seen("popup")) player_.back();
        }
        if (!player_.city().active()) player_.press("switch_btn");
        player_.wait(0.5);
    }

    const MapObject* nearest_camp() const {
        const GameState& game = player_.game();
        const MapObject* found = nullptr;
        for (const MapObject* const camp : game.kingdom->objects.of(ObjectKind::camp)) {
            if (camp->level > 1 || !rules::march_block(player_.game(), camp->id, game.troops,
                                                       game.heroes.begin()->first, MarchKind::attack)
                                        .empty())
                continue;
            if (!found || camp->at().distance(game.home_pos()) < found->at().distance(game.home_pos()))
                found = camp;
        }
        return found;
    }

    dev::Player& player_;
    int minute_ = 0;
};

/// Half an hour before midnight, so that a day ends on the way.
void begin_in_the_evening(dev::Player& player, Race race) {
    const double now = player.screen.clock.now();
    player.screen.clock.freeze(now + std::fmod(day_left(now) + DAY_S - 0.5 * HOUR, DAY_S));
    new_game(player.game(), race, 4711);
    player.screen.map_view().setup();  // it is another land
    player.wait(0.2);
}

TEST(CityWindowsHour, leads_each_people_to_the_fourth_town_hall) {
    use_data(Data::load("data"));
    for (const Race race : RACE_KEYS) {
        SCOPED_TRACE(name_of(race));
        dev::Stage stage(session_app());
        dev::Player& player = stage.alone({"fresh", "race=" + std::string(name_of(race))});
        begin_in_the_evening(player, race);
        Newcomer newcomer(player);
        for (int minute = 0; minute < 60; ++minute) {
            newcomer.play_a_minute();
            if (rules::building_level(player.game(), rules::TOWN_HALL) >= 4 && newcomer.days == 2) break;
        }
        EXPECT_GE(rules::building_level(player.game(), rules::TOWN_HALL), 4);
        EXPECT_GE(newcomer.chapters, 1);
        EXPECT_EQ(newcomer.days, 2) << "midnight brings a new day";
        EXPECT_GT(newcomer.refusals, 0);
        EXPECT_GT(newcomer.hurried, 0);
        EXPECT_GT(newcomer.armies, 0);
        EXPECT_FALSE(player.reads("Пока недоступно"));
    }
}

}  // namespace
