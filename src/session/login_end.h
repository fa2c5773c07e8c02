#pragma once

#include <string>

#include "xmpp/xmpp_engine.h"

// How a login ended.
struct LoginEnd {
    buzz::XmppEngine::Error error = buzz::XmppEngine::ERROR_NONE;
    int subcode = 0;
    bool are_servers_gone = false;  // no address of the server is left
};

// Whether an end speaks against the server's address. A refused login and a cut line do not, nor does a word from
// the server before the stream was open.
bool SpeaksAgainstServer(buzz::XmppEngine::Error error, bool was_open);

// For the log. The stream error is the server's, if it has sent one.
std::string GetErrorStr(buzz::XmppEngine::Error error, const buzz::XmlElement* stream_error);
