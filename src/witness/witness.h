#pragma once

#include <deque>
#include <unordered_map>

#include "net/session.h"
#include "server/realm.h"
#include "witness/differences.h"
#include "witness/findings.h"
#include "witness/story.h"

/// Stands between a player's client and his kingdom, and compares what both tell: what happens, what stands
/// where, and which orders count.
class Witness : public CallLink {
  public:
    /// The orders of `game` go through here to `session`.
    Witness(int player, GameState& game, PlayerSession& session, Findings& findings);

    /// The kingdom itself, in which the player has his city. Null: there is none for now.
    void watch(Realm* realm);
    void hear_report(const Report& report);
    /// Hears what arrives on the line.
    void hear(bool to_kingdom, const std::string& text);
    /// The line may be cut, whether the client knows it or not: until he has entered again nothing counts.
    void excuse();
    void forget_orders();
    /// He has looked away for a while, and the line has stayed.
    void go_on();
    /// To be called in each frame.
    void look();

    void note(std::string deed);
    bool has_entered() const { return entered_at_ > 0; }
    /// How often each order was accepted, foreseen and refused, or refused.
    struct Count {
        int accepted = 0, taken_back = 0, refused = 0;
        std::map<std::string, int> reasons;  ///< for refusals
    };
    std::map<std::string, Count> orders;

    int send_call(std::string_view method, std::string arguments) override;
    void on_ack(int call, Answer accepted, std::string fail_text) override;

  private:
    struct Order {
        std::string method, arguments;
        bool is_request = false, is_foreseen = false;
        std::string subject;  ///< as the client knew it
        double sent_at = 0, arrived_at = 0;
        bool has_crossed_news = false;
        bool meets_news = false;  ///< it has changed with the order's arrival, by itself or by the order
        double known_from =
            std::numeric_limits<double>::infinity();  ///< all clients know what came of this request
    };
    struct Way {
        std::int64_t start = 0, arrive = 0, before = 0;
        std::vector<Vec2> path;
        std::int64_t seconds = 0;  ///< that it takes
        double since = 0;
        std::set<std::int64_t> real;  ///< arrivals of which the kingdom has told
    };

    void listen();
    void begin_anew();
    void begin_to_read();
    void tell(std::string_view kind, std::string text, bool in_kingdom, bool may_miss = false, double at = 0);
    void tell_word(const std::string& text, bool may_miss = true);
    void excuse_reward(const std::string& text);
    void tell_wall_fight(const Report& fight, bool in_kingdom);
    void take(const AckMessage& ack);
    void take(const RequestAckMessage& ack);
    void judge_arriving();
    bool is_guess(int number, const Order& order) const;
    void judge_guesses();
    void compare_stories();
    void compare_knowledge();
    void watch_clock();
    void watch_ends();
    void watch_ways();
    std::int64_t seconds_of(std::span<const Vec2> path, const March& march) const;
    void judge_way(const Way& foreseen, const March& march);
    void find(std::string_view what, std::string_view detail, const std::string& example);

    const int player_;
    GameState& game_;
    PlayerSession& session_;
    Findings& findings_;
    Realm* realm_ = nullptr;
    GameState* city_ = nullptr;  ///< as the kingdom has him

    static constexpr double NEVER_LATE = std::numeric_limits<double>::infinity();
    double least_late_ = NEVER_LATE;  ///< seconds for which the quickest state of this connection travelled
    double entered_at_ = 0, sent_at_ = 0, next_look_ = 0;
    double next_look_at_himself_ = 0, next_look_at_events_ = 0;
    double answered_at_ = 0;                     ///< the kingdom got an order whose answer tells all
    std::map<std::string_view, Story> stories_;  ///< toasts, reports, sounds, attacks
    std::map<std::string, double> heard_at_[2];  ///< when client and kingdom have told each thing last
    std::map<int, Order> orders_;                ///< of this connection, by number
    std::set<int> unanswered_;                   ///< calls for whose answer the client waits
    bool has_lost_orders_ = false, is_warned_ = false;
    std::set<std::int64_t> ended_;      ///< ends after which something went on
    std::unordered_map<Id, Way> ways_;  ///< of his marches
    LastingDifferences himself_, others_, events_;
    std::vector<std::string> unseen_words_;  ///< that he may read when he looks again
    double silent_since_ = 0;                ///< when the kingdom could be heard last
    std::vector<Report> guesses_;            ///< told long after that
    std::deque<std::string> diary_;
    std::vector<Connection> heard_, heard_there_;
};
