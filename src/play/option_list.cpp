/*
 * Runs the answer buttons through one question. reset() puts them in place, animateOptions() fills
 * and shows them, markPressedOption() records the choice, and recolorOtherOptions() and
 * animateAnswerFeedback() reveal the answer before slideOutAnswerAndBoard() moves the buttons
 * away. An index in `shownOptions_` is also the index of the button in `optionButtons_`.
 * `pressedOption_` points into that array and is null when no answer stands. Delays and callbacks
 * run as actions on the nodes, so reset(), which stops these actions, also cancels callbacks that
 * are still due.
 */
#include "play/option_list.h"

#include <algorithm>
#include <cmath>

#include "widgets/kit.h"
#include "widgets/kit/fitted_text.h"

using namespace engine;

namespace {

constexpr char kPlainFrame[] = "option_9patch.png";
constexpr char kEliminatedText[] = "ELIMINATED! PLEASE WAIT FOR NEXT ROUND";
constexpr char kWatchingText[] = "WATCHING MODE! PLEASE WAIT FOR NEXT ROUND";

constexpr float kOffsetYOption = 13;
constexpr float kMarkInset = 12;
// The width of the border in the picture for the correct answer. The border is wider at the bottom (kLowerEdge) than on
// the other sides (kBorder). The text of an option stays inside the border.
constexpr float kLowerEdge = 10;
constexpr float kBorder = 5;
constexpr int kFontSize = 35;

constexpr Color kText{26, 60, 52};
constexpr Color kOtherText{207, 176, 3};
constexpr Color kWrongText{255, 44, 0};
constexpr Color kRightText{32, 250, 152};
constexpr Color kPressedTint{255, 185, 0};
constexpr Color kTakenBackTint{204, 204, 0};
constexpr Color kPolledTint{204, 123, 0};

constexpr int kGreyedItem = 203;
// The text is a child of the greyed button, so both opacities are multiplied. The result is 192 * 203 / 255 = 153.
constexpr int kGreyedText = 192;
constexpr int kRuledOutText = 100;

// Times count from animateAnswerFeedback(): a wrong answer turns red after 0.24 s, the correct one
// turns green after 0.25 s, and onRevealShown() follows 1.5 s later, at 1.75 s.
constexpr float kSecondsToRed = 0.24f;
constexpr float kSecondsToGreen = 0.25f;
constexpr float kRevealSeconds = 1.5f;
constexpr float kSlideSeconds = 0.25f;

// Returns the height of an option's button. On a tall phone the buttons are higher, because the space above the houses
// would stay empty otherwise.
float optionHeight(const PlayLayout& layout, float pictureHeight) {
    constexpr float kHouses = 360;
    const float room = layout.boardBottom() - layout.offsetYFromBoard - kHouses;
    // Shares the room evenly among the slots and takes off one gap each, within the limits of 1
    // and 1.5 times the picture's height. With four slots, a room of 400 and a picture height of
    // 70, this gives 400 / 4 - 13 = 87; a room of 480 would give 107 and is cut to 105.
    return std::clamp(std::floor(room / kOptionSlots - kOffsetYOption), pictureHeight, 1.5f * pictureHeight);
}

// The button comes to rest 2 units above `place`, so reset() has to set the position again before
// the next entrance, or the offsets would add up.
Action entrance(Vec2 place, int opacity) {
    return sequence(parallel(scaleTo(0.25f, 1), fadeTo(0.25f, opacity), moveTo(0.125f, place - Vec2{0, 2})),
                    moveTo(0.125f, place + Vec2{0, 2}));
}

Action flicker() {
    return sequence(fadeTo(0.02f, 0), fadeTo(0.03f, 50), fadeTo(0.04f, 0), fadeTo(0.05f, 120), fadeTo(0.06f, 0),
                    fadeTo(0.07f, 180), fadeTo(0.08f, 0), fadeTo(0.09f, 255));
}

}  // namespace

