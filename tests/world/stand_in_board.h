/*
 * Keeps a list of visible banners and writes down calls instead of drawing, both in the StandIns
 * that owns it.
 */
#pragma once

#include <string>

#include "controller/screens/banner_board.h"
#include "world/stand_ins.h"

// Shows no banners, but lists in FakeScreens::banners those that would be visible.
class StandIns::Board final : public BannerBoard {
public:
    explicit Board(StandIns& notes) : notes_(notes) {}

    void show(const Banner& banner) override {
        notes_.banners.push_back(banner);
        std::string& text = notes_.banners.back().text;
        // The text refers to the stored copy, so list and note both lose the blank: " Anna has
        // joined" becomes "Anna has joined".
        if (text.starts_with(' ')) text.erase(0, 1);
        notes_.calls.push_back("banners.show(" + text + ")");
    }
    void remove(Banner::Kind, const std::string& key) override {
        // The kind is ignored: banners go by key alone.
        std::erase_if(notes_.banners, [&key](const Banner& banner) { return banner.key == key; });
    }
    void showPersistingNotifications() override {}
    void removeAllNotifications() override { notes_.banners.clear(); }
    void updatePlayerAvatars(const std::string& pictureUrl, const std::string& playerId) override {
        notes_.calls.push_back("banners.updatePlayerAvatars(" + pictureUrl + ", " + playerId + ")");
    }

private:
    StandIns& notes_;
};
