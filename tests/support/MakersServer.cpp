#include "support/MakersServer.h"

#include <algorithm>

#include "engine/platform/Platform.h"

namespace {

std::string Decoded(const std::string& text) {
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i)
        if (text[i] == '%' && i + 2 < text.size()) {
            plain += char(std::stoi(text.substr(i + 1, 2), nullptr, 16));
            i += 2;
        } else {
            plain += text[i];
        }
    return plain;
}

std::string After(const std::string& text, const std::string& start) {
    const size_t at = text.find(start);
    return at == text.npos ? "" : text.substr(at + start.size());
}

}  // namespace

MakersServer::MakersServer() = default;

void MakersServer::Introduce() const {
    auto& settings = engine::Platform().settings;
    settings["makerServer"] = settings["plotServer"] = web.Address("");
    settings["makerToken"] = token;
    settings["plotToken"] = plotToken;
    settings["timeService"] = web.Address("/utc");
}

int MakersServer::Share(const std::string& name, const std::string& save, int downloads) {
    std::lock_guard lock(mutex);
    const int id = int(rows.size()) + 1;
    rows.push_back({{"id", id},
                    {"user_id", "somebody"},
                    {"name", name},
                    {"creator", "somebody"},
                    {"data", save},
                    {"icon", ""},
                    {"downloads", downloads},
                    {"upload_time", "2026-03-01T12:00:00+00:00"},
                    {"moderated", true},
                    {"content_type", 2}});
    return id;
}

MakersServer::Json MakersServer::Rows() const {
    std::lock_guard lock(mutex);
    return rows;
}

void MakersServer::AnswerInstead(const std::string& path, WebServer::Answer answer) {
    std::lock_guard lock(mutex);
    instead.insert_or_assign(path, std::move(answer));
}

void MakersServer::AnswerAgain(const std::string& path) {
    std::lock_guard lock(mutex);
    instead.erase(path);
}

std::string MakersServer::Table(const WebServer::Request& request) {
    if (request.method == "POST") {
        Json row = Json::parse(request.body);
        row["id"] = rows.size() + 1;
        row["downloads"] = 0;
        row["upload_time"] = "2026-03-01T12:00:00+00:00";
        rows.push_back(row);
        return "";
    }
    Json found = Json::array();
    if (request.path.find("name=eq.") != std::string::npos) {
        const std::string name = Decoded(After(request.path, "name=eq."));
        for (const Json& row : rows)
            if (row["name"] == name) found.push_back(row);
        return found.dump();
    }
    std::vector<Json> listed;
    const bool approved = request.path.find("moderated=eq.true") != std::string::npos;
    for (const Json& row : rows)
        if (row["moderated"] == approved) listed.push_back(row);
    std::ranges::stable_sort(listed, std::greater(), [](const Json& row) { return row["downloads"].get<int>(); });
    size_t first = 0, last = 0;
    std::sscanf(request.headers.at("range").c_str(), "%zu-%zu", &first, &last);
    for (size_t i = first; i <= last && i < listed.size(); ++i) found.push_back(listed[i]);
    return found.dump();
}

std::string MakersServer::Procedure(const std::string& name, const Json& arguments) {
    if (name == "GetAllContentCount")
        return std::to_string(std::ranges::count_if(rows, [](const Json& row) { return row["moderated"] == true; }));
    if (name == "DownloadContent") {
        for (Json& row : rows)
            if (row["id"] == arguments.at("content_id")) row["downloads"] = row["downloads"].get<int>() + 1;
        return "";
    }
    if (const auto answer = land.Answer(name, arguments.dump())) return *answer;
    if (name == "Kelvary-GetHardCurrency") return std::to_string(coins);
    if (name == "Kelvary-UpdateHardCurrency") coins = arguments.at("new_value");
    return "";
}

WebServer::Answer MakersServer::Answer(const WebServer::Request& request) {
    std::lock_guard lock(mutex);
    const std::string path = request.path.substr(0, request.path.find('?'));
    if (const auto found = instead.find(path); found != instead.end()) return found->second;
    const auto has = [&](const char* header, const std::string& value) {
        const auto found = request.headers.find(header);
        return found != request.headers.end() && found->second == value;
    };
    const WebServer::Answer refused("no access", 401);
    if (path == "/utc") return WebServer::Answer(R"({"utc_datetime": "2026-03-01T12:00:00+00:00"})");
    if (const std::string endPoint = After(path, "/multiplayer/rp/"); !endPoint.empty()) {
        if (!has("authorization", std::string("Bearer ") + plotToken)) return refused;
        const auto answer = land.Answer(endPoint, request.body);
        return answer ? WebServer::Answer(*answer) : WebServer::Answer("not understood", 400);
    }
    if (!has("apikey", token)) return refused;
    if (path == "/rest/v1/kelvary_users_content") return WebServer::Answer(Table(request));
    if (const std::string name = After(path, "/rest/v1/rpc/"); !name.empty())
        return WebServer::Answer(Procedure(name, Json::parse(request.body)));
    if (const std::string key = After(path, "/storage/v1/object/"); !key.empty()) {
        if (!has("authorization", std::string("Bearer ") + token)) return refused;
        if (request.method == "POST") {
            icons[key] = request.body;
            return WebServer::Answer(Json{{"Id", "1"}, {"Key", key}}.dump());
        }
        if (icons.contains(key)) return WebServer::Answer(icons[key]);
    }
    return WebServer::Answer("there is no " + path, 404);
}
