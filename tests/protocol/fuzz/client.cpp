// Fuzzes the XMPP client with arbitrary data from the server. The client must close exactly once, and everything that
// it sends must be a well-formed stream. "{id}" in the input is replaced by the ID of the pending request.
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <string>

#include "engine/core/main_thread.h"
#include "protocol/game/result_pushes.h"
#include "protocol/game/table_pushes.h"
#include "protocol/game/table_requests.h"
#include "protocol/login_context.h"
#include "protocol/social/challenge_requests.h"
#include "talk/thread.h"
#include "talk/xmpp_stanza_parser.h"
#include "xmpp/xmpp_pump.h"

using namespace buzz;

namespace {

// Unlike assert, this check also works in builds that define NDEBUG. libFuzzer reports the abort
// as a crash and keeps the input that led to it.
void AbortUnless(bool condition, const char* message, const std::string& context) {
    if (condition) return;
    std::fprintf(stderr, "%s:\n%s\n", message, context.c_str());
    std::abort();
}

// Parses the output of the client, as its server would do.
class OutputParser : public XmppStanzaParseHandler {
public:
    void ParseOutput(const char* bytes, std::size_t length) {
        // Appended before parsing, so that a failure report includes the bytes that caused it.
        output_.append(bytes, length);
        // The false says that more may follow, so a stanza can be split over several writes.
        AbortUnless(parser_.Parse(bytes, length, false), "the client broke its own stream", output_);
    }
    const std::string& request_id() const { return request_id_; }

private:
    void OnStreamStart(const XmlElement&) override {}
    void OnStanza(const XmlElement& stanza) override {
        // A later stanza of type set replaces the id, so the placeholder stands for the newest
        // such request. Other types, such as the result that acknowledges a push, leave it alone.
        if (stanza.Attr(QN_TYPE) == STR_SET) request_id_ = stanza.Attr(QN_ID);
    }
    void OnStreamEnd() override {}
    void OnXmlError() override {}

    XmppStanzaParser parser_{*this};
    std::string output_;
    std::string request_id_;
};

// A fake socket that passes the fuzzer's input to the client.
class FakeSocket : public AsyncSocket {
public:
    explicit FakeSocket(OutputParser& output_parser) : output_parser_(output_parser) {}

    void ReceiveText(std::string text) {
        // Replaces the buffer, so bytes that the client left unread from an earlier call are
        // dropped.
        unread_input_ = std::move(text);
        // Emits the signal until the client reads no further data, as a real socket does.
        for (std::size_t before = 0; before != unread_input_.size();) {
            // The loop ends after a signal that consumed nothing. If the client takes all 10 bytes
            // at the first signal, a second signal finds an empty buffer, the size stays 0, and
            // the loop stops. An empty text emits no signal.
            before = unread_input_.size();
            SignalRead();
        }
    }

    State state() const override { return STATE_OPEN; }
    int error() const override { return 0; }
    int GetError() const override { return 0; }
    bool Connect(const talk_base::SocketAddress&) override { return true; }
    bool Read(char* buffer, std::size_t length, std::size_t* bytes_read) override {
        *bytes_read = unread_input_.copy(buffer, length);
        // Removes what was copied, at most length bytes, so the next call continues behind it. An
        // empty buffer gives a count of 0 and the result false.
        unread_input_.erase(0, *bytes_read);
        return *bytes_read > 0;
    }
    bool Write(const char* bytes, std::size_t length) override {
        // Parsing happens inside the write, so the id of a completely written request is known as
        // soon as the client has sent it.
        output_parser_.ParseOutput(bytes, length);
        return true;
    }
    bool Close() override { return true; }
    bool StartTls(const std::string&) override { return true; }

private:
    OutputParser& output_parser_;
    std::string unread_input_;
};

class Session : public sigslot::has_slots<> {
public:
    Session() {
        // Connected before the login starts, so that no change of state is missed.
        pump_.client()->SignalClientState.connect(this, &Session::OnState);
        // Assigns the whole context, so members not named here return to their defaults instead of
        // keeping values from the previous input.
        login_context() = {
            .client = pump_.client(), .game_domains = {Jid("game.quiz.test")}, .login_domains = {Jid("quiz.test")}};
        XmppClientSettings settings;
        settings.user = "anna";
        settings.host = "quiz.test";
        settings.server = talk_base::SocketAddress("127.0.0.1", 5222);
        auto line = std::make_unique<FakeSocket>(output_parser_);
        // Taken before the move, which leaves line empty. The pump receives the ownership, and
        // socket_ merely points to the object.
        socket_ = line.get();
        pump_.DoLogin(settings, std::move(line));
        ProcessPendingWork();
        socket_->SignalConnected();
    }

