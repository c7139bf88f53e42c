#include "vendors/backend/HttpIdentity.h"

#include <algorithm>
#include <stdexcept>

#include "engine/core/Clock.h"
#include "engine/core/Console.h"
#include "engine/core/Runtime.h"
#include "engine/data/Encoding.h"
#include "engine/data/Files.h"
#include "engine/data/Record.h"
#include "vendors/backend/BackendAddress.h"

namespace Vendors {

using namespace Engine;

namespace {

// A game call carries an id and two tokens in its headers, and servers commonly accept 8 KB of those.
constexpr std::size_t MaxIdLength = 128;
constexpr std::size_t MaxTokenLength = 3072;

// Throws a JsonError for a value that couldn't be sent in a header: once stored, it would fail every later request.
std::string RequirePrintable(JsonNode node, std::size_t maxLength) {
  std::string text = node.RequireText();
  const bool isPrintable = std::ranges::all_of(text, [](char letter) { return letter > ' ' && letter <= '~'; });
  if (text.empty() || text.size() > maxLength || !isPrintable) node.Refuse("a short, printable text");
  return text;
}

JsonDocument ParseResponse(const HttpResponse& response) {
  if (!response.HasSucceeded()) throw std::runtime_error("The identity service refuses: " + response.Error);
  return JsonDocument(response.Body);
}

// The status alone proves nothing: a proxy can send it too.
bool IsUnknownUserError(const HttpResponse& response) {
  const JsonDocument error(response.Body);
  return response.Status == 410 && error["type"].Text() == "errors/41000";
}

}  // namespace

HttpIdentity::HttpIdentity(IdentityProject identityProject, std::filesystem::path userFile)
    : project(std::move(identityProject)), file(std::move(userFile)) {
  if (!file.empty()) LoadUser();
}

Task<> HttpIdentity::SignInAnonymously() {
  const JsonDocument response = ParseResponse(co_await Post("anonymous", "{}"));
  if (user) throw std::runtime_error("Somebody else has signed in meanwhile");
  SignIn(response.Root(), /*isAnonymous=*/true);
}

Task<> HttpIdentity::SignInWithCustomToken(std::string customToken) {
  const JsonDocument response = ParseResponse(co_await Post("custom", JsonObject("token", customToken)));
  SignIn(response.Root(), /*isAnonymous=*/false);
}

void HttpIdentity::SignOut() {
  user.reset();
  refreshToken.clear();
  idToken = {};
  renewal = {};
  std::error_code problem;
  std::filesystem::remove(file, problem);
  if (problem) LogError("The signed-out user stays on the device: " + problem.message());
}

Task<std::string> HttpIdentity::GetIdToken() {
  if (!user) throw std::runtime_error("Nobody is signed in");
  if (isSavePending) SaveUser();
  if (idToken.IsFresh()) co_return idToken.text;
  if (!renewal.IsRunning()) renewal = Renew(refreshToken);
  co_return co_await renewal;
}

void HttpIdentity::DropIdToken(std::string_view rejected) {
  if (idToken.text == rejected) idToken = {};
}

// The user may change before the response arrives. The caller still gets the token of the user it asked for.
Task<std::string> HttpIdentity::Renew(std::string usedRefreshToken) {
  const HttpResponse response = co_await Post("renew", JsonObject("refreshToken", usedRefreshToken));
  const bool isSameUser = refreshToken == usedRefreshToken;
  if (isSameUser && IsUnknownUserError(response)) SignOut();
  const JsonDocument document = ParseResponse(response);
  const IdToken renewed = ReadIdToken(document.Root());
  if (isSameUser) idToken = renewed;
  co_return renewed.text;
}

Task<HttpResponse> HttpIdentity::Post(std::string action, std::string body) {
  std::vector<HttpHeader> headers = {{"Content-Type", "application/json"}};
  if (!project.AppId.empty()) headers.push_back({"X-App-Id", project.AppId});
  if (!project.ApiKey.empty()) headers.push_back({"X-Api-Key", project.ApiKey});
  const std::string url = System<BackendAddress>().Url + "/identity/" + PercentEncode(project.Id) + "/" + action;
  return System<IHttp>().Send({"POST", url, std::move(headers), std::move(body), 30});
}

void HttpIdentity::SignIn(JsonNode response, bool isAnonymous) {
  IdToken issued = ReadIdToken(response);
  ReadUser(response, isAnonymous);
  idToken = std::move(issued);
  renewal = {};
  if (!file.empty()) SaveUser();
}

// From a sign-in response or from the file. Changes nothing when it throws.
void HttpIdentity::ReadUser(JsonNode record, bool isAnonymous) {
  std::string id = RequirePrintable(record["userId"], MaxIdLength);
  refreshToken = RequirePrintable(record["refreshToken"], MaxTokenLength);
  user = {std::move(id), isAnonymous};
}

void HttpIdentity::LoadUser() {
  const auto stored = ReadFile(file);
  isFileUnreadable = !stored && !stored.error().IsMissing();
  if (isFileUnreadable) LogError(stored.error().Text);
  if (!stored) return;
  try {
    const JsonDocument record(*stored);
    ReadUser(record.Root(), record["isAnonymous"].Bool(true));
  } catch (const JsonError&) {
    SetFileAside();
  }
}

void HttpIdentity::SaveUser() {
  if (std::exchange(isFileUnreadable, false)) SetFileAside();
  const std::string record =
      JsonObject("userId", user->Id, "isAnonymous", user->IsAnonymous, "refreshToken", refreshToken);
  const auto written = WriteFile(file, record);
  if (!written && !isSavePending) LogError(written.error().Text);
  isSavePending = !written;
}

// The file may hold the only key to a guest's progress, which support could still recover.
void HttpIdentity::SetFileAside() const {
  const std::string aside = file.string() + ".damaged";
  std::error_code problem;
  std::filesystem::rename(file, aside, problem);
  LogError("The stored user is unusable, and " +
           (problem ? "can't be moved to " + aside + ": " + problem.message() : "was moved to " + aside));
}

HttpIdentity::IdToken HttpIdentity::ReadIdToken(JsonNode response) {
  const DateTime now = System<Clock>().UtcNow();
  return {RequirePrintable(response["idToken"], MaxTokenLength), now,
          now + TimeSpan::FromSeconds(response["expiresIn"].Int())};
}

// A token is renewed a minute early, so that it is still valid when it reaches a server; and after the clock was set
// back, because its age is unknown then.
bool HttpIdentity::IdToken::IsFresh() const {
  const DateTime now = System<Clock>().UtcNow();
  return !text.empty() && issued <= now && now < expires - TimeSpan::FromMinutes(1);
}

}  // namespace Vendors
