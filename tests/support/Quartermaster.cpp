/*
 * Decides which button a scripted player presses next in shops, drafts, the menus at home and on
 * the world map. Decide looks for the screen that takes input and hands over to the method for it,
 * which compares what is on offer by WorthOf and Best and returns one press towards the choice,
 * through HeadFor where controls have to be crossed. The way is worked out anew at each call, so a
 * choice takes several calls until the confirming press. What has to last between calls is in
 * _done and _tank, which are reset on the road. A press without a button means that there is
 * nothing to do here.
 */
#include "tests/support/Quartermaster.h"

#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/CutsceneExtension.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/ItemResDataBankVar.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameExpedition.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/mainmenu/expedition/ExpeditionViews.h"
#include "game/mainmenu/merchant/MerchantRemovalViews.h"
#include "game/mainmenu/merchant/MerchantShelfViews.h"
#include "game/mainmenu/merchant/UIMerchantMainController.h"
#include "game/mainmenu/merchant/UIMerchantMainView.h"
#include "game/mainmenu/merchant/UIMerchantUpgradeView.h"
#include "game/mainmenu/research/ResearchItemListView.h"
#include "game/mainmenu/research/ResearchViews.h"
#include "game/mainmenu/tanks/LoadoutViews.h"
#include "game/mainmenu/tanks/ModMerchantController.h"
#include "game/mainmenu/tanks/RelicBasket.h"
#include "game/mainmenu/tanks/TankSelectionInfoView.h"
#include "game/mainmenu/tanks/TankSelectionPickView.h"
#include "game/mainmenu/title/MainMenuView.h"
#include "game/modifier/ModifierData.h"
#include "game/rewards/drafting/ModifierDraftingController.h"
#include "game/rewards/drafting/ProjectileDraftingController.h"
#include "game/worldmap/input/WorldMapInputDirectionView.h"
#include "game/worldmap/model/HexMetrics.h"
#include "game/worldmap/model/WorldMapCellModel.h"
#include "game/worldmap/model/WorldMapEventModel.h"
#include "game/worldmap/options/WorldMapMechanicOptionController.h"
#include "game/worldmap/view/WorldMapController.h"

