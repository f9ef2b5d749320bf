/*
 * Lays out a card for each race and asks for confirmation before it reports the choice through
 * chosen(). The constructor builds the title, the name field when online, and the cards; a card's
 * button calls confirm(), whose question ends in going back or in chosen(). player_name() supplies
 * the name that goes with the choice. question_ and is_decided_ keep it to one question at a time
 * and one decision.
 */
#include "screens/shell/race_select.h"

#include <cmath>
#include <random>

#include "base/format.h"
#include "base/text.h"
#include "content/data.h"
#include "content/heroes.h"
#include "content/races.h"
#include "engine/controls.h"
#include "engine/device.h"
#include "engine/frames.h"
#include "game/progress/ruler_name.h"
#include "kit/ui.h"
#include "screens/shell/forms.h"

using forms::centred;

namespace {

const Colour CARD_COLOUR{0.09F, 0.07F, 0.06F};

// Humans have no case of their own and get the blue of the default.
Colour race_color(Race race) {
    switch (race) {
        case Race::elves:
            return Colour::hex("3fae5a");
        case Race::dwarves:
            return Colour::hex("d08a3a");
        case Race::orcs:
            return Colour::hex("c8402e");
        default:
            return Colour::hex("3d6fd8");
    }
}

/// "Играть за …"
std::string race_gen(Race race) {
    switch (race) {
        case Race::humans:
            return "Людей";
        case Race::elves:
            return "Эльфов";
        case Race::dwarves:
            return "Гномов";
        case Race::orcs:
            return "Орков";
        default:
            return data().races[race].name;
    }
}

/// The upper part of the picture, where the face is.
Task<> show_face(Image& image) {
    constexpr double FROM = 0.04, HEIGHT = 0.56;  // of the picture's height and width
    while (image.texture().state() == Texture::State::LOADING) co_await frames::next();
    // Known once loading has ended. The height is taken from the width, so the cut has the same
    // proportions whatever the picture's height: of 500 by 800 it takes 500 by 280, starting at y
    // = 32.
    const Vec2 size = image.texture().size();
    image.set_part(Rect::sized(0, FROM * size.y, size.x, HEIGHT * size.x));
}

std::unique_ptr<Image> portrait(Race race) {
    const std::string path = "assets/sprites/races/race_" + std::string(name_of(race)) + ".jpg";
    auto made = UI::image(UI::backdrop(path), {0, 196}, true);
    // The image is returned at once and cut later: show_face() waits frame by frame while the
    // texture loads.
    made->tasks().add(show_face(*made));
    return made;
}

std::string heroes_of(Race race) {
    std::vector<std::string> names;
    for (const Hero* const hero : data().race_heroes(race)) names.push_back(hero->name);
    return text::join(names, ", ");
}

/// At both sides, since the phone can be turned round: a camera there would hide what a card says.
double free_beside(const Canvas& canvas) {
    constexpr double LEAST = 30, GAP = 10, DEEPEST = 0.1;  // of the screen; others are in its middle
    double free = LEAST;
    for (const Rect& hole : device().cutouts) {
        // Turns the hole's pixels into canvas units and measures how far it reaches in from the
        // nearer side. With a scale of 1.5 and a canvas 1280 wide, a hole from 0 to 90 gives
        // min(60, 1280) = 60. That is under the limit of 128, so 60 + 10 = 70 stays free.
        const double depth =
            std::min(hole.right / canvas.scale(), canvas.size().x - hole.left / canvas.scale());
        if (depth < DEEPEST * canvas.size().x) free = std::max(free, depth + GAP);
    }
    return free;
}

}  // namespace

std::string bonus_text(Bonus bonus, double value) {
    // Each text takes one whole number, and %% prints a percent sign. A new bonus works without an
    // entry, but shows up as its bare name and number.
    static const OrderedMap<Bonus, std::string_view> TEXTS{
        {Bonus::build_speed, "стройка быстрее на %d%%"},
        {Bonus::cavalry_atk, "атака кавалерии +%d%%"},
        {Bonus::cavalry_hp, "здоровье кавалерии +%d%%"},
        {Bonus::archer_atk, "атака лучников +%d%%"},
        {Bonus::march_speed, "марш быстрее на %d%%"},
        {Bonus::scout_radius, "разведка +%d клетки"},
        {Bonus::wood_prod, "дерево +%d%%"},
        {Bonus::wall_hp, "прочность стен +%d%%"},
        {Bonus::city_def, "защита войск в городе +%d%%"},
        {Bonus::stone_prod, "камень +%d%%"},
        {Bonus::gold_prod, "золото +%d%%"},
        {Bonus::siege_vs_wall, "осадные по стенам +%d%%"},
        {Bonus::troop_cost, "войска дешевле на %d%%"},
        {Bonus::infantry_atk, "атака пехоты +%d%%"},
        {Bonus::loot, "добыча с набегов +%d%%"},
    };
    // The radius is in cells and used as it is; the others are shares shown in percent. Rounding
    // comes before the cast, since 0.29 * 100 is slightly below 29 and would be cut to 28. abs()
    // drops the sign because the words carry the direction: a cost of -0.1 reads "войска дешевле
    // на 10%".
    const int number = bonus == Bonus::scout_radius ? static_cast<int>(value)
                                                    : static_cast<int>(std::abs(math::round(value * 100)));
    const std::string_view* const known = TEXTS.find(bonus);
    return known ? text::filled(text::FromTable{*known}, number)
                 : text::filled("%s %d", name_of(bonus), number);
}

