#pragma once

#include <gtest/gtest.h>

#include "content/data.h"

/// Loads the tables of the game before the first test of a program that includes this.
struct GameTables : testing::Environment {
    void SetUp() override { use_data(Data::load("data")); }
};
inline testing::Environment* const TABLES = testing::AddGlobalTestEnvironment(new GameTables);
