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

// The roles of the two lowest floors, which every role above them may call. Analytics has no state: its operations are
// static.
struct Basics {
    CurrentScreen& screen;
    CurrentTable& table;
    OwnPlayer& me;
    GameConfig& config;
    Banners& banners;
    Dialogs& dialogs;
    Panels& panels;
    News& news;
};

}  // namespace roles
