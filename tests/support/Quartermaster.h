#pragma once
#include <set>

#include "tests/support/Glance.h"

namespace engine {
class Selectable;
}

namespace gearlock {

class DraftingController;
class ExpeditionTransferView;
class MerchantShelfView;
class ModMerchantView;
class ResearchItemListView;
class ResearchMainView;
class TankSelectionPickView;
class UIMerchantMainView;
class UIMerchantUpgradeView;

/// The scripted player who decides between battles: which road, which card, what to buy on the way and at home. It
/// knows what the screens show, and answers with one press of a gamepad's button at a time.
class Quartermaster {
 public:
  struct Press {
    const char* button = nullptr;  // none: this screen asks for no decision
    int frames = 3;
  };

  /// Without a tank's name it takes any that the crew owns.
  explicit Quartermaster(int seed, std::string tank = {}) : _random(seed), _favourite(std::move(tank)) {}

  Press Decide(const Glance& glance);

 private:
  // On the road.
  Press ChooseRoad(const Glance& glance);
  Press Draft(const DraftingController& draft);
  Press ChooseService(UIMerchantMainView& stall);
  Press Buy(MerchantShelfView& shelf);
  Press Upgrade(UIMerchantUpgradeView& bench);
  // At home.
  Press ChooseCategory(ResearchMainView& station);
  Press Research(ResearchItemListView& list);
  Press Invest(ExpeditionTransferView& expedition);
  Press ChooseTank(TankSelectionPickView& grid);
  Press FillBasket(ModMerchantView& merchant);

  /// Heads for a button of this screen and presses it, once a visit. None after that, or when it isn't offered.
  Press Try(const Component& screen, const std::string& path);
  bool IsFirstTime(const std::string& errand) { return _done.insert(errand).second; }

  Random _random;
  std::string _favourite;
  std::set<std::string> _done;  // during this visit to a merchant, or this stay at home
  int _tank = -1;               // for the coming run
};

}  // namespace gearlock