OptionList::OptionList(Node& layer, const PlayLayout& layout) : layout_(layout) {
    showOptionsHolder(layer);
    addSpectatorNotice(layer);
    reset();
}

void OptionList::showOptionsHolder(Node& layer) {
    optionsMenu_ = put(layer, create<Menu>(), {}, play_z::kOptions);
    for (std::size_t index = 0; index < optionButtons_.size(); ++index) {
        optionButtons_[index] = makeOptionButton(index);
        optionsMenu_->addChild(optionButtons_[index].menuItem);
        // The icon is a child of the layer and not of the button, so the button's opacity and
        // scale do not affect it, but reset() and slideOutAnswerAndBoard() have to move it
        // separately.
        layer.addChild(optionButtons_[index].stateIcon, play_z::kOptionMarks);
    }
}

OptionList::OptionButton OptionList::makeOptionButton(std::size_t index) {
    OptionButton button;
    auto picture = makeNineSlice(kPlainFrame);
    picture->setContentSize({layout_.optionsWidth, optionHeight(layout_, picture->height())});
    // The lambda looks up `onOptionPressed` at the time of the press, so the callback may be
    // assigned after construction but must be set before the first press. It also holds `this`, so
    // the list must stay at its address while the buttons exist.
    button.menuItem = makeButton(picture, [this, index] { onOptionPressed(index); });
    button.label = putInCenter(*button.menuItem, makeParagraph("", fonts::kBold, kFontSize, colors::white, 0), 1);
    button.stateIcon = makeSprite("checkmark.png");
    button.previousAnswerMark =
        put(*button.menuItem, makeNineSliceFromFile("yq_rl_previous.png"), button.menuItem->at(1, 1), 3);
    button.previousAnswerMark->setAnchor({1, 0.5f});
    button.previousAnswerMark->setScale(0.8f);
    return button;
}

// Adds the notice for players who cannot answer. It appears in the place of the power-ups.
void OptionList::addSpectatorNotice(Node& layer) {
    const float height = layout_.powerUpLayerYOffsetFromBoard - 6;
    spectatorNoticeBox_ = makeNineSlice("yq_chatbox.png.png", {layout_.optionsWidth, height});
    put(layer, spectatorNoticeBox_, {layout_.centerX(), layout_.boardBottom() - 6 - height / 2}, play_z::kNotices);
    const float lineWidth = 0.9f * spectatorNoticeBox_->width();
    spectatorNoticeLabel_ =
        putInCenter(*spectatorNoticeBox_, makeParagraph(kEliminatedText, fonts::kBold, 20, colors::black, lineWidth));
    hideSpectatorNotice();
}

Vec2 OptionList::getXYOptionPos(std::size_t index, Size size) const {
    const float first = layout_.boardBottom() - layout_.offsetYFromBoard - size.height / 2 + 2;
    return {layout_.centerX(), first - static_cast<float>(index) * (size.height + kOffsetYOption)};
}

void OptionList::setButtonPicture(OptionButton& button, const char* frameName) const {
    button.menuItem->setNormalPicture(makeNineSlice(frameName, button.menuItem->contentSize()));
}

void OptionList::reset() {
    for (std::size_t index = 0; index < optionButtons_.size(); ++index) {
        OptionButton& button = optionButtons_[index];
        // Actions have to stop first, because a running entrance or slide would move the button
        // away again after setPosition().
        button.menuItem->stopActions();
        button.menuItem->setVisible(false);
        setButtonPicture(button, kPlainFrame);
        button.menuItem->setColor(colors::white);
        button.menuItem->setPosition(getXYOptionPos(index, button.menuItem->contentSize()));
        button.label->setString("");
        button.previousAnswerMark->setVisible(false);

        button.stateIcon->stopActions();
        button.stateIcon->setVisible(false);
        // Puts the icon's left edge kMarkInset inside the button's left edge. For widths of 400
        // and 40 the shift is 12 + (40 - 400) / 2 = -168, so the icon starts at -188, 12 from the
        // edge at -200.
        button.stateIcon->setPosition(button.menuItem->position() +
                                      Vec2{kMarkInset + (button.stateIcon->width() - button.menuItem->width()) / 2, 0});
    }
    shownOptions_.clear();
    pressedOption_ = nullptr;
}

