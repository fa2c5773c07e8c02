/*
 * Keeps the accounts in a map by id and carries those of people from one run to the next in an XML
 * file. Loading and saving walk the same list of fields, and the type of each field selects the
 * matching overload of read or written. New, reset and migrated accounts all pass through
 * startAfresh, which defines what a newcomer owns. Balances change through the ledger, so the code
 * that replaces whole accounts settles the coins separately.
 */
#include "practice/house/accounts.h"

#include <algorithm>
#include <cstdio>
#include <utility>

#include "practice/element.h"
#include "practice/house/xml.h"
#include "practice/text.h"

namespace practice {
namespace {

// Calls `visit` for each field that is saved. Reading and writing the file both use this list.
void eachKeptField(auto& account, auto visit) {
    // These names are the element names in the file, so a renamed one no longer finds its old
    // value. A field that is missing from this list is lost at the next start.
    visit("id", account.id);
    visit("name", account.name);
    visit("coins", account.coins);
    visit("most_coins", account.most_coins);
    visit("energy", account.energy);
    visit("energy_since", account.energy_since);
    visit("energy_items", account.energy_items);
    visit("power_ups", account.power_ups);
    visit("xp", account.xp);
    visit("trophies", account.trophies);
    visit("wins", account.wins);
    visit("losses", account.losses);
    visit("streak", account.streak);
    visit("relearning_games", account.relearning_games);
    visit("seen", account.seen);
    visit("known", account.known);
    visit("missed", account.missed);
    visit("asked", account.asked);
    visit("unlocked", account.unlocked);
    visit("claimed", account.claimed);
    visit("receipts", account.receipts);
    visit("gifts", account.gifts);
    visit("tournaments", account.tournaments);
    visit("bonus_day", account.bonus_day);
    visit("bonus_streak", account.bonus_streak);
    visit("deletion_due", account.deletion_due);
    visit("is_new", account.is_new);
    visit("photo", account.photo);
}

Xml written(std::string_view name, const auto& value) { return {name, value}; }

// Chosen over the general version for sets: each member becomes an "item" element.
Xml written(std::string_view name, const std::set<std::string>& items) {
    auto list = group(name);
    for (const auto& item : items) list.add({{"item", item}});
    return list;
}

// Keys become attributes and values become text: two carrots in energy_items give an item with the
// key "carrot" and the text 2.
template <class Value>
Xml written(std::string_view name, const std::map<std::string, Value>& items) {
    auto list = group(name);
    for (const auto& [key, value] : items) list.add({Xml("item", value).set("key", key)});
    return list;
}

void read(const Element& field, std::string& text) { text = field.text; }

// Only the exact text "true" counts as true.
void read(const Element& field, bool& flag) { flag = field.text == "true"; }

// A bool is integral too, but the overload above wins for it because it is not a template.
void read(const Element& field, std::integral auto& number) { number = numberIn(field.text); }

void read(const Element& field, std::set<std::string>& items) {
    for (const auto& item : field.children) items.insert(item.text);
}

template <class Value>
void read(const Element& field, std::map<std::string, Value>& items) {
    // The inner call picks the overload for the value's type. If a key occurs twice, the later
    // item wins.
    for (const auto& item : field.children) read(item, items[item.attribute("key")]);
}

// With 2 carrots as the welcome gift, a stock of 3 adds 1, and a stock of 1 adds 0 instead of
// taking one away. `welcome` is a copy because looking up a missing kind inserts it.
void addGains(Counts& sum, const Counts& held, Counts welcome) {
    for (const auto& [kind, count] : held) sum[kind] += std::max(count - welcome[kind], 0);
}

// Adds to `sum` everything that an account has gained since its creation, which is the difference between `current` and
// `initial`. Leaves out the coins, because only the ledger changes them.
void addGains(Account& sum, const Account& holder, const Account& newcomer) {
    // `newcomer` must be a freshly reset account, so that the welcome stock is not counted as a
    // gain.
    sum.energy += std::max(holder.energy - newcomer.energy, 0);
    addGains(sum.energy_items, holder.energy_items, newcomer.energy_items);
    addGains(sum.power_ups, holder.power_ups, newcomer.power_ups);
    sum.receipts.insert(holder.receipts.begin(), holder.receipts.end());
    sum.tournaments.insert(holder.tournaments.begin(), holder.tournaments.end());
}

}  // namespace

// Without a data folder the file name is empty, and save does nothing. The options, agenda and
// ledger are kept as references and must outlive this object.
Accounts::Accounts(const GameOptions& options, const Agenda& agenda, Ledger& ledger)
    : options_(options),
      agenda_(agenda),
      ledger_(ledger),
      file_(options.data_folder.empty() ? "" : options.data_folder + "/accounts.xml") {
    load();
}

Account* Accounts::find(std::string_view id) {
    const auto found = accounts_.find(id);
    return found == accounts_.end() ? nullptr : &found->second;
}

// Accepts a full id or only the part before the "@". If several domains share a user name, the
// first id in the map's order wins, unless an earlier entry matches the full text.
Account* Accounts::findUser(std::string_view user) {
    for (auto& [id, account] : accounts_) {
        if (id == user || account.user() == user) return &account;
    }
    return nullptr;
}

// Overwrites an account with the same id in place, so pointers to it stay valid and show the new
// content.
Account& Accounts::add(Account account) {
    const auto id = account.id;
    return accounts_[id] = std::move(account);
}

Account& Accounts::open(const std::string& id) {
    if (const auto known = find(id)) return *known;
    auto& account = add({.id = id});
    startAfresh(account);
    // Must follow startAfresh, which replaces the whole record and would clear the flag.
    account.is_new = true;
    return account;
}

void Accounts::startAfresh(Account& account) {
    // Empties the balance through the ledger while the old record still stands; the assignment
    // below then resets every field that it does not name.
    ledger_.setBalance(account, 0, "deletion");
    account = {
        .id = account.id,
        .name = (account.isFromGoogle() ? "User " : "Guest ") + account.user().substr(0, 4),
        .energy = options_.energy,
        .energy_since = agenda_.now(),
        .energy_items = {{"carrot", 2}, {"almond", 1}},
        .gifts = {"gift-" + account.user() + "-" + std::to_string(agenda_.now())},
    };
    for (const auto& kind : power_up_kinds) account.power_ups[kind] = options_.power_ups;
    ledger_.grant(account, options_.coins, "welcome");
}

// `handed` collects the result while both accounts still exist. Suppose the guest has 700 coins,
// newcomers get 500 and the heir has 600: the heir ends with 700 + 600 - 500 = 800, because only
// 100 of its coins are a gain. The two must be different accounts.
void Accounts::handOver(Account& giver, Account& heir) {
    Account handed = giver;
    startAfresh(giver);
    addGains(handed, heir, giver);
    ledger_.setBalance(heir, std::max<std::int64_t>(handed.coins + heir.coins - giver.coins, 0), "hand-over");
    // The final assignment overwrites the heir, so the balance that the ledger has just set must
    // be copied into `handed` first.
    handed.coins = heir.coins;
    handed.most_coins = std::max(handed.most_coins, heir.coins);
    giver.name = handed.name;
    giver.photo = handed.photo;
    // A planned deletion stays with the account it was planned for: the guest gets its own date
    // back, and the heir keeps its own.
    giver.deletion_due = std::exchange(handed.deletion_due, heir.deletion_due);
    // The id, gifts, invitations and heir belong to the receiving account and must survive the
    // assignment below.
    handed.id = heir.id;
    handed.gifts = heir.gifts;
    handed.invitations = heir.invitations;
    handed.heir = heir.heir;
    giver.heir = heir.id;
    heir = std::move(handed);
}

void Accounts::load() {
    const auto text = readFile(file_);
    if (!text) return;
    StreamReader reader;
    for (const auto& kept : reader.feed(*text)) {
        Account account;
        eachKeptField(account, [&](std::string_view name, auto& field) { read(kept[name], field); });
        add(std::move(account));
    }
    // If the text stops before its end, the accounts read so far stay in use. The file is moved
    // aside so that the next save does not overwrite what may still be recovered.
    if (reader.ended()) return;
    const auto aside = file_ + ".damaged";
    std::rename(file_.c_str(), aside.c_str());
    options_.complain(file_ + " is damaged; what could be read is used, and the file is now " + aside);
}

void Accounts::save() {
    if (file_.empty()) return;
    std::string text = "<accounts>\n";
    for (const auto& [id, account] : accounts_) {
        if (account.isRobot()) continue;
        text += "<account>\n";
        eachKeptField(account, [&](std::string_view name, const auto& field) {
            text += "  " + written(name, field).markup() + "\n";
        });
        text += "</account>\n";
    }
    text += "</accounts>\n";
    // `saved_` starts empty, so the first save of a run writes the file even if nothing has
    // changed.
    if (text == saved_) return;
    if (!replaceFile(file_, text)) return options_.complain("cannot write " + file_);
    // Updated only after a successful write, so the next save tries again after a failure.
    saved_ = std::move(text);
}

}  // namespace practice
