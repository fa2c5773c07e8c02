/*
 * Stores the statistics first and builds the panel from them when the layer enters the stage for
 * the first time. The content is laid out from the top down: a helper receives the node above it
 * and returns the node that the next helper continues from. The badges with the changes come last,
 * because they are attached to boxes that must exist by then. Both buttons hide the panel, and
 * onHide() decides whether the player also leaves for the game selection.
 */
#include "results/relearning/relearning_layer.h"

#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/flow/navigation.h"
#include "controller/game_controller.h"
#include "controller/play/seat_manager.h"
#include "results/relearning/knowledge_bar.h"
#include "widgets/kit.h"
#include "widgets/kit/fitted_text.h"
#include "widgets/players/current_game.h"

using namespace engine;

namespace {

constexpr float kGap = 15;
constexpr float kBannerShare = 0.31f;  // of the panel's height
constexpr std::array<Color, 3> kTotalColors{{{102, 40, 175}, {234, 85, 85}, {39, 183, 111}}};

std::string textOrNoData(const std::string& text) { return text.empty() ? "No_Data" : text; }

// Adds a text from the server to a box. Uses a smaller font if the text would fill more than `heightShare` of the box's
// height.
void addText(Node& box, const std::string& text, const char* font, int size, Color color, float centerY,
             float heightShare) {
    // The label starts empty because setFittedText() supplies the text, which is "No_Data" if the
    // server has sent nothing.
    const auto label = put(box, makeParagraph("", font, size, color, 0), box.at(0.5f, centerY));
    setFittedText(*label, textOrNoData(text), size, {0.9f * box.width(), heightShare * box.height()});
}

void animateChange(Node& box, const char* picture, const std::string& change) {
    constexpr float kMargin = 8;
    const auto badge = makeNineSliceFromFile(picture);
    // The scale must be set before the position is calculated, because bounds() measures the badge
    // at its reduced size, while width() does not include the scale.
    badge->setScale(0.5f);
    put(box, badge, {box.width() - badge->bounds().width / 2 - kMargin, box.height() / 4});
    badge->setOpacityAffectsChildren(true);
    const auto label = putInCenter(*badge, makeLabel(change, fonts::kBold, 40));
    shrinkToWidth(*label, 0.9f * badge->width());
    // The badge rises from 0.25 to 0.9 of the box's height in 4 seconds and then fades for 2. The
    // label's own fade would last 9 seconds, but the label disappears with the badge after 6,
    // because the badge's opacity also applies to its children.
    badge->run(sequence(moveBy(4, box.at(0, 0.65f)), fadeOut(2)));
    label->run(fadeOut(9));
}

}  // namespace

RelearningLayer::RelearningLayer()
    : SlidePanelOf({.motion = Motion::None, .closeTrigger = CloseTrigger::TouchOutside}) {}

void RelearningLayer::setData(const RelearningStruct& statistics, bool showChanges, bool celebrate) {
    statistics_ = statistics;
    shouldShowCountChanges_ = showChanges;
    shouldCelebrate_ = celebrate;
}

void RelearningLayer::onEnterStage() {
    // If the layer enters the stage again, it keeps its content. A second call would add another
    // panel on top of the first.
    if (!panel_) createUI();
    SlidePanel::onEnterStage();
}

void RelearningLayer::createUI() {
    panel_ = putInCenter(*this, makeNineSlice("invitebg9patch.png", contentSize() * 0.95f));
    panel_->setColor({255, 198, 0});
    panel_->setOpacity(230);
    setBox(panel_, panel_->y());

    addBanner(kBannerShare * panel_->height());
    // The area takes what the banner leaves. In a panel 1000 high, the banner gets the upper 310
    // and the area the lower 690, with its center at 345.
    const Size areaSize{panel_->width(), (1 - kBannerShare) * panel_->height()};
    const auto area = put(*panel_, makeNineSliceFromFile("yq_rl_bottom9patch.png", areaSize), areaSize.at(0.5f, 0.5f));

    const auto title = makeLabel("KNOWLEDGE METER", fonts::kBold, 22);
    put(*area, title, {area->width() / 2, area->height() - kGap - title->height() / 2});
    const Node& meter = addKnowledgeMeter(*title);
    const Node& totals = addAnswerCounts(meter);
    // The start button comes before the description, whose height depends on the upper edge of the
    // button.
    const Node& startButton = addStartButton(*area);
    addDescription(totals, startButton);

    if (statistics_.popup_visible) addServerMessage();
    if (shouldShowCountChanges_) showChanges();
}

// The owl is never scaled. A taller banner only shows more of the rays around the owl.
void RelearningLayer::addBanner(float bannerHeight) {
    const auto banner = makeNineSliceFromFile("yq_rl_topbanner.png", {panel_->width(), bannerHeight});
    put(*panel_, banner, {panel_->width() / 2, panel_->height() - bannerHeight / 2});
    const auto owl = putInCenter(*banner, Sprite::fromFile("yq_rl_reading_owl.png"));
    const float shown = std::min(owl->height(), bannerHeight);
    // Cuts the same amount from the top and the bottom of the picture. With an owl 300 high and a
    // banner 200 high, the visible part starts at 50 and is 200 high.
    owl->setTextureRect({0, (owl->height() - shown) / 2, owl->width(), shown});
}

