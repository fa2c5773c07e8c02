/*
 * Plays the shared tap sound as an engine sound effect.
 */
#include "widgets/kit/style.h"

#include "engine/sound/audio.h"

void playTapSound() { engine::playEffect(sounds::kButtonTap); }
