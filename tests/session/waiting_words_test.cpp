/*
 * Keeps two lines in a file, then reads them through new objects on the same path, so the file
 * alone carries them over and a line once read stays gone.
 */
#include "net/waiting_words.h"

#include <gtest/gtest.h>

#include "tests/base/temporary_folder.h"

TEST(WaitingWords, outlast_a_player_who_leaves_before_he_has_read_them) {
    constexpr std::int64_t NOW = 1'800'000'000;
    const TemporaryFolder folder;
    const std::string file = folder.path + "/kingdom.cfg";
    // The first line's time is one before NOW, so next(NOW) passes over it; the second has no time
    // and still waits.
    WaitingWords(file).keep({{"Анна собирает альянс — присоединяйтесь", NOW - 1},
                             {"Арена: неделя закончилась, 1-е место — «100 самоцветов»"}});
    EXPECT_EQ(WaitingWords(file).next(NOW), "Арена: неделя закончилась, 1-е место — «100 самоцветов»");
    EXPECT_EQ(WaitingWords(file).next(NOW), std::nullopt) << "he has read it";
}
