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

#include "engine/application.h"
#include "engine/audio.h"
#include "engine/bitmap_label.h"
#include "engine/check_box.h"
#include "engine/clipping_node.h"
#include "engine/color_layer.h"
#include "engine/device_clock.h"
#include "engine/device_log.h"
#include "engine/director.h"
#include "engine/edit_box.h"
#include "engine/files.h"
#include "engine/frame_animation.h"
#include "engine/frame_picture.h"
#include "engine/label.h"
#include "engine/language.h"
#include "engine/links.h"
#include "engine/list_view.h"
#include "engine/main_thread.h"
#include "engine/menu.h"
#include "engine/named_events.h"
#include "engine/nine_slice.h"
#include "engine/page_view.h"
#include "engine/parallax_node.h"
#include "engine/particle_effect.h"
#include "engine/polygon.h"
#include "engine/progress_node.h"
#include "engine/random.h"
#include "engine/settings.h"
#include "engine/textures.h"
#include "engine/web_view.h"
#include "engine/window.h"
