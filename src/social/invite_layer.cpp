#include "social/invite_layer.h"

#include "controller/base/analytics.h"
#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/game_controller.h"
#include "controller/play/invitations.h"
#include "controller/play/party.h"
#include "platform/log_line.h"
#include "session/main_app.h"
#include "social/invite_row.h"
#include "social/panel_look.h"

using namespace engine;
using namespace social_look;

namespace {

constexpr int kStripHeight = 70;
constexpr float kSearchBarWidth = 520;
constexpr int kLongestSearch = 20;

void challenge(const std::vector<std::string>& friends) {
    const std::string tableId = controller().table().currentTableId();
    if (tableId.empty()) {
        controller().party().sendPartyChallenge(friends);
    } else {
        controller().invitations().sendGameChallenge(tableId, friends);
    }
    const std::string range = controller().analytics().getRangeForPlayersInvited(static_cast<int>(friends.size()));
    controller().analytics().logAnalyticsEvent("Challenge_Made_Fb", {{"Number of players Challenged", range}});
}

// Only reports the number of selected contacts, because the game cannot send invitations to them.
void invite(const std::vector<std::string>& contacts) {
    const std::string range = controller().analytics().getRangeInvitedPlayers(static_cast<int>(contacts.size()));
    controller().analytics().logAnalyticsEvent("Friend_Invite_Fb", {{"Number Of Players Invited", range}});
}

// Adds a "SELECT ALL" check box at the right end of the search bar. It is unused so far and therefore hidden, but kept
// for later features.
void addSelectAllBox(Node& bar) {
    const auto box = makeSprite("selectallbg.png");
    put(bar, box, {bar.width() - box->width() / 2 - 2, bar.height() / 2})->setVisible(false);
    const auto check = putFromLeft(*box, makeSprite("invitecheckbox.png"), {6, box->height() / 2});
    putBeside(*check, makeParagraph("SELECT ALL", fonts::kMedium, 14, colors::white, box->width() / 2), Side::Right, 6);
}

}  // namespace

InviteLayer::InviteLayer() : SlidePanelOf(kSlidesSilently) {
    box_ = putBoxUnderTitle(kBoxWidth, palette::kYellowPanel, safeAreaTop());
    title_ = putTitle(*box_, "CHALLENGE");
    float top = createTabSwitchButtons(box_->height());
    top = showSelectedPlaceHolder(top);
    top = createTextField(top);
    showFriends(top);
}

float InviteLayer::createTabSwitchButtons(float top) {
    const auto switchTab = [this](TabPair::Tab tab) { switchTabToInvite(tab == TabPair::Tab::Right); };
    tabs_ = put(*box_, create<TabPair>("CHALLENGE", "INVITE", Size{kBoxWidth, 0}, switchTab), {0, top});
    return tabs_->bounds().y;
}

float InviteLayer::showSelectedPlaceHolder(float top) {
    const float middle = top - 56;
    const Size stripSize{0.8f * kBoxWidth, kStripHeight};

    strip_ = put(*box_, YarvelPageView::createYarvelPageView(), {10, middle - stripSize.height / 2});
    strip_->setSourceScreen("invite");
    strip_->setRemoveCallback([this](const std::string& jid) { removeSelectedFromVector(jid); });
    strip_->setContentSize(stripSize);
    strip_->resizePageView(static_cast<int>(stripSize.width), kStripHeight);
    strip_->hideMockView(false);
    strip_->CreateInviteMockView();

    const auto hint = makeParagraph("You can receive free energy from friends", fonts::kMedium, 28, colors::black,
                                    stripSize.width - 40);
    energyHint_ = put(*box_, hint, {strip_->x() + stripSize.width / 2, middle});

    goButton_ = makeButton("invitegobtn.png", [this] { goButtonPressed(); });
    goButton_->setDisabledPicture(makeSprite("invitegobtn_disabled.png"));
    putButton(*box_, goButton_, {kBoxWidth - 20 - goButton_->width() / 2, middle});
    return middle - goButton_->height() / 2;
}

