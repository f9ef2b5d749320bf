#pragma once

#include "engine/controls.h"
#include "screens/shell/account_ui.h"
#include "screens/shell/race_select.h"
#include "screens/shell/shell.h"

/// What stands between the player and his game: account, choice of a people, waiting for the kingdom. And
/// what stops him in the middle of it: no connection, another device, an old version.
class SessionScreens {
  public:
    SessionScreens(Controls& controls, Shell& shell);
    ~SessionScreens();

    /// Leads a player of the kingdom to his account, or on his way.
    void start();
    /// For a player who is alone.
    void choose_race();
    /// The game begins, or goes on.
    void leave();

    /// Whether the game lies behind one of them. Windows and HUD have nothing to show there.
    bool hides_game() const { return race_ || account_ || connecting_; }
    Callback<void()> on_hide_game;
    /// Somebody who is alone has chosen.
    Callback<void(Race)> on_new_game;

    /// Whether one of them interrupts the game, and is above everything else.
    bool interrupts() const { return nonet_ || kicked_ || old_client_; }
    /// A toast would lie below such a screen.
    void warn(const std::string& text);

    /// What is wrong with the connection and since when; "" when all is well. For the HUD.
    const std::string& trouble() const { return badge_; }
    Signal<> trouble_changed;

    /// The player has just chosen his people, and has not yet seen his city. Answers once.
    bool take_newcomer() { return std::exchange(newcomer_, false); }

  private:
    template <class Screen, class... Args>
    Screen& show(int depth, Args&&... args);
    void show_race_select(bool online);
    void show_connecting();
    void show_account(Net::SignIn reason);
    void show_account(AccountUI::Page page, const std::string& note);
    void account_done(bool is_new);
    void show_kicked(Net::Kick why);
    void show_old_client(const std::string& url);

    void net_status(const std::string& text);
    void net_lost(std::string_view reason);
    void net_found();
    void nonet_tick();
    void show_nonet();

    Controls& controls_;
    Shell& shell_;

    Handle<RaceSelect> race_;
    Handle<AccountUI> account_;
    Handle<Control> connecting_, nonet_, kicked_, old_client_;
    Handle<Label> status_;

    std::optional<double> net_bad_since_;
    std::string net_lost_at_, badge_;
    bool newcomer_ = false;
    std::vector<Connection> connections_;
};
