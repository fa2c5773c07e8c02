/*
 * Checks that FacebookAgent hands results to its callbacks when the posted functions run, and not
 * during the call itself.
 */
#include "java/spare/facebook_agent.h"

#include <gmock/gmock.h>

#include "engine/core/main_thread.h"

namespace {

TEST(FacebookAgent, ReportsResultsAndFailuresInALaterFrame) {
    engine::FacebookAgent agent;
    std::vector<std::string> results;
    const auto record = [&](int code, const std::string& text) { results.push_back(std::to_string(code) + text); };
    // Plays the part of the next frame.
    const auto runPosted = [] {
        for (const auto& function : engine::takePostedFunctions()) function->run();
    };

    agent.login("email", record);
    agent.callGraph({"/me/friends", "GET", {}}, record);
    EXPECT_THAT(results, testing::IsEmpty());
    runPosted();
    // Without an account, both calls fail with code 1 and an empty text.
    EXPECT_THAT(results, testing::ElementsAre("1", "1"));
    EXPECT_FALSE(agent.isLoggedIn());

    agent.setAccount({"token", "me"});
    agent.setReplies({"{}"});
    agent.login("email", record);
    agent.callGraph({"/me/friends", "GET", {{"after", "c1"}}}, record);
    runPosted();
    // With an account the code is 0, and the graph call returns the prepared reply "{}" behind it.
    EXPECT_THAT(results, testing::ElementsAre("1", "1", "0", "0{}"));
    EXPECT_EQ(agent.accessToken() + agent.userId(), "tokenme");
    agent.logout();
    EXPECT_EQ(agent.accessToken() + agent.userId(), "");
    EXPECT_EQ(agent.takeRequests().back().parameters.at("after"), "c1");
}

}  // namespace
