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

constexpr Size kCard{500, 700};
constexpr float kMiddle = kCard.width / 2;
constexpr float kTextWidth = kCard.width - 60;
constexpr float kStripY = 440;
constexpr float kReadoutWidth = 0.45f * kCard.width;
constexpr float kReadoutScale = 0.85f;

constexpr float kSlideSeconds = 0.25f;

// The distance between the bottom of the screen and the card.
constexpr float kOverLobbyRoad = 177;
constexpr float kOverPlayRoad = 150;

void putHeading(Node& card, const Ref<QuobiLabel>& heading, const char* line, float y) {
    put(card, heading, {kMiddle, y});
    for (const Side side : {Side::Left, Side::Right}) putBeside(*heading, makeSprite(line), side, 8);
}

bool beginsWithDigit(const std::string& text) {
    return !text.empty() && std::isdigit(static_cast<unsigned char>(text.front()));
}

}  // namespace

ProfilePopUp::ProfilePopUp() : PopUpDialogOf(DialogSlot::Info) {
    card_ = &replacePanel("playerprofile_bg.png", kCard);
    addHead();
    addBelongings();
    addScores();
    putHeading(*card_, makeLabel("LATEST ACHIEVEMENTS", fonts::kMedium, 20), "line_2.png", 138);
    achievementRow_ = put(*card_, create<AchievementRow>(), {kMiddle, 72});
}

void ProfilePopUp::enter() {
    if (isOnStage()) return;
    PopUpDialog::enter();
    slideIn();
}

void ProfilePopUp::addHead() {
    badge_ = put(*card_, create<PlayerBadge>(22), card_->at(0.5f, 1));
    badge_->addRingBed();
    name_ = put(*card_, makeLabel("", fonts::kBold, 25), {kMiddle, 600});
    title_ = put(*card_, makeLabel("", fonts::kBold, 18), {kMiddle, 570});
}

void ProfilePopUp::addBelongings() {
    belongings_ = put(*card_, create<Node>());
    belongings_->setVisible(false);
    trophy_ = put(*belongings_, makeSprite("yq_win_trophy.png"), {kMiddle, 520});
    trophy_->setScale(0.8f);
    trophyCount_ = put(*belongings_, makeLabel("", fonts::kBold, 25));

    put(*belongings_, makeBand({193, 83, 27}, {kCard.width - 16, 70}), {kMiddle, kStripY});
    coins_ = put(*belongings_, create<CoinReadout>(CoinReadout::Look::Profile, Size{kReadoutWidth, 0}), {0, kStripY});
    coins_->setScale(kReadoutScale);
    energy_ = create<EnergyReadout>(EnergyReadout::Look::Profile, kReadoutWidth);
    energy_->setScale(kReadoutScale);
    put(*belongings_, energy_, {0.75f * kCard.width, kStripY});
}

void ProfilePopUp::addScores() {
    constexpr float kLeft = 0.25f * kCard.width + 15;
    constexpr float kRight = kCard.width - kLeft;
    putHeading(*card_, makeLabel("YOUR SCORE", fonts::kBold, 20), "line.png", 375);
    totalWins_ = put(*card_, create<StatBox>("TOTAL WINS"), {kLeft, 300});
    winStreak_ = put(*card_, create<StatBox>("WIN STREAK"), {kRight, 300});
    maxChips_ = put(*card_, create<StatBox>("MAX CHIPS", StatBox::Unit::Coins), {kLeft, 208});
    bestGenre_ = put(*card_, create<StatBox>("BEST GENRE"), {kRight, 208});
}

void ProfilePopUp::slideIn() {
    const float bottom =
        controller().screen().getCurrentRunningScene() == RunningScene::Play ? kOverPlayRoad : kOverLobbyRoad;
    const Vec2 rest{card_->x(), bottom + kCard.height / 2};
    card_->setY(-bottom);
    // The card slides in behind the road, and is in front of the road afterwards.
    setZ(main_layer_z::kPanel);
    card_->run(sequence(easeIn(moveTo(kSlideSeconds, rest), 0.15f), call([this] { setZ(main_layer_z::kOverPage); })));
}

float ProfilePopUp::closing() {
    setZ(main_layer_z::kPanel);
    card_->stopActions();
    card_->run(easeOut(moveBy(kSlideSeconds, {0, -visibleSize().height}), 0.25f));
    return kSlideSeconds;
}

void ProfilePopUp::updateProfileInfo(const YarvelPlayerStruct& player) {
    const GameHelper& helper = *GameHelper::getInstance();
    badge_->picture().showPlayer(player.playerId);
    badge_->setLevel(player.level);
    if (beginsWithDigit(player.nextXp)) badge_->fillRing(static_cast<float>(quobi::readNumber(player.nextXp)));
    name_->setString(inCapitals(helper.getTrimmedStringWithRange(player.name, 20)));
    shrinkToWidth(*name_, kTextWidth);
    title_->setString(player.title);
    shrinkToWidth(*title_, kTextWidth);

    showTrophies(player.trophy);
    showBelongings(player);

    totalWins_->setValue(player.statistics.totalWins);
    winStreak_->setValue(player.statistics.winStreak);
    maxChips_->setValue(helper.getChipsInShortFormat(quobi::readLongNumber(player.maxChips)));
    bestGenre_->setValue(player.favGenre);

    achievementIds_ = player.achievements;
    updateProfileScrollView();
}

void ProfilePopUp::showTrophies(const std::string& count) {
    trophyCount_->setString(count);
    trophy_->setX(kMiddle - trophyCount_->width() / 2);
    placeBeside(*trophy_, *trophyCount_, Side::Right, 4);
}

// Shows the player's coins and energy. The energy of other players stays hidden, because the server does not send it.
void ProfilePopUp::showBelongings(const YarvelPlayerStruct& player) {
    const bool isOwn = !controller().me().getMineInfo() || controller().me().isMe(player.playerId);
    belongings_->setVisible(true);
    energy_->setVisible(isOwn);
    energy_->refresh();
    coins_->setX(isOwn ? 0.25f * kCard.width : kMiddle);
    coins_->show(isOwn ? controller().wallet().getMoneyInFormat() : player.money,
                 controller().wallet().getMoneyInInt());
}

void ProfilePopUp::updateProfileScrollView() {
    if (achievementIds_.empty()) return;
    pendingDownloads_.cancelAll();
    if (const auto known = controller().achievements().getAchievementStruct()) {
        achievementRow_->show(achievementIds_, known->achievements, pendingDownloads_);
    }
}
