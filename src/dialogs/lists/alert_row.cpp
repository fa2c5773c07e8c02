/*
 * Builds one row of the alerts list and keeps its countdown running. The constructor looks up the
 * presentation, creates the background at the calculated height, and then adds the parts that the
 * layout needs; a promotion stops after its picture. The background must come first, because the
 * other parts are placed on it and read its size. The height calculation and the visible texts
 * both use AlertLabels, so they agree on where the lines wrap. The countdown is derived from a
 * clock and a start time, so late updates do not make it drift.
 */
#include "dialogs/lists/alert_row.h"

#include <algorithm>

#include "controller/content/player_pictures.h"
#include "controller/game_controller.h"
#include "dialogs/lists/masked_picture.h"
#include "platform/text/read_number.h"
#include "protocol/account/admin_messages.h"
#include "talk/clock.h"
#include "widgets/kit.h"

using namespace engine;

namespace {

using Layout = AlertPresentation::Layout;

constexpr char kWhiteButtonFrame[] = "al_whitebtn.png";
constexpr float kMinHeight = 120;
// Does not grow with the height of the screen, because the picture would then be distorted.
constexpr float kPromotionHeight = 240;
constexpr float kPictureSize = 100;
constexpr float kPictureX = 60;
constexpr float alertLabelXOffset = 15;
// The picture is centered on kPictureX, so the text starts at 60 + 50 + 15 = 125.
constexpr float kTextX = kPictureX + kPictureSize / 2 + alertLabelXOffset;
constexpr float kTextGap = 3;
constexpr float kPadding = 25;  // margin beside the content; also added to the height of the row
constexpr float kMaxButtonWidth = 200;
constexpr float kCaptionPadding = 20;
constexpr float kCountdownUpdateInterval = 0.25f;  // seconds

// With a visible width of 1000 the list is 895 wide and the row 865, which leaves 715 for the
// countdown.
float rowWidth() { return AlertRow::listWidth() - 2 * AlertRow::kSideMargin; }
float countdownWidth() { return rowWidth() - kTextX - kPadding; }
float buttonHeight() { return makeSprite(kWhiteButtonFrame)->height(); }

// A caption 100 wide gives a button of 140. A caption of 190 would need 230, so the button stays
// at 200 and the constructor shrinks the caption to fit. AlertLabels also calls this, so that the
// text ends before the button.
float buttonWidthOf(const AlertStruct& alert) {
    if (alert.buttontext.empty()) return kMaxButtonWidth;
    return std::min(kMaxButtonWidth, makeLabel(alert.buttontext, fonts::kBold, 25)->width() + 2 * kCaptionPadding);
}

// The labels for the heading and the message. The text is wrapped so that it leaves room for the picture and the
// button.
struct AlertLabels {
    explicit AlertLabels(const AlertStruct& alert) {
        const Layout layout = alertPresentationOf(alert).layout;
        left = layout == Layout::TextsOnly ? kPadding : kTextX;
        // In a row of 865 with a button of 140, the text gets 865 - 125 - 25 - 150 = 565. The
        // timer layouts reserve no room here, because their bar or button lies below the text.
        const float buttonRoom = layout == Layout::Button ? buttonWidthOf(alert) + 10 : 0;
        const float width = rowWidth() - left - kPadding - buttonRoom;
        heading = makeParagraph(alert.head, fonts::kBold, 25, colors::black, width, Align::Left);
        message = makeParagraph(alert.message, fonts::kMedium, 20, {92, 64, 51}, width, Align::Left);
        // Lets a long word or link break in the middle, so that it cannot run out of the text's
        // width.
        heading->setLineBreakWithoutSpace(true);
        message->setLineBreakWithoutSpace(true);
    }

    float height() const { return heading->height() + kTextGap + message->height(); }

