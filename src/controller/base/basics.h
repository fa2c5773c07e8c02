#pragma once

namespace roles {

class Banners;
class CurrentScreen;
class CurrentTable;
class Dialogs;
class GameConfig;
class News;
class OwnPlayer;
class Panels;

// The roles of the two lowest floors, which every role above them may call as its own members: see Role. Analytics has
// no state: its operations are static.
struct Basics {
    CurrentScreen& screen_;
    CurrentTable& table_;
    OwnPlayer& me_;
    GameConfig& config_;
    Banners& banners_;
    Dialogs& dialogs_;
    Panels& panels_;
    News& news_;
};

}  // namespace roles
