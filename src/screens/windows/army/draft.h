#pragma once

#include "game/march/composition.h"
#include "game/march/prospects.h"
#include "protocol/alliance.h"
#include "screens/shell/body.h"
#include "screens/windows/army/rally_call.h"

/// An army that the player puts together in a window, and where it shall go.
struct Draft {
    /// At first with as many as can go.
    Draft(GameState& game, MarchTarget target, MarchKind kind, Vec2 to);

    GameState* game;
    MarchTarget target;
    MarchKind kind{};
    Vec2 to;  ///< without a target

    Composition army;
    bool stays = false;              ///< where it has won
    std::optional<RallyCall> rally;  ///< it joins others
    bool is_sent = false;            ///< and the kingdom has not answered yet

    /// Several squads at once, each with its hero, against a behemoth.
    bool has_squads() const { return army.squads.size() > 1; }
    const MapObject* object() const;
    /// Only what defends a place for good is worth staying at.
    bool can_stay() const;

    /// It goes to that ally first, and joins others there.
    void gather_at(const AllianceView::Member& leader);
    /// As the army is now.
    const MarchProspect& prospect();
    /// What the player's state has changed, is looked at again.
    void renew();

    // In words.
    std::string title() const;
    std::string strength();
    std::string way();
    /// It would come to a rally that has left.
    std::string lateness();
    std::string enemy();
    /// Where the wounded will find no bed.
    std::string beds();
    std::string chances();
    std::string go();

  private:
    Prospects prospects_;
};

// The parts of that window. Each keeps the draft, which lives as long as the window.

std::unique_ptr<Control> squad_tabs(Body& body, Draft& draft);
/// Armies that are out, and could go there instead.
std::vector<Id> add_field_marches(Body& body, Draft& draft);
std::unique_ptr<Control> commanders(Body& body, Draft& draft);
/// Null when nobody is missing for want of heroes or places.
std::unique_ptr<Control> busy_block(Body& body, const std::vector<Id>& listed);
std::unique_ptr<Control> second_commanders(Body& body, Draft& draft);
std::unique_ptr<Control> presets(Body& body, Draft& draft);
void add_troops(Body& body, Draft& draft, bool has_field_marches);
