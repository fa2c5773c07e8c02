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

    std::function<void(std::size_t slot)> pressed;
    // Called when the correct option has turned green. The option blinks if the callback returns true.
    std::function<bool(Verdict verdict)> turnedGreen;
    // Called when the correct answer has been shown long enough.
    std::function<void()> slideDue;
    std::function<void()> slidOut;

    // Removes the texts, hides the options and moves them back to their positions.
    void reset();
    // If `canAnswer` is false, greys the options and shows the notice for players who cannot answer.
    void animateOptions(const std::vector<YarvelOption>& options, bool mayAnswer);
    // Returns the options from top to bottom. The list is empty while no options are shown.
    const std::vector<YarvelOption>& shown() const { return shown_; }

    void setEnabled(bool enabled) { optionsMenu_->setEnabled(enabled); }
    // Enables the options after a watching player has joined the game.
    void enableEveryOption();
    void dimUnpressed();
    void sayWatching(bool watching);
    void hideNotice() { eliminatedBox_->setVisible(false); }

    void markPressed(std::size_t slot);
    Verdict judgePress(const std::string& correctAnswer) const;
    void markPreviousAnswer(const std::string& text);

    // The effects of the power-ups.
    void dim(const std::string& text);
    void markPolled(const std::string& text);
    void takePressBack();

    // Changes the colors of all other options before the correct answer is revealed. The pressed option keeps its
    // colors. If no option is pressed, the correct option keeps them.
    void recolourOthers(const std::string& correctAnswer);
    // Reveals the correct answer. Returns false and does nothing if none of the options is correct.
    bool animateAnswerFeedback(Verdict verdict, const std::string& correctAnswer);
    void slideOutAnswerAndBoard();

private:
    struct Slot {
        engine::Ref<engine::MenuItem> item;
        engine::Ref<QuobiLabel> label;
        engine::Ref<engine::Sprite> mark;
        engine::Ref<engine::Node> previousAnswer;
    };

    void showOptionsHolder(engine::Node& layer);
    Slot makeSlot(std::size_t index);
    void addEliminatedNotice(engine::Node& layer);
    void setPicture(Slot& slot, const char* frame) const;
    engine::Vec2 getXYOptionPos(std::size_t index, engine::Size size) const;
    Slot* getOptionWithText(const std::string& text);
    Slot* getCorrectOptionButton(const std::string& correctAnswer) { return getOptionWithText(correctAnswer); }
    void turnRed(Slot& slot);
    void turnGreen(Slot& slot, Verdict verdict);

    const PlayLayout& layout_;
    std::array<Slot, kOptionSlots> slots_;
    engine::Ref<engine::Menu> optionsMenu_;
    engine::Ref<engine::NineSlice> eliminatedBox_;
    engine::Ref<engine::Label> eliminatedLabel_;

    std::vector<YarvelOption> shown_;
    Slot* pressedOption_ = nullptr;
};
