#include "practice/web/downloads.h"

#include <algorithm>
#include <set>

#include "practice/house/catalogue.h"
#include "practice/text.h"
#include "practice/web/zip.h"

namespace practice {
namespace {

constexpr std::size_t archive_pieces = 3;
const std::string plain_text = "text/plain; charset=utf-8";

std::vector<std::string> linesOf(std::string_view file) {
    auto lines = split(contentFile(file), '\n');
    std::erase_if(lines, [](const std::string& line) { return line.empty() || line.starts_with('#'); });
    return lines;
}

std::set<std::string> questionPictures(const House& house) {
    std::set<std::string> names;
    for (const auto& question : house.questions.all()) {
        if (question.kind() == "image") names.insert(question.media);
    }
    return names;
}

// Does not escape the URLs, because the server's own URLs contain no special characters.
std::string jsonList(const std::vector<std::string>& addresses) {
    std::string list;
    for (const auto& address : addresses) list += (list.empty() ? "\"" : ", \"") + address + "\"";
    return "[" + list + "]";
}

std::string describeArchive(const House& house, const Tournament& tournament) {
    std::vector<std::string> assets;
    for (const auto& name : questionPictures(house)) assets.push_back(house.artAddress(name));
    std::vector<std::string> pieces;
    for (std::size_t piece = 0; piece < archive_pieces; ++piece) {
        pieces.push_back(house.address("/media.zip?piece=" + std::to_string(piece)));
    }
    return "{\"tournament_id\": \"" + tournament.id + "\", \"assets_url\": " + jsonList(assets) +
           ", \"download_urls\": " + jsonList(pieces) + "}";
}

std::string pieceOfArchive(const House& house, std::size_t piece) {
    std::map<std::string, std::string> files;
    for (const auto& name : questionPictures(house)) files[name] = artFile(name).value_or("");
    const auto archive = zip(files);
    const auto begin = archive.size() * piece / archive_pieces;
    return archive.substr(begin, archive.size() * (piece + 1) / archive_pieces - begin);
}

std::optional<WebAnswer> photo(House& house, std::string_view print) {
    for (const auto& [id, account] : house.accounts.all()) {
        if (print == fingerprint(account.photo)) return WebAnswer{"image/png", decodeBase64(account.photo)};
    }
    return {};
}

}  // namespace

std::optional<WebAnswer> download(House& house, const WebRequest& request) {
    const auto& path = request.path;
    if (path.starts_with(photo_path)) return photo(house, path.substr(photo_path.size()));
    if (path == "/facts.txt") return WebAnswer{plain_text, facts()};
    if (path == "/legends.txt") return WebAnswer{plain_text, legends(house)};
    if (const auto tournament = findTournament(request.parameter("tournament")); tournament && path == "/media.json") {
        return WebAnswer{"application/json", describeArchive(house, *tournament)};
    }
    if (const std::size_t piece = numberIn(request.parameter("piece"));
        piece < archive_pieces && path == "/media.zip") {
        return WebAnswer{"application/octet-stream", pieceOfArchive(house, piece)};
    }
    constexpr std::string_view art = "/art/";
    const auto file = path.starts_with(art) ? artFile(path.substr(art.size())) : std::nullopt;
    if (!file) return {};
    const auto type = path.ends_with(".mp3") ? "audio/mpeg" : path.ends_with(".webm") ? "video/webm" : "image/png";
    return WebAnswer{type, *file};
}

std::string facts() {
    std::string text;
    for (const auto& line : linesOf("facts.txt")) text += line + "\n";
    return text;
}

std::string legends(const House& house) {
    std::string text;
    for (const auto& line : linesOf("legends.txt")) {
        const auto fields = split(line, '|');
        text += fields.front() + "::" + house.categoryPicture(fields.front()) + "::" + fields.back() + "\n";
    }
    return text;
}

Xml describeTournamentMedia(Xml element, const House& house, const std::string& tournament_id) {
    return element.add(
        {{"media_link", house.address("/media.json?tournament=" + tournament_id)}, {"ttl", wholeSeconds(one_day)}});
}

}  // namespace practice
