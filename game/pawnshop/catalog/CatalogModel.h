#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "game/pawnshop/catalog/Catalog.h"

namespace Gavelon {

class CityProgressionModel;
class EventModel;
class GameApiClient;

// Keeps the player's catalog for the catalog's screen. Only the loading sequence rebuilds it, which runs after every
// match and every login.
class CatalogModel : public Owner {
 public:
  CatalogModel(GameApiClient& client, CityProgressionModel& cityModel, const EventModel& eventModel)
      : api(client), cities(cityModel), events(eventModel) {}

  // If the server doesn't list the collected items within five attempts, the catalog stays empty.
  Task<> FetchCatalog();

  const std::vector<Category>& GetCategories() const { return categories; }

 private:
  Task<std::optional<CollectedItems>> GetCatalogItems(std::string user);

  GameApiClient& api;
  CityProgressionModel& cities;
  const EventModel& events;
  std::vector<Category> categories;
};

}  // namespace Gavelon
