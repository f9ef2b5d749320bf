#pragma once

#include <span>
#include <string>

#include "base/action.h"
#include "base/signal.h"
#include "base/task.h"
#include "content/kinds.h"
#include "net/chat_notes.h"
#include "protocol/messages.h"
#include "protocol/requests.h"

struct GameState;

/// Of this client, as players and the kingdom read it.
inline constexpr std::string_view CLIENT_VERSION = "1.35";

/// The player's account, and his way into the kingdom. What happens to them by themselves arrives as signals.
/// These answers are those of a client that plays alone.
class Net {
  public:
    virtual ~Net() = default;

    /// Whether there is a kingdom to enter at all.
    virtual bool online() const { return false; }
    /// The player's state on this device and its clock, which the kingdom keeps up to date from now on.
    virtual void attach(GameState& /*game*/, GameClock& /*clock*/) {}

    // The account.

    /// What came of a request about the account. An error has a text for the player.
    struct AccountAnswer {
        enum class About : std::uint8_t { none, login, password, old_password, new_password };

        bool ok = false;
        bool is_new = false;  ///< an account was made
        std::string error;
        About about = About::none;   ///< the input with the fault
        bool no_connection = false;  ///< nobody knows whether the request arrived
        bool no_login = false;       ///< there is no such account
    };
    virtual Task<AccountAnswer> sign_up(std::string /*login*/, std::string /*password*/) {
        co_return AccountAnswer();
    }
    virtual Task<AccountAnswer> sign_in(std::string /*login*/, std::string /*password*/) {
        co_return AccountAnswer();
    }
    virtual Task<AccountAnswer> change_password(std::string /*old_one*/, std::string /*new_one*/) {
        co_return AccountAnswer();
    }
    virtual void logout() {}
    /// Seconds for which this login is locked after too many tries.
    virtual int lock_left(const std::string& /*login*/) const { return 0; }

    /// Whether the device knows a session, even if it may have run out.
    virtual bool has_session() const { return false; }
    std::string login_name;  ///< the last one that signed in on this device
    std::string display;     ///< the ruler's name, "" while there is none
    int local_port = 0;      ///< of a test stand on this machine, where nobody needs an account

    // The kingdom.

    /// Off while nothing is connected, and a new attempt may be due; old when the kingdom refuses this
    /// version; kicked when it has ended the session and waits for the player's word.
    enum class State : std::uint8_t { off, connecting, open, old, kicked };
    virtual State state() const { return State::off; }
    /// Seconds until the next attempt to connect; 0 when it is under way.
    virtual double retry_in() const { return 0; }

    /// A new player says as whom he comes.
    virtual void enter(Race /*race*/ = Race::none, const std::string& /*name*/ = {}) {}
    /// Until he enters again.
    virtual void leave() {}
    virtual void retry_now() {}
    /// Takes the game back from the other device.
    virtual void stay_here() {}

    /// Asks the kingdom for what is no rule of the player's own: `net.ask(request::rename, name)`. When
    /// nothing comes in time, the answer is a refusal with a text.
    template <class Signature, class... Given>
    Task<typename Request<Signature>::Answer> ask(const Request<Signature>& request, Given... given) {
        std::string arguments = request.arguments_text({std::move(given)...});
        auto asked = k(std::string(request.method), std::move(arguments));
        const json::Raw result = co_await std::move(asked);
        co_return request.answer(result);
    }
    /// The same for its texts.
    virtual Task<json::Raw> k(std::string /*method*/, std::string /*arguments*/, double /*wait_s*/ = 20) {
        co_return no_answer(NO_CONNECTION);
    }
    static constexpr const char* NO_CONNECTION = "Нет связи с королевством";
    /// The refusal for whoever gets no answer. Nobody knows whether what he asked for has happened.
    static json::Raw no_answer(std::string why) {
        return {json::text(Reply{false, std::move(why), Reply::NO_ANSWER}, Form::wire)};
    }

    /// Brings the whole of a report of which only the head stands among the player's. One that the kingdom no
    /// longer has goes from there.
    virtual Task<ActionResult> fetch_report(Id /*report*/) {
        co_return ActionResult::refused("Нет связи — отчёт недоступен");
    }
    /// The player reads that one. It stays whole, however many newer ones come.
    virtual void keep_open(Id /*report*/) {}

    /// Helps all allies who build. From then on none of them waits, until there is other news.
    Task<HelpAnswer> help_all() {
        auto asked = ask(request::help_all);
        HelpAnswer answer = co_await std::move(asked);
        if (answer.ok) all_are_helped();
        co_return answer;
    }

    // The other players.

    /// Their armies on the map, and the fights that can be watched there.
    virtual std::span<const OtherMarch> others() const { return {}; }
    virtual std::span<const FightView> fights() const { return {}; }

    virtual const AllianceView& alliance() const {
        static const AllianceView NONE;
        return NONE;
    }
    /// The weekly event, the season and the war.
    virtual const LiveView& live() const {
        static const LiveView NONE;
        return NONE;
    }
    /// It comes every few seconds; this asks for it at once.
    virtual Task<> refresh_live() { co_return; }
    /// Where the painted land of the player's map is to be had.
    virtual const std::optional<WorldMessage::Paint>& paint() const {
        static const std::optional<WorldMessage::Paint> NONE;
        return NONE;
    }
    /// After each news of others, of the alliance and of the player's place in it.
    Signal<> others_changed, alliance_changed;
    Signal<> live_changed;

    /// The player's alliance as the backend keeps it.
    virtual const AllianceGroup& group() const {
        static const AllianceGroup NONE;
        return NONE;
    }
    /// Those whose name begins so, or some of all. Nothing when nobody could be asked.
    virtual Task<std::optional<std::vector<AllianceRow>>> alliance_list(std::string /*name*/ = {}) {
        co_return std::nullopt;
    }
    virtual Task<ActionResult> alliance_create(std::string /*name*/, std::string /*tag*/) {
        co_return ActionResult::refused(NO_CONNECTION);
    }
    virtual Task<ActionResult> alliance_join(Id /*alliance*/) {
        co_return ActionResult::refused(NO_CONNECTION);
    }
    virtual Task<ActionResult> alliance_leave() { co_return ActionResult::refused(NO_CONNECTION); }

    /// What was said lately, the newest last.
    virtual std::span<const ChatMessage> history(ChatRoom) const { return {}; }
    /// Whether a line would be heard there.
    virtual bool is_joined(ChatRoom) const { return false; }
    /// False when there is nobody to hear it.
    virtual bool say(ChatRoom, const std::string& /*text*/) { return false; }
    Signal<> chat_changed;
    /// What the player hasn't read, and what he has said and not yet heard.
    ChatNotes chat_notes;

    /// The player's city stands elsewhere now, and stood at that cell before.
    Signal<Vec2> city_moved;

    /// How it goes with the connection, for the player; "" when all is well.
    Signal<const std::string&> status_changed;
    /// The connection is lost, with the reason for the log.
    Signal<std::string_view> net_lost;
    Signal<> need_race;
    /// The kingdom and the player's state in it have come.
    Signal<> entered;
    /// This version is too old; the address has a new one.
    Signal<const std::string&> old_client;

    enum class SignIn : std::uint8_t { new_player, expired, logout };
    Signal<SignIn> need_account;
    enum class Kick : std::uint8_t { other_device, password };
    Signal<Kick> kicked;

  protected:
    /// No ally waits for his help any more.
    virtual void all_are_helped() {}
};
