/*
 * Keeps the accounts in a map by id, fills it from an XML file in the constructor, and writes that
 * file anew in save(). One list of saved fields drives both directions: load() hands each field to
 * the read() overload for its type, and save() hands it to the matching written(). resetAccount()
 * sets the starting values, both for a new person and for a guest whose data has just been
 * migrated. Reset and migration book the coins in the ledger before they assign a whole account,
 * so balance and ledger stay in step.
 */
#include "practice/state/accounts.h"

#include <algorithm>
#include <cstdio>
#include <utility>

#include "practice/element.h"
#include "practice/state/xml.h"
#include "practice/text.h"

namespace practice {
namespace {

// Calls `visit` for each field that is saved. Reading and writing the file both use this list.
void forEachSavedField(auto& account, auto visit) {
    // The names are the element names in the file. If you rename one, load() no longer finds that
    // field in files written earlier.
    visit("id", account.id);
    visit("name", account.name);
    visit("coins", account.coins);
    visit("most_coins", account.highest_balance);
    visit("energy", account.energy);
    visit("energy_since", account.energy_growth_start);
    visit("energy_items", account.energy_items);
    visit("power_ups", account.power_ups);
    visit("xp", account.xp);
    visit("trophies", account.trophies);
    visit("wins", account.wins);
    visit("losses", account.losses);
    visit("streak", account.win_loss_streak);
    visit("relearning_games", account.relearning_game_count);
    visit("seen", account.asked_question_counts);
    visit("known", account.right_answer_counts);
    visit("missed", account.last_wrong_answers);
    visit("asked", account.question_last_asked_times);
    visit("unlocked", account.unlocked_achievement_ids);
    visit("claimed", account.claimed_achievement_ids);
    visit("receipts", account.receipt_fingerprints);
    visit("gifts", account.open_gift_alert_ids);
    visit("tournaments", account.registered_tournament_ids);
    visit("bonus_day", account.last_daily_bonus_day);
    visit("bonus_streak", account.daily_bonus_streak);
    visit("deletion_due", account.deletion_time);
    visit("is_new", account.is_migration_decision_pending);
    visit("photo", account.photo);
}

// Handles the plain values: text, numbers and flags. For sets and maps, overload resolution
// prefers the more specific versions below.
Xml written(std::string_view name, const auto& value) { return {name, value}; }

Xml written(std::string_view name, const std::set<std::string>& items) {
    auto list = makeElement(name);
    for (const auto& item : items) list.add({{"item", item}});
    return list;
}

template <class Value>
Xml written(std::string_view name, const std::map<std::string, Value>& items) {
    // The key becomes an attribute of the item and the value its text, so a count of 2 for
    // "carrot" is an `item` with the key "carrot" and the text 2.
    auto list = makeElement(name);
    for (const auto& [key, value] : items) list.add({Xml("item", value).set("key", key)});
    return list;
}

void read(const Element& field, std::string& text) { text = field.text; }

// `bool` also satisfies std::integral, but a function that is not a template wins over the
// template below. Any text other than "true" gives false.
void read(const Element& field, bool& flag) { flag = field.text == "true"; }

void read(const Element& field, std::integral auto& number) { number = parseNumber(field.text); }

void read(const Element& field, std::set<std::string>& items) {
    for (const auto& item : field.children) items.insert(item.text);
}

template <class Value>
void read(const Element& field, std::map<std::string, Value>& items) {
    // The inner call picks the overload for the value type, so one template reads counts, times
    // and texts. If a key occurs twice, the later item overwrites the earlier one.
    for (const auto& item : field.children) read(item, items[item.attribute("key")]);
}

// `initial` is a copy because operator[] inserts a zero for a kind that it lacks. A loss never
// lowers the sum: with 2 carrots at first, 5 now add 3, while 1 now adds 0.
void addGains(Counts& sum, const Counts& current, Counts initial) {
    for (const auto& [kind, count] : current) sum[kind] += std::max(count - initial[kind], 0);
}

// Adds to `sum` the energy, items, power-ups, receipts and tournament registrations that an account has gained since
// its creation. This is the difference between `current` and `initial`. Leaves out the coins, because only the ledger
// changes them.
void addGains(Account& sum, const Account& current, const Account& initial) {
    sum.energy += std::max(current.energy - initial.energy, 0);
    addGains(sum.energy_items, current.energy_items, initial.energy_items);
    addGains(sum.power_ups, current.power_ups, initial.power_ups);
    sum.receipt_fingerprints.insert(current.receipt_fingerprints.begin(), current.receipt_fingerprints.end());
    sum.registered_tournament_ids.insert(current.registered_tournament_ids.begin(),
                                         current.registered_tournament_ids.end());
}

}  // namespace

Accounts::Accounts(const GameOptions& options, const Scheduler& scheduler, Ledger& ledger)
    : options_(options),
      scheduler_(scheduler),
      ledger_(ledger),
      file_path_(options.data_folder.empty() ? "" : options.data_folder + "/accounts.xml") {
    load();
}

Account* Accounts::find(std::string_view id) {
    const auto found = accounts_.find(id);
    return found == accounts_.end() ? nullptr : &found->second;
}

Account* Accounts::findByUserName(std::string_view user) {
    // Scans the accounts in the order of their ids. If a user name exists at several domains, the
    // id that sorts first wins, so a Google account is found before a guest account of the same
    // name.
    for (auto& [id, account] : accounts_) {
        if (id == user || account.user() == user) return &account;
    }
    return nullptr;
}

Account& Accounts::add(Account account) {
    const auto id = account.id;
    // An account with the same id is overwritten in place, so pointers to it stay valid and show
    // the new data.
    return accounts_[id] = std::move(account);
}

Account& Accounts::findOrCreate(const std::string& id) {
    if (const auto known = find(id)) return *known;
    auto& account = add({.id = id});
    resetAccount(account);
    // Set this after the reset, which assigns the whole account and would clear the flag.
    account.is_migration_decision_pending = true;
    return account;
}

void Accounts::resetAccount(Account& account) {
    // Must come before the assignment below, which sets the coins to 0 without a ledger entry. A
    // new account has no coins yet, so nothing is recorded for it.
    ledger_.setBalance(account, 0, "deletion");
    // The right side is built completely from the old id before it replaces the account. Fields
    // that are not named here return to their defaults, including `deletion_time`, so a caller
    // that wants to keep them must restore them.
    account = {
        .id = account.id,
        .name = account.initialName(),
        .energy = options_.initial_energy + account.energyBonus(),
        .energy_growth_start = scheduler_.now(),
        .energy_items = {{"carrot", 2}, {"almond", 1}},
        .open_gift_alert_ids = {"gift-" + account.user() + "-" + std::to_string(scheduler_.now())},
    };
    for (const auto& kind : power_up_kinds) account.power_ups[kind] = options_.initial_power_ups;
    // The balance and its highest value are both 0 here, so after the grant both equal the initial
    // coins.
    ledger_.grant(account, options_.initial_coins, "welcome");
}

void Accounts::migrateGuest(Account& guest, Account& new_account) {
    // `merged` starts as a copy of the guest, so a field that is not adjusted below keeps the
    // guest's value. The statistics of the new account are replaced, not added up.
    Account merged = guest;
    resetAccount(guest);
    // `guest` has the initial values of a guest now, so the energy bonus of the new account counts as a gain.
    addGains(merged, new_account, guest);
    // `guest.coins` is the initial balance after the reset, so subtracting it keeps the welcome
    // coins from counting twice. With 700 guest coins, 600 new coins and 500 initial coins, the
    // result is 800. The limit of 0 applies if the new account has spent more than the guest
    // brings.
    ledger_.setBalance(new_account, std::max<std::int64_t>(merged.coins + new_account.coins - guest.coins, 0),
                       "migration");
    // The ledger has already booked this balance on `new_account`. Copying it keeps the final
    // assignment from undoing it.
    merged.coins = new_account.coins;
    merged.highest_balance = std::max(merged.highest_balance, new_account.coins);
    guest.name = merged.name;
    guest.photo = merged.photo;
    // The guest gets back the planned deletion that the reset cleared, and the merged account
    // takes over that of the new account.
    guest.deletion_time = std::exchange(merged.deletion_time, new_account.deletion_time);
    merged.id = new_account.id;
    merged.open_gift_alert_ids = new_account.open_gift_alert_ids;
    merged.missed_invitations = new_account.missed_invitations;
    merged.migration_target_id = new_account.migration_target_id;
    guest.migration_target_id = new_account.id;
    new_account = std::move(merged);
}

void Accounts::load() {
    const auto text = readFile(file_path_);
    if (!text) return;
    StreamReader reader;
    for (const auto& kept : reader.parseChunk(*text)) {
        Account account;
        forEachSavedField(account, [&](std::string_view name, auto& field) { read(kept[name], field); });
        add(std::move(account));
    }
    // The stream has ended only if the closing tag of the root element was read. Otherwise the
    // file is cut off or malformed, and renaming it keeps the next save() from replacing it.
    if (reader.hasStreamEnded()) return;
    const auto aside = file_path_ + ".damaged";
    std::rename(file_path_.c_str(), aside.c_str());
    options_.report_problem(
        file_path_ + " is damaged. The server uses the accounts that it could read, and has renamed the file to " +
        aside);
}

void Accounts::save() {
    if (file_path_.empty()) return;
    std::string text = "<accounts>\n";
    for (const auto& [id, account] : accounts_) {
        if (account.isRobot()) continue;
        text += "<account>\n";
        forEachSavedField(account, [&](std::string_view name, const auto& field) {
            text += "  " + written(name, field).markup() + "\n";
        });
        text += "</account>\n";
    }
    text += "</accounts>\n";
    // `saved_text_` is empty after a start, so the first save writes the file even if the accounts
    // are as loaded.
    if (text == saved_text_) return;
    // After a failure `saved_text_` keeps its old value, so the next call tries again even if no
    // account has changed.
    if (!replaceFile(file_path_, text)) return options_.report_problem("cannot write " + file_path_);
    saved_text_ = std::move(text);
}

}  // namespace practice
