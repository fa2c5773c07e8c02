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

// Also the z order of the first banner of a stack.
enum INCOMING_NOTIFICATION_TYPE { NOTIFICATION_TYPE_STANDARD = main_layer_z::kBanner, NOTIFICATION_TYPE_TOURNAMENT };

// One banner that slides down from the top edge of the running scene's main layer, which owns it. The
// NotificationManager makes it, and hears when it goes.
class IncomingNotificationView : public engine::Layer {
public:
    // `persisted`: it goes with its scene, and is to be shown again in the next.
    using RemoveCallback = std::function<void(IncomingNotificationView&, bool persisted)>;

    explicit IncomingNotificationView(Banner banner) : banner_(std::move(banner)) {}

    // With the number of banners of its stack that came before it, and how far below the top edge it rests.
    void createAndShowPopUp(int zOffset, float yOffset);
    void updateNotification(const Banner& banner);  // another text takes its place
    // Without an address, the picture has come with the challenger's card.
    void updatePlayerPicture(const std::string& url);
    void adjustPosition(float yOffset);
    void setTimeToLive(int ttl);

    // With true it is shown again in the next scene, whatever has taken it away.
    void setPersistance(bool persists) { persistance_ = persists; }
    void setRemoveCallback(RemoveCallback callback) { removeCallback_ = std::move(callback); }
    // Tells the manager, once, and slides out.
    void removeDialog();

    const Banner& banner() const { return banner_; }
    float getNotificationHeight() const { return panel_->height(); }

    void leave() override;

private:
    // In fractions of the banner's width.
    struct TextColumn {
        float middle;
        float width;
    };
    TextColumn textColumn() const;
    INCOMING_NOTIFICATION_TYPE type() const;
    void fitBannerToText();
    void leaveAfter(int ttl);
    void addChallenger();
    void addPicture();
    void addInviteButton();
    void showPositiveNegativeButtons();
    void positiveNegativePressed(bool accepted);
    void buttonPressed();
    void shieldPlace();
    void tellManager();

    Banner banner_;
    std::int64_t deadline_ = 0;
    RemoveCallback removeCallback_;
    engine::Ref<engine::NineSlice> panel_;
    engine::Ref<QuobiLabel> label_;
    engine::Ref<RoundPicture> challenger_;
    engine::ActionRun slide_;
    PictureLoads loads_{"IncomingNotificationView::createAndShowPopUp"};
    bool persistance_ = false;
    bool going_ = false;

public:  // Spare: nothing calls these.
    void acceptTouchesOnIncomingMessage();
    std::int64_t getRemainingTime() const;
    int getPriority() const;
};
