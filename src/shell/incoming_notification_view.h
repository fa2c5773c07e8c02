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

// The value of each type is the highest z order that a banner of this type can have.
enum INCOMING_NOTIFICATION_TYPE { NOTIFICATION_TYPE_STANDARD = main_layer_z::kBanner, NOTIFICATION_TYPE_TOURNAMENT };

// A banner that slides down from the top edge of the screen. A NotificationStack creates the banner and is notified
// when the banner is removed. The banner is a child of the current scene's main layer.
class IncomingNotificationView : public engine::Layer {
public:
    // `persisted` is true if the banner was removed together with its scene.
    using RemoveCallback = std::function<void(IncomingNotificationView&, bool persisted)>;

    explicit IncomingNotificationView(Banner banner) : banner_(std::move(banner)) {}

    // Adds the banner to the main layer. `zOffset` is the number of banners above it in the same stack. `yOffset` is
    // its distance from the top edge of the screen.
    void createAndShowPopUp(int zOffset, float yOffset);
    void updateNotification(const Banner& banner);  // also restarts the timer
    // If `url` is empty, shows the challenger's picture from the cache on the device, if there is one.
    void updatePlayerPicture(const std::string& url);
    void adjustPosition(float yOffset);
    void setTimeToLive(int ttl);

    // Sets the value that the RemoveCallback receives as `persisted` after removeDialog().
    void setPersistance(bool persists) { shouldReappearInNextScene_ = persists; }
    void setRemoveCallback(RemoveCallback callback) { removeCallback_ = std::move(callback); }
    // Slides the banner out, and then removes it. The RemoveCallback is called immediately. Further calls have no
    // effect.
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
    void showText();  // also adjusts the height of the banner
    void scheduleRemoval(int secondsUntilRemoval);
    void addChallengerPicture();
    void showPositiveNegativeButtons();
    void acceptTouchesOnIncomingMessage();
    void positiveNegativePressed(bool accepted);
    void blockTouchesDuringRemoval();
    void notifyManagerOfRemoval();

    Banner banner_;
    std::int64_t removalUtcSeconds_ = 0;
    RemoveCallback removeCallback_;
    engine::Ref<engine::NineSlice> background_;
    engine::Ref<QuobiLabel> textLabel_;
    engine::Ref<RoundPicture> challengerPicture_;
    engine::ActionHandle slideAction_;
    bool shouldReappearInNextScene_ = false;
    bool isBeingRemoved_ = false;

public:  // The rest of this class is unused so far, but kept for later features.
    std::int64_t getRemainingTime() const;
    int getPriority() const;

private:  // only for Banner::Kind::Message, which is unused so far
    void loadMessagePicture();
    void addInviteButton();
    void buttonPressed();

    PictureDownloads downloads_{"IncomingNotificationView::createAndShowPopUp"};
};