float InviteLayer::createTextField(float top) {
    const auto bar = makeNineSlice("searchbar9patch.png", {kSearchBarWidth, 0});
    put(*box_, bar, {kBoxWidth / 2, top - bar->height()});
    const auto magnifier = putFromLeft(*bar, makeSprite("magni_icon.png"), {1, bar->height() / 2});

    const float left = magnifier->bounds().right();
    searchBox_ = create<EditBox>(Size{kSearchBarWidth - left - 10, 39}, makeNineSlice("searchbg_9.png"));
    searchBox_->setFont(fonts::kMedium, 24);
    searchBox_->setTextColor(palette::kTypedText);
    searchBox_->setPlaceholder("Search... ");
    searchBox_->setPlaceholderColor(colors::orange);
    searchBox_->setMaxLength(kLongestSearch);
    searchBox_->setReturnKey(EditBox::ReturnKey::Search);
    searchBox_->setInitialCapitals(true);
    searchBox_->setDelegate(this);
    putFromLeft(*bar, searchBox_, {left, magnifier->y()});
    addSelectAllBox(*bar);
    return bar->bounds().y;
}

void InviteLayer::showFriends(float top) {
    const auto count = [this] {
        return isOpen() ? static_cast<int>(choice_.listed().size()) / InviteRow::kSlots + 1 : 0;
    };
    const auto make = [this](int number) {
        return create<InviteRow>(choice_, number, [this](const std::string& key) { friendSelected(key); });
    };
    const RowList::Rows rows{.count = count, .height = [](int) { return InviteRow::kHeight; }, .make = make};
    grid_ = put(*box_, create<RowList>(Size{kBoxWidth, top - 10 - kFootHeight}, rows), {0, kFootHeight});
    putFoot(*box_, kFootHeight);
}

void InviteLayer::showing(bool again) {
    if (again) quobi::logLine("InviteLayer", "Will show invite layer");
    tabs_->select(TabPair::Tab::Left);
    searchBox_->setEnabled(true);
    switchTabToInvite(false);
}

void InviteLayer::hiding() {
    quobi::logLine("InviteLayer", "Will hide invite layer");
    searchBox_->setEnabled(false);  // also closes the keyboard
}

void InviteLayer::switchTabToInvite(bool toInvite) {
    clearAllPreviouslySelected(toInvite ? LIST_TYPE::Contacts : LIST_TYPE::GameFriends);
    strip_->setVisible(!toInvite);
    energyHint_->setVisible(toInvite);
    searchBox_->setString("");
    initFriendListWithText("");
    showSelection();
}

void InviteLayer::initFriendListWithText(const std::string& text) {
    choice_.filterFriendListFor(g_mainApp->GetFriendStore().GetFriendListContainingString(text),
                                controller().me().getMineInfo().get());
    grid_->reload();
}

void InviteLayer::updateInvitePageView(const std::string& playerId, const std::string& pictureUrl) {
    if (strip_->isVisible()) strip_->updatePlayerAvatars(playerId, "", pictureUrl);
}

void InviteLayer::friendSelected(const std::string& key) {
    playTapSound();
    const bool ticked = choice_.selected().toggle(key);
    if (isChallenging() && ticked) addToStrip(key);
    if (isChallenging() && !ticked) deselectInvite(key);
    showSelection();
}

// Adds a friend to the row of selected players above the grid, with the picture from the grid. That picture is already
// in the cache.
void InviteLayer::addToStrip(const std::string& jid) {
    strip_->addInvitedPlayerToPageView(jid);
    const auto known = g_mainApp->GetFriendStore().GetFriendByJabberId(jid);
    if (known && !known->getImageLink().empty()) updateInvitePageView(jid, known->getImageLink());
}

void InviteLayer::removeSelectedFromVector(const std::string& jid) {
    choice_.selected().remove(jid);
    showSelection();
}

void InviteLayer::clearAllPreviouslySelected(LIST_TYPE nextTab) {
    choice_.beginTab(nextTab);
    strip_->ErasePageViewDataAndCLeanUp(false);
}

void InviteLayer::showSelection() {
    for (InviteRow* row : grid_->rowsInView<InviteRow>()) row->showTicks(choice_);
    goButton_->setEnabled(!choice_.selected().empty());
}

void InviteLayer::goButtonPressed() {
    // Sending a challenge may make the player leave the current table, which can remove this panel. So the panel closes
    // first.
    const std::vector<std::string> selected = choice_.selected().ids();
    const auto send = isChallenging() ? challenge : invite;
    animateToShow(false);
    send(selected);
}

void InviteLayer::showCloseButton() {
    title_->showCloseButton([this] { backButton(); });
}
