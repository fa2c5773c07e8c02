#pragma once

#include <cstdint>

#include "widgets/kit.h"

class PublishNearbyCheckBox;

namespace lobby {

class PartyNameBox;

// The panel of the party room: the party's name and code, buttons that invite players, the time until the start, and
// the admin's buttons. The buttons call the controller directly. The position of this node is its center.
class PartyPanel : public engine::Node {
public:
    static void startPartySelector();

    PartyPanel();
    ~PartyPanel() override;

    PartyNameBox& nameBox() const { return *nameBox_; }

    // Shows the current state of the party. Only the admin sees the admin's buttons.
    void refresh(std::int64_t secondsUntilStart);
    // Shows the seconds until the start. If no time is left, shows the text "WAITING FOR PLAYERS..." instead.
    void showCountdown(std::int64_t secondsUntilStart);
    void showSecondsUntilStart(std::int64_t secondsUntilStart);

    void setNearbyCheckBox(bool ticked);
    void animateChatButton();
    void turnChatExcalmationOff();
    void onShareClosed();

private:
    void addPartyCodeBox(float y);
    void addShareButtons();
    void addCountdownRow(float y);
    void addStartButtonRow(float y);
    void showPartyAdminElements(bool isAdmin, bool hasTime);
    void updateTimeLabelPos();
    void nearByCheckbox(bool ticked);

    engine::Ref<engine::Menu> buttonMenu_;
    engine::Ref<PartyNameBox> nameBox_;
    engine::Ref<engine::Node> partyCodeBox_;
    engine::Ref<QuobiLabel> partyCodeLabel_;
    engine::Ref<engine::MenuItem> whatsAppButton_;
    engine::Ref<engine::MenuItem> shareButton_;
    engine::Ref<PublishNearbyCheckBox> publishNearbyCheckBox_;
    engine::Ref<QuobiLabel> countdownPrefixLabel_;
    engine::Ref<QuobiLabel> countdownSecondsLabel_;
    engine::Ref<QuobiLabel> countdownSuffixLabel_;
    engine::Ref<QuobiLabel> waitingForPlayersLabel_;
    engine::Ref<engine::MenuItem> addTimeButton_;
    engine::Ref<engine::MenuItem> startButton_;
    engine::Ref<engine::Node> waitingForAdminBar_;
    engine::Ref<engine::MenuItem> chatButton_;
    engine::Ref<engine::Sprite> chatAlertMark_;
    engine::Vec2 chatButtonPosition_;
};

}  // namespace lobby
