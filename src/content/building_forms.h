#pragma once

#include "content/ids.h"
#include "content/table.h"

enum class Case : std::uint8_t { nominative, genitive, dative, accusative, instrumental, prepositional };

/// What each race calls a building, in the six cases. Only the humans' word is always there.
struct BuildingForms {
    using Forms = std::array<std::string, 6>;

    BuildingId id;
    ByKind<Race, std::optional<Forms>> of;

    bool read_json(json::Reader& in) { return json::read(in, of); }
};

using BuildingFormsTable = Table<BuildingForms>;
