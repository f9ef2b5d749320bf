#include "screens/hud/recall.h"

#include <algorithm>

#include "base/format.h"
#include "game/march/actions.h"
#include "game/march/marches.h"
#include "kit/ui.h"
#include "screens/shell/popup.h"

namespace {

constexpr double HIGHEST = 340;  ///< the question doesn't stand above
constexpr std::size_t MOST_FACES = 5;

std::unique_ptr<Control> faces(const GameState& game, const std::vector<Id>& marches) {
    constexpr double SIZE = 48;
    auto row = UI::hbox({}, 6);
    row->set_content_align(Align::CENTER);
    for (const Id id : marches) {
        const March* const march = rules::march_by_id(game, id);
        if (!march || row->children().size() == MOST_FACES) continue;
        if (march->hero.empty())
            row->add(UI::image(UI::tex("assets/sprites/ui/m_scout.png"), {SIZE, SIZE}));
        else
            row->add(UI::portrait(UI::face_tex(march->hero.text()), SIZE));
    }
    return row;
}

}  // namespace

RecallQuestion recall_question(int armies, int gatherers) {
    const char* const word = armies == 1 ? "отряд" : armies >= 2 && armies <= 4 ? "отряда" : "отрядов";
    RecallQuestion question{text::filled("Вернуть %d %s в город?", armies, word), {}};
    if (gatherers > 0)
        question.warning = text::filled("Сбор прервётся у %d %s — принесут только собранное", gatherers,
                                        gatherers == 1 ? "отряда" : "отрядов");
    return question;
}

int recall_gatherers(const GameState& game, const std::vector<Id>& marches) {
    return static_cast<int>(std::ranges::count_if(marches, [&](Id id) {
        const March* const march = rules::march_by_id(game, id);
        return march && march->phase == MarchPhase::work && march->gather;
    }));
}

void recall_marches(Shell& shell, std::vector<Id> marches, Vec2 at, bool always, Callback<void()> after) {
    const int gatherers = recall_gatherers(shell.game, marches);
    const RecallQuestion texts = recall_question(static_cast<int>(marches.size()), gatherers);
    auto extra = UI::vbox({faces(shell.game, marches)}, 8);
    if (!texts.warning.empty()) extra->add(UI::label(texts.warning, 18, Colour::hex("ffb070"), true));

    const auto go = [&game = shell.game, marches = std::move(marches), after = std::move(after)] {
        for (const Id id : marches) action::recall(game, id);
        after();
    };
    if (gatherers == 0 && !always) return go();
    shell.popup.show({.at = {at.x, std::max(at.y, HIGHEST)},
                      .head = texts.head,
                      .choices = {{"OK", go, "gold"}, {"Отмена", {}}},
                      .left = true,
                      .extra = std::move(extra),
                      .dismiss = {}});
}
