#pragma once

#include <string>

#include "xmpp/xmpp_engine.h"

// Describes why a login has ended.
struct LogoutReason {
    buzz::XmppEngine::Error error = buzz::XmppEngine::ERROR_NONE;
    int subcode = 0;
    bool has_no_server_left = false;  // true if no address of the server is left to try
    bool was_logging_in = false;      // true if the server was connected, but had not accepted the login yet
};

// Returns whether the next login should use another address of the server, for example after a time-out.
bool ShouldTryOtherServer(buzz::XmppEngine::Error error, bool was_stream_open);

// Returns whether the server only requests that the next login changes between TLS and a plain connection.
bool MustChangeTlsMode(int error);

// Returns a text for the log. `stream_error` is the error that the server has sent, or null.
std::string GetErrorStr(buzz::XmppEngine::Error error, const buzz::XmlElement* stream_error);
