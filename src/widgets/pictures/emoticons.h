#pragma once

#include "engine/pictures/frame_animation.h"
#include "engine/pictures/sprite.h"

// The faces that players send each other during a game, by the numbers in which they travel. Any other number cries.
//
//     auto face = putInMiddle(*bubble, makeEmoticon(number));
//     face->run(repeat(3, animate(emoticonAnimation(number, 0.142f))));
enum Emoticon { EMOTICON_LAUGH = 1, EMOTICON_CRY, EMOTICON_PUNCH, EMOTICON_RAGE };

// Its first frame.
engine::Ref<engine::Sprite> makeEmoticon(int number);
engine::Ref<engine::FrameAnimation> emoticonAnimation(int number, float secondsPerFrame);
engine::Ref<engine::Sprite> makeEmoticonBubble();
