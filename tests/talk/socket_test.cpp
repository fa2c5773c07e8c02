/*
 * Checks the events and error codes of a non-blocking socket against a peer that uses plain system
 * calls. Both ends live on one thread: a test acts on the peer, then lets thread_ process messages
 * until the log has the expected text. Most checks compare the whole log, so that missing,
 * repeated and reordered events fail. Connect() leaves an open connection and an empty log, from
 * which the data tests begin.
 */
#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <time.h>
#include <unistd.h>

#include <cerrno>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "talk/async_socket_adapter.h"
#include "talk/physical_socket_server.h"
#include "talk/thread.h"

using talk_base::AsyncSocket;
using talk_base::AsyncSocketAdapter;
using talk_base::PhysicalSocketServer;
using talk_base::SocketAddress;
using talk_base::Thread;

namespace {

// The other end of the connection. Uses blocking sockets of the operating system on the same thread.
class Peer {
public:
    Peer() : listener_(::socket(AF_INET, SOCK_STREAM, 0)) {
        // The port stays 0, so the system picks a free one, which getsockname() reads back below.
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t length = sizeof(address);
        EXPECT_EQ(bind(listener_, reinterpret_cast<sockaddr*>(&address), length), 0);
        EXPECT_EQ(listen(listener_, 1), 0);
        getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &length);
        port_ = ntohs(address.sin_port);
    }
    ~Peer() {
        CloseConnection();
        CloseListener();
    }

    SocketAddress address() const { return SocketAddress("127.0.0.1", port_); }
    void Accept() { connection_ = accept(listener_, nullptr, nullptr); }
    void Write(const std::string& text) {
        ASSERT_EQ(send(connection_, text.data(), text.size(), 0), static_cast<ssize_t>(text.size()));
    }
    // Returns 0 when no data is waiting, at the end of the stream and on an error, so a loop can
    // call it without blocking the thread.
    std::size_t Read() {
        char buffer[65536];
        const ssize_t got = recv(connection_, buffer, sizeof(buffer), MSG_DONTWAIT);
        return got > 0 ? got : 0;
    }
    void CloseConnection() {
        if (connection_ >= 0) close(std::exchange(connection_, -1));
    }
    void Reset() {
        // With lingering on and a time of 0, close() resets the connection instead of ending the
        // stream in the normal way.
        const linger at_once{1, 0};
        setsockopt(connection_, SOL_SOCKET, SO_LINGER, &at_once, sizeof(at_once));
        CloseConnection();
    }
    void CloseListener() {
        if (listener_ >= 0) close(std::exchange(listener_, -1));
    }

private:
    int listener_;
    int connection_ = -1;
    std::uint16_t port_ = 0;
};

// Tests a socket on the test's own thread. Logs the socket's events, and calls `on_event_` for each of them.
class SocketTest : public testing::Test, public sigslot::has_slots<> {
protected:
    SocketTest() : thread_(&server_) { thread_.AttachToCurrentThread(); }

    void CreateSocket(bool uses_adapter = false) {
        socket_ = server_.CreateAsyncSocket(AF_INET);
        // The adapter takes over the socket, and the signals below are connected to the outer
        // object.
        if (uses_adapter) socket_ = std::make_unique<AsyncSocketAdapter>(std::move(socket_));
        socket_->SignalConnectEvent.connect(this, &SocketTest::OnConnect);
        socket_->SignalReadEvent.connect(this, &SocketTest::OnRead);
        socket_->SignalWriteEvent.connect(this, &SocketTest::OnWrite);
        socket_->SignalCloseEvent.connect(this, &SocketTest::OnClose);
    }
    void Connect() {
        CreateSocket();
        EXPECT_EQ(socket_->Connect(peer_.address()), -1);
        EXPECT_EQ(socket_->GetError(), EINPROGRESS);
        EXPECT_EQ(socket_->GetState(), AsyncSocket::State::Connecting);
        // The system completes the connection without any message being processed, so this
        // blocking call can return on the same thread.
        peer_.Accept();
        WaitForLog("connect write ");
        log_.clear();
    }

    void OnConnect(AsyncSocket*) { Log("connect"); }
    void OnWrite(AsyncSocket*) { Log("write"); }
    void OnClose(AsyncSocket*, int error) { Log("close" + std::to_string(error)); }
    void OnRead(AsyncSocket* socket) {
        // The small buffer splits longer data over several events: "hello" is logged as "readhell
        // reado ".
        char buffer[4];
        const int got = should_read_ ? socket->Recv(buffer, sizeof(buffer)) : 0;
        Log("read" + std::string(buffer, got > 0 ? got : 0));
    }
    void Log(const std::string& event) {
        log_ += event + " ";
        // This comes after the last use of the socket in the handlers above, because the callback
        // may destroy it.
        if (on_event_) on_event_(event);
    }

    void WaitForLog(const std::string& expected_log) {
        // The limit on the rounds makes a lost event fail the comparison below instead of hanging
        // the test.
        for (int i = 0; i < 5000 && log_ != expected_log; ++i) thread_.ProcessMessages(1);
        EXPECT_EQ(log_, expected_log);
    }

    PhysicalSocketServer server_;
    Thread thread_;
    Peer peer_;
    std::unique_ptr<AsyncSocket> socket_;
    std::string log_;
    std::function<void(const std::string&)> on_event_;
    bool should_read_ = true;
};

