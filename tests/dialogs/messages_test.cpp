/*
 * Asks the same question twice, taps a different button each time, and expects the callback to get
 * true for the first button and false for the second.
 */
#include "dialogs/dialog_test.h"

using Messages = DialogTest;

TEST_F(Messages, AQuestionIsAnsweredByItsButtons) {
    std::vector<bool> answers;
    for (const char* button : {"Leave", "Stay"}) {
        game().confirm(POPUP_TYPE::Confirm, "Do you really want to leave the table?", "Leave", "Stay",
                       [&](bool yes) { answers.push_back(yes); });
        look("question");
        world.tap(button);
        EXPECT_FALSE(world.shows("really"));
    }
    EXPECT_THAT(answers, testing::ElementsAre(true, false));
}