    // Sends the text in two parts, because the ID of the request is not known before the login.
    void ReceiveFromServer(const std::string& text) {
        const std::size_t end_of_login = text.find("</success>");
        // The marker has 10 characters, so the first part includes it. If it starts at position
        // 30, the cut is at 40. Without a marker, the whole text is the first part and
        // placeholders in it stay as they are.
        const std::size_t cut = end_of_login == std::string::npos ? text.size() : end_of_login + 10;
        socket_->ReceiveText(text.substr(0, cut));
        ProcessPendingWork();
        std::string rest = text.substr(cut);
        for (std::size_t at; !close_count_ && (at = rest.find("{id}")) != std::string::npos;) {
            // Replaces the 4 characters of the placeholder. If the client has not sent a request
            // yet, the id is empty and the placeholder just disappears.
            rest.replace(at, 4, output_parser_.request_id());
        }
        if (!close_count_) socket_->ReceiveText(rest);
        ProcessPendingWork();
        // Runs even if the input has already made the client close, so the check below finds a
        // missing close as well as a second one.
        pump_.DoDisconnect();
        ProcessPendingWork();
        AbortUnless(close_count_ == 1, "the client did not close once", text);
    }

private:
    template <class Task>
    static Task* StartTask() {
        auto* task = new Task;
        // Accepts any arguments, so one template serves tasks with different callback signatures.
        task->callback = [](auto&&...) {};
        task->Start();
        return task;
    }
    void OnState(XmppEngine::State state) {
        if (state == XmppEngine::STATE_CLOSED) ++close_count_;
        if (state == XmppEngine::STATE_OPENING) {
            // The listeners start one state earlier than the requests, so they are in place before
            // the first request goes out.
            StartTask<game_tasks::SeatUpdateListenerTask>();
            StartTask<game_tasks::RoundResultListenerTask>();
        }
        if (state == XmppEngine::STATE_OPEN) {
            StartTask<game_tasks::GameChallengeTask>()->SendGameChallenge(JID_EMPTY, {"1"});
            StartTask<game_tasks::JoinPublicGameTask>()->JoinPublicGame(JID_EMPTY, "1", "party");
        }
    }
    static void ProcessPendingWork() {
        talk_base::Thread::Current()->ProcessMessages(0);
        // Taken after the thread's messages have run, so functions posted by those messages still
        // run in this call.
        for (const auto& function : engine::takePostedFunctions()) function->run();
    }

    // Declared before the pump and therefore destroyed after it, because the pump's socket holds a
    // reference to this parser.
    OutputParser output_parser_;
    XmppPump pump_;
    FakeSocket* socket_;
    int close_count_ = 0;
};

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t length) {
    // libFuzzer calls this function many times in one process. The static variable attaches the
    // thread object once, and the inputs share it.
    static const auto thread = [] {
        auto adopted = std::make_unique<talk_base::Thread>();
        adopted->AttachToCurrentThread();
        return adopted;
    }();
    // Passing the length keeps zero bytes in the input. The session is a temporary, so its login
    // ends before the function returns.
    Session().ReceiveFromServer(std::string(reinterpret_cast<const char*>(bytes), length));
    return 0;
}