// Needs reset() first, because the entrance starts from the position set there and slots without
// an option must already be hidden. `options` must not have more entries than there are buttons,
// as the index is not checked.
void OptionList::animateOptions(const std::vector<YarvelOption>& options, bool canAnswer) {
    playEffect("sounds/YQ_SD_Questionnaire_Option_Pop_v3.mp3");
    shownOptions_ = options;
    for (std::size_t index = 0; index < shownOptions_.size(); ++index) {
        OptionButton& button = optionButtons_[index];
        const float height = button.menuItem->height();
        const Size room{button.menuItem->width() - 2 * (kMarkInset + button.stateIcon->width()),
                        height - kLowerEdge - kBorder};
        setFittedText(*button.label, options[index].text, kFontSize, room);
        // Centers the text, but lifts tall text off the wide lower edge. In a button 80 high, text
        // of 65 gets its center at 10 + 32.5 = 42.5 instead of 40.
        button.label->setY(std::max(height / 2, kLowerEdge + button.label->bounds().height / 2));
        button.label->setColor(kText);
        button.label->setOpacity(canAnswer ? 255 : kGreyedText);

        button.menuItem->setEnabled(canAnswer);
        button.menuItem->setVisible(true);
        button.menuItem->setOpacity(0);
        button.menuItem->setScale(0.8f);
        button.menuItem->run(entrance(button.menuItem->position(), canAnswer ? 255 : kGreyedItem));
    }
    if (canAnswer) setEnabled(true);
    spectatorNoticeBox_->setVisible(!canAnswer);
}

OptionList::OptionButton* OptionList::getOptionWithText(const std::string& text) {
    const auto found = findOptionIndex(shownOptions_, text);
    return found ? &optionButtons_[*found] : nullptr;
}

void OptionList::enableAllOptions() {
    hideSpectatorNotice();
    for (OptionButton& button : optionButtons_) {
        button.menuItem->setEnabled(true);
        button.menuItem->setOpacity(255);
        button.label->setOpacity(255);
    }
    setEnabled(true);
}

void OptionList::dimUnpressedOptions() {
    for (OptionButton& button : optionButtons_)
        button.menuItem->setOpacity(&button == pressedOption_ ? 255 : kGreyedItem);
}

void OptionList::updateSpectatorNotice(bool isWatching) {
    spectatorNoticeLabel_->setString(isWatching ? kWatchingText : kEliminatedText);
}

// Disables only this button; setEnabled(false) is what blocks the others. Another option may be
// marked only after clearPressedOption() or reset(), because the first one would keep its tint and
// lock.
void OptionList::markPressedOption(std::size_t slot) {
    pressedOption_ = &optionButtons_[slot];
    pressedOption_->menuItem->setEnabled(false);
    pressedOption_->menuItem->setColor(kPressedTint);
    pressedOption_->stateIcon->setFrame("lock.png");
    pressedOption_->stateIcon->setVisible(true);
}

Verdict OptionList::judgePressedOption(const std::string& correctAnswer) const {
    return judgeAnswer(shownOptions_, pressedOption_ ? pressedOption_->label->string() : "", correctAnswer);
}

void OptionList::markPreviousAnswer(const std::string& text) {
    if (OptionButton* button = getOptionWithText(text)) button->previousAnswerMark->setVisible(true);
}

void OptionList::dimOption(const std::string& text) {
    if (OptionButton* button = getOptionWithText(text)) button->label->setOpacity(kRuledOutText);
}

void OptionList::markPublicPollResult(const std::string& text) {
    if (OptionButton* button = getOptionWithText(text)) button->menuItem->setColor(kPolledTint);
}

