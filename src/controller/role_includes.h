/*
 * Collects the usual headers of a role's source file, and defines the request templates that Role
 * only declares, because a template's body must be visible where it is used. All of them end in
 * sendRequest().
 */
#pragma once

// Includes the headers that the source file of a role usually needs. Headers must not include this file, because it is
// slow to compile.

#include "controller/base/analytics.h"
#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/game_config.h"
#include "controller/base/own_player.h"
#include "controller/base/request.h"
#include "controller/overlays/banners.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "controller/overlays/pop_up_queue.h"
#include "controller/role.h"
#include "controller/screens/scenes.h"
#include "controller/screens/screen_factory.h"
#include "engine/device/settings.h"
#include "platform/log_line.h"
#include "platform/settings_keys.h"

namespace roles {

template <class Task, class Build>
void Role::request(Build build) const {
    sendRequest<Task>(std::move(build));
}

template <class Task, class Build, class OnReply>
void Role::request(Build build, OnReply onReply) const {
    // Passing `mainThread_` makes the reply arrive on the main thread, and drops it if the role no
    // longer exists.
    sendRequest<Task>(mainThread_, std::move(build), std::move(onReply));
}

template <class Task, class Build, class OnSuccess>
void Role::sendRequestOrShowError(Build build, OnSuccess onSuccess) const {
    // The lambda is mutable so that `onSuccess` may change its own captured state when called.
    request<Task>(std::move(build), [this, onSuccess = std::move(onSuccess)](bool ok, auto& reply) mutable {
        if (ok) {
            onSuccess(reply);
        } else {
            dialogs_.showError(reply.error);
        }
    });
}

}  // namespace roles
