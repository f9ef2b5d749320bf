#include "screens/shell/account_ui.h"

#include "kit/ui.h"
#include "net/login.h"
#include "screens/shell/forms.h"

using forms::centred;

namespace {

constexpr int LOGIN_LIMIT = 16, PASSWORD_LIMIT = 64;
constexpr double BOX_WIDTH = 700, BUTTON_WIDTH = 520;
const Colour DARK{0.09F, 0.07F, 0.06F};

void set_error(Label& line, const std::string& text) {
    line.set_text(text);
    line.set_visible(!text.empty());
}

std::unique_ptr<Label> error_line(const std::string& name) {
    auto made = UI::label("", 20, UI::RED, true);
    made->set_name(name);
    made->set_visible(false);
    return made;
}

template <class C>
std::unique_ptr<C> in_middle(std::unique_ptr<C> control, Vec2 size) {
    control->set_min_size(size);
    control->set_align(Align::CENTER, Align::CENTER);
    return control;
}

}  // namespace

AccountUI::AccountUI(Net& net, Page page, std::string why)
    : net_(net), shown_page_(page), note_(std::move(why)) {
    set_input(Input::TAKE);
    add(forms::backdrop("concept_city.jpg", {0.45F, 0.42F, 0.4F}));
    Panel& frame = add<Panel>(UI::box(DARK.with_alpha(0.93F), UI::GOLD, 18, 3, 34));
    frame.place(CENTERED);
    frame.set_growth(Align::CENTER, Align::CENTER);
    box_ = &frame.add<Column>(14);
    box_->set_min_size({BOX_WIDTH, 0});
    show_page(page);
    every(0, [this] { count_lock(); });
}

void AccountUI::show_page(Page page, const std::string& new_note) {
    shown_page_ = page;
    if (!new_note.empty()) note_ = new_note;
    box_->clear();
    login_ = {}, password_ = {}, main_button_ = {};
    login_error_ = {}, password_error_ = {};
    box_->add(centred(UI::title("Тарвелия", 52)));
    if (page == Page::start)
        add_start();
    else
        add_form();
}

void AccountUI::add_start() {
    box_->add(
        centred(UI::label("Общая карта с другими игроками: альянсы, чат, сборы. Свой город — на вашем "
                          "аккаунте, с любого телефона.",
                          24, UI::CREAM, true)));
    const auto leads_to = [this](Page page) { return [this, page] { show_page(page); }; };
    box_->add(in_middle(UI::gold_button("Начать игру", leads_to(Page::sign_up), 34), {BUTTON_WIDTH, 96}))
        .set_name("start_btn");
    box_->add(in_middle(UI::button("У меня есть аккаунт", leads_to(Page::sign_in), 26), {BUTTON_WIDTH, 76}))
        .set_name("have_btn");
}

void AccountUI::add_form() {
    const bool is_new = shown_page_ == Page::sign_up;
    box_->add(centred(UI::label(is_new ? "Регистрация" : "Вход", 34)));
    if (!is_new && !note_.empty()) box_->add(centred(UI::label(note_, 22, UI::GOLD, true))).set_name("note");

    TextField& name = box_->add(forms::field(is_new ? "3–16: латиница, цифры, _" : "Логин", LOGIN_LIMIT));
    name.set_name("login");
    name.set_keyboard(TextField::Keyboard::EMAIL);
    if (!is_new) name.set_text(net_.login_name);
    name.on_change = [this] { type_login(); };
    name.on_leave = [this] { tell_problem(true); };
    login_ = name;
    login_error_ = box_->add(error_line("login_err"));

    auto word = forms::field(is_new ? "от 8 символов" : "Пароль", PASSWORD_LIMIT);
    word->set_name("password");
    word->on_change = [this] { validate(); };
    word->on_leave = [this] { tell_problem(false); };
    word->on_submit = [this] { tasks().add(submit()); };
    password_ = *word;
    box_->add(forms::password(std::move(word), 26, {72, 64}));
    password_error_ = box_->add(error_line("pass_err"));

    main_button_ = box_->add(in_middle(UI::gold_button(
                                           main_text(), [this] { tasks().add(submit()); }, 32),
                                       {BUTTON_WIDTH, 88}));
    main_button_->set_name("main_btn");
    add_links();
    validate();
}

void AccountUI::add_links() {
    const auto link = [](const char* text, const char* name, Callback<void()> action) {
        auto made = forms::link(text, std::move(action));
        made->set_name(name);
        made->set_align(Align::CENTER, Align::CENTER);
        return made;
    };
    if (shown_page_ == Page::sign_up) {
        box_->add(
            centred(UI::label("Запомните логин и пароль — по ним вы войдёте с другого телефона. "
                              "Восстановления по почте пока нет.",
                              20, UI::DIM, true)));
        box_->add(link("У меня есть аккаунт", "to_login", [this] { show_page(Page::sign_in); }));
        return;
    }
    auto forgot = link("Забыли пароль?", "forgot", [this] {
        ask("Восстановление пароля",
            "Восстановление пароля по почте появится в следующей версии. Если вы вошли на другом телефоне — "
            "смените пароль там в настройках.",
            "Понятно", {});
    });
    auto sign_up = link("Создать аккаунт", "to_register", [this] { show_page(Page::sign_up); });
    box_->add(UI::hbox({std::move(forgot), std::move(sign_up)}, 40)).set_content_align(Align::CENTER);
}

