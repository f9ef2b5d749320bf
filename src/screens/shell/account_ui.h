#pragma once

#include "engine/button.h"
#include "engine/containers.h"
#include "engine/label.h"
#include "engine/text_field.h"
#include "net/net.h"

/// The whole screen, on which a player makes an account or signs in.
class AccountUI : public Control {
  public:
    enum class Page : std::uint8_t { start, sign_up, sign_in };

    /// The note stands on the page for signing in: why the player has to.
    explicit AccountUI(Net& net, Page page = Page::start, std::string note = {});

    Page page() const { return shown_page_; }
    /// Without a new note the old one stays.
    void show_page(Page page, const std::string& new_note = {});

    /// The player has signed in, to an account that is new or was there before.
    Callback<void(bool is_new)> done;

  private:
    void add_start();
    void add_form();
    void add_links();
    void type_login();
    void validate();
    void tell_problem(bool of_login);
    void count_lock();
    Task<> submit();
    void take(const Net::AccountAnswer& answer);
    void offer_sign_up();
    void ask(const std::string& title, const std::string& text, const std::string& button,
             Callback<void()> action);
    std::string main_text() const;

    Net& net_;
    Page shown_page_;
    std::string note_;
    bool busy_ = false;

    Column* box_;
    Handle<TextField> login_, password_;
    Handle<Label> login_error_, password_error_;
    Handle<Button> main_button_;
    Handle<Control> popup_;
};
