/*
 * Checks how pushes about questions, answers, downloadable content and category bidding become
 * records. Each test hands a new listener and a payload to receivePush(), which returns the record
 * and stops the listener again. Many payloads come from makeElements(), so each text equals its
 * element name and a mixed-up field shows at once. The remaining elements are written by hand to
 * pin down number conversion, missing parts and incomplete list entries.
 */
#include "protocol/game/question_pushes.h"
#include "message_test.h"
#include "protocol/account/content_pushes.h"
#include "protocol/game/bid_pushes.h"

namespace {

const std::string kTable = "12@game.quiz.test/table";

using QuestionPushParsing = MessageTest;

// Must keep the order in which joinQuestionFields() lists the fields, because the same string is
// both the source of the payload and the expected result. The element prev_ans is left out, since
// a question in a list does not take it over.
const std::string kTexts =
    "type postable topic class question id link video_link extraques_type correct_ans polled_ans debug_info";

// Covers the text fields that single questions and listed questions have in common, so both tests
// can compare them with kTexts. A new name in kTexts needs its field at the same position here.
std::string joinQuestionFields(const YarvelQuestion& question) {
    return joinFields(question.type, question.postable, question.topic, question.questionClass, question.question,
                      question.id, question.link, question.videoLink, question.extraQuestionType,
                      question.correctAnswer, question.polledAnswer, question.debugInfo);
}

// The timeout arrives in thousandths and is cut down to whole units: 15999 becomes 15, not 16. The
// value 5000000000 is larger than 32 bits can hold, so it fails if the deadline passes through a
// smaller type.
TEST_F(QuestionPushParsing, ReadsAllFieldsOfAQuestion) {
    const auto question = receivePush(new game_tasks::QuestionListenerTask,
                                      "<query xmlns='yarvel:iq:question'>" + makeElements(kTexts + " prev_ans") +
                                          "<questionNumber>3</questionNumber><timeout>15999</timeout>"
                                          "<utc_timeout>5000000000</utc_timeout>"
                                          "<option>" +
                                          makeElements("text pos option_callto") +
                                          "</option><option/><alternate_option><pos>1</pos></alternate_option>"
                                          "<alternate_option><text>C</text></alternate_option></query>",
                                      kTable);
    EXPECT_EQ(joinQuestionFields(*question), kTexts);
    EXPECT_EQ(question->previousAnswer, "prev_ans");
    EXPECT_EQ(question->sender, "12@game.quiz.test");
    EXPECT_EQ(joinFields(question->questionNumber, question->timeout, question->answerDeadlineUtc), "3 15 5000000000");
    // The empty option counts, so there are two. Alternate options differ: the one with only a
    // position is dropped, and the one with the text "C" remains as the single entry.
    ASSERT_EQ(question->options.size(), 2);
    const YarvelOption& option = question->options[0];
    EXPECT_EQ(joinFields(option.text, option.position, option.callTo), "text pos option_callto");
    ASSERT_EQ(question->alternateOptions.size(), 1);
    EXPECT_EQ(question->alternateOptions[0].text, "C");
}

// Also shows where a listed question differs from a single one: prev_ans is sent but
// previousAnswer stays empty. The question number "first" is not numeric and becomes 0, yet its
// question stays in the list. The interval is cut down as well, from 25999 to 25.
TEST_F(QuestionPushParsing, ReadsListsOfQuestions) {
    const auto pushList = [this](const std::string& children) {
        return receivePush(new game_tasks::QuestionListListenerTask,
                           "<query xmlns='yarvel:iq:questionlist'>" + children + "</query>", kTable);
    };
    const auto list = pushList("<question_list>" + makeElements(kTexts + " prev_ans") +
                               "<questionNumber>2</questionNumber></question_list>"
                               "<question_list><questionNumber>first</questionNumber></question_list>"
                               "<fresh_list>true</fresh_list><scheduled_question_time>25999</scheduled_question_time>");
    EXPECT_TRUE(list->replacesEarlierQuestions);
    EXPECT_EQ(list->questionIntervalSeconds, 25);
    ASSERT_EQ(list->questions.size(), 2);
    EXPECT_EQ(joinQuestionFields(list->questions[0]), kTexts);
    EXPECT_EQ(list->questions[0].questionNumber, 2);
    EXPECT_EQ(list->questions[0].previousAnswer, "");
    EXPECT_EQ(list->questions[1].questionNumber, 0);
    EXPECT_EQ(list->questions[1].sender, "12@game.quiz.test");

    // The comparison with "true" is case-sensitive, so "TRUE" counts as false. A push without
    // questions still gives a record, with an empty list.
    const auto none = pushList("<fresh_list>TRUE</fresh_list>");
    EXPECT_FALSE(none->replacesEarlierQuestions);
    EXPECT_TRUE(none->questions.empty());
}

// The time " -12 s" becomes -12: the leading space and the text after the digits are ignored, and
// the sign is kept.
TEST_F(QuestionPushParsing, ReadsWhichPlayerHasAnsweredAndWhetherCorrectly) {
    const auto pushAnswer = [this](const std::string& children) {
        return receivePush(new game_tasks::AnswerListenerTask,
                           "<query xmlns='yarvel:iq:processanswer'>" + children + "</query>", kTable);
    };
    const auto answer = pushAnswer("<answer><player>" + makeElements("playerid playername level") +
                                   "<correct>true</correct><time> -12 s</time></player></answer>");
    EXPECT_EQ(joinFields(answer->player.id, answer->player.name, answer->player.level), "playerid playername level");
    EXPECT_EQ(joinFields(answer->sender, answer->correct, answer->time), "12@game.quiz.test true -12");
    // Only the text decides here, so "1" does not count as correct. In the next line the player
    // stands directly below the query instead of inside an answer element, and is therefore not
    // read.
    EXPECT_FALSE(pushAnswer("<answer><player><correct>1</correct></player></answer>")->correct);
    EXPECT_EQ(pushAnswer("<player><playerid>1</playerid></player>")->player.id, "");
}

// Three items are sent and two remain. The item u2 has no ttl element and is dropped, while u3 has
// an unreadable one and is kept with the value 0. "3600s" is read as 3600.
TEST_F(QuestionPushParsing, ReadsTheUrlsOfContentToDownload) {
    const auto download = receivePush(
        new game_tasks::ContentDownloadListenerTask,
        "<query xmlns='yarvel:iq:downloadcontent'><data><url>u1</url><tid>t1</tid><ttl>3600s</ttl></data>"
        "<data><url>u2</url><tid>t2</tid></data><data><url>u3</url><tid>t3</tid><ttl>soon</ttl></data></query>");
    ASSERT_EQ(download->contents.size(), 2);
    const ContentInfo& content = download->contents[0];
    EXPECT_EQ(joinFields(content.url, content.tid, content.ttl), "u1 t1 3600");
    EXPECT_EQ(joinFields(download->contents[1].url, download->contents[1].ttl), "u3 0");

    const auto media =
        receivePush(new game_tasks::QuestionURLListenerTask,
                    "<query xmlns='yarvel:iq:imagelink'><questionlink><questionid>1</questionid></questionlink>"
                    "<questionlink>" +
                        makeElements("questionid url video_url type") + "</questionlink></query>");
    // The first link has nothing but a question id and is skipped.
    ASSERT_EQ(media->links.size(), 1);
    const QuestionURLInfoStruct& link = media->links[0];
    EXPECT_EQ(joinFields(link.questionId, link.url, link.videoUrl, link.type), "questionid url video_url type");

    const auto images =
        receivePush(new game_tasks::TournamentImageQuestionsUrlsPrefetchTask,
                    "<query xmlns='yarvel:iq:broadcast:tournamentprefetchimageurls'><urlList><url>1.png</url>"
                    "</urlList><urlList/><urlList><url>2.png</url></urlList><timetolieve>60</timetolieve>"
                    "</query>");
    // The empty urlList adds no entry, so the URLs move together. The time to live is kept as text
    // and is not converted.
    EXPECT_EQ(images->urls, (std::vector<std::string>{"1.png", "2.png"}));
    EXPECT_EQ(images->timeToLiveSeconds, "60");
}

// The timeouts here stay as they were sent, 15000 and 4000, unlike the timeout of a question,
// which is divided by 1000.
TEST_F(QuestionPushParsing, ReadsAllPushesOfTheCategoryBidding) {
    const auto offer = receivePush(new game_tasks::BiddingCategoriesListenerTask,
                                   "<query xmlns='yarvel:iq:broadcast:bidcategory'><category>" +
                                       makeElements("name url previous_bid_amt") +
                                       "</category><category/><bidvalue>50</bidvalue><timeout>15000</timeout>"
                                       "<listlength>3</listlength></query>",
                                   kTable);
    EXPECT_EQ(joinFields(offer->sender, offer->bidValue, offer->timeout, offer->categoryCount),
              "12@game.quiz.test 50 15000 3");
    // The empty category is kept, which makes two. The count of 3 above comes from listlength and
    // is independent of the number of category elements.
    ASSERT_EQ(offer->categories.size(), 2);
    const YarvelCategoryInfo& category = offer->categories[0];
    EXPECT_EQ(joinFields(category.name, category.url, category.previousBidAmount), "name url previous_bid_amt");

    const auto bid = receivePush(new game_tasks::YarvelBidReceivedListenerTask,
                                 "<query xmlns='yarvel:iq:broadcast:received'><bid><player>" +
                                     makeElements("playerid playername level") + "</player></bid></query>",
                                 kTable);
    EXPECT_EQ(joinFields(bid->sender, bid->player.id, bid->player.name, bid->player.level),
              "12@game.quiz.test playerid playername level");

    const auto final =
        receivePush(new game_tasks::YarvelFinalCategoriesListenerTask,
                    "<query xmlns='yarvel:iq:broadcast:finalcategory'><category><name>Art</name></category>"
                    "<category>" +
                        makeElements("name amount") +
                        "</category><totalvalue>5000000000</totalvalue><listlength>2</listlength>"
                        "<money>70</money><timeout>4000</timeout></query>",
                    kTable);
    EXPECT_EQ(joinFields(final->sender, final->totalBidAmount, final->categoryCount, final->money, final->timeout),
              "12@game.quiz.test 5000000000 2 70 4000");
    // Art has no amount and is dropped, although listlength still reports 2. Code that loops over
    // the categories must use the size of the list, not categoryCount.
    ASSERT_EQ(final->categories.size(), 1);
    EXPECT_EQ(joinFields(final->categories[0].category, final->categories[0].amount), "name amount");
}

}  // namespace
