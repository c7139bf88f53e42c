#pragma once

#include "engine/core/Owner.h"
#include "vendors/facebook/Facebook.h"

namespace Vendors {

// A stand-in for Facebook: one player with friends. Everything succeeds unless a test scripts a failure.
//
//   facebook.CancelsDialogs = true;                       // the player closes the login page
//   facebook.GraphError = "Session expired"; facebook.GraphErrorBody = "{}";
//   EXPECT_EQ(facebook.GraphCalls.back(), "DELETE 17");
class ScriptedFacebook final : public IFacebook, public Engine::Owner {
 public:
  struct Person {
    std::string Id;
    std::string Name;
    std::string PictureUrl;
  };

  // The data that Facebook holds.
  Person Player{"1041970", "Mara Lindqvist", ""};
  std::vector<Person> Friends{
      {"1042231", "Tomas Reyl", ""}, {"1042874", "Ines Okafor", ""}, {"1043015", "Juno Park", ""}};
  std::string AppRequests = "[]";  // the requests from friends, in Facebook's JSON

  // Scripted failures.
  bool CancelsDialogs = false;
  std::string DialogError;
  std::string GraphError;
  std::string GraphErrorBody;  // empty: there was no network

  // The recorded calls of the app.
  bool IsActivated = false;
  std::vector<std::string> Permissions;
  std::vector<std::string> GraphCalls;  // "GET /me?fields=id"
  std::vector<FacebookAppRequest> SentRequests;

  bool IsInitialized() const override { return isInitialized; }
  Engine::Task<> Initialize() override;
  void ActivateApp() override { IsActivated = isInitialized; }

  bool IsLoggedIn() const override { return CurrentToken().has_value(); }
  std::optional<FacebookToken> CurrentToken() const override;
  Engine::Task<FacebookLogin> LogIn(std::vector<std::string> readPermissions) override;
  void LogOut() override;

  Engine::Task<GraphResponse> Graph(std::string method, std::string path) override;
  Engine::Task<FacebookAppRequestResult> SendAppRequest(FacebookAppRequest request) override;

 private:
  std::string Describe(const Person& person) const;

  bool isInitialized = false;
};

}  // namespace Vendors
