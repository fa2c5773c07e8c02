#pragma once

namespace roles {

class Banners;
class CurrentScreen;
class CurrentTable;
class Dialogs;
class GameConfig;
class PopUpQueue;
class OwnPlayer;
class Panels;

// References to the roles in base/ and overlays/. Every other role inherits them from Role and may call them. Analytics
// is missing here because all of its functions are static.
struct CommonRoles {
    CurrentScreen& screen_;
    CurrentTable& table_;
    OwnPlayer& me_;
    GameConfig& config_;
    Banners& banners_;
    Dialogs& dialogs_;
    Panels& panels_;
    PopUpQueue& popUpQueue_;
};

}  // namespace roles
