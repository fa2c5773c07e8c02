#include "platform/spare/image_manager.h"

#include <gtest/gtest.h>

#include "engine/pictures/image.h"
#include "platform/device/device_helper.h"
#include "support/web_server.h"
#include "world.h"

namespace {

class ImageManagerTest : public testing::Test {
protected:
    ImageManagerTest() {
        quobi::DeviceHelper::getInstance()->OnNetworkReachabilityChange(true);
        engine::Image picture(2, 2);
        EXPECT_TRUE(picture.save(world_.path("two.png")));
        picture_ = world_.content("two.png");
    }

    int requestImage(const std::string& target) {
        return images_.getImage(
            server_.url(target),
            [this](const std::string* bytes) {
                answers_ += bytes ? *bytes == picture_ ? "picture " : bytes->empty() ? "damaged " : "? " : "failed ";
                ++answerCount_;
            },
            100);
    }
    bool waitForAnswers(int count) {
        return world_.stepUntil([&] { return answerCount_ >= count; });
    }

    World world_;
    std::string picture_, answers_;
    int answerCount_ = 0;
    WebServer server_{[this](auto& connection) {
        if (connection.target() == "/cut") {
            connection.sendHeaders(picture_.size() + 1);
            return connection.write(picture_);
        }
        const bool missing = connection.target() == "/missing";
        connection.respond(connection.target() == "/damaged" ? "no picture" : picture_, missing ? "404 No" : "200 OK");
    }};
    quobi::ImageManager images_;
};

TEST_F(ImageManagerTest, DownloadsAPictureOnceAndCachesOnlyValidPictures) {
    requestImage("/a");
    const int second = requestImage("/a");
    requestImage("/a");
    images_.cancelRequest(second);
    ASSERT_TRUE(waitForAnswers(2));
    EXPECT_EQ(requestImage("/a"), 0);
    EXPECT_EQ(answers_, "picture picture picture ");
    EXPECT_EQ(server_.requestedTargets().size(), 1u);
    ASSERT_TRUE(world_.stepUntil([&] { return !images_.getFilePathFromUrl(server_.url("/a")).empty(); }));

    requestImage("/damaged");
    ASSERT_TRUE(waitForAnswers(4));
    requestImage("/missing");
    ASSERT_TRUE(waitForAnswers(5));
    EXPECT_EQ(answers_, "picture picture picture damaged failed ");
    EXPECT_EQ(images_.getFilePathFromUrl(server_.url("/damaged")), "");

    requestImage("/b");
    images_.cancelAll();
    // The first request would be answered by this download, too, if it had not been cancelled.
    requestImage("/b");
    ASSERT_TRUE(waitForAnswers(6));
    images_.setInBackground(true);
    EXPECT_EQ(requestImage("/a"), -1);
    EXPECT_EQ(answerCount_, 6);
}

TEST_F(ImageManagerTest, ReportsAnIncompleteDownloadAsAFailure) {
    requestImage("/cut");
    ASSERT_TRUE(waitForAnswers(1));
    EXPECT_EQ(answers_, "failed ");
}

}  // namespace
