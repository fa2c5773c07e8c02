/*
 * Provides a complete application session for tests: a temporary data folder, a manual clock, a
 * stage for frame steps, a practice server and the application itself. The constructor points the
 * deployment settings to the local server, chooses the device ID and starts the application. Tests
 * then log in, and drive both sides through the waiting methods.
 */
#pragma once

#include <gmock/gmock.h>

#include <algorithm>
#include <functional>
#include <memory>
#include <string>

#include "engine/device/protected_store.h"
#include "engine/scene/test_stage.h"
#include "fresh_data_folder.h"
#include "game_recorder.h"
#include "platform/deployment_config.h"
#include "platform/device/device_helper.h"
#include "practice/server.h"
#include "session/main_app.h"
#include "support/step_until.h"
#include "talk/clock.h"

// Runs the application's session against the practice server, on a device with an ID. The test's thread is the main
// thread, and runs frame steps while the test waits. The clock advances only when the test advances it.
class AppWorld {
public:
    static constexpr char kDeviceId[] = "0123456789abcdef";

    AppWorld() {
        // Client and server share the test's thread, so the client can only proceed if frames run
        // while the server waits.
        server.setTaskWhileWaiting([this] { stage.step(); });
        server.on("game:iq:productlist", "<query xmlns='game:iq:productlist'/>");  // requested at each login
        auto& deployment = quobi::deploymentConfig();
        deployment.set("server", "extra_roots", practice::testCaCertificatePath());
        for (const char* name : {"host", "plain_host"}) deployment.set("server", name, "localhost");
        for (const char* name : {"port", "plain_port"}) deployment.set("server", name, std::to_string(server.port()));
        for (const auto& [name, domain] :
             {std::pair("default", "quiz.test"), std::pair("guest", "guest.quiz.test"),
              std::pair("google", "google.quiz.test"), std::pair("game", "game.quiz.test")}) {
            deployment.set("domains", name, domain);
        }
        // With a simulated phone the ID comes from Java, so a test must create its phone before
        // this object. Otherwise the fixed ID is stored as the guest's.
        const bool hasJava = !quobi::DeviceHelper::getInstance()->getAndroidId().empty();
        if (!hasJava) engine::protectedStore().set("GuestId", kDeviceId);
        restartApp();
    }

    // Restarts the application. All data that is not saved is lost.
    void restartApp() {
        // Destroys the old application before the new one is built, so that the two never exist
        // together.
        app.reset();
        app = std::make_unique<CMainApp>();
        // Connected before the start, so that no early event is missed.
        recorder.connectTo(*app);
        app->StartApp();
    }
    practice::ClientConnection& logIn() {
        app->DoLoginMainApp();
        practice::ClientConnection& player = server.waitForLogin();
        EXPECT_TRUE(waitUntil([this] { return app->GetJabber().IsLoggedIn() && hasEvent("OnLoggedIn"); }));
        return player;
    }
    void loseConnection(practice::ClientConnection& player) {
        player.disconnect();
        EXPECT_TRUE(waitUntil([this] { return app->GetJabber().IsLoggedOut(); }));
    }
    void logOut() {
        app->GetJabber().Clear(false);
        // Without this, an old "OnLoggedIn" would satisfy the wait in the next logIn.
        recorder.events.clear();
    }

    bool hasEvent(const std::string& event) const { return std::ranges::count(recorder.events, event) != 0; }
    bool waitUntil(const std::function<bool()>& condition) {
        return stepUntil(condition, [this] { stage.step(); });
    }
    bool waitForEvent(const std::string& event) {
        return waitUntil([&] { return hasEvent(event); });
    }

    // The order of these members matters: the application is destroyed first, while all it uses
    // still exists, and the folder last.
    const FreshDataFolder folder;
    talk_base::ManualClock clock;
    engine::TestStage stage;
    practice::Server server;
    GameRecorder recorder;
    std::unique_ptr<CMainApp> app;
};
