/*
 * Builds the nodes of the board once, in the constructor, and then fills, shows and hides them for
 * each question. The methods that show a question fit its text, let placeText() keep it above the
 * timer, and start the downloads, whose callbacks add the picture or pass on the sound later.
 * reset() has to run between two questions, because pictures are added to the holder without
 * removing earlier ones. After construction or hide(), the board can't be seen until popIn() is
 * called.
 */
#include "play/question_board.h"

#include <algorithm>

#include "platform/device/game_helper.h"
#include "platform/web/external_urls.h"
#include "platform/web/web_manager.h"
#include "sdk/quobi_video_ads_handler.h"
#include "widgets/kit.h"
#include "widgets/kit/fitted_text.h"
#include "widgets/players/current_game.h"

using namespace engine;

namespace {

// The z orders of the nodes on the board. QuestionTimer also adds children to the board, with the z orders 2 and 3.
enum Z { kMediaZ = 0, kBackdropZ = 1, kTextZ = 2, kTimeOutZ = 5, kLegendZ = 10, kAdChoiceZ = 10 };

constexpr char kBoardFrame[] = "board_9patch.png";
constexpr int kBoardOpacity = 200;
constexpr float kTimerHeight = 61;  // at the bottom of the board
constexpr float kBorder = 6;        // twice as thick at the bottom
constexpr float kTextPadding = 5;   // above and below a text
constexpr float kLegendWidth = 60;
constexpr int kAudioLifetime = 300;

// `lines` is the number of lines that the text takes at the largest size, 32. A text of two lines
// gets 25, a longer one 20.
int captionFontSize(int lines) { return lines <= 1 ? 32 : lines == 2 ? 25 : 20; }

}  // namespace

// Keeps a reference to `layout`, which must outlive the board. reset() comes last, because it uses
// nodes that showBoard() creates.
QuestionBoard::QuestionBoard(Node& layer, const PlayLayout& layout) : layout_(layout) {
    waitingLabel_ = putInCenter(layer, makeLabel("Loading ...", fonts::kBold, 52), play_z::kBoard);
    showBoard(layer);
    reset();
}

// Creates the board to the left of the visible screen. popIn() moves it to its place.
void QuestionBoard::showBoard(Node& layer) {
    const Size size{layout_.boardWidth, PlayLayout::boardHeight};
    background_ =
        put(layer, makeNineSlice(kBoardFrame, size), {-size.width / 2, layout_.boardCenter().y}, play_z::kBoard);
    background_->setOpacity(kBoardOpacity);

    questionImageHolder_ =
        putInCenter(*addBoardShapedLayer(kMediaZ), makeColorRectangle(colors::white.withAlpha(150), size));
    addAudioPanel();
    questionTextBackdrop_ = put(*addBoardShapedLayer(kBackdropZ), makeColorRectangle(palette::kDimOverlay, size));
    questionLabel_ =
        put(*background_, makeParagraph("", fonts::kBold, 35, colors::white, 0.9f * size.width), {}, kTextZ);
    questionLabel_->setString("Loading Question ..");
    placeText(size.height / 2);
    createTimeOutLayer();

    const auto classButtonPressed = [] {};  // the button only shows a picture
    legendButton_ = makeButton("yq_legend_0-25.png", classButtonPressed);
    putButton(*background_, legendButton_, upperRightCorner(), kLegendZ);
    legendButton_->setAnchor({1, 1});
}

// Adds a layer of the board's size. Its children are clipped at the border of the board.
Ref<Node> QuestionBoard::addBoardShapedLayer(int z) {
    constexpr float kCornerShare = 0.75f;  // the corners inside the border have a smaller radius
    const Size inside{background_->width() - 2 * kBorder, background_->height() - 3 * kBorder};
    // Built larger and then scaled down, so that the size stays `inside` but the corners shrink:
    // for a width of 300, the shape is 400 wide and scaled by 0.75, and a corner of 20 becomes 15.
    auto shape = makeNineSlice(kBoardFrame, inside * (1 / kCornerShare));
    shape->setScale(kCornerShare);
    // The lower border is twice as thick. Three borders are taken from the height, and the shift
    // of 3 leaves 12 free at the bottom and 6 at the top.
    shape->setPosition(background_->at(0.5f, 0.5f) + Vec2{0, kBorder / 2});
    auto layer = put(*background_, create<ClippingNode>(shape), {}, z);
    layer->setAlphaThreshold(0);
    // With the board's size and its origin at the lower left, the layer shares the board's
    // coordinates. placeText() relies on this when it gives the backdrop the position of the
    // label.
    layer->setContentSize(background_->contentSize());
    layer->setAnchor({0, 0});
    return layer;
}

Vec2 QuestionBoard::upperRightCorner() const { return background_->at(1, 1) - Vec2{2 * kBorder, 2 * kBorder}; }

