#pragma once

#include <memory>

#include "controller/base/analytics.h"
#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/downloads.h"
#include "controller/base/game_config.h"
#include "controller/base/own_player.h"
#include "controller/content/content_files.h"
#include "controller/content/native_ads.h"
#include "controller/content/pictures.h"
#include "controller/content/question_media.h"
#include "controller/content/tournament_content.h"
#include "controller/economy/achievements.h"
#include "controller/economy/admin_messages.h"
#include "controller/economy/ads.h"
#include "controller/economy/inventory.h"
#include "controller/economy/store.h"
#include "controller/economy/wallet.h"
#include "controller/entry/account_deletion.h"
#include "controller/entry/configuring.h"
#include "controller/entry/connection.h"
#include "controller/entry/deep_links.h"
#include "controller/flow/navigation.h"
#include "controller/flow/sign_in.h"
#include "controller/overlays/banners.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "controller/play/invitations.h"
#include "controller/play/joining.h"
#include "controller/play/party.h"
#include "controller/play/profiles.h"
#include "controller/play/questions.h"
#include "controller/play/table_events.h"
#include "controller/play/tournaments.h"
#include "controller/social/chat.h"
#include "controller/social/friends.h"
#include "controller/social/head_to_head.h"
#include "controller/social/leaderboards.h"
#include "controller/social/nearby.h"
#include "controller/social/sharing.h"
#include "engine/scene/application.h"

class CMainApp;
class SessionRelay;

// The hub of the game, as the screens call it: controller().joinPublicTable("public", ""). Every
// operation belongs to one of the roles, which stand below by their floors; a role knows only those before it. The
// entry point makes the one instance, which outlives every screen. Main thread only.
class GameController final : public engine::Application,
                             // base/
                             public roles::CurrentScreen,
                             public roles::CurrentTable,
                             public roles::OwnPlayer,
                             public roles::GameConfig,
                             public roles::Downloads,
                             public roles::Analytics,
                             // overlays/
                             public roles::Banners,
                             public roles::Dialogs,
                             public roles::Panels,
                             // content/
                             public roles::Pictures,
                             public roles::ContentFiles,
                             public roles::NativeAds,
                             public roles::TournamentContent,
                             public roles::QuestionMedia,
                             // economy/
                             public roles::Wallet,
                             public roles::Store,
                             public roles::Inventory,
                             public roles::Achievements,
                             public roles::Ads,
                             public roles::AdminMessages,
                             // social/
                             public roles::Friends,
                             public roles::Leaderboards,
                             public roles::HeadToHead,
                             public roles::Chat,
                             public roles::Sharing,
                             public roles::Nearby,
                             // flow/
                             public roles::SignIn,
                             public roles::Navigation,
                             // play/
                             public roles::Profiles,
                             public roles::Invitations,
                             public roles::Joining,
                             public roles::Party,
                             public roles::Questions,
                             public roles::Tournaments,
                             public roles::TableEvents,
                             // entry/
                             public roles::AccountDeletion,
                             public roles::DeepLinks,
                             public roles::Configuring,
                             public roles::Connection {
public:
    // Touches neither the device nor a file: it runs while the library is being loaded.
    explicit GameController(ScreenFactory screens);
    ~GameController() override;

    static GameController* getDelegate() { return single; }

    bool launched() override;
    void toBackground() override;
    void toForeground() override;

private:
    void startSession();
    void listenToDevice();

    static GameController* single;

    // From the launch on.
    std::unique_ptr<SessionRelay> sessionRelay_;
    std::unique_ptr<CMainApp> mainApp_;
};

inline GameController& controller() { return *GameController::getDelegate(); }