    float left;
    Ref<QuobiLabel> heading;
    Ref<QuobiLabel> message;
};

// Creates the picture of an alert's button. If the server sends a color, a white picture is tinted with this color.
Ref<NineSlice> makeButtonPicture(const AlertStruct& alert, float width) {
    // A color needs exactly three parts: red, green and blue, each sent as text. With any other
    // count the button gets the picture of its category.
    if (alert.buttoncolor.size() != 3)
        return makeNineSliceFromFile(alertPresentationOf(alert).buttonFileName, {width, 0});
    const auto colorPart = [&alert](int i) { return quobi::readNumber<std::uint8_t>(alert.buttoncolor[i]); };
    auto picture = makeNineSlice(kWhiteButtonFrame, {width, 0});
    picture->setColor({colorPart(0), colorPart(1), colorPart(2)});
    return picture;
}

}  // namespace

float calculateHeightOfRow(const AlertStruct& alert) {
    if (alertPresentationOf(alert).layout == Layout::Promotion) return kPromotionHeight;
    // The height of a button is added for rows without one too. With labels of 60 and a button of
    // 50 the row is 135 high; with labels of 30 the sum is 105, so the minimum of 120 applies.
    return std::max(kMinHeight, AlertLabels(alert).height() + buttonHeight() + kPadding);
}

float AlertRow::listWidth() { return 0.88f * visibleSize().width + kSideMargin; }

AlertRow::AlertRow(const AlertStruct& alert, PictureDownloads& downloads, Callbacks callbacks)
    : presentation_(alertPresentationOf(alert)), alertId_(alert.alertid), callbacks_(std::move(callbacks)) {
    background_ = makeNineSliceFromFile("yq_alert_tabs.png", {rowWidth(), calculateHeightOfRow(alert)});
    background_->setAnchor({0, 0});
    // Half of the gap lies below the background; the list has to add the whole kRowGap to the
    // calculated height to leave the other half above it.
    put(*this, background_, {kSideMargin, kRowGap / 2});
    if (presentation_.layout == Layout::Promotion) {
        addPromotionPicture(alert.imageurl, downloads);
        return;
    }

    addHeadingAndMessage(alert);
    if (presentation_.layout != Layout::TextsOnly) addPicture(alert, downloads);
    if (presentation_.layout == Layout::Button) {
        const float width = buttonWidthOf(alert);
        // The position is the center of the button, so half its width is subtracted to keep its
        // right edge at kPadding from the edge of the row.
        const auto caption =
            addButtonsAndGetCaption(alert, width, {rowWidth() - kPadding - width / 2, background_->height() / 2});
        caption->setString(alert.buttontext);
        shrinkToWidth(*caption, width - kCaptionPadding);
    }
    if (presentation_.countdownField) addCountdown(alert);
}

void AlertRow::addPromotionPicture(const std::string& url, PictureDownloads& downloads) {
    const auto shape = makeNineSliceFromFile("yq_alert_tabs.png", background_->contentSize());
    const auto clippingNode = putInCenter(*background_, create<ClippingNode>(shape));
    clippingNode->setAlphaThreshold(0);
    const auto board = put(*clippingNode, makeNineSlice("board_9patch.png", background_->contentSize()));
    // The board fills the space until the texture arrives. The handler holds a reference to the
    // clipping node, so it can still run after the row has been removed. The size is copied
    // beforehand, because the board is removed first. Width and height are scaled separately, so
    // the picture fills the room whatever its proportions are.
    const auto onLoaded = [clippingNode, room = board->contentSize()](Ref<Texture> texture) {
        clippingNode->removeAllChildren();
        const auto picture = put(*clippingNode, Sprite::fromTexture(std::move(texture)));
        picture->setScale(room.width / picture->width(), room.height / picture->height());
    };
    downloads.load(url, onLoaded, lifetimes::kMonth);
}

void AlertRow::addPicture(const AlertStruct& alert, PictureDownloads& downloads) {
    const auto picture = create<MaskedPicture>(Sprite::fromFile("yq_alert_clipper.png"), kPictureSize);
    put(*background_, picture, {kPictureX, background_->height() / 2 + 2});
    // The icon of the category comes first and stays until something better replaces it. A gift
    // without an image address shows the sender's picture instead, if there is one, since show()
    // ignores null.
    picture->show(Sprite::fromFile(presentation_.iconFileName));
    if (alert.imageurl.empty() && presentation_.buttonAction == AlertPresentation::ButtonAction::AnswerGift) {
        picture->show(controller().playerPictures().getSpriteForId(alert.senderID));
    }
    downloads.loadPlayerPicture(
        alert.imageurl, [picture](Ref<Texture> texture) { picture->show(Sprite::fromTexture(std::move(texture))); });
}

