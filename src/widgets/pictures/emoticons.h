#pragma once

#include "engine/pictures/frame_animation.h"
#include "engine/pictures/sprite.h"

// The emoticons that players send each other during a game. A message contains the number of the emoticon. An unknown
// number is shown as EMOTICON_CRY.
//
//     auto face = putInCenter(*bubble, makeEmoticon(emoticon));
//     face->run(repeat(3, animate(makeEmoticonAnimation(emoticon, 0.142f))));
enum EMOTICONS_TYPE : int { EMOTICON_LAUGH = 1, EMOTICON_CRY, EMOTICON_PUNCH, EMOTICON_RAGE };

// Creates a sprite with the first frame of the emoticon's animation.
engine::Ref<engine::Sprite> makeEmoticon(EMOTICONS_TYPE emoticon);
engine::Ref<engine::FrameAnimation> makeEmoticonAnimation(EMOTICONS_TYPE emoticon, float secondsPerFrame);
engine::Ref<engine::Sprite> makeEmoticonBubble();
