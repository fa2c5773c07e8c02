#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "controller/screens/main_layer_z.h"
#include "engine/pictures/nine_slice.h"
#include "engine/scene/layer.h"
#include "widgets/kit/quobi_label.h"
#include "widgets/pictures/round_picture.h"

// Also the z order of the first banner of a stack.
// Also their heights.
enum INCOMING_NOTIFICATION_TYPE { NOTIFICATION_TYPE_STANDARD = main_layer_z::kBanner, NOTIFICATION_TYPE_TOURNAMENT };

// One banner that slides down from the top edge of the running scene's main layer, which owns it. The
// NotificationManager makes it, shows it in one of its ways, and hears when it goes.
class IncomingNotificationView : public engine::Layer {
public:
    using Answer = std::function<void(bool accepted)>;
    // `persisted`: it goes with its scene, and is to be shown again in the next.
    using RemoveCallback = std::function<void(IncomingNotificationView&, bool persisted)>;
    // How many banners of its stack came before it, and how far below the top edge it rests.
    struct Place {
        int zOffset = 0;
        float yOffset = 0;
    };

    explicit IncomingNotificationView(INCOMING_NOTIFICATION_TYPE type) : type_(type) {}

    // With a `ttl` above 0 it goes after so many seconds.
    void showIncomingNotification(const std::string& message, int ttl, Place place);
    void showChallengeNotification(const std::string& playerId, const std::string& message,
                                   const std::string& challengeId, Place place, Answer callback);
    void showTournamentNotification(const std::string& message, const std::string& entryKey, Place place,
                                    Answer callback);

    void updateNotification(const std::string& message, int ttl);
    // Without an address, the challenger's card has brought it.
    void updatePlayerPicture(const std::string& url);
    void adjustPosition(float yOffset);
    void setTimeToLive(int ttl);

    // Then it is shown again in the next scene, however it goes.
    void setPersistance(bool persists) { persistance_ = persists; }
    void setRemoveCallback(RemoveCallback callback) { removeCallback_ = std::move(callback); }
    // Tells the manager, once, and slides out.
    void removeDialog();

    // What tells it from the others of its kind: the challenge's table, the tournament's entry key, or else its text.
    const std::string& key() const { return subject_ ? *subject_ : message_; }
    const std::string& getMessage() const { return message_; }
    const std::string& getPlayerID() const { return playerId_; }
    float getNotificationHeight() const { return banner_->height(); }

    void leave() override;

private:
    // In fractions of the banner's width.
    struct TextColumn {
        float middle;
        float width;
    };
    void respondToChallenge(const std::string& message, Place place);
    void respondToTournamentNotification(const std::string& message, Place place);
    void createAndShowPopUp(const std::string& message, TextColumn column, int ttl, Place place);
    void fitBannerToText();
    void leaveAfter(int ttl);
    void showPositiveNegativeButtons();
    void positiveNegativePressed(bool accepted);
    void tellManager();

    INCOMING_NOTIFICATION_TYPE type_;
    std::string message_;
    std::optional<std::string> subject_;
    std::string playerId_;
    std::int64_t deadline_ = 0;
    Answer answer_;
    RemoveCallback removeCallback_;
    engine::Ref<engine::NineSlice> banner_;
    engine::Ref<QuobiLabel> label_;
    engine::Ref<RoundPicture> challenger_;
    PictureLoads loads_{"IncomingNotificationView::createAndShowPopUp"};
    bool persistance_ = false;
    bool going_ = false;

public:  // Spare: nothing calls these.
    // With a picture if there is an address, and an "INVITE" button if there is a callback.
    void showIncomingNotificationWithCallBack(const std::string& message, int ttl, Place place,
                                              const std::string& imageUrl, Answer callback);
    void acceptTouchesOnIncomingMessage();
    std::string getChallengeID() const { return type_ == NOTIFICATION_TYPE_STANDARD ? subject_.value_or("") : ""; }
    std::string getEntryKey() const { return type_ == NOTIFICATION_TYPE_TOURNAMENT ? subject_.value_or("") : ""; }
    std::int64_t getRemainingTime() const;
    int getPriority() const;

private:
    void addPicture(const std::string& imageUrl);
    void addInviteButton(float across);
    void buttonPressed();
};
