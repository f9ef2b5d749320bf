#pragma once

#include <list>
#include <map>
#include <string>
#include <vector>

#include "backend/accounts.h"
#include "backend/groups.h"
#include "base/json_reader.h"
#include "wire/channel_message.h"
#include "wire/web_socket.h"

struct Notice {
    std::string subject;
    std::string content;  ///< a JSON text, too
    int code = 0;

    static constexpr Fields fields{field("subject", &Notice::subject), field("content", &Notice::content),
                                   field("code", &Notice::code)};
};

/// The players' lines to each other: a room for all, and a channel for each group that only its members read
/// and write. It also tells players what the kingdom server has for them.
class Chat {
  public:
    Chat(Wire& wire, Database& database, Accounts& accounts, Groups& groups);

    /// Serves a socket until it closes. `network` is where it comes from.
    void welcome(WebSocket socket, Session session, std::string network);

    /// The newest lines of a channel, newest first, as JSON texts.
    std::vector<json::Raw> history(const std::string& uid, const std::string& channel, int limit);

    /// Tells a player something, now or when he comes.
    void notify(const std::string& uid, const Notice& notice);

  private:
    struct Client {
        WebSocket socket;
        Session session;
        std::string network;
        double busy_until = 0;         ///< each message takes some of its sender's time
        std::int64_t last_notice = 0;  ///< the number of the last one that was sent to it
    };
    using Clients = std::list<Client>;

    void hang_up_on_old_ones(const std::string& uid);
    Task<> serve(Clients::iterator client);
    json::Raw handle(Client& client, std::string_view text);
    std::string join(Client& client, const std::string& target, int type);
    std::string say(const Client& client, const std::string& channel, const std::string& content);
    void check_member(const std::string& uid, const std::string& channel);
    void check_pause(const Client& client, const std::string& channel);
    Task<> bring_notices(Client& client);
    void forget_notice_like(const std::string& uid, const Notice& notice);
    void drop(Client& client);
    void send(Client& client, SharedText text);

    Wire& wire_;
    Database& database_;
    Groups& groups_;
    Clients clients_;                                        ///< the newest first
    std::map<std::string, std::vector<Client*>> listeners_;  ///< by channel
    struct Talker {
        double until = 0;  ///< he has used up his time
        std::string network;
    };
    struct Talk {
        std::map<std::string, Talker> talkers;  ///< by player
        double read_until = 0;                  ///< the others need so long for all lines
    };
    std::map<std::string, Talk> talk_;  ///< by channel
    std::int64_t last_notice_;          ///< the highest number of one so far
    Connection on_session_ended_, on_left_;
    Tasks tasks_;
};
