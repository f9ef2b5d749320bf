#pragma once

#include "server/war/camps.h"
#include "server/war/standings.h"

/// What players are told of the war. Many ask for it in the same second, and most of it is the same for all,
/// for a camp or for an alliance: they share these lists.
class WarNews {
  public:
    WarNews(const Realm& realm, const Camps& camps) : realm_(realm), camps_(camps) {}

    WarView view(const GameState& player) const;

  private:
    void renew() const;
    void tell_of_camp(WarView& view) const;
    void tell_of_alliance(WarView& view, Id alliance) const;
    SharedList<TopRow> best_for(Id uid) const;
    SharedList<WarView::Shrine> shrines_for(Id uid) const;

    const Realm& realm_;
    const Camps& camps_;

    /// What this second's views have in common.
    struct Common {
        std::int64_t second = -1;
        int version = -1;
        WarView for_all;
        std::vector<standings::Player> best;
        std::unordered_map<Id, WarView> camps;                            ///< only what concerns the camp
        std::unordered_map<Id, SharedList<WarView::Alliance>> alliances;  ///< as each of them sees the list
    };
    mutable Common common_;
};
