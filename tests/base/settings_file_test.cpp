/*
 * Writes settings to a file in a temporary folder, reads them back with a new SettingsFile and
 * compares the file's text byte by byte. Changes stay in memory until save(), so the tests look at
 * the file only after it, except where loading alone must leave the file as it was.
 */
#include "base/settings_file.h"

#include <gtest/gtest.h>

#include "base/files.h"
#include "temporary_folder.h"

namespace {

class SettingsFileTest : public testing::Test {
  protected:
    // The folder must stay declared before path, which is built from it.
    const TemporaryFolder folder;
    const std::string path = folder.path + "/settings.cfg";
};

TEST_F(SettingsFileTest, keeps_every_type_over_a_restart) {
    // Quotes, backslashes, brackets, an equals sign, a semicolon and a line break could each be
    // taken for syntax if they were not escaped.
    const std::string name = "Ёж \"Игла\" \\ [x]=1;\nвторая строка";
    SettingsFile before(path);
    EXPECT_TRUE(before.readable());
    before.set_flag("sound", "muted", true);
    before.set_real("ui", "edge_pad", 24);
    // This is 2^53 + 1, which a double cannot hold; a detour through one would return a number
    // ending in 992.
    before.set_whole("auth", "cut_iat", 9'007'199'254'740'993);
    before.set_text("auth", "name", name);
    before.save();
    EXPECT_NE(files::read(path).find("edge_pad=24.0\n"), std::string::npos);

    const SettingsFile after(path);
    EXPECT_TRUE(after.flag("sound", "muted", false));
    EXPECT_EQ(after.real("ui", "edge_pad", 0), 24);
    EXPECT_EQ(after.whole("auth", "cut_iat", 0), 9'007'199'254'740'993);
    EXPECT_EQ(after.text("auth", "name"), name);
}

TEST_F(SettingsFileTest, leaves_foreign_lines_alone) {
    files::replace(path,
                   "; mine\n"
                   "[sound]\r\n"
                   "volume = 0.5\n"
                   "muted = false\n"
                   "\n"
                   "[other]\n"
                   "list=[1, 2]\n"
                   "what is this\n"
                   "muted=true");
    SettingsFile settings(path);
    // The line is replaced where it stands, and muted under [other] is not touched by it. A new
    // key goes behind the last entry of its section, before the blank line, and a new section goes
    // to the end.
    settings.set_flag("sound", "muted", true);
    settings.set_text("sound", "new", "a");
    settings.set_whole("video", "fps", 60);
    settings.remove("other", "muted");
    settings.remove("other", "missing");
    settings.save();
    EXPECT_EQ(files::read(path),
              "; mine\n"
              "[sound]\r\n"
              "volume = 0.5\n"
              "muted=true\n"
              "new=\"a\"\n"
              "\n"
              "[other]\n"
              "list=[1, 2]\n"
              "what is this\n"
              "\n"
              "[video]\n"
              "fps=60\n");
}

TEST_F(SettingsFileTest, answers_the_default_for_missing_and_wrong_values) {
    files::replace(path,
                   "[a]\nflag=1\nwhole=12x\nreal=\ntext=word\nopen=\"abc\nquote=\"a\"b\"\nend=\"a\\\"\n");
    const SettingsFile settings(path);
    EXPECT_TRUE(settings.flag("a", "flag", true));
    EXPECT_EQ(settings.whole("a", "whole", 7), 7);
    EXPECT_EQ(settings.real("a", "real", 0.5), 0.5);
    // These are a word without quotes, a missing closing quote, a bare quote inside, a closing
    // quote that is escaped, and no entry.
    for (const char* key : {"text", "open", "quote", "end", "missing"})
        EXPECT_EQ(settings.text("a", key, "-"), "-");
    EXPECT_TRUE(settings.has("a", "text"));
    EXPECT_FALSE(settings.has("b", "text"));
}

TEST_F(SettingsFileTest, sets_an_unreadable_file_aside) {
    // The length is given because the text would otherwise end at the first zero byte.
    const std::string damaged("[auth]\n\0\0\0\0", 11);
    files::replace(path, damaged);
    SettingsFile settings(path);
    EXPECT_FALSE(settings.readable());
    EXPECT_EQ(files::read(path), damaged);

    settings.set_flag("sound", "muted", true);
    settings.save();
    // The second save must not set the now good file aside over the damaged copy.
    settings.save();
    EXPECT_EQ(files::read(path), "[sound]\nmuted=true\n");
    EXPECT_EQ(files::read(path + ".bad"), damaged);
}

}  // namespace
