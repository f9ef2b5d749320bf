#pragma once

#include <string>

#include "base/record.h"

// The chat as the backend and its clients write it.

inline constexpr int LONGEST_CHAT_LINE = 200;  ///< in characters

/// A line as it is kept and sent.
struct ChannelMessage {
    std::string channel_id, message_id, sender_id, username;
    std::string content;  ///< the JSON text that the sender's client made
    std::string create_time;

    static constexpr Fields fields{
        field("channel_id", &ChannelMessage::channel_id), field("message_id", &ChannelMessage::message_id),
        field("sender_id", &ChannelMessage::sender_id),   field("username", &ChannelMessage::username),
        field("content", &ChannelMessage::content),       field("create_time", &ChannelMessage::create_time)};
};

/// A client wants to hear what is said in a room for all, or in that of a group.
struct ChannelJoin {
    static constexpr int ROOM = 1, GROUP = 3;

    std::string target;
    int type = 0;
    bool persistence = true, hidden = false;

    static constexpr Fields fields{
        field("target", &ChannelJoin::target, required), field("type", &ChannelJoin::type, required),
        field("persistence", &ChannelJoin::persistence, keep), field("hidden", &ChannelJoin::hidden)};
};

/// It says something there.
struct ChannelSend {
    std::string channel_id, content;

    static constexpr Fields fields{field("channel_id", &ChannelSend::channel_id, required),
                                   field("content", &ChannelSend::content, required)};
};
