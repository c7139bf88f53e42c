#include "localservices/Route.h"

#include "engine/data/Encoding.h"
#include "engine/data/Record.h"
#include "engine/data/Text.h"
#include "localservices/Features.h"

namespace LocalServices {

std::string_view Call::Header(std::string_view name) const {
  for (const HttpHeader& header : Http.Headers) {
    if (EqualsIgnoreCase(header.Name, name)) return header.Value;
  }
  return {};
}

std::string Call::QueryValue(std::string_view name) const {
  const std::string start = std::string(name) + "=";
  for (const std::string_view pair : Split(Query, '&')) {
    if (pair.starts_with(start)) return PercentDecode(pair.substr(start.size()));
  }
  return {};
}

std::string Call::Origin() const {
  const std::size_t host = Http.Url.find("://");
  return host == std::string::npos ? "http://" + std::string(Header("Host"))
                                   : Http.Url.substr(0, Http.Url.find('/', host + 3));
}

User Call::RequireUser(std::string_view project) const {
  const std::string_view token = Header(project == GameProject ? GameTokenHeader : CrossAppTokenHeader);
  const auto user = Accounts.FindByToken(TokenKind::Id, token, project, Now);
  if (!user) throw Refusal(40100, "The ID token is missing, wrong or expired");
  return *user;
}

std::vector<Route> AllRoutes() {
  std::vector<Route> all;
  for (const auto routesOf : Features) {
    for (Route& route : routesOf()) {
      const std::string base = std::holds_alternative<GameHandler>(route.Handler) ? "/cratewyn/v1" : "";
      route.Example.Path = base + (route.Example.Path.empty() ? route.Path : route.Example.Path);
      route.Path = base + route.Path;
      all.push_back(std::move(route));
    }
  }
  return all;
}

std::optional<std::vector<std::string>> MatchPath(std::string_view pattern, std::string_view path) {
  const auto wanted = Split(pattern, '/');
  const auto given = Split(path, '/');
  if (wanted.size() != given.size()) return std::nullopt;
  std::vector<std::string> values;
  for (std::size_t i = 0; i < wanted.size(); ++i) {
    if (wanted[i].starts_with('{')) {
      values.push_back(PercentDecode(given[i]));
    } else if (wanted[i] != given[i]) {
      return std::nullopt;
    }
  }
  return values;
}

std::string ErrorBody(int code, std::string_view title) {
  return JsonObject("type", "errors/" + std::to_string(code), "title", title, "status", code / 100);
}

}  // namespace LocalServices
