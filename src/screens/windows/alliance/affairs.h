#pragma once

#include "base/signal.h"
#include "base/task.h"
#include "protocol/social.h"
#include "screens/shell/errand.h"

/// What the kingdom tells of the alliance besides its fights: technologies, shop, gifts, and the player's own
/// market. It outlives the windows that show it.
class AllianceAffairs {
  public:
    /// Those of the player.
    static AllianceAffairs& of(Body& body);

    explicit AllianceAffairs(Shell& shell);

    /// The newest that has come, or null.
    const AllianceSocialView* view() const;
    /// Why the last question had no answer, or "".
    const std::string& failure() const { return failure_; }
    /// When the player can donate once more than now, in seconds of the game.
    double token_at() const { return heard_at_ + static_cast<double>(view_->token_in); }

    void refresh();
    Signal<> changed;

  private:
    Task<> ask();
    void take(AllianceSocialView answer);

    Shell& shell_;
    std::optional<AllianceSocialView> view_;
    Id alliance_;  ///< of which it tells
    double heard_at_ = 0;
    std::string failure_;
    bool is_wanted_ = false;
    Connection entered_;
    Task<> asking_;
};

/// For a page that is about to show them, and will be filled again with news. While nothing has come, the
/// page says what it waits for, and the answer is null.
const AllianceSocialView* alliance_affairs(Body& body, const std::string& page);

/// Asks for one of them, which is shown anew afterwards.
template <class What>
std::unique_ptr<Button> affair_button(Body& body, std::unique_ptr<Button> button,
                                      const Request<Reply(What)>& request, const What& of,
                                      std::string refusal = {}) {
    std::string name(request.name);
    if constexpr (std::is_same_v<What, Id>)
        name += "_" + std::string(of.text());
    else
        name += "_" + of;
    button->set_name(std::move(name));
    make_errand(
        body, *button, [&net = body.shell.net, &request, of] { return net.ask(request, of); },
        [&affairs = AllianceAffairs::of(body)](const Reply&) { affairs.refresh(); }, std::move(refusal));
    return button;
}
