/*
 * Shows one answer state at a time with a tinted background and an icon, both created once and
 * reused. The constructor starts hidden, show restyles the parts and reveals them, and clear only
 * hides the node.
 */
#include "widgets/players/answer_marks.h"

#include "widgets/kit.h"

using namespace engine;

namespace {

constexpr int kFillOpacity = 170;
constexpr char kAnsweredSound[] = "sounds/YQ_SD_Questionnaire_OtherPlayer_Answer_Done_v3.mp3";

struct Style {
    const char* mark;
    Color fill;
};

constexpr Style styleOf(ANSWER_OVERLAY kind) {
    if (kind == ANSWER_OVERLAY_ANSWERED) return {"lock.png", {255, 182, 0}};
    if (kind == ANSWER_OVERLAY_CORRECT) return {"checkmark.png", {0, 111, 99}};
    // Each remaining kind gets the cross, so a wrong and a missing answer look the same.
    return {"cross.png", {121, 27, 1}};
}

}  // namespace

AnswerMarks::AnswerMarks()
    : background_(put(*this, makeSprite("fill_bg.png"))), icon_(put(*this, makeSprite("lock.png"))) {
    background_->setOpacity(kFillOpacity);
    clear();
}

void AnswerMarks::hidingOtherOVerlays(ANSWER_OVERLAY kind) {
    // Without this, the blinking of an earlier result could go on under the new mark.
    icon_->stopActions();
    icon_->setFrame(styleOf(kind).mark);
}

void AnswerMarks::show(ANSWER_OVERLAY kind) {
    hidingOtherOVerlays(kind);
    background_->setColor(styleOf(kind).fill);
    setVisible(true);
    if (kind == ANSWER_OVERLAY_ANSWERED) {
        // Only the lock state grows its background, from nothing to full size in half a second;
        // the icon is there at once.
        background_->setScale(0);
        background_->run(scaleTo(0.5f, 1));
        playEffect(kAnsweredSound);
    } else {
        icon_->run(blink(1, 5));
    }
}

void AnswerMarks::clear() { setVisible(false); }
