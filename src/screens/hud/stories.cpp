#include "screens/hud/stories.h"

#include "base/format.h"
#include "content/heroes.h"
#include "content/races.h"
#include "game/city/buildings.h"

namespace {

struct Story {
    Race race;
    std::array<std::string_view, 3> lines;
};
constexpr Story INTRO[] = {
    {Race::humans,
     {"Ясный Брод сожгли на рассвете. Гоблины унесли всё, что блестит, а что не блестит — подожгли.",
      "Я Эдгар Стойкий, последний капитан городской стражи. Стоять умею, сдаваться не научили.",
      "Отстроим город, соберём войско и вернём всё, что у нас отняли. До последней ложки."}},
    {Race::elves,
     {"В Тихолистье погасли фонари: нежить пришла за нашими рощами, и листья умолкли.",
      "Я Иллариэль Звёздная. Мои стрелы ещё помнят дорогу домой.",
      "Мы вырастим город заново, соберём войско и вернём лесу его голос — и каждую тропу."}},
    {Race::dwarves,
     {"Гулкогорье завалено: налётчики обрушили ворота и растащили наши кладовые.",
      "Я Бруни Гранитный. Я эти залы копал — я их и откопаю.",
      "Поднимем город из камня, соберём войско и заберём обратно каждую монету. С процентами."}},
    {Race::orcs,
     {"Большой Рык притих: пока мы дрались между собой, соседи вынесли весь обоз.",
      "Я Зугра Полный Мешок. Мешок, правда, пуст, и это меня очень злит.",
      "Отстроим город, соберём орду и вернём своё. А что не наше — разберёмся на месте."}},
};

/// "%s" is what the people call their town hall.
struct Advice {
    std::string_view task;
    std::string_view tip;
};
constexpr Advice ADVICE[] = {
    {"c1_th2", "%s — сердце города: чем выше уровень, тем больше построим и обучим"},
    {"c1_collect", "Здания хранят добычу: касайтесь кружков над ними, пока склады не полны"},
    {"c1_farm2", "Голодное войско далеко не уйдёт: еду даёт ферма, улучшите её"},
    {"c1_train", "Город без войска — чужая добыча: обучите бойцов в казармах"},
    {"c2_hospital", "Раненых лечит госпиталь: постройте его, и бойцы вернутся в строй"},
    {"c1_camp", "Дозор гоблинов у самого замка: восьмидесяти бойцов на него хватит"},
};

}  // namespace

const std::array<std::string_view, 3>* intro_lines(Race race) {
    for (const Story& story : INTRO)
        if (story.race == race) return &story.lines;
    return nullptr;
}

std::string advice(Id task, Race race) {
    for (const Advice& one : ADVICE) {
        if (task.text() != one.task) continue;
        std::string tip = data().race_words(one.tip, race);
        if (const std::size_t at = tip.find("%s"); at != tip.npos)
            tip.replace(at, 2, data().building_name(rules::TOWN_HALL, race));
        return tip;
    }
    return "";
}

std::string first_hint(Race race) {
    const Hero* const mentor = data().hero(data().races[race].start_hero);
    const std::string hint = data().race_words("%s: начнём с ратуши — стрелка покажет, куда нажать", race);
    return text::filled(text::FromTable{hint}, mentor ? mentor->short_name() : std::string_view("Советник"));
}
