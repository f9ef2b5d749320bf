/*
 * Fetches what the kingdom tells of the alliance and keeps it for the pages that show it. A page
 * calls alliance_affairs(), which asks when needed; ask() waits for the answer, take() stores it,
 * and the changed signal has the page filled again, this time with a view.
 */
#include "screens/windows/alliance/affairs.h"

#include "game/state.h"
#include "net/net.h"
#include "screens/shell/waiting.h"

AllianceAffairs& AllianceAffairs::of(Body& body) {
    auto& affairs = body.remember<std::shared_ptr<AllianceAffairs>>("alliance_affairs");
    if (!affairs) affairs = std::make_shared<AllianceAffairs>(body.shell);
    return *affairs;
}

AllianceAffairs::AllianceAffairs(Shell& shell)
    : shell_(shell), entered_(shell.net.entered.connect([this] {
          // Asks again by itself only if the last question failed.
          if (!failure_.empty()) refresh();
      })) {}

const AllianceSocialView* AllianceAffairs::view() const {
    // A view that was fetched for a former alliance counts as none.
    return view_ && alliance_ == shell_.game.alliance ? &*view_ : nullptr;
}

/// One question at a time. What has happened since it was asked needs another one.
void AllianceAffairs::refresh() {
    is_wanted_ = true;
    if (asking_.done()) asking_ = ask();
}

Task<> AllianceAffairs::ask() {
    // The wish is cleared before asking, so a refresh() during the wait sets it again and leads to
    // one more round. Three such calls still cost one question.
    while (std::exchange(is_wanted_, false)) {
        const Id alliance = shell_.game.alliance;
        failure_.clear();
        changed();
        auto asked = shell_.net.ask(request::alliance_life);
        AllianceSocialView answer = co_await std::move(asked);
        // The player changed alliance during the wait, so this answer is dropped and the new one
        // is asked about.
        if (alliance != shell_.game.alliance)
            is_wanted_ = true;
        else
            take(std::move(answer));
    }
}

void AllianceAffairs::take(AllianceSocialView answer) {
    if (answer.ok) {
        view_ = std::move(answer);
        alliance_ = shell_.game.alliance;
        heard_at_ = shell_.game.sys_time();
    } else {
        // An older view stays in place and can still be shown.
        failure_ = answer.text.empty() ? "Не получилось — попробуйте ещё раз" : answer.text;
    }
    changed();
}

const AllianceSocialView* alliance_affairs(Body& body, const std::string& page) {
    AllianceAffairs& affairs = AllianceAffairs::of(body);
    body.renew_on(affairs.changed);
    auto& seen = body.keep<std::pair<std::string, Id>>("affairs_of");
    // Asks only when the page or the alliance differs from the last filling. The refill that an
    // answer causes finds the same pair; otherwise each answer would lead to a new question.
    if (const std::pair now{page, body.game.alliance}; std::exchange(seen, now) != now) affairs.refresh();
    if (const AllianceSocialView* const view = affairs.view()) return view;
    body.add(waiting_for("Загрузка…", affairs.failure(), [&affairs] { affairs.refresh(); }));
    return nullptr;
}
