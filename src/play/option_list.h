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

// The four answer buttons under the board, through a question: coming in, pressed, revealed, sliding out. With them
// goes the notice that tells why they cannot be pressed.
class OptionList {
public:
    OptionList(engine::Node& layer, const PlayLayout& layout);

    std::function<void(std::size_t slot)> pressed;
    // The right option has turned green; the answer says whether it shall blink.
    std::function<bool(Verdict verdict)> turnedGreen;
    std::function<void()> slideDue;
    std::function<void()> slidOut;

    // Empty, hidden and back in their places.
    void reset();
    // Greyed, and with the notice, for a player who may not answer.
    void animateOptions(const std::vector<YarvelOption>& options, bool mayAnswer);
    // From the top; none while they are not shown.
    const std::vector<YarvelOption>& shown() const { return shown_; }

    void setEnabled(bool enabled) { optionsMenu_->setEnabled(enabled); }
    // For a watcher who has been let into the game.
    void enableEveryOption();
    void dimUnpressed();
    void sayWatching(bool watching);
    void hideNotice() { eliminatedBox_->setVisible(false); }

    void markPressed(std::size_t slot);
    Verdict judgePress(const std::string& correctAnswer) const;
    void markPreviousAnswer(const std::string& text);

    // What the power-ups do.
    void dim(const std::string& text);
    void markPolled(const std::string& text);
    void takePressBack();

    // The reveal. All but the pressed one are recoloured, or all but the right one when none was pressed.
    void recolourOthers(const std::string& correctAnswer);
    // False, and nothing happens, when no option is the right one.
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
