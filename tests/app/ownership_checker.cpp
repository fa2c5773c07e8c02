#include "app/ownership_checker.h"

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

std::string OwnershipChecker::findForeignItem() const {
    for (const OpenItem& item : observer_.openItems()) {
        const bool isNobodys = item.player.empty() || isNetworkQuestion(engine::as<const Dialog>(item.node.get()));
        if (isNobodys) continue;
        const std::string what = "\"" + item.text + "\" belongs to ";
        if (item.player != player_.id) return what + item.player + ", but the current player is " + player_.id;
        if (item.table != player_.table && isAboutTable(item.text))
            return what + nameOf(item.table) + ", but the player is at " + nameOf(player_.table);
        if (has(item.text, "will be deleted") && !player_.is_deletion_scheduled &&
            player_.id != accountWithWrongNotice_)
            return "this text is wrong for " + player_.id + ": " + item.text;
        if (const std::string foreign = findForeignItem(item.text); !foreign.empty()) return foreign;
    }
    if (const auto* page = on_screen::findNode<engine::WebView>()) return findForeignItem(page->url());
    const bool readsAlerts = world_.game().panels().isPanelOpen(PanelKind::Alerts);
    return readsAlerts ? findForeignItem(testing::PrintToString(world_.texts())) : "";
}

// Reports a text that belongs to another account. Web addresses contain the ID of their account, and so do the messages
// that the tests send.
std::string OwnershipChecker::findForeignItem(const std::string& shown) const {
    for (const auto& [id, account] : accounts_) {
        if (id != player_.id && has(shown, id.substr(0, id.find('@')))) return shown + " belongs to " + id;
    }
    return "";
}

// Reports an account whose deletion was requested or cancelled without asking its player. The dialog that says "will be
// deleted" also offers to cancel the deletion.
std::string OwnershipChecker::checkAccounts(const practice::PlayerInfo& player) {
    player_ = player;
    accounts_.try_emplace(player.id, player);
    std::string fault;
    for (auto& [id, account] : accounts_) {
        const bool wasToBeDeleted = account.is_deletion_scheduled;
        account = world_.gameServer().playerInfo(id);
        if (account.is_deletion_scheduled == wasToBeDeleted) continue;
        const bool isAllowed = account.is_deletion_scheduled && id == accountWithAllowedDeletion_;
        if (!isAllowed && !observer_.wasAsked(id, account.is_deletion_scheduled ? "delete this account" : "delete"))
            fault = id + (account.is_deletion_scheduled ? " will be deleted" : " will not be deleted") +
                    ", but the player was not asked";
    }
    return fault;
}

std::string OwnershipChecker::checkCredit(const practice::LedgerEntry& entry) {
    if (entry.reason == "purchase") {
        auto paid = std::ranges::find(uncreditedBuyers_, entry.to);
        // The player may have paid as a guest whose winnings this account has taken over.
        if (paid == uncreditedBuyers_.end() && observer_.wasAsked(entry.to, "as a guest"))
            paid = uncreditedBuyers_.begin();
        if (paid == uncreditedBuyers_.end()) return entry.to + " got a product without paying for it";
        uncreditedBuyers_.erase(paid);
    }
    // The account that takes over a guest's coins may be on either side of the entry, because its balance may also go
    // down.
    const std::string& newAccount = accounts_.contains(entry.to) ? entry.to : entry.from;
    if (entry.reason != "migration" || observer_.wasAsked(newAccount, "as a guest")) return "";
    return newAccount + " got the coins of a guest, but the player was not asked";
}

// Reports a purchase that was not credited to the player. The player may have paid for it as a guest, before the
// account took over the guest's winnings.
std::string OwnershipChecker::findMissingPurchase() const {
    const auto isOwed = [this](const std::string& buyer) {
        return buyer == player_.id || world_.gameServer().playerInfo(buyer).migration_target_id == player_.id;
    };
    const auto debt = std::ranges::find_if(uncreditedBuyers_, isOwed);
    return debt == uncreditedBuyers_.end() ? ""
                                           : player_.id + " did not get the product that " + *debt + " has paid for";
}

// Reports two accounts with the same name. Ignores accounts that were offered a guest's winnings, because the guest's
// name is transferred with them.
std::string OwnershipChecker::findDuplicateName() const {
    const auto mayTakeOverGuest = [this](const std::string& id) { return observer_.wasAsked(id, "as a guest"); };
    for (const auto& [id, account] : accounts_) {
        if (mayTakeOverGuest(id) || mayTakeOverGuest(player_.id)) continue;
        if (id != player_.id && account.name == player_.name)
            return player_.id + " and " + id + " have the same name: " + account.name;
    }
    return "";
}
