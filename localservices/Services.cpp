#include "localservices/Services.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <iostream>
#include <map>

#include "localservices/RequestLog.h"
#include "localservices/Route.h"
#include "localservices/StoredResponses.h"
#include "localservices/rooms/Rooms.h"
#include "localservices/storage/StoredFiles.h"

namespace LocalServices {
namespace {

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

HttpResponse Error(int code, std::string_view title) { return {.Status = code / 100, .Body = ErrorBody(code, title)}; }

std::string RunGameHandler(const Route& route, const Call& call, const std::string& user) {
  Player& player = route.CreatesPlayer ? call.Players.GetOrCreate(user) : call.Players.Get(user);
  return std::get<GameHandler>(route.Handler)(player, call);
}

HttpResponse RunHandler(const Route& route, const Call& call, StoredResponses& responses, LogEntry& entry) {
  if (const auto* handler = std::get_if<RawHandler>(&route.Handler)) return (*handler)(call);
  if (const auto* handler = std::get_if<OpenHandler>(&route.Handler)) return {.Status = 200, .Body = (*handler)(call)};
  entry.Player = call.RequireUser(GameProject).id;
  const std::string_view key = call.Header(StoredResponses::KeyHeader);
  if (key.empty() || responses.IgnoresKeys || route.Method == "GET")
    return {.Status = 200, .Body = RunGameHandler(route, call, entry.Player)};
  if (auto known = responses.Find(entry.Player, key, call.Http, call.Now))
    return {.Status = 200, .Body = std::move(*known)};
  std::string body = RunGameHandler(route, call, entry.Player);
  responses.Store(entry.Player, key, call.Http, body, call.Now, route.DeliversPayments);
  return {.Status = 200, .Body = std::move(body)};
}

JsonDocument ParseBody(const Route& route, const HttpRequest& request) {
  if (request.Body.size() > route.BodyLimit) throw Refusal(41300, "The body is too long");
  if (std::holds_alternative<RawHandler>(route.Handler)) return {};
  JsonDocument body(request.Body, {.Depth = 32});
  if (!request.Body.empty() && !body) throw Refusal(40000, "The body is no JSON document");
  return body;
}

}  // namespace

void PrintToStandardOutput(const std::string& line) { std::cout << line + "\n" << std::flush; }
void PrintToStandardError(const std::string& line) { std::cerr << "The local services failed: " + line + "\n"; }

double SystemSteadySeconds() {
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

struct Services::State {
  explicit State(Settings chosen)
      : settings(std::move(chosen)),
        database(settings.File.empty() ? ":memory:" : settings.File),
        accounts(database),
        files(database),
        responses(database),
        content(settings.Content) {
    Players::CreateTable(database);
    if (database.ReplacesDamagedFile())
      LogFault("start", "The database was damaged, and was moved to " + settings.File.string() + ".damaged");
  }

  HttpResponse Process(const HttpRequest& request, Address address, LogEntry& entry);
  const Route* FindRoute(std::string_view method, std::string_view path) const;
  HttpResponse Dispatch(const HttpRequest& request, Address address, LogEntry& entry);
  void Transact(LogEntry& entry, const std::function<void(const Transaction&)>& work);
  void Transact(std::string_view reason, const std::function<void(const Transaction&)>& work);
  Time SteadyTime() const { return Time(std::llround(settings.SteadySeconds() * 1000)); }
  void Log(const LogEntry& entry) const {
    if (settings.Log) settings.Log(entry.Line());
  }
  void LogFault(std::string_view action, std::string_view fault) const;

  Settings settings;
  Sqlite database;
  Accounts accounts;
  StoredFiles files;
  StoredResponses responses;
  Content content;
  Random random;
  Troubles troubles;
  Rooms rooms{{.Troubles = troubles,
               .Transact = [this](auto reason, const auto& work) { Transact(reason, work); },
               .LogFault = [this](auto action, auto fault) { LogFault(action, fault); },
               .IsForAdmins = settings.Admin}};
  std::vector<Route> routes = AllRoutes();
};

void Services::State::LogFault(std::string_view action, std::string_view fault) const {
  const LogEntry entry{.Time = settings.Now(), .Action = std::string(action), .Note = std::string(fault)};
  Log(entry);
  if (settings.LogFault) settings.LogFault(entry.Line());
}

Services::Services(Settings settings) : state(std::make_unique<State>(std::move(settings))) {}
Services::~Services() = default;

void Services::SetRoomPort(int port) { state->rooms.Port = port; }
Connection Services::Connect() { return state->rooms.Connect(state->SteadyTime()); }
void Services::Step() { state->rooms.Step(state->SteadyTime()); }

void Services::Seed(std::uint64_t seed) {
  state->random = Random(seed);
  state->rooms.Seed(seed);
}
void Services::Add(Trouble trouble) { state->troubles.Add(std::move(trouble)); }
void Services::ClearTrouble() { state->troubles.Clear(); }
void Services::IgnoreKeys() { state->responses.IgnoresKeys = true; }

void Services::Transact(std::string_view reason, const std::function<void(const Transaction&)>& work) {
  state->Transact(reason, work);
}

void Services::State::Transact(std::string_view reason, const std::function<void(const Transaction&)>& work) {
  LogEntry entry{.Time = settings.Now(), .Action = std::string(reason)};
  Transact(entry, work);
}

std::size_t Services::BodyLimit(std::string_view method, std::string_view url) const {
  const Route* route = state->FindRoute(method, SplitAddress(url).Path);
  return route ? route->BodyLimit : MaxBody;
}

DelayedResponse Services::Handle(const HttpRequest& request) {
  Step();
  const Address address = SplitAddress(request.Url);
  const Trouble trouble = state->troubles.Take(address.Path);
  LogEntry entry{.Time = state->settings.Now(), .Action = request.Method + " " + std::string(address.Path)};
  if (trouble.Status) entry.Note = "as scripted";
  DelayedResponse response = trouble.Status ? HttpResponse{.Status = trouble.Status, .Body = trouble.Body}
                                            : state->Process(request, address, entry);
  if (!response.Header("Content-Type")) response.Headers.push_back({"Content-Type", "application/json"});
  response.Headers.push_back({std::string(DateHeader), entry.Time.ToIso()});
  // Tells the game that it may repeat any request with its key.
  if (!trouble.Status && !state->responses.IgnoresKeys)
    response.Headers.push_back({std::string(StoredResponses::KeyHeader), "known"});
  trouble.ApplyTo(response);
  entry.Status = response.Status;
  state->Log(entry);
  return response;
}

HttpResponse Services::State::Process(const HttpRequest& request, Address address, LogEntry& entry) {
  try {
    return Dispatch(request, address, entry);
  } catch (const Refusal& refusal) {
    entry.Note = refusal.what();
    return Error(refusal.Code, refusal.what());
  } catch (const std::exception& error) {
    entry.Status = 500;
    entry.Note = error.what();
    if (settings.LogFault) settings.LogFault(entry.Line());
    return Error(50000, "The services failed");
  }
}

const Route* Services::State::FindRoute(std::string_view method, std::string_view path) const {
  const auto found = std::ranges::find_if(
      routes, [&](const Route& route) { return route.Method == method && MatchPath(route.Path, path); });
  return found == routes.end() ? nullptr : &*found;
}

HttpResponse Services::State::Dispatch(const HttpRequest& request, Address address, LogEntry& entry) {
  const Route* route = FindRoute(request.Method, address.Path);
  if (!route) throw Refusal(40400, "There is no such call");
  if (route->IsForAdmins && !settings.Admin) throw Refusal(40300, "The services were started without --admin");
  const auto parameters = MatchPath(route->Path, address.Path);
  const JsonDocument body = ParseBody(*route, request);
  HttpResponse response;
  Transact(entry, [&](const Transaction& transaction) {
    response =
        RunHandler(*route, {transaction, rooms, request, address.Query, *parameters, body.Root(), settings.Print},
                   responses, entry);
  });
  return response;
}

// The changes of the entry's own player become its note; every other changed player gets a log line.
void Services::State::Transact(LogEntry& entry, const std::function<void(const Transaction&)>& work) {
  content.MoveTo(entry.Time);
  Sqlite::Transaction writing(database);
  struct {
    Transaction transaction;
    Players players;  // upgrades and creates players within the transaction
  } open{{entry.Time, content, random, accounts, open.players, files}, {database, settings.Upgrades, open.transaction}};
  work(open.transaction);
  const auto changes = open.players.Save();
  writing.Commit();
  database.Flush();  // before the response, at which the game forgets what it is owed
  for (const auto& [id, note] : changes) {
    if (id == entry.Player)
      entry.Note = note;
    else
      Log({.Time = entry.Time, .Player = id, .Action = entry.Action, .Note = note});
  }
}

}  // namespace LocalServices