Node& RelearningLayer::addKnowledgeMeter(const Node& nodeAbove) {
    const Size size{0.95f * panel_->width(), 0.063f * panel_->height()};
    const auto meter = putBelow(nodeAbove, makeNineSliceFromFile("yq_rl_meter.png", size), kGap);
    fillGanttBarChart(*meter, statistics_);

    const auto categories = Sprite::fromFile("yq_rl_category.png");
    // Gives the picture the same width as the meter, so that it stays aligned with the segments
    // above. It is returned instead of the meter because it is the lower of the two, and the next
    // node must not cover it.
    categories->setScale(size.width / categories->width());
    return *putBelow(*meter, categories, 4);
}

Node& RelearningLayer::addAnswerCounts(const Node& nodeAbove) {
    const auto heading =
        putBelow(nodeAbove, makeLabel("YOUR ALL TIME STATISTICS", fonts::kBold, 22), 0.026f * height());
    const Size size{0.28f * panel_->width(), 0.15f * panel_->height()};
    auto totals = statistics_.stats;
    // The server may send fewer or more totals than there are boxes. Missing ones become empty
    // pairs, which appear as "No_Data", and surplus ones are dropped. This changes only the local
    // copy.
    totals.resize(answerCountBoxes_.size());
    for (std::size_t index = 0; index < answerCountBoxes_.size(); ++index) {
        const auto box = putBelow(*heading, makeNineSliceFromFile("yq_rl_scorebtn.png", size), kGap);
        // Replaces the horizontal position from putBelow(). The centers are at 0.19, 0.5 and 0.81
        // of the panel's width, so boxes 0.28 wide have gaps of 0.03 between them.
        box->setX((0.19f + 0.31f * index) * panel_->width());
        addText(*box, totals[index].first, fonts::kMedium, 17, kTotalColors[index], 0.72f, 0.4f);
        const auto value = makeLabel(textOrNoData(totals[index].second), fonts::kBold, 32, kTotalColors[index]);
        shrinkToWidth(*put(*box, value, box->at(0.5f, 0.4f)), 0.9f * box->width());
        answerCountBoxes_[index] = box;
    }
    // All boxes have the same lower edge, but only the middle one is also centered in the panel,
    // as the description below it should be.
    return *answerCountBoxes_[1];
}

// The description fills the space above the start button.
void RelearningLayer::addDescription(const Node& nodeAbove, const Node& nodeBelow) {
    // The two bounds can only be compared if both nodes have the same parent. If the boxes end at
    // 300 and the button's upper edge is at 100, the description is 200 - 2 * 15 = 170 high.
    const Size size{0.9f * panel_->width(), nodeAbove.bounds().y - nodeBelow.bounds().top() - 2 * kGap};
    const auto box = putBelow(nodeAbove, makeNineSliceFromFile("yq_rl_scorebtn.png", size), kGap);
    addText(*box, statistics_.description, fonts::kBold, 22, colors::black, 0.5f, 0.9f);
}

Node& RelearningLayer::addStartButton(Node& area) {
    const Size size{0.9f * area.width(), 0.1f * panel_->height()};
    const auto start =
        makeButton(makeNineSliceFromFile("yq_rl_scorebtn_thumb.png", size), [this] { purchaseButton(); });
    addText(*start, statistics_.button_text, fonts::kBold, 28, colors::white, kButtonFaceCenter, 0.8f);
    // While the message from the server is visible, no game can be started from here. The player
    // can only go back.
    start->setEnabled(!statistics_.popup_visible);
    return *putButton(area, start, {area.width() / 2, size.height / 2 + 0.022f * height()});
}

void RelearningLayer::addServerMessage() {
    put(*this, create<ColorLayer>(palette::kDimOverlay));
    const auto notice = makeNineSliceFromFile("yq_rl_popup.png", {0.9f * panel_->width(), 0.3f * panel_->height()});
    // The notice belongs to the layer, like the overlay, so that it is not dimmed. Its position is
    // chosen within the panel and must therefore be converted to the layer's coordinates.
    put(*this, notice, panel_->toParent()(panel_->at(0.5f, 0.7f)));
    addText(*notice, statistics_.popup_text, fonts::kBold, 22, colors::white, 0.67f, 0.5f);

    const auto picture = makeNineSliceFromFile("yq_rl_button.png", {notice->width() / 2, 0.23f * notice->height()});
    const auto back = makeButton(picture, [this] { animateToShow(false); });
    putCaption(*back, makeLabel("GO BACK", fonts::kBold, 20, colors::black));
    putButton(*notice, back, notice->at(0.5f, 0.25f));
}

// Needs the boxes that addAnswerCounts() has stored. The first box, with the number of all
// answers, gets no badge.
void RelearningLayer::showChanges() {
    if (shouldCelebrate_) putInCenter(*this, create<ParticleEffect>("particleeffects/Particle_Win_V3.plist"));
    animateChange(*answerCountBoxes_[1], "yq_rl_red_box.png", statistics_.total_wrong_change);
    animateChange(*answerCountBoxes_[2], "yq_rl_green_box.png", statistics_.total_correct_change);
}

void RelearningLayer::purchaseButton() {
    controller().seatManager().joinPublicTable(game_type::kRelearning, "");
    animateToShow(false);
}

// After a relearning game, closing this panel returns to the game selection. A player who has opened the panel in the
// lobby is already there, and may have a seat in a tournament that must not be given up.
void RelearningLayer::onHide() {
    // Either condition is enough. The type of the game is checked only if there is a current game.
    const bool isAfterGame = controller().screen().runningPlay() || (currentGame() && isRelearningGame());
    if (isAfterGame) controller().navigation().goBackToGameSelection();
}
