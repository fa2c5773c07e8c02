#pragma once

#include "engine/pictures/sprite.h"
#include "widgets/players/answer_overlay.h"

// Shows on a player's picture whether the player has answered the question: a lock after the answer, then a check mark
// if the answer is correct, or a cross if it is wrong or missing. The node has no size; its position is its center.
class AnswerMarks : public engine::Node {
public:
    AnswerMarks();

    void show(ANSWER_OVERLAY kind);
    void clear();

private:
    void hidingOtherOVerlays(ANSWER_OVERLAY kind);

    engine::Ref<engine::Sprite> background_;
    engine::Ref<engine::Sprite> icon_;
};
