#include "localservices/Services.h"

#include "engine/data/Record.h"
#include "localservices/Features.h"
#include "localservices/RequestLog.h"

namespace LocalServices {
namespace {

std::vector<Route> AllRoutes() {
  std::vector<Route> all;
  for (const auto routesOf : Features) {
    for (Route& route : routesOf()) {
      if (std::holds_alternative<GameHandler>(route.Handler)) route.Path = "/cratewyn/v1" + route.Path;
      all.push_back(std::move(route));
    }
  }
  return all;
}

struct Address {
  std::string_view Path;
  std::string_view Query;
};

Address SplitAddress(std::string_view url) {
  const std::size_t host = url.find("://");
  if (host != std::string_view::npos && host < url.find('/'))
    url.remove_prefix(std::min(url.find('/', host + 3), url.size()));
  const std::size_t mark = url.find('?');
  if (mark == std::string_view::npos) return {url, {}};
  return {url.substr(0, mark), url.substr(mark + 1)};
}

HttpResponse Error(int code, std::string_view title, std::string_view detail = {}) {
  return {.Status = code / 100, .Body = ErrorBody(code, title, detail)};
}

}  // namespace

struct Services::State {
  explicit State(Settings chosen)
      : settings(std::move(chosen)),
        database(settings.File.empty() ? ":memory:" : settings.File),
        accounts(database),
        content(settings.Content) {
    database.Run("create table if not exists Player (id text primary key, record text)");
    using std::filesystem::perms;  // the file holds the keys of its players
    if (!settings.File.empty()) permissions(settings.File, perms::owner_read | perms::owner_write);
  }

  HttpResponse Process(const HttpRequest& request, Address address, LogEntry& entry);
  std::string Run(const HttpRequest& request, Address address, LogEntry& entry);
  std::string Play(const Route& route, const Call& call, LogEntry& entry);

  Settings settings;
  Sqlite database;
  Accounts accounts;
  Content content;
  Troubles troubles;
  std::vector<Route> routes = AllRoutes();
};

Services::Services(Settings settings) : state(std::make_unique<State>(std::move(settings))) {}
Services::~Services() = default;

void Services::Add(Trouble trouble) { state->troubles.Add(std::move(trouble)); }
void Services::ClearTrouble() { state->troubles.Clear(); }

Answer Services::Handle(const HttpRequest& request) {
  const Address address = SplitAddress(request.Url);
  const Trouble trouble = state->troubles.Take(address.Path);
  LogEntry entry{.Time = state->settings.Now(), .Method = request.Method, .Path = std::string(address.Path)};
  if (trouble.Status) entry.Note = "as scripted";
  Answer answer = trouble.Status ? HttpResponse{.Status = trouble.Status, .Body = trouble.Body}
                                 : state->Process(request, address, entry);
  answer.Headers = {{"Content-Type", "application/json"}, {std::string(DateHeader), entry.Time.ToIso()}};
  trouble.Spoil(answer);
  entry.Status = answer.Status;
  if (state->settings.Log) state->settings.Log(entry.Line());
  return answer;
}

HttpResponse Services::State::Process(const HttpRequest& request, Address address, LogEntry& entry) {
  try {
    return {.Status = 200, .Body = Run(request, address, entry)};
  } catch (const Refusal& refusal) {
    entry.Note = refusal.what();
    return Error(refusal.Code, refusal.what());
  } catch (const JsonError& error) {
    entry.Note = error.what();
    return Error(40000, "The body isn't what this call needs", error.what());
  } catch (const std::exception& error) {
    entry.Note = error.what();
    return Error(50000, "The services failed");
  }
}

std::string Services::State::Run(const HttpRequest& request, Address address, LogEntry& entry) {
  if (request.Body.size() > MaxBody) throw Refusal(41300, "The body is too long");
  for (const Route& route : routes) {
    if (route.Method != request.Method) continue;
    auto parameters = MatchPath(route.Path, address.Path);
    if (!parameters) continue;

    const JsonDocument body(request.Body, {.Depth = 32});
    if (!request.Body.empty() && !body) throw Refusal(40000, "The body is no JSON document");
    content.MoveTo(entry.Time);
    const Call call{request, address.Query, std::move(*parameters), body.Root(), entry.Time, content, accounts};

    Sqlite::Transaction transaction(database);
    std::string answer = std::holds_alternative<GameHandler>(route.Handler)
                             ? Play(route, call, entry)
                             : std::get<OpenHandler>(route.Handler)(call);
    transaction.Commit();
    return answer;
  }
  throw Refusal(40400, "There is no such call");
}

std::string Services::State::Play(const Route& route, const Call& call, LogEntry& entry) {
  entry.Player = call.RequireUser(GameProject).id;
  const auto stored = database.ReadFirst<std::string>("select record from Player where id = ?", entry.Player);
  if (!stored && !route.MakesPlayers) throw Refusal(40400, "This user has no profile yet");
  Player player = stored ? FromJson<Player>(*stored) : NewPlayer(entry.Player, content);
  std::string answer = std::get<GameHandler>(route.Handler)(player, call);

  const std::string record = ToJson(player);
  if (record != stored) {
    database.Run("insert or replace into Player values (?, ?)", entry.Player, record);
    entry.Note = stored ? Changes(JsonDocument(*stored), JsonDocument(record)) : "a new player";
  }
  return answer;
}

}  // namespace LocalServices
