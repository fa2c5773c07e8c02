/*
 * Provides handlers for lobby controls that rate the game, log in as a guest, create or join a
 * party, and switch the server. Most of them hand the work to a controller. The server switch does
 * more itself: it reads the two fields, compares the address with the login settings, and clears
 * the account before a new login.
 */
#include "lobby/spare/unbound_actions.h"

#include "controller/base/current_screen.h"
#include "controller/base/own_player.h"
#include "controller/economy/admin_messages.h"
#include "controller/flow/sign_in.h"
#include "controller/overlays/dialogs.h"
#include "controller/play/party.h"
#include "controller/social/nearby_party_discovery.h"
#include "lobby/lobby_kit.h"
#include "session/main_app.h"

using namespace engine;

namespace lobby {
namespace {

// Empties the field after reading it, so the same text is not applied twice.
std::string consumeText(EditBox& field, const std::string& whenEmpty) {
    const std::string text = field.string();
    field.setString("");
    return text.empty() ? whenEmpty : text;
}

}  // namespace

void rateUsButtonSelector() {
    playTapSound();
    controller().adminMessages().showRateUsLayer("", "");
}

void guestLoginButtonSelector() {
    playTapSound();
    controller().screen().setGlobalState(YarvelGlobalState::GuestLogin);
    controller().signIn().doGuestLogin();
}

std::function<void(bool)> createPartyCallback() {
    return [](bool create) {
        // The question is closed before either choice continues with its own step.
        controller().dialogs().removeInputDialog();
        if (create) return controller().party().createAPartyTable();
        controller().party().joinPartyDialog();
    };
}

void publishForIosScheduler() { controller().nearbyPartyDiscovery().nearbyActions(NEARBY_ACTIONS::Publish); }

void ServerSwitch::switchServerSelector() const {
    playTapSound();
    for (const Ref<Node>& node : std::initializer_list<Ref<Node>>{host, port, apply}) {
        // Each node is toggled on its own, so the three must start with the same visibility to
        // appear together.
        node->setVisible(!node->isVisible());
    }
}

void ServerSwitch::serverChangePressed() const {
    const talk_base::SocketAddress usual = g_mainApp->getTlsSupportedServer();
    // An empty field stands for the usual host or port, so one of them can be changed alone.
    const std::string newHost = consumeText(*host, usual.hostname());
    const int newPort = quobi::readNumber(consumeText(*port, std::to_string(usual.port())));
    buzz::XmppClientSettings& login = g_mainApp->GetClientSettings();
    if (newHost == login.server.hostname() && newPort == login.server.port()) return;

    g_mainApp->setTlsSupportedServer(newHost, newPort);
    g_mainApp->SetPlainSupportedServer();
    g_mainApp->setUseTls(true);
    login.host = g_mainApp->getPlainSupportedServer().hostname();
    // The account is cleared both in the current settings and in the saved credentials, so that
    // neither supplies the old login.
    login.user.clear();
    login.password = {};
    g_mainApp->account().SaveCredentials("", "");
    // A player who is logged in goes through the logout. The direct login below is only for a
    // player who is not.
    if (controller().me().isLoggedIn()) return g_mainApp->DoLogoutMainApp(true);
    g_mainApp->DoLoginMainApp();
}

}  // namespace lobby
