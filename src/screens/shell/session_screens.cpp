#include "screens/shell/session_screens.h"

#include <cmath>

#include "base/clock.h"
#include "base/format.h"
#include "base/log.h"
#include "engine/device.h"
#include "engine/frames.h"
#include "game/state.h"
#include "kit/ui.h"
#include "screens/shell/forms.h"
#include "screens/shell/popup.h"
#include "screens/shell/toasts.h"
#include "screens/shell/window_layer.h"

using forms::centred;

namespace {

constexpr int ACCOUNT_DEPTH = 5, CONNECTING_DEPTH = 6, NONET_DEPTH = 11, KICKED_DEPTH = 12;
constexpr double NONET_AFTER = 10;
constexpr double WARNING_TOP = 74, WARNS_FOR = 2;
constexpr double BESIDE = 80;  ///< what a wide panel leaves free of the screen

/// The device's own time, as its clock shows it.
std::string clock_text() {
    const auto minutes = static_cast<std::int64_t>(clocks::device() + device().utc_offset) / 60;
    return text::filled("%02d:%02d", minutes / 60 % 24, minutes % 60);
}

forms::Card overlay(double dim, double min_width, double gap) {
    return forms::card(dim, UI::box({0.12F, 0.09F, 0.07F, 0.98F}, UI::GOLD, 16, 3, 36), min_width, gap);
}

std::unique_ptr<Button> named(std::unique_ptr<Button> button, const char* name) {
    button->set_name(name);
    button->set_align(Align::CENTER, Align::CENTER);
    return button;
}

void take_away(Control* screen) {
    if (screen) screen->parent()->remove();
}

}  // namespace

SessionScreens::SessionScreens(Controls& controls, Shell& shell) : controls_(controls), shell_(shell) {
    Net& net = shell.net;
    connections_.push_back(net.status_changed.connect([this](const std::string& text) { net_status(text); }));
    connections_.push_back(net.net_lost.connect([this](std::string_view reason) { net_lost(reason); }));
    connections_.push_back(net.need_race.connect([this] {
        net_found();
        if (!race_) show_race_select(true);
    }));
    connections_.push_back(net.need_account.connect([this](Net::SignIn reason) { show_account(reason); }));
    connections_.push_back(net.kicked.connect([this](Net::Kick why) { show_kicked(why); }));
    connections_.push_back(net.old_client.connect([this](const std::string& url) { show_old_client(url); }));
    connections_.push_back(frames::passed().connect([this](double) { nonet_tick(); }));
}

SessionScreens::~SessionScreens() {
    leave();
    take_away(account_.get());
    take_away(nonet_.get());
    take_away(kicked_.get());
    take_away(old_client_.get());
}

void SessionScreens::start() {
    if (!shell_.net.has_session()) return show_account(Net::SignIn::new_player);
    show_connecting();
    shell_.net.enter();
}

void SessionScreens::choose_race() { show_race_select(false); }

void SessionScreens::leave() {
    take_away(connecting_.get());
    take_away(race_.get());
}

/// One of the screens behind which the game disappears. It takes the place of any other.
template <class Screen, class... Args>
Screen& SessionScreens::show(int depth, Args&&... args) {
    shell_.windows.close_all();
    shell_.popup.hide();
    take_away(race_.get());
    take_away(account_.get());
    take_away(connecting_.get());
    on_hide_game();
    Screen& screen = controls_.add_layer(depth).add<Screen>(std::forward<Args>(args)...);
    screen.place(Control::FULL);
    return screen;
}

void SessionScreens::show_race_select(bool online) {
    race_ = show<RaceSelect>(ACCOUNT_DEPTH, shell_.net, online);
    race_->chosen = [this, online](Race people) {
        const std::string name = race_->player_name();
        newcomer_ = true;
        if (!online) return on_new_game(people);
        show_connecting();
        shell_.net.enter(people, name);
    };
}

void SessionScreens::show_connecting() {
    if (connecting_) return;
    Control& screen = show<Control>(CONNECTING_DEPTH);
    connecting_ = screen;
    screen.set_name("connecting");
    screen.set_input(Control::Input::TAKE);
    screen.add(forms::backdrop("concept_map.jpg", {0.5F, 0.5F, 0.55F}));
    Column& column = screen.add<Column>(18);
    column.place(Control::CENTERED);
    column.set_growth(Align::CENTER, Align::CENTER);
    column.add(centred(UI::title("Королевство «Тарвелия»", 48)));
    status_ = column.add(centred(UI::outlined("Связь с королевством…", 28)));
}

void SessionScreens::warn(const std::string& text) {
    Control* const top = old_client_ ? old_client_.get() : kicked_ ? kicked_.get() : nonet_.get();
    if (!top || top->find("warning")) return;
    Control& warning = top->add(toast_panel(text));
    warning.set_name("warning");
    warning.place(Control::TOP_CENTER, {0, WARNING_TOP, 0, WARNING_TOP});
    warning.set_growth(Align::CENTER, Align::BEGIN);
    warning.after(WARNS_FOR, [&warning] { warning.remove(); });
}

// The account.

void SessionScreens::show_account(Net::SignIn reason) {
    using Page = AccountUI::Page;
    switch (reason) {
        case Net::SignIn::expired:
            return show_account(Page::sign_in, "Сессия закончилась — войдите снова");
        case Net::SignIn::logout:
            return show_account(Page::start, "");
        case Net::SignIn::new_player:
            return show_account(account_ ? account_->page() : Page::start, "");
    }
}