namespace gearlock {

namespace {

using Press = Quartermaster::Press;

constexpr Press kConfirm{"a"}, kBack{"b"};
constexpr int kSavedForRelics = 120;  // of the stock, which research leaves alone

int Purse() { return MoneyRegulator().Current(); }
int Stock() { return MoneyRegulator().GetStockedMoney(); }
const List<Ref<ItemResourceData>>& Shots() { return VariableGetter::GetCurrentCurrentProjectileBank()->Value(); }

float HealthShare() {
  return static_cast<float>(TankData::GetTankHealth(false)->Value()) / TankData::GetTankMaxHealth(false)->Value();
}

/// The screen of that kind, while it takes input.
template <class Screen>
Ref<Screen> Open(const List<Ref<MenuScreen>>& screens) {
  for (const Ref<MenuScreen>& screen : screens)
    if (screen.As<Screen>() && screen->TakesInput()) return screen.As<Screen>();
  return {};
}

Ref<Selectable> Selected() {
  const Ref<EventSystem> events = EventSystem::Current();
  return events && events->Selected() ? events->Selected()->Find<Selectable>() : nullptr;
}

/// The first press of the shortest way to a control, or the one that uses it. None when no way leads there.
Press HeadFor(const Ref<Selectable>& goal) {
  // A control that has been reached, and the press with which the way to it began.
  struct Way {
    Ref<Selectable> end;
    const char* first;
  };
  if (!Selected()) return {};
  List<Way> ways{{Selected(), nullptr}};
  // A breadth-first search: the list grows while it is walked, and each control is added once, by
  // its shortest way. If the goal lies to the right of the control below, that control is added
  // with "dpdown" and the goal inherits it. The next call starts one lower and finds "dpright",
  // the one after that confirms. The entry is copied, since adding may move the list.
  for (int i = 0; i < ways.Count(); ++i) {
    const auto [from, first] = ways[i];
    if (from == goal) return first ? Press{first} : kConfirm;
    for (const Way& step : {Way{from->FindSelectableOnDown(), "dpdown"}, Way{from->FindSelectableOnRight(), "dpright"},
                            Way{from->FindSelectableOnUp(), "dpup"}, Way{from->FindSelectableOnLeft(), "dpleft"}})
      if (step.end && !ways.Any([&](const Way& known) { return known.end == step.end; }))
        ways.Add({step.end, first ? first : step.first});
  }
  return {};
}

/// The index of what is worth most; -1 when nothing is worth anything.
template <class T, class Worth>
int Best(const List<T>& things, Worth worth) {
  // Only a worth above zero can win, so callers give 0 to what must not be taken. Among equals the
  // first stays.
  int best = -1;
  float most = 0;
  for (int i = 0; i < things.Count(); ++i) {
    const float each = worth(things[i]);
    if (each <= most) continue;
    best = i;
    most = each;
  }
  return best;
}

// Damage 6 and durability 4 make 6 + 2 = 8.
float WorthOf(const Ref<ItemResourceData>& projectile) {
  const ItemResourceInstanceData shot(projectile);
  return shot.CurrentDamage() + 0.5f * shot.CurrentDurability();
}

/// What makes shots stronger or the tank tougher comes before what helps with the chores.
float WorthOf(const Ref<ModifierData>& relic) {
  static const List<std::string> liked{"Kindling", "Permafrost", "LiveWire", "ThornCoat", "Rivets",   "Plating",
                                       "PatchKit", "HotCocoa",   "Underdog", "Metronome", "PowerBuff"};
  // A liked relic of tier 1 is worth 5, as much as another of tier 4. The 1 keeps tier 0 above
  // zero, so that Best can still choose it.
  return 1 + relic->Tier() + (liked.Contains(relic->ID()) ? 3 : 0);
}

float WorthOf(const Shared<WorldMapEventModel>& event) {
  if (!event || event->HasExecuted()) return 0;
  // A fight costs more the weaker the tank is: -1.6 at full health and -3.6 at half, or -5.4 at
  // half when its difficulty is raised. A mechanic rises from 1 to 2.5 over the same range.
  if (const auto enemy = event.As<WorldMapEnemyEventModel>())
    return (HealthShare() - 1.4f) * (enemy->DifficultyAddition() > 0 ? 6 : 4);
  return event.As<WorldMapMechanicEventModel>() ? 1 + 3 * (1 - HealthShare()) : 1;
}

/// Of the best road that begins with this step, as far as the map is drawn.
float WorthOfRoad(const WorldMapModel& map, const Vector3Int& from, WorldDirection way) {
  WorldMapPathFinder::Directions ways{way};
  for (const WorldDirection other : {WorldDirection::East, WorldDirection::NorthEast, WorldDirection::SouthEast})
    if (other != way) ways.Add(other);
  const PathResult path = WorldMapPathFinder().PathMovement(map, from, ways);
  // A road that leads nowhere adds nothing, and this ends the recursion.
  if (!path.Events && path.Paths.IsEmpty()) return 0;
  const HexCoordinates stop = path.Events ? path.Events->Coordinates() : path.Paths.Last()->Coordinate;
  // Empty until the first branch is known. Starting from 0 instead would hide that all branches
  // are bad, as a fight has a negative worth.
  std::optional<float> rest;
  // Behind an event the road is followed to the east only, otherwise along each branch, of which
  // the best counts. At full health a fight followed by a choice between another fight and an
  // unused mechanic gives -1.6 + 1 = -0.6.
  for (const WorldDirection next :
       path.Events ? WorldMapPathFinder::Directions{WorldDirection::East} : path.BranchDirection) {
    const float worth = WorthOfRoad(map, {stop.x, stop.Y(), stop.z}, next);
    rest = std::max(rest.value_or(worth), worth);
  }
  return WorthOf(path.Events) + rest.value_or(0);
}

}  // namespace

// The order of the questions is that of precedence. Shops and the mechanic stand before the test
// for a cutscene, which would otherwise keep the player from using them; drafts and the menus at
// home wait until it is over.
Press Quartermaster::Decide(const Glance& glance) {
  const List<Ref<MenuScreen>> screens = glance.All<MenuScreen>();
  if (const auto stall = Open<UIMerchantMainView>(screens)) return ChooseService(*stall);
  if (const auto shelf = Open<MerchantShelfView>(screens)) return Buy(*shelf);
  if (const auto bench = Open<UIMerchantUpgradeView>(screens)) return Upgrade(*bench);
  if (Open<UIMerchantRemoveCurseView>(screens)) return IsFirstTime("curse") ? kConfirm : kBack;
  if (const auto mechanic = glance.First<WorldMapMechanicOptionController>())
    return HeadFor(mechanic->GetObject()
                       .FindChild(HealthShare() < 0.85f ? "Choices/Repair" : "Choices/Upgrade")
                       ->Find<Selectable>());
  if (CutsceneExtension::IsCutscenePlaying()) return {};  // merchants and mechanics do their work within one
  for (const Ref<DraftingController>& draft : glance.All<DraftingController>())
    if (const Press press = Draft(*draft); press.button) return press;

  if (const auto list = Open<ResearchItemListView>(screens)) return Research(*list);
  if (const auto expedition = Open<ExpeditionTransferView>(screens)) return Invest(*expedition);
  if (Open<ExpeditionProgressView>(screens)) return SaveGameExpedition::Get()->GetProgress() == 1 ? kConfirm : kBack;
  if (const auto station = Open<ResearchMainView>(screens)) return ChooseCategory(*station);
  if (const auto merchant = Open<ModMerchantView>(screens)) return FillBasket(*merchant);
  if (const auto grid = Open<TankSelectionPickView>(screens)) return ChooseTank(*grid);
  if (const auto tank = Open<TankSelectionInfoView>(screens))
    return tank->Model()->BuyModUnlocked && IsFirstTime("basket") ? Press{"y"} : kConfirm;
  if (const auto menu = Open<MainMenuView>(screens)) return Try(*menu, "Buttons/Research");

  const Ref<UIMerchantMainController> shop = UIMerchantMainController::Instance;
  // Reached only when no screen above has answered. Away from the main menu and with the shop
  // closed, the visit is over, so the next shop or return home starts with a clean list and a new
  // choice of tank.
  if (SceneManager::ActiveName() != "MainMenuScene" && !(shop && shop->IsOpen())) {
    _done.clear();
    _tank = -1;
  }
  return ChooseRoad(glance);
}

Press Quartermaster::Try(const Component& screen, const std::string& path) {
  const Ref<Button> button = screen.GetObject().FindChild(path)->Find<Button>();
  if (_done.contains(path) || !button->IsActiveAndEnabled() || !button->IsInteractable()) return {};
  // Counted as done only when the button is already selected, because HeadFor then returns the
  // confirming press. Marking it on the way there would make the next call give up before it was
  // used.
  if (button == Selected()) _done.insert(path);
  return HeadFor(button);
}

// On the road.

/// The more battered the tank, the more it avoids fights; between roads that are much alike, chance decides.
Press Quartermaster::ChooseRoad(const Glance& glance) {
  const Ref<WorldMapController> journey = WorldMapController::Instance;
  if (!journey || !journey->IsActiveAndEnabled() || !journey->IsWaitingForDirection()) return {};
  List<Ref<WorldMapInputDirectionView>> arrows = glance.All<WorldMapInputDirectionView>();
  arrows.RemoveWhere([](const auto& arrow) { return !arrow->IsPathExist || !arrow->IsActive(); });
  if (arrows.IsEmpty()) return {};
  const WorldMapModel map;
  // The 100 lifts roads full of fights above zero, since Best would otherwise return -1 and the
  // index below would fail. The random part lets roads worth -1.6 and -1.2 win in turn, but not
  // ones that differ by more than 1.
  const int best = Best(arrows, [&](const auto& arrow) {
    return 100 + WorthOfRoad(map, map.GetTankCellPosition(), arrow->Direction()) + _random.Range(0.0f, 1.0f);
  });
  // Directions 1, 2 and 3 stand for up, right and down in this list.
  return {List<const char*>{"dpup", "dpright", "dpdown"}[static_cast<int>(arrows[best]->Direction()) - 1], 40};
}

Press Quartermaster::Draft(const DraftingController& draft) {
  const List<Ref<DraftingView>>& cards = draft.Cards();
  const int selected = cards.FindIndex([](const Ref<DraftingView>& card) { return card && card->IsSelected(); });
  // Without a selected card there is no place to count from; Decide then asks the next draft.
  if (selected < 0) return {};
  const int best = Best(cards, [](const Ref<DraftingView>& card) {
    if (card->Picked() || !card->IsActiveAndEnabled()) return 0.0f;
    if (const auto shot = card->Model().As<ProjectileDraftingModel>()) return WorthOf(shot->ProjectileData);
    return WorthOf(card->Model().As<ModifierDraftingModel>()->ModifierData);
  });
  if (best < 0) return {};
  // Moves one card at a time. From card 0 to card 2 takes two calls with "dpdown", and a third
  // confirms.
  return best == selected ? kConfirm : Press{best > selected ? "dpdown" : "dpup"};
}

Press Quartermaster::ChooseService(UIMerchantMainView& stall) {
  if (IsFirstTime("greeting")) return {"leftshoulder", 45};  // what is pressed at once is still meant for that
  const bool canLiftACurse =
      !UIMerchantRemoveCurseModel::BadModifiers().IsEmpty() && UIMerchantRemoveCurseModel().Price <= Purse();
  // The first service that is wanted and still to be visited wins, so the order is the priority:
  // repairs have the first claim on the purse. The conditions are worked out at each call and thus
  // follow what has been spent.
  const List<std::pair<std::string, bool>> services{
      {"Heal", HealthShare() < 0.55f && Purse() >= GlobalConstant::instance()->HealPrice},
      {"FreeHeal", HealthShare() < 1},
      {"RandomUpgrade", UIMerchantMainModel::HasUpgradeableProjectile()},
      {"Upgrade", true},
      {"Relic", true},
      {"Buy", true},
      {"RemoveCurse", canLiftACurse}};
  for (const auto& [service, isWanted] : services)
    if (const Press press = isWanted ? Try(stall, "Services/" + service) : Press(); press.button) return press;
  return kBack;
}

/// Any relic, and a shot that is better than most of the crew's.
Press Quartermaster::Buy(MerchantShelfView& shelf) {
  // The average worth of the crew's shots. With shots of 6, 8 and 10 it is 8, so one on sale has
  // to be worth more than 8.5 to count at all.
  float usual = 0;
  for (const Ref<ItemResourceData>& shot : Shots()) usual += WorthOf(shot) / Shots().Count();
  const int best = Best(shelf.Model()->ItemOnSell, [&](const Shared<MerchantOffer>& offer) {
    if (!offer->IsOnSale() || offer->FinalPrice > Purse()) return 0.0f;
    if (const auto shot = offer.As<MerchantItemData>()) return WorthOf(shot->ProjectileData) - usual - 0.5f;
    return WorthOf(offer.As<MerchantRelicData>()->Relic);
  });
  // The index found among the offers is used for the views, so both lists must have the same order
  // and length.
  return best < 0 ? kBack : HeadFor(shelf.GetObject().FindAllBelow<MerchantOfferView>()[best]->GetButton());
}

Press Quartermaster::Upgrade(UIMerchantUpgradeView& bench) {
  const auto isInReach = [](const MerchantUpradeData& slot) { return slot.UpradeInto() && slot.Price <= Purse(); };
  if (!bench.Model()->ItemOnSell.Any(isInReach)) return kBack;
  // Moves on until the selected slot can be paid for. The test above has made sure that there is
  // one.
  return isInReach(bench.Selected()) ? kConfirm : Press{"dpright"};
}

// At home.

Press Quartermaster::ChooseCategory(ResearchMainView& station) {
  // Each category is entered once in a visit, and shots come first while the stock is still full.
  for (const char* category : {"Shots", "Relics", "Machines", "Expedition"})
    if (const Press press = Try(station, "Front/" + std::string(category)); press.button) return press;
  return kBack;
}

Press Quartermaster::Research(ResearchItemListView& list) {
  // Takes the first card in the list that can be paid for, not the best. With 300 in stock it may
  // cost up to 180. Once unlocked it is passed over, and the next call looks at the others.
  for (const Ref<ResearchItemView>& card : list.GetObject().FindAllBelow<ResearchItemView>())
    if (!card->Model()->Unlocked() && card->Model()->Price() <= Stock() - kSavedForRelics)
      return HeadFor(card->GetButton());
  return kBack;
}

/// A hundred coins, when research has left plenty.
Press Quartermaster::Invest(ExpeditionTransferView& expedition) {
  // Asked first, so that the press after "dpup" confirms the sum and does not raise it again. The
  // stock must hold at least 220 to begin.
  if (expedition.Model()->CurrentInvestedMoney > 0) return kConfirm;
  if (!ExpeditionTransferModel::HasPartsToFind()) return kBack;
  return Stock() >= 100 + kSavedForRelics ? Press{"dpup"} : kBack;
}

Press Quartermaster::ChooseTank(TankSelectionPickView& grid) {
  const TankSelectionModel& tanks = *grid.Model();
  // The choice is kept in _tank until it is reset. A new draw at each call would send the cursor
  // to and fro without ever confirming.
  if (_tank < 0)
    _tank = tanks.TankOptions.FindIndex(
        [&](const TankSelectionData& tank) { return tank.Discovered && tank.TankID == _favourite; });
  if (_tank < 0)
    _tank =
        _random.Range(0, static_cast<int>(std::ranges::count(tanks.TankOptions, true, &TankSelectionData::Discovered)));
  return tanks.CurrentTankIdx == _tank ? kConfirm : Press{tanks.CurrentTankIdx < _tank ? "dpdown" : "dpup"};
}

Press Quartermaster::FillBasket(ModMerchantView& merchant) {
  const List<Ref<TankSelectionItemView>> cells = merchant.GetObject().FindAllBelow<TankSelectionItemView>();
  // Relics already in the basket are worth 0, so each call goes on to the next and finally leaves.
  // Taking off 1 leaves out a relic of tier 0 that is not among the liked ones.
  const int best = Best(cells, [](const Ref<TankSelectionItemView>& cell) {
    const auto offer = cell->Model().As<TankSelectionMerchantItemModel>();
    return offer && !offer->Selected() && offer->Selectable() ? WorthOf(offer->Modifier) - 1 : 0;
  });
  return best < 0 ? kBack : HeadFor(cells[best]->FindBelow<Button>());
}

}  // namespace gearlock
