#pragma once

#include "engine/data/DateTime.h"
#include "engine/data/Random.h"
#include "localservices/Players.h"
#include "localservices/configuration/Content.h"
#include "localservices/identity/Accounts.h"

namespace LocalServices {

class StoredFiles;

// Everything that a rule of the services works with. Each request runs in a transaction (see Route.h), and
// Services::Transact opens one for work outside a request. All changes to players and accounts are stored together at
// its end; when it ends with an exception, none is.
struct Transaction {
  DateTime Now;
  const LocalServices::Content& Content;
  Engine::Random& Random;  // for every draw of the game's rules, so that a test can seed it; not for tokens
  LocalServices::Accounts& Accounts;
  LocalServices::Players& Players;
  StoredFiles& Files;
};

}  // namespace LocalServices
