/*
 * Maps the path and parameters of a web request to a downloadable body, and returns no response
 * when nothing fits. serveFile() tries a photo from an account, the two text lists, the
 * tournament's media list, a piece of the archive, and at last an art file. The media list and the
 * archive take their picture names from the question pool anew at each request. A client starts
 * from the link of describeTournamentMedia(), gets the media list there, and finds the URLs of the
 * pieces in it.
 */
#include "practice/web/downloads.h"

#include <algorithm>
#include <set>

#include "practice/state/catalogue.h"
#include "practice/text.h"
#include "practice/web/zip.h"

namespace practice {
namespace {

constexpr std::size_t archive_pieces = 3;
const std::string plain_text = "text/plain; charset=utf-8";

std::vector<std::string> linesOf(std::string_view file) {
    auto lines = split(readContentFile(file), '\n');
    // Lines of spaces and indented # lines go too, because split() has already trimmed each line.
    std::erase_if(lines, [](const std::string& line) { return line.empty() || line.starts_with('#'); });
    return lines;
}

// The set keeps a picture that several questions share only once.
std::set<std::string> questionPictures(const ServerState& state) {
    std::set<std::string> names;
    for (const auto& question : state.question_pool.all()) {
        if (question.kind() == "image") names.insert(question.media_file);
    }
    return names;
}

// Does not escape the URLs, because the server's own URLs contain no special characters.
std::string jsonList(const std::vector<std::string>& addresses) {
    std::string list;
    for (const auto& address : addresses) list += (list.empty() ? "\"" : ", \"") + address + "\"";
    return "[" + list + "]";
}

std::string describeArchive(const ServerState& state, const Tournament& tournament) {
    std::vector<std::string> assets;
    for (const auto& name : questionPictures(state)) assets.push_back(state.artUrl(name));
    std::vector<std::string> pieces;
    for (std::size_t piece = 0; piece < archive_pieces; ++piece) {
        pieces.push_back(state.url("/media.zip?piece=" + std::to_string(piece)));
    }
    return "{\"tournament_id\": \"" + tournament.id + "\", \"assets_url\": " + jsonList(assets) +
           ", \"download_urls\": " + jsonList(pieces) + "}";
}

std::string archivePiece(const ServerState& state, std::size_t piece) {
    std::map<std::string, std::string> files;
    for (const auto& name : questionPictures(state)) files[name] = readArtFile(name).value_or("");
    const auto archive = makeZipArchive(files);
    // Multiplying before dividing leaves no gap or overlap: for 10 bytes the cuts are at 0, 3, 6
    // and 10, so the last piece takes the remainder. Each request builds the whole archive again,
    // so the pieces fit together only if the question pool and the pictures stay the same between
    // the requests.
    const auto begin = archive.size() * piece / archive_pieces;
    return archive.substr(begin, archive.size() * (piece + 1) / archive_pieces - begin);
}

std::optional<WebResponse> findPhoto(ServerState& state, std::string_view photo_fingerprint) {
    for (const auto& [id, account] : state.accounts.all()) {
        // Compares with the hash of the stored Base64 text, not of the decoded picture.
        if (photo_fingerprint == fingerprint(account.photo))
            return WebResponse{"image/png", decodeBase64(account.photo)};
    }
    return {};
}

}  // namespace

std::optional<WebResponse> serveFile(ServerState& state, const WebRequest& request) {
    const auto& path = request.path;
    if (path.starts_with(photo_path)) return findPhoto(state, path.substr(photo_path.size()));
    if (path == "/facts.txt") return WebResponse{plain_text, factsText()};
    if (path == "/legends.txt") return WebResponse{plain_text, legendsText(state)};
    if (const auto tournament = findTournament(request.parameter("tournament")); tournament && path == "/media.json") {
        return WebResponse{"application/json", describeArchive(state, *tournament)};
    }
    // A missing parameter gives 0 and thus the first piece. A negative number becomes huge as
    // std::size_t and fails the range check.
    if (const std::size_t piece = parseNumber(request.parameter("piece"));
        piece < archive_pieces && path == "/media.zip") {
        return WebResponse{"application/octet-stream", archivePiece(state, piece)};
    }
    constexpr std::string_view art = "/art/";
    const auto file = path.starts_with(art) ? readArtFile(path.substr(art.size())) : std::nullopt;
    if (!file) return {};
    const auto type = path.ends_with(".mp3") ? "audio/mpeg" : path.ends_with(".webm") ? "video/webm" : "image/png";
    return WebResponse{type, *file};
}

std::string factsText() {
    std::string text;
    for (const auto& line : linesOf("facts.txt")) text += line + "\n";
    return text;
}

std::string legendsText(const ServerState& state) {
    std::string text;
    for (const auto& line : linesOf("legends.txt")) {
        const auto fields = split(line, '|');
        // A line a|b|c gives a, the picture's URL and c; fields in the middle are left out.
        text += fields.front() + "::" + state.categoryPictureUrl(fields.front()) + "::" + fields.back() + "\n";
    }
    return text;
}

Xml describeTournamentMedia(Xml element, const ServerState& state, const std::string& tournament_id) {
    return element.add(
        {{"media_link", state.url("/media.json?tournament=" + tournament_id)}, {"ttl", wholeSeconds(one_day)}});
}

}  // namespace practice
