#pragma once

#include <memory>
#include <string>

#include "talk/async_socket_adapter.h"

namespace talk_base {

// A socket that can switch to TLS. Until StartSSL() is called, it sends and receives data without encryption.
class SSLAdapter : public AsyncSocketAdapter {
public:
    static std::unique_ptr<SSLAdapter> Create(std::unique_ptr<AsyncSocket> socket);

    // Starts TLS, or prepares it if the socket is not connected yet. Returns 0 on success. The server's certificate
    // must be valid for `host`. Data can be sent only after the connect event. If `restartable` is true, the next
    // connection after Close() uses TLS again.
    virtual int StartSSL(const std::string& host, bool restartable) = 0;

protected:
    using AsyncSocketAdapter::AsyncSocketAdapter;
};

// Initializes OpenSSL. Call this once before the first connection. Returns false if TLS cannot be used.
bool InitializeSSL();

}  // namespace talk_base
