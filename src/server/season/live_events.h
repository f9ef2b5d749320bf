#pragma once

#include "server/season/season_pass.h"

/// The events of the week, one after the other, and the season's pass. Players earn points by their battles,
/// and in the tournament also by their power; points bring rewards.
class LiveEvents : public Service {
  public:
    explicit LiveEvents(Realm& realm) : realm_(realm) {}

    /// The player takes the reward of a level of his pass.
    bool claim(GameState& player, int level);
    /// For tests: the present event ends before its time.
    void begin_next();

    std::string_view key() const override { return "events"; }
    json::Raw stored() const override { return {json::text(record_, Form::store)}; }
    std::optional<json::Fault> take(std::string_view stored) override;

    void begin() override;
    void second(std::int64_t t) override;
    std::string_view step() const override { return "live"; }
    void changed(GameState& player, std::int64_t t) override;
    void entered(GameState& player) override { tell(player); }
    void break_off(const std::string& why) override;
    void scouted(GameState& player, GameState& owner, std::int64_t t) override;

    void offer(Answers& answers) override;
    void show_season(const GameState& player, LiveView& view) const override;
    std::string_view status_key() const override { return "events"; }
    json::Raw status() const override;

  private:
    struct Earned;
    /// What the views of a second have in common.
    struct Common {
        EventView event;
        NextEventView next;
        std::unordered_map<Id, int> ranks;  ///< from 1
    };

    void turn(std::int64_t t);
    void start(EventRun run);
    void finish();
    void put_camps();
    void clear_camps();
    void remove_camp(Id id);

    const LiveEvent& row() const { return live::row_of(event_.kind); }
    void add_points(GameState& player, std::int64_t points);
    void earn(GameState& player, std::int64_t points);
    void add_blood(GameState& player, const BloodPoints& blood);
    void take_missing_bases();
    void measure(GameState& player);

    std::vector<std::pair<Id, std::int64_t>> ranking() const;
    const Common& common() const;
    void tell(const GameState& player) const;

    Realm& realm_;
    EventsRecord record_;
    EventRecord& event_ = record_.event;
    SeasonPass pass_{realm_, record_.pass};
    std::size_t camps_asked_ = 0;  ///< so many players have been looked at for camps
    std::vector<Id> beaten_;       ///< camps that may have been beaten
    mutable std::optional<Common> common_;
    mutable std::int64_t common_at_ = 0;
};
