#include "screens/dev/allies.h"

#include <fmt/chrono.h>

#include "base/format.h"
#include "content/heroes.h"
#include "screens/dev/stage.h"
#include "screens/windows/ranks/list.h"

namespace {

constexpr int PLACES = 100, OWN_PLACE = 12;

double value_at(Ranking ranking, int place) {
    // Counts from the bottom, so that values fall as places rise: power goes from 90,037 at place
    // 1 to 937 at place 100.
    const int below = PLACES - place + 1;
    switch (ranking) {
        case Ranking::power:
        case Ranking::apower:
            return below * 900 + 37;
        case Ranking::kp:
        case Ranking::akp:
            return below * 70 + 37;
        case Ranking::th:
            // Whole division makes ties of five: places 1 to 5 have 25, 6 to 10 have 24, and the
            // last five have 6.
            return 25 - (place - 1) / 5;
        case Ranking::arena:
            return 1600 - 6 * (place - 1);
        case Ranking::event:
            return below + 37;
    }
    return 0;
}

RankBoard::Entry alliance_at(int place) {
    return {.id = Id(text::filled("g%d", place - 1)),
            .name = text::filled("Клан %d", place),
            .members = 50 - place / 4,
            .head = text::filled("Правитель %d", place)};
}

RankBoard::Entry ruler_at(int place) {
    const char* const NAMES[] = {"Ураг", "Эльвина", "Торин", "Брана", "Кхарн",
                                 "Лиор", "Гримли",  "Мира",  "Дурек", "Сайла"};
    const auto i = static_cast<std::size_t>(place - 1);
    const Hero& face =
        *std::next(data().heroes.begin(), static_cast<std::ptrdiff_t>(i % data().heroes.size()));
    return {.id = Id(text::filled("u%d", i)),
            .name = text::filled("%s %d", NAMES[i % 10], place),
            .avatar = Id("h:" + std::string(face.id.text())),
            .frame = i % 5 == 0 ? Id("bronze") : Id()};
}

/// A hundred places. In the list of powers the player has the twelfth.
RankBoard rank_board(Ranking ranking, const GameState& player, const std::string& first) {
    const bool of_alliances = ranking == Ranking::apower || ranking == Ranking::akp;
    RankBoard board{.board = Id(name_of(ranking)), .updated_at = player.now() - 23, .count = PLACES};
    for (int place = 1; place <= PLACES; ++place) {
        RankBoard::Entry entry = of_alliances ? alliance_at(place) : ruler_at(place);
        entry.place = place;
        entry.value = value_at(ranking, place);
        // Every third place goes without a tag, the rest share seven: place 1 has number 0, place
        // 2 number 1, place 3 none, and place 8 number 0 again.
        if (place % 3 != 0) entry.tag = text::filled("К%d", (place - 1) % 7);
        board.top.push_back(std::move(entry));
    }
    RankBoard::Entry& leader = board.top.front();
    // In lists of alliances the given name goes to the head and not to the alliance.
    if (!first.empty()) (of_alliances ? leader.head : leader.name) = first;
    if (ranking == Ranking::power) {
        // Only id and name are replaced. Place, value, face and tag remain those of the made-up
        // twelfth, so the player's power here is 89 * 900 + 37 = 80,137 whatever the city really
        // has.
        RankBoard::Entry& own = board.top[OWN_PLACE - 1];
        own.id = player.uid;
        own.name = player.pname.empty() ? "Правитель" : player.pname;
        board.me = {own.place, own.value};
    }
    // The player stands beyond the hundred places here, so the list itself has no entry for them.
    if (ranking == Ranking::kp) board.me = {137, 120};
    return board;
}

AllianceSocialView::Technology technology(const char* id, const char* name, const char* icon, int level,
                                          const char* now, const char* next) {
    // Indexed by level, which therefore has to be from 0 to 5. The 0 at the end belongs to level
    // 5, after which nothing is needed.
    constexpr std::array NEED{200, 500, 1000, 2000, 4000, 0};
    const int need = NEED[static_cast<std::size_t>(level)];
    return {.id = Id(id),
            .name = name,
            .icon = icon,
            .level = level,
            .pts = need * 2 / 3,
            .need = need,
            .now = now,
            .next = next};
}

}  // namespace

