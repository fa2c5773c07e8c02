#include "screens/screen_world.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "app/screens.h"
#include "engine/device/missing_files.h"
#include "shell/notification_manager.h"
#include "widgets/kit/lid.h"
#include "widgets/scenery/scenery.h"
#include "world/stand_ins.h"

namespace {

ScreenFactory::SceneMaker underBareSky(ScreenFactory::SceneMaker standIn) {
    return [standIn] {
        const auto scene = standIn();
        scene->mainLayer()->addChild(makeSky(), -1);
        return scene;
    };
}

GameWorld::Options withRealScreens(const ScreenWorld::Options& options) {
    const auto screens = [options, standIns = std::make_shared<StandIns>()] {
        NotificationManager::destruct();
        ScreenFactory made = gameScreens();
        const ScreenFactory plain = standIns->factory();
        if (options.plainLobby) made.lobby = underBareSky(plain.lobby);
        if (options.plainPlay) made.play = underBareSky(plain.play);
        return made;
    };
    const auto onDemand = [size = options.screen] { return sight::makeView(size); };
    return {.screens = screens,
            .view = options.view ? options.view : onDemand,
            .house = options.house,
            .lockstep = options.lockstep};
}

}  // namespace

ScreenWorld::ScreenWorld(const Options& options) : GameWorld(withRealScreens(options)) { engine::forgetMissingFiles(); }

ScreenWorld::~ScreenWorld() {
    EXPECT_EQ(missingFiles(), std::vector<std::string>()) << "pictures, fonts or sounds are missing";
}

bool ScreenWorld::waitFor(std::string_view what, float atMostSeconds) {
    return runUntil([&] { return shows(what); }, atMostSeconds);
}

void ScreenWorld::awaitNewcomer() {
    const auto takesTaps = [] {
        const Lid* lid = sight::findNode<Lid>();
        return !lid || !lid->isClosed();
    };
    (void)runUntil(takesTaps, 1);
}

void ScreenWorld::tap(std::string_view what) {
    awaitNewcomer();
    const engine::Node* node = sight::scrollTo(what);
    ASSERT_TRUE(node) << "there is no \"" << what << "\" to tap among "
                      << testing::PrintToString(what.ends_with(".png") ? sight::pictures() : texts());
    tapAt(engine::Stage::middleOf(*node));
}

void ScreenWorld::tap(const engine::Node& node) {
    const engine::Ref<const engine::Node> kept = &node;
    awaitNewcomer();
    tapAt(engine::Stage::middleOf(node));
}

void ScreenWorld::tapAt(engine::Vec2 point) {
    stage().tap(point);
    settle();
}

void ScreenWorld::pressBack() {
    awaitNewcomer();
    stage().releaseKey(engine::kBackKey);
    settle();
}

std::vector<std::string> ScreenWorld::missingFiles() const { return engine::missingFiles(); }

int ScreenWorld::timesPlayed(std::string_view sound) const {
    const auto isIt = [sound](const engine::SoundPlay& play) { return play.file.find(sound) != std::string::npos; };
    const std::vector<engine::SoundPlay> plays = sounds.plays();
    return static_cast<int>(std::count_if(plays.begin(), plays.end(), isIt));
}