void AlertRow::addHeadingAndMessage(const AlertStruct& alert) {
    const AlertLabels texts(alert);
    const float bottom = presentation_.countdownField ? buttonHeight() + 8 : 4;
    // Centers the texts between `bottom` and the upper edge. With a height of 140, a bottom of 4
    // and texts of 60, the top is at 102 and the texts end at 42, which leaves 38 on both sides.
    const float top = (background_->height() + bottom + texts.height()) / 2;
    putLeftAligned(*background_, texts.heading, {texts.left, top - texts.heading->height() / 2});
    putLeftAligned(*background_, texts.message, {texts.left, top - texts.height() + texts.message->height() / 2});
}

// Adds the action button and the close button. Returns the label on the action button. The label has no text yet.
Ref<QuobiLabel> AlertRow::addButtonsAndGetCaption(const AlertStruct& alert, float width, Vec2 position) {
    // The handlers hold copies of the callback and the id instead of the row, so a press does not
    // depend on the row's index or members.
    const auto makeHandler = [this](Button button) {
        return [pressed = callbacks_.onButtonPressed, id = alertId_, button] { pressed(id, button); };
    };
    const auto menu = put(*background_, makeListRowMenu());
    const auto action = put(*menu, makeButton(makeButtonPicture(alert, width), makeHandler(Button::Action)), position);
    put(*menu, makeButton(Sprite::fromFile("yq_alert_close.png"), makeHandler(Button::Close)),
        background_->at(1, 1) - Vec2{13, 14});
    return putCaption(*action, makeLabel("", fonts::kMedium, 22));
}

void AlertRow::addCountdown(const AlertStruct& alert) {
    const Vec2 position{kTextX + countdownWidth() / 2, 10 + buttonHeight() / 2};
    // Both branches must set countdownLabel_, because updateCountdownLabel() uses it without a
    // check.
    if (presentation_.layout == Layout::TimerButton) {
        countdownLabel_ = addButtonsAndGetCaption(alert, countdownWidth(), position);
    } else {
        const auto bar =
            put(*background_, makeNineSlice("al_timerbg.png", {countdownWidth(), buttonHeight()}), position);
        countdownLabel_ = putInCenter(*bar, makeLabel("", fonts::kMedium, 20));
    }
    // The presentation chooses which text field of the alert holds the seconds. A negative number
    // counts as zero.
    countdownSeconds_ = std::max<std::int64_t>(quobi::readInt64(alert.*presentation_.countdownField), 0);
    countdownStartMs_ = alert.countdownStartMs;
    updateCountdownLabel();
    // A countdown of zero is shown but never reports that it has expired. The call stands before
    // the wait, so the first update does not wait for an interval.
    if (countdownSeconds_ > 0)
        run(repeatForever(sequence(call([this] { updateCountdown(); }), wait(kCountdownUpdateInterval))));
}

std::int64_t AlertRow::secondsLeft() const {
    // The elapsed time is cut to whole seconds: of 60 seconds, 48 are left after 12900 ms.
    return countdownSeconds_ - static_cast<std::int64_t>((talk_base::Time() - countdownStartMs_) / 1000);
}

void AlertRow::updateCountdownLabel() {
    countdownLabel_->setString(getRemainingTimeInString(secondsLeft()));
    shrinkToWidth(*countdownLabel_, countdownWidth() - kCaptionPadding);
}

void AlertRow::updateCountdown() {
    updateCountdownLabel();
    // The alert expires when one second is left, not at zero.
    if (secondsLeft() > 1) return;
    // The callback may remove this row from the list, so the reference keeps it alive until the
    // call returns. The actions are stopped first, so that the expiry is reported once.
    const Ref<AlertRow> self = this;
    stopActions();
    callbacks_.onExpired(alertId_);
}
