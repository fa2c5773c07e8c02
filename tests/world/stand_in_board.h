#pragma once

#include <algorithm>
#include <string>
#include <utility>

#include "controller/screens/banner_board.h"
#include "world/stand_ins.h"

// Shows no banners, and keeps those that would be showing in StandIns::banners.
class StandIns::Board final : public BannerBoard {
public:
    explicit Board(StandIns& notes) : notes_(notes) {}

    void showIncomingMessageView(const std::string& text, int, bool) override {
        show({unpadded(text), unpadded(text)});
    }
    void showChallengeNotification(const std::string&, const std::string& message, const std::string& pictureUrl,
                                   const std::string& tableId, bool, Answer onAnswer) override {
        show({unpadded(message), tableId, pictureUrl, std::move(onAnswer)});
    }
    void showTournamentNotification(const std::string& message, const std::string&, const std::string& entryKey, bool,
                                    Answer onAnswer) override {
        show({unpadded(message), entryKey, "", std::move(onAnswer)});
    }
    void showPersistingNotifications() override {}

    void removeNotificationMessageFor(const std::string& text) override { remove(unpadded(text)); }
    void removeNotificationMessageWithCallBack(const std::string& message) override { remove(unpadded(message)); }
    void removeNotificationChallengeFor(const std::string& tableId) override { remove(tableId); }
    void removeTournamentNotification(const std::string& entryKey) override { remove(entryKey); }
    void removeAllNotifications() override { notes_.banners.clear(); }

    bool pendingChallengeNotifications() const override {
        return std::any_of(notes_.banners.begin(), notes_.banners.end(),
                           [](const Banner& banner) { return bool(banner.answer); });
    }
    void updatePlayerAvatars(const std::string& pictureUrl, const std::string& playerId) override {
        notes_.calls.push_back("banners.updatePlayerAvatars(" + pictureUrl + ", " + playerId + ")");
    }

private:
    static std::string unpadded(const std::string& text) { return text.starts_with(' ') ? text.substr(1) : text; }

    void show(Banner banner) {
        notes_.calls.push_back("banners.show(" + banner.text + ")");
        notes_.banners.push_back(std::move(banner));
    }
    void remove(const std::string& key) {
        std::erase_if(notes_.banners, [&key](const Banner& banner) { return banner.key == key; });
    }

    StandIns& notes_;
};
