/*
 * Runs the game against a practice game server and a small web server, and checks which files are
 * downloaded, stored, unpacked, reported or deleted. A test puts files into a map that the web
 * server answers from, starts downloads with a push, a configuration or a direct call, and waits
 * until the cache has no requested URLs left. It then compares the targets the web server saw, the
 * files on disk, the stanzas the game server received and the calls to the screens. The map is
 * shared with the handler of the web server, so a mutex guards it. A second mutex holds back
 * responses, which lets a test change the table, the scene or the network while downloads are
 * pending.
 */
#include <filesystem>
#include <map>
#include <mutex>

#include "controller/base/current_table.h"
#include "controller/base/downloads.h"
#include "controller/base/own_player.h"
#include "controller/content/fact_and_legend_files.h"
#include "controller/content/native_ads.h"
#include "controller/content/player_pictures.h"
#include "controller/content/question_media.h"
#include "controller/content/tournament_content.h"
#include "controller/controller_test.h"
#include "controller/economy/admin_messages.h"
#include "controller/entry/config_loader.h"
#include "controller/overlays/panels.h"
#include "controller/social/chat.h"
#include "controller/spare/avatars.h"
#include "engine/device/device_clock.h"
#include "engine/device/files.h"
#include "engine/pictures/sprite.h"
#include "platform/web/web_manager.h"
#include "protocol/account/content.h"
#include "protocol/social/players.h"
#include "sdk/facebook_ad_handler.h"
#include "sdk/quobi_video_ads_handler.h"
#include "session/friend.h"
#include "session/session_pushes.h"
#include "support/web_server.h"
#include "support/zip_archive.h"
#include "table/yarvel_game.h"

using testing::ElementsAre;
using testing::EndsWith;
using testing::IsEmpty;

namespace {

class ContentTest : public ControllerTest {
protected:
    explicit ContentTest(GameWorld::Options options = {}) : ControllerTest(std::move(options)) {}

    // Finishes the login and the downloads it causes before the test body runs. The recorded
    // screen calls are cleared last, so wasCalled() sees just what the test itself causes.
    void SetUp() override {
        world.start();
        waitForDownloads();
        screens().clearRecords();
    }

    // Adds a file to the web server and returns its URL.
    std::string addServerFile(const std::string& path, const std::string& body) {
        // The handler of the web server reads the same map. Adding a path a second time replaces
        // the body and returns the same URL, which is how tests imitate a file that changes on the
        // server.
        const std::lock_guard lock(mutex_);
        files_[path] = body;
        return web.url(path);
    }
    // The first processing lets queued work issue its requests; without it the list of URLs could
    // still be empty and the wait would end too early. The second lets the callbacks of finished
    // downloads run. Release downloadBlocker before calling this if a response is pending, or the
    // wait cannot succeed. A failed ASSERT leaves just this helper, and the test goes on.
    void waitForDownloads() {
        world.processUntilIdle();
        ASSERT_TRUE(world.waitUntil([] { return cache().getAllRequestedUrls().empty(); }));
        world.processUntilIdle();
    }
    static quobi::WebManager& cache() { return *quobi::WebManager::getInstance(); }
    static std::string pathOf(const std::string& name) { return engine::writableFolder() + name; }
    static std::string readCachedFile(const std::string& url) {
        return engine::readFile(cache().getCompleteFileName(url));
    }

    // Returns a picture file. Tests distinguish pictures by their width.
    static std::string makePictureFile(int width) {
        // The picture is one pixel high, so after undistorted scaling its height is the shown
        // width divided by the pixel width. The same draft file is overwritten by each call; the
        // returned bytes are what a test keeps.
        EXPECT_TRUE(engine::Image(width, 1).save(pathOf("draft.png")));
        return engine::readFile(pathOf("draft.png"));
    }
    // The sprite is held while the world processes its work, so a picture that is set after
    // getSpriteForId() returns is already visible to the caller.
    engine::Ref<engine::Sprite> playerPictureOf(const std::string& id) {
        auto sprite = game().playerPictures().getSpriteForId(id);
        world.processUntilIdle();
        return sprite;
    }
    static int widthOf(const engine::Ref<engine::Sprite>& sprite) {
        // A sprite without a texture counts as width 0, which matches no picture of a test, so a
        // missing picture shows up as a failed comparison and not as a null access.
        return sprite->texture() ? sprite->texture()->image().width() : 0;
    }

    // Adds the content of a tournament to the web server: a descriptor, and an archive in two parts. The archive
    // contains one asset with the URL assetUrlOf(id).
    ContentInfo makeTournamentContent(const std::string& id, const std::string& moreAssets = "") {
        // Both tournaments of a test write the same draft.zip, so the archive is read back at once
        // and kept as a string.
        writeZip(pathOf("draft.zip"), {{"pack/flag.png", "flag of " + id}});
        const std::string archive = engine::readFile(pathOf("draft.zip"));
        // Part one holds bytes 0 to 49 and part two the rest, so neither is a complete archive. A
        // zip file with one entry is longer than 50 bytes, hence substr(50) is valid. The empty
        // string, the number 7 and the text after the closing brace are there to be passed over by
        // the game. A non-empty moreAssets must end with a comma, because the asset URL follows it
        // directly.
        const std::string descriptor = R"({"tournament_id": ")" + id + R"(", "download_urls": [")" +
                                       addServerFile("/" + id + ".1", archive.substr(0, 50)) + R"(", "", 7, ")" +
                                       addServerFile("/" + id + ".2", archive.substr(50)) + R"("], "assets_url": [)" +
                                       moreAssets + '"' + assetUrlOf(id) + R"("]} and some more)";
        return {.url = addServerFile("/" + id + ".json", descriptor), .tid = id};
    }
    static std::string assetUrlOf(const std::string& id) { return "https://content.test/" + id + "/flag.png"; }

    // Returns the ids in the order in which the server received them and keeps repeated ones, so a
    // comparison with ElementsAre also detects a wrong order or a double report.
    std::vector<std::string> reportedQuestions() {
        std::vector<std::string> ids;
        for (const auto& report : gameServer().receivedStanzas("questionmediadownloaded")) {
            ids.push_back(report["query"]["questionid"].text);
        }
        return ids;
    }

    std::mutex downloadBlocker;  // The web server sends no file while the test holds this mutex.

private:
    // Guards files_, which the test writes and the handler of the web server reads.
    std::mutex mutex_;
    std::map<std::string, std::string> files_;

