#include <future>

#include "controller/base/current_table.h"
#include "controller/base/downloads.h"
#include "controller/content/native_ads.h"
#include "controller/content/question_media.h"
#include "controller/content/tournament_content.h"
#include "controller/flow/navigation.h"
#include "controller/play/joining.h"
#include "engine/engine.h"
#include "platform/web/web_manager.h"
#include "play/feedback_panel.h"
#include "play/play_header.h"
#include "play_test.h"
#include "protocol/account/content.h"
#include "sdk/facebook_ad_handler.h"
#include "sdk/facebook_native_ad.h"
#include "sdk/quobi_video_ads_handler.h"
#include "support/web_server.h"
#include "widgets/scenery/scenery.h"
#include "world/tell.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

// Tests questions, answers and results in every order in which the server may send them.
namespace {

constexpr char kTimeUp[] = "timeup_txt.png";
constexpr char kWarning[] = "kicked";

class Questions : public ScriptedTable {
protected:
    static int optionsShown() { return countOf("option_9patch.png"); }
    static std::string secondsShown() { return as<Label>(sight::find("timerpop.png")->children().front())->string(); }
    bool isTicking() {
        const int before = world->timesPlayed("Clock");
        world->run(1.1f);
        return world->timesPlayed("Clock") > before;
    }
    static std::string pictureBytes(int width, int height, Color color = {200, 90, 160}) {
        const std::string path = testing::TempDir() + "made-" + std::to_string(getpid()) + ".png";
        EXPECT_TRUE(Image(width, height, color).save(path));
        const std::string bytes = readFile(path);
        std::remove(path.c_str());
        return bytes;
    }
    std::string art(const std::string& name) { return world->house().address("/art/" + name); }
    Texts loopingSounds() {
        Texts files;
        for (const SoundPlay& play : world->sounds.plays()) {
            if (play.loop && world->sounds.runs(play.id)) files.push_back(play.file);
        }
        return files;
    }
};

TEST_F(Questions, HaveAsManyOptionsAsFitAndNeverThoseOfTheLastOne) {
    sitDown();
    for (const auto& [options, shown] : {std::pair<Texts, int>{{}, 0},
                                         {{"Danube"}, 1},
                                         {{"Danube", "", "Po"}, 2},
                                         {{"Po", "Ebro", "Seine", "Volga", "Tiber", "Danube"}, 4}}) {
        askAndWait({.options = options});
        EXPECT_EQ(optionsShown(), shown);
        EXPECT_EQ(world->shows("Danube"), shown > 0);
        world->tap("50-50");
        tellResult({{kMe, "notanswered", ""}});
        world->run(3);
    }
}

TEST_F(Questions, KeepLongTextsInsideTheirBoxes) {
    const std::string longOption = "The one that rises in the Black Forest and reaches the sea after ten countries";
    const std::string longText =
        "Which of these rivers, on whose banks four capital cities stand and which was for centuries the frontier of "
        "an empire, flows through more countries than any other on Earth, 100% of them in Europe, before it ends in a "
        "delta that is famous for its pelicans? %s %n";
    const Texts options{longOption, "Дунай – Duna – Dunărea", "多瑙河", std::string(60, 'W')};
    sitDown({"Maximiliana-Theodora", "Åsa", "李小龍", "WWWWWWWWWW"}, {.text = longText, .options = options});
    world->savePicture("long");
    const auto isInsideItsParent = [](const std::string& text) {
        const Node& label = *sight::findText(text);
        return label.bounds().width <= label.parent()->width() && label.bounds().height <= label.parent()->height();
    };
    EXPECT_TRUE(isInsideItsParent(longText));
    for (const std::string& option : options) {
        EXPECT_TRUE(isInsideItsParent(option)) << option;
        EXPECT_GE(sight::findText(option)->bounds().y, 10) << option << " lies on the button's lower edge";
    }

    askAndWait({.text = longText, .type = "image", .link = art("clock.png")});
    EXPECT_TRUE(isInsideItsParent(longText));
    world->savePicture("long-picture");
}

TEST_F(Questions, HaveALongTopicBesideTheirNumber) {
    start();
    PlayHeader header(*mainLayer());
    header.showCounter("10/15");
    header.setTitle("HISTORY OF THE NINETEENTH AND TWENTIETH CENTURY");
    EXPECT_LT(sight::findText("HISTORY")->bounds().right(), sight::findText("10/15")->bounds().x);
}

TEST_F(Questions, RunOutWithOneMissEachAndWarnAtTheFifth) {
    sitDown({"Anna"}, {.seconds = 3});
    for (int miss = 1; miss <= 5; ++miss) {
        ASSERT_TRUE(world->waitFor(kTimeUp, 5));
        EXPECT_EQ(secondsShown(), "0");
        world->tap("Rhine");
        tellResult({{kMe, "notanswered", ""}});
        world->run(0.8f);
        EXPECT_EQ(lookOf("Danube"), "greenanswer.png");
        EXPECT_EQ(world->shows(kWarning), miss == 5);
        if (miss == 1) world->savePicture("time-out");
        ASSERT_TRUE(world->waitFor("Like", 2));
        EXPECT_EQ(world->shows("RATE THE QUESTION"), miss < 5);
        ask({.seconds = 3});
    }
    EXPECT_THAT(answersHeard(), IsEmpty());
    EXPECT_EQ(world->timesPlayed("WrongAnswer"), 0);
}

TEST_F(Questions, WarnOnlyWhileTheGameGoesOn) {
    sitDown({"Anna"}, {.seconds = 3});
    while (!world->shows(kWarning)) {
        ASSERT_TRUE(world->waitFor(kTimeUp, 5));
        world->run(0.1f);
        if (world->shows(kWarning)) break;
        tellResult({{kMe, "notanswered", ""}});
        askAndWait({.seconds = 3});
    }
    tellGameResult();
    world->run(1);
    EXPECT_FALSE(world->shows(kWarning));
}

TEST_F(Questions, ThatAreAnsweredForgiveTheMissesBefore) {
    sitDown({"Anna"}, {.seconds = 4});
    for (int number = 1; number <= 6; ++number) {
        const bool answers = number == 3;
        if (answers) world->tap("Rhine");
        ASSERT_TRUE(answers || world->waitFor(kTimeUp, 5));
        tellResult({{kMe, answers ? "false" : "notanswered", ""}});
        world->run(0.8f);
        EXPECT_FALSE(world->shows(kWarning)) << number;
        askAndWait({.seconds = 4});
    }
}

TEST_F(Questions, EndWhenAllHaveAnsweredThemAndNotOnlyTheLastOne) {
    sitDown();
    for (int number = 1; number <= 2; ++number) {
        world->tap("Rhine");
        tellAnswered(kMe);
        EXPECT_TRUE(isTicking()) << number;
        tellAnswered("Anna");
        EXPECT_FALSE(isTicking());
        askAndWait({});
    }
}

TEST_F(Questions, ThatAWatcherLetsPassCountAgainstNobody) {
    sitDown();
    const auto tellActivated = [this](const char* activate) {
        push("broadcast:activatepartyjoin",
             field("player", idOf(kMe)) + field("activate", activate) + field("player_state", "playing"));
    };
    tellActivated("false");
    askAndWait({});
    tellResult({{"Anna", "true", ""}});
    world->run(1);
    EXPECT_FALSE(world->shows(kTimeUp));

    askAndWait({});
    world->tap("Elbe");
    tellActivated("true");
    EXPECT_FALSE(world->shows("WATCHING"));
    world->tap("Rhine");
    tellResult({{kMe, "false", "Y"}});
    world->run(1);
    EXPECT_THAT(answersHeard(), ElementsAre("Rhine"));
    EXPECT_EQ(lookOf("Rhine"), "redanswer.png");
    EXPECT_FALSE(world->shows(kTimeUp));
}

TEST_F(Questions, CatchUpWithTheClockAfterAPause) {
    sitDown();
    world->step(6);
    world->run(1.1f);
    EXPECT_EQ(secondsShown(), "7");
    EXPECT_NEAR(as<ProgressNode>(sight::find("timerfiller.png"))->percentage(), 55, 8);
}

TEST_F(Questions, ThatComeEarlyAreHarmedByNothingOfTheLastOne) {
    sitDown();
    // The next question arrives while the previous one is still open (-1), or in one of the animations after its
    // result.
    for (const float secondsAfterResult : {-1.0f, 0.1f, 1.0f, 1.85f, 3.0f, 4.1f}) {
        SCOPED_TRACE(secondsAfterResult);
        world->tap("Rhine");
        if (secondsAfterResult > 0) tellResult({{kMe, "false", ""}});
        world->run(std::abs(secondsAfterResult) - 0.05f);
        askAndWait({.type = "audio"});
        world->run(1);
        EXPECT_EQ(optionsShown(), 4);
        EXPECT_TRUE(world->shows("audio_on.png"));
        EXPECT_TRUE(isTicking());
        for (const char* stale : {"Like", "Loading", "lock.png", kTimeUp}) EXPECT_FALSE(world->shows(stale)) << stale;
    }
    EXPECT_TRUE(world->waitFor(kTimeUp, 15)) << "the last one's press is not this one's";
}

TEST_F(Questions, EndByTheServersClock) {
    sitDown();
    serverAhead = 1000;
    const auto now = static_cast<long>(currentTime());
    world->house().answerOnce("getgameservertime", field("server_time", std::to_string(now + serverAhead)) +
                                                       field("client_time", std::to_string(now)));
    // After a result, the game synchronizes its clock with the server.
    tellResult({{kMe, "notanswered", ""}});
    askAndWait({});
    EXPECT_NEAR(std::stoi(secondsShown()), 13, 1);
}

TEST_F(Questions, KeepTheirTimeWhenThePhoneCorrectsItsClock) {
    sitDown();
    const std::string before = secondsShown();
    const TestClock corrected(currentTime() + 8);
    world->run(1.1f);
    EXPECT_NEAR(std::stoi(secondsShown()), std::stoi(before) - 1, 1);
}

TEST_F(Questions, EndWithTheirOwnResultAndWithNoOther) {
    struct Result {
        const char* names;
        const char* carries;
        bool ends;
    };
    sitDown();
    for (const auto& [names, carries, ends] :
         {Result{"q1", "True", false}, Result{"", "False", false}, Result{"", "TRUE", true}, Result{"", "", true}}) {
        SCOPED_TRACE(testing::Message() << "of " << names << ": " << carries);
        askAndWait({.options = {"True", "False"}, .right = "True"});
        const std::string more = field("questionid", names) + field("correctans", carries);
        tellResult({{kMe, "notanswered", "Y"}, {"Anna", "true", ""}}, "", more);
        EXPECT_EQ(countOf("fill_bg.png"), ends) << "Anna has answered it";
        const std::size_t before = answersHeard().size();
        world->tap("True");
        EXPECT_EQ(answersHeard().size() == before, ends);
        EXPECT_EQ(isTicking(), !ends);
        world->run(4);
    }
}

TEST_F(Questions, EndWithAResultThatComesInTheSameFrameAsThePlayer) {
    sitDown();
    world->house().answerOnce("joinactivetable", "");
    world->game().joining().joinActiveTable(world->game().table().currentTableId());
    world->settle();
    const std::string me = field("playerid", idOf(kMe)) + field("player_state", "playing");
    world->house().push("yarvel:iq:tableinfo", field("type", "public") + field("tablestate", "handle_answers") +
                                                   "<player>" + me + "</player>" + openQuestion());
    tellResult({{kMe, "notanswered", "Y"}});
    EXPECT_TRUE(world->waitFor("greenanswer.png", 1));
    EXPECT_FALSE(isTicking());
    world->tap("Rhine");
    EXPECT_THAT(answersHeard(), IsEmpty());
    EXPECT_TRUE(world->waitFor("Like", 3));
}

TEST_F(Questions, EndWithTheirResultAlsoWhenNoOptionIsTheRightOne) {
    sitDown();
    askAndWait({.options = {"Rhine", "Elbe"}, .right = "Danube"});
    tellResult({{kMe, "notanswered", "Y"}}, "", field("questionid", "q2") + field("correctans", "Danube"));
    EXPECT_FALSE(isTicking());
    for (const char* what : {"Rhine", "50-50"}) world->tap(what);
    EXPECT_THAT(answersHeard(), IsEmpty());
    EXPECT_THAT(heard("notifypowerupused", "id"), IsEmpty());
}

TEST_F(Questions, AreAnsweredAgainWhileTheyAreOpenWhenTheServerWasTooBusy) {
    sitDown();
    world->house().refuseOnce("answer", "busy");
    world->tap("Danube");
    world->run(1.5f);
    EXPECT_THAT(answersHeard(), ElementsAre("Danube", "Danube"));

    askAndWait({});
    world->house().refuseOnce("answer", "busy");
    world->tap("Rhine");
    tellResult({{kMe, "notanswered", "Y"}});
    world->run(3);
    EXPECT_THAT(answersHeard(), ElementsAre("Danube", "Danube", "Rhine"));

    askAndWait({});
    world->house().refuseOnce("answer", "busy");
    world->tap("Elbe");
    tellResult({{kMe, "notanswered", "YA"}}, "", field("questionid", "q2"));
    world->run(1.5f);
    EXPECT_THAT(answersHeard(), ElementsAre("Danube", "Danube", "Rhine", "Elbe", "Elbe")) << "q2 was the one before";
}

TEST_F(Questions, KeepTheirNumberAndTheirFastestPlayerThroughACutLine) {
    sitDown();
    askAndWait({});
    ASSERT_TRUE(world->shows("2/15"));
    const std::string players = "<player>" + field("playerid", idOf("Anna")) + field("playername", "Anna") +
                                field("player_state", "playing") + "</player>";
    const auto comeBackTo = [&](const char* state) {
        comeBack(state, field("maxnumofquestions", "15") + players + openQuestion());
    };
    comeBackTo("handle_answers");
    EXPECT_TRUE(world->shows("2/15"));

    tellResult({{kMe, "notanswered", "Y"}}, "Anna");
    for (const bool isItsOwn : {true, false}) {
        comeBackTo("handle_question_feedback");
        ASSERT_TRUE(world->shows("Like"));
        EXPECT_EQ(world->shows("fastest_placeholder.png"), isItsOwn);
        ask({});  // The result of this question is lost with the connection.
    }
}

TEST_F(Questions, ThatFollowEachOtherAtOnceAreShownInTurnEachWithItsOwnOptions) {
    sitDown();
    ask({.text = "Second?", .options = {"Two"}});
    ask({.text = "Third?", .options = {"Three"}});
    ask({.text = "Fourth?", .options = {"Four"}});
    ASSERT_TRUE(world->waitFor("Three", 3));
    EXPECT_TRUE(world->shows("Third?"));
    world->run(0.3f);
    world->tap("Three");
    EXPECT_THAT(heard("yarvel:iq:answer", "id"), ElementsAre("q3"));
    EXPECT_TRUE(world->waitFor("Four", 3));
}

TEST_F(Questions, AreRevealedAlthoughTheLastOneRanOutWithoutAResult) {
    sitDown({"Anna"}, {.seconds = 3});
    ASSERT_TRUE(world->waitFor(kTimeUp, 5));
    askAndWait({});
    world->tap("Danube");
    tellResult({{kMe, "true", ""}});
    EXPECT_TRUE(world->waitFor("checkmark.png", 1));
    EXPECT_TRUE(world->waitFor("Like", 3));
}

TEST_F(Questions, AreRevealedToWhoLetsThemPassAfterASurveyThatRanOut) {
    sitDown();
    askAndWait({.options = {"Fine", "Dull"}, .right = "", .extra = "survey", .seconds = 3});
    world->run(3);
    askAndWait({});
    tellResult({{kMe, "notanswered", "Y"}});
    EXPECT_TRUE(world->waitFor("greenanswer.png", 1));
    EXPECT_TRUE(world->waitFor("Like", 3));
}

TEST_F(Questions, AreStillOpenWhileTheirResultWaitsToBeShown) {
    sitDown();
    world->run(1.5f);
    ask({});
    world->run(0.7f);
    tellResult({{kMe, "false", "YARVEL"}});
    EXPECT_FALSE(world->shows("ELIMINATED"));
    world->tap("Danube");
    EXPECT_THAT(answersHeard(), ElementsAre("Danube"));
    EXPECT_TRUE(world->waitFor("ELIMINATED", 2));
}

TEST_F(Questions, AreFreeOfTheMenuWhenThePlayerStays) {
    sitDown();
    for (const char* what : {"backtolobbybtn.png", "backbutton.png", "No"}) world->tap(what);
    world->run(0.5f);
    EXPECT_FALSE(world->shows("gpsettingbg.png"));
}

TEST_F(Questions, AreNotAnsweredByTheSecondOfTwoTapsOnADialogOverThem) {
    sitDown();
    world->pressBack();
    world->run(0.5f);
    const Vec2 no = Stage::middleOf(*sight::find("No"));
    world->tapAt(no);
    world->run(0.15f);
    ASSERT_FALSE(world->shows("No"));
    world->tapAt(no);
    EXPECT_THAT(answersHeard(), IsEmpty());

    world->run(0.3f);
    world->tapAt(no);
    EXPECT_THAT(answersHeard(), SizeIs(1)) << "an option lies there";
}

TEST_F(Questions, AreNotAnsweredByAFingerThatIsDownSinceTheLastOne) {
    sitDown();
    const Vec2 option = Stage::middleOf(buttonOf("Rhine"));
    world->stage().touch(option);
    tellResult({{kMe, "notanswered", ""}});
    askAndWait({});
    world->stage().lift(option);
    world->settle();
    EXPECT_THAT(answersHeard(), IsEmpty());
    world->tapAt(option);
    EXPECT_THAT(answersHeard(), SizeIs(1));
}

TEST_F(Questions, AreJudgedWithoutRegardToCase) {
    sitDown({"Anna"}, {.right = "DANUBE", .seconds = 3});
    world->tap("Danube");
    ASSERT_TRUE(world->waitFor("checkmark.png", 5));
    EXPECT_EQ(world->timesPlayed("CorrectAnswer"), 1);
}

TEST_F(Questions, TellOptionsApartThatDifferOnlyInCapitals) {
    sitDown();
    for (const auto& [right, wrong] : {std::pair{"Co", "CO"}, {"CO", "Co"}}) {
        askAndWait({.options = {"Fe", "Co", "CO", "Cu"}, .right = right, .seconds = 4, .polled = wrong});
        world->tap("public poll");
        EXPECT_NE(buttonOf(wrong).color(), buttonOf(right).color());
        EXPECT_EQ(buttonOf(right).color(), buttonOf("Fe").color());
        world->tap(wrong);
        ASSERT_TRUE(world->waitFor("greenanswer.png", 5));
        EXPECT_EQ(lookOf(right), "greenanswer.png");
        EXPECT_EQ(lookOf(wrong), "redanswer.png");
    }
}

TEST_F(Questions, ShowNoPictureThatComesForAnEarlierOne) {
    sitDown();
    std::promise<void> release;
    WebServer web([late = pictureBytes(31, 17), timely = pictureBytes(32, 18),
                   released = release.get_future().share()](WebServer::Connection& asked) {
        if (asked.target() == "/late") released.wait();
        asked.answer(asked.target() == "/late" ? late : timely);
    });
    askAndWait({.type = "image", .link = web.url("/late")});
    askAndWait({.type = "video", .link = web.url("/timely")});
    release.set_value();
    ASSERT_TRUE(world->until([] { return showsDownload({32, 18}); }));
    EXPECT_FALSE(showsDownload({31, 17}));
}

TEST_F(Questions, HaveTheirPictureFromTheNewLineWhenItHangsOnTheOldOne) {
    sitDown();
    std::atomic<int> visits = 0;
    WebServer web([&, picture = pictureBytes(64, 36)](WebServer::Connection& asked) {
        ++visits == 1 ? asked.waitForHangUp() : asked.answer(picture);
    });
    askAndWait({.type = "image", .link = web.url("/river")});
    ASSERT_TRUE(world->until([&] { return visits == 1; }));
    world->run(5);
    comeBack("handle_answers", openQuestion());
    EXPECT_TRUE(world->until([] { return showsDownload({64, 36}); }));
}

TEST_F(Questions, KeepTheirPictureWhenAnOfferArrives) {
    sitDown();
    std::promise<void> release;
    WebServer web(
        [picture = pictureBytes(64, 36), released = release.get_future().share()](WebServer::Connection& asked) {
            released.wait();
            asked.answer(picture);
        });
    askAndWait({.type = "image", .link = web.url("/river")});
    world->house().send(practice::Surprise::Offer);
    world->settle();
    release.set_value();
    EXPECT_TRUE(world->until([] { return showsDownload({64, 36}); }));
}

TEST_F(Questions, OfATournamentFetchAPictureWhoseFileAPowerCutHasEmptied) {
    WebServer web([picture = pictureBytes(64, 36)](WebServer::Connection& asked) { asked.answer(picture); });
    sitDown();
    push("tableinfo", field("type", "tournament") + field("tablestate", "ask_question"));
    const std::string file = writableFolder() + quobi::WebManager::encodeFilename(web.url("/river"));
    ASSERT_TRUE(writeFile(file, ""));
    askAndWait({.type = "image", .link = web.url("/river")});
    EXPECT_TRUE(world->until([] { return showsDownload({64, 36}); }));
}

TEST_F(Questions, PlayNoSoundThatComesAfterTheirEnd) {
    sitDown();
    std::promise<void> release;
    WebServer web([tune = readFile("sounds/YQ_SD_UI_ButtonTap_v3.mp3"), marker = pictureBytes(32, 18),
                   released = release.get_future().share()](WebServer::Connection& asked) {
        if (asked.target() == "/late") released.wait();
        asked.answer(asked.target() == "/marker" ? marker : tune);
    });
    askAndWait({.type = "audio", .link = web.url("/late")});
    tellResult({{kMe, "notanswered", ""}});
    release.set_value();
    // Downloads are processed in their order. When this picture has arrived, the sound has arrived, too.
    roles::Downloads marker;
    bool markerCame = false;
    marker.downloadImage(web.url("/marker"), [&markerCame](const auto&) { markerCame = true; });
    ASSERT_TRUE(world->until([&] { return markerCame; }));
    EXPECT_THAT(loopingSounds(), IsEmpty());

    askAndWait({.type = "audio", .link = web.url("/timely")});
    EXPECT_TRUE(world->until([this] { return !loopingSounds().empty(); }));
}

TEST_F(Questions, PlayTheirSoundUntilTheyEndAndLeaveAMuteAlone) {
    sitDown();
    askAndWait({.text = "Which song begins like this?", .type = "audio", .link = art("tune_twinkle.mp3")});
    ASSERT_TRUE(world->until([this] { return !loopingSounds().empty(); }));
    world->savePicture("audio");
    askAndWait({});
    EXPECT_THAT(loopingSounds(), IsEmpty());

    askAndWait({.type = "audio", .link = art("tune_jingle.mp3")});
    ASSERT_TRUE(world->until([this] { return !loopingSounds().empty(); }));
    world->tap("audio_on.png");
    EXPECT_TRUE(world->shows("audio_off.png"));
    tellResult({{kMe, "notanswered", ""}});
    EXPECT_THAT(loopingSounds(), IsEmpty());
    askAndWait({});
    EXPECT_EQ(effectsVolume(), 0);
    EXPECT_FALSE(settings().getBool("MUSIC") || settings().getBool("EFFECT"));

    world->tap("backtolobbybtn.png");
    world->tap("mutebtn.png");
    EXPECT_EQ(effectsVolume(), 1);
    EXPECT_TRUE(world->shows("soundbtn.png"));
    world->tap("Budapest");
    EXPECT_FALSE(world->shows("soundbtn.png"));
}

TEST_F(Questions, AreHeardAgainInTheSecondChanceOfTheLastToAnswer) {
    sitDown();
    askAndWait({.type = "audio", .link = art("tune_twinkle.mp3")});
    ASSERT_TRUE(world->until([this] { return !loopingSounds().empty(); }));
    tellAnswered("Anna");
    world->tap("Rhine");
    tellAnswered(kMe);
    ASSERT_THAT(loopingSounds(), IsEmpty());
    world->tap("2nd chance");
    EXPECT_TRUE(world->until([this] { return !loopingSounds().empty(); }));
}

TEST_F(Questions, AreNotHeardAfterAComebackBetweenTwoOfThem) {
    sitDown();
    askAndWait({.type = "audio", .link = art("tune_twinkle.mp3")});
    ASSERT_TRUE(world->until([this] { return !loopingSounds().empty(); }));
    comeBack("ask_question");
    EXPECT_THAT(loopingSounds(), IsEmpty());
}

TEST_F(Questions, HaveMusicThatRisesSevenTimes) {
    sitDown({"Anna"}, {.seconds = 100});
    world->run(75);
    std::vector<int> hundredths;
    for (const SoundPlay& play : world->sounds.plays()) {
        if (play.pitch > 1 && play.file.find("Music") != std::string::npos)
            hundredths.push_back(std::lround(100 * play.pitch));
    }
    EXPECT_THAT(hundredths, ElementsAre(101, 102, 103, 104, 105, 106, 107, 107, 107));
}

TEST_F(Questions, GiveWayToAnAdvertisementThatIsReady) {
    sitDown();
    askAndWait({.extra = "ad"});
    EXPECT_TRUE(world->shows("Budapest")) << "no advertisement has come";
    EXPECT_FALSE(world->shows("2/15"));

    WebServer web([cover = pictureBytes(60, 30), icon = pictureBytes(28, 28, colors::yellow)](auto& asked) {
        asked.answer(asked.target() == "/cover" ? cover : icon);
    });
    quobi::FacebookAdHandler::getInstance()->signalNativeAdsReceived(quobi::FacebookNativeAd(
        false, R"({"title":"Fizzy Water","callToAction":"Try it","adChoiceLink":"https://ads.example/why",)"
               R"("coverImageUrl":")" +
                   web.url("/cover") + R"(","adChoiceUrl":")" + web.url("/icon") + "\"}"));
    ASSERT_TRUE(world->until([this] {
        return world->game().nativeAds().isAdCoverDownloadedForKey(world->game().nativeAds().nativeAdPlacement());
    }));
    askAndWait({.options = {}, .extra = "ad"});
    ASSERT_TRUE(world->until([] { return showsDownload({28, 28}); }));
    EXPECT_TRUE(world->shows("Fizzy Water"));
    world->savePicture("advertisement");

