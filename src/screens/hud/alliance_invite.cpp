#include "screens/hud/alliance_invite.h"

#include "base/format.h"
#include "engine/controls.h"
#include "engine/frames.h"
#include "game/state.h"
#include "net/net.h"
#include "screens/shell/outlook.h"
#include "screens/shell/popup.h"
#include "screens/shell/safe_area.h"
#include "screens/shell/toasts.h"

const AllianceRow* best_alliance(std::span<const AllianceRow> all) {
    const AllianceRow* best = nullptr;
    for (const AllianceRow& row : all)
        if (row.count < row.max && (!best || row.count > best->count)) best = &row;
    return best;
}

void AllianceInvite::update() {
    constexpr double AFTER = 5 * 60;
    if (shell_.game.is_offline()) since_.reset();
    if (is_done_ || shell_.game.is_offline() || !shell_.game.alliance.empty()) return;
    if (!since_) since_ = frames::now();
    if (frames::now() < *since_ + AFTER || !shell_.outlook.is_calm() || shell_.popup.shown()) return;
    is_done_ = true;
    tasks_.add(invite());
}

Task<> AllianceInvite::invite() {
    const std::optional<std::vector<AllianceRow>> all = co_await shell_.net.alliance_list();
    const AllianceRow* const best = all ? best_alliance(*all) : nullptr;
    if (!best || !shell_.game.alliance.empty()) co_return;
    Popup::Question question{
        .at = shell_.hud.controls()->size() / 2,
        .head = text::filled(
            "Альянс [%s] %s приглашает вас (участников %d). За первое вступление — 200 самоцветов.",
            best->tag, best->name, best->count)};
    question.choices.push_back({"Вступить", [this, id = best->id] { tasks_.add(join(id)); }, "gold"});
    question.choices.push_back({"Позже", {}});
    shell_.popup.show(std::move(question));
}

Task<> AllianceInvite::join(Id alliance) {
    const ActionResult answer = co_await shell_.net.alliance_join(alliance);
    shell_.toasts.show(answer.text);
}
