#include "vendors/backend/HttpIdentity.h"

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

static JsonDocument Read(const HttpResponse& answer) {
  if (!answer.HasSucceeded()) throw std::runtime_error("The identity service refuses: " + answer.Error);
  return JsonDocument(answer.Body);
}

HttpIdentity::HttpIdentity(IdentityProject itsProject, std::filesystem::path remembersIn)
    : project(std::move(itsProject)), file(std::move(remembersIn)) {
  const auto stored = file.empty() ? std::string() : ReadFile(file);
  if (!stored && !stored.error().IsMissing()) LogError(stored.error().Text);
  const JsonDocument known(stored.value_or(""));
  refreshToken = known["refreshToken"].Text();
  if (!refreshToken.empty()) user = {known["userId"].Text(), known["isAnonymous"].Bool()};
}

Task<> HttpIdentity::SignInAnonymously() {
  const JsonDocument answer = Read(co_await Call("anonymous", "{}"));
  if (user) throw std::runtime_error("Somebody else has signed in meanwhile");
  SignIn(answer.Root());
}

Task<> HttpIdentity::SignInWithCustomToken(std::string customToken) {
  const JsonDocument answer = Read(co_await Call("custom", JsonObject("token", customToken)));
  SignIn(answer.Root());
}

void HttpIdentity::SignOut() {
  user.reset();
  refreshToken.clear();
  idToken = {};
  renewing = {};
  std::error_code problem;
  std::filesystem::remove(file, problem);
  if (problem) LogError("The signed-out user stays on the device: " + problem.message());
}

Task<std::string> HttpIdentity::GetIdToken() {
  if (!user) throw std::runtime_error("Nobody is signed in");
  if (idToken.IsFresh()) co_return idToken.text;
  if (!renewing.IsRunning()) renewing = Renew(refreshToken);
  co_return co_await renewing;
}

// The user may have changed when the answer comes: who asked still gets the token of the one they asked for.
Task<std::string> HttpIdentity::Renew(std::string itsToken) {
  const HttpResponse answer = co_await Call("renew", JsonObject("refreshToken", itsToken));
  const bool isStillHere = refreshToken == itsToken;
  if (isStillHere && answer.Status == 410) SignOut();
  const JsonDocument token = Read(answer);
  const IdToken renewed = ReadToken(token.Root());
  if (isStillHere) idToken = renewed;
  co_return renewed.text;
}

Task<HttpResponse> HttpIdentity::Call(std::string action, std::string body) {
  std::vector<HttpHeader> headers = {{"Content-Type", "application/json"}};
  if (!project.AppId.empty()) headers.push_back({"X-App-Id", project.AppId});
  if (!project.ApiKey.empty()) headers.push_back({"X-Api-Key", project.ApiKey});
  const std::string url = System<BackendAddress>().Url + "/identity/" + PercentEncode(project.Id) + "/" + action;
  return System<IHttp>().Send({"POST", url, std::move(headers), std::move(body), 30});
}

void HttpIdentity::SignIn(JsonNode answer) {
  const IdentityUser signedIn{answer["userId"].RequireText(), answer["isAnonymous"].Bool()};
  const std::string renewsWith = answer["refreshToken"].RequireText();
  idToken = ReadToken(answer);
  user = signedIn;
  refreshToken = renewsWith;
  renewing = {};
  Remember();
}

void HttpIdentity::Remember() const {
  if (file.empty()) return;
  const std::string record =
      JsonObject("userId", user->Id, "isAnonymous", user->IsAnonymous, "refreshToken", refreshToken);
  if (const auto written = WriteFile(file, record); !written) LogError(written.error().Text);
}

HttpIdentity::IdToken HttpIdentity::ReadToken(JsonNode answer) {
  const DateTime now = System<Clock>().UtcNow();
  return {answer["idToken"].RequireText(), now, now + TimeSpan::FromSeconds(answer["expiresIn"].Int())};
}

// A minute early, so that it still counts when it arrives. A clock that was set back says nothing about it.
bool HttpIdentity::IdToken::IsFresh() const {
  const DateTime now = System<Clock>().UtcNow();
  return !text.empty() && issued <= now && now < expires - TimeSpan::FromMinutes(1);
}

}  // namespace Vendors
