/*
 * Plays the service on the device: the session is one player id in the engine's store, and logging
 * in, logging out and reading the token all go through that key. Calls that would reach Facebook
 * record their arguments, wait a frame, and then answer from the public fields. A scripted error
 * goes before a scripted cancellation, and success comes last. Until Initialize has run there is
 * no token, even when the store holds an id from an earlier run.
 */
#include "vendors/facebook/ScriptedFacebook.h"

#include <algorithm>
#include <map>

#include "engine/core/Console.h"
#include "engine/core/Runtime.h"
#include "engine/core/Waits.h"
#include "engine/data/EngineStore.h"
#include "engine/data/Record.h"

namespace Vendors {

using namespace Engine;

namespace {

constexpr const char* SessionKey = "FacebookSession";

// Written at once, so that a killed app finds the session as it left it. An empty id means that there is none.
void SaveSession(std::string_view userId) {
  auto& store = System<EngineStore>();
  store.SetText(SessionKey, userId);
  if (const auto written = store.Flush(); !written) LogError(written.error().Text);
}

// Facebook wraps nested values as {"data": ...}.
template <class T>
std::map<std::string, T> Data(T value) {
  return {{"data", std::move(value)}};
}

struct GraphPerson {
  std::string id;
  std::string name;
  std::map<std::string, std::map<std::string, std::string>> picture;
};
BOOST_DESCRIBE_STRUCT(GraphPerson, (), (id, name, picture))

GraphPerson ToGraph(const ScriptedFacebook::Person& person) {
  // The address ends up two levels down: picture holds "data", which holds "url".
  return {person.Id, person.Name, Data(std::map<std::string, std::string>{{"url", person.PictureUrl}})};
}

}  // namespace

Task<> ScriptedFacebook::Initialize() {
  isInitialized = true;
  co_return;
}

std::optional<FacebookToken> ScriptedFacebook::CurrentToken() const {
  // Read from the store each time, so there is no second copy to keep in step. The id "1041970"
  // gives the token text "1041970.local".
  const std::string userId = isInitialized ? System<EngineStore>().Text(SessionKey) : "";
  if (userId.empty()) return {};
  return FacebookToken{userId + ".local", userId};
}

Task<FacebookLogin> ScriptedFacebook::LogIn(std::vector<std::string> readPermissions) {
  Permissions = std::move(readPermissions);
  // The script is read after this wait, so a failure that a test sets right after the call still
  // counts.
  co_await NextFrame();
  if (!DialogError.empty()) co_return FacebookLogin{.Error = DialogError};
  if (CancelsDialogs) co_return FacebookLogin{.IsCancelled = true};
  SaveSession(Player.Id);
  co_return FacebookLogin{.Token = CurrentToken()};
}

void ScriptedFacebook::LogOut() { SaveSession(""); }

Task<GraphResponse> ScriptedFacebook::Graph(std::string method, std::string path) {
  // Recorded before anything can fail, so a test also sees the calls that get an error.
  GraphCalls.push_back(method + " " + path);
  co_await NextFrame();
  if (!GraphError.empty()) co_return GraphResponse{.Error = GraphError, .Body = GraphErrorBody};
  if (!IsLoggedIn()) co_return GraphResponse{.Error = "There is no session", .Body = "{}"};
  // Changes nothing: a deleted request stays in AppRequests until the test takes it out.
  if (method == "DELETE") co_return GraphResponse{.Body = "{}"};
  // The question mark ends the id, so "/1042231?fields=name" can't match a friend whose id is only
  // "104". Any other path, such as "/me?fields=id", gets the player.
  const auto requested =
      std::ranges::find_if(Friends, [&](auto& each) { return path.starts_with("/" + each.Id + "?"); });
  co_return GraphResponse{.Body = Describe(requested == Friends.end() ? Player : *requested)};
}

Task<FacebookAppRequestResult> ScriptedFacebook::SendAppRequest(FacebookAppRequest request) {
  SentRequests.push_back(request);
  co_await NextFrame();
  if (!DialogError.empty()) co_return FacebookAppRequestResult{.Error = DialogError};
  if (CancelsDialogs) co_return FacebookAppRequestResult{.IsCancelled = true};
  // A list is returned as it came, even an empty one. Only a request without a list goes to all
  // friends.
  if (request.To) co_return FacebookAppRequestResult{.To = *request.To};
  FacebookAppRequestResult everybody;
  for (const Person& each : Friends) everybody.To.push_back(each.Id);
  co_return everybody;
}

// Returns all fields of the person, whichever the query asked for.
std::string ScriptedFacebook::Describe(const Person& person) const {
  std::vector<GraphPerson> friends;
  for (const Person& each : Friends) friends.push_back(ToGraph(each));
  const GraphPerson requested = ToGraph(person);
  // Parsed first, so that the scripted text goes into the answer as JSON and not as a quoted
  // string.
  const JsonDocument requests(AppRequests);
  return JsonObject("id", requested.id, "name", requested.name, "picture", requested.picture, "friends", Data(friends),
                    "apprequests", Data(requests.Root()));
}

}  // namespace Vendors
