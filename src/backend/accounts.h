#pragma once

#include <string>

#include "backend/database.h"
#include "backend/one_by_one.h"
#include "backend/tries.h"
#include "base/record.h"
#include "base/signal.h"
#include "wire/workers.h"

struct AccountRules {
    int wrong_passwords = 5;             ///< for an account, from one network
    int wrong_in_sum = 50;               ///< for an account from everywhere, and from a network for all
    int right_passwords = 5;             ///< for an account: each takes others' time as well
    double lock = 58;                    ///< seconds for so many, and to wait after them: clients wait 60
    int registrations = 100;             ///< from one network within an hour
    int token_lasts = 24 * 3600;         ///< seconds; a client keeps its token for a whole visit
    int session_lasts = 60 * 24 * 3600;  ///< seconds since the last refresh
    int sessions = 20;                   ///< of an account: those that were used last
    int password_cost = 14;              ///< see `passwords::hash`
};

/// Who is signed in, and how: one session for each device.
struct Session {
    std::string id, uid, name;
};

struct SignedIn {
    bool created = false;
    std::string token, refresh_token;

    static constexpr Fields fields{field("created", &SignedIn::created, omit_empty),
                                   field("token", &SignedIn::token),
                                   field("refresh_token", &SignedIn::refresh_token)};
};

/// The players' accounts. Whatever is refused throws a `Refusal`. Whoever shows a password says from which
/// network he does: see `wire/network.h`.
class Accounts {
  public:
    Accounts(Wire& wire, Database& database, AccountRules rules, std::string session_key);

    /// Clients give each login an e-mail address of their own making: "name@login.…".
    Task<SignedIn> sign_up(std::string name, std::string email, std::string password, std::string network);
    Task<SignedIn> sign_in(std::string email, std::string password, std::string network);

    SignedIn refresh(const std::string& refresh_token);
    void sign_out(const Session& session);
    /// The session of a good token; refuses any other.
    Session session_of(std::string_view token);

    void set_display_name(const std::string& uid, const std::string& name);
    /// Ends all other sessions of the account.
    Task<> change_password(Session session, std::string old_password, std::string new_password,
                           std::string network);

    /// A session was ended, here or from another device.
    Signal<const std::string&> session_ended;

  private:
    SignedIn open_session(const std::string& uid, const std::string& name);
    void end_old_sessions(const std::string& uid);
    SignedIn tokens_of(const Session& session, const std::string& secret) const;
    Task<OneByOne::Turn> turn_of(std::string network);
    Task<bool> is_password(std::string password, std::string hashed);
    Task<std::string> hash(std::string password);

    Database& database_;
    AccountRules rules_;
    std::string session_key_;
    Tries tries_, tries_in_sum_, visits_, registrations_;
    OneByOne turns_;  ///< of networks, for all work on passwords
    Workers workers_;
};