    const Node& board = *sight::find("board_9patch.png");
    world->tapAt(board.toWorld(board.at(1, 1) - Vec2{26, 26}));
    EXPECT_THAT(world->links.opened(), ElementsAre("https://ads.example/why"));
    world->tap("Try it");
    EXPECT_THAT(heard("nextround", "player_state"), ElementsAre("offline"));
}

TEST_F(Questions, AreWhollyTheAdvertisementOrWhollyTheirOwn) {
    sitDown();
    WebServer web([cover = pictureBytes(60, 30)](auto& asked) { asked.answer(cover); });
    ask({.extra = "ad"});
    quobi::FacebookAdHandler::getInstance()->signalNativeAdsReceived(quobi::FacebookNativeAd(
        false, R"({"title":"Fizzy Water","callToAction":"Try it","coverImageUrl":")" + web.url("/cover") + "\"}"));
    ASSERT_TRUE(world->until([this] {
        return world->game().nativeAds().isAdCoverDownloadedForKey(world->game().nativeAds().nativeAdPlacement());
    }));
    world->run(1);
    EXPECT_TRUE(world->shows("Budapest"));
    EXPECT_TRUE(world->shows("Danube"));
    EXPECT_FALSE(world->shows("Try it"));
}

TEST_F(Questions, ThatAreAnAdvertisementAreClickedOnlyByThePlayer) {
    sitDown();
    askAndWait({.extra = "ad"});
    WebServer web([cover = pictureBytes(60, 30)](auto& asked) { asked.answer(cover); });
    quobi::FacebookAdHandler::getInstance()->signalNativeAdsReceived(
        quobi::FacebookNativeAd(false, R"({"title":"Fizzy Water","coverImageUrl":")" + web.url("/cover") + "\"}"));
    ASSERT_TRUE(world->until([this] {
        return world->game().nativeAds().isAdCoverDownloadedForKey(world->game().nativeAds().nativeAdPlacement());
    }));
    askAndWait({.options = {}, .extra = "ad"});
    world->run(1);
    EXPECT_THAT(answersHeard(), IsEmpty()) << "its only option has no text";
}

