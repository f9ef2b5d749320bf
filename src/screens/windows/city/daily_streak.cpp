#include "base/format.h"
#include "content/game.h"
#include "game/progress/login.h"
#include "kit/ui.h"
#include "screens/windows/city/daily_parts.h"

namespace {

constexpr double CIRCLE = 66;

std::unique_ptr<Control> circle(int number, const daily::StreakDay& day) {
    auto made = std::make_unique<Control>();
    made->set_min_size({CIRCLE, CIRCLE});
    made->set_drawing([day](Item& item, Vec2 size) {
        const Vec2 middle = size / 2;
        if (day.today) item.draw_circle(middle, CIRCLE / 2 + 5, Colour::hex("ffd65a").with_alpha(0.35F));
        item.draw_circle(middle, CIRCLE / 2, day.today ? Colour::hex("fff1a8") : Colour::hex("8a7048"));
        item.draw_circle(middle, CIRCLE / 2 - (day.today ? 5 : 3),
                         day.got ? Colour::hex("c08a2c") : Colour::hex("182338"));
    });
    Label& sign = made->add(
        UI::outlined(day.got ? "✔" : std::to_string(number), 28, day.got || day.today ? WHITE : UI::DIM));
    sign.set_text_align(Align::CENTER, Align::CENTER);
    sign.place(Control::FULL);
    return made;
}

std::string streak_text(int streak, bool waits) {
    if (streak > 0) return text::filled("Серия: %d дн. подряд", streak);
    return waits ? "Награда дня ждёт" : "Серии пока нет — заберите награду дня";
}

std::unique_ptr<Label> time_line(const GameState& game, int streak, bool waits) {
    if (streak == 0 && waits) return UI::label("Первый день серии — заберите сейчас", 22, UI::DIM);
    return UI::label(
        [&game, waits] {
            const std::string left = daily::hours_text(day_left(game.sys_time()));
            return (waits ? "Серия сгорит через " : "Следующий день серии — через ") + left;
        },
        20, waits ? UI::RED : UI::DIM);
}

}  // namespace

std::string daily::hours_text(int seconds) {
    return text::filled("%02d:%02d", seconds / 3600, seconds / 60 % 60);
}

std::vector<daily::StreakDay> daily::streak_days(int count, int next, bool waits, int streak) {
    const int today = waits ? next : (next + count - 1) % count;
    const bool is_full = !waits && streak > 0 && next == 0;
    std::vector<StreakDay> days;
    for (int i = 0; i < count; ++i) days.push_back({.got = i < next || is_full, .today = i == today});
    return days;
}

void daily::add_streak(Body& body) {
    const GameState& game = body.game;
    const int next = rules::daily_index(game), streak = rules::streak_now(game);
    const bool waits = rules::daily_available(game);
    auto days = UI::hbox({UI::flame(56)}, 12);
    int number = 0;
    for (const StreakDay& day : streak_days(static_cast<int>(data().game.daily.size()), next, waits, streak))
        days->add(circle(++number, day));
    auto words = UI::expand(
        UI::vbox({UI::label(streak_text(streak, waits), 24, UI::GOLD), time_line(game, streak, waits)}, 4));
    words->set_align(Align::FILL, Align::CENTER);
    auto row = UI::hbox({std::move(days), std::move(words)}, 24);
    if (waits) {
        auto take = UI::gold_button(
            text::filled("Забрать · день %d", next + 1), [&shell = body.shell] { claim(shell); }, 26, 260);
        take->set_name("claim_streak");
        take->set_align(Align::END, Align::CENTER);
        row->add(std::move(take));
    }
    body.add(UI::card(std::move(row)));
}