protected:
    // The handler uses both mutexes and the map, so this member is declared after them: it is
    // constructed last and destroyed first. Taking both mutexes with one scoped_lock cannot
    // deadlock with a test that holds downloadBlocker and calls addServerFile(). The file is
    // looked up after the blocker is released, so the body sent is the one stored at that moment.
    // Unknown targets get an empty 404 response.
    WebServer web{[this](WebServer::Connection& connection) {
        const std::scoped_lock lock(downloadBlocker, mutex_);
        const auto file = files_.find(connection.target());
        file == files_.end() ? connection.respond("", "404 Not Found") : connection.respond(file->second);
    }};
};

using PlayerPictures = ContentTest;
using Downloads = ContentTest;
using FactAndLegendFiles = ContentTest;
using TournamentContent = ContentTest;
using QuestionMedia = ContentTest;
using NativeAds = ContentTest;

TEST_F(PlayerPictures, ScalesAStoredPictureToTheIconWithoutDistortion) {
    const engine::Size iconSize = roles::getYarvelPlayerAvatarImageForId(game().playerPictures(), "")->contentSize();
    int width = 10;
    // The widths 11, 12 and 13 tell which write a sprite shows: first the jpeg, then a png beside
    // it, then the same png with new bytes. The last round would fail if a picture were reused
    // just because its path is unchanged.
    for (const char* file : {"anna.jpeg", "anna.png", "anna.png"}) {
        ASSERT_TRUE(engine::writeFile(pathOf(file), makePictureFile(++width)));
        // The clock of the file system may not have advanced since the previous file.
        std::filesystem::last_write_time(pathOf(file), std::filesystem::file_time_type(std::chrono::seconds(width)));
        const auto sprite = playerPictureOf("anna@other.test");
        EXPECT_EQ(widthOf(sprite), width) << file;
        EXPECT_EQ(sprite->contentSize().width, iconSize.width);
        // For the first picture, 11 pixels wide and 1 high, the expected height is the icon width
        // divided by 11.
        EXPECT_FLOAT_EQ(sprite->contentSize().height, iconSize.width / static_cast<float>(width))
            << "the picture must not be distorted";
    }
    EXPECT_EQ(requestCount("getimageurl"), 0u);
    // A name with a path in it yields no image, although "./anna" and "anna" lead to the same
    // stored files.
    EXPECT_FALSE(game().playerPictures().getAvatarImageFromCacheWithName("./anna"));
}

TEST_F(PlayerPictures, RequestsANewPictureWhenTheStoredFileIsInvalid) {
    // These bytes cannot be decoded as a picture, so the file must be treated like a missing one:
    // the sprite shows the default icon and a single request for a picture URL goes out.
    ASSERT_TRUE(engine::writeFile(pathOf("anna.png"), "no picture"));
    EXPECT_EQ(playerPictureOf("anna@other.test")->pictureName(), "defaultplayericon.png");
    EXPECT_EQ(requestCount("getimageurl"), 1u);
}

TEST_F(PlayerPictures, SavedPictureNeedsAnUpdateOnlyAfterItExpires) {
    roles::saveImageInCache(engine::Image(9, 1), "anna");
    // This name leads out of the writable folder, so nothing may be written for it.
    roles::saveImageInCache(engine::Image(9, 1), "../ben");
    EXPECT_EQ(widthOf(playerPictureOf("anna@other.test")), 9);
    EXPECT_FALSE(engine::fileExists(pathOf("../ben.png")));

    // Saving a picture does not by itself make it count as current; a time in the future under the
    // player's key does. Removing the picture must end that period early, which the last check
    // shows, as the 60 seconds have not passed by then.
    EXPECT_TRUE(roles::isAvatarUpdationNeededFor("anna"));
    settings().setDouble("anna_update_time_key", engine::unixTime() + 60);
    EXPECT_FALSE(roles::isAvatarUpdationNeededFor("anna"));
    game().playerPictures().removePlayerAvatarImageForFbId("anna");
    EXPECT_TRUE(roles::isAvatarUpdationNeededFor("anna"));
}

TEST_F(PlayerPictures, RequestsAMissingPictureFromTheServer) {
    // The login may have requested cards already, so the test compares with the count before its
    // own request.
    const std::size_t cards = requestCount("vcards");
    game().playerPictures().getSpriteForId("robby@bot.other.test");
    world.processUntilIdle();
    EXPECT_EQ(requestCount("vcards"), cards + 1);
    EXPECT_EQ(requestCount("getimageurl"), 0u);
    // The two ids take different ways. The bot's id leads to a card request and to no
    // "getimageurl", while this one asks for a picture URL with the part before the '@' as fb_id.
    game().playerPictures().getSpriteForId("anna@other.test");
    world.processUntilIdle();
    EXPECT_EQ(gameServer().receivedStanzas("getimageurl").at(0)["query"]["fb_id"].text, "anna");
}

TEST_F(PlayerPictures, RequestsTheVCardOfAPlayerWithoutAPictureOnlyOnce) {
    const auto requestedVCardCount = [this](const std::string& id) {
        const std::size_t before = requestCount("vcards");
        game().playerPictures().getSpriteForId(id);
        world.processUntilIdle();
        return requestCount("vcards") - before;
    };
    // The card has an id and a nickname but no picture. The game has to remember this answer,
    // otherwise each new sprite would request the same card again. Removing the player's picture
    // must also forget that answer.
    gameServer().answerOnce("vcards", "<fb_id>faceless</fb_id><NICKNAME>Faceless</NICKNAME>");
    EXPECT_EQ(requestedVCardCount("faceless@guest.other.test"), 1u);
    EXPECT_EQ(requestedVCardCount("faceless@guest.other.test"), 0u);
    game().playerPictures().removePlayerAvatarImageForFbId("faceless");
    EXPECT_EQ(requestedVCardCount("faceless@guest.other.test"), 1u) << "the player may have a new picture";
}

TEST_F(PlayerPictures, RepeatsAnUnansweredPictureRequestAfterALostConnection) {
    // The empty handler swallows the request, so the game keeps waiting for a reply that does not
    // come.
    gameServer().interceptOnce("vcards", [](practice::ClientConnection&, const practice::Element&) {});
    game().playerPictures().getSpriteForId("robby@bot.other.test");
    world.processUntilIdle();
    const std::size_t logins = requestCount("activetable");
    gameServer().disconnect();
    // A new "activetable" request shows that the game has logged in again. The cards are counted
    // after that, so requests made by the login itself are not mistaken for the repeated one.
    ASSERT_TRUE(world.runUntil([&] { return requestCount("activetable") > logins; }));
    world.processUntilIdle();
    const std::size_t cards = requestCount("vcards");
    game().playerPictures().getSpriteForId("robby@bot.other.test");
    world.processUntilIdle();
    EXPECT_EQ(requestCount("vcards"), cards + 1);
}