TEST_F(Questions, OfASurveyAreOpenToAPlayerWhoIsOut) {
    sitDown();
    tellResult({{kMe, "false", "YARVEL"}});
    askAndWait({.options = {"Fine", "Dull"}, .right = "", .extra = "survey", .seconds = 4});
    world->tap("Dull");
    world->tap("2nd chance");
    EXPECT_THAT(answersHeard(), ElementsAre("Dull"));
    EXPECT_THAT(heard("notifypowerupused", "id"), IsEmpty());
    world->run(5);
    EXPECT_EQ(lookOf("Dull"), "option_9patch.png") << "an opinion is not wrong";
}

TEST_F(Questions, ComeBackFromUnderTheResultWhenTheGameGoesOn) {
    sitDown();
    tellGameResult();
    ASSERT_TRUE(scene().showsResult());
    askAndWait({.text = "Still there?"});
    EXPECT_FALSE(world->shows("Still there?"));

    scene().reSyncGame();
    world->run(1);
    EXPECT_FALSE(scene().showsResult());
    for (const char* what : {"Still there?", "GEOGRAPHY", "Danube", "emo_msg_icon.png"})
        EXPECT_TRUE(world->shows(what)) << what;
}

TEST_F(Questions, EndWithoutLeavingTheOneWhetherToQuitOverTheResult) {
    sitDown();
    world->pressBack();
    world->run(0.5f);
    ASSERT_TRUE(world->shows("want to quit?"));
    tellGameResult();
    world->run(0.5f);
    EXPECT_FALSE(world->shows("want to quit?"));
}

