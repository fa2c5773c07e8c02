/*
 * Maps each emoticon to a name and an order of frame numbers. The sprite and the animation both
 * build their frame names from that one table.
 */
#include "widgets/pictures/emoticons.h"

#include <string>
#include <vector>

#include "widgets/kit/node_helpers.h"

using namespace engine;

namespace {

struct EmoticonFrames {
    const char* name;
    std::vector<int> frameNumbers;

    std::string frameName(int frameNumber) const {
        // Laugh with number 3 gives "yarvel_emoji_laugh3.png". The inner parentheses are needed,
        // because a literal and a char pointer cannot be added.
        return "yarvel_emoji_" + (name + std::to_string(frameNumber)) + ".png";
    }
};

EmoticonFrames framesOf(EMOTICONS_TYPE emoticon) {
    switch (emoticon) {
        case EMOTICON_LAUGH:
            // Numbers may repeat: these seven steps use four pictures.
            return {"laugh", {1, 2, 3, 4, 3, 4, 2}};
        case EMOTICON_PUNCH:
            return {"punch", {1, 2, 3, 4, 5, 6, 3, 2}};
        case EMOTICON_RAGE:
            return {"rage", {1, 2, 3, 4, 1, 2, 3, 4}};
        // EMOTICON_CRY has no case of its own and lands here with the unknown numbers.
        default:
            return {"cry", {1, 2, 1, 2, 1, 2, 1, 2}};
    }
}

}  // namespace

// Each list starts with 1, so this still picture matches the start of the animation.
Ref<Sprite> makeEmoticon(EMOTICONS_TYPE emoticon) { return makeSprite(framesOf(emoticon).frameName(1)); }

Ref<FrameAnimation> makeEmoticonAnimation(EMOTICONS_TYPE emoticon, float secondsPerFrame) {
    const EmoticonFrames act = framesOf(emoticon);
    std::vector<Ref<SheetFrame>> frames;
    for (const int pose : act.frameNumbers) frames.push_back(findSheetFrame(act.frameName(pose)));
    return create<FrameAnimation>(std::move(frames), secondsPerFrame);
}

Ref<Sprite> makeEmoticonBubble() { return makeSprite("yarvel_emoji_placeholder.png"); }
