#include "backend/backend.h"

#include <gtest/gtest.h>

#include "stand.h"

TEST(Backend, refuses_nonsense_and_goes_on) {
    Stand stand;
    const Stand::Player player = stand.sign_up("hero");
    const std::string bodies[] = {"",
                                  "nonsense",
                                  "\xFF\xFE",
                                  std::string(1000, '['),
                                  "[]",
                                  "{}",
                                  R"({"email":1,"password":2})",
                                  R"("\"{}\"")",
                                  std::string(60'000, ' ')};
    for (const char* const path :
         {"/v2/account/authenticate/email?create=true&username=hero", "/v2/account/session/refresh",
          "/v2/rpc/acc_password", "/v2/rpc/alliance_create", "/v2/group/%00/join", "/v2/group/../leave",
          "/v2/nowhere"})
        for (const std::string& body : bodies) {
            const int status = stand.ask("POST", path, body, player.token).status;
            EXPECT_TRUE(status >= 400 && status < 500) << path << " " << body.substr(0, 50) << " " << status;
        }
    EXPECT_EQ(stand.ask("POST", "/v2/rpc/ks_save?http_key=guessed", std::string(100'000, ' ')).status, 413);
    EXPECT_EQ(stand.ask("GET", "/v2/group", "", player.token).status, 200);
}

TEST(Backend, keeps_its_data_to_itself) {
    Stand stand;
    Wire wire;
    EXPECT_ANY_THROW(Backend(wire, {.folder = stand.folder.path})) << "another has the database";
    EXPECT_ANY_THROW(Backend(wire, {.folder = "/nowhere"}));
}
