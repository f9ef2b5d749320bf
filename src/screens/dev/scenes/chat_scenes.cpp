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
             dev::talk(stage.kingdom);
             open(player);
         }},
        {"chat_alliance",
         [](Stage& stage) {
             Player& player = in_alliance(stage);
             dev::talk(stage.kingdom);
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
        {"chat_flood",
         [](Stage& stage) {
             Player& player = in_alliance(stage);
             std::string text = "Внимание";
             while (text.size() < 3900) text += "\n!";
             for (int i = 0; i < 3; ++i) stage.kingdom.talk(ChatRoom::world, {.text = text, .ruler = "Злой"});
             open(player);
         }},
        {"chat_flood_bar",
         [](Stage& stage) {
             Player& player = in_alliance(stage);
             std::string text = "Внимание";
             while (text.size() < 3900) text += "\n!";
             stage.kingdom.talk(ChatRoom::world, {.text = text, .ruler = "Злой"});
             player.wait(1);
         }},
        {"chat_unsent",
         [](Stage& stage) {
             Player& player = in_alliance(stage);
             dev::talk(stage.kingdom);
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
