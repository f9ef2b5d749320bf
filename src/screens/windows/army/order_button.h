#pragma once

#include "game/march/forecast.h"
#include "screens/shell/body.h"

/// What marches that are out already are told to do.
struct FieldOrder {
    std::vector<Id> marches;
    Id object;
    MarchKind kind{};
    std::string caption;  ///< "Атаковать", for whoever gives the button no text of his own
};

/// Sends all of them that can go, and says how long the last one takes.
struct OrderButton {
    std::unique_ptr<Button> button;
    FightWarning warning;
    double seconds = 0;
};
OrderButton order_button(Body& body, FieldOrder order);

/// "Сила: ваша 200 · враг 400 — шанс низкий"; "" when there is nothing to fear.
std::string warning_text(const FightWarning& warning);
Colour warning_colour(const FightWarning& warning);
