/*
 * Pairs requests with events by their types alone, so ids and payloads play no part in the result.
 */
#include "table/spare/awaited_responses.h"

bool responseReceived(IncomingNetworkEvent::Type event, OutgoingNetworkEvent::Type request) {
    using Incoming = IncomingNetworkEvent::Type;
    using Outgoing = OutgoingNetworkEvent::Type;
    // These events pass for every request, so they are tested before the switch.
    if (event == Incoming::Urgent || event == Incoming::UrgentFailed) return true;
    switch (request) {
        // A bid is not tied to a particular reply, so any event passes.
        case Outgoing::Bid:
            return true;
        case Outgoing::PlayerInfo:
            return event == Incoming::PlayerInfo || event == Incoming::PlayerInfoFailed;
        case Outgoing::Gift:
            return event == Incoming::GiftBought || event == Incoming::GiftFailed;
        case Outgoing::Theme:
            return event == Incoming::ThemeBought || event == Incoming::ThemeFailed;
        case Outgoing::Answer:
            return event == Incoming::AnswerAccepted || event == Incoming::AnswerFailed;
        case Outgoing::Leave:
            return event == Incoming::LeaveConfirmed || event == Incoming::LeaveFailed;
        // BlockChat and UnblockChat end here: apart from the two urgent events, nothing counts as
        // their response.
        default:
            return false;
    }
}
