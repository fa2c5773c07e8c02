/*
 * Shows a player's card, which slides in empty and is filled later. The constructor creates all
 * parts with blank texts and hides the balances. updateProfileInfo() then writes the player's data
 * into them, stores the achievement ids and calls updateProfileScrollView(), which can be called
 * again once the list of achievements is known. The closing animation returns its duration to the
 * base class, which removes the dialog after that time.
 */
#include "dialogs/profile/profile_pop_up.h"

#include <cctype>

#include "controller/base/current_screen.h"
#include "controller/base/own_player.h"
#include "controller/economy/achievements.h"
#include "controller/economy/wallet.h"
#include "controller/game_controller.h"
#include "controller/screens/main_layer_z.h"
#include "platform/device/game_helper.h"
#include "platform/text/read_number.h"
#include "protocol/account/achievements.h"
#include "protocol/social/players.h"
#include "widgets/kit.h"

using namespace engine;

namespace {

constexpr Size kCardSize{500, 700};
constexpr float kCenterX = kCardSize.width / 2;
constexpr float kTextWidth = kCardSize.width - 60;
constexpr float kBalancesY = 440;
constexpr float kBalanceWidth = 0.45f * kCardSize.width;
constexpr float kBalanceScale = 0.85f;

constexpr float kSlideSeconds = 0.25f;

// The distance between the bottom of the screen and the card.
constexpr float kBottomInLobby = 177;
constexpr float kBottomInGame = 150;

void putHeading(Node& card, const Ref<QuobiLabel>& heading, const char* lineFrame, float y) {
    put(card, heading, {kCenterX, y});
    for (const Side side : {Side::Left, Side::Right}) putBeside(*heading, makeSprite(lineFrame), side, 8);
}

// Also rejects an empty text and a leading sign or space, so that a text which is no number is not
// read as progress.
bool beginsWithDigit(const std::string& text) {
    return !text.empty() && std::isdigit(static_cast<unsigned char>(text.front()));
}

}  // namespace

ProfilePopUp::ProfilePopUp() : PopUpDialogOf(DialogSlot::Info) {
    // The panel belongs to the base class, and this pointer refers to the current one. It must be
    // set before the methods below, which place their parts on it; another call of replacePanel()
    // would remove them all.
    profileCard_ = &replacePanel("playerprofile_bg.png", kCardSize);
    addPictureAndName();
    addBalancesNode();
    addStatistics();
    putHeading(*profileCard_, makeLabel("LATEST ACHIEVEMENTS", fonts::kMedium, 20), "line_2.png", 138);
    achievementRow_ = put(*profileCard_, create<AchievementRow>(), {kCenterX, 72});
}

void ProfilePopUp::onEnterStage() {
    // Entering again while the dialog is already on the stage must not restart the slide.
    if (isOnStage()) return;
    PopUpDialog::onEnterStage();
    slideIn();
}

void ProfilePopUp::addPictureAndName() {
    playerBadge_ = put(*profileCard_, create<PlayerBadge>(22), profileCard_->at(0.5f, 1));
    playerBadge_->addProgressRingBackground();
    playerNameLabel_ = put(*profileCard_, makeLabel("", fonts::kBold, 25), {kCenterX, 600});
    playerTitleLabel_ = put(*profileCard_, makeLabel("", fonts::kBold, 18), {kCenterX, 570});
}

void ProfilePopUp::addBalancesNode() {
    balancesNode_ = put(*profileCard_, create<Node>());
    // Stays hidden until showBalances() runs, so that the card does not show balances without
    // values while it waits for the data.
    balancesNode_->setVisible(false);
    trophyIcon_ = put(*balancesNode_, makeSprite("yq_win_trophy.png"), {kCenterX, 520});
    trophyIcon_->setScale(0.8f);
    trophyCountLabel_ = put(*balancesNode_, makeLabel("", fonts::kBold, 25));

    put(*balancesNode_, makeColorRectangle({193, 83, 27}, {kCardSize.width - 16, 70}), {kCenterX, kBalancesY});
    // The x position is provisional. showBalances() sets it, depending on whether the energy is
    // shown beside the coins.
    coinDisplay_ =
        put(*balancesNode_, create<CoinDisplay>(CoinDisplay::Style::Profile, Size{kBalanceWidth, 0}), {0, kBalancesY});
    coinDisplay_->setScale(kBalanceScale);
    energyBar_ = create<EnergyBar>(EnergyBar::Style::Profile, kBalanceWidth);
    energyBar_->setScale(kBalanceScale);
    put(*balancesNode_, energyBar_, {0.75f * kCardSize.width, kBalancesY});
}

