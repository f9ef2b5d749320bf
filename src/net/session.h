#pragma once

#include "net/alliance_groups.h"
#include "net/chat_rooms.h"
#include "net/mirror.h"
#include "net/orders.h"
#include "net/patience.h"

struct SessionRules {
    KingdomHost host;
    std::string folder;          ///< for the file that keeps who has signed in
    int stand_port = 0;          ///< of a kingdom on this machine that tests things and knows no accounts
    std::string stand_key = {};  ///< with which that one believes a client
    Race comes_as = Race::none;  ///< whoever is new there, and needs no account
    std::string name = {};       ///< of his ruler

    // Seconds.
    double connects_for = 10;
    double world_wait = 60;            ///< for the world; doubled each time it doesn't come
    double ping_idle = 10;             ///< of silence before the server is asked whether it is there,
    double ping_wait = 15;             ///< and for its answer at least
    double bytes_per_second = 20'000;  ///< of a slow line, on which a large world takes its time
    double pause_unit = 1;             ///< of the pauses before each new try: 3, 5, 10, 20, 30 of them
};

/// The client's way to its backend and its kingdom. Whatever happens to the line, it finds back by itself.
///
///     PlayerSession session(wire, rules);
///     session.attach(game, clock);
///     session.enter();
///     for (;;) { wire.wait(0.01); session.pass(); }
class PlayerSession : public Net, public CallLink {
  public:
    PlayerSession(Wire& wire, SessionRules rules);
    ~PlayerSession() override;

    /// To be called in each frame.
    void pass();

    bool online() const override { return true; }
    void attach(GameState& game, GameClock& clock) override;

    Task<AccountAnswer> sign_up(std::string login, std::string password) override;
    Task<AccountAnswer> sign_in(std::string login, std::string password) override;
    Task<AccountAnswer> change_password(std::string old_one, std::string new_one) override;
    void logout() override;
    int lock_left(const std::string& login) const override { return account_.lock_left(login); }
    bool has_session() const override { return is_stand() || account_.has_session(); }

    State state() const override { return state_; }
    double retry_in() const override;
    void enter(Race race = Race::none, const std::string& name = {}) override;
    void retry_now() override;
    void stay_here() override;
    /// Says goodbye. The player's place at the kingdom is free at once.
    void leave();

    Task<json::Raw> k(std::string method, std::string arguments, double wait_s = 20) override;
    Task<ActionResult> fetch_report(Id report) override;

    std::span<const OtherMarch> others() const override { return mirror_.others; }
    std::span<const FightView> fights() const override { return mirror_.fights; }
    const AllianceView& alliance() const override { return mirror_.alliance; }
    const LiveView& live() const override { return mirror_.live; }
    Task<> refresh_live() override;
    const std::optional<WorldMessage::Paint>& paint() const override { return mirror_.paint; }

    const AllianceGroup& group() const override { return groups_.own(); }
    Task<std::optional<std::vector<AllianceRow>>> alliance_list(std::string name = {}) override {
        return groups_.list(std::move(name));
    }
    Task<ActionResult> alliance_create(std::string name, std::string tag) override;
    Task<ActionResult> alliance_join(Id alliance) override;
    Task<ActionResult> alliance_leave() override;

    std::span<const ChatMessage> history(ChatRoom room) const override { return chat_.history(room); }
    bool is_joined(ChatRoom room) const override { return chat_.is_joined(room); }
    bool say(ChatRoom room, const std::string& text) override;

    int send_call(std::string_view method, std::string arguments) override;
    void on_ack(int call, Answer accepted, std::string fail_text) override;

  private:
    /// How a connection has ended.
    enum class End : std::uint8_t {
        none,
        lost,   ///< try again
        again,  ///< the server refuses, but may not for ever
        over,   ///< something has to happen first
    };

    bool is_stand() const { return rules_.stand_port > 0; }
    void visit();
    Task<> keep_visiting();
    Task<End> connect();
    Task<End> listen();
    void authenticate();
    End take(const std::string& text);
    End take_error(const std::string& text);
    End watch();
    End lose(std::string why);
    Task<> wait_for_retry();
    void hang_up(State to);
    void kick(Kick why);
    Task<> outlive_others();
    void cut_others();
    void after_entering();
    void forget_player();
    Task<> refresh_group();
    Task<AccountAnswer> take_account(Task<AccountAnswer> asked);
    Task<ActionResult> change_group(Task<std::string> asked, std::string done);
    Task<> ask_heads();
    void release_state();
    void mute(const json::Raw& answer);

    template <class Message, class Use>
    End use(const std::string& text, Use use_it);

    Wire& wire_;
    SessionRules rules_;
    Account account_;
    Mirror mirror_;
    AllianceGroups groups_{account_};
    ChatRooms chat_;
    Orders orders_;
    Moment passed_;

    State state_ = State::off;
    std::optional<WebSocket> socket_;
    Race want_race_ = Race::none;
    std::string want_name_;
    int tries_ = 0;
    double retry_at_ = 0;

    // Of the connection, in seconds of the steady clock; 0: not now.
    double asked_world_at_ = 0, heard_at_ = 0, pinged_at_ = 0, watched_at_ = 0;
    double world_wait_ = 0;
    Patience patience_;
    int connections_ = 0;  ///< grows when one begins or ends
    int pings_ = 0, cut_ping_ = 0;
    std::optional<StateMessage> held_state_;  ///< the newest, until it may take effect
    double held_at_ = 0;
    bool is_watched_ = false;

    std::string muted_;  ///< a toast that the player has read elsewhere
    double muted_until_ = 0;

    Connection heard_[9];
    Task<> visiting_;
    Tasks working_;
};
