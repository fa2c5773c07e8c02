#pragma once

#include <gmock/gmock.h>

#include <algorithm>
#include <functional>
#include <memory>
#include <string>

#include "engine/device/protected_store.h"
#include "engine/scene/stage.h"
#include "fresh_data_folder.h"
#include "game_recorder.h"
#include "platform/deployment.h"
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
        server.meanwhile([this] { stage.step(); });
        server.on("game:iq:productlist", "<query xmlns='game:iq:productlist'/>");  // requested at each login
        auto& deployment = quobi::deployment();
        deployment.set("server", "extra_roots", practice::testRoot());
        for (const char* name : {"host", "plain_host"}) deployment.set("server", name, "localhost");
        for (const char* name : {"port", "plain_port"}) deployment.set("server", name, std::to_string(server.port()));
        for (const auto& [name, domain] :
             {std::pair("default", "quiz.test"), std::pair("guest", "guest.quiz.test"),
              std::pair("google", "google.quiz.test"), std::pair("game", "game.quiz.test")}) {
            deployment.set("domains", name, domain);
        }
        const bool hasJava = !quobi::DeviceHelper::getInstance()->getAndroidId().empty();
        if (!hasJava) engine::protectedStore().set("GuestId", kDeviceId);
        start();
    }

    // Restarts the application. All data that is not saved is lost.
    void start() {
        app.reset();
        app = std::make_unique<CMainApp>();
        game.listenTo(*app);
        app->StartApp();
    }
    practice::Player& logIn() {
        app->DoLoginMainApp();
        practice::Player& player = server.player();
        EXPECT_TRUE(until([this] { return app->GetJabber().IsLoggedIn() && hears("OnLoggedIn"); }));
        return player;
    }
    void loseConnection(practice::Player& player) {
        player.drop();
        EXPECT_TRUE(until([this] { return app->GetJabber().IsLoggedOut(); }));
    }
    void logOut() {
        app->GetJabber().Clear(false);
        game.heard.clear();
    }

    bool hears(const std::string& line) const { return std::ranges::count(game.heard, line) != 0; }
    bool until(const std::function<bool()>& condition) {
        return stepUntil(condition, [this] { stage.step(); });
    }
    bool untilHeard(const std::string& line) {
        return until([&] { return hears(line); });
    }

    const FreshDataFolder folder;
    talk_base::ManualClock clock;
    engine::Stage stage;
    practice::Server server;
    GameRecorder game;
    std::unique_ptr<CMainApp> app;
};
