#pragma once

// Includes the parts of the engine that most screens use. By folder:
//   core       create<T>, Ref, Weak, as<T>; points, colours, random numbers; posting functions to the main thread
//   scene      the node tree, timers, listeners for touches and keys; showScene(...), visibleSize()
//   actions    node->run(...)
//   pictures   Sprite::fromFrame("coin.png"), nine-slices, sprite sheets, particles
//   text       create<Label>("Hello", "fonts/Lato-Bold.ttf", 30)
//   widgets    menus, lists, edit boxes
//   web        the web view
//   sound      playEffect("sounds/tap.mp3")
//   device     settings, files, links, the clock (HTTP is in device/http.h, which must be included separately)
// Screens do not use the `drawing` folder. The game opens its window (`desktop`) when it is launched. Tests run the
// engine step by step with scene/test_stage.h.

#include "engine/core/main_thread.h"
#include "engine/core/random.h"
#include "engine/desktop/window.h"
#include "engine/device/device_clock.h"
#include "engine/device/device_log.h"
#include "engine/device/files.h"
#include "engine/device/language.h"
#include "engine/device/links.h"
#include "engine/device/settings.h"
#include "engine/pictures/frame_animation.h"
#include "engine/pictures/nine_slice.h"
#include "engine/pictures/particle_effect.h"
#include "engine/pictures/polygon.h"
#include "engine/pictures/progress_node.h"
#include "engine/pictures/screenshot.h"
#include "engine/pictures/texture_cache.h"
#include "engine/scene/application.h"
#include "engine/scene/clipping_node.h"
#include "engine/scene/color_layer.h"
#include "engine/scene/director.h"
#include "engine/scene/parallax_node.h"
#include "engine/sound/audio.h"
#include "engine/text/bitmap_label.h"
#include "engine/text/label.h"
#include "engine/web/web_view.h"
#include "engine/widgets/check_box.h"
#include "engine/widgets/edit_box.h"
#include "engine/widgets/list_view.h"
#include "engine/widgets/menu.h"
#include "engine/widgets/page_view.h"
