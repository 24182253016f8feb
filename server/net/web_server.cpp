/*
 * Serves pictures and pages from disk and passes the game's requests on. answering() builds the
 * one handler that https_ calls: a path below a known folder goes to file(), whatever its method,
 * and any other has to be a POST, which readRequest() turns into a Request. Whatever is answered
 * gets the server's date.
 */
#include "server/net/web_server.h"

#include <ctime>

#include "core/files.h"
#include "server/world.h"

namespace velmora::server {

namespace {

Request readRequest(const Https::Request& from) {
  Request request;
  request.path = from.path;
  // Version 1 is what everybody means; another one stays visible, as in "/v2/payments/init".
  for (std::string_view base : {"/api/v1", "/api"})
    if (request.path.starts_with(std::string(base) + "/")) {
      // The longer base is tried first, since "/api" fits "/api/v1/login" too and would leave
      // "/v1/login". The break keeps a path from being shortened twice.
      request.path.erase(0, base.size());
      break;
    }
  for (std::string_view region : {"/international/mena", "/international"})
    if (request.path.starts_with(std::string(region) + "/")) request.path.erase(0, region.size());
  request.form = Json::object();
  for (const auto& [name, value] : from.form()) request.form.set(name, value);
  const auto bearer = from.header("Authorization");
  if (bearer.starts_with("Bearer ")) request.token = bearer.substr(7);
  request.language = from.header("Accept-Language");
  return request;
}

// An address never leads out of the folder.
Https::Reply file(const std::string& folder, const std::string& name) {
  constexpr std::pair<const char*, const char*> kTypes[] = {
      {".html", "text/html"}, {".css", "text/css"}, {".js", "text/javascript"}, {".png", "image/png"}};
  // The slash in front of the name makes a ".." at its very beginning count as well.
  const auto content =
      ("/" + name).find("/..") == name.npos ? Files::read(folder + "/" + name) : std::nullopt;
  // A file with another ending gets 404 like one that is missing, even if it is in the folder.
  for (const auto& [ending, type] : kTypes)
    if (content && name.ends_with(ending)) return {200, type, *content};
  return {404};
}

std::string date() {
  const std::time_t time = now();
  std::tm utc{};
  char text[40];
  std::strftime(text, sizeof text, "%a, %d %b %Y %H:%M:%S GMT", gmtime_r(&time, &utc));
  return text;
}

Https::Handler answering(const std::string& pictures, WebServer::Handler handler) {
  const std::string pages = SERVER_DATA "/pages";
  // The first match wins, so "/pages/" has to stay last. Before the others it would take
  // "/pages/ar/news.html" and look for a folder "ar".
  const std::vector<std::pair<std::string, std::string>> folders = {
      {"/pictures/", pictures},
      {"/pages/ar/", pages},  // pages can read the language from their address
      {"/pages/fa/", pages},
      {"/pages/en/", pages},
      {"/pages/", pages}};
  // The folders and the handler are held by value, because the lambda outlives this call.
  return [folders, handler = std::move(handler)](const Https::Request& request) {
    std::optional<Https::Reply> reply;
    const auto found = std::ranges::find_if(
        folders, [&](const auto& folder) { return request.path.starts_with(folder.first); });
    if (found != folders.end())
      reply = file(found->second, request.path.substr(found->first.size()));
    else if (request.method != "POST")
      reply = {404};
    else if (const auto said = handler(readRequest(request)))
      reply = {said->status, "application/json", said->body.dump()};
    if (reply) reply->headers = {{"Date", date()}};  // by which pages can tell the time
    return reply;
  };
}

}  // namespace

WebServer::WebServer(const Authority& authority, int port, const std::string& pictures, Handler handler)
    : https_(authority, port, answering(pictures, std::move(handler))) {}

}  // namespace velmora::server