void QuestionBoard::addAudioPanel() {
    constexpr Color kGreen{0, 108, 29, 150};
    constexpr float kFadeHeight = 34;
    const Size size{background_->width() - 2 * kBorder, 0.6f * background_->height()};
    audioQuestionPanel_ =
        put(*background_, makeColorRectangle(kGreen, size), background_->at(0.5f, 0.5f) + Vec2{0, 20}, kMediaZ);
    // Lets the color fade out above and below the panel.
    for (const bool isUpper : {true, false}) {
        const auto fade = create<GradientLayer>(kGreen, kGreen.withAlpha(0), Vec2{0, isUpper ? 1.0f : -1.0f});
        fade->setContentSize({size.width, kFadeHeight});
        put(*audioQuestionPanel_, fade, {0, isUpper ? size.height : -kFadeHeight});
    }
    speakerButton_ = makeButton("audio_on.png", [this] { onSpeakerTapped(); });
    putButton(*audioQuestionPanel_, speakerButton_, audioQuestionPanel_->at(0.5f, 0.5f));
    playTapSound();

    // This label is hidden so far, because a clip starts as soon as it is loaded. Kept for later features.
    auto countdown = makeLabel("AUDIO CLIP WILL START IN 03 SECONDS", fonts::kBold, 20);
    put(*audioQuestionPanel_, countdown, audioQuestionPanel_->at(0.5f, 1) + Vec2{0, 15})->setVisible(false);
}

void QuestionBoard::createTimeOutLayer() {
    auto shade = makeColorRectangle(colors::black.withAlpha(190), background_->contentSize());
    timeOutLayer_ = putInCenter(*addBoardShapedLayer(kTimeOutZ), shade);
    putInCenter(*timeOutLayer_, makeSprite("timeup_txt.png"));
    swallowTouches(*timeOutLayer_);
}

// The speaker can be made visible here for every kind of question, because reset() hides the panel
// that contains it and only showAudio() shows that panel.
void QuestionBoard::setTimedOut(bool timedOut) {
    timeOutLayer_->setVisible(timedOut);
    questionLabel_->setVisible(!timedOut);
    questionTextBackdrop_->setVisible(!timedOut);
    speakerButton_->setVisible(!timedOut);
}

void QuestionBoard::showWaitingText(const std::string& text) {
    waitingLabel_->setString(text);
    waitingLabel_->setVisible(true);
}

void QuestionBoard::reset() {
    pictureDownloads_.cancelAll();
    audioDownload_.cancelAll();
    pictureLoader_.cancelAll();
    setTimedOut(false);
    audioQuestionPanel_->setVisible(false);
    questionImageHolder_->setVisible(false);
    questionImageHolder_->removeAllChildren();
    legendButton_->setVisible(false);
}

void QuestionBoard::hide() {
    // An unfinished popIn() would otherwise scale the board up again.
    background_->stopActions();
    background_->setScale(0);
    questionLabel_->setString("");
}

void QuestionBoard::popIn() {
    background_->stopActions();
    background_->setPosition(layout_.boardCenter());
    background_->setScale(0.8f);
    background_->setOpacity(0);
    background_->run(parallel(scaleTo(0.2f, 1), fadeTo(0.2f, kBoardOpacity)));
}

void QuestionBoard::showText(const std::string& text) {
    // Leaves room for the timer and four borders. On a board 400 high, the text may be 315 high;
    // placeText() then moves its center from 200 up to 218.5, so that it ends 24 below the upper
    // edge.
    setFittedText(*questionLabel_, text, 38,
                  {0.9f * background_->width(), background_->height() - kTimerHeight - 4 * kBorder});
    placeText(background_->height() / 2);
}

void QuestionBoard::showPicture(const std::string& text, const std::string& url) {
    showCaption(text);
    // The pictures of a tournament are downloaded in advance, so the saved file is used even if it is old.
    const std::string file = isTournament() ? quobi::WebManager::getInstance()->getCompleteFileName(url) : "";
    if (file.empty()) return loadBoardPicture(url, lifetimes::kFiveDays);
    // The lambda keeps its own copy of `url`, because it may run after this method has returned,
    // and a file that yields no picture is replaced by a download.
    pictureLoader_.loadFile(file, roles::Downloads::maxPictureSize(), [this, url](Ref<Texture> picture) {
        if (picture) {
            fillBoardWith(Sprite::fromTexture(std::move(picture)));
        } else {
            loadBoardPicture(url, lifetimes::kFiveDays);
        }
    });
}

void QuestionBoard::showVideoPreview(const std::string& text, const std::string& url) {
    showCaption(text);
    loadBoardPicture(url, lifetimes::kDefault, url);
}

void QuestionBoard::playVideo(const std::string& url) {
    quobi::QuobiVideoAdsHandler::getInstance()->showAd(url, "");
    hasPlayedVideo_ = true;
}

