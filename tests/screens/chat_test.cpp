#include <gtest/gtest.h>

#include "base/text.h"
#include "engine/device.h"
#include "screens/dev/stage.h"
#include "screens/windows/chat/chat_panel.h"
#include "screens/windows/chat/chat_text.h"
#include "tests/screens/player.h"

namespace {

constexpr ChatRoom WORLD = ChatRoom::world, ALLIANCE = ChatRoom::alliance;

class Chat : public testing::Test {
  protected:
    static void SetUpTestSuite() { use_data(Data::load("data")); }
    void SetUp() override {
        stage.settle().wait(1);
        join("a1");
    }
    void TearDown() override { device().keyboard_height = 0; }

    void join(const char* alliance) {
        GameState& city = *stage.kingdom.city();
        city.alliance = Id(alliance);
        city.touch();
        stage.player().wait(1);
    }
    dev::Player& open() {
        stage.player().press("chat_bar");
        stage.player().wait(1);
        return stage.player();
    }
    void hear(ChatRoom room, const std::string& text) {
        stage.kingdom.talk(room, {.text = text, .ruler = "Мира"});
        stage.player().wait(0.2);
    }
    std::string typed() { return stage.player().seen<TextField>("chat_text")->text(); }

    dev::Stage stage{session_app()};
};

TEST_F(Chat, a_line_goes_out_and_comes_back) {
    dev::Player& player = open();
    stage.kingdom.orders.after = 1;
    player.type("chat_text", "Привет");
    player.press("chat_send");
    EXPECT_TRUE(player.reads("отправляется…"));
    EXPECT_EQ(typed(), "");
    player.type("chat_text", "Ещё");
    player.app.controls.handle(InputEvent::pressed(InputEvent::Key::ENTER));
    EXPECT_EQ(typed(), "Ещё") << "too soon after the last one";
    player.wait(2);
    EXPECT_FALSE(player.reads("отправляется…"));
    player.app.controls.handle(InputEvent::pressed(InputEvent::Key::ENTER));
    player.wait(2);
    EXPECT_EQ(typed(), "");
    ASSERT_EQ(stage.kingdom.seen.chat[WORLD].size(), 2U);
    EXPECT_EQ(stage.kingdom.seen.chat[WORLD].back().text, "Ещё");
}

TEST_F(Chat, a_line_stays_with_the_room_for_which_it_was_written) {
    dev::Player& player = open();
    player.type("chat_text", "Продаю камень");
    player.press("chat_alliance");
    EXPECT_EQ(typed(), "");
    player.type("chat_text", "Все к форту");
    player.press("chat_world");
    EXPECT_EQ(typed(), "Продаю камень");
    player.press("chat_alliance");
    player.press("chat_send");
    player.wait(1);
    EXPECT_TRUE(stage.kingdom.seen.chat[WORLD].empty());
    EXPECT_EQ(stage.kingdom.seen.chat[ALLIANCE].back().text, "Все к форту");
}

TEST_F(Chat, a_lost_line_is_sent_again_by_a_tap) {
    dev::Player& player = open();
    stage.kingdom.orders.lost = true;
    player.type("chat_text", "Слышно?");
    player.press("chat_send");
    player.back();
    EXPECT_FALSE(player.seen("chat_panel"));
    player.wait(10);
    open();
    EXPECT_TRUE(player.reads("Не отправлено · Повторить"));
    stage.kingdom.orders.lost = false;
    for (Label* const label : player.seen("chat_panel")->all<Label>())
        if (label->text() == "Не отправлено · Повторить") {
            player.tap(label->on_canvas().center());
            break;
        }
    player.wait(1);
    EXPECT_FALSE(player.reads("Повторить"));
    EXPECT_EQ(stage.kingdom.seen.chat[WORLD].size(), 1U);

    stage.kingdom.cut();
    player.wait(0.2);
    EXPECT_FALSE(stage.kingdom.say(WORLD, "Никто не слышит"));
}

TEST_F(Chat, counts_what_nobody_has_read) {
    hear(WORLD, "Раз");
    hear(ALLIANCE, "Два");
    EXPECT_EQ(stage.kingdom.chat_notes.unread(), 2);
    dev::Player& player = open();
    hear(WORLD, "Три");
    EXPECT_EQ(stage.kingdom.chat_notes.unread(), 1) << "he reads along";
    EXPECT_TRUE(player.reads("Три"));
    player.press("chat_alliance");
    EXPECT_EQ(stage.kingdom.chat_notes.unread(), 0);
    player.press("chat_close");
    hear(ALLIANCE, "Четыре");
    EXPECT_EQ(stage.kingdom.chat_notes.unread(), 1);
}

TEST_F(Chat, a_reader_keeps_his_place_and_hears_of_new_lines) {
    for (int i = 0; i < 100; ++i)
        stage.kingdom.talk(WORLD, {.text = "Строка " + std::to_string(i), .ruler = "Мира"});
    dev::Player& player = open();
    player.wait(2);
    auto& feed = *player.seen<ScrollArea>("chat_feed");
    EXPECT_EQ(feed.offset(), feed.max_offset());
    EXPECT_TRUE(player.reads("Строка 0"));
    feed.set_offset(feed.max_offset() / 2);
    const double from_bottom = feed.max_offset() - feed.offset();
    hear(WORLD, "Новость");
    EXPECT_GT(feed.max_offset() - feed.offset(), from_bottom) << "the line came below";
    EXPECT_TRUE(player.reads("↓ 1 новое"));
    for (int i = 0; i < 20; ++i) hear(WORLD, "Ещё");
    EXPECT_TRUE(player.reads("↓ 21 новых"));
    player.press("chat_jump");
    EXPECT_EQ(feed.offset(), feed.max_offset());
    EXPECT_FALSE(player.seen("chat_jump"));
}

TEST_F(Chat, the_keyboard_takes_its_half) {
    dev::Player& player = open();
    const Vec2 screen = player.app.canvas.size();
    device().keyboard_height = screen.y * player.app.canvas.scale() / 2;
    player.wait(0.3);
    EXPECT_LT(player.seen("chat_text")->on_canvas().bottom, screen.y / 2);
    EXPECT_EQ(player.seen("chat_panel")->size().x, screen.x);
    EXPECT_FALSE(player.seen("chat_world"));
    const Item& hud = player.screen.parts().hud.item();
    EXPECT_EQ(hud.tint(), CLEAR) << "nobody sees it behind the chat";
    device().keyboard_height = 0;
    player.wait(0.3);
    EXPECT_TRUE(player.seen("chat_world"));
    EXPECT_EQ(hud.tint(), WHITE);
}

TEST_F(Chat, pasted_lines_become_one) {
    dev::Player& player = open();
    std::string text;
    for (int i = 0; i < 30; ++i) text += "десять зн\n";
    player.type("chat_text", text);
    player.wait(1);
    ASSERT_EQ(stage.kingdom.seen.chat[WORLD].size(), 1U);
    EXPECT_EQ(text::length(stage.kingdom.seen.chat[WORLD].back().text), 199);
    EXPECT_TRUE(stage.kingdom.chat_notes.sent().empty());
}

ChatMessage own(const char* id, const char* text, const char* time) {
    return {.text = text, .time = time, .mine = true, .id = id};
}

TEST(chat_notes, find_what_has_arrived_in_a_history_that_was_loaded_again) {
    constexpr std::int64_t NOON = 1'798'804'800;  // 2027-01-01T12:00:00Z
    ChatNotes notes;
    std::vector<ChatMessage> lines{own("1", "Да", "2027-01-01T11:59:50Z")};
    notes.loaded(WORLD, lines);
    notes.said(WORLD, "Да", NOON);
    notes.said(WORLD, "Да", NOON + 3);
    notes.loaded(WORLD, lines);
    EXPECT_EQ(notes.sent().size(), 2U) << "that one was there before";
    lines.push_back(own("2", "Да", "2027-01-01T11:50:00Z"));
    notes.loaded(WORLD, lines);
    EXPECT_EQ(notes.sent().size(), 2U) << "said long before, on another device";
    lines.push_back(own("3", "Да", "2027-01-01T11:59:00.5Z"));
    notes.loaded(WORLD, lines);
    notes.loaded(WORLD, lines);
    ASSERT_EQ(notes.sent().size(), 1U);
    EXPECT_EQ(notes.sent()[0].first, NOON + 3);

    notes.pass(NOON + 12);
    EXPECT_TRUE(notes.sent()[0].failed);
    notes.said(WORLD, "Да", NOON + 20);
    ASSERT_EQ(notes.sent().size(), 1U) << "the same one, tried again";
    EXPECT_FALSE(notes.sent()[0].failed);

    notes.said(ALLIANCE, "Нет", NOON);
    notes.heard(ALLIANCE, {});
    notes.forget(ALLIANCE);
    EXPECT_EQ(notes.sent().size(), 1U);
    EXPECT_EQ(notes.unread(), 0);
}

TEST(chat_text, tells_time_and_room) {
    constexpr std::int64_t NOON = 1'798'804'800;
    EXPECT_EQ(chat_text::time(NOON, NOON + 60, 3 * 3600), "15:00");
    EXPECT_EQ(chat_text::time(NOON, NOON + 60, 13 * 3600), "01:00");
    EXPECT_EQ(chat_text::time(NOON - 86'400, NOON, 0), "31.12 12:00");
    EXPECT_EQ(chat_text::time(0, NOON, 0), "");
    EXPECT_EQ(own("", "", "2027-01-01T12:00:00.25Z").sent_at(), NOON);
    EXPECT_EQ(own("", "", "вчера").sent_at(), 0);
    EXPECT_DOUBLE_EQ(chat_text::widest_bubble(1600, 0), 676.8);
}

}  // namespace
