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
constexpr float kRim = 5;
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

constexpr float kSecondsToRed = 0.24f;
constexpr float kSecondsToGreen = 0.25f;
constexpr float kRevealSeconds = 1.5f;
constexpr float kSlideSeconds = 0.25f;

// Returns the height of an option's button. On a tall phone the buttons are higher, because the space above the houses
// would stay empty otherwise.
float optionHeight(const PlayLayout& layout, float pictureHeight) {
    constexpr float kHouses = 360;
    const float room = layout.boardBottom() - layout.offsetYFromBoard - kHouses;
    return std::clamp(std::floor(room / kOptionSlots - kOffsetYOption), pictureHeight, 1.5f * pictureHeight);
}

Action entrance(Vec2 place, int opacity) {
    return sequence(together(scaleTo(0.25f, 1), fadeTo(0.25f, opacity), moveTo(0.125f, place - Vec2{0, 2})),
                    moveTo(0.125f, place + Vec2{0, 2}));
}

Action flicker() {
    return sequence(fadeTo(0.02f, 0), fadeTo(0.03f, 50), fadeTo(0.04f, 0), fadeTo(0.05f, 120), fadeTo(0.06f, 0),
                    fadeTo(0.07f, 180), fadeTo(0.08f, 0), fadeTo(0.09f, 255));
}

}  // namespace

OptionList::OptionList(Node& layer, const PlayLayout& layout) : layout_(layout) {
    showOptionsHolder(layer);
    addEliminatedNotice(layer);
    reset();
}

void OptionList::showOptionsHolder(Node& layer) {
    optionsMenu_ = put(layer, create<Menu>(), {}, play_z::kOptions);
    for (std::size_t index = 0; index < slots_.size(); ++index) {
        slots_[index] = makeSlot(index);
        optionsMenu_->addChild(slots_[index].item);
        layer.addChild(slots_[index].mark, play_z::kOptionMarks);
    }
}

OptionList::Slot OptionList::makeSlot(std::size_t index) {
    Slot slot;
    auto picture = makeNineSlice(kPlainFrame);
    picture->setContentSize({layout_.optionsWidth, optionHeight(layout_, picture->height())});
    slot.item = makeButton(picture, [this, index] { pressed(index); });
    slot.label = putInMiddle(*slot.item, makeParagraph("", fonts::kBold, kFontSize, colors::white, 0), 1);
    slot.mark = makeSprite("checkmark.png");
    slot.previousAnswer = put(*slot.item, makeNineSliceOfFile("yq_rl_previous.png"), slot.item->at(1, 1), 3);
    slot.previousAnswer->setAnchor({1, 0.5f});
    slot.previousAnswer->setScale(0.8f);
    return slot;
}

// Adds the notice for players who cannot answer. It covers the power-ups, but not the options.
void OptionList::addEliminatedNotice(Node& layer) {
    const float height = layout_.powerUpLayerYOffsetFromBoard - 6;
    eliminatedBox_ = makeNineSlice("yq_chatbox.png.png", {layout_.optionsWidth, height});
    put(layer, eliminatedBox_, {layout_.centreX(), layout_.boardBottom() - 6 - height / 2}, play_z::kNotices);
    const float lineWidth = 0.9f * eliminatedBox_->width();
    eliminatedLabel_ =
        putInMiddle(*eliminatedBox_, makeParagraph(kEliminatedText, fonts::kBold, 20, colors::black, lineWidth));
    hideNotice();
}

Vec2 OptionList::getXYOptionPos(std::size_t index, Size size) const {
    const float first = layout_.boardBottom() - layout_.offsetYFromBoard - size.height / 2 + 2;
    return {layout_.centreX(), first - static_cast<float>(index) * (size.height + kOffsetYOption)};
}

void OptionList::setPicture(Slot& slot, const char* frame) const {
    slot.item->setNormalPicture(makeNineSlice(frame, slot.item->contentSize()));
}

void OptionList::reset() {
    for (std::size_t index = 0; index < slots_.size(); ++index) {
        Slot& slot = slots_[index];
        slot.item->stopActions();
        slot.item->setVisible(false);
        setPicture(slot, kPlainFrame);
        slot.item->setColor(colors::white);
        slot.item->setPosition(getXYOptionPos(index, slot.item->contentSize()));
        slot.label->setString("");
        slot.previousAnswer->setVisible(false);

        slot.mark->stopActions();
        slot.mark->setVisible(false);
        slot.mark->setPosition(slot.item->position() +
                               Vec2{kMarkInset + (slot.mark->width() - slot.item->width()) / 2, 0});
    }
    shown_.clear();
    pressedOption_ = nullptr;
}

void OptionList::animateOptions(const std::vector<YarvelOption>& options, bool mayAnswer) {
    playEffect("sounds/YQ_SD_Questionnaire_Option_Pop_v3.mp3");
    shown_ = options;
    for (std::size_t index = 0; index < shown_.size(); ++index) {
        Slot& slot = slots_[index];
        const float height = slot.item->height();
        const Size room{slot.item->width() - 2 * (kMarkInset + slot.mark->width()), height - kLowerEdge - kRim};
        setFittedText(*slot.label, options[index].text, kFontSize, room);
        slot.label->setY(std::max(height / 2, kLowerEdge + slot.label->bounds().height / 2));
        slot.label->setColor(kText);
        slot.label->setOpacity(mayAnswer ? 255 : kGreyedText);

        slot.item->setEnabled(mayAnswer);
        slot.item->setVisible(true);
        slot.item->setOpacity(0);
        slot.item->setScale(0.8f);
        slot.item->run(entrance(slot.item->position(), mayAnswer ? 255 : kGreyedItem));
    }
    if (mayAnswer) setEnabled(true);
    eliminatedBox_->setVisible(!mayAnswer);
}