TEST_F(Questions, GiveWayToTheLobbyWhenTheNextGameIsAnnounced) {
    sitDown();
    tellGameResult();
    push("broadcast:gameinfo", "");
    EXPECT_TRUE(world->runUntil([this] { return world->game().screen().runningLobby() != nullptr; }, 5));
}

TEST_F(Questions, ShowTheTablesThemeAndTellItsSponsor) {
    WebServer web([sky = pictureBytes(33, 21, {60, 40, 120})](WebServer::Connection& asked) { asked.answer(sky); });
    start({.shape = {.robots = 0}, .config = {{"brand_impressions_url", web.url("/seen?")}}});
    join("public");
    push("tableinfo", field("type", "public") + field("tablestate", "ask_question") + field("bg_url", web.url("/sky")));
    world->game().navigation().showGamePlayScene();
    ASSERT_TRUE(world->until([] { return showsDownload({33, 21}); }));
    world->run(1);
    world->savePicture("theme");
    ask({});
    const auto isTold = testing::Contains(testing::EndsWith("&page_title=backGroundTheme"));
    EXPECT_TRUE(world->until([&] { return testing::Value(web.targets(), isTold); }))
        << testing::PrintToString(web.targets());
}

TEST_F(Questions, StandBeforeTheTablesOwnHousesAndClouds) {
    WebServer web([near = pictureBytes(640, 250, {90, 40, 40}), far = pictureBytes(640, 330, {150, 110, 90}),
                   clouds = pictureBytes(700, 120, {255, 190, 230})](WebServer::Connection& asked) {
        asked.answer(asked.target() == "/near" ? near : asked.target() == "/far" ? far : clouds);
    });
    start({.shape = {.robots = 0},
           .config = {{"brand_impressions_url", web.url("/seen?")},
                      {"tournaments_cloud_image_url", web.url("/clouds")}}});
    ASSERT_TRUE(world->until(
        [&] { return world->game().tournamentContent().tournamentAssetReady(web.url("/clouds")) == true; }));
    join("public");
    push("tableinfo", field("type", "public") + field("tablestate", "ask_question") +
                          field("housing1_url", web.url("/near")) + field("housing2_url", web.url("/far")) +
                          field("theme_cloud_url", web.url("/clouds")));
    for (const Size pixels : {Size{640, 250}, Size{640, 330}, Size{700, 120}}) {
        ASSERT_TRUE(world->until([pixels] { return showsDownload(pixels); }));
    }
    const Node& clouds = *sight::findNode<DriftingClouds>();
    const float before = clouds.x();
    world->run(3);
    EXPECT_LT(clouds.x(), before);
    world->savePicture("houses-and-clouds");
    ask({});
    EXPECT_TRUE(world->until([&] { return web.targets().back().ends_with("&page_title=cloudsTheme"); }));
}

