#include <gtest/gtest.h>

#include "engine/scroll_area.h"
#include "screens/dev/scenes/city_windows.h"
#include "screens/shell/toasts.h"
#include "tests/screens/player.h"

namespace {

/// What a reader reads, or presses.
bool is_readable(const Control& control) {
    if (const auto* const label = dynamic_cast<const Label*>(&control)) return !label->text().empty();
    return dynamic_cast<const Button*>(&control) != nullptr;
}

std::string words(const Control& control) {
    if (const auto* const label = dynamic_cast<const Label*>(&control)) return "«" + label->text() + "»";
    if (const auto* const button = dynamic_cast<const Button*>(&control))
        if (!button->text().empty()) return "[" + button->text() + "]";
    return "[" + control.name() + "]";
}

/// What scrolls together can't lie on itself; what is pinned beside it may hide it.
const ScrollArea* scrolled_by(const Control& control) {
    for (const Control* at = control.parent(); at; at = at->parent())
        if (const auto* const area = dynamic_cast<const ScrollArea*>(at)) return area;
    return nullptr;
}

bool overlap(const Rect& a, const Rect& b) {
    constexpr double TOUCH = 2;
    return std::min(a.right, b.right) - std::max(a.left, b.left) > TOUCH &&
           std::min(a.bottom, b.bottom) - std::max(a.top, b.top) > TOUCH;
}

/// Texts that are cut off, leave the window, or lie on others.
std::string faults(Control& window) {
    std::string found;
    std::vector<Control*> seen;
    const Rect frame = window.on_canvas();
    for (Control* const control : window.all()) {
        if (!control->shown()) continue;
        const Vec2 size = control->size();
        if (size.x + 1 < control->needed_width() || size.y + 1 < control->needed_height(size.x))
            found += "\n  too little room for " + words(*control);
        if (!is_readable(*control)) continue;
        const Rect rect = control->on_canvas();
        if (rect.left < frame.left || rect.right > frame.right + 30)
            found += "\n  outside: " + words(*control);
        seen.push_back(control);
    }
    for (std::size_t i = 0; i < seen.size(); ++i)
        for (std::size_t j = 0; j < i; ++j)
            if (scrolled_by(*seen[i]) == scrolled_by(*seen[j]) && !seen[i]->inside(*seen[j]) &&
                !seen[j]->inside(*seen[i]) && overlap(seen[i]->on_canvas(), seen[j]->on_canvas()))
                found += "\n  " + words(*seen[j]) + " lies on " + words(*seen[i]);
    return found;
}

/// Buttons that lie under messages while two of them are told at once.
std::string covered_by_toasts(dev::Player& player, std::string_view about) {
    Shell& shell = player.screen.parts();
    for (const char* const toast : {"первое", "второе"}) shell.toasts.show(std::string(about) + ": " + toast);
    player.wait(0.1);
    if (shell.toasts.seen().empty()) return "nothing is told";
    std::string found;
    for (const Button* const button : shell.windows.buttons()) {
        const ScrollArea* const list = scrolled_by(*button);
        const bool is_seen = !list || button->on_canvas().overlaps(list->on_canvas());
        if (is_seen && overlap(button->on_canvas(), shell.toasts.seen())) found += "\n  " + words(*button);
    }
    return found;
}

class CityWindowsLook : public testing::TestWithParam<Race> {
  protected:
    static void SetUpTestSuite() { use_data(Data::load("data")); }
    void TearDown() override { session_app().window.resize(800, 450); }
};

TEST_P(CityWindowsLook, cuts_and_covers_nothing) {
    for (const auto& [width, height] : {std::pair(1600, 900), {2400, 1080}, {1024, 768}}) {
        session_app().window.resize(width, height);
        dev::Stage stage(session_app());
        dev::Player& player = dev::grown_town(stage, GetParam());
        const SaveState town = player.game();
        for (const dev::CityWindow& window : dev::city_windows()) {
            static_cast<SaveState&>(player.game()) = town;
            player.game().touch();
            window.open(player);
            player.wait(0.2);
            ASSERT_TRUE(player.windows().is_open()) << window.name;
            EXPECT_EQ(faults(*player.windows().window()), "")
                << window.name << " at " << width << " × " << height;
            EXPECT_EQ(covered_by_toasts(player, window.name), "")
                << "under toasts over " << window.name << " at " << width << " × " << height;
            player.windows().close_all();
        }
    }
}

INSTANTIATE_TEST_SUITE_P(AllPeoples, CityWindowsLook, testing::ValuesIn(RACE_KEYS),
                         [](const auto& param) { return std::string(name_of(param.param)); });

}  // namespace
