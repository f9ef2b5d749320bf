#pragma once

#include <deque>

#include "base/random.h"
#include "life/goods_book.h"
#include "life/prizes_book.h"
#include "life/soldiers_book.h"
#include "server/answers.h"
#include "server/rate_limit.h"

/// All resources that a player has, in his city and under way.
double goods_of(const GameState& player);

/// What has to add up in a played kingdom.
struct Books {
    SoldiersBook soldiers;
    PrizesBook prizes;
    GoodsBook goods;
};

/// Takes the orders of simulated players, as texts and in the way of the kingdom's own server, and watches
/// what becomes of their soldiers and goods.
class Office {
  public:
    Office(Realm& realm, Books& books);
    ~Office();

    void call(GameState& player, std::string_view method, const std::string& arguments);
    template <class Answer, class... Args>
    Answer ask(GameState& player, const Request<Answer(Args...)>& request,
               std::type_identity_t<Args>... args) {
        return request.answer(
            this->request(player, std::string(request.method), request.arguments_text({std::move(args)...})));
    }
    json::Raw request(GameState& player, const std::string& method, const std::string& arguments);

    struct Order {
        Id player;
        bool is_request = false;
        std::string method, arguments;
    };
    /// The last ones of all players.
    const std::deque<Order>& orders() const { return orders_; }

    Realm& realm;
    Signal<Id /*player*/, const std::string& /*what*/> breached;
    double taxed = 0, traded = 0, plundered = 0;  ///< goods

  private:
    class Watch;

    void note(Order order);
    void look_whether_refused(const GameState& player, std::string_view order);
    void listen(GameState& player);
    void note_chest(GameState& player, const std::string& arguments);

    Answers answers_;
    RateLimit limit_;
    Books& books_;
    std::optional<Origin> origin_;  ///< of what comes of the present order
    bool is_rewarded_ = false;      ///< what comes next is no booty
    std::deque<Order> orders_;
    std::vector<Connection> heard_;
    std::unique_ptr<Watch> watch_;
};
