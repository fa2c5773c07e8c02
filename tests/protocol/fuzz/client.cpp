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
#include "protocol/social/challenge_requests.h"
#include "protocol/task_session.h"
#include "talk/thread.h"
#include "talk/xmpp_stanza_parser.h"
#include "xmpp/xmpp_pump.h"

using namespace buzz;

namespace {

void Require(bool holds, const char* what, const std::string& said) {
    if (holds) return;
    std::fprintf(stderr, "%s:\n%s\n", what, said.c_str());
    std::abort();
}

// Parses the output of the client, as its server would do.
class Listener : public XmppStanzaParseHandler {
public:
    void Hear(const char* bytes, std::size_t length) {
        said_.append(bytes, length);
        Require(parser_.Parse(bytes, length, false), "the client broke its own stream", said_);
    }
    const std::string& request_id() const { return request_id_; }

private:
    void StartStream(const XmlElement&) override {}
    void Stanza(const XmlElement& stanza) override {
        if (stanza.Attr(QN_TYPE) == STR_SET) request_id_ = stanza.Attr(QN_ID);
    }
    void EndStream() override {}
    void XmlError() override {}

    XmppStanzaParser parser_{*this};
    std::string said_;
    std::string request_id_;
};

// A fake socket that passes the fuzzer's input to the client.
class Line : public AsyncSocket {
public:
    explicit Line(Listener& listener) : listener_(listener) {}

    void Say(std::string text) {
        waiting_ = std::move(text);
        // Emits the signal until the client reads no further data, as a real socket does.
        for (std::size_t before = 0; before != waiting_.size();) {
            before = waiting_.size();
            SignalRead();
        }
    }

    State state() const override { return STATE_OPEN; }
    int error() const override { return 0; }
    int GetError() const override { return 0; }
    bool Connect(const talk_base::SocketAddress&) override { return true; }
    bool Read(char* buffer, std::size_t length, std::size_t* bytes_read) override {
        *bytes_read = waiting_.copy(buffer, length);
        waiting_.erase(0, *bytes_read);
        return *bytes_read > 0;
    }
    bool Write(const char* bytes, std::size_t length) override {
        listener_.Hear(bytes, length);
        return true;
    }
    bool Close() override { return true; }
    bool StartTls(const std::string&) override { return true; }

private:
    Listener& listener_;
    std::string waiting_;
};

class Session : public sigslot::has_slots<> {
public:
    Session() {
        pump_.client()->SignalClientState.connect(this, &Session::OnState);
        task_session() = {
            .client = pump_.client(), .game_domains = {Jid("game.quiz.test")}, .login_domains = {Jid("quiz.test")}};
        XmppClientSettings settings;
        settings.user = "anna";
        settings.host = "quiz.test";
        settings.server = talk_base::SocketAddress("127.0.0.1", 5222);
        auto line = std::make_unique<Line>(listener_);
        line_ = line.get();
        pump_.DoLogin(settings, std::move(line));
        Run();
        line_->SignalConnected();
    }

    // Sends the text in two parts, because the ID of the request is not known before the login.
    void Hear(const std::string& text) {
        const std::size_t end_of_login = text.find("</success>");
        const std::size_t cut = end_of_login == std::string::npos ? text.size() : end_of_login + 10;
        line_->Say(text.substr(0, cut));
        Run();
        std::string rest = text.substr(cut);
        for (std::size_t at; !closed_ && (at = rest.find("{id}")) != std::string::npos;) {
            rest.replace(at, 4, listener_.request_id());
        }
        if (!closed_) line_->Say(rest);
        Run();
        pump_.DoDisconnect();
        Run();
        Require(closed_ == 1, "the client did not close once", text);
    }

private:
    template <class Task>
    static Task* Add() {
        auto* task = new Task;
        task->callback = [](auto&&...) {};
        task->Start();
        return task;
    }
    void OnState(XmppEngine::State state) {
        if (state == XmppEngine::STATE_CLOSED) ++closed_;
        if (state == XmppEngine::STATE_OPENING) {
            Add<game_tasks::SeatUpdateListenerTask>();
            Add<game_tasks::RoundResultListenerTask>();
        }
        if (state == XmppEngine::STATE_OPEN) {
            Add<game_tasks::GameChallengeTask>()->SendGameChallenge(JID_EMPTY, {"1"});
            Add<game_tasks::JoinPublicGameTask>()->JoinPublicGame(JID_EMPTY, "1", "party");
        }
    }
    static void Run() {
        talk_base::Thread::Current()->ProcessMessages(0);
        for (const auto& function : engine::takePosted()) function->run();
    }

    Listener listener_;
    XmppPump pump_;
    Line* line_;
    int closed_ = 0;
};

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t length) {
    static const auto thread = [] {
        auto adopted = std::make_unique<talk_base::Thread>();
        adopted->Adopt();
        return adopted;
    }();
    Session().Hear(std::string(reinterpret_cast<const char*>(bytes), length));
    return 0;
}