TEST_F(Questions, PlayTheirVideoOnceAndOnlyWhenItIsHere) {
    WebServer web([still = pictureBytes(64, 36)](WebServer::Connection& asked) { asked.answer(still); });
    sitDown();
    const Question film{.type = "video", .link = web.url("/still"), .video = web.url("/film")};
    const auto fetchAhead = [&] {
        tell(QuestionURLStruct{.links = {{.url = film.link, .videoUrl = film.video, .type = "video"}}});
        ASSERT_TRUE(world->until([&] { return world->game().questionMedia().findVideoInMapAndStauts(film.video); }));
    };
    // The video player removes a video after it was played.
    const auto waitsToBePlayed = [&] { return quobi::QuobiVideoAdsHandler::getInstance()->isAdLoaded(film.video); };

    askAndWait(film);
    EXPECT_TRUE(world->until([] { return showsDownload({64, 36}); }));
    world->savePicture("video");
    fetchAhead();
    ASSERT_TRUE(waitsToBePlayed());
    askAndWait(film);
    EXPECT_FALSE(waitsToBePlayed());
    fetchAhead();
    askAndWait(film);
    EXPECT_TRUE(waitsToBePlayed());
}

TEST_F(Questions, OfATournamentGiveWayToTheLeadersAlsoWhenTheirResultComesLate) {
    for (const char* right : {"Danube", "Ganges"}) {
        SCOPED_TRACE(right + std::string(right == std::string("Danube") ? "" : " is no option"));
        start({.shape = {.robots = 0}});
        join("public");
        push("tableinfo", field("type", "tournament") + field("tablestate", "wait_for_players"));
        ask({.right = right, .seconds = 4});
        world->game().navigation().showGamePlayScene();
        world->run(8);
        ASSERT_FALSE(world->shows("PLAYER NAME"));
        push("broadcast:tourroundresult", field("correctans", right));
        world->run(1);
        EXPECT_TRUE(world->shows("PLAYER NAME"));
        EXPECT_EQ(optionsShown(), 0);
    }
}

