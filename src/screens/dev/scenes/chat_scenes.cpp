#include "engine/device.h"
#include "screens/dev/allies.h"
#include "screens/dev/scenes.h"
#include "screens/windows/chat/chat_panel.h"

namespace {

using dev::Player;
using dev::Stage;

Player& in_alliance(Stage& stage) {
    Player& player = stage.settle();
    GameState& city = *stage.kingdom.city();
    city.alliance = "a1";
    city.touch();
    player.wait(1);
    return player;
}

void open(Player& player) {
    player.press("chat_bar");
    player.wait(1);
}

void talk(Stage& stage) {
    StandIn& kingdom = stage.kingdom;
    const auto at = [&](int ago) { return std::string(ago > 3600 ? "2020-05-04T18:30:00Z" : ""); };
    kingdom.talk(ChatRoom::world, {.text = "Кто идёт на гоблинов у реки? Собираю сбор через десять минут.",
                                   .ruler = "Ульфрик",
                                   .time = at(90'000),
                                   .tag = "СЕВ"});
    kingdom.talk(ChatRoom::world, {.text = "Я пойду", .ruler = "Мира"});
    kingdom.talk(ChatRoom::world, {.text = "И я, ждите у моста", .ruler = "Гром", .mine = true});
    kingdom.talk(ChatRoom::alliance, {.text = "Подарок альянса от Мира: разбит склеп ур. 3", .system = true});
    kingdom.talk(ChatRoom::alliance, {.text = "Спасибо всем за помощь!", .ruler = "Мира", .tag = "СЕВ"});
}

}  // namespace

void dev::show_keyboard(Player& player) {
    device().keyboard_height = player.app.canvas.size().y * player.app.canvas.scale() / 2;
    player.wait(1);
}

dev::Scenes dev::chat_scenes() {
    return {
        {"chat_empty", [](Stage& stage) { open(in_alliance(stage)); }},
        {"chat_without_alliance",
         [](Stage& stage) {
             Player& player = stage.settle();
             open(player);
             player.press("chat_letters");
             player.wait(0.5);
         }},
        {"chat_talk",
         [](Stage& stage) {
             Player& player = in_alliance(stage);
             talk(stage);
             open(player);
         }},
        {"chat_alliance",
         [](Stage& stage) {
             Player& player = in_alliance(stage);
             talk(stage);
             open(player);
             player.press("chat_alliance");
             player.wait(0.5);
         }},
        {"chat_full",
         [](Stage& stage) {
             Player& player = in_alliance(stage);
             dev::talk_much(stage.kingdom);
             open(player);
             player.type("chat_text", stage.kingdom.seen.chat[ChatRoom::world].back().text);
             player.wait(0.5);
         }},
        {"chat_unsent",
         [](Stage& stage) {
             Player& player = in_alliance(stage);
             talk(stage);
             open(player);
             stage.kingdom.orders.lost = true;
             player.type("chat_text", "Меня кто-нибудь слышит?");
             player.press("chat_send");
             player.wait(10);
             player.type("chat_text", "Отзовитесь!");
             player.press("chat_send");
             player.wait(0.5);
         }},
        {"chat_keyboard",
         [](Stage& stage) {
             Player& player = in_alliance(stage);
             dev::talk_much(stage.kingdom);
             open(player);
             player.type("chat_text", "Иду");
             show_keyboard(player);
         }},
    };
}