AllianceView dev::full_alliance() {
    constexpr int MEMBERS = 50;
    AllianceView alliance{.id = "a1"_id, .tag = "СЕВ", .help = 3};
    // Power and level fall with the index, from 1,250,000 and 25 to 270,000 and 1. A fifty-first
    // member would already have level 0.
    for (int i = 0; i < MEMBERS; ++i)
        alliance.members.push_back({.uid = Id(text::filled("ally_%d", i)),
                                    .name = i == 0 ? news::LONGEST_NAME : text::filled("Правитель %d", i),
                                    .power = 1'250'000 - 20'000 * i,
                                    .level = 25 - i / 2,
                                    .race = RACE_KEYS[static_cast<std::size_t>(i) % RACE_KEYS.size()],
                                    .map = i % 4 == 3 ? MapName::war : MapName::home,
                                    .x = 20.0 + i,
                                    .y = 30,
                                    .online = i % 3 == 0});
    return alliance;
}

void dev::join(Stage& stage, AllianceView alliance) {
    StandIn::Seen& seen = stage.kingdom.seen;
    // Group, city and view all have to tell of the same alliance, so they are filled together. The
    // city must exist by now, as its pointer is followed unchecked.
    seen.group = {std::string(alliance.id.text()), "Стражи Севера", alliance.tag,
                  static_cast<int>(alliance.members.size())};
    GameState& city = *stage.kingdom.city();
    city.alliance = alliance.id;
    city.alliance_tag = alliance.tag;
    city.touch();
    // Moved only here, after the last use of its id, tag and members, and before the kingdom is
    // told of the change.
    seen.alliance = std::move(alliance);
    stage.kingdom.alliance_changed();
    stage.player().wait(1);
}

void dev::talk(StandIn& kingdom) {
    constexpr auto WORLD = ChatRoom::world, ALLIANCE = ChatRoom::alliance;
    const GameState& city = *kingdom.city();
    // In each room the lines run from the oldest to the newest. The first is 90,000 seconds old,
    // which is 25 hours, so it was said on an earlier day than the rest.
    const struct {
        ChatRoom room;
        int ago;  ///< seconds
        ChatMessage line;
    } LINES[] = {
        {WORLD,
         90'000,
         {.text = "Кто идёт на гоблинов у реки? Собираю сбор через десять минут.",
          .ruler = "Ульфрик",
          .uid = "u1",
          .tag = "СЕВ"}},
        {WORLD, 600, {.text = "Я пойду, у меня два отряда свободны", .ruler = "Мира", .uid = "u2"}},
        {WORLD,
         420,
         {.text = "И я, ждите у моста",
          .ruler = city.pname,
          .mine = true,
          .uid = "dev",
          .tag = city.alliance_tag}},
        {WORLD,
         300,
         {.text = "Отлично. Кто опоздает — пусть идёт прямо к стоянке, ворота откроем.",
          .ruler = "Ульфрик",
          .uid = "u1",
          .tag = "СЕВ"}},
        {WORLD,
         60,
         {.text = "А склеп за горой кто-нибудь уже разбил?", .ruler = "Гром", .uid = "u3", .tag = "ОРК"}},
        {ALLIANCE, 200, {.text = "Подарок альянса от Мира: разбит склеп ур. 3", .system = true}},
        {ALLIANCE, 100, {.text = "Спасибо всем за помощь!", .ruler = "Мира", .uid = "u2", .tag = "СЕВ"}},
    };
    for (const auto& [room, ago, line] : LINES) {
        // The table is constant, so each line is copied before it gets its time, in UTC as the
        // closing Z says.
        ChatMessage said = line;
        said.time = fmt::format("{:%FT%TZ}", fmt::gmtime(city.now() - ago));
        kingdom.talk(room, std::move(said));
    }
}

