/*
 * Lets the player change his name, in one of two ways. Offline the rules change the game state at
 * once; in a kingdom the name is checked here first, then the server is asked, and the state
 * changes only when it agrees. A shared flag tells the button and the handler that a question is
 * under way. Errors from either way end in the label "rename_err", which is looked up by its name.
 */
#include "base/format.h"
#include "base/text.h"
#include "engine/text_field.h"
#include "game/progress/ruler_name.h"
#include "kit/ui.h"
#include "net/net.h"
#include "screens/shell/toasts.h"
#include "screens/windows/heroes/list.h"
#include "screens/windows/heroes/own_profile.h"

namespace {

/// Whether the kingdom is being asked, also once the window is closed.
using Busy = std::shared_ptr<bool>;

/// The window may have been closed meanwhile, or opened anew.
void show_error(Shell& shell, const std::string& error) {
    if (!shell.windows.shows(window::rename)) return;
    if (Label* const line = shell.windows.screen().find<Label>("rename_err")) line->set_text(error);
}

/// It goes on when the window is closed: the kingdom may have given the name already.
Task<> ask_kingdom(Shell& shell, Busy is_busy, std::string name) {
    *is_busy = true;
    auto request = shell.net.ask(request::rename, name);
    const Reply answer = co_await std::move(request);
    *is_busy = false;
    if (!answer) {
        show_error(shell, answer.text.empty() ? "Не удалось сменить имя" : answer.text);
        co_return;
    }
    // Written before the window is looked for, since the name is the player's even if he has
    // closed it.
    shell.game.pname = name;
    shell.game.touch();
    // show_own_profile closes the window in front, so without this check it could close another
    // one that the player has opened meanwhile.
    if (shell.windows.shows(window::rename)) show_own_profile(shell);
}

void rename(Shell& shell, const Busy& is_busy, const std::string& written) {
    const std::string name = text::trim(written);
    if (shell.game.is_offline()) {
        // An empty text means success; the rules have then changed the name already.
        if (const std::string error = rules::rename(shell.game, name); !error.empty())
            return show_error(shell, error);
        shell.toasts.show(text::filled("Имя изменено: %s", name));
        return show_own_profile(shell);
    }
    if (const std::string error = rules::name_check(name); !error.empty()) return show_error(shell, error);
    // The task belongs to the screen and not to this window, so that closing the window does not
    // end it. The flag keeps a second press from sending a second question.
    if (!*is_busy) shell.windows.screen().tasks().add(ask_kingdom(shell, is_busy, name));
}

}  // namespace

void rename_window(Body& body) {
    body.set_title("Сменить имя");
    body.set_compact({820, 0});
    body.set_signature([] { return "rename"; });
    // Shared, because the task may still set it when the window and its button are gone.
    const Busy is_busy = body.remember("rename_busy", std::make_shared<bool>(false));
    body.add(UI::label(text::filled("От %d до %d знаков: буквы, цифры, пробел, «-» и «_». Первая смена — "
                                    "бесплатно.",
                                    RULER_NAME_MIN, RULER_NAME_MAX),
                       22, UI::CREAM, true));
    TextField& field = body.add<TextField>();
    field.set_name("rename_text");
    field.set_hint("Новое имя");
    field.set_limit(RULER_NAME_MAX);
    field.set_font_size(28);
    field.set_min_size({0, 64});
    field.set_text(body.game.pname);
    Label& error = body.add(UI::label("", 22, UI::RED, true));
    error.set_name("rename_err");
    // An empty field clears the error instead of complaining while the player is still typing.
    field.on_change = [&field, &error] {
        const std::string name = text::trim(field.text());
        error.set_text(name.empty() ? "" : rules::name_check(name));
    };
    Button& button = body.add(UI::gold_button("Сменить", nullptr, 26, 300));
    button.set_name("rename_ok");
    button.set_align(Align::CENTER, Align::BEGIN);
    button.on_press = [&shell = body.shell, is_busy, &field] { rename(shell, is_busy, field.text()); };
    // Nothing tells the button when the answer comes, so it keeps looking at the flag.
    button.every(0, [&button, is_busy] { button.set_enabled(!*is_busy); });
}
