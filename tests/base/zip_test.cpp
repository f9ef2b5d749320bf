/*
 * Packs strings from empty to three million bytes and unpacks them again, then expects nullopt for
 * streams cut short, altered or extended.
 */
#include "base/zip.h"

#include <gtest/gtest.h>

#include "base/digest.h"

TEST(Zip, gives_back_what_was_packed) {
    const std::string noise = digest::random_bytes(700'000);
    for (const std::string& bytes :
         {std::string(), std::string("field"), noise, std::string(3'000'000, 'x')}) {
        const std::string stream = zip::pack(bytes);
        EXPECT_TRUE(zip::unpack(stream, bytes.size()) == bytes);
        // For an empty string size() - 1 would wrap round to a huge limit.
        if (!bytes.empty()) {
            EXPECT_EQ(zip::unpack(stream, bytes.size() - 1), std::nullopt);
        }
    }
}

TEST(Zip, refuses_damaged_streams) {
    const std::string stream = zip::pack("the forest of the kingdom, the forest of the kingdom");
    // The limit of 1000 is far above the text's length, so a refusal here comes from the damage
    // and not from the size.
    for (std::size_t size = 0; size < stream.size(); ++size) {
        EXPECT_EQ(zip::unpack(stream.substr(0, size), 1000), std::nullopt) << size;
    }
    std::string changed = stream;
    changed.back() ^= 1;
    EXPECT_EQ(zip::unpack(changed, 1000), std::nullopt);
    EXPECT_EQ(zip::unpack(stream + "x", 1000), std::nullopt);
}
