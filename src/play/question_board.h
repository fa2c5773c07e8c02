#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "controller/base/downloads.h"
#include "engine/pictures/nine_slice.h"
#include "engine/scene/color_layer.h"
#include "engine/widgets/menu_item.h"
#include "play/play_layout.h"
#include "sdk/facebook_native_ad.h"
#include "widgets/kit/quobi_label.h"
#include "widgets/pictures/picture_downloads.h"

// The board that shows a question with its picture, sound or video, and the text that is shown between two questions.
// reset() cancels the downloads, so that a late picture does not appear with the next question.
class QuestionBoard {
public:
    QuestionBoard(engine::Node& layer, const PlayLayout& layout);

    std::function<void()> onSpeakerTapped;
    std::function<void(std::string_view bytes)> onAudioLoaded;

    engine::Node& node() const { return *background_; }
    void showWaitingText(const std::string& text);
    void hideWaitingText() { waitingLabel_->setVisible(false); }

    // Cancels all downloads. Removes the picture, the buttons and the message that the time is up, but not the texts.
    void reset();
    void hide();
    void popIn();

    void showText(const std::string& text);
    void showPicture(const std::string& text, const std::string& url);
    void showVideoPreview(const std::string& text, const std::string& url);
    void showAudio(const std::string& text, const std::string& url);
    void showAdvertisement(const quobi::FacebookNativeAd& ad);
    void showLegend(const std::string& pictureUrl);
    void playVideo(const std::string& url);  // fills the whole screen
    // Cancels the download of a sound, and closes the video.
    void stopMedia();

    void showSoundState(bool isOn);
    // Shows or hides the message that the time is up. It replaces the question's text, which would shine through.
    void setTimedOut(bool timedOut);
    bool isTimedOut() const { return timeOutLayer_->isVisible(); }

private:
    using PictureHandler = std::function<void(engine::Ref<engine::Sprite>)>;

    void showBoard(engine::Node& layer);
    engine::Ref<engine::Node> addBoardShapedLayer(int z);
    engine::Vec2 upperRightCorner() const;
    void addAudioPanel();
    void createTimeOutLayer();
    void showCaption(const std::string& text);
    void placeText(float y);
    void loadPicture(const std::string& url, PictureHandler onLoaded, int cacheLifetimeSeconds = lifetimes::kDefault,
                     const std::string& tag = "");
    void loadBoardPicture(const std::string& url, int cacheLifetimeSeconds, const std::string& tag = "");
    void fillBoardWith(const engine::Ref<engine::Sprite>& picture);
    void addAdChoiceButton(const engine::Ref<engine::Sprite>& icon, const std::string& link);

    const PlayLayout& layout_;
    engine::Ref<QuobiLabel> waitingLabel_;
    engine::Ref<engine::NineSlice> background_;
    engine::Ref<QuobiLabel> questionLabel_;
    engine::Ref<engine::ColorLayer> questionTextBackdrop_;
    engine::Ref<engine::ColorLayer> questionImageHolder_;
    engine::Ref<engine::ColorLayer> audioQuestionPanel_;
    engine::Ref<engine::MenuItem> speakerButton_;
    engine::Ref<engine::MenuItem> legendButton_;
    engine::Ref<engine::ColorLayer> timeOutLayer_;

    PictureDownloads pictureDownloads_{"GamePlayScene::showQuestion imageCallback"};
    engine::PictureLoader pictureLoader_;
    roles::Downloads audioDownload_;
    bool hasPlayedVideo_ = false;
};
