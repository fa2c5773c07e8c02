/*
 * Passes connections on through local ports and subtracts the bytes of both directions from one
 * shared count. Each call of listen opens a port, and the object attached to it tells serve what
 * to do: without one, serverFor reads the wanted server from the client, otherwise the bytes go
 * unchanged to the other proxy. After connectTo, two threads run carry, one for each direction.
 * Once the count is used up, they shut down their sockets, and serve drops new connections until
 * countAnew is called.
 */
#include "download_limit.h"

#include <netinet/in.h>
#include <netinet/tcp.h>

#include <array>
#include <thread>

namespace engine {
namespace {

using Left = std::shared_ptr<std::atomic<std::int64_t>>;

template <std::size_t count>
using Bytes = std::array<unsigned char, count>;

constexpr char kThisMachine[] = "127.0.0.1";
constexpr int kUsualPort = 1080;

bool take(GSocketConnection* from, void* bytes, std::size_t count) {
    GInputStream* stream = g_io_stream_get_input_stream(G_IO_STREAM(from));
    gsize taken = 0;
    // At an early end of the stream, the read succeeds with fewer bytes, so the count is compared,
    // too.
    return g_input_stream_read_all(stream, bytes, count, &taken, nullptr, nullptr) && taken == count;
}

bool give(GSocketConnection* to, const void* bytes, std::size_t count) {
    GOutputStream* stream = g_io_stream_get_output_stream(G_IO_STREAM(to));
    return g_output_stream_write_all(stream, bytes, count, nullptr, nullptr, nullptr);
}

// The server that a client of SOCKS 5 (RFC 1928) asks for. Null when it speaks something else.
GSocketConnectable* serverFor(GSocketConnection* client) {
    constexpr unsigned char kVersion = 5, kAddress4 = 1, kName = 3;
    constexpr Bytes<2> kNoPassword{kVersion, 0};
    Bytes<3> greeting{};
    Bytes<4> request{};
    // A name has at most 255 bytes, so a zero always remains after it and ends the C string.
    Bytes<256> host{};
    Bytes<2> port{};
    if (!take(client, greeting.data(), greeting.size()) || greeting[0] != kVersion) return nullptr;
    give(client, kNoPassword.data(), kNoPassword.size());
    if (!take(client, request.data(), request.size())) return nullptr;
    // For a name, this length is only provisional: the next line replaces it with the length byte
    // that the client sends.
    unsigned char length = request[3] == kAddress4 ? 4 : 16;
    if (request[3] == kName && !take(client, &length, 1)) return nullptr;
    if (!take(client, host.data(), length) || !take(client, port.data(), port.size())) return nullptr;
    // The high byte comes first: 0x01 and 0xBB give 443.
    const auto number = static_cast<guint16>(port[0] << 8 | port[1]);
    if (request[3] == kName) return g_network_address_new(reinterpret_cast<const char*>(host.data()), number);
    g_autoptr(GInetAddress) address =
        g_inet_address_new_from_bytes(host.data(), length == 4 ? G_SOCKET_FAMILY_IPV4 : G_SOCKET_FAMILY_IPV6);
    return G_SOCKET_CONNECTABLE(g_inet_socket_address_new(address, number));
}

// Not by the call that waits: it stays with a silent address, as those of IPv6 often are, before it tries the next.
GSocketConnection* connectTo(GSocketConnectable* server) {
    // The result is delivered to the context of the calling thread. With a context of its own,
    // this worker thread can wait for it without the main loop.
    g_autoptr(GMainContext) own = g_main_context_new();
    g_main_context_push_thread_default(own);
    g_autoptr(GSocketClient) connector = g_socket_client_new();
    g_socket_client_set_enable_proxy(connector, false);
    g_autoptr(GAsyncResult) result = nullptr;
    // The result is only sure to exist during the callback, so it needs a reference of its own to
    // outlast it.
    const auto keep = [](GObject*, GAsyncResult* came, gpointer result) {
        *static_cast<GAsyncResult**>(result) = G_ASYNC_RESULT(g_object_ref(came));
    };
    g_socket_client_connect_async(connector, server, nullptr, keep, &result);
    while (!result || g_main_context_pending(own)) g_main_context_iteration(own, true);  // also the other attempts' end
    g_main_context_pop_thread_default(own);
    return g_socket_client_connect_finish(connector, result, nullptr);
}

// Runs until the stream ends, an error occurs or the count is used up. A part is counted before it
// is passed on, and the part that uses up the count is dropped: with 1000 bytes left, a part of
// 1000 leaves 0 and is not sent.
void carry(GSocketConnection* from, GSocketConnection* to, std::atomic<std::int64_t>& left) {
    // Small parts would wait for the answer to the one before.
    g_socket_set_option(g_socket_connection_get_socket(to), IPPROTO_TCP, TCP_NODELAY, 1, nullptr);
    GInputStream* stream = g_io_stream_get_input_stream(G_IO_STREAM(from));
    Bytes<64 << 10> bytes;
    gssize count = 0;
    do {
        count = g_input_stream_read(stream, bytes.data(), bytes.size(), nullptr, nullptr);
    } while (count > 0 && (left -= count) > 0 && give(to, bytes.data(), static_cast<std::size_t>(count)));
    // Shutting down both ends also wakes the other thread, which may be waiting in a read.
    // Otherwise serve could not finish. The sockets are not closed here, because that thread may
    // still use them.
    for (GSocketConnection* end : {from, to}) {
        g_socket_shutdown(g_socket_connection_get_socket(end), true, true, nullptr);
    }
}

// On a thread for each connection; what the page sends has another one.
gboolean serve(GThreadedSocketService*, GSocketConnection* client, GObject* otherProxy, gpointer data) {
    // This copy keeps the count alive until the connection ends, even if the DownloadLimit is
    // destroyed before.
    const Left left = *static_cast<Left*>(data);
    g_autoptr(GSocketConnectable) server =
        otherProxy ? G_SOCKET_CONNECTABLE(g_object_ref(otherProxy)) : serverFor(client);
    if (!server || *left <= 0) return true;
    g_autoptr(GSocketConnection) connection = connectTo(server);
    // The remaining six bytes are zero: an IPv4 address and a port. Another proxy sends its own
    // answer, which carry passes on, so none is sent in that case.
    const Bytes<10> answer{5, static_cast<unsigned char>(connection ? 0 : 4), 0, 1};
    if (!otherProxy) give(client, answer.data(), answer.size());
    if (!connection) return true;
    // Declared after the connection, so it is joined before the connection is released.
    std::jthread sending(carry, client, connection, std::ref(*left));
    carry(connection, client, *left);
    return true;
}

}  // namespace

DownloadLimit::DownloadLimit(std::int64_t bytes)
    : bytes_(bytes),
      left_(std::make_shared<std::atomic<std::int64_t>>(bytes)),
      service_(g_threaded_socket_service_new(-1)) {
    // The signal handler owns a copy of the shared pointer on the heap, which is deleted together
    // with the handler.
    const auto forget = [](gpointer left, GClosure*) { delete static_cast<Left*>(left); };
    g_signal_connect_data(service_, "run", G_CALLBACK(serve), new Left(left_), forget, G_CONNECT_DEFAULT);
}

// Ends only the accepting of connections. Those already being served continue on their threads.
DownloadLimit::~DownloadLimit() {
    g_socket_service_stop(service_);
    g_socket_listener_close(G_SOCKET_LISTENER(service_));
    g_object_unref(service_);
}

std::string DownloadLimit::proxy() const {
    return std::string("socks5://") + kThisMachine + ":" + std::to_string(listen(nullptr));
}

// The scheme and the user information are kept, because the client still talks to the other proxy
// in its own protocol. Only the host and the port change. An address that cannot be parsed is
// returned as it is.
std::string DownloadLimit::proxyBefore(const std::string& other) const {
    g_autoptr(GUri) uri = g_uri_parse(other.c_str(), G_URI_FLAGS_ENCODED, nullptr);
    g_autoptr(GSocketConnectable) address = g_network_address_parse_uri(other.c_str(), kUsualPort, nullptr);
    if (!uri || !address) return other;
    g_autofree char* ours = g_uri_join(G_URI_FLAGS_ENCODED, g_uri_get_scheme(uri), g_uri_get_userinfo(uri),
                                       kThisMachine, listen(G_OBJECT(address)), "", nullptr, nullptr);
    return ours;
}

int DownloadLimit::listen(GObject* other) const {
    // Port 0 lets the system choose a free port, which is then read from the address in `taken`.
    // If no port could be opened, the result is 0.
    g_autoptr(GSocketAddress) any = g_inet_socket_address_new_from_string(kThisMachine, 0);
    g_autoptr(GSocketAddress) taken = nullptr;
    g_socket_listener_add_address(G_SOCKET_LISTENER(service_), any, G_SOCKET_TYPE_STREAM, G_SOCKET_PROTOCOL_TCP, other,
                                  &taken, nullptr);
    return taken ? g_inet_socket_address_get_port(G_INET_SOCKET_ADDRESS(taken)) : 0;
}

}  // namespace engine
