#pragma once

#include "engine/pictures/sprite.h"
#include "widgets/players/answer_overlay.h"

// What lies over a player's picture during a question: a lock on amber once they have answered, then a check on green
// or a cross on red. It has no size: its position is its middle.
class AnswerMarks : public engine::Node {
public:
    AnswerMarks();

    void show(ANSWER_OVERLAY kind);
    void clear();

private:
    void hidingOtherOVerlays(ANSWER_OVERLAY kind);

    engine::Ref<engine::Sprite> fill_;
    engine::Ref<engine::Sprite> mark_;
};
