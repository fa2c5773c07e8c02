/*
 * Keeps the banners in the `FakeScreens` that owns the board. Showing a banner extends the list
 * and logs a call, removing changes the list without a log entry, and new avatars are logged only.
 */
#pragma once

#include <string>

#include "controller/screens/banner_board.h"
#include "world/fake_screens.h"

// Shows no banners, but lists in FakeScreens::banners those that would be visible.
class FakeScreens::FakeBannerBoard final : public BannerBoard {
public:
    explicit FakeBannerBoard(FakeScreens& screens) : screens_(screens) {}

    void show(const Banner& banner) override {
        screens_.banners.push_back(banner);
        std::string& text = screens_.banners.back().text;
        // `text` refers to the stored copy. One leading space is dropped, so " Hi" appears as "Hi"
        // in the list and in the call.
        if (text.starts_with(' ')) text.erase(0, 1);
        screens_.calls.push_back("banners.show(" + text + ")");
    }
    void remove(Banner::Kind, const std::string& key) override {
        std::erase_if(screens_.banners, [&key](const Banner& banner) { return banner.key == key; });
    }
    void showPersistingNotifications() override {}
    void removeAllNotifications() override { screens_.banners.clear(); }
    void updatePlayerAvatars(const std::string& pictureUrl, const std::string& playerId) override {
        screens_.calls.push_back("banners.updatePlayerAvatars(" + pictureUrl + ", " + playerId + ")");
    }

private:
    FakeScreens& screens_;
};
