#include "base/format.h"
#include "content/game.h"
#include "content/races.h"
#include "game/defence/actions.h"
#include "kit/sound.h"
#include "kit/ui.h"
#include "mapview/kingdom_map.h"
#include "net/net.h"
#include "screens/shell/quality.h"
#include "screens/shell/safe_area.h"
#include "screens/windows/account/list.h"
#include "screens/windows/city/list.h"

namespace {

constexpr double BUTTON = 200;

std::unique_ptr<Control> heading(const char* text, const std::string& hint) {
    return UI::vbox({UI::title(text, 26), UI::label(hint, 22, UI::DIM, true)}, 4);
}

/// One of several buttons, of which the chosen one is golden.
std::unique_ptr<Button> choice(const std::string& text, bool is_chosen, Callback<void()> choose) {
    auto button = UI::button(text, std::move(choose), 24, BUTTON);
    if (is_chosen) UI::style_button(*button, "gold");
    return button;
}

std::unique_ptr<Control> sound_row(const char* text, const char* name, bool is_on, Callback<void()> flip) {
    auto button = choice(is_on ? "Включено" : "Выключено", is_on, std::move(flip));
    button->set_name(name);
    auto words = UI::expand(UI::label(text, 24));
    words->set_align(Align::FILL, Align::CENTER);
    return UI::hbox({std::move(words), std::move(button)}, 16);
}

void add_sound(Body& body) {
    Sound& sound = body.shell.sound;
    body.add(UI::card(UI::vbox({sound_row("Звуки (кнопки, бой, стройка)", "sounds", !sound.muted(),
                                          [&body, &sound] {
                                              sound.set_muted(!sound.muted());
                                              body.renew();
                                          }),
                                sound_row("Музыка", "music", !sound.music_off(),
                                          [&body, &sound] {
                                              sound.set_music_off(!sound.music_off());
                                              body.renew();
                                          })},
                               10)));
}

std::string quality_hint(const Quality& quality) {
    switch (Quality::gfx_level()) {
        case Quality::Level::automatic:
            return text::filled("По телефону: сейчас «%s»", gfx_name(quality.gfx_eff()));
        case Quality::Level::low:
            return "Меньше огня и дыма, 30 кадров всегда — телефон греется меньше всего";
        case Quality::Level::mid:
            return "Обычные эффекты, картинка чуть мягче полного разрешения";
        case Quality::Level::high:
            return "Полное разрешение и все эффекты — телефон греется сильнее";
    }
    return "";
}

void add_graphics(Body& body) {
    using Level = Quality::Level;
    Shell& shell = body.shell;
    auto levels = UI::hbox({}, 12);
    for (const Level level : {Level::automatic, Level::low, Level::mid, Level::high})
        levels->add(choice(gfx_name(level), level == Quality::gfx_level(), [&body, &shell, level] {
            shell.quality.set_gfx(level);
            shell.map.set_fx_low(shell.quality.fx_low());
            body.renew();
        }));
    body.add(UI::card(UI::vbox({heading("Графика", quality_hint(shell.quality)), std::move(levels)}, 10)));
}

void add_margin(Body& body) {
    constexpr std::pair<const char*, double> PADS[] = {{"Нет", 0}, {"Малый", 24}, {"Большой", 48}};
    auto pads = UI::hbox({}, 12);
    for (const auto& [name, pad] : PADS)
        pads->add(choice(name, std::abs(HudRoot::edge_pad() - pad) < 0.5, [&body, pad = pad] {
            body.shell.hud.set_edge_pad(pad);
            body.renew();
        }));
    body.add(
        UI::card(UI::vbox({heading("Отступ от краёв экрана",
                                   "Если углы экрана обрезают кнопки — увеличьте. Вырез камеры обходится "
                                   "сам."),
                           std::move(pads)},
                          10)));
}

void add_shield(Body& body, Column& card) {
    GameState& game = body.game;
    const auto until = static_cast<double>(game.shield_until);
    if (game.sys_time() >= until) return;
    auto left = UI::expand(body.countdown("Щит над городом ещё ", until));
    left->set_align(Align::FILL, Align::CENTER);
    auto drop = UI::button("Снять щит (на город смогут напасть)", [&game] { action::drop_shield(game); });
    drop->set_name("drop_shield");
    card.add(UI::hbox({std::move(left), std::move(drop)}, 16));
}

void add_account(Body& body) {
    const Net& net = body.shell.net;
    const std::string& ruler = body.game.pname;
    if (!net.online())
        return void(body.add(UI::card(UI::label("Проверочный запуск без сервера (dev)", 22, UI::DIM, true))));
    const std::string server =
        net.local_port > 0 ? text::filled("стенд 127.0.0.1:%d", net.local_port) : data().game.kingdom.host;
    auto card = UI::vbox({UI::label(text::filled("Королевство «Тарвелия»: %s · сервер %s.", ruler, server),
                                    22, UI::CREAM, true)},
                         12);
    add_shield(body, *card);
    if (net.local_port == 0) {
        card->add(
            UI::label(text::filled("Логин: %s · Правитель: %s", net.login_name, ruler), 22, UI::CREAM, true));
        WindowLayer& windows = body.shell.windows;
        card->add(
            UI::hbox({UI::button(
                          "Сменить пароль", [&windows] { windows.open_above(window::password); }, 24, 260),
                      UI::button(
                          "Выйти", [&windows] { windows.open_above(window::logout); }, 24, BUTTON)},
                     12));
    }
    body.add(UI::card(std::move(card)));
}

}  // namespace

void settings_window(Body& body) {
    const Race race = body.game.race;
    body.set_title("Настройки");
    add_sound(body);
    add_graphics(body);
    add_margin(body);
    body.add(UI::card(
        UI::label(text::filled("Версия %s · сохранение раз в 10 секунд и при сворачивании · раса: %s",
                               CLIENT_VERSION, race == Race::none ? "—" : data().races[race].name),
                  22, UI::DIM, true)));
    add_account(body);
}
