/*
 * Lays out the current party's name and code, a share button and a check box for nearby
 * publishing, from the top of the panel down. Most elements hang from the one above, so moving one
 * shifts those below it, and the spare height is spread between them as equal gaps. The name and
 * code are read once, when the dialog is built. Sharing and closing use free functions that go
 * through the controller, while the check box calls back into the dialog.
 */
#include "dialogs/contents/party_info_pop_up.h"

#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/game_controller.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "controller/social/nearby_party_discovery.h"
#include "controller/social/sharing.h"
#include "table/yarvel_game.h"
#include "widgets/kit.h"
#include "widgets/panels/icon_button.h"

using namespace engine;

namespace {

// The total height of the elements in the panel. The remaining height is divided among the gaps.
constexpr float kContentHeight = 300;
// A panel 700 high has gaps of (700 - 300) / 8 = 50. The gaps stay positive while the visible
// height is above about 714, as the panel takes 0.42 of it.
constexpr int kGapCount = 8;

// Without a current game the name and the code are empty, and the dialog is still built.
std::string partyName() {
    return controller().table().currentGame() ? controller().table().currentGame()->getPartyName() : "";
}
std::string partyCode() {
    return controller().table().currentGame() ? controller().table().currentGame()->getPartyCode() : "";
}

void closePartyInfoDialog() { controller().dialogs().removePartyInfoDialog(); }

void whatsappButtonCallback() {
    // The prefix is the one that extractPartyCode in party_pop_up.cpp searches for in pasted text.
    // Change both together, or pasted invitations may no longer yield a code.
    controller().sharing().callShareViaWhatsApp("source_result", "message=" + partyCode(), "");
}

void facebookButtonCallback() {
    // The dialog goes first, so that the invite layer or the notice does not open over it. Nothing
    // after this line uses the dialog.
    closePartyInfoDialog();
    if (controller().me().isLoggedInViaFacebook()) return controller().panels().showInviteLayer();
    controller().dialogs().showMessageDialogWithTimeout(POPUP_TYPE::Message,
                                                        "You are not logged in to Facebook. Login now.", 2);
}

Ref<Node> makeHeading(const std::string& text) {
    const auto label = makeLabel(text, fonts::kMedium, 20);
    // The heading is as wide as its text plus 20 at either side.
    const auto heading = makeNineSlice("pc_heading.png", {label->width() + 40, 0});
    putInCenter(*heading, label);
    return heading;
}

// Adds a WhatsApp button and returns it. Also adds a Facebook button, which is kept for later features. It is hidden,
// because the game does not offer sharing on Facebook.
Ref<Node> addShareButtons(Node& panel, const Node& nodeAbove, float gap) {
    const float width = 0.4f * panel.width();
    const auto whatsapp = create<IconButton>(IconButton::Style{.backgroundFrameName = "pc_wappbtn.png",
                                                               .iconFrameName = "pc_wappicon.png",
                                                               .dividerFrameName = "pc_wappline.png",
                                                               .width = width},
                                             "SHARE", whatsappButtonCallback);
    // This must come before the second button is placed, because that one copies the height of
    // this one.
    moveBeside(nodeAbove, *whatsapp, Side::Below, gap);

    const auto facebook = create<IconButton>(IconButton::Style{.backgroundFrameName = "pc_fbbtn.png",
                                                               .iconFrameName = "pc_fbicon.png",
                                                               .dividerFrameName = "pc_fbline.png",
                                                               .width = width},
                                             "SHARE", facebookButtonCallback);
    // The right edge is 40 from the panel's. In a panel 500 wide the button is 200 wide, its
    // centre is at 500 - 40 - 100 = 360 and its edge at 460.
    facebook->setPosition({panel.width() - 40 - width / 2, whatsapp->y()});
    facebook->setVisible(false);

    put(panel, create<Menu>(whatsapp, facebook));
    return whatsapp;
}

}  // namespace

PartyInfoPopUp::PartyInfoPopUp() : PopUpDialogOf(DialogSlot::PartyInfo) {
    Node& panel = replacePanel("pc_popupbg.png", {0.8f * visibleSize().width, 0.42f * visibleSize().height});
    const float gap = (panel.height() - kContentHeight) / kGapCount;
    const auto makeLine = [&panel] { return makeNineSlice("pc_orangeline.png", {panel.width() - 12, 0}); };
    // The centre of the close button is 10 inside the corner in both directions, and its z of 1
    // lifts it over the panel's other elements.
    putButton(panel, makeButton("pc_crossbtb.png", closePartyInfoDialog), panel.at(1, 1) - Vec2{10, 10}, 1);

    const auto nameHeading = makeHeading("PARTY NAME");
    put(panel, nameHeading, {panel.width() / 2, panel.height() - nameHeading->height() / 2});
    // This space is left for the name, which is added below. With a gap of 50 it is 148 high, and
    // the name's centre is 26 + 50 = 76 above the line, near the middle.
    const auto nameLine = putBelow(*nameHeading, makeLine(), 48 + 2 * gap);
    const auto name = makeLabel(capitalizeFirstLetter(partyName()), fonts::kMedium, 40, colors::black);
    shrinkToWidth(*name, panel.width() - 60);
    put(panel, name, nameLine->position() + Vec2{0, 26 + gap});

    const auto codeHeading = putBelow(*nameLine, makeHeading("PARTY CODE"), 0);
    const auto codeBox = putBelow(*codeHeading, makeSprite("pc_dottedbox.png"), gap);
    shrinkToWidth(*putInCenter(*codeBox, makeLabel(partyCode(), fonts::kMedium, 40)), codeBox->width() - 30);
    const auto share = addShareButtons(panel, *codeBox, gap);

    // The line takes its x from the share button and its y from that button's lower edge, so it
    // follows when the elements above move.
    const auto lastLine = put(panel, makeLine(), {share->x(), share->bounds().y - gap});
    publishNearbyCheckBox_ = create<PublishNearbyCheckBox>([this](bool ticked) { nearByCheckbox(ticked); });
    // The check box is halfway between the panel's lower edge and the line, raised by 3. For a
    // line at y = 90 it is at 48.
    put(panel, publishNearbyCheckBox_, {lastLine->x(), lastLine->y() / 2 + 3});
}

// Starts or stops publishing the party nearby. The check box does not change until the nearby service has confirmed
// this.
void PartyInfoPopUp::nearByCheckbox(bool ticked) {
    // The tick is undone before the service is asked. In the other order, a confirmation that came
    // at once through setNearbyCheckBox would be overwritten.
    publishNearbyCheckBox_->setChecked(!ticked);
    controller().nearbyPartyDiscovery().nearbyActions(ticked ? NEARBY_ACTIONS::Publish : NEARBY_ACTIONS::StopPublish);
}