void ProfilePopUp::addStatistics() {
    // The columns are at 140 and 360, both 110 from the center of the card.
    constexpr float kLeft = 0.25f * kCardSize.width + 15;
    constexpr float kRight = kCardSize.width - kLeft;
    putHeading(*profileCard_, makeLabel("YOUR SCORE", fonts::kBold, 20), "line.png", 375);
    totalWinsBox_ = put(*profileCard_, create<StatBox>("TOTAL WINS"), {kLeft, 300});
    winStreakBox_ = put(*profileCard_, create<StatBox>("WIN STREAK"), {kRight, 300});
    maxChipsBox_ = put(*profileCard_, create<StatBox>("MAX CHIPS", StatBox::Unit::Coins), {kLeft, 208});
    bestGenreBox_ = put(*profileCard_, create<StatBox>("BEST GENRE"), {kRight, 208});
}

void ProfilePopUp::slideIn() {
    const float bottom =
        controller().screen().getCurrentRunningScene() == RunningScene::Play ? kBottomInGame : kBottomInLobby;
    // Positions refer to the center of the card. In the lobby it comes to rest at 177 + 350 = 527
    // and starts at -177, where its upper edge is at 173, just below the place where its lower
    // edge will end up.
    const Vec2 rest{profileCard_->x(), bottom + kCardSize.height / 2};
    profileCard_->setY(-bottom);
    // The card slides in behind the road, and is in front of the road afterwards.
    setZ(main_layer_z::kPanel);
    profileCard_->run(
        sequence(easeIn(moveTo(kSlideSeconds, rest), 0.15f), call([this] { setZ(main_layer_z::kForeground); })));
}

float ProfilePopUp::startClosingAnimation() {
    setZ(main_layer_z::kPanel);
    // Also cancels the last step of an unfinished opening slide, which would otherwise lift the
    // card in front of the road while it leaves.
    profileCard_->stopActions();
    profileCard_->run(easeOut(moveBy(kSlideSeconds, {0, -visibleSize().height}), 0.25f));
    return kSlideSeconds;
}

void ProfilePopUp::updateProfileInfo(const YarvelPlayerStruct& player) {
    const GameHelper& helper = *GameHelper::getInstance();
    playerBadge_->picture().showPlayer(player.playerId);
    playerBadge_->setLevel(player.level);
    // Without a number the progress ring keeps its current state.
    if (beginsWithDigit(player.nextXp))
        playerBadge_->animateProgressRing(static_cast<float>(quobi::readNumber(player.nextXp)));
    playerNameLabel_->setString(toUpperCase(helper.getTrimmedStringWithRange(player.name, 20)));
    shrinkToWidth(*playerNameLabel_, kTextWidth);
    playerTitleLabel_->setString(player.title);
    shrinkToWidth(*playerTitleLabel_, kTextWidth);

    showTrophyCount(player.trophy);
    showBalances(player);

    totalWinsBox_->setValue(player.statistics.totalWins);
    winStreakBox_->setValue(player.statistics.winStreak);
    maxChipsBox_->setValue(helper.getChipsInShortFormat(quobi::readInt64(player.maxChips)));
    bestGenreBox_->setValue(player.favGenre);

    // Must be stored before the call below, which reads the ids from this member. A later call can
    // then use them without the player's data.
    achievementIds_ = player.achievements;
    updateProfileScrollView();
}

void ProfilePopUp::showTrophyCount(const std::string& count) {
    trophyCountLabel_->setString(count);
    // Centers the icon and the count roughly as a pair: a count 40 wide moves the icon from 250 to
    // 230. The text must be set first, because its width is needed, and the icon must be moved
    // before the count is placed beside it.
    trophyIcon_->setX(kCenterX - trophyCountLabel_->width() / 2);
    moveBeside(*trophyIcon_, *trophyCountLabel_, Side::Right, 4);
}

// Shows the player's coins. The energy is shown only in the profile of the local player.
void ProfilePopUp::showBalances(const YarvelPlayerStruct& player) {
    // While the local player's own data is missing, the card is treated as their own.
    const bool isOwn = !controller().me().getMineInfo() || controller().me().isMe(player.playerId);
    balancesNode_->setVisible(true);
    energyBar_->setVisible(isOwn);
    energyBar_->refresh();
    // On the player's own card the coins are centered at 125 and the energy at 375. On another
    // player's card the coins stand alone at 250.
    coinDisplay_->setX(isOwn ? 0.25f * kCardSize.width : kCenterX);
    // The player's own amount comes from the wallet and not from the received data.
    coinDisplay_->show(isOwn ? controller().wallet().getMoneyInFormat() : player.money,
                       controller().wallet().getMoneyInInt());
}

void ProfilePopUp::updateProfileScrollView() {
    if (achievementIds_.empty()) return;
    // Ends the downloads of an earlier call, so that they cannot put pictures of older ids into
    // the boxes.
    pendingDownloads_.cancelAll();
    // Without the list the boxes stay as they are, and the stored ids wait for the next call.
    if (const auto known = controller().achievements().getAchievementStruct()) {
        achievementRow_->loadPictures(achievementIds_, known->achievements, pendingDownloads_);
    }
}