OptionList::Slot* OptionList::getOptionWithText(const std::string& text) {
    const auto found = findOption(shown_, text);
    return found ? &slots_[*found] : nullptr;
}

void OptionList::enableEveryOption() {
    hideNotice();
    for (Slot& slot : slots_) {
        slot.item->setEnabled(true);
        slot.item->setOpacity(255);
        slot.label->setOpacity(255);
    }
    setEnabled(true);
}

void OptionList::dimUnpressed() {
    for (Slot& slot : slots_) slot.item->setOpacity(&slot == pressedOption_ ? 255 : kGreyedItem);
}

void OptionList::sayWatching(bool watching) { eliminatedLabel_->setString(watching ? kWatchingText : kEliminatedText); }

void OptionList::markPressed(std::size_t slot) {
    pressedOption_ = &slots_[slot];
    pressedOption_->item->setEnabled(false);
    pressedOption_->item->setColor(kPressedTint);
    pressedOption_->mark->setFrame("lock.png");
    pressedOption_->mark->setVisible(true);
}

Verdict OptionList::judgePress(const std::string& correctAnswer) const {
    return judgeAnswer(shown_, pressedOption_ ? pressedOption_->label->string() : "", correctAnswer);
}

void OptionList::markPreviousAnswer(const std::string& text) {
    if (Slot* slot = getOptionWithText(text)) slot->previousAnswer->setVisible(true);
}

void OptionList::dim(const std::string& text) {
    if (Slot* slot = getOptionWithText(text)) slot->label->setOpacity(kRuledOutText);
}

void OptionList::markPolled(const std::string& text) {
    if (Slot* slot = getOptionWithText(text)) slot->item->setColor(kPolledTint);
}

void OptionList::takePressBack() {
    if (Slot* slot = std::exchange(pressedOption_, nullptr)) {
        slot->item->setEnabled(true);
        slot->item->setColor(kTakenBackTint);
        slot->mark->setVisible(false);
    }
    setEnabled(true);
}

void OptionList::recolourOthers(const std::string& correctAnswer) {
    const Slot* spared = pressedOption_ ? pressedOption_ : getCorrectOptionButton(correctAnswer);
    for (Slot& slot : slots_) {
        slot.label->setOpacity(255);  // also for options that the power-up "50-50" has dimmed
        if (&slot == spared) continue;
        setPicture(slot, "otheranswer.png");
        slot.label->setColor(kOtherText);
    }
}

bool OptionList::animateAnswerFeedback(Verdict verdict, const std::string& correctAnswer) {
    Slot* correctOption = getCorrectOptionButton(correctAnswer);
    if (!correctOption) return false;
    // `pressedOption_` can be null even if there is a verdict, because the player may have withdrawn the answer with
    // the second chance.
    Slot* chosen = pressedOption_ && verdict != Verdict::NotAnswered ? pressedOption_ : correctOption;
    for (const Slot* slot : {chosen, correctOption}) {
        slot->item->stopActions();
        slot->item->setScale(1);
        // stopActions() may have interrupted the animation that fades the option in.
        slot->item->setOpacity(std::max(slot->item->opacity(), kGreyedItem));
    }
    if (verdict == Verdict::Wrong && chosen != correctOption) {
        chosen->item->run(sequence(wait(kSecondsToRed), call([this, chosen] { turnRed(*chosen); })));
    }
    const auto green = [this, correctOption, verdict] { turnGreen(*correctOption, verdict); };
    correctOption->item->run(
        sequence(wait(kSecondsToGreen), call(green), wait(kRevealSeconds), call([this] { slideDue(); })));
    return true;
}

void OptionList::turnRed(Slot& slot) {
    playEffect("sounds/YQ_SD_Questionnaire_WrongAnswer_v3.mp3");
    setPicture(slot, "redanswer.png");
    slot.label->setColor(kWrongText);
    slot.mark->setFrame("cross.png");
    slot.mark->setVisible(true);
}

void OptionList::turnGreen(Slot& slot, Verdict verdict) {
    setPicture(slot, "greenanswer.png");
    slot.label->setColor(kRightText);
    if (verdict == Verdict::Right) {
        playEffect("sounds/YQ_SD_Questionnaire_CorrectAnswer_v3.mp3");
        slot.mark->setFrame("checkmark.png");
    }
    if (turnedGreen(verdict)) slot.item->run(flicker());
}

void OptionList::slideOutAnswerAndBoard() {
    const auto offScreen = [this](const Node& node) {
        return moveTo(kSlideSeconds, {layout_.visibleSize.width + node.width() / 2, node.y()});
    };
    for (const Slot& slot : slots_) {
        slot.item->run(offScreen(*slot.item));
        slot.mark->run(offScreen(*slot.mark));
    }
    slots_.back().mark->run(sequence(wait(kSlideSeconds), call([this] { slidOut(); })));
}