// Counts only the processor time of the calling thread, so time spent waiting adds almost nothing.
double CpuMilliseconds() {
    timespec used;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &used);
    return used.tv_sec * 1e3 + used.tv_nsec / 1e6;
}

}  // namespace

TEST_F(SocketTest, ReportsTheCloseOnceAfterAllDataIsRead) {
    Connect();
    EXPECT_EQ(socket_->GetRemoteAddress().port(), peer_.address().port());
    peer_.Write("hello");
    peer_.CloseConnection();
    WaitForLog("readhell reado close0 ");
    EXPECT_EQ(socket_->GetState(), AsyncSocket::State::Closed);
    char byte;
    EXPECT_EQ(socket_->Recv(&byte, 1), -1);
    EXPECT_EQ(socket_->Send("x", 1), -1);
    EXPECT_EQ(socket_->Close(), 0);
    // Gives a second close event time to appear, now that the peer's close has been reported and
    // Close() has been called too.
    thread_.ProcessMessages(20);
    EXPECT_EQ(log_, "readhell reado close0 ");
}

TEST_F(SocketTest, TellsWhyAConnectionFailed) {
    CreateSocket();
    const SocketAddress address = peer_.address();
    peer_.CloseListener();
    socket_->Connect(address);
    WaitForLog("close" + std::to_string(ECONNREFUSED) + " ");

    CreateSocket();
    EXPECT_EQ(socket_->Connect(SocketAddress("::1", 1)), -1) << "an address of another family";
    EXPECT_EQ(socket_->GetError(), EAFNOSUPPORT);
    EXPECT_EQ(socket_->Connect(SocketAddress()), -1) << "a name that was never resolved";
    EXPECT_EQ(socket_->GetState(), AsyncSocket::State::Closed);
}

TEST_F(SocketTest, ReportsWhenMoreDataCanBeSent) {
    Connect();
    const std::string chunk(100000, 'x');
    std::size_t sent = 0;
    // The peer reads nothing yet, so the buffers fill up until Send() fails. A call may take only
    // part of the chunk, so the accepted bytes are added up.
    for (int took; (took = socket_->Send(chunk.data(), chunk.size())) > 0;) sent += took;
    EXPECT_EQ(socket_->GetError(), EWOULDBLOCK);
    thread_.ProcessMessages(20);
    EXPECT_EQ(log_, "");
    std::size_t received = 0;
    // Goes on until the write event has come and the accepted bytes have all arrived.
    for (int i = 0; i < 5000 && (log_.empty() || received < sent); ++i) {
        received += peer_.Read();
        thread_.ProcessMessages(1);
    }
    thread_.ProcessMessages(20);
    EXPECT_EQ(received, sent);
    EXPECT_EQ(log_, "write ");
}

TEST_F(SocketTest, LostConnectionUsesNoProcessorTime) {
    struct Case {
        bool owner_reads, reset;
        std::string events;
    };
    const std::string reset = "close" + std::to_string(ECONNRESET) + " ";
    // The text is the whole expected log, and an empty one stands for a reset without any data. In
    // the third case the log is still "read " after the peer has closed, because the unread data
    // comes before the end of the stream.
    for (const Case& each : {Case{true, false, "readlast close0 "}, Case{true, true, ""}, Case{false, false, "read "},
                             Case{false, true, "read " + reset}}) {
        SCOPED_TRACE(std::string(each.owner_reads ? "reading" : "not reading") + (each.reset ? ", reset" : ", ended"));
        should_read_ = each.owner_reads;
        peer_.CloseConnection();
        log_.clear();
        Connect();
        if (each.events.empty()) {
            peer_.Reset();
            WaitForLog(reset);
        } else {
            peer_.Write("last");
            // The data must be reported before the peer resets the connection, since a reset can
            // discard data that has not been read.
            WaitForLog(each.owner_reads ? "readlast " : "read ");
            each.reset ? peer_.Reset() : peer_.CloseConnection();
            WaitForLog(each.events);
        }
        const double before = CpuMilliseconds();
        thread_.ProcessMessages(300);
        // A loop that keeps waking for the lost connection would use far more than a tenth of the
        // 300 ms.
        EXPECT_LT(CpuMilliseconds() - before, 30);
    }
}

TEST_F(SocketTest, CanBeClosedOrDestroyedInAnyOfItsEvents) {
    const auto close = [&] { socket_->Close(); };
    // Unlike Close(), this destroys the object while it is still raising the event. With 4 events,
    // 2 kinds of socket and 2 actions, the loops make 16 runs.
    const auto end = [&] { socket_.reset(); };
    for (const std::string event : {"connect", "write", "readdata", "close0"}) {
        for (const bool wrapped : {false, true}) {
            for (const std::function<void()>& act : {std::function<void()>(close), std::function<void()>(end)}) {
                CreateSocket(wrapped);
                on_event_ = [&](const std::string& now) {
                    if (now == event) act();
                };
                log_.clear();
                socket_->Connect(peer_.address());
                peer_.Accept();
                peer_.Write("data");
                peer_.CloseConnection();
                for (int i = 0; i < 5000 && !log_.ends_with(event + " "); ++i) thread_.ProcessMessages(1);
                // An event that still comes after the action would change the end of the log.
                // After a close in "connect", for example, no "write" may follow.
                thread_.ProcessMessages(2);
                EXPECT_TRUE(log_.ends_with(event + " ")) << log_;
            }
        }
    }
}
