#pragma once

#include "engine/core/Owner.h"
#include "vendors/facebook/Facebook.h"

namespace Vendors {

// A small Facebook of our own: one player with friends, who agrees to everything until told otherwise.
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

  // The world.
  Person Player{"1041970", "Mara Lindqvist", ""};
  std::vector<Person> Friends{
      {"1042231", "Tomas Reyl", ""}, {"1042874", "Ines Okafor", ""}, {"1043015", "Juno Park", ""}};
  std::string AppRequests = "[]";  // what friends have sent, as Facebook lists it

  // What goes wrong.
  bool CancelsDialogs = false;
  std::string DialogError;
  std::string GraphError;
  std::string GraphErrorBody;  // none: there was no network

  // What the app has asked.
  std::vector<std::string> Permissions;
  std::vector<std::string> GraphCalls;  // "GET /me?fields=id"
  std::vector<FacebookAppRequest> SentRequests;

  bool IsInitialized() const override { return isInitialized; }
  Engine::Task<> Initialize() override;
  void ActivateApp() override {}

  bool IsLoggedIn() const override { return CurrentToken().has_value(); }
  std::optional<FacebookToken> CurrentToken() const override;
  Engine::Task<FacebookLogin> LogIn(std::vector<std::string> readPermissions) override;
  void LogOut() override;

  Engine::Task<GraphAnswer> Graph(std::string method, std::string path) override;
  Engine::Task<FacebookAppRequestAnswer> SendAppRequest(FacebookAppRequest request) override;

 private:
  std::string Describe(const Person& person) const;

  bool isInitialized = false;
};

}  // namespace Vendors