RaceSelect::RaceSelect(const Net& net, bool online) : net_(net) {
    set_input(Input::TAKE);
    add(forms::backdrop("concept_city.jpg", {0.45F, 0.42F, 0.4F}));
    Column& column = add<Column>(8);
    // Worked out again when the size changes, because the room beside the cutouts depends on the
    // canvas's scale and width. The right and bottom offsets are negative, as they lead inwards
    // from those edges.
    hear(size_changed(), [this, &column] {
        const double beside = free_beside(controls()->canvas());
        column.place(FULL, {beside, 10, -beside, -14});
    });
    column.add(centred(UI::title("Тарвелия — выберите народ", 38)));
    if (online) {
        auto field = forms::field("Имя правителя", RULER_NAME_MAX);
        field->set_name("ruler");
        field->set_font_size(24);
        field->set_min_size({300, 52});
        field->set_text(net.display);
        // Taken while field still owns the control; the move into the row below passes on
        // ownership, and the control stays where it is. Offline name_ remains empty, which
        // player_name() allows for.
        name_ = *field;
        column.add(UI::hbox({std::move(field)}, 14)).set_content_align(Align::CENTER);
    }
    column.add(centred(UI::outlined(
        online
            ? "Общая карта с другими игроками: альянсы, чат, сборы на бегемотов. Новый город трое суток под "
              "щитом."
            : "Расу выбирают один раз: у каждой свой город, войска и три героя",
        20)));
    Row& cards = column.add<Row>(18);
    cards.expand_height();
    for (const Race race : RACE_KEYS) cards.add(card(race)).expand_width();
}

std::unique_ptr<Control> RaceSelect::card(Race race) {
    const RaceInfo& info = data().races[race];
    const Colour colour = race_color(race);
    auto made = std::make_unique<Panel>(UI::box(CARD_COLOUR.with_alpha(0.93F), colour, 14, 3, 10));
    made->set_min_size({340, 0});
    Column& column = made->add<Column>(6);
    column.add(portrait(race));
    column.add(centred(UI::label(info.name, 36, colour.lightened(0.35F))));
    column.add(centred(UI::label(info.city, 20, UI::DIM)));
    column.add(UI::label(info.style, 20, UI::CREAM, true));
    for (const auto& [bonus, value] : info.bonus)
        column.add(UI::label("• " + bonus_text(bonus, value), 19, UI::GREEN, true));
    column.add(UI::label("• " + info.weakness, 19, UI::RED, true));
    column.add(UI::label("Герои: " + heroes_of(race), 18, UI::DIM, true));
    // Takes up the height that is left, so the buttons stand in one line at the bottom although
    // the texts above them differ in length.
    column.add(UI::spacer()).expand_height();
    Button& choose = column.add(UI::gold_button(
        "Выбрать", [this, race] { confirm(race); }, 28));
    choose.set_min_size({0, 60});
    choose.set_name("choose_" + std::string(name_of(race)));
    return made;
}

// Opens the question for one race. One that is still open is removed first, so two never lie on
// top of each other.
void RaceSelect::confirm(Race race) {
    if (is_decided_) return;  // the city is on its way
    if (question_) question_->remove();
    const Colour colour = race_color(race);
    const std::string people = race_gen(race);
    forms::Card card = forms::card(0.7, UI::box(CARD_COLOUR.with_alpha(0.97F), colour, 16, 3, 28), 620, 16);
    card.content->add(centred(UI::label(text::filled("Играть за %s?", people), 34, colour.lightened(0.35F))));
    card.content->add(centred(UI::label(
        text::filled("Народ выбирают один раз: город «%s», войска и герои %s останутся с вами на всю игру.",
                     data().races[race].city, people),
        22, UI::CREAM, true)));
    auto back = UI::button(
        "Назад", [this] { question_->remove(); }, 24, 200);
    back->set_name("back");
    UI::style_button(*back, "grey");
    auto play = UI::gold_button(
        text::filled("Играть за %s", people),
        [this, race] {
            question_->remove();
            // Set before chosen() runs, so a tap on another card that follows opens no second
            // question.
            is_decided_ = true;
            chosen(race);
        },
        26, 320);
    play->set_name("play");
    card.content->add(UI::hbox({std::move(back), std::move(play)}, 24)).set_content_align(Align::CENTER);
    // This screen owns the question from here on, and question_ merely refers to it; that is why
    // confirm() checks it before removing an old one.
    question_ = add(std::move(card.screen));
}

// Takes the first that isn't empty: the typed name without the spaces around it, the login name,
// or a made-up one such as "Правитель 4821". The number is drawn anew at each call, so a caller
// that needs the name twice has to keep it.
std::string RaceSelect::player_name() const {
    const std::string typed = name_ ? text::trim(name_->text()) : "";
    if (!typed.empty()) return typed;
    if (!net_.login_name.empty()) return net_.login_name;
    std::random_device random;
    return text::filled("Правитель %d", std::uniform_int_distribution(1000, 9999)(random));
}
