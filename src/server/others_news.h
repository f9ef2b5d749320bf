#pragma once

#include <deque>
#include <unordered_set>

#include "server/alliance_views.h"
#include "server/clients.h"

/// Whether a march shows on the maps of others.
bool others_see(const March& march);

/// Tells players of others' armies and fights, and of their own alliances. The news are numbered: a client
/// that takes parts gets what is new since the last that reached it, and each text is written once for all.
class OthersNews {
  public:
    OthersNews(Realm& realm, Clients& clients);

    /// Something of this player may have changed.
    void note(Id uid) { changed_.add(uid); }
    /// Tells a client all that there is.
    void greet(Client& client);
    /// Looks at what there is to see now.
    void follow();
    /// Tells one part of the clients what is new to them, and each time another one: no call has to wait
    /// behind news for all.
    void tell();
    static constexpr int PARTS = 8;

  private:
    using Version = std::uint64_t;

    /// An army as clients get it.
    struct SeenArmy {
        std::string key, text;
        MapName map{};
        bool is_raid = false;  ///< by a computer's city, which old clients don't know
        Version since = 0;     ///< it has been so since these news
        Version before = 0;    ///< who knows these needs only the changes; 0: nobody does
        std::string changes;
    };
    /// A fight under way, or one that was over a moment ago.
    struct SeenFight {
        std::string key;
        FightView view;
        MapName map{};
        std::vector<Id> parties;  ///< they see more of it than others, so they don't get this
        Id march;                 ///< while it is under way
        std::int64_t until = 0;   ///< when it goes
        std::string text;         ///< all of it, once somebody needs that

        /// How much there was of it at which news. The first ones are those that told of all of it.
        struct Mark {
            Version version = 0;
            std::size_t frames = 0, events = 0, armies = 0;
            bool live = false;

            bool tells_as_much_as(const Mark& other) const {
                return frames == other.frames && events == other.events && armies == other.armies &&
                       live == other.live;
            }
        };
        std::vector<Mark> marks;
    };
    struct Gone {
        Version version = 0;
        MapName map{};
        bool is_fight = false;
        std::string key;
    };
    /// What a text depends on.
    struct Reader {
        MapName map{};
        bool is_old = false, takes_changes = false;
        Version known = 0;  ///< 0: nothing
        Id uid;             ///< only of those who take part in something

        friend bool operator==(const Reader&, const Reader&) = default;
    };

    void look_at(GameState& player);
    void put_armies(Id owner, std::vector<SeenArmy> armies);
    void put_fight(SeenFight fight);
    void add_report(const GameState& player, const Report& report);
    void show(SeenFight& fight, FightView view);
    void play_on(SeenFight& fight);
    void drop(MapName map, bool is_fight, std::string key);

    Reader reader(const Client& client) const;
    OthersMessage message(const Reader& reader);
    static FightNews news_of(const SeenFight& fight, Version known);
    SharedText text_for(const Reader& reader);
    void send(Client& client, Version version);

    Realm& realm_;
    Clients& clients_;
    AllianceViews alliances_;
    Marks changed_;
    OrderedMap<Id, std::vector<SeenArmy>> armies_;  ///< by owner, or by the city that they raid
    std::vector<SeenFight> fights_;
    std::deque<Gone> gone_;
    Version version_ = 2;          ///< of the news that are told next
    Version last_change_ = 0;      ///< the last ones that had anything new
    std::uint64_t part_ = 0;       ///< of the clients that is told next
    Version forgotten_ = 0;        ///< of what has gone up to these news nobody knows any more
    std::unordered_set<Id> busy_;  ///< who takes part in something
    std::vector<std::pair<Reader, SharedText>> texts_;
    Connection fight_seen_;
};