std::string AccountUI::main_text() const {
    if (busy_) return "Подождите…";
    return shown_page_ == Page::sign_up ? "Создать аккаунт" : "Войти";
}

void AccountUI::type_login() {
    std::string name = login::norm_login(login_->text());
    std::erase(name, ' ');
    if (name != login_->text()) login_->set_text(name);
    validate();
}

/// Whether the request could be sent now. Errors that hold no more disappear.
void AccountUI::validate() {
    if (!main_button_) return;
    const bool is_new = shown_page_ == Page::sign_up;
    const bool bad_login = !login::login_problem(login_->text()).empty();
    const bool bad_password =
        is_new ? !login::password_problem(password_->text()).empty() : password_->text().empty();
    const bool locked = !is_new && net_.lock_left(login_->text()) > 0;
    main_button_->set_enabled(!busy_ && !bad_login && !bad_password && !locked);
    if (!bad_login) set_error(*login_error_, "");
    // What the server said about a password stays until it says something else.
    if (!bad_password && !locked && !password_error_->text().starts_with(login::WRONG_PASSWORD))
        set_error(*password_error_, "");
}

/// The player has left a field that breaks its rule.
void AccountUI::tell_problem(bool of_login) {
    if (!main_button_) return;
    if (of_login && !login_->text().empty())
        set_error(*login_error_, login::login_problem(login_->text()));
    else if (!of_login && !password_->text().empty() && shown_page_ == Page::sign_up)
        set_error(*password_error_, login::password_problem(password_->text()));
}

void AccountUI::count_lock() {
    if (shown_page_ != Page::sign_in) return;
    if (const int left = net_.lock_left(login_->text()); left > 0) {
        set_error(*password_error_, login::lock_text(left));
        main_button_->set_enabled(false);
    } else if (password_error_->text().starts_with(login::TOO_MANY)) {
        set_error(*password_error_, "");
        validate();
    }
}

Task<> AccountUI::submit() {
    if (busy_ || !main_button_ || !main_button_->enabled()) co_return;
    busy_ = true;
    main_button_->set_enabled(false);
    main_button_->set_text(main_text());
    auto request = shown_page_ == Page::sign_up ? net_.sign_up(login_->text(), password_->text())
                                                : net_.sign_in(login_->text(), password_->text());
    const Net::AccountAnswer answer = co_await std::move(request);
    busy_ = false;
    if (!main_button_) co_return;
    main_button_->set_text(main_text());
    validate();
    take(answer);
}

void AccountUI::take(const Net::AccountAnswer& answer) {
    if (answer.ok) {
        password_->set_text("");
        done(answer.is_new);
    } else if (answer.no_connection) {
        ask("Нет связи с сервером", "Проверьте интернет и нажмите «Повторить». Введённое не пропадёт.",
            "Повторить", [this] { tasks().add(submit()); });
    } else {
        const bool about_login = answer.about == Net::AccountAnswer::About::login;
        set_error(about_login ? *login_error_ : *password_error_, answer.error);
        if (answer.no_login) offer_sign_up();
    }
}

void AccountUI::offer_sign_up() {
    if (box_->find("no_login_reg")) return;
    Button& offer = box_->add(forms::link("Создать аккаунт с этим логином", [this] {
        const std::string name = login_->text();
        show_page(Page::sign_up);
        login_->set_text(name);
        validate();
    }));
    offer.set_name("no_login_reg");
    offer.set_align(Align::CENTER, Align::CENTER);
    const auto& parts = box_->children();
    const auto line = std::ranges::find(parts, login_error_.get(), &std::unique_ptr<Control>::get);
    offer.move_to(static_cast<int>(line - parts.begin()) + 1);
}

void AccountUI::ask(const std::string& title, const std::string& text, const std::string& button,
                    Callback<void()> action) {
    if (popup_) popup_->remove();
    forms::Card card = forms::card(0.7, UI::box(DARK.with_alpha(0.97F), UI::GOLD, 16, 3, 30), 640, 18);
    card.content->add(centred(UI::title(title, 36)));
    card.content->add(centred(UI::label(text, 24, UI::CREAM, true)));
    const auto close = [this, action = std::move(action)] {
        popup_->remove();
        action();
    };
    card.content->add(in_middle(UI::gold_button(button, close, 28), {360, 64})).set_name("popup_btn");
    popup_ = add(std::move(card.screen));
    popup_->set_name("popup");
}
