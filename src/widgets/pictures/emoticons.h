#pragma once

#include "engine/pictures/frame_animation.h"
#include "engine/pictures/sprite.h"

// The faces that players send each other during a game, by the numbers in which they travel. Any other number cries.
//
//     auto face = putInMiddle(*bubble, makeEmoticon(emoticon));
//     face->run(repeat(3, animate(emoticonAnimation(emoticon, 0.142f))));
enum EMOTICONS_TYPE : int { EMOTICON_LAUGH = 1, EMOTICON_CRY, EMOTICON_PUNCH, EMOTICON_RAGE };

// Its first frame.
engine::Ref<engine::Sprite> makeEmoticon(EMOTICONS_TYPE emoticon);
engine::Ref<engine::FrameAnimation> emoticonAnimation(EMOTICONS_TYPE emoticon, float secondsPerFrame);
engine::Ref<engine::Sprite> makeEmoticonBubble();
