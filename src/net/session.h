#pragma once

#include "net/alliance_groups.h"
#include "net/chat_rooms.h"
#include "net/kingdom_line.h"
#include "net/message_reader.h"
#include "net/mirror.h"
#include "net/orders.h"
#include "net/session_cut.h"
#include "net/waiting_words.h"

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

    State state() const override { return line_.state(); }
    double retry_in() const override { return line_.retry_in(); }
    void enter(Race race = Race::none, const std::string& name = {}) override;
    void retry_now() override { line_.retry_now(); }
    void stay_here() override;
    /// Says goodbye. The player's place at the kingdom is free at once.
    void leave() override;

    Task<json::Raw> k(std::string method, std::string arguments, double wait_s = 20) override {
        return orders_.ask(std::move(method), std::move(arguments), wait_s);
    }
    Task<ActionResult> fetch_report(Id report) override;
    void keep_open(Id report) override { mirror_.reports().open = report; }
    void all_are_helped() override;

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
    bool is_stand() const { return rules_.stand_port > 0; }
    void hear_of_line();
    void hear_of_player();
    void read_messages();
    AuthMessage greeting() const;

    void take(WorldMessage message);
    void take(const OthersMessage& message);
    void take(const ErrorMessage& message);
    void take_answer(const std::string& method, const json::Raw& answer, bool is_awaited);
    void release_state();
    void tell_words();
    void tell_next();

    Task<AccountAnswer> take_account(Task<AccountAnswer> asked);
    void kick(Kick why);
    void forget_player();
    Task<bool> tell_alliance();
    Task<> ask_heads();

    SessionRules rules_;
    Account account_;
    Mirror mirror_;
    Awake awake_;
    KingdomLine line_;
    SessionCut cut_;
    Orders orders_;
    AllianceGroups groups_;
    ChatRooms chat_;
    MessageReader reader_;

    Race want_race_ = Race::none;
    std::string want_name_;
    std::vector<ToastMessage> words_;  ///< that wait for the rest of a frame's messages
    WaitingWords waiting_;
    std::string muted_;  ///< a toast that the player has read elsewhere
    double muted_until_ = 0;

    std::vector<Connection> heard_;
    Tasks working_;
};