void dev::talk_much(StandIn& kingdom) {
    std::string text;
    for (int i = 0; i < 3; ++i)
        text += "Кто идёт на тролля? Сбор у северных ворот через десять минут, возьмите лучников. ";
    const std::string names[] = {"Ульфрик", "Мира", news::LONGEST_NAME};
    // Names repeat after 3 lines, the player's own after 4 and tags after 2, so the mixture
    // repeats after 12. Own lines fall on odd numbers and so carry no tag.
    for (int i = 0; i < 100; ++i)
        kingdom.talk(ChatRoom::world,
                     {.text = text, .ruler = names[i % 3], .mine = i % 4 == 3, .tag = i % 2 ? "" : "СЕВ"});
}

void dev::serve_all_boards(StandIn& kingdom, const GameState& player, const std::string& first) {
    // The index is cast to the ranking, which relies on the names being listed in the order of the
    // enum, from 0. Each board is filed under its ranking's name.
    for (std::size_t i = 0; i < names_of<Ranking>.size(); ++i) {
        const auto ranking = static_cast<Ranking>(i);
        kingdom.answer(request::rank, rank_board(ranking, player, first), name_of(ranking));
    }
}

AllianceSocialView dev::alliance_life(std::int64_t now) {
    constexpr int CHESTS = 12;
    // The technologies stand at levels 2, 0, 5 and 1, so both an untouched one and one without a
    // next step are there. The recommended one is named by its id.
    AllianceSocialView life{
        .technologies = {technology("build", "Общая стройка", "build", 2, "стройка быстрее на 4%",
                                    "стройка быстрее на 6%"),
                         technology("roads", "Дороги альянса", "cavalry", 0, "марш быстрее на 0%",
                                    "марш быстрее на 2%"),
                         technology("craft", "Ремёсла", "food", 5, "выработка ресурсов в городе +15%", ""),
                         technology("trade", "Торговый союз", "gold", 1, "налог рынка ниже на 1%",
                                    "налог рынка ниже на 2%")},
        .recommended = "roads",
        .tokens = 17,
        .token_in = 754,
        .cost = {{Resource::food, 2000}, {Resource::wood, 2000}},
        .pts = 130,
        .shop = {{"sp5", "Ускоритель 5 мин", 20, {{RewardKind::speedup_5, 1}}},
                 {"sp60", "Ускоритель 60 мин", 120, {{RewardKind::speedup_60, 1}}},
                 {"food", "Еда 10 000", 40, {{RewardKind::food, 10'000}}},
                 {"wood", "Дерево 10 000", 40, {{RewardKind::wood, 10'000}}},
                 {"medal", "Медаль героя", 200, {{RewardKind::medal, 1}}}},
        .gift_level = 3,
        .gift_exp = 420,
        .gift_next = 600,
        .market = {.level = 4, .tax = 0.185, .limit = 50'000, .sent = 12'000}};
    const char* const DEEDS[] = {"разбит Склеп нежити ур. 3", "бегемот: Каменный тролль",
                                 "святилище взято: Алтарь бури"};
    // Chests run out an hour apart, the first in one hour and the last in twelve; numbers 3, 7 and
    // 11 are already opened.
    for (int i = 0; i < CHESTS; ++i)
        life.gifts.push_back({.id = text::filled("chest%d", i),
                              .why = DEEDS[i % 3],
                              .who = i == 0 ? news::LONGEST_NAME : "Мира",
                              .level = 1 + i % 6,
                              .until = now + 3600 * (i + 1),
                              .opened = i % 4 == 3});
    // Newest first, a minute apart, back to seven minutes ago.
    for (int i = 0; i < 8; ++i)
        life.feed.push_back(
            {now - 60 * i,
             text::filled("Подарок альянса от Мира: %s — сундук каждому участнику", DEEDS[i % 3])});
    return life;
}
