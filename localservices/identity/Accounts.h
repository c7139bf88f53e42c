#pragma once

#include <boost/describe/class.hpp>
#include <optional>
#include <string>
#include <string_view>

#include "engine/data/DateTime.h"
#include "engine/data/Sqlite.h"

// The users of both identity projects, and the tokens that authenticate them.
//
// Rules:
// - Tokens are random texts that carry no data. An expired token is never found.
// - A cross-app user (of CrossAppProject) is identified by a social login, such as "facebook:123", and owns one user of
//   this game.

namespace LocalServices {

using namespace Engine;

inline constexpr std::string_view GameProject = "default";
inline constexpr std::string_view CrossAppProject = "authServer";

struct User {
  std::string id;
  std::string project;
  bool anonymous = false;
  std::string login;   // the social login; empty for users of the game
  std::string gameId;  // the user of the game that a cross-app user owns
};
BOOST_DESCRIBE_STRUCT(User, (), (id, project, anonymous, login, gameId))

// For secrets: it comes from the system's entropy, never from a seeded Random.
std::string UnguessableText(int length);

enum class TokenKind { Id, Refresh, Custom };

class Accounts {
 public:
  static constexpr int TokenSeconds = 3600;  // refresh tokens stay valid

  explicit Accounts(Sqlite& file);

  User Create(std::string_view project, bool anonymous, std::string_view login = {});
  void Save(const User& user);
  std::optional<User> Find(std::string_view id);
  std::optional<User> FindByLogin(std::string_view login);
  std::optional<User> FindOwner(std::string_view gameId);

  std::string IssueToken(TokenKind kind, const User& user, DateTime now);
  std::optional<User> FindByToken(TokenKind kind, std::string_view token, std::string_view project, DateTime now);

 private:
  Sqlite& database;
};

}  // namespace LocalServices
