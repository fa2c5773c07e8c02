/*
 * Checks how server addresses are parsed, looked up, cached and handed out in turn. Lookups go to
 * a function of the test that needs no network and counts its calls, so a test can tell a cached
 * answer from a new lookup. The cache, the resolver and the counter are shared by the whole
 * process, so the fixture sets them up before each test.
 */
#include "talk/socket_address.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <future>
#include <set>
#include <string>
#include <vector>

#include "talk/thread.h"

using talk_base::DNSCache;
using talk_base::IPAddress;
using talk_base::SocketAddress;

namespace {

int lookup_count = 0;

std::vector<IPAddress> ResolveToThreeServers(const std::string& host) {
    ++lookup_count;
    // An empty list stands for a failed lookup.
    if (host != "game.example") return {};
    return {IPAddress::FromString("10.0.0.1"), IPAddress::FromString("10.0.0.2"), IPAddress::FromString("10.0.0.3")};
}

class SocketAddressTest : public testing::Test {
protected:
    SocketAddressTest() {
        lookup_count = 0;
        SocketAddress::clearCache();
        SocketAddress::SetResolver(ResolveToThreeServers);
    }
    ~SocketAddressTest() override {
        SocketAddress::clearCache();
        SocketAddress::SetResolver(nullptr);
    }
};

// Each call moves the rotation on, so asking for an address also changes what the next call
// returns.
std::string NextCachedAddress(const std::string& host) {
    const auto entry = SocketAddress::next(host);
    return entry ? entry->address.ToString() : "none";
}

}  // namespace

TEST_F(SocketAddressTest, ParsesNumericHostsAndKeepsHostNames) {
    struct Case {
        std::string host;
        std::string address;
        bool literal;
    };
    // An incomplete number such as 10.0.0 is treated as a host name. The last constructor argument
    // is false, so names are not looked up here.
    for (const Case& each : {Case{"10.0.0.1", "10.0.0.1", true}, Case{"::1", "::1", true},
                             Case{"game.example", "", false}, Case{"10.0.0", "", false}, Case{"", "", false}}) {
        const SocketAddress address(each.host, 5223, false);
        EXPECT_EQ(address.HostnameOrIp(), each.host);
        EXPECT_EQ(address.ip_address().ToString(), each.address);
        EXPECT_EQ(address.IsHostNumeric(), each.literal);
        EXPECT_EQ(address.port(), 5223);
    }

    SocketAddress server("game.example", 5222);
    // Setting an address leaves the host name in place, and the name is still what HostnameOrIp
    // returns.
    server.SetIP(IPAddress::FromString("10.0.0.7"));
    EXPECT_EQ(server.HostnameOrIp(), "game.example");
    EXPECT_EQ(server.ip_address().ToString(), "10.0.0.7");
    server.SetIP("", false);
    server.SetIP(IPAddress::FromString("10.0.0.7"));
    EXPECT_EQ(server.HostnameOrIp(), "10.0.0.7");
    EXPECT_EQ(lookup_count, 0);
}

TEST_F(SocketAddressTest, ResolvesAHostOnceAndRotatesItsAddresses) {
    SocketAddress server("game.example", 5223);
    EXPECT_TRUE(server.ResolveIP(false, true));
    EXPECT_EQ(server.ip_address().ToString(), "10.0.0.3") << "the last resolved address is used";
    EXPECT_EQ(SocketAddress::FindCachedHost("game.example").ToString(), "10.0.0.1")
        << "the first resolved address stays first in the cache";

    IPAddress again;
    // The name is already in the cache, so the count of lookups stays at 1.
    EXPECT_TRUE(SocketAddress::StringToIP("game.example", &again, true));
    EXPECT_EQ(again.ToString(), "10.0.0.1");
    EXPECT_EQ(lookup_count, 1);

    std::vector<std::string> turn;
    for (int i = 0; i < 6; ++i) turn.push_back(NextCachedAddress("game.example"));
    // Six turns over three addresses make two rounds. The first round contains each address once,
    // and the second repeats its order. Only the first turn has a fixed address.
    EXPECT_EQ(turn[0], "10.0.0.1");
    EXPECT_EQ(std::set<std::string>(turn.begin(), turn.begin() + 3).size(), 3u);
    EXPECT_TRUE(std::equal(turn.begin(), turn.begin() + 3, turn.begin() + 3));
    // The cache compares host names exactly, including the letter case.
    EXPECT_EQ(NextCachedAddress("GAME.example"), "none");
}

