#include "widgets/pictures/emoticons.h"

#include <string>
#include <vector>

#include "widgets/kit/building.h"

using namespace engine;

namespace {

struct Act {
    const char* name;
    std::vector<int> poses;

    std::string frameName(int pose) const { return "yarvel_emoji_" + (name + std::to_string(pose)) + ".png"; }
};

Act actOf(EMOTICONS_TYPE emoticon) {
    switch (emoticon) {
        case EMOTICON_LAUGH:
            return {"laugh", {1, 2, 3, 4, 3, 4, 2}};
        case EMOTICON_PUNCH:
            return {"punch", {1, 2, 3, 4, 5, 6, 3, 2}};
        case EMOTICON_RAGE:
            return {"rage", {1, 2, 3, 4, 1, 2, 3, 4}};
        default:
            return {"cry", {1, 2, 1, 2, 1, 2, 1, 2}};
    }
}

}  // namespace

Ref<Sprite> makeEmoticon(EMOTICONS_TYPE emoticon) { return makeSprite(actOf(emoticon).frameName(1)); }

Ref<FrameAnimation> emoticonAnimation(EMOTICONS_TYPE emoticon, float secondsPerFrame) {
    const Act act = actOf(emoticon);
    std::vector<Ref<Frame>> frames;
    for (const int pose : act.poses) frames.push_back(frame(act.frameName(pose)));
    return create<FrameAnimation>(std::move(frames), secondsPerFrame);
}

Ref<Sprite> makeEmoticonBubble() { return makeSprite("yarvel_emoji_placeholder.png"); }
