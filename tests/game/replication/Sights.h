#pragma once
#include <map>
#include <set>

#include "game/core/Core.h"
#include "tests/support/TestSession.h"

/// What a player would notice in the current game, in words that can be compared between peers.
namespace gearlock {

class ProjectileBlueprintItemView;

using Seen = std::multiset<std::string>;

struct Sight {
  std::string what;
  Vector3 place;
};
std::map<std::string, Sight> HeroesAndScrap();
std::string DifferencesOfSights(int game, std::map<std::string, Sight> seen, const std::map<std::string, Sight>& host);
/// Once things are at rest: every peer sees what the host sees. Empty if so.
std::string DifferencesOfHeroesAndScrap(TestSession& room, const List<int>& playing);

Seen Projectiles();
/// As a player sees them and runs into them.
Seen Belts();
List<Ref<ProjectileBlueprintItemView>> CardsOnScreen();
/// Place, pictures and colours of each.
Seen Cards();
/// The blueprints with their recipes, and the scrap in the recycler.
std::string Queues();

}  // namespace gearlock
