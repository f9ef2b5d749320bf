#pragma once

#include <map>

#include "net/backend_client.h"
#include "net/net.h"
#include "wire/session_token.h"

/// The player's account at the backend: who he is on this device, and for how long he is believed. A small
/// file keeps it.
class Account {
  public:
    using Answer = Net::AccountAnswer;

    Account(Wire& wire, KingdomHost host, std::string file);

    /// Takes over what another file keeps.
    void use_file(std::string file);

    const std::string& login_name() const { return kept_.login; }
    const std::string& display() const { return kept_.display; }
    const std::string& token() const { return kept_.token; }
    Id uid() const { return kept_.uid.empty() ? Id() : Id(kept_.uid); }
    bool has_session() const { return !kept_.token.empty() || !kept_.refresh.empty(); }
    bool has_backend() const { return host_.has_backend(); }
    int lock_left(const std::string& login) const;

    Task<Answer> sign_up(std::string login, std::string password);
    Task<Answer> sign_in(std::string login, std::string password);
    Task<Answer> change_password(std::string old_one, std::string new_one);
    /// The password has changed after all, though the player was told that nobody answered.
    Signal<> changed_unheard;
    void logout();

    enum class Session : std::uint8_t {
        good,
        unreachable,  ///< nobody could be asked
        over,         ///< the player has to sign in
    };
    /// Renews the session when it is about to run out. That goes on when whoever asked has gone.
    Task<Session> renew();

    /// Asks the backend in the player's name, with a session that still lasts.
    Task<BackendAnswer> ask(std::string method, std::string path, std::string body = {});

    /// A ruler's name that the account shall bear, too.
    void rename(const std::string& name);
    /// The kingdom no longer believes this session; the next one is asked for anew.
    void distrust() { kept_.token.clear(); }
    /// Ends the session, since the password has changed elsewhere.
    void forget();

    // After a change of the password the kingdom has to hear of the new session, so that it ends all others.
    bool owes_cut() const { return !kept_.cut.empty() && kept_.cut == kept_.login; }
    /// This session is a new one already.
    bool can_cut() const { return owes_cut() && !kept_.token.empty() && !is_stale(); }
    void confirm_cut();

    /// Comes in the player's name to a kingdom on this machine that tests things, and knows nobody.
    void pretend(const std::string& name, const std::string& key);

  private:
    struct Kept {
        std::string token, refresh, uid, display, login;
        std::string cut;  ///< whose password was changed, until the kingdom knows
        std::int64_t cut_iat = 0;
    };
    struct Tries {
        int fails = 0;
        std::int64_t locked_until = 0;
        bool may_exist = false;  ///< somebody tried to register it, and never learned what came of that
    };

    void save() const;
    bool is_stale() const;
    bool is_good() const;
    Task<BackendAnswer> authenticate(std::string login, std::string password, bool creates);
    Task<BackendAnswer> ask_for_tokens(std::string path, std::string body);
    void take(const BackendAnswer& answer, const std::string& login, bool is_new);
    Answer refusal(const BackendAnswer& answer, const std::string& login);
    Answer lock(const std::string& login);
    Task<BackendAnswer> use_password(std::string login, std::string password);
    Task<> find_out(std::string login, std::string password);
    void expect_cut();
    Task<> refresh();
    Task<Session> ask_refresh();

    Wire& wire_;
    KingdomHost host_;
    std::string file_;
    Kept kept_;
    std::map<std::string, Tries> tries_;
    bool is_renewing_ = false;
    Session renewed_as_ = Session::good;
    Moment renewed_;
    Task<> renewing_;
    Task<> finding_out_;  ///< whether a new password holds
    Tasks unheeded_;      ///< requests whose answer changes nothing
};
