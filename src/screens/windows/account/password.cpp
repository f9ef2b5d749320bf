/*
 * Lets the player change his password: two fields, a line for errors and a button that starts
 * save() as a task of the window. The task waits for the answer, then either shows the refusal and
 * leaves the window open, or shows a toast and closes it.
 */
#include "kit/ui.h"
#include "net/net.h"
#include "screens/shell/forms.h"
#include "screens/shell/toasts.h"
#include "screens/windows/account/list.h"

namespace {

constexpr const char* SAVE = "Сохранить";

std::unique_ptr<TextField> field(const char* hint, const char* name) {
    auto made = std::make_unique<TextField>();
    made->set_hint(hint);
    made->set_name(name);
    made->set_limit(64);
    made->set_font_size(26);
    made->set_min_size({460, 60});
    return made;
}

Task<> save(Body& body, Button& button, std::string old_one, std::string new_one) {
    // The window must already hold a label of this name, as the result is used without a check.
    Label& error = *body.find<Label>("pass_err");
    error.set_text("");
    // Disabled until the answer comes, so a second press cannot send the change twice.
    button.set_enabled(false);
    button.set_text("Подождите…");
    auto request = body.shell.net.change_password(std::move(old_one), std::move(new_one));
    const Net::AccountAnswer answer = co_await std::move(request);
    button.set_enabled(true);
    button.set_text(SAVE);
    if (!answer.ok) {
        error.set_text(answer.error);
        co_return;
    }
    body.shell.toasts.show("Пароль изменён. На других устройствах нужно войти заново");
    body.close();
}

}  // namespace

void password_window(Body& body) {
    body.set_title("Сменить пароль");
    body.set_compact({760, 0});
    body.set_signature([] { return "typed"; });
    auto old_one = field("Текущий пароль", "old_pass"),
         new_one = field("Новый пароль (от 8 символов)", "new_pass");
    // Taken before the fields are moved into the body, because the pointers are empty afterwards.
    TextField &was = *old_one, &will_be = *new_one;
    body.add(forms::password(std::move(old_one), 24, {70, 60}));
    body.add(forms::password(std::move(new_one), 24, {70, 60}));
    body.add(UI::label("", 22, UI::RED, true)).set_name("pass_err");
    Button& button = body.add(UI::gold_button(SAVE, {}, 26, 300));
    button.set_name("pass_save");
    button.on_press = [&body, &button, &was, &will_be] {
        body.tasks().add(save(body, button, was.text(), will_be.text()));
    };
}