TEST_F(PlayerPictures, NewPictureUrlUpdatesTheTableAndAllOpenPanels) {
    joinPublicTable();
    // The last player in the list serves as the other player, so the test waits until the table
    // has more than one.
    ASSERT_TRUE(world.runUntil([this] { return game().table().currentGame()->getPlayers().size() > 1; }));
    const std::string player = game().table().currentGame()->getPlayers().back()->playerId;
    const std::string url = addServerFile("/face", makePictureFile(21));
    game().adminMessages().showAlertLayer();
    game().panels().showInviteLayer();
    // The answer is queued before the request is made, because the server uses it for the next
    // "getimageurl" it receives.
    const auto askFor = [&](const std::string& id) {
        gameServer().answerOnce("getimageurl", "<image>" + url + "</image><fb_id>" + id + "</fb_id>");
        game().playerPictures().getImageURLForID(id);
        world.processUntilIdle();
    };
    askFor(player);
    // One answer must reach the lobby, the invite layer and the alert layer. Both layers were
    // opened before the request, since the updates concern open panels. Note that the order of URL
    // and player differs between the calls.
    for (const std::string& call :
         {"lobby.updateParallaxPageView(" + player + ", , " + url + ")",
          "Invite.updateInvitePageView(" + player + ", " + url + ")",
          "Alerts.updatePicURL(" + url + ", " + player + ")", "lobby.updateAvatarForID(" + player + ")"}) {
        EXPECT_TRUE(screens().wasCalled(call)) << call;
    }
    world.processUntilIdle();
    const std::string fromTheRobotsCard = pathOf(player.substr(0, player.find('@')) + ".jpg");
    std::filesystem::remove(fromTheRobotsCard);  // The game would prefer this file.
    const auto sprite = game().playerPictures().getSpriteForId(player);
    waitForDownloads();
    EXPECT_EQ(widthOf(sprite), 21);

    // The user's own id takes the same way through the server, but the URL must also end up in the
    // user's own data.
    askFor(game().me().myBareJid());
    EXPECT_EQ(game().me().getMineInfo()->getImageLink(), url);
}

// A player meets thousands of other players, so their files must not stay on the device.
TEST_F(PlayerPictures, DeletesStoredPicturesOfPlayersWhoAreNotFriendsAfterAGame) {
    // Stored pictures are named after the part of the id before the '@', without the domain.
    const auto isStored = [](const std::string& node) { return engine::fileExists(pathOf(node + ".jpg")); };
    // Makes "pixel" a friend. Both this picture and that of the stranger are on the device before
    // the game is cleared, so the friends list is what decides which one stays.
    world.session().SignalFriendsList({{.fb_id = "pixel", .jabber_id = "pixel@bot.quiz.example"}}, true);
    game().playerPictures().getSpriteForId("pixel@bot.quiz.example");
    joinPublicTable();
    ASSERT_TRUE(world.runUntil([this] { return game().table().currentGame()->getPlayers().size() > 1; }));
    const std::string player = game().table().currentGame()->getPlayers().back()->playerId;
    const std::string stranger = player.substr(0, player.find('@'));
    // Leaving the seat alone must not delete the picture; clearing the game at the end does.
    gameServer().push("yarvel:iq:updateseat", "<leave>" + player + "</leave>");
    world.processUntilIdle();
    EXPECT_TRUE(isStored(stranger)) << "the result may still show this picture";

    game().table().clearCurrentGame();
    EXPECT_FALSE(isStored(stranger));
    EXPECT_TRUE(isStored("pixel")) << "pictures of friends are kept";
    // The stored time has to go together with the file. The fallback "none" comes back when no
    // value exists for the key.
    EXPECT_EQ(settings().getText(stranger + keys::kPictureTimeSuffix, "none"), "none");
}

TEST_F(Downloads, ReleaseUnusedTexturesWhenAPictureIsDownloaded) {
    ASSERT_TRUE(engine::writeFile(pathOf("anna.jpg"), makePictureFile(11)));
    // The temporary sprite is gone after this statement, so no sprite of the test uses the texture
    // any more. The weak reference does not keep it alive either. That it still exists on the next
    // line shows that the game holds it for reuse, until a finished picture download releases it.
    const engine::Weak<engine::Texture> anna = playerPictureOf("anna@guest.other.test")->texture();
    ASSERT_TRUE(anna);
    game().tournamentContent().downloadTournamentAssets({addServerFile("/good", makePictureFile(4))});
    waitForDownloads();
    EXPECT_FALSE(anna);
}

TEST_F(PlayerPictures, ReleasesASpriteWhenItsPictureDownloadEnds) {
    auto sprite = engine::create<engine::Sprite>();
    // An empty URL starts no download, so the reference to the sprite must be given up at once. A
    // running download holds a second reference, and cancelling has to drop it as well, or the
    // sprite would never be freed.
    game().playerPictures().updateAvatarWithDownloadedImage("", sprite);
    EXPECT_TRUE(sprite->hasSingleReference()) << "the download was rejected";
    game().playerPictures().updateAvatarWithDownloadedImage(addServerFile("/face", makePictureFile(5)), sprite);
    EXPECT_FALSE(sprite->hasSingleReference());
    cache().cancelAll();
    EXPECT_TRUE(sprite->hasSingleReference()) << "the download was cancelled";
}

TEST_F(PlayerPictures, UsesThePlayersOwnFacebookIdForTheirPictureUrl) {
    EXPECT_THAT(game().playerPictures().getFacebookURLForID("fb_12@quiz.test"),
                EndsWith("/12/picture?width=70&height=70"));
    EXPECT_EQ(game().playerPictures().getFbImageLinkForMainPlayer(), "");
    settings().setText(keys::kFacebookUserId, "34");
    // The call asks for player 12 again, but the link of the main player must come from the stored
    // id 34. Before that id is stored, the link is empty.
    game().playerPictures().getFacebookURLForID("fb_12@quiz.test");
    EXPECT_THAT(game().playerPictures().getFbImageLinkForMainPlayer(), EndsWith("/34/picture?width=70&height=70"));
}

class FirstLaunch : public ContentTest {
protected:
    // The world is not started here, because the test must first prepare the answer to the
    // configuration request that the login sends.
    void SetUp() override {}
};

