/*
 * Keeps users and their tokens in two SQLite tables. Create gives a user a random id and saves it,
 * IssueToken ties a new token to that id, and FindByToken leads from a token back to its user.
 * Expiry is kept in Unix milliseconds and judged by the time that the caller passes in.
 */
#include "localservices/identity/Accounts.h"

#include <limits>
#include <random>

#include "engine/data/Random.h"

namespace LocalServices {

std::string UnguessableText(int length) {
  std::random_device device;
  // Both ends of this range can be drawn, so it stops at the last index.
  std::uniform_int_distribution<std::size_t> place(0, Random::LettersAndDigits.size() - 1);
  std::string text;
  for (int i = 0; i < length; ++i) text += Random::LettersAndDigits[place(device)];
  return text;
}

Accounts::Accounts(Sqlite& file) : database(file) {
  database.Run(
      "create table if not exists User (id text primary key, project text, anonymous integer, login text, gameId "
      "text)");
  database.Run("create table if not exists Token (token text primary key, kind integer, user text, expires integer)");
}

User Accounts::Create(std::string_view project, bool anonymous, std::string_view login) {
  User user{UnguessableText(28), std::string(project), anonymous, std::string(login), {}};
  Save(user);
  return user;
}

// The id is the primary key, so saving a known user replaces the whole row.
void Accounts::Save(const User& user) { database.Run("insert or replace into User values (?, ?, ?, ?, ?)", user); }

std::optional<User> Accounts::Find(std::string_view id) {
  return database.ReadFirst<User>("select * from User where id = ?", id);
}

// Users made without a login are stored with an empty one, so search with a full login such as
// "facebook:77".
std::optional<User> Accounts::FindByLogin(std::string_view login) {
  return database.ReadFirst<User>("select * from User where login = ?", login);
}

std::optional<User> Accounts::FindOwner(std::string_view gameId) {
  return database.ReadFirst<User>("select * from User where gameId = ?", gameId);
}

std::string Accounts::IssueToken(TokenKind kind, const User& user, DateTime now) {
  const std::int64_t time = now.ToUnixMilliseconds();
  // A refresh token gets the largest possible time, so the deletion below passes it by.
  const std::int64_t expires =
      kind == TokenKind::Refresh ? std::numeric_limits<std::int64_t>::max() : time + TokenSeconds * 1000;
  database.Run("delete from Token where expires <= ?", time);
  const std::string token = UnguessableText(40);
  database.Run("insert into Token values (?, ?, ?, ?)", token, kind, user.id, expires);
  return token;
}

std::optional<User> Accounts::FindByToken(TokenKind kind, std::string_view token, std::string_view project,
                                          DateTime now) {
  // The project is that of the user, since Token has no such column, so a token of one project
  // finds nobody in the other.
  return database.ReadFirst<User>(
      "select User.* from Token join User on User.id = Token.user "
      "where token = ? and kind = ? and project = ? and expires > ?",
      token, kind, project, now.ToUnixMilliseconds());
}

}  // namespace LocalServices