void OptionList::clearPressedOption() {
    // The pointer is cleared together with the lock, so a later verdict no longer counts this
    // option. The tint remains until another mark or reset() replaces it.
    if (OptionButton* button = std::exchange(pressedOption_, nullptr)) {
        button->menuItem->setEnabled(true);
        button->menuItem->setColor(kTakenBackTint);
        button->stateIcon->setVisible(false);
    }
    setEnabled(true);
}

void OptionList::recolorOtherOptions(const std::string& correctAnswer) {
    // If B is pressed and C is correct, B is spared, and C is recolored like A and D until
    // turnGreen() changes it. With nothing pressed and no correct option, `spared` is null and all
    // buttons are recolored.
    const OptionButton* spared = pressedOption_ ? pressedOption_ : getCorrectOptionButton(correctAnswer);
    for (OptionButton& button : optionButtons_) {
        button.label->setOpacity(255);  // also for options that the power-up "50-50" has dimmed
        if (&button == spared) continue;
        setButtonPicture(button, "otheranswer.png");
        button.label->setColor(kOtherText);
    }
}

bool OptionList::animateAnswerFeedback(Verdict verdict, const std::string& correctAnswer) {
    OptionButton* correctOption = getCorrectOptionButton(correctAnswer);
    if (!correctOption) return false;
    // `pressedOption_` can be null even if there is a verdict, because the player may have withdrawn the answer with
    // the second chance.
    OptionButton* chosen = pressedOption_ && verdict != Verdict::NotAnswered ? pressedOption_ : correctOption;
    for (const OptionButton* button : {chosen, correctOption}) {
        button->menuItem->stopActions();
        button->menuItem->setScale(1);
        // stopActions() may have interrupted the animation that fades the option in.
        button->menuItem->setOpacity(std::max(button->menuItem->opacity(), kGreyedItem));
    }
    // Without a pressed option, `chosen` is the correct option, which must not turn red.
    if (verdict == Verdict::Wrong && chosen != correctOption) {
        chosen->menuItem->run(sequence(wait(kSecondsToRed), call([this, chosen] { turnRed(*chosen); })));
    }
    const auto green = [this, correctOption, verdict] { turnGreen(*correctOption, verdict); };
    correctOption->menuItem->run(
        sequence(wait(kSecondsToGreen), call(green), wait(kRevealSeconds), call([this] { onRevealShown(); })));
    return true;
}

void OptionList::turnRed(OptionButton& button) {
    playEffect("sounds/YQ_SD_Questionnaire_WrongAnswer_v3.mp3");
    setButtonPicture(button, "redanswer.png");
    button.label->setColor(kWrongText);
    button.stateIcon->setFrame("cross.png");
    button.stateIcon->setVisible(true);
}

void OptionList::turnGreen(OptionButton& button, Verdict verdict) {
    setButtonPicture(button, "greenanswer.png");
    button.label->setColor(kRightText);
    // A pressed option already shows the lock, so a new frame is enough. For other verdicts the
    // icon is left alone and no sound plays.
    if (verdict == Verdict::Right) {
        playEffect("sounds/YQ_SD_Questionnaire_CorrectAnswer_v3.mp3");
        button.stateIcon->setFrame("checkmark.png");
    }
    if (onTurnedGreen(verdict)) button.menuItem->run(flicker());
}

void OptionList::slideOutAnswerAndBoard() {
    // The target is half a width beyond the right edge: a button 600 wide on a screen 640 wide
    // ends at x = 940, with its left edge at 640.
    const auto offScreen = [this](const Node& node) {
        return moveTo(kSlideSeconds, {layout_.visibleSize.width + node.width() / 2, node.y()});
    };
    for (const OptionButton& button : optionButtons_) {
        button.menuItem->run(offScreen(*button.menuItem));
        button.stateIcon->run(offScreen(*button.stateIcon));
    }
    // A separate action on one icon lasts as long as the slides, so onSlidOut() is called once and
    // not for each button.
    optionButtons_.back().stateIcon->run(sequence(wait(kSlideSeconds), call([this] { onSlidOut(); })));
}
