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
class Joining;
class Navigation;
class TournamentContent;

// The tournaments that the player is registered for. Their web pages register and start them; each registration brings
// content to download. Main thread only.
class Tournaments : private Role {
public:
    using Registration = TournamentRegistrationInfoStruct;

    Tournaments(const Basics& basics, Navigation& navigation, Joining& joining, TournamentContent& content,
                AdminMessages& adminMessages);
    ~Tournaments();

    // The server's answer goes to the page that is open over the lobby.
    void notifyTournamentRegistration(const std::string& tournamentId);
    // Those that the configuration names take the place of all others.
    void setTournamentRegistrations(std::vector<Registration> registrations);
    std::string getTournamentRegistrationInfoList() const;  // "id:id:"
    bool getUserRegistartionStatus(const std::string& tournamentId) const;

    void sendStartTournament(const std::string& tournamentId);
    void webViewCloseButtonPressed();  // over a tournament's game, that is to leave it
    // The phone has been away. The questions come ahead, and the timer that asks them has slept.
    void catchUp();

    // An event would bring a background for its games. The server announces none, so it stays null.
    engine::Sprite* getThemeBackgroundImage() const { return themeBackgroundImage_.get(); }

private:
    friend class SessionRelay;  // the session's news
    void onPaidTournamentInfoReceived(const PaidTournamentStruct& paid);

    friend class Configuring;             // shows the lobby what the configuration says
    void updateTournamentButton() const;  // and the relearning button beside it
    void updateTournamentPromoButton() const;

    bool isInTournament() const;
    void onNotifyTournamentRegistrationSucess(const Registration& registration);
    void downloadContentOf(const std::vector<Registration>& registrations);

    Navigation& navigation_;
    Joining& joining_;
    TournamentContent& content_;
    AdminMessages& adminMessages_;
    std::vector<Registration> tournamentRegistrations_;
    std::optional<EventInfoStruct> eventInfo_;  // for the spare operations: nothing sets it
    engine::Ref<engine::Sprite> themeBackgroundImage_;

public:  // Spare: nothing calls these.
    void onNotifyTournamentRegistrationError(const std::string&) {}
    const EventInfoStruct* getEventInfo() const { return eventInfo_ ? &*eventInfo_ : nullptr; }
    void onGetEventsError(const std::string&) {}
    void downloadTournamentData();
};

}  // namespace roles
