#pragma once

#include <string>

#include "xmpp/xmpp_engine.h"

// Describes why a login has ended.
struct LoginEnd {
    buzz::XmppEngine::Error error = buzz::XmppEngine::ERROR_NONE;
    int subcode = 0;
    bool are_servers_gone = false;  // true if no address of the server is left to try
};

// Returns whether the next login should use another address of the server, for example after a time-out. Returns false
// after a rejected login, a lost connection, or a stream error during the login.
bool SpeaksAgainstServer(buzz::XmppEngine::Error error, bool was_open);

// Returns a text for the log. `stream_error` is the error that the server has sent, or null.
std::string GetErrorStr(buzz::XmppEngine::Error error, const buzz::XmlElement* stream_error);
