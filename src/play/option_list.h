#pragma once

#include <array>
#include <functional>
#include <string>
#include <vector>

#include "engine/pictures/nine_slice.h"
#include "engine/widgets/menu.h"
#include "play/play_layout.h"
#include "play/rules/answers.h"
#include "play/rules/option_order.h"
#include "widgets/kit/quobi_label.h"

// The four answer buttons below the board: they appear, are pressed, show the correct answer and slide out. A notice
// tells players why they cannot press the buttons.
class OptionList {
public:
    OptionList(engine::Node& layer, const PlayLayout& layout);

    std::function<void(std::size_t slot)> onOptionPressed;
    // Called when the correct option has turned green. The option blinks if the callback returns true.
    std::function<bool(Verdict verdict)> onTurnedGreen;
    // Called when the correct answer has been shown long enough.
    std::function<void()> onRevealShown;
    std::function<void()> onSlidOut;

    // Removes the texts, hides the options and moves them back to their positions.
    void reset();
    // Shows the options with an animation. If `canAnswer` is false, they are grey, and the notice for players who
    // cannot answer appears.
    void animateOptions(const std::vector<YarvelOption>& options, bool canAnswer);
    // Returns the options from top to bottom. reset() clears this list.
    const std::vector<YarvelOption>& shownOptions() const { return shownOptions_; }

    void setEnabled(bool enabled) { optionsMenu_->setEnabled(enabled); }
    // Enables the options after a watching player has joined the game.
    void enableAllOptions();
    void dimUnpressedOptions();
    void updateSpectatorNotice(bool isWatching);
    void hideSpectatorNotice() { spectatorNoticeBox_->setVisible(false); }

    void markPressedOption(std::size_t slot);
    Verdict judgePressedOption(const std::string& correctAnswer) const;
    void markPreviousAnswer(const std::string& text);

    // The effects of the power-ups.
    void dimOption(const std::string& text);
    void markPublicPollResult(const std::string& text);
    void clearPressedOption();

    // Changes the colors of all other options before the correct answer is revealed. The pressed option keeps its
    // colors. If no option is pressed, the correct option keeps them.
    void recolorOtherOptions(const std::string& correctAnswer);
    // Reveals the correct answer. Returns false and does nothing if none of the options is correct.
    bool animateAnswerFeedback(Verdict verdict, const std::string& correctAnswer);
    void slideOutAnswerAndBoard();

private:
    struct OptionButton {
        engine::Ref<engine::MenuItem> menuItem;
        engine::Ref<QuobiLabel> label;
        engine::Ref<engine::Sprite> stateIcon;
        engine::Ref<engine::Node> previousAnswerMark;
    };

    void showOptionsHolder(engine::Node& layer);
    OptionButton makeOptionButton(std::size_t index);
    void addSpectatorNotice(engine::Node& layer);
    void setButtonPicture(OptionButton& button, const char* frameName) const;
    engine::Vec2 getXYOptionPos(std::size_t index, engine::Size size) const;
    OptionButton* getOptionWithText(const std::string& text);
    OptionButton* getCorrectOptionButton(const std::string& correctAnswer) { return getOptionWithText(correctAnswer); }
    void turnRed(OptionButton& button);
    void turnGreen(OptionButton& button, Verdict verdict);

    const PlayLayout& layout_;
    std::array<OptionButton, kOptionSlots> optionButtons_;
    engine::Ref<engine::Menu> optionsMenu_;
    engine::Ref<engine::NineSlice> spectatorNoticeBox_;
    engine::Ref<engine::Label> spectatorNoticeLabel_;

    std::vector<YarvelOption> shownOptions_;
    OptionButton* pressedOption_ = nullptr;
};
