#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "controller/screens/banner_board.h"
#include "controller/screens/main_layer_z.h"
#include "engine/pictures/nine_slice.h"
#include "engine/scene/layer.h"
#include "widgets/kit/quobi_label.h"
#include "widgets/pictures/round_picture.h"

// The value of each type is the z order of its first banner. Every further banner of the type gets a lower z order.
enum INCOMING_NOTIFICATION_TYPE { NOTIFICATION_TYPE_STANDARD = main_layer_z::kBanner, NOTIFICATION_TYPE_TOURNAMENT };

// A banner that slides down from the top edge of the screen. The NotificationManager creates the banner and is notified
// when the banner is removed. The main layer of the current scene owns it.
class IncomingNotificationView : public engine::Layer {
public:
    // `persisted` is true if the banner was removed together with its scene and must be shown again in the next scene.
    using RemoveCallback = std::function<void(IncomingNotificationView&, bool persisted)>;

    explicit IncomingNotificationView(Banner banner) : banner_(std::move(banner)) {}

    // Adds the banner to the main layer. `zOffset` is the number of banners above it in the same stack. `yOffset` is
    // its distance from the top edge of the screen.
    void createAndShowPopUp(int zOffset, float yOffset);
    void updateNotification(const Banner& banner);  // replaces the text and restarts the timer
    // If `url` is empty, loads the picture that was stored when the challenger's vCard arrived.
    void updatePlayerPicture(const std::string& url);
    void adjustPosition(float yOffset);
    void setTimeToLive(int ttl);

    // Sets whether the banner must be shown again in the next scene after it was removed. The RemoveCallback receives
    // this value as `persisted`.
    void setPersistance(bool persists) { shouldReappearInNextScene_ = persists; }
    void setRemoveCallback(RemoveCallback callback) { removeCallback_ = std::move(callback); }
    // Notifies the manager, slides the banner out and removes it. Further calls have no effect.
    void removeDialog();

    const Banner& banner() const { return banner_; }
    float getNotificationHeight() const { return background_->height(); }

    void onLeaveStage() override;

private:
    // The position and the width of the text, as fractions of the banner's width.
    struct TextColumn {
        float centerX;
        float width;
    };
    TextColumn textColumn() const;
    INCOMING_NOTIFICATION_TYPE type() const;
    void fitBannerToText();
    void scheduleRemoval(int secondsUntilRemoval);
    void addChallengerPicture();
    void loadMessagePicture();
    void addInviteButton();
    void showPositiveNegativeButtons();
    void positiveNegativePressed(bool accepted);
    void buttonPressed();
    void blockTouchesDuringRemoval();
    void notifyManagerOfRemoval();

    Banner banner_;
    std::int64_t removalUtcSeconds_ = 0;
    RemoveCallback removeCallback_;
    engine::Ref<engine::NineSlice> background_;
    engine::Ref<QuobiLabel> textLabel_;
    engine::Ref<RoundPicture> challengerPicture_;
    engine::ActionHandle slideAction_;
    PictureDownloads downloads_{"IncomingNotificationView::createAndShowPopUp"};
    bool shouldReappearInNextScene_ = false;
    bool isBeingRemoved_ = false;

public:  // The rest of this class is unused so far, but kept for later features.
    void acceptTouchesOnIncomingMessage();
    std::int64_t getRemainingTime() const;
    int getPriority() const;
};
