#include "server/web/Routes.h"

#include <httplib.h>

#include <nlohmann/json.hpp>

#include "core/text/ConvertUtils.h"
#include "server/web/WebHost.h"

namespace zarn::server {
namespace {

using httplib::Request;
using httplib::Response;
using nlohmann::json;

constexpr int kNoContent = 204, kNotFound = 404;

std::string LoginAnswerFor(const Ticket& ticket) {
    return json{{"wanHost", kLoopback},
                {"socketPort", ticket.Port},
                {"sessionId", ticket.SessionId},
                {"sessionKey", ConvertUtils::ToBase64String(ticket.SessionKey)},
                {"errorStatus", 0}}
        .dump();
}

}  // namespace

void AddServices(httplib::Server& routes, const WebServices& services) {
    routes.Get("/generate_204", [](const Request&, Response& response) { response.status = kNoContent; });
    routes.Get("/blank.html",
               [](const Request&, Response& response) { response.set_content("", "text/html"); });
    routes.Get("/public/prelogin",
               [](const Request&, Response& response) { response.set_content("OK", "text/plain"); });
    // The token is checked by the main server, which can say what is wrong with it.
    routes.Get("/public/login", [issue = services.IssueTicket](const Request&, Response& response) {
        response.set_content(LoginAnswerFor(issue()), "application/json");
    });

    const auto takeNote = [](const Request&, Response& response) {
        response.set_content("{}", "application/json");
    };
    for (const char* path : {"/public/event/client", "/public/error"})
        routes.Put(path, takeNote).Post(path, takeNote);

    const auto showPayment = [pageOf = services.PaymentPage](const Request& request, Response& response) {
        const std::string page = pageOf ? pageOf(request.matches[1], request.method == "POST") : "";
        if (page.empty()) response.status = kNotFound;
        response.set_header("Cache-Control", "no-store");
        response.set_content(page, "text/html");
    };
    routes.Get("/pay/(.*)", showPayment).Post("/pay/(.*)", showPayment);

    if (!services.Translate) return;
    routes.Get("/translate_a/single",
               [translate = services.Translate](const Request& request, Response& response) {
                   const std::string text = request.get_param_value("q");
                   const json segment = json::array({translate(text, request.get_param_value("tl")), text});
                   response.set_content(json::array({json::array({segment})}).dump(), "application/json");
               });
}

void AddFiles(httplib::Server& routes, const FindFile& find) {
    // There is one catalog for each category, whatever device and version asks. Most assets come with the
    // client, so others are empty.
    routes.Get(R"(/content/.*/([^/]*)/catalog_[^/]*\.json)",
               [find](const Request& request, Response& response) {
                   const auto catalog = find(fmt::format("catalogs/{}.json", request.matches[1].str()));
                   response.set_content(catalog ? catalog->Bytes : R"({"assets": []})", "application/json");
               });
    routes.Get("/content/+(.*)", [find](const Request& request, Response& response) {
        const auto file = find(request.matches[1]);
        if (!file) {
            response.status = kNotFound;
            return;
        }
        response.set_header("Etag", file->Tag);
        response.set_header("Accept-Ranges", "bytes");
        response.set_content(file->Bytes, "application/octet-stream");
    });
}

}  // namespace zarn::server