TEST_F(Questions, OfATournamentShowItsSponsorFromTheSecondListOn) {
    WebServer web([logo = pictureBytes(300, 100)](WebServer::Connection& asked) { asked.answer(logo); });
    start({.shape = {.kinds = {"text"}}, .config = {{"brand_impressions_url", web.url("/seen?")}}});
    join("tournament", "open");
    enterGame();
    world->tap(question().right);
    ASSERT_TRUE(world->waitFor("PLAYER NAME"));
    const std::string list = "<mini_leaderboard>" + field("title1", "a&b") +
                             field("title_image_url", web.url("/logo")) + "</mini_leaderboard>";
    push("broadcast:tourroundresult", list);
    ASSERT_TRUE(world->until([&] { return quobi::WebManager::getInstance()->isFileExist(web.url("/logo")); }));
    world->settle();
    EXPECT_FALSE(showsDownload({300, 100}));

    push("broadcast:tourroundresult", list);
    ASSERT_TRUE(world->until([] { return showsDownload({300, 100}); }));
    world->savePicture("sponsor");
    EXPECT_TRUE(world->until([&] { return web.targets().back().ends_with("&page_title=miniLeaderBoard_a%26b"); }));
    EXPECT_THAT(web.targets().back(), testing::HasSubstr("userid=" + idOf(kMe)));
}

