#pragma once

#include <set>

#include "kit/buttons.h"
#include "kit/live.h"
#include "net/net.h"
#include "screens/shell/body.h"
#include "screens/shell/toasts.h"
#include "screens/shell/window_layer.h"

/// What the windows have asked for and nobody has answered yet, by the names of the buttons.
using Errands = std::shared_ptr<std::set<std::string>>;
inline Errands errands_of(Body& body) {
    return body.remember("errands", std::make_shared<std::set<std::string>>());
}

/// No refusal stays unsaid, even one without words.
template <class Answer>
void tell_answer(Toasts& toasts, const Answer& answer) {
    toasts.show(answer.ok || !answer.text.empty() ? answer.text : "Не получилось — попробуйте ещё раз");
}

template <class Answer, class Then>
Task<> errand(Toasts& toasts, Errands errands, std::string name, Task<Answer> asked, Then then) {
    const Answer answer = co_await std::move(asked);
    errands->erase(name);
    tell_answer(toasts, answer);
    then(answer);
}

/// Pressing the button asks for something: `ask` gives the task. It goes on when the window closes, and the
/// player is always told how it ended; `then` follows only while the window is open. Until the answer the
/// button rests, also in a window opened anew. `refusal` is why it can't be pressed now, or "".
template <class Ask, class Then>
void make_errand(Body& body, Button& button, Ask ask, Then then, UI::Ask<std::string> refusal = {}) {
    const Errands errands = errands_of(body);
    const std::string name(button.name());
    button.on_press = [&body, errands, name, ask, then] {
        if (!errands->insert(name).second) return;
        Shell& shell = body.shell;
        shell.windows.screen().tasks().add(errand(shell.toasts, errands, name, ask(), body.while_open(then)));
    };
    const auto show = [&button, errands, name, refusal = std::move(refusal)] {
        if (errands->contains(name))
            button.set_enabled(false);
        else
            UI::why(button, refusal());
    };
    show();
    button.every(0, show);
}
template <class Ask, class Then>
void make_errand(Body& body, Button& button, Ask ask, Then then, std::string refusal) {
    make_errand(body, button, std::move(ask), std::move(then),
                UI::Ask<std::string>([refusal = std::move(refusal)] { return refusal; }));
}
