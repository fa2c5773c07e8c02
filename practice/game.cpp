#include "practice/game.h"

namespace practice {

void playGame(Server& server) {
    server.onOtherRequests([](Player& player, const Element& request) {
        player.refuse(request,
                      "<error type='cancel'><feature-not-implemented "
                      "xmlns='urn:ietf:params:xml:ns:xmpp-stanzas'/></error>");
    });
}

}  // namespace practice