void QuestionBoard::stopMedia() {
    audioDownload_.cancelAll();
    // The flag limits hideAd() to a video that this board has started. Clearing it here keeps a
    // second call from closing anything again.
    if (std::exchange(hasPlayedVideo_, false)) quobi::QuobiVideoAdsHandler::getInstance()->hideAd();
}

void QuestionBoard::showAdvertisement(const quobi::FacebookNativeAd& ad) {
    showVideoPreview(ad.title, ad.coverImage.url);
    const auto showIcon = [this, link = ad.adChoiceIcon.link](const Ref<Sprite>& icon) {
        addAdChoiceButton(icon, link);
    };
    loadPicture(ad.adChoiceIcon.url, showIcon, lifetimes::kDefault, "adchoice");
}

void QuestionBoard::showAudio(const std::string& text, const std::string& url) {
    audioQuestionPanel_->setVisible(true);
    setFittedText(*questionLabel_, text, 32, {0.8f * background_->width(), 0.2f * background_->height()});
    // The text goes below the speaker, which is centered in the panel. With the panel at 220, a
    // speaker 100 high ends at 170, and a text 40 high is centered at 145, which leaves a gap of
    // 5.
    const float speakerFoot = audioQuestionPanel_->y() - speakerButton_->height() / 2;
    placeText(speakerFoot - kTextPadding - questionLabel_->bounds().height / 2);

    const auto play = [this](const quobi::QbResponse& response) {
        GameHelper::getInstance()->printCrashlyticsLog("GamePlayScene::showQuestion audioCallback");
        if (roles::Downloads::hasBody(response)) onAudioLoaded(response.body());
    };
    audioDownload_.downloadImage(url, play, "", kAudioLifetime);
}

void QuestionBoard::showLegend(const std::string& pictureUrl) {
    loadPicture(pictureUrl, [this](const Ref<Sprite>& picture) {
        legendButton_->setNormalPicture(picture);
        shrinkToWidth(*legendButton_, kLegendWidth);
        legendButton_->setVisible(true);
    });
}

void QuestionBoard::showSoundState(bool isOn) {
    speakerButton_->setNormalPicture(makeSprite(isOn ? "audio_on.png" : "audio_off.png"));
}

// Shows the text at the bottom of a picture. The font is smaller for a longer text.
void QuestionBoard::showCaption(const std::string& text) {
    questionImageHolder_->setVisible(true);
    const float lineWidth = 0.9f * background_->width();
    // This first pass only finds out how many lines the text takes at size 32, so it may use the
    // whole height. The second pass sets the final size within a third of the board.
    setFittedText(*questionLabel_, text, captionFontSize(1), {lineWidth, background_->height()});
    setFittedText(*questionLabel_, text, captionFontSize(questionLabel_->lineCount()),
                  {lineWidth, background_->height() / 3});
    // 0 is below the lowest allowed position, so the caption ends up right above the timer.
    placeText(0);
}

// Centers the text at `y`, or higher if it would cover the timer.
void QuestionBoard::placeText(float y) {
    // Measures the label, so the text must be set before. A text 50 high is centered at 86 or
    // higher, because its lower edge must not go below 61.
    const float height = questionLabel_->bounds().height;
    questionLabel_->setPosition({background_->width() / 2, std::max(y, kTimerHeight + height / 2)});
    questionTextBackdrop_->setContentSize({background_->width(), height + 2 * kTextPadding});
    questionTextBackdrop_->setPosition(questionLabel_->position());
}

void QuestionBoard::loadPicture(const std::string& url, PictureHandler onLoaded, int cacheLifetimeSeconds,
                                const std::string& tag) {
    const auto showTexture = [onLoaded = std::move(onLoaded)](Ref<Texture> texture) {
        onLoaded(Sprite::fromTexture(std::move(texture)));
    };
    pictureDownloads_.load(url, showTexture, cacheLifetimeSeconds, tag);
}

void QuestionBoard::loadBoardPicture(const std::string& url, int cacheLifetimeSeconds, const std::string& tag) {
    const auto fill = [this](const Ref<Sprite>& picture) { fillBoardWith(picture); };
    loadPicture(url, fill, cacheLifetimeSeconds, tag);
}

void QuestionBoard::fillBoardWith(const Ref<Sprite>& picture) {
    // Scales width and height separately, so the picture covers the whole board but is distorted
    // if its proportions differ: a picture of 400 x 200 on a board of 600 x 400 is scaled by 1.5
    // and 2.
    picture->setScale(background_->width() / picture->width(), background_->height() / picture->height());
    putInCenter(*questionImageHolder_, picture);
}

void QuestionBoard::addAdChoiceButton(const Ref<Sprite>& icon, const std::string& link) {
    const auto onAdChoiceClicked = [link] { quobi::openExternally(link); };
    // The holder has the board's size, so the position of the board's corner is valid in it as
    // well.
    auto button = putButton(*questionImageHolder_, makeButton(icon, onAdChoiceClicked), upperRightCorner(), kAdChoiceZ);
    button->setAnchor({1, 1});
}
