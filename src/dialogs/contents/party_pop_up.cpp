/*
 * Offers three cards, one above the other: join a party by code, create one, or search for parties
 * nearby. The buttons sit in one menu over the panel, which must exist before the cards are added.
 * Taps on them first pass acceptTapIfOnline, which stops the action when there is no connection.
 * Text typed or pasted into the code box is reduced to a bare code by its input filter, and both
 * the join button and the return key hand that code to tryJoinByEnteredCode.
 */
#include "dialogs/contents/party_pop_up.h"

#include "controller/base/current_table.h"
#include "controller/flow/navigation.h"
#include "controller/game_controller.h"
#include "controller/overlays/dialogs.h"
#include "controller/play/party.h"
#include "controller/play/seat_manager.h"
#include "controller/social/nearby_party_discovery.h"
#include "dialogs/contents/dialog_touches.h"
#include "dialogs/contents/text_field.h"
#include "widgets/kit.h"
#include "widgets/panels/icon_button.h"

using namespace engine;

namespace {

// The three cards and the two spaces of 19 between them take 3 * 200 + 2 * 19 = 638 of the height,
// which leaves 19.5 above and below. At the sides 23 remain. A change to one of these sizes
// affects the others.
constexpr Size kPanelSize{570, 677};
constexpr Size kCardSize{524, 200};
constexpr float kCardDistance = kCardSize.height + 19;
// Measured from the card's lower edge, so the title's centre is 38 below the top of a card 200
// high.
constexpr float kTitleY = 162;
constexpr float kButtonWidth = 238;

// The style is a copy, so the shared width, gap and centring can be filled in here without
// touching the caller's value. Without a handler the button is just a part of a card that takes
// the tap itself.
Ref<IconButton> makeCardButton(IconButton::Style style, const std::string& caption, MenuItem::Handler onTapped = {}) {
    style.width = kButtonWidth;
    style.iconGap = 16;
    style.isCaptionCentered = true;
    return create<IconButton>(style, caption, std::move(onTapped));
}

bool acceptTapIfOnline() {
    // The check comes first, so a tap that is refused makes no tap sound.
    if (!controller().navigation().checkOnlineOrShowRetryDialog()) return false;
    playTapSound();
    return true;
}

// Returns the party code without blanks. If the player has pasted a whole invitation, extracts the code from the link
// in it.
std::string extractPartyCode(std::string text) {
    constexpr std::string_view kCodeParameter = "message=";
    const std::size_t position = text.find(kCodeParameter);
    if (position == std::string::npos) {
        // A bare code may have blanks anywhere in it: "AB 12" becomes "AB12".
        std::erase_if(text, [](char c) { return c == ' ' || c == '\n'; });
        return text;
    }
    text.erase(0, position + kCodeParameter.size());
    // The code ends at the first "&", space or line break. "message=AB12&x=1" is first cut to
    // "AB12&x=1" and then to "AB12". If none of these follows, find_first_of returns npos and
    // substr takes the whole rest.
    return text.substr(0, text.find_first_of("& \n"));
}

void createPartyButtonSelector() {
    if (!acceptTapIfOnline()) return;
    // The dialog is removed before the table is created. This is a free function, so it uses
    // nothing of the removed dialog afterwards.
    controller().dialogs().removePartyDialog();
    controller().party().createAPartyTable();
}

void searchNearbyPartyButtonSelector() {
    if (!acceptTapIfOnline()) return;
    // The search button is switched before the subscription starts, so a result that arrives at
    // once and switches it back is not overwritten.
    controller().nearbyPartyDiscovery().disableOrEnableSearchNearbyBtn(false);
    controller().nearbyPartyDiscovery().nearbyActions(NEARBY_ACTIONS::Subscribe);
}

}  // namespace

PartyPopUp::PartyPopUp() : PopUpDialogOf(DialogSlot::Party) {
    Node& panel = replacePanel("party_overlay.png", kPanelSize);
    // The menu is at the panel's origin, so positions worked out for the panel also hold for the
    // buttons in the menu. Its z of 1 keeps them above the join card, which is put on the panel
    // itself.
    cardMenu_ = put(panel, create<Menu>(), {}, 1);
    acceptTouchesOnDialogMenu(*cardMenu_);

    const Vec2 middle = panel.at(0.5f, 0.5f);
    addJoinPartyCard(panel, middle + Vec2{0, kCardDistance});
    addCreatePartyCard(middle);
    addNearbyPartiesCard(middle - Vec2{0, kCardDistance});

    // This label is always hidden, because a message dialog reports a wrong code. It is kept for later features.
    constexpr char kWrongCode[] = "INCORRECT CODE. PLEASE CHECK THE PARTY CODE AND TRY AGAIN.";
    put(panel, makeLabel(kWrongCode, fonts::kMedium, 16, colors::black), middle)->setVisible(false);
}

