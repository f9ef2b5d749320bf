#pragma once

#include <list>
#include <unordered_map>

#include "protocol/messages.h"
#include "server/realm.h"
#include "wire/web_socket.h"

/// A connection to the game port, and what has been told over it.
struct Client {
    Client(std::uint64_t number, WebSocket open, double now)
        : number(number), socket(std::move(open)), since(now) {}

    std::uint64_t number;  ///< no two have the same
    WebSocket socket;
    double since;                 ///< when it came, by the steady clock
    double busy_until = 0;        ///< it has used its share of our time until then
    GameState* player = nullptr;  ///< once he has entered
    Id newcomer;                  ///< has signed in, but still has to choose his people
    Id kicked;                    ///< whose client it was until another took his place
    Task<> farewell;              ///< then

    int protocol = 0;       ///< the form of messages that it speaks
    bool is_old = false;    ///< there is a newer version
    int seq = 0;            ///< of its last call or request
    std::int64_t told = 0;  ///< the last second of which it had the news

    std::vector<Alert> words;  ///< that may not have arrived yet
    Task<> hearing;            ///< waits until they have

    // What its map shows.
    std::uint64_t map_news = 0;  ///< the number of the last news that it has
    bool has_new_map = false;    ///< since then
    std::string forest;          ///< signature of the field mask that it has
    Fog fog;                     ///< as it was told
    int fog_v = -1;              ///< version of that
    bool is_lost = false;        ///< news of the map didn't reach it: it needs the whole world again
    bool takes_changes = false;  ///< what it knows already comes without what is still so

    // What it knows of others, see `OthersNews`.
    bool takes_parts = false;
    std::uint64_t others = 0;  ///< the last news that it got; 0: none
    /// Its view of the player's alliance.
    struct Alliance {
        Id id;
        std::string signature;
    };
    Alliance alliance;
};

/// All who are connected. A player has one client at most.
class Clients {
  public:
    std::list<Client> all;

    /// The client of a player who is there, or null.
    Client* of(Id uid) const {
        const auto found = entered_.find(uid);
        return found == entered_.end() ? nullptr : found->second;
    }
    std::size_t online() const { return entered_.size(); }

    void enter(Client& client, GameState& player) {
        client.player = &player;
        entered_[player.uid] = &client;
    }
    /// From now on the client belongs to nobody.
    void leave(Client& client) {
        if (client.player) entered_.erase(client.player->uid);
        client.player = nullptr;
        client.newcomer = {};
        client.hearing.end();
        for (const Alert& word : std::exchange(client.words, {})) missed(word);
    }

    /// Tells a player something that he has to hear.
    void alert(const Alert& word) {
        Client* const client = of(word.uid);
        if (!client || !send(*client, ToastMessage{word.text, word.now, word.until})) return missed(word);
        client->words.push_back(word);
        if (client->hearing.done()) client->hearing = hear(*client);
    }
    /// He wasn't there, or it never arrived.
    Signal<const Alert&> missed;

    /// False when it doesn't get through.
    template <class Text>
    bool send_text(Client& client, Text text) {
        const bool sent = client.socket.send(std::move(text));
        if (!sent) ++failed;
        return sent;
    }
    template <class Message>
    bool send(Client& client, const Message& message) {
        return send_text(client, message_text(message));
    }

    std::int64_t failed = 0;  ///< messages that didn't get through

  private:
    /// A phone that has lost the network seems to be there for minutes. One answer stands for all that was
    /// sent before.
    static Task<> hear(Client& client) {
        while (!client.words.empty()) {
            const auto sent = std::ssize(client.words);
            if (!co_await client.socket.arrived()) co_return;
            client.words.erase(client.words.begin(), client.words.begin() + sent);
        }
    }

    std::unordered_map<Id, Client*> entered_;
};