void SessionScreens::show_account(AccountUI::Page page, const std::string& note) {
    net_found();
    newcomer_ = false;
    take_away(kicked_.get());
    if (account_) {
        if (account_->page() != page || !note.empty()) account_->show_page(page, note);
        return;
    }
    shell_.windows.forget_player();
    account_ = show<AccountUI>(ACCOUNT_DEPTH, shell_.net, page, note);
    account_->done = [this](bool is_new) { account_done(is_new); };
}

void SessionScreens::account_done(bool is_new) {
    if (is_new) return show_race_select(true);
    show_connecting();
    shell_.net.enter();
}

void SessionScreens::show_kicked(Net::Kick why) {
    if (why == Net::Kick::password)
        return show_account(AccountUI::Page::sign_in, "Пароль изменён — войдите снова");
    if (kicked_) return;
    net_found();
    forms::Card card = overlay(0.6, 720, 22);
    card.content->add(centred(UI::title("В аккаунт вошли на другом устройстве", 38)))
        .set_fit(Label::Fit::WRAPPED);
    const std::string& name = shell_.game.pname;
    card.content->add(centred(UI::label(
        text::filled("%s сейчас открыт на другом телефоне. Здесь игра остановлена, чтобы приказы не "
                     "задваивались.",
                     name.empty() ? "Ваш город" : text::filled("Город «%s»", name)),
        24, UI::CREAM, true)));
    auto here = named(UI::gold_button(
                          "Войти здесь",
                          [this] {
                              take_away(kicked_.get());
                              shell_.net.stay_here();
                          },
                          28, 340),
                      "here_btn");
    auto logout = named(UI::button(
                            "Выйти",
                            [this] {
                                take_away(kicked_.get());
                                shell_.net.logout();
                            },
                            26, 220),
                        "logout_btn");
    card.content->add(UI::hbox({std::move(here), std::move(logout)}, 24)).set_content_align(Align::CENTER);
    kicked_ = controls_.add_layer(KICKED_DEPTH).add(std::move(card.screen));
}

void SessionScreens::show_old_client(const std::string& url) {
    if (old_client_) return;
    forms::Card card = overlay(0.55, std::min(820.0, controls_.size().x - BESIDE), 22);
    card.content->add(centred(UI::title("Обновите игру", 46)));
    card.content->add(centred(UI::label(
        text::filled("Ваша версия %s устарела: королевство её больше не принимает. Скачайте новую версию на "
                     "странице игры — город, войска и ресурсы сохранятся на сервере.",
                     CLIENT_VERSION),
        26, UI::CREAM, true)));
    if (!url.empty()) {  // not every kingdom names a page
        std::string address = url;
        if (address.starts_with("https://")) address.erase(0, 8);
        if (address.ends_with('/')) address.pop_back();
        card.content->add(centred(UI::label(address, 22, UI::DIM)));
        card.content->add(named(UI::gold_button(
                                    "Скачать обновление", [url] { open_address(url); }, 28, 380),
                                "update_btn"));
    }
    old_client_ = controls_.add_layer(KICKED_DEPTH).add(std::move(card.screen));
}

// The connection.

void SessionScreens::net_status(const std::string& text) {
    if (text.empty()) {
        net_found();
        net_lost_at_.clear();
        badge_.clear();
    } else {
        if (status_) status_->set_text(text);
        if (net_lost_at_.empty()) net_lost_at_ = clock_text();
        badge_ = text::filled("%s · данные на %s", text, net_lost_at_);
    }
    trouble_changed();
}

void SessionScreens::net_lost(std::string_view reason) {
    if (net_bad_since_) return;
    net_bad_since_ = frames::now();
    logs::info("NONET отсчёт: обрыв {}", reason);
}

void SessionScreens::net_found() {
    net_bad_since_.reset();
    if (!nonet_) return;
    take_away(nonet_.get());
    logs::info("NONET убран: связь есть");
}

void SessionScreens::nonet_tick() {
    if (!net_bad_since_) return;
    if (shell_.net.state() == Net::State::old) return net_found();
    if (!nonet_ && frames::now() - *net_bad_since_ >= NONET_AFTER) show_nonet();
}

void SessionScreens::show_nonet() {
    forms::Card card = overlay(0.72, std::min(760.0, controls_.size().x - BESIDE), 20);
    card.content->add(centred(UI::title("Нет связи с сервером", 46)));
    card.content->add(centred(UI::label("Проверьте интернет. Пытаемся подключиться…", 26, UI::CREAM, true)));
    card.content->add(centred(UI::label(
        [&net = shell_.net]() -> std::string {
            const int left = static_cast<int>(std::ceil(net.retry_in()));
            return left > 0 ? text::filled("Следующая попытка через %d с", left) : "Подключаемся…";
        },
        22, UI::DIM)));
    card.content->add(named(UI::gold_button(
                                "Повторить", [&net = shell_.net] { net.retry_now(); }, 28, 320),
                            "nonet_retry"));
    nonet_ = controls_.add_layer(NONET_DEPTH).add(std::move(card.screen));
    nonet_->parent()->set_name("nonet");
    logs::info("NONET показан: без связи {:.1f} с, кнопок {}", frames::now() - *net_bad_since_,
               nonet_->all<Button>().size());
}