void PartyPopUp::addJoinPartyCard(Node& panel, Vec2 position) {
    const auto card = put(panel, makeNineSlice("party_joinbg.png", kCardSize), position);
    const float middle = card->width() / 2;
    put(*card, makeLabel("JOIN PARTY", fonts::kBold, 35, {133, 58, 11}), {middle, kTitleY + 6});

    partyCodeBox_ = putTextField(*card,
                                 {.iconFrameName = "party_join_icon.png",
                                  .boxFrameName = "party_joineditbox.png",
                                  .boxWidth = 0.65f * card->width(),
                                  .placeholderText = "     ENTER PARTY CODE ",
                                  .placeholderColor = colors::orange,
                                  .maxLength = 20},
                                 {middle, 113});
    // The filter makes the box hold the code itself, so tryJoinByEnteredCode can use the text as
    // it is.
    partyCodeBox_->setInputFilter(extractPartyCode);
    // As the delegate, the dialog receives onReturnPressed.
    partyCodeBox_->setDelegate(this);

    const auto button = makeCardButton({.backgroundFrameName = "party_joinbtn.png",
                                        .iconFrameName = "party_joinicon.png",
                                        .dividerFrameName = "party_joinline.png",
                                        .font = fonts::kBold},
                                       "JOIN ", [this] { joinPartyButtonSelector(); });
    // The button belongs to the menu and not to the card, so its place is given in the panel's
    // coordinates. The panel's middle is at 338.5, the card's centre at 557.5 and its lower edge
    // at 457.5, which puts the button at 505.5.
    put(*cardMenu_, button, {position.x, card->bounds().y + 48});
}

void PartyPopUp::addCreatePartyCard(Vec2 position) {
    // The whole card is the button here. The "NEW PARTY" button inside has no handler of its own
    // and is there for its looks.
    const auto card = put(
        *cardMenu_, makeButton(makeNineSlice("party_createbg.png", kCardSize), createPartyButtonSelector), position);
    const auto title = put(*card, makeLabel("CREATE PARTY", fonts::kMedium, 35), {card->width() / 2, kTitleY});
    const auto subtitle = makeLabel("CREATE AND INVITE YOUR FRIENDS IN THE PARTY", fonts::kMedium, 20);
    shrinkToWidth(*subtitle, card->width() - 40);
    putBelow(*title, subtitle, 6);
    const auto button = makeCardButton({.backgroundFrameName = "party_createbtn.png",
                                        .iconFrameName = "party_createicon.png",
                                        .dividerFrameName = "party_createline.png",
                                        .color = {234, 91, 3}},
                                       "NEW PARTY");
    putBelow(*subtitle, button, 22);
}

void PartyPopUp::addNearbyPartiesCard(Vec2 position) {
    // As with the card for creating a party, a tap anywhere on the card starts the search, and the
    // inner button has no handler.
    nearbyPartiesCard_ = makeButton(makeNineSlice("party_nearbybg.png", kCardSize), searchNearbyPartyButtonSelector);
    put(*cardMenu_, nearbyPartiesCard_, position);
    const auto title =
        put(*nearbyPartiesCard_, makeLabel("NEARBY PARTIES", fonts::kMedium, 35), nearbyPartiesCard_->at(0.5f, 0.7f));
    const auto button = makeCardButton({.backgroundFrameName = "party_nearbybtn.png",
                                        .iconFrameName = "party_nearbyicon.png",
                                        .dividerFrameName = "party_nearbyline.png",
                                        .font = fonts::kBold},
                                       "SEARCH ");
    putBelow(*title, button, 16);
}

void PartyPopUp::joinPartyButtonSelector() {
    // The order of the conditions matters: without a connection no join is attempted, and the
    // status is set after a code has been handed over, not for an empty box.
    if (acceptTapIfOnline() && tryJoinByEnteredCode(3)) controller().party().setJoinPartyStatus(true);
}

// The return key shares the join step with the button, but shows the notice about an empty box for
// 2 seconds instead of 3.
void PartyPopUp::onReturnPressed(EditBox&) { tryJoinByEnteredCode(2); }

bool PartyPopUp::tryJoinByEnteredCode(int noticeSeconds) {
    // The text is copied because the box is cleared before the code is used.
    const std::string enteredPartyCode = partyCodeBox_->string();
    if (enteredPartyCode.empty()) {
        controller().dialogs().showMessageDialogWithTimeout(POPUP_TYPE::Message, "ENTER PARTY CODE", noticeSeconds);
        return false;
    }
    partyCodeBox_->setString("");
    controller().seatManager().joinPublicTable(game_type::kParty, enteredPartyCode);
    // True means that the join has been requested, not that the player has a seat.
    return true;
}
