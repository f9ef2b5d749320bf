#pragma once

#include "server/clients.h"
#include "server/object_texts.h"
#include "server/paint_choice.h"
#include "server/realm.h"

/// Shows players the maps that their cities stand on, and all that changes there.
class MapNews {
  public:
    MapNews(Realm& realm, Clients& clients, PaintRules paint);

    /// Sends the whole map, with the player's fog. `moved`: his city stands elsewhere now.
    void show(Client& client, bool moved = false);
    /// Finds out what has changed since the last call.
    void follow();
    /// Sends that to a client, once, and what its player has explored.
    void tell(Client& client);

    std::size_t largest = 0;  ///< bytes of a map that was sent whole

  private:
    struct Shown {
        explicit Shown(const Land& land) : land(land), objects(land.kingdom) {}
        const Land& land;
        ObjectTexts objects;
        SharedText forest;  ///< once somebody lacked it
        ObjectTexts::News news;
        // The message for those who see no more of the news than everybody; or null.
        SharedText for_all, changes_for_all;
    };
    void follow_war();
    Shown& shown_to(const GameState& player);
    SharedText forest_of(Shown& map) const;

    void follow(Shown& map);
    SharedText message(const Shown& map, std::string updated, const std::string& changed = "") const;
    void tell_explored(Client& client);
    std::vector<int> send_fog(Client& client, bool whole);
    void send(Client& client, SharedText text);

    Realm& realm_;
    Clients& clients_;
    PaintChoice paint_;
    Shown home_;
    std::unique_ptr<Shown> war_;
    std::uint64_t number_ = 0;  ///< of the last news
};