TEST_F(FirstLaunch, ContinuesDownloadsAfterTheSplashScreenCloses) {
    std::string fields = "<interestingfact>" + addServerFile("/facts", "a fact") + "</interestingfact><legend>" +
                         addServerFile("/legends", "Ada::link::Counted") + "</legend>";
    const ContentInfo cup = makeTournamentContent("cup");
    fields += "<tournaments_enrolled><tid>cup</tid><media_link>" + cup.url + "</media_link></tournaments_enrolled>";
    gameServer().answerOnce("getgameconfig", fields);
    // With all files held back, start() returns while the downloads named by the configuration are
    // still pending. They must complete after the release, up to the unpacked asset of the
    // tournament.
    std::unique_lock slow(downloadBlocker);
    world.start();
    slow.unlock();
    EXPECT_TRUE(world.waitUntil([] { return cache().isFileExist(assetUrlOf("cup")); }));
    EXPECT_EQ(engine::readFile(pathOf(keys::kFactsFile)), "a fact");
    EXPECT_EQ(game().factAndLegendFiles().getLegendInfoFor("Ada").details, "Counted");
}

TEST_F(FactAndLegendFiles, AreDownloadedOnlyWhenTheirVersionIsNotStoredYet) {
    const std::string path = pathOf(keys::kFactsFile);
    // Serves a new body under an unchanged URL, asks for it with a version and returns what is
    // stored afterwards. An old text in the result therefore means that the download was skipped.
    const auto fetch = [&](const char* body, const char* version) {
        game().factAndLegendFiles().downloadFileFrom(addServerFile("/facts", body), keys::kFactsFile, version);
        waitForDownloads();
        return engine::readFile(path);
    };
    EXPECT_EQ(fetch("old", "1"), "old");
    EXPECT_EQ(fetch("new", "1"), "old");
    EXPECT_EQ(fetch("new", "2"), "new") << "the URL is the same, but the version is new";
    // Version "2" is still recorded, but the file is gone, so the record alone must not prevent
    // the download.
    std::filesystem::remove(path);
    EXPECT_EQ(fetch("new", "2"), "new");
    for (const std::size_t zeros : {0u, 3u}) {
        ASSERT_TRUE(roles::Downloads::saveFileToDisk(keys::kFactsFile, std::string(zeros, '\0')));
        EXPECT_EQ(fetch("new", "2"), "new") << "the stored file is empty or contains only zeros";
    }
    EXPECT_EQ(fetch("of this morning", "-1"), "of this morning") << "without a version, the file is always downloaded";
    EXPECT_EQ(fetch("of tonight", "-1"), "of tonight");
    // The downloads with "-1" must not leave version "2" recorded as stored. If they did, this
    // call would be skipped and return "of tonight".
    EXPECT_EQ(fetch("new", "2"), "new");

    std::filesystem::remove(path);
    // A directory with content now occupies the path, so the file cannot be written. The recorded
    // version must stay at "2"; recording "3" would claim a file that was never saved.
    std::filesystem::create_directories(path + "/in the way");
    fetch("newer", "3");
    EXPECT_EQ(settings().getText(keys::kFactsFile), "2") << "the new file could not be saved";
    // A name other than that of a known file leads to no request.
    game().factAndLegendFiles().downloadFileFrom(addServerFile("/other", "text"), "other.txt", "1");
    EXPECT_THAT(cache().getAllRequestedUrls(), IsEmpty());
}

TEST_F(FactAndLegendFiles, InvalidLinesDoNotPreventReadingTheOtherLegends) {
    std::filesystem::remove(pathOf(keys::kLegendsFile));
    // "Not Found" is the answer while no legends file exists. Once there is one, an unknown name
    // gives an empty record instead, as the loop below checks for "Nobody".
    EXPECT_EQ(game().factAndLegendFiles().getLegendInfoFor("Ada").status, "Not Found");
    const std::string url = addServerFile("/ada", makePictureFile(3));
    // A line holds a name, a picture URL and details, separated by "::". "Bare" has no separator
    // and "Empty" has no URL, so both are dropped. The first of the two lines for Ada counts and
    // its fourth field is ignored. "Short" has empty details but is kept.
    ASSERT_TRUE(roles::Downloads::saveFileToDisk(
        keys::kLegendsFile,
        "Bare\n\nEmpty::::text\nAda::" + url + "::Counted::more\nAda::again::Second\nShort::link::"));
    EXPECT_EQ(game().factAndLegendFiles().getLegendInfoFor("Ada").details, "Counted");
    EXPECT_EQ(game().factAndLegendFiles().getLegendInfoFor("Short").pictureUrl, "link");
    for (const char* name : {"Bare", "Empty", "Nobody"}) {
        const LegendStruct legend = game().factAndLegendFiles().getLegendInfoFor(name);
        EXPECT_EQ(legend.name + legend.status, "") << name;
    }
    // The test does not request the picture itself; reading the legends has started its download.
    waitForDownloads();
    EXPECT_TRUE(cache().isFileExist(url));
}

