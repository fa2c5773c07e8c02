/*
 * Classifies the error of an ended login for LoginThread::Close() and words it for the log.
 * Close() first asks whether to drop the current address from the address cache. Only then does
 * the TLS check matter: it stops the loss of the last address from being reported as no server
 * left. The functions depend only on their arguments.
 */
#include "session/logout_reason.h"

#include "xmpp/constants.h"

using Engine = buzz::XmppEngine;

bool ShouldTryOtherServer(Engine::Error error, bool was_stream_open) {
    switch (error) {
        case Engine::ERROR_NOT_AUTHORIZED:
        case Engine::ERROR_TLS_FAILED:
        case Engine::ERROR_AUTH_FAILED:
        case Engine::ERROR_CONNECTION_CLOSED:
            return false;
        case Engine::ERROR_STREAM:
        case Engine::ERROR_VERSION:
            // On an open stream, these errors drop the address; during the login, they keep it.
            return was_stream_open;
        default:
            // Includes ERROR_NONE: after a time-out, LoginThread calls Close() before it closes
            // the engine's connection, so there may be no error yet.
            return true;
    }
}

bool MustChangeTlsMode(int error) { return error == Engine::ERROR_TLS_NOT_SUPPORTED || error == Engine::ERROR_USE_TLS; }

std::string GetErrorStr(Engine::Error error, const buzz::XmlElement* stream_error) {
    switch (error) {
        case Engine::ERROR_NONE:
            return "";
        case Engine::ERROR_MALFORMED_XML:
            return "Malformed XML or encoding error";
        case Engine::ERROR_STREAM: {
            // A null `stream_error` and an element without this child both lead to the general
            // text below.
            const buzz::XmlElement* const text =
                stream_error ? stream_error->FirstNamed(buzz::QName(buzz::Constants::ns_xstream(), "text")) : nullptr;
            return text ? text->BodyText() : "XMPP stream error";
        }
        case Engine::ERROR_VERSION:
            return "XMPP version error";
        case Engine::ERROR_NOT_AUTHORIZED:
            return "User is not authorized (Check your username and password)";
        case Engine::ERROR_TLS_FAILED:
            return "TLS could not be negotiated";
        case Engine::ERROR_AUTH_FAILED:
            return "Authentication could not be negotiated";
        case Engine::ERROR_BINDING_FAILED:
            return "Resource or session binding could not be negotiated";
        case Engine::ERROR_CONNECTION_CLOSED:
            return "Connection closed by output handler.";
        case Engine::ERROR_STREAM_CLOSED:
            return "Closed by </stream:stream>";
        case Engine::ERROR_SOCKET:
            return "Socket error";
        case Engine::ERROR_TLS_NOT_SUPPORTED:
        case Engine::ERROR_USE_TLS:
            return "TLS Not supported try plain";
        default:
            return "Unknown error";
    }
}
