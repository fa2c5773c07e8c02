#include "app/belongings.h"

#include <algorithm>

#include "controller/overlays/panels.h"
#include "controller/screens/dialog.h"
#include "engine/web/web_view.h"

namespace {

bool has(const std::string& text, std::string_view part) { return text.find(part) != text.npos; }

bool isAboutTable(const std::string& question) {
    constexpr const char* kSigns[] = {"want to quit", "out of energy", "late to the party", "leave the current game"};
    return std::ranges::any_of(kSigns, [&](const char* sign) { return has(question, sign); });
}

std::string nameOf(const std::string& table) { return table.empty() ? "no table" : table; }

}  // namespace

std::string Belongings::findStray() const {
    for (const Matter& matter : onlooker_.mattersOpen()) {
        const bool isNobodys = matter.player.empty() || isAboutNetwork(engine::as<const Dialog>(matter.node.get()));
        if (isNobodys) continue;
        const std::string what = "\"" + matter.text + "\" was meant for ";
        if (matter.player != player_.id) return what + matter.player + ", and " + player_.id + " plays";
        if (matter.table != player_.table && isAboutTable(matter.text))
            return what + nameOf(matter.table) + ", and the player is at " + nameOf(player_.table);
        if (has(matter.text, "will be deleted") && !player_.will_be_deleted && player_.id != misinformed_)
            return "the screen says of " + player_.id + ": " + matter.text;
        if (const std::string stray = findStray(matter.text); !stray.empty()) return stray;
    }
    if (const auto* page = sight::findNode<engine::WebView>()) return findStray(page->address());
    const bool readsAlerts = world_.game().panels().isPanelOpen(PanelKind::Alerts);
    return readsAlerts ? findStray(testing::PrintToString(world_.texts())) : "";
}

// Reports a text that belongs to another account. Web addresses contain the ID of their account, and so do the messages
// that the tests send.
std::string Belongings::findStray(const std::string& shown) const {
    for (const auto& [id, account] : accounts_) {
        if (id != player_.id && has(shown, id.substr(0, id.find('@')))) return shown + " is for " + id;
    }
    return "";
}

// Reports an account whose deletion was requested or cancelled without asking its player. The dialog that says "will be
// deleted" also offers to cancel the deletion.
std::string Belongings::readAccounts(const practice::Person& player) {
    player_ = player;
    accounts_.try_emplace(player.id, player);
    std::string fault;
    for (auto& [id, account] : accounts_) {
        const bool wasToBeDeleted = account.will_be_deleted;
        account = world_.house().person(id);
        if (account.will_be_deleted == wasToBeDeleted) continue;
        const bool isAllowed = account.will_be_deleted && id == deletionAllowed_;
        if (!isAllowed && !onlooker_.wasAsked(id, account.will_be_deleted ? "delete this account" : "delete"))
            fault =
                id + (account.will_be_deleted ? " will be deleted" : " will not be deleted") + ", and nobody has asked";
    }
    return fault;
}

std::string Belongings::readGain(const practice::LedgerEntry& entry) {
    if (entry.reason == "purchase") {
        const auto isEntitled = [&](const std::string& buyer) {
            return buyer == entry.to || onlooker_.wasAsked(entry.to, "as a guest");
        };
        const auto paid = std::ranges::find_if(owedTo_, isEntitled);
        if (paid == owedTo_.end()) return entry.to + " has been credited with what they have not paid for";
        owedTo_.erase(paid);
    }
    // The account that takes over a guest's coins may be on either side of the entry, because its balance may also go
    // down.
    const std::string& heir = accounts_.contains(entry.to) ? entry.to : entry.from;
    if (entry.reason != "hand-over" || onlooker_.wasAsked(heir, "as a guest")) return "";
    return heir + " has a guest's coins, and nobody has asked";
}

// Reports a purchase that was not credited to the player. The player may have paid for it as a guest, before the
// account took over the guest's winnings.
std::string Belongings::findDebt() const {
    const auto isOwed = [this](const std::string& buyer) {
        return buyer == player_.id || world_.house().person(buyer).heir == player_.id;
    };
    const auto debt = std::ranges::find_if(owedTo_, isOwed);
    return debt == owedTo_.end() ? "" : player_.id + " has not been given what " + *debt + " has paid for";
}

// Reports two accounts with the same name. Ignores accounts that were offered a guest's winnings, because the guest's
// name is transferred with them.
std::string Belongings::findSharedName() const {
    const auto mayInherit = [this](const std::string& id) { return onlooker_.wasAsked(id, "as a guest"); };
    for (const auto& [id, account] : accounts_) {
        if (mayInherit(id) || mayInherit(player_.id)) continue;
        if (id != player_.id && account.name == player_.name) return player_.id + " and " + id + " are " + account.name;
    }
    return "";
}
