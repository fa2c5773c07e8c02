#pragma once

// All that a screen needs. The subjects, each with its header:
//   objects     object.h                      create<T>, Ref, Weak, as<T>
//   tree        node.h, layer.h, scene.h      place, looks, children
//   time        actions.h, scheduler.h        node->run(...), node->schedule(...)
//   input       events.h, named_events.h      listeners for touches, keys and named events
//   pictures    sprite.h, nine_slice.h ...    Sprite::fromFrame("coin.png")
//   text        label.h                       create<Label>("Hello", "fonts/Lato-Bold.ttf", 30)
//   widgets     menu.h, list_view.h ...
//   sound       audio.h                       playEffect("sounds/tap.mp3")
//   device      settings.h, files.h, links.h, device_clock.h, random.h
//   program     director.h, application.h     showScene(...), visibleSize()
// Tests step it by hand with stage.h.

#include "engine/core/main_thread.h"
#include "engine/core/named_events.h"
#include "engine/core/random.h"
#include "engine/desktop/window.h"
#include "engine/device/device_clock.h"
#include "engine/device/device_log.h"
#include "engine/device/files.h"
#include "engine/device/language.h"
#include "engine/device/links.h"
#include "engine/device/settings.h"
#include "engine/pictures/frame_animation.h"
#include "engine/pictures/frame_picture.h"
#include "engine/pictures/nine_slice.h"
#include "engine/pictures/particle_effect.h"
#include "engine/pictures/polygon.h"
#include "engine/pictures/progress_node.h"
#include "engine/pictures/textures.h"
#include "engine/scene/application.h"
#include "engine/scene/clipping_node.h"
#include "engine/scene/color_layer.h"
#include "engine/scene/director.h"
#include "engine/scene/parallax_node.h"
#include "engine/sound/audio.h"
#include "engine/text/bitmap_label.h"
#include "engine/text/label.h"
#include "engine/widgets/check_box.h"
#include "engine/widgets/edit_box.h"
#include "engine/widgets/list_view.h"
#include "engine/widgets/menu.h"
#include "engine/widgets/page_view.h"
#include "engine/widgets/web_view.h"
