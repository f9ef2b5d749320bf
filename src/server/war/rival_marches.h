#pragma once

#include "game/march/others.h"
#include "server/war/shrines.h"

/// Sends armies of the two other kingdoms against holy places, every few hours.
class RivalMarches {
  public:
    RivalMarches(Realm& realm, Camps& camps, Shrines& shrines)
        : realm_(realm), camps_(camps), shrines_(shrines) {}

    /// When a season begins: they get ready at different times.
    void get_ready(std::int64_t t);
    /// While there is war.
    void second(std::int64_t t);

    /// Those that are on their way, as players see them.
    std::vector<OtherMarch> seen() const;

  private:
    void send(const war::Camp& camp, std::int64_t t);
    const MapObject* choose_target(const MapObject& fort) const;
    std::vector<Vec2> way(const MapObject& fort, const MapObject& shrine, std::int64_t t);

    Realm& realm_;
    Camps& camps_;
    Shrines& shrines_;
};
