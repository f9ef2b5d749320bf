#pragma once

#include <set>

#include "game/state.h"
#include "net/kingdom_time.h"
#include "net/known_reports.h"
#include "net/orders.h"
#include "protocol/messages.h"

/// The player's city and kingdom as the server has them, on his device. What the server tells replaces what
/// was only foreseen here.
class Mirror : public World {
  public:
    /// The player's state and the clock by which it goes.
    void attach(GameState& game, GameClock& clock);
    bool is_attached() const { return game_ != nullptr; }
    GameState& game() const { return *game_; }

    // What comes. Each answers false when it makes no sense.

    bool take(WorldMessage message);
    bool take(const FogMessage& message);
    /// The kingdom's second, of news that have to wait themselves.
    void hear(std::int64_t now);
    /// A state, and what the player has done since. `trip`: seconds for which an order travels.
    bool take_state(const StateMessage& message, std::span<const Orders::Unseen> since = {},
                    std::int64_t trip = 0);
    bool take(const ObjectsMessage& message);
    bool take(const OthersMessage& message);
    bool take(const LiveView& message);
    bool take(const HeadsMessage& message);
    bool take(const ReportMessage& message);
    bool take(const ToastMessage& message);
    /// Whether the player reads such words when they are taken. Most of what happens is foreseen, and told by
    /// both.
    bool is_new(const std::string& text);
    /// Tells the player something that was not foreseen here, and that the kingdom does not repeat.
    void quote(const std::string& text);
    /// The second of what has ended last here: with an older state it would end again. 0 while he enters.
    std::int64_t happened_at() const { return arriving_ || !game_ ? 0 : game_->happened_at; }

    KnownReports& reports() { return reports_; }

    /// A new connection: what is heard now belongs to it alone.
    void restart();
    /// The player has gone. Nothing of his stays.
    void clear();
    /// To be called in each frame: the clock goes on steadily, whatever the device's own does.
    void pass();

    /// Signature of the forest that the device has.
    std::string forest() const;

    std::vector<OtherMarch> others;
    std::vector<FightView> fights;
    AllianceView alliance;
    LiveView live;
    std::optional<WorldMessage::Paint> paint;

    Signal<> entered;
    Signal<Vec2> city_moved;
    Signal<> others_changed;
    Signal<> live_changed;
    /// The kingdom has newer reports than it has told.
    Signal<> heads_needed;

    // What the player's rules ask of others.

    std::optional<FieldMarch> field_obj(const GameState& state, const MarchTarget& target) const override;
    int reinforce_room(Id uid) const override;
    std::optional<Rally> rally(Id id) const override { return alliance.rally(id); }
    bool has_told(const Report& report) const override;

  private:
    /// A map that takes effect with the state that follows it.
    struct Arriving {
        WorldMessage message;
        std::vector<MapObject> objects;
        std::unique_ptr<Kingdom> land;  ///< null: the one that the player has
        std::vector<FogMessage> fog;
    };

    void give_again(std::span<const Orders::Unseen> orders, std::int64_t now, std::int64_t trip);
    void follow(std::int64_t now);
    void catch_up(std::int64_t now);
    const MapObject* known_object(Id id) const;
    void grow_forest(Kingdom& land, std::string_view digest);
    void settle(Arriving arriving);
    void merge(Kingdom& land, std::vector<MapObject> objects, bool all);
    void tell_wall_fights();

    GameState* game_ = nullptr;
    GameClock* clock_ = nullptr;
    KingdomTime time_;

    std::optional<Arriving> arriving_;
    std::optional<FieldMaskPack> forest_;  ///< the home map's, as it came

    KnownReports reports_;
    std::set<std::string> attacks_;  ///< on the player's wall that were announced, as events
    /// What was told here, and not by the kingdom so far.
    struct Said {
        std::string text;
        double at = 0;
    };
    std::vector<Said> said_;
    bool is_quoting_ = false;  ///< the kingdom
    Connection telling_, attacked_;
};
