#include "session/spare/theme_tasks.h"

namespace buzz {

namespace {

VirtualTheme ReadTheme(const XmlElement& theme) {
    return {
        .hash = theme.TextNamed("hash"),
        .name = theme.TextNamed("name"),
        .cost = theme.TextNamed("cost"),
        .index = theme.TextNamed("index"),
        .url = theme.TextNamed("url"),
        .sshash = theme.TextNamed("sshash"),
        .ssurl = theme.TextNamed("ssurl"),
    };
}

}  // namespace

void FeaturedThemeListenerTask::DeliverRecord(const XmlElement& iq) {
    SignalFeaturedTheme(ReadTheme(ChildNamed(QueryElement(iq), "theme")));
}

XmppResult GamePurchaseThemeTask::purchaseTheme(const Jid& to, const std::string& name, const std::string& index,
                                                const std::string& cost) {
    if (GetState() != STATE_INIT) return RESULT_BAD_STATE;
    XmlElement& query = MakeQuery(STR_GET, to);
    if (index != "0") query.AddElement("index", index);
    requested_theme_ = {.name = name, .cost = cost, .index = index};
    return RESULT_OK;
}

void GamePurchaseThemeTask::DeliverRecord(bool ok, const XmlElement& iq) {
    VirtualTheme theme = requested_theme_;
    theme.sender = BareSenderJid(iq);
    if (!ok) {
        theme.error = ErrorText(iq);
        SignalError(theme);
    } else if (iq.FirstNamed(query_name_)) {
        const XmlElement& query = QueryElement(iq);
        theme.cost = TextNamed(query, "cost", "0");
        theme.index = TextNamed(query, "index", "-1");
        theme.url = query.TextNamed("url");
        theme.hash = query.TextNamed("hash");
        SignalSuccess(theme);
    }
}

XmppResult GetThemeStoreHashTask::GetThemeStoreHash(const Jid& to) {
    if (GetState() != STATE_INIT) return RESULT_BAD_STATE;
    MakeQuery(STR_GET, to);
    return RESULT_OK;
}

void GetThemeStoreHashTask::DeliverRecord(bool ok, const XmlElement& iq) {
    if (ok) {
        SignalSuccess(QueryElement(iq).TextNamed("themehash"));
    } else {
        SignalError("");
    }
}

XmppResult GetThemeStoreItemsTask::GetThemeStoreItems(const Jid& to, const std::string& hash) {
    if (GetState() != STATE_INIT) return RESULT_BAD_STATE;
    MakeQuery(STR_GET, to);
    hash_ = hash;
    return RESULT_OK;
}

void GetThemeStoreItemsTask::DeliverRecord(bool ok, const XmlElement& iq) {
    if (!ok) return SignalError("");
    const auto read_category = [](const XmlElement& category) -> VirtualThemeCategory {
        return {.ctype = category.Attr({"", "ctype"}), .themes = ReadAllNamed(category, "themeitem", ReadTheme)};
    };
    const XmlElement& query = QueryElement(iq);
    SignalSuccess(hash_, {
                             .url = query.TextNamed("url"),
                             .count = query.TextNamed("count"),
                             .categories = ReadAllNamed(query, "category", read_category),
                         });
}

}  // namespace buzz