TEST_F(TournamentContent, UnpacksTheAssetsOfEachTournamentFromItsOwnArchive) {
    // Creates the chat database, because the assets of "spring" include a URL that ends in its
    // file name. Handling this asset must leave the database in place, as checked at the end.
    game().chat().getOrCreateChatDatabase();
    const ContentInfo spring = makeTournamentContent("spring", R"("https://content.test/chat_bd_test.sqlite", null, )");
    const ContentInfo autumn = makeTournamentContent("autumn");
    const auto unpacked = [&] {
        return world.waitUntil(
            [] { return cache().isFileExist(assetUrlOf("spring")) && cache().isFileExist(assetUrlOf("autumn")); });
    };
    // The second time, all parts are already in the cache. So all three archives are complete at the same moment.
    for (int time = 0; time < 2; ++time) {
        // Removing the unpacked assets but not the parts forces the second round to unpack again
        // from the cache.
        for (const char* id : {"spring", "autumn"})
            std::filesystem::remove(cache().getCompleteFileName(assetUrlOf(id)));
        // "spring" is announced twice, so the same archive is assembled twice at nearly the same
        // time. The two must not disturb each other or mix with "autumn".
        game().tournamentContent().OnContentDownloadReceived({{spring, autumn, spring}});
        ASSERT_TRUE(unpacked());
        EXPECT_EQ(readCachedFile(assetUrlOf("spring")) + ", " + readCachedFile(assetUrlOf("autumn")),
                  "flag of spring, flag of autumn");
    }
    // Two tournaments with one descriptor and two parts each make 2 x 3 = 6 requests. Neither the
    // repeated announcement nor the second round may add one.
    EXPECT_EQ(web.requestedTargets().size(), 6u);
    EXPECT_TRUE(engine::fileExists(pathOf("chat_bd_test.sqlite")));
    EXPECT_EQ(game().tournamentContent().getpercentageContentDownloaded("spring", true),
              game().me().myJid() + ":spring:100");
}

TEST_F(TournamentContent, UnpackedAssetIsNotDownloadedAgain) {
    game().tournamentContent().OnContentDownloadReceived({{makeTournamentContent("cup")}});
    ASSERT_TRUE(world.waitUntil([] { return cache().isFileExist(assetUrlOf("cup")); }));
    std::string body;
    // The asset's URL does not belong to the test's web server, so the body must come from the
    // unpacked file. It is compared right after the call, which requires the callback to run
    // before getWebPage() returns.
    cache().getWebPage({.url = assetUrlOf("cup"), .callback = [&](const auto& response) { body = response.body(); }});
    EXPECT_EQ(body, "flag of cup");
}

TEST_F(TournamentContent, DownloadsAnArchiveAgainWhenItsPartsDoNotMatch) {
    const ContentInfo cup = makeTournamentContent("cup");
    // Replaces the second part on the server with text that does not continue the first one, and
    // keeps its URL.
    const std::string end = addServerFile("/cup.2", "the end of another one, as after a change between two downloads");
    const auto announce = [&] {
        game().tournamentContent().OnContentDownloadReceived({{cup}});
        waitForDownloads();
    };
    announce();
    // The unusable part has to leave the cache. Otherwise the second announcement would join the
    // same bytes again and fail again, although the server has the matching part by then.
    EXPECT_TRUE(world.waitUntil([&] { return !cache().isFileExist(end); }));
    makeTournamentContent("cup");
    announce();
    EXPECT_TRUE(world.waitUntil([] { return cache().isFileExist(assetUrlOf("cup")); }));
}

TEST_F(TournamentContent, DownloadedArchiveCannotReplaceOtherFilesInTheCache) {
    const std::string photo = addServerFile("/photo", "a photo");
    cache().fetchWebPage({.url = photo});
    waitForDownloads();
    // The descriptor gives the URL of the photo or the name of an ini file as its tournament_id,
    // while the announcement says "cup". Storing the archive under the id from the descriptor
    // would overwrite the photo or create an ini entry in the cache.
    for (const std::string& id : {photo, std::string("keys.ini"), std::string("events.ini")}) {
        ContentInfo cup = makeTournamentContent(id);
        cup.tid = "cup";
        game().tournamentContent().OnContentDownloadReceived({{cup}});
        waitForDownloads();
    }
    EXPECT_EQ(readCachedFile(photo), "a photo");
    EXPECT_FALSE(cache().isFileExist("keys.ini"));
    EXPECT_FALSE(cache().isFileExist("events.ini"));
}

TEST_F(TournamentContent, DownloadedDescriptorCannotDeleteFilesOfTheGame) {
    // The custom key stores this entry under the plain name "keys.ini" and not under its URL.
    cache().fetchWebPage({.url = addServerFile("/keys", "a key"), .customCacheKey = "keys.ini"});
    waitForDownloads();
    // The descriptor names that entry as a part of its archive. Its content is no archive, and the
    // parts of an unusable archive are removed from the cache, so the entry would be lost if the
    // name were accepted.
    const std::string descriptor = R"({"tournament_id": "cup", "download_urls": ["keys.ini"]})";
    game().tournamentContent().OnContentDownloadReceived({{{addServerFile("/cup", descriptor), "cup"}}});
    waitForDownloads();
    world.run(1);
    EXPECT_TRUE(cache().isFileExist("keys.ini"));
}

TEST_F(TournamentContent, AskingForTheDownloadProgressDownloadsMissingParts) {
    std::string pieces;
    // Ten parts are listed but eight are on the server; 9 and 10 give a 404 response for now.
    for (int piece = 1; piece <= 10; ++piece) {
        pieces += (piece > 1 ? ",\"" : "\"") + web.url("/" + std::to_string(piece)) + '"';
        if (piece <= 8) addServerFile("/" + std::to_string(piece), "piece");
    }
    const std::string descriptor = R"({"tournament_id": "cup", "download_urls": [)" + pieces + "]}";
    // Besides "cup" come a descriptor without parts, one that is not valid JSON, and a tournament
    // id that leads out of the writable folder. None of them may stop the handling of the others,
    // and the last must create no file outside.
    game().tournamentContent().OnContentDownloadReceived(
        {{{addServerFile("/cup", descriptor), "cup"},
          {addServerFile("/bare", R"({"tournament_id": "bare"})"), "bare"},
          {addServerFile("/broken", "[[["), "broken"},
          {addServerFile("/outside", "{}"), "../outside"}}});
    waitForDownloads();
    EXPECT_FALSE(engine::fileExists(pathOf("../outside.txt")));
    // A tournament without parts reports 101, which sets it apart from a complete one with 100 and
    // an unknown one with 0.
    EXPECT_EQ(game().tournamentContent().getpercentageContentDownloaded("bare", true), "101");
    EXPECT_EQ(game().tournamentContent().getpercentageContentDownloaded("unknown", false), "0");

    addServerFile("/9", "piece");
    // Eight of ten parts give 80. The call itself starts the download of the missing ones, so
    // after the wait part 9 is there and the result is 90. Part 10 still does not exist on the
    // server.
    EXPECT_EQ(game().tournamentContent().getpercentageContentDownloaded("cup", false), "80");
    waitForDownloads();
    EXPECT_EQ(game().tournamentContent().getpercentageContentDownloaded("cup", false), "90");
}

TEST_F(TournamentContent, ConfigurationCanReplaceCachedFilesByUrlAndDeleteFilesByName) {
    const std::string logo = addServerFile("/logo", "old"), theme = addServerFile("/theme", "old");
    for (const std::string& url : {logo, theme}) cache().fetchWebPage({.url = url});
    waitForDownloads();
    const std::string newLogo = makePictureFile(4);
    addServerFile("/logo", newLogo);
    addServerFile("/theme", "new");
    for (const char* name : {"summer.png", "../outside"}) ASSERT_TRUE(engine::writeFile(pathOf(name), "bytes"));
    // The logo and the theme are named both as files to use and as files to delete, which means
    // that the cached copy is to be replaced. "summer.png" is a plain file name and is deleted
    // from the writable folder. The two entries containing ".." must not reach the file outside
    // it.
    std::string fields =
        "<splash_screen_logo_url>" + logo + "</splash_screen_logo_url><files><url>" + theme + "</url></files>";
    for (const std::string& each : {logo, theme, std::string("summer.png"), std::string("../outside"),
                                    std::string("https://content.test/../../../outside")}) {
        fields += "<delete_url_file>" + each + "</delete_url_file>";
    }
    const auto receiveConfiguration = [&] {
        gameServer().answerOnce("getgameconfig", fields);
        game().configLoader().askForGameConfig();
        waitForDownloads();
    };
    receiveConfiguration();
    EXPECT_TRUE(readCachedFile(logo) == newLogo);
    EXPECT_EQ(readCachedFile(theme), "new");
    EXPECT_FALSE(engine::fileExists(pathOf("summer.png")));
    EXPECT_TRUE(engine::fileExists(pathOf("../outside")));

    receiveConfiguration();  // The next login receives the same configuration.
    // One request comes from the fetch at the start and one from the first configuration.
    // Receiving the same configuration again must add none, or the theme would be downloaded at
    // each login.
    EXPECT_EQ(std::ranges::count(web.requestedTargets(), "/theme"), 2) << "the new file was deleted again";
}

TEST_F(TournamentContent, StoresTheLogoOfTheSplashScreenForTwoMonths) {
    const std::string logo = addServerFile("/logo", makePictureFile(4));
    gameServer().answerOnce("getgameconfig", "<splash_screen_logo_url>" + logo + "</splash_screen_logo_url>");
    game().configLoader().askForGameConfig();
    waitForDownloads();
    std::string records;  // each line contains a URL and its expiry time
    // The cache does not have to write its records right after the download, so the file is read
    // repeatedly until the URL appears in it.
    ASSERT_TRUE(world.waitUntil([&] {
        records = engine::readFile(pathOf("webcache.data"));
        return records.find(logo) != std::string::npos;
    }));
    // The number directly after the URL is read; stod() skips the white space before it and stops
    // at the first character that does not belong to the number. Sixty days are 60 x 86400 =
    // 5184000 seconds, and the check allows an hour of difference.
    const double expiry = std::stod(records.substr(records.find(logo) + logo.size()));
    EXPECT_NEAR(expiry - engine::unixTime(), 60 * 86400, 3600);
}

TEST_F(TournamentContent, AssetIsReadyOnlyIfItIsAValidPicture) {
    const std::string good = addServerFile("/good", makePictureFile(4));
    const std::string bad = addServerFile("/bad", "no picture");
    game().tournamentContent().downloadTournamentAssets({good, bad});
    // There are three results: false for an asset that is listed but not usable yet, true for a
    // valid picture, and no value for a URL that was never listed.
    EXPECT_EQ(game().tournamentContent().tournamentAssetReady(good), false);
    waitForDownloads();
    EXPECT_EQ(game().tournamentContent().tournamentAssetReady(good), true);
    EXPECT_EQ(game().tournamentContent().tournamentAssetReady(bad), false);
    EXPECT_EQ(game().tournamentContent().tournamentAssetReady("other"), std::nullopt);
    // The unusable file is removed from the cache, so a later download can replace it.
    EXPECT_TRUE(world.waitUntil([&] { return !cache().isFileExist(bad); }));
}

TEST_F(Downloads, RepeatTheDownloadOfAnInvalidPictureOnce) {
    // The header is complete, but the pixels are not.
    const std::string url = addServerFile("/question", makePictureFile(4).substr(0, 50));
    // This push causes the first download and leaves the cut picture in the cache, where look()
    // then finds it.
    simulatePush(TournamentImageQuestionsUrlStruct{{url}, "1000"});
    waitForDownloads();
    roles::Downloads downloads;
    int width = 0;
    const auto look = [&] {
        downloads.downloadPicture(roles::Downloads::makeUrgentRequest(url),
                                  [&](const auto& came) { width = came->pixelWidth(); });
        waitForDownloads();
        // The second wait covers the repetition, which can start only when the result of the first
        // download is processed. A picture that cannot be decoded reports width 0.
        waitForDownloads();
    };
    look();
    EXPECT_EQ(width, 0);
    EXPECT_EQ(std::ranges::count(web.requestedTargets(), "/question"), 2) << "one download and one repetition";
    EXPECT_FALSE(cache().isFileExist(url));

    // Puts the cut picture into the cache again before the server gets the complete one. The
    // single repetition is enough this time, so the width becomes 4.
    simulatePush(TournamentImageQuestionsUrlStruct{{url}, "1000"});
    waitForDownloads();
    addServerFile("/question", makePictureFile(4));
    look();
    EXPECT_EQ(width, 4);
}

TEST_F(QuestionMedia, ReusesADownloadedVideoForTheNextQuestion) {
    joinPublicTable();
    const std::string film = addServerFile("/film", "moves");
    for (const char* question : {"first", "second"}) {
        // Both questions use the same picture and the same film. The second question must be
        // reported as well, although its files are already in the cache.
        simulatePush(QuestionURLStruct{{{question, addServerFile("/still", makePictureFile(4)), film, "video"}}});
        waitForDownloads();
    }
    EXPECT_THAT(reportedQuestions(), ElementsAre("first", "second"));
}

TEST_F(QuestionMedia, TellsTheServerOnceWhenTheMediaOfAQuestionAreDownloaded) {
    joinPublicTable();
    const std::string url = addServerFile("/picture", makePictureFile(4));
    // Imitates the ad handler's signal that a video with this name has arrived.
    const auto load = [this](const std::string& video) {
        quobi::QuobiVideoAdsHandler::getInstance()->signalAdsReceived({video});
        world.processUntilIdle();
    };
    // A video question is reported once both its picture and its video are there. "early" gets its
    // video before the picture, "late" after it. "without video" names no video and "broken" has
    // an unusable picture, so neither may be reported. "picture" needs no video.
    simulatePush(QuestionURLStruct{{{"late", url, "late.mp4", "video"},
                                    {"early", url, "early.mp4", "video"},
                                    {"without video", url, "", "video"},
                                    {"broken", addServerFile("/bad", "no picture"), "", "image"},
                                    {"picture", url, "", "image"}}});
    quobi::QuobiVideoAdsHandler::getInstance()->signalAdsReceived({"early.mp4"});
    EXPECT_FALSE(game().questionMedia().findVideoInMapAndStauts("early.mp4"));
    waitForDownloads();
    // The repeated signal for "late.mp4" must not cause a second report, and a name that belongs
    // to no question is ignored.
    for (const char* video : {"late.mp4", "late.mp4", "unknown.mp4"}) load(video);
    EXPECT_THAT(reportedQuestions(), ElementsAre("early", "picture", "late"));
    EXPECT_TRUE(game().questionMedia().findVideoInMapAndStauts("late.mp4"));

    simulatePush(QuestionURLStruct{{{"after leaving", url, "last.mp4", "video"}}});
    // The table is left before the video arrives. The entry of the question still exists, but its
    // notifyServer flag must be false, so nothing is sent for it.
    game().table().clearCurrentGame();
    load("last.mp4");
    EXPECT_FALSE(game().questionMedia().getVideoQuestionStauts("last.mp4")->notifyServer);
    game().questionMedia().removeAllVideosFromMap();
    EXPECT_FALSE(game().questionMedia().findVideoInMapAndStauts("late.mp4"));
}

// A table can send the URLs before its description. The downloads may end before or after the description arrives.
TEST_F(QuestionMedia, TellsTheServerAboutMediaAnnouncedBeforeTheTableDescription) {
    const std::string url = addServerFile("/picture", makePictureFile(4));
    simulatePush(QuestionURLStruct{{{"picture", url, "", "image"}, {"film", url, "film.mp4", "video"}}});
    waitForDownloads();
    quobi::QuobiVideoAdsHandler::getInstance()->signalAdsReceived({"film.mp4"});
    world.processUntilIdle();
    // The media are complete, but without a table description there is nothing to report yet. The
    // game has to keep the results and send them in order after joining.
    EXPECT_THAT(reportedQuestions(), IsEmpty());

    // Keeps the third picture pending across the joining of the table, so both orders of download
    // and description are covered in one test.
    std::unique_lock slow(downloadBlocker);
    simulatePush(QuestionURLStruct{{{"late", addServerFile("/late", makePictureFile(4)), "", "image"}}});
    joinPublicTable();
    EXPECT_THAT(reportedQuestions(), ElementsAre("picture", "film"));
    slow.unlock();
    waitForDownloads();
    EXPECT_THAT(reportedQuestions(), ElementsAre("picture", "film", "late"));
}

TEST_F(QuestionMedia, MissingReplyAboutDownloadedMediaDoesNotEndTheLogin) {
    joinPublicTable();
    // Swallows the report, so the game gets no reply to it.
    gameServer().interceptOnce("questionmediadownloaded", [](auto&, auto&) {});
    simulatePush(QuestionURLStruct{{{"first", addServerFile("/picture", makePictureFile(4)), "", "image"}}});
    waitForDownloads();
    ASSERT_THAT(reportedQuestions(), ElementsAre("first"));
    const std::size_t before = requestCount("getgameconfig");  // sent after each login
    // Gives the game time to react to the missing reply. A new login would show as another
    // "getgameconfig" request.
    world.run(35);
    EXPECT_EQ(requestCount("getgameconfig"), before);
}

TEST_F(QuestionMedia, DownloadsPicturesInTheOrderOfTheQuestions) {
    joinPublicTable();
    QuestionURLStruct links;
    TournamentImageQuestionsUrlStruct tournamentLinks;
    std::vector<std::string> targets;
    // Records the targets in the order of the questions. The comparison of the whole list then
    // proves that the 12 pictures of the table come before the 12 of the tournament and that none
    // is requested twice.
    const auto addPicture = [&](const std::string& target) {
        targets.push_back(target);
        return addServerFile(target, makePictureFile(4));
    };
    for (int number = 1; number <= 12; ++number) {
        const std::string id = std::to_string(number);
        links.links.push_back({id, addPicture("/" + id), "", "image"});
    }
    for (int number = 1; number <= 12; ++number) {
        tournamentLinks.urls.push_back(addPicture("/tournament/" + std::to_string(number)));
    }
    simulatePush(links);
    simulatePush(tournamentLinks);
    waitForDownloads();
    EXPECT_EQ(web.requestedTargets(), targets);
    // Pictures of tournament questions are downloaded but not reported, so 12 of the 24 count
    // here.
    EXPECT_EQ(reportedQuestions().size(), 12u);
}

TEST_F(QuestionMedia, PicturesDoNotWaitForTheArchiveOfATournament) {
    joinPublicTable();
    const std::string archive = gameServer().url("/media.zip?piece=0");
    const std::string picture = gameServer().url("/art/flag_japan.png");
    gameServer().setDownloadSpeed(1000);
    roles::Downloads downloads;
    downloads.prefetch(archive);
    world.processUntilIdle();
    simulatePush(QuestionURLStruct{{{"first", picture, "", "image"}}});
    EXPECT_TRUE(world.runUntil([&] { return !reportedQuestions().empty(); }));
    // The archive must still be incomplete. Otherwise the test would also pass if the picture had
    // simply waited for the archive to end.
    EXPECT_FALSE(cache().isFileExist(archive));
}

TEST_F(QuestionMedia, WaitingPicturesOfThePreviousTableAreNotDownloaded) {
    joinPublicTable();
    std::unique_lock slow(downloadBlocker);
    const std::string picture = makePictureFile(4);
    simulatePush(QuestionURLStruct{{{"first", addServerFile("/first", picture), "", "image"},
                                    {"second", addServerFile("/second", picture), "", "image"}}});
    simulatePush(TournamentImageQuestionsUrlStruct{{addServerFile("/tournament", picture)}, "1000"});
    // The request for "/first" is already under way and is still answered. "/second" was waiting
    // its turn and must be dropped with the table, while the tournament's picture does not depend
    // on the table and stays in the queue.
    game().table().clearCurrentGame();
    slow.unlock();
    waitForDownloads();
    EXPECT_THAT(web.requestedTargets(), ElementsAre("/first", "/tournament"));
}

TEST_F(QuestionMedia, TellsTheServerAboutAPictureDownloadedAfterThePlaySceneOpens) {
    joinPublicTable();
    std::unique_lock slow(downloadBlocker);
    simulatePush(QuestionURLStruct{{{"first", addServerFile("/picture", makePictureFile(4)), "", "image"}}});
    // Changes the scene while the download is pending, so its completion must be reported from the
    // new scene.
    game().navigation().showGamePlayScene();
    world.processUntilIdle();
    slow.unlock();
    waitForDownloads();
    EXPECT_THAT(reportedQuestions(), ElementsAre("first"));
}

TEST_F(QuestionMedia, DoesNotTellTheServerAboutMediaOfThePreviousTable) {
    joinPublicTable();
    const std::string before = game().table().currentTableId();
    std::unique_lock slow(downloadBlocker);
    const std::string url = addServerFile("/picture", makePictureFile(4));
    simulatePush(QuestionURLStruct{{{"picture", url, "", "image"}, {"film", url, "film.mp4", "video"}}});
    game().seatManager().leaveShownTableIfAny();
    game().navigation().goBackToGameSelection();
    world.processUntilIdle();
    joinPublicTable();
    // At the same table a report would be correct, so the test makes sense only if the new table
    // has another id.
    ASSERT_NE(game().table().currentTableId(), before);
    slow.unlock();
    waitForDownloads();
    quobi::QuobiVideoAdsHandler::getInstance()->signalAdsReceived({"film.mp4"});
    world.processUntilIdle();
    EXPECT_THAT(reportedQuestions(), IsEmpty());
}

TEST_F(QuestionMedia, PicturesOfTheTableDoNotWaitForThoseOfATournament) {
    joinPublicTable();
    std::unique_lock slow(downloadBlocker);
    const std::string picture = makePictureFile(4);
    simulatePush(
        TournamentImageQuestionsUrlStruct{{addServerFile("/cup/1", picture), addServerFile("/cup/2", picture)}, ""});
    simulatePush(QuestionURLStruct{{{"first", addServerFile("/first", picture), "", "image"}}});
    slow.unlock();
    waitForDownloads();
    // "/cup/1" was already being downloaded when the table's push came, so it is finished first.
    // The table's picture then goes ahead of the tournament's second one.
    EXPECT_THAT(web.requestedTargets(), ElementsAre("/cup/1", "/first", "/cup/2"));
}

TEST_F(QuestionMedia, SilentServerDoesNotDelayTheNextPicture) {
    joinPublicTable();
    // Accepts a request but never answers, so the first picture neither arrives nor fails.
    const WebServer silent([](auto& connection) { connection.waitUntilClientCloses(); });
    simulatePush(QuestionURLStruct{{{"first", silent.url("/first"), "", "image"},
                                    {"second", addServerFile("/second", makePictureFile(4)), "", "image"}}});
    ASSERT_TRUE(world.waitUntil([&] { return !silent.requestedTargets().empty(); }));
    // Runs long enough for the game to stop holding back the second picture. The wait for the
    // silent server begins when the request has reached it, hence the check before.
    world.run(7);
    EXPECT_TRUE(world.waitUntil([this] { return !reportedQuestions().empty(); }));
}

TEST_F(QuestionMedia, PicturesKeepTheirOrderWhileOtherDownloadsUseAllConnections) {
    joinPublicTable();
    std::unique_lock slow(downloadBlocker);
    roles::Downloads photos;
    // These six photos are held back by the blocker and occupy the connections, so the pictures of
    // the questions cannot start.
    for (const char* player : {"/ann", "/ben", "/cem", "/dan", "/eve", "/fay"}) {
        photos.downloadImage(addServerFile(player, "photo"), [](const auto&) {});
    }
    world.processUntilIdle();
    const std::string picture = makePictureFile(4);
    simulatePush(QuestionURLStruct{{{"first", addServerFile("/first", picture), "", "image"},
                                    {"second", addServerFile("/second", picture), "", "image"},
                                    {"third", addServerFile("/third", picture), "", "image"}}});
    // This is longer than the time after which a silent server no longer delays the next picture.
    // Waiting for a free connection must not count as such a silence, or the pictures would lose
    // their order.
    world.run(11);
    slow.unlock();
    waitForDownloads();
    EXPECT_THAT(reportedQuestions(), ElementsAre("first", "second", "third"));
}

// In lockstep, no time passes before the game has received the data that the server sends at this speed.
class QuestionMediaOverSlowConnection : public ContentTest {
protected:
    QuestionMediaOverSlowConnection() : ContentTest({.lockstep = true}) {}
};

TEST_F(QuestionMediaOverSlowConnection, NextPictureWaitsWhileTheCurrentDownloadMakesProgress) {
    joinPublicTable();
    gameServer().setDownloadSpeed(500);
    simulatePush(QuestionURLStruct{{{"first", gameServer().url("/art/flag_japan.png"), "", "image"},
                                    {"second", addServerFile("/second", makePictureFile(4)), "", "image"}}});
    // Again longer than the delay that a silent server is granted, but here data keeps arriving
    // slowly. The first picture comes from the game server, so an empty list here means that
    // "/second" has not been requested.
    world.run(8);
    EXPECT_THAT(web.requestedTargets(), IsEmpty());
    ASSERT_TRUE(world.runUntil([this] { return reportedQuestions().size() == 2; }, 10));
    EXPECT_THAT(reportedQuestions(), ElementsAre("first", "second"));
}

TEST_F(QuestionMedia, DownloadsTheRemainingPicturesWhenALostNetworkReturns) {
    joinPublicTable();
    std::unique_lock slow(downloadBlocker);
    const std::string picture = makePictureFile(4), film = addServerFile("/film", "moves");
    simulatePush(QuestionURLStruct{{{"first", addServerFile("/first", picture), film, "video"},
                                    {"second", addServerFile("/second", picture), "", "image"}}});
    // The network is lost while the responses are held back, so the release below cannot complete
    // the work as usual.
    world.setNetwork(false);
    slow.unlock();
    waitForDownloads();
    EXPECT_TRUE(game().questionMedia().findVideoInMapAndStauts(film));
    world.setNetwork(true);
    world.run(6);
    waitForDownloads();
    // Each target appears exactly once: "/second" was not forgotten, and nothing is requested
    // twice after the network returns. The order between the film and the pictures is left open.
    EXPECT_THAT(web.requestedTargets(), testing::UnorderedElementsAre("/film", "/first", "/second"));
}

TEST_F(NativeAds, TappingAnAdAtATableTurnsAutoReplayOff) {
    const std::string key = game().nativeAds().nativeAdPlacementId();
    const quobi::FacebookAdHandler& network = *quobi::FacebookAdHandler::getInstance();
    // The first value of the signal tells whether the ad failed to load, and the text holds the ad
    // or the error. The setting stored under the placement id tells whether an ad is ready, which
    // requires a cover that is a valid picture.
    const auto receive = [&](const std::string& cover) {
        network.signalNativeAdsReceived({false, R"({"title": "Tea", "coverImageUrl": ")" + cover + "\"}"});
        waitForDownloads();
        return settings().getBool(key);
    };
    EXPECT_FALSE(receive(addServerFile("/bad", "no picture")));
    EXPECT_TRUE(receive(addServerFile("/cover", makePictureFile(4))));
    game().nativeAds().handleAdClickForKey(key);
    EXPECT_TRUE(settings().getBool(keys::kAutoReplay)) << "the player is not at a table";

    joinPublicTable();
    game().nativeAds().handleAdClickForKey(key);
    world.processUntilIdle();
    EXPECT_FALSE(settings().getBool(keys::kAutoReplay));
    // At a table a tap also tells the server that the player is "offline" for the next round. Away
    // from a table, the tap before left auto replay on.
    EXPECT_EQ(gameServer().receivedStanzas("nextround").at(0)["query"]["player_state"].text, "offline");
    network.signalNativeAdsReceived({true, "no fill"});
    // After a failure the ad's record carries the game's own message and not the text of the
    // network.
    EXPECT_EQ(game().nativeAds().getNativeAdForKey(key).errorMessage, "Ad not loaded");
}

}  // namespace
