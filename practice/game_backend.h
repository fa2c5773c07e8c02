#pragma once

#include <functional>
#include <list>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "practice/fault_injector.h"
#include "practice/server.h"
#include "practice/state/request.h"
#include "practice/state/server_state.h"
#include "practice/tables/table_registry.h"
#include "practice/web/web_server.h"

namespace practice {

// `topic` is a whole namespace, such as "yarvel:iq:bid", or only its last part, such as "bid". stanzaHasTopic() also
// accepts the name of the stanza, such as "message".
bool namespaceHasTopic(const std::string& namespace_uri, std::string_view topic);
bool stanzaHasTopic(const Element& stanza, std::string_view topic);

// Implements the game server. Connects the XMPP server and the web server with the server's state, and passes each
// request to its handler or table. Any thread may call callOnServerThread() and updateAccount(). The other public
// functions must be called on the server's thread.
class GameBackend {
public:
    GameBackend(Server* external_server, GameOptions options);  // Creates its own server if `external_server` is null.
    ~GameBackend();

    template <class Task>
    auto callOnServerThread(Task task) {
        decltype(task()) result{};
        server.runOnServerThread([&] { result = task(); });
        return result;
    }
    void updateAccount(std::string_view user, const std::function<void(Account&)>& update);

    void advanceClockTo(Millis time);
    Account& findAccount(std::string_view user);
    const std::vector<Element>& receivedStanzas() const { return received_stanzas_; }
    void clearHistory();
    void setDownloadSpeed(int bytes_per_second);
    void truncateFirstDownloads() { truncates_first_downloads_ = true; }
    const std::vector<Download>& downloads() const { return downloads_; }
    void interceptOnce(std::string_view topic, Server::StanzaHandler handler) {
        interceptors_.emplace_back(topic, std::move(handler));
    }

    const std::unique_ptr<Server> owned_server;
    Server& server;
    ServerState state;
    TableRegistry tables;
    FaultInjector fault_injector;

private:
    void start();
    void stop();
    Account* findOrRegisterAccount(ClientConnection& connection);
    void handleRequest(ClientConnection& connection, const Element& stanza);
    bool interceptRequest(ClientConnection& connection, const Element& stanza);
    void dispatchRequest(const Request& request);
    void handleChatMessage(ClientConnection& connection, const Element& message);
    WebResponse handleWebRequest(const WebRequest& request);
    void recordDownloadStatus(const std::string& path, Download::Status status);
    void removeClosedTablesAndSaveAccounts();

    RequestHandlers request_handlers_;
    Account* last_logged_in_account_ = nullptr;
    std::vector<Element> received_stanzas_;
    std::vector<Download> downloads_;
    bool truncates_first_downloads_ = false;
    std::list<std::pair<std::string, Server::StanzaHandler>> interceptors_;
    std::unique_ptr<WebServer> web_server_;
};

}  // namespace practice
