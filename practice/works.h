#pragma once

#include <functional>
#include <list>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "practice/house/house.h"
#include "practice/house/request.h"
#include "practice/moods.h"
#include "practice/server.h"
#include "practice/tables/hall.h"
#include "practice/web/web_server.h"

namespace practice {

// `topic` is a whole namespace, such as "yarvel:iq:bid", or only its last part, such as "bid".
bool namesTopic(const std::string& space, std::string_view topic);
bool concerns(const Element& stanza, std::string_view topic);

// Implements the game server. Connects the XMPP server and the web server with the server's state, and passes each
// request to its handler or table. Any thread may call callOnServerThread() and updateAccount(). All other functions
// must be called on the server's thread.
class Works {
public:
    Works(Server* lent, GameOptions options);  // Creates its own server if `external_server` is null.
    ~Works();

    template <class Task>
    auto look(Task task) {
        decltype(task()) result{};
        server.perform([&] { result = task(); });
        return result;
    }
    void change(std::string_view who, const std::function<void(Account&)>& deed);

    void advanceTo(Millis time);
    Account& person(std::string_view who);
    const std::vector<Element>& heard() const { return heard_; }
    void forget();
    void setPace(int bytes_per_second);
    void cutShort() { cuts_short_ = true; }
    const std::vector<Download>& downloads() const { return downloads_; }
    void overrule(std::string_view topic, Server::Rule rule) { overrulings_.emplace_back(topic, std::move(rule)); }

    const std::unique_ptr<Server> own_server;
    Server& server;
    House house;
    Hall hall;
    Moods moods;

private:
    void open();
    void close();
    Account* personAt(Player& line);
    void hearRequest(Player& line, const Element& stanza);
    bool isOverruled(Player& line, const Element& stanza);
    void answer(const Request& request);
    void hearChat(Player& line, const Element& message);
    WebAnswer serve(const WebRequest& request);
    void noteEndOfDownload(const std::string& path, Download::Fate fate);
    void tidyUp();

    Routes routes_;
    Account* latest_ = nullptr;
    std::vector<Element> heard_;
    std::vector<Download> downloads_;
    bool cuts_short_ = false;
    std::list<std::pair<std::string, Server::Rule>> overrulings_;
    std::unique_ptr<WebServer> web_;
};

}  // namespace practice