TEST_F(Questions, MayBeSharedUntilOneMayNot) {
    start();
    const PlayLayout layout(visibleSize(), 0);
    FeedbackPanel panel(*mainLayer(), layout);
    int shares = 0;
    panel.shared = [&shares] { ++shares; };
    panel.show(true);
    world->savePicture("share");
    world->tap("Share");
    world->tap("Share");
    EXPECT_EQ(shares, 1);

    panel.show(false);
    panel.show(true);
    EXPECT_FALSE(world->shows("Share"));
    EXPECT_EQ(buttonOf("Like").x(), layout.centreX());
}

class PowerUps : public Questions {};

TEST_F(PowerUps, FiftyFiftyAndThePollHelpOnceAndAreToldToTheTable) {
    sitDown({"Anna"}, {.right = "DANUBE"});
    for (const char* name : {"2nd chance", "50-50", "50-50"}) world->tap(name);
    world->run(0.3f);
    world->savePicture("fifty-fifty");
    int dimmed = 0;
    for (const char* wrong : {"Rhine", "Vistula", "Elbe"}) dimmed += sight::findText(wrong)->opacity() < 255;
    EXPECT_EQ(dimmed, 2);
    EXPECT_EQ(sight::findText("Danube")->opacity(), 255);

    // A power-up that is tapped before the options are shown takes effect when they appear.
    ask({});
    world->run(0.25f);
    world->tap("public poll");
    world->run(1);
    EXPECT_NE(buttonOf("Danube").color(), buttonOf("Rhine").color());
    world->savePicture("poll");
    EXPECT_THAT(heard("notifypowerupused", "id"), ElementsAre("50-50", "public poll"));
    EXPECT_THAT(heard("message", "body"), ElementsAre("//50-50", "//public poll"));
    EXPECT_EQ(std::ranges::count(world->texts(), "2"), 2) << "of three each";
}

TEST_F(PowerUps, ThatTheTableRefusesAreNotCountedOff) {
    sitDown({"Anna"});
    world->house().refuseOnce("notifypowerupused", "busy");
    world->tap("50-50");
    EXPECT_EQ(std::ranges::count(world->texts(), "2"), 0);
    ask({});
    world->run(1);
    world->tap("50-50");
    EXPECT_EQ(std::ranges::count(world->texts(), "2"), 1);
}

TEST_F(PowerUps, HelpOnceAlsoWithAQuestionThatIsShownAgain) {
    const auto comeBackToQuestion = [this] {
        std::string stock = "<player>" + field("playerid", idOf(kMe)) + field("player_state", "playing") + "</player>";
        for (const char* name : {"50-50", "public poll"}) {
            stock += "<powerup>" + field("id", name) + field("enable", "true") + field("count", "3") + "</powerup>";
        }
        comeBack("handle_answers", stock + openQuestion());
    };
    const auto dimmed = [] {
        Texts texts{"Rhine", "Danube", "Vistula", "Elbe"};
        std::erase_if(texts, [](const std::string& text) { return sight::findText(text)->opacity() == 255; });
        return texts;
    };
    sitDown({"Anna"});
    world->tap("50-50");
    const Texts ruledOut = dimmed();
    comeBackToQuestion();
    world->run(1);
    world->tap("50-50");
    EXPECT_EQ(dimmed(), ruledOut);

    ask({});
    world->run(0.25f);
    world->tap("public poll");
    comeBackToQuestion();  // before the options are shown
    world->run(1);
    EXPECT_NE(buttonOf("Danube").color(), buttonOf("Rhine").color());
    world->tap("public poll");
    EXPECT_THAT(heard("notifypowerupused", "id"), ElementsAre("50-50", "public poll"));
}

TEST_F(PowerUps, ThePollIsSpentOnlyWhereItTellsSomething) {
    sitDown({"Anna"}, {.polled = ""});
    world->tap("public poll");
    askAndWait({.polled = "Nile"});
    world->tap("public poll");
    EXPECT_THAT(heard("notifypowerupused", "id"), IsEmpty());

    askAndWait({.polled = "DANUBE"});
    world->tap("public poll");
    EXPECT_THAT(heard("notifypowerupused", "id"), ElementsAre("public poll"));
    EXPECT_NE(buttonOf("Danube").color(), buttonOf("Rhine").color());
}

