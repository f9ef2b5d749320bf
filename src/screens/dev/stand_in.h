#pragma once

#include <map>
#include <memory>

#include "game/state.h"
#include "net/net.h"
#include "staging/dev_words.h"

/// Backend and kingdom within the program, for tests, pictures and whoever works on the screens. Each account
/// has a city, in which the real rules decide; its player's client predicts, and is corrected. Accounts
/// outlive the clients: one after the other can come to the same stand-in.
class StandIn : public Net, public CallLink, public World {
  public:
    StandIn();
    ~StandIn() override;

    /// How the player's requests are answered: after some seconds, and with a refusal if there is a text.
    /// What gets lost is not carried out, and has no answer at all.
    struct Manner {
        double after = 0.2;
        std::string refusal;
        bool lost = false;
        double state_first = 0;  ///< the player's new state comes so many seconds before the answer
    };
    Manner orders;             ///< to the kingdom
    double world_after = 0.5;  ///< seconds for which it keeps silent at first

    /// Whoever comes next has an account already, and a city that begins as these words say.
    void invite(const DevWords& words);

    // What can happen to a player.

    /// Nothing connects until `mend`.
    void cut();
    void mend() { is_cut_ = false; }
    void kick(Kick why);
    /// No client of this version gets in any more.
    void refuse_version(const std::string& address);

    /// What he sees of others. Whoever changes it fires `chat_changed`, `live_changed` and the like.
    struct Seen {
        std::vector<OtherMarch> marches;
        std::vector<FightView> fights;
        AllianceView alliance;
        LiveView live;
        AllianceGroup group;
        std::vector<AllianceRow> alliances;
        std::map<ChatRoom, std::vector<ChatMessage>> chat;
    };
    Seen seen;

    /// What the kingdom answers to such a request from now on; others are just agreed to. With a word, only
    /// to those of which it is the first argument.
    template <class Signature>
    void answer(const Request<Signature>& request, const typename Request<Signature>::Answer& answer,
                std::string_view first = {}) {
        answers_[beginning(request.method, request.part.empty() ? first : request.part)] =
            json::text(answer, Form::wire);
    }
    /// Those that it was asked, as they came: "gate_back" and its arguments.
    std::vector<std::pair<std::string, std::string>> asked;

    /// Somebody says that; the player hears it at once.
    void talk(ChatRoom room, ChatMessage line);

    /// The player's city as the kingdom has it, or null. `touch` sends what was changed.
    GameState* city();

    bool online() const override { return true; }
    void attach(GameState& game, GameClock& clock) override;

    Task<AccountAnswer> sign_up(std::string login, std::string password) override;
    Task<AccountAnswer> sign_in(std::string login, std::string password) override;
    Task<AccountAnswer> change_password(std::string old_one, std::string new_one) override;
    void logout() override;
    int lock_left(const std::string& login) const override;
    bool has_session() const override { return signed_in_; }

    State state() const override { return connection_; }
    double retry_in() const override;
    void enter(Race race, const std::string& name) override;
    void leave() override { close(State::off); }
    void retry_now() override;
    void stay_here() override;
    Task<json::Raw> k(std::string method, std::string arguments, double wait_s) override;
    Task<ActionResult> fetch_report(Id report) override;
    void all_are_helped() override;

    std::span<const OtherMarch> others() const override { return seen.marches; }
    std::span<const FightView> fights() const override { return seen.fights; }
    const AllianceView& alliance() const override { return seen.alliance; }
    const LiveView& live() const override { return seen.live; }
    const AllianceGroup& group() const override { return seen.group; }
    /// All of them are answered as `orders` tells, too.
    Task<std::optional<std::vector<AllianceRow>>> alliance_list(std::string name) override;
    Task<ActionResult> alliance_create(std::string name, std::string tag) override;
    Task<ActionResult> alliance_join(Id alliance) override;
    Task<ActionResult> alliance_leave() override;
    std::span<const ChatMessage> history(ChatRoom room) const override;
    bool is_joined(ChatRoom room) const override;
    bool say(ChatRoom room, const std::string& text) override;
    std::optional<Rally> rally(Id id) const override { return seen.alliance.rally(id); }

    int send_call(std::string_view method, std::string arguments) override;
    void on_ack(int call, Answer accepted, std::string fail_text) override;

  private:
    struct City;
    struct Account {
        std::string password;
        int fails = 0;
        double locked_until = 0;
        std::unique_ptr<City> city;
    };
    struct Order {
        std::string method, arguments;
        std::vector<Answer> accepted;
        std::string fail_text;
    };

    /// How a request looks when it is sent: "social" and "arena" begin with `social["arena"`.
    static std::string beginning(std::string_view method, std::string_view part);
    /// What is refused, or "" once the player belongs to that alliance.
    Task<std::string> change_group(AllianceGroup group);
    AccountAnswer checked(const std::string& login, const std::string& password);
    void connect();
    Task<> find_kingdom();
    Task<> carry_out(int call);
    Task<> spread(ChatRoom room, ChatMessage line);
    void lose(std::string_view why);
    void close(State to);
    void pass(double seconds);
    void send_state();
    /// Heads of those that the player's client doesn't know.
    void send_reports(const GameState& city);

    GameClock clock_;
    std::map<std::string, Account> accounts_;
    bool signed_in_ = false, is_cut_ = false;
    std::string new_version_;  ///< where it is to be had, once the client's is too old

    Race want_race_ = Race::none;  ///< with which a new player comes, until he is in

    GameState* player_ = nullptr;
    State connection_ = State::off;
    bool inside_ = false;  ///< the kingdom has sent its state on this connection
    double retry_at_ = 0, since_tick_ = 0;
    std::size_t tries_ = 0;
    Task<> connecting_;
    Tasks answering_;
    std::map<int, Order> waiting_;                ///< by the numbers of their calls
    std::map<std::string, std::string> answers_;  ///< by the beginnings of their requests
    int calls_ = 0, lines_ = 0;
    Connection passed_;
};