TEST_F(SocketAddressTest, PrefersWorkingAddressesAndAvoidsFailedOnes) {
    IPAddress used;
    SocketAddress::StringToIP("game.example", &used, true);
    for (const char* good : {"10.0.0.2", "10.0.0.3"}) {
        SocketAddress::UseCachedHostNext({"game.example", IPAddress::FromString(good)});
        EXPECT_EQ(NextCachedAddress("game.example"), good);
    }
    for (const char* failed : {"10.0.0.3", "10.0.0.1"}) {
        SocketAddress::clearCache();
        // The cache is empty at this point, so the failed address has to be remembered until the
        // lookup below returns it again.
        SocketAddress::RemoveCachedHost({"game.example", IPAddress::FromString(failed)});
        SocketAddress::StringToIP("game.example", &used, true);
        EXPECT_NE(used.ToString(), failed);
    }
}

TEST_F(SocketAddressTest, CacheHasNoDuplicatesAndCanRemoveSingleAddresses) {
    const IPAddress one = IPAddress::FromString("10.0.0.1");
    const IPAddress two = IPAddress::FromString("10.0.0.2");
    SocketAddress::AddCachedHost("a", one);
    SocketAddress::AddCachedHost("a", two);
    SocketAddress::AddCachedHost("a", one);
    SocketAddress::AddCachedHost("b", one);
    // The repeated address of a is not stored again, which leaves two entries for a and one for b.
    EXPECT_EQ(SocketAddress::CacheSize(), 3u);
    SocketAddress::RemoveCachedHost(DNSCache{"a", one});
    // Host and address must both match. The cache holds no such pair, so the entry of b stays.
    SocketAddress::RemoveCachedHost(DNSCache{"b", two});
    EXPECT_FALSE(SocketAddress::FindCachedHost("a", one));
    EXPECT_TRUE(SocketAddress::FindCachedHost("a", two));
    EXPECT_TRUE(SocketAddress::FindCachedHost("b", one));
}

// An unknown host name is resolved to the address 0.0.0.0. An empty host name needs no lookup.
TEST_F(SocketAddressTest, FailedHostLookupReturnsTheZeroAddress) {
    SocketAddress unknown("no.example", 5223);
    // The second argument forbids a lookup, so the count stays at 0 until the call below allows
    // one.
    EXPECT_FALSE(unknown.ResolveIP(false, false));
    EXPECT_EQ(lookup_count, 0);
    unknown.SetIP("no.example", false);
    EXPECT_FALSE(unknown.ResolveIP(false, true));
    EXPECT_EQ(lookup_count, 1);
    EXPECT_EQ(unknown.ip_address().ToString(), "0.0.0.0");
    EXPECT_TRUE(SocketAddress().ResolveIP(true, true));
}

TEST_F(SocketAddressTest, TriesServerAddressesInANewRandomOrderAfterEachStart) {
    const auto order = [] {
        // Both runs start from the same seed, so an order that came from std::rand alone would be
        // the same twice.
        std::srand(1);  // the default seed of each new process
        SocketAddress::clearCache();
        // With 30 addresses, two random orders are practically never equal by chance.
        for (int i = 1; i <= 30; ++i) {
            SocketAddress::AddCachedHost("game.example", IPAddress::FromString("10.0.0." + std::to_string(i)));
        }
        std::string all;
        for (int i = 0; i < 30; ++i) all += NextCachedAddress("game.example") + ' ';
        return all;
    };
    EXPECT_NE(order(), order());
}

TEST_F(SocketAddressTest, HangingHostLookupDoesNotDelayStoppingTheThread) {
    // These promises are never deleted, because the hanging lookup may still use them after the
    // test has ended.
    static auto& asked_system = *new std::promise<void>;
    static auto& answer = *new std::promise<void>;
    SocketAddress::SetResolver([](const std::string&) {
        asked_system.set_value();
        answer.get_future().wait();
        return std::vector<IPAddress>{IPAddress::FromString("10.0.0.1")};
    });
    struct Login : talk_base::MessageHandler {
        void OnMessage(talk_base::Message*) override { found = SocketAddress("game.example", 5223, true).ip_address(); }
        // Starts with an address, so that an empty one at the end proves that the handler has run
        // and stored its result.
        IPAddress found = IPAddress::FromString("10.0.0.9");
    } login;
    talk_base::Thread thread;
    thread.Start();
    thread.Post(&login);
    // Waits until the lookup is really hanging. Otherwise the thread might stop before it has
    // begun.
    asked_system.get_future().wait();
    // The answer is given only after this call, so the test would hang here if stopping waited for
    // the lookup.
    thread.Stop();
    EXPECT_TRUE(login.found.empty());
    answer.set_value();
}
