#include "effects/battle_fx.h"

#include <algorithm>

namespace {

/// The soldiers who are left of some groups, each shared by `squads`.
std::vector<FigureGroup> standing(const BattleView& view, const BattleMoment& moment, SideKey side,
                                  std::span<const int> of, double squads = 1) {
    const std::vector<BattleView::Group>& groups = side == SideKey::a ? view.ga : view.gb;
    std::vector<FigureGroup> left;
    for (const int place : of) {
        const BattleView::Group& group = groups[static_cast<std::size_t>(place)];
        if (group.type) left.push_back({*group.type, moment.count(side, place) / squads, group.n0 / squads});
    }
    return left;
}

std::vector<int> all_of(const std::vector<BattleView::Group>& groups) {
    std::vector<int> places(groups.size());
    for (std::size_t i = 0; i < places.size(); ++i) places[i] = static_cast<int>(i);
    return places;
}

}  // namespace

void BattleFx::begin(const Frame& now) {
    frame = now;
    places.begin_fights();
}

void BattleFx::draw(Item& item, Vec2 T, const BattleView& V) {
    if (V.frames.empty()) return;
    const BattleMoment moment(V);
    last_squads = squads_of(V, T);
    std::vector<BattleFigure> figures;
    const auto dress = [&](std::size_t from, Race race, const Colour& tint, Vec2 target) {
        for (BattleFigure& figure : std::span(figures).subspan(from)) {
            figure.race = race;
            figure.tint = tint;
            figure.tgt = target;
        }
    };
    const std::vector<int> centre = all_of(V.gb);
    for (const BattleSquad& squad : last_squads) {
        std::size_t from = figures.size();
        const std::vector<FigureGroup> outside = standing(V, moment, SideKey::a, squad.groups);
        if (V.compact)
            add_cluster(figures, outside,
                        {.c = squad.S + squad.dir * 40,
                         .fwd = -squad.dir,
                         .seed = 1000 * squad.sq,
                         .cap = std::min(V.cap_out, 12),
                         .per_row = 6,
                         .fit = true});
        else
            add_cluster(figures, outside,
                        {.c = squad.S + squad.dir * 70,
                         .fwd = -squad.dir,
                         .seed = 1000 * squad.sq,
                         .cap = V.cap_out,
                         .spread = 1.6,
                         .fit = true});
        dress(from, V.race_outer, WHITE, squad.E);
        if (!foe_figs(V.enemy.kind)) continue;
        from = figures.size();
        add_cluster(figures, standing(V, moment, SideKey::b, centre, static_cast<double>(last_squads.size())),
                    {.c = squad.E,
                     .fwd = squad.dir,
                     .seed = 1000 * squad.sq + 500,
                     .cap = last_squads.size() == 1 ? 5 : 4,
                     .spread = 1.2,
                     .fit = true});
        dress(from, V.race_center, V.tint_center, squad.S);
    }
    draw_figures(item, figures, !V.over);
}

void BattleFx::draw_field(Item& item, Vec2 M, Vec2 d, const BattleView& V) {
    constexpr double FIELD_GAP = 100;
    last_field[0].mid = M - d * FIELD_GAP;
    last_field[1].mid = M + d * FIELD_GAP;
    if (V.frames.empty()) return;
    const BattleMoment moment(V);
    const double most = std::max({1.0, moment.total(SideKey::a), moment.total(SideKey::b)});
    std::vector<BattleFigure> figures;
    for (const SideKey key : {SideKey::a, SideKey::b}) {
        const bool first = key == SideKey::a;
        FieldSide& side = last_field[first ? 0 : 1];
        const Vec2 centre = side.mid;
        side.n = moment.total(key);
        side.n0 = 0;
        for (const BattleView::Group& group : first ? V.ga : V.gb) side.n0 += group.n0;
        side.n0 = std::max(1.0, side.n0);
        side.figs.clear();
        add_cluster(side.figs, standing(V, moment, key, all_of(first ? V.ga : V.gb)),
                    {.c = centre,
                     .fwd = first ? d : -d,
                     .seed = first ? 7 : 1007,
                     .cap = math::clamp(math::to_int(math::round(15 * side.n / most)), 4, 15),
                     .spread = 1.35,
                     .exact = true,
                     .per_row = 3});
        Vec2 sum;
        for (BattleFigure& figure : side.figs) {
            figure.race = first ? V.race_a : V.race_b;
            figure.tgt = M + d * (first ? FIELD_GAP : -FIELD_GAP);
            sum += figure.ground;
        }
        if (!side.figs.empty()) side.mid = sum / static_cast<double>(side.figs.size());
        figures.insert(figures.end(), side.figs.begin(), side.figs.end());
    }
    draw_figures(item, figures, !V.over);
}

void BattleFx::draw_figures(Item& item, std::vector<BattleFigure>& figures, bool fighting) {
    std::ranges::stable_sort(figures, {}, [](const BattleFigure& figure) { return figure.p.y; });
    last_figs.clear();
    for (const BattleFigure& figure : figures) {
        last_figs.push_back(figure.box());
        draw_figure(item, figure, frame.t, fighting);
    }
}

void BattleFx::end(Item& /*item*/) {}
