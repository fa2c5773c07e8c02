#include "dialogs/contents/party_pop_up.h"

#include "controller/base/current_table.h"
#include "controller/flow/navigation.h"
#include "controller/game_controller.h"
#include "controller/overlays/dialogs.h"
#include "controller/play/joining.h"
#include "controller/play/party.h"
#include "controller/social/nearby.h"
#include "dialogs/contents/dialog_touches.h"
#include "dialogs/contents/text_field.h"
#include "widgets/kit.h"
#include "widgets/panels/icon_button.h"

using namespace engine;

namespace {

constexpr Size kPanelSize{570, 677};
constexpr Size kCardSize{524, 200};
constexpr float kCardStep = kCardSize.height + 19;
constexpr float kTitleY = 162;
constexpr float kButtonWidth = 238;

Ref<IconButton> makeCardButton(IconButton::Look look, const std::string& caption, MenuItem::Handler whenTapped = {}) {
    look.width = kButtonWidth;
    look.iconGap = 16;
    look.captionCentred = true;
    return create<IconButton>(look, caption, std::move(whenTapped));
}

bool acceptPress() {
    if (!controller().navigation().requireOnline()) return false;
    playTapSound();
    return true;
}

// Returns the party code. If the player has pasted a whole invitation, extracts the code from the link in it.
std::string codeIn(std::string text) {
    constexpr std::string_view kCode = "message=";
    const std::size_t link = text.find(kCode);
    if (link == std::string::npos) return text;
    text.erase(0, link + kCode.size());
    return text.substr(0, text.find_first_of("& \n"));
}

void createPartyButtonSelector() {
    if (!acceptPress()) return;
    controller().dialogs().removePartyDialog();
    controller().party().createAPartyTable();
}

void searchNearbyPartyButtonSelector() {
    if (!acceptPress()) return;
    // Disables the button "NEARBY PARTIES" before the search starts, because a search that fails immediately enables
    // the button again.
    controller().nearby().disableOrEnableSearchNearbyBtn(false);
    controller().nearby().nearbyActions(NEARBY_ACTIONS::Subscribe);
}

}  // namespace

PartyPopUp::PartyPopUp() : PopUpDialogOf(DialogSlot::Party) {
    Node& panel = replacePanel("party_overlay.png", kPanelSize);
    menu_ = put(panel, create<Menu>(), {}, 1);
    acceptTouchesOnDialogMenu(*menu_);

    const Vec2 middle = panel.at(0.5f, 0.5f);
    addJoinCard(panel, middle + Vec2{0, kCardStep});
    addCreateCard(middle);
    addNearbyCard(middle - Vec2{0, kCardStep});

    // This label is always hidden, because a message dialog reports a wrong code. It is kept for later features.
    constexpr char kWrongCode[] = "INCORRECT CODE. PLEASE CHECK THE PARTY CODE AND TRY AGAIN.";
    put(panel, makeLabel(kWrongCode, fonts::kMedium, 16, colors::black), middle)->setVisible(false);
}

void PartyPopUp::addJoinCard(Node& panel, Vec2 position) {
    const auto card = put(panel, makeNineSlice("party_joinbg.png", kCardSize), position);
    const float middle = card->width() / 2;
    put(*card, makeLabel("JOIN PARTY", fonts::kBold, 35, {133, 58, 11}), {middle, kTitleY + 6});

    partyCodeBox_ = putTextField(*card,
                                 {.mark = "party_join_icon.png",
                                  .box = "party_joineditbox.png",
                                  .width = 0.65f * card->width(),
                                  .placeholder = "     ENTER PARTY CODE ",
                                  .placeholderColor = colors::orange,
                                  .maxLength = 20},
                                 {middle, 113});
    partyCodeBox_->setReader(codeIn);
    partyCodeBox_->setDelegate(this);

    const auto button = makeCardButton({.picture = "party_joinbtn.png",
                                        .icon = "party_joinicon.png",
                                        .divider = "party_joinline.png",
                                        .font = fonts::kBold},
                                       "JOIN ", [this] { joinPartyButtonSelector(); });
    put(*menu_, button, {position.x, card->bounds().y + 48});
}

void PartyPopUp::addCreateCard(Vec2 position) {
    const auto card =
        put(*menu_, makeButton(makeNineSlice("party_createbg.png", kCardSize), createPartyButtonSelector), position);
    const auto title = put(*card, makeLabel("CREATE PARTY", fonts::kMedium, 35), {card->width() / 2, kTitleY});
    const auto subtitle = makeLabel("CREATE AND INVITE YOUR FRIENDS IN THE PARTY", fonts::kMedium, 20);
    shrinkToWidth(*subtitle, card->width() - 40);
    putBelow(*title, subtitle, 6);
    const auto button = makeCardButton({.picture = "party_createbtn.png",
                                        .icon = "party_createicon.png",
                                        .divider = "party_createline.png",
                                        .color = {234, 91, 3}},
                                       "NEW PARTY");
    putBelow(*subtitle, button, 22);
}

void PartyPopUp::addNearbyCard(Vec2 position) {
    nearbyCard_ = makeButton(makeNineSlice("party_nearbybg.png", kCardSize), searchNearbyPartyButtonSelector);
    put(*menu_, nearbyCard_, position);
    const auto title = put(*nearbyCard_, makeLabel("NEARBY PARTIES", fonts::kMedium, 35), nearbyCard_->at(0.5f, 0.7f));
    const auto button = makeCardButton({.picture = "party_nearbybtn.png",
                                        .icon = "party_nearbyicon.png",
                                        .divider = "party_nearbyline.png",
                                        .font = fonts::kBold},
                                       "SEARCH ");
    putBelow(*title, button, 16);
}

void PartyPopUp::joinPartyButtonSelector() {
    if (acceptPress() && joinByCode(3)) controller().party().setJoinPartyStatus(true);
}

void PartyPopUp::returnPressed(EditBox&) { joinByCode(2); }

bool PartyPopUp::joinByCode(int secondsOfNotice) {
    const std::string enteredPartyCode = partyCodeBox_->string();
    if (enteredPartyCode.empty()) {
        controller().dialogs().showMessageDialogWithTimeout(POPUP_TYPE::Message, "ENTER PARTY CODE", secondsOfNotice);
        return false;
    }
    partyCodeBox_->setString("");
    controller().joining().joinPublicTable(game_type::kParty, enteredPartyCode);
    return true;
}
