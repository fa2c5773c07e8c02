#pragma once

#include <optional>
#include <string>
#include <vector>

#include "controller/role.h"
#include "engine/core/object.h"
#include "protocol/game/tournaments.h"

namespace engine {
class Sprite;
}

namespace roles {

class AdminMessages;
class SeatManager;
class Navigation;
class TournamentContent;

// Stores for which tournaments the player is registered, and downloads their content. Web pages register the player,
// and links start the tournaments. Main thread only.
class Tournaments : private Role {
public:
    using Registration = TournamentRegistrationInfoStruct;

    Tournaments(const CommonRoles& commonRoles, Navigation& navigation, SeatManager& seatManager,
                TournamentContent& content, AdminMessages& adminMessages);
    ~Tournaments();

    // Registers the player, and passes the server's reply to the web page that is open over the lobby.
    void notifyTournamentRegistration(const std::string& tournamentId);
    // Replaces all registrations with those from the game's configuration.
    void setTournamentRegistrations(std::vector<Registration> registrations);
    std::string getTournamentRegistrationInfoList() const;  // for example "id1:id2:"
    bool getUserRegistartionStatus(const std::string& tournamentId) const;

    void sendStartTournament(const std::string& tournamentId);
    // Leaves the tournament if the web page showed its result. The player can read other pages during the tournament.
    void webViewCloseButtonPressed();
    // If the player waits in the lobby for a tournament, joins its table again after the app was in the background,
    // because the timer that supplies the questions did not run there.
    void rejoinTournamentAfterPause();

    // Returns the background picture of an event. Always null, because no event is ever announced.
    engine::Sprite* getThemeBackgroundImage() const { return themeBackgroundImage_.get(); }

private:
    friend class SessionRelay;  // calls the private event handlers
    void onPaidTournamentInfoReceived(const PaidTournamentStruct& payment);

    friend class ConfigLoader;            // updates the lobby after a new configuration
    void updateTournamentButton() const;  // also updates the relearning button
    void updateTournamentPromoButton() const;

    bool isInTournament() const;
    bool isResultShownOnWebPage() const;
    void onNotifyTournamentRegistrationSucess(const Registration& registration);
    // Passes the reply to a registration to the web page that is open over the lobby.
    void notifyWebPage(const std::string& tournamentId, const std::string& reply) const;
    void downloadTournamentContent(const std::vector<Registration>& registrations);

    Navigation& navigation_;
    SeatManager& seatManager_;
    TournamentContent& tournamentContent_;
    AdminMessages& adminMessages_;
    std::vector<Registration> tournamentRegistrations_;
    std::optional<EventInfoStruct> announcedEvent_;  // never set; read only by the unused functions below
    engine::Ref<engine::Sprite> themeBackgroundImage_;

public:  // The rest of this class is unused so far, but kept for later features.
    void onNotifyTournamentRegistrationError(const std::string&) {}
    const EventInfoStruct* getEventInfo() const { return announcedEvent_ ? &*announcedEvent_ : nullptr; }
    void onGetEventsError(const std::string&) {}
    void downloadTournamentData();
};

}  // namespace roles