TEST_F(PowerUps, ThePollsOptionIsShownHoweverManyThereAre) {
    sitDown();
    world->house().setPowerUps("public poll", 9);
    for (const char* polled : {"Po", "Ebro", "Seine", "Volga", "Tiber"}) {
        askAndWait({.options = {"Po", "Ebro", "Seine", "Volga", "Tiber", "Danube"}, .polled = polled});
        ASSERT_TRUE(world->shows(polled));
        ASSERT_TRUE(world->shows("Danube"));
        world->tap("public poll");
        EXPECT_NE(buttonOf(polled).color(), buttonOf("Danube").color());
    }
}

TEST_F(PowerUps, ThatAreBoughtDuringAGameAreOnTheBarAtOnce) {
    sitDown();
    world->tap("50-50");
    const auto own = [this](const char* amount) {
        push("powerupupdate", "<powerup>" + field("name", "50-50") + field("amount", amount) + "</powerup>");
    };
    own("12");
    EXPECT_TRUE(world->shows("12"));
    world->tap("50-50");
    EXPECT_THAT(heard("notifypowerupused", "id"), ElementsAre("50-50")) << "once for each question";
}

TEST_F(PowerUps, AreNotOfferedToSomebodyWhoComesBackBetweenTwoQuestions) {
    sitDown();
    comeBack("ask_question",
             "<powerup>" + field("id", "50-50") + field("enable", "true") + field("count", "3") + "</powerup>");
    ASSERT_TRUE(world->shows("Loading"));
    world->savePicture("back-between");
    EXPECT_FALSE(world->shows("50-50"));
    seat(kMe);
    askAndWait({});
    EXPECT_TRUE(world->shows("50-50"));
}

TEST_F(PowerUps, TheSecondChanceKeepsTheClockGoingForAnotherAnswer) {
    sitDown();
    world->tap("Rhine");
    tellAnswered(kMe);
    world->tap("2nd chance");
    tellAnswered("Anna");
    EXPECT_TRUE(isTicking());
    world->savePicture("second-chance");
    world->tap("Danube");
    tellAnswered(kMe);
    EXPECT_FALSE(isTicking());
    EXPECT_THAT(answersHeard(), ElementsAre("Rhine", "Danube"));

    tellResult({{kMe, "true", ""}});
    world->run(1);
    world->savePicture("second-chance-revealed");
    for (const char* other : {"Rhine", "Elbe"}) EXPECT_EQ(lookOf(other), "otheranswer.png") << "to be read on";
}

TEST_F(PowerUps, WhatTheSecondChanceHasTakenBackMayBePressedAgain) {
    sitDown();
    for (const char* what : {"Rhine", "2nd chance", "Rhine"}) world->tap(what);
    EXPECT_THAT(answersHeard(), ElementsAre("Rhine", "Rhine"));
}

TEST_F(PowerUps, TheSecondChanceOfTheLastToAnswerStartsTheClockAgain) {
    sitDown();
    const auto answerLast = [this] {
        tellAnswered("Anna");
        world->tap("Rhine");
        tellAnswered(kMe);
        ASSERT_FALSE(isTicking());
        world->tap("2nd chance");
        EXPECT_TRUE(isTicking());
    };
    answerLast();
    EXPECT_EQ(secondsShown(), "12");
    world->savePicture("second-chance-of-the-last");
    world->tap("Danube");
    EXPECT_THAT(answersHeard(), ElementsAre("Rhine", "Danube"));

    askAndWait({.seconds = 7});
    answerLast();
    EXPECT_TRUE(world->waitFor(kTimeUp, 5));
    EXPECT_FALSE(isTicking());
}

TEST_F(PowerUps, EndWithTheRound) {
    sitDown();
    tellResult({{kMe, "notanswered", ""}});
    for (const char* name : {"50-50", "public poll"}) world->tap(name);
    EXPECT_THAT(heard("notifypowerupused", "id"), IsEmpty());
}

TEST_F(PowerUps, AreNotSpentByAPlayerWhomTheLastQuestionsLateResultPutsOut) {
    for (const bool hasAnswered : {false, true}) {
        sitDown();
        askAndWait({});
        if (hasAnswered) world->tap("Rhine");
        const Texts answers = answersHeard();
        tellResult({{kMe, "false", "YARVEL"}}, "", field("questionid", "q1"));
        for (const char* what : {"50-50", "2nd chance", "Danube"}) world->tap(what);
        EXPECT_THAT(heard("notifypowerupused", "id"), IsEmpty());
        EXPECT_EQ(answersHeard(), answers);
    }
}

TEST_F(PowerUps, TheSecondChanceTakesBackAnAnswerThatTheServerHasYetToTake) {
    sitDown();
    world->house().refuseOnce("answer", "busy");
    world->tap("Rhine");
    world->tap("2nd chance");
    world->run(1.5f);
    world->tap("Danube");
    EXPECT_THAT(answersHeard(), ElementsAre("Rhine", "Danube")) << "the table takes one answer after it";
}

TEST_F(PowerUps, AnotherPlayersSecondAnswerDoesNotEndTheQuestion) {
    sitDown();
    tellAnswered("Anna");
    tellAnswered("Anna");
    world->tap("Danube");
    EXPECT_THAT(answersHeard(), ElementsAre("Danube"));
}

TEST_F(PowerUps, TheSecondChanceOutlastsNeitherTheResultNorTheTime) {
    sitDown();
    world->tap("Rhine");
    world->tap("2nd chance");
    tellResult({{kMe, "false", "Y"}});
    EXPECT_FALSE(isTicking());
    EXPECT_EQ(lookOf("Danube"), "greenanswer.png") << "the first answer counts, and is judged";
    EXPECT_TRUE(world->waitFor("RATE THE QUESTION", 2));

    askAndWait({.seconds = 4});
    world->tap("Rhine");
    ASSERT_TRUE(world->waitFor("greenanswer.png", 5));
    world->tap("2nd chance");
    world->tap("Danube");
    EXPECT_THAT(answersHeard(), ElementsAre("Rhine", "Rhine"));
    EXPECT_FALSE(isTicking());
}

}  // namespace
