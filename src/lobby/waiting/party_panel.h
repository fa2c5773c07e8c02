#pragma once

#include <cstdint>

#include "widgets/kit.h"

class NearbyRow;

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
    void refresh(std::int64_t timeLeft);
    // If no time is left, shows the text that the party is waiting for players.
    void showCountdown(std::int64_t timeLeft);
    void showSeconds(std::int64_t timeLeft);

    void setNearbyCheckBox(bool ticked);
    void animateChatButton();
    void turnChatExcalmationOff();
    void onShareClosed();

private:
    void addCodeBox(float y);
    void addShareButtons();
    void addCountdownRow(float y);
    void addStartRow(float y);
    void showPartyAdminElements(bool isAdmin, bool hasTime);
    void updateTimeLabelPos();
    void nearByCheckbox(bool ticked);

    engine::Ref<engine::Menu> menu_;
    engine::Ref<PartyNameBox> nameBox_;
    engine::Ref<engine::Node> codeBox_;
    engine::Ref<QuobiLabel> code_;
    engine::Ref<engine::MenuItem> whatsAppButton_;
    engine::Ref<engine::MenuItem> shareButton_;
    engine::Ref<NearbyRow> nearbyRow_;
    engine::Ref<QuobiLabel> prefix_;
    engine::Ref<QuobiLabel> seconds_;
    engine::Ref<QuobiLabel> suffix_;
    engine::Ref<QuobiLabel> waitingForPlayers_;
    engine::Ref<engine::MenuItem> addTimeButton_;
    engine::Ref<engine::MenuItem> startButton_;
    engine::Ref<engine::Node> waitingBar_;
    engine::Ref<engine::MenuItem> chatButton_;
    engine::Ref<engine::Sprite> chatMark_;
    engine::Vec2 chatPlace_;
};

}  // namespace lobby
