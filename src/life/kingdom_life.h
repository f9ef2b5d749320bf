#pragma once

#include <functional>
#include <map>

#include "life/phone.h"
#include "server/keeper.h"
#include "server/memory_store.h"

/// What a played kingdom is to be.
struct LifeRules {
    std::int64_t seed = 1;
    int players = 60;
    int days = 2;
    int crashes = 0;   ///< how often its server forgets all, and loads what was saved
    int side = 0;      ///< of its map; 0: as large as the players need
    int grows_to = 0;  ///< the side that it gets at the last crash
};

/// A kingdom full of simulated players, its clock running ahead. They live in alliances, build, raid, trade,
/// rally and change sides, and all their orders travel. After each minute and each load everything is
/// counted.
///
///     KingdomLife life({.seed = 7, .players = 60, .days = 2}, tell);
///     const std::string digest = life.play();
class KingdomLife {
  public:
    using Tell = std::function<void(const std::string& line)>;

    KingdomLife(LifeRules rules, Tell tell);
    ~KingdomLife();

    /// Answers a digest of how the kingdom stands at the end.
    std::string play();

    std::map<std::string, int> breaches;  ///< by kind, how often something did not hold

  private:
    /// A simulated player while he looks at his game, and when he will again.
    struct Citizen {
        Id uid;
        std::int64_t next = 0;   ///< the second of his next tap
        int taps = 0;            ///< left of this visit
        bool is_called = false;  ///< to a rally
        std::unique_ptr<Phone> phone;
    };
    struct Saved {
        std::int64_t at = 0;
        Books books;
        OrderedMap<Id, double> goods;
        std::string services;
    };

    void found();
    void add_services(Realm& realm) const;
    void open_office();
    void live_until(std::int64_t end);
    void pass_time(std::int64_t end);
    void close_event();
    void tap(Citizen& citizen);
    void talk_nonsense(Phone& phone);
    void look_after_all();
    void breach(Id player, const std::string& what);
    void save();
    void crash(int grows_to);
    void tell_report(const GameState& player, const Report& report);
    void tell_standings() const;
    void weigh();
    void say(const std::string& text) const;
    void sum_up() const;
    std::string digest() const;

    const LifeRules rules_;
    const Tell tell_;
    Random luck_;
    std::unique_ptr<Realm> realm_;
    std::unique_ptr<Office> office_;
    Books books_;
    std::vector<Citizen> citizens_;
    std::vector<Connection> heard_;

    MemoryStore store_;
    std::unique_ptr<Keeper> keeper_;
    Task<bool> saving_;
    std::vector<Saved> saved_;
    std::map<std::string, int> deeds_;
    double plundered_ = 0, traded_ = 0, taxed_ = 0;
    double first_week_mb_ = 0;  ///< the memory in use when it was over
};
