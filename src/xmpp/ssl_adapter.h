#pragma once

#include <memory>
#include <string>

#include "talk/async_socket_adapter.h"

namespace talk_base {

// A socket that can begin TLS. Until it does, everything passes unchanged.
class SSLAdapter : public AsyncSocketAdapter {
public:
    static std::unique_ptr<SSLAdapter> Create(std::unique_ptr<AsyncSocket> socket);

    // `host` is who the server must prove to be. 0 when TLS has begun or will begin with the connection; nothing can be
    // sent before the connect event says that it stands. `restartable` asks for TLS again after Close.
    virtual int StartSSL(const std::string& host, bool restartable) = 0;

protected:
    using AsyncSocketAdapter::AsyncSocketAdapter;
};

// Once, before the first connection. False when TLS cannot work at all.
bool InitializeSSL();

}  // namespace talk_base
