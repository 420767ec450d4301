#include "tests/game/replication/HouseRules.h"

#include "game/character/CharacterView.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/VariableGetter.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/gameplay/grab/AirborneComponent.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/items/ItemResourceView.h"
#include "game/tank/belts/ConveyorBeltSet.h"
#include "game/tank/belts/PipeAssembler.h"
#include "game/tank/cannon/ItemResourceConsumer.h"
#include "game/tank/damage/InternalDamageView.h"
#include "game/tank/portals/Portal.h"
#include "game/tank/scrap/ProjectileScrapController.h"
#include "game/tank/tiles/ConveyorChargingStation.h"
#include "game/tank/tiles/ConveyorHologramResultBox.h"
#include "game/tank/tiles/ConveyorScanStation.h"
#include "game/tank/tiles/WeightLimitTile.h"
#include "tests/game/replication/Sights.h"
#include "tests/support/Cells.h"

namespace gearlock {
namespace {

using Faults = std::set<std::string>;
using Floor = std::map<std::string, std::string>;  // what lies where, and how it looks

std::string Place(const Vector3& position) { return fmt::format("{},{}", CellOf(position).x, CellOf(position).y); }

bool IsFlying(const Component& thing) {
  const Ref<AirborneComponent> flight = thing.Find<AirborneComponent>();
  return flight && flight->IsEnabled();
}

const List<Ref<PipeAssembler>>& LaidBelts() { return GlobalConstant::instance()->conveyorBeltSetAllGrounded->Items(); }

void CheckBelts(Faults& faults, bool isHost) {
  std::set<std::string> taken, charged;
  for (const auto& station : SceneManager::FindAll<ConveyorChargingStation>())
    charged.insert(Place(station->Position()));
  for (const Ref<PipeAssembler>& belt : SceneManager::FindAll<PipeAssembler>()) {
    const std::string place = Place(belt->Position());
    if (!LaidBelts().Contains(belt)) {
      if (!belt->IsStaticConveyor() && !belt->CompGrabable()->isInteracted && !IsFlying(*belt))
        faults.insert("a belt is neither laid, held nor thrown at " + place);
      continue;
    }
    if (Distance(belt->Position(), Cell(CellOf(*belt).x, CellOf(*belt).y)) > 0.1f)
      faults.insert("a belt lies askew on " + place);
    if (!taken.insert(place).second) faults.insert("two belts lie on " + place);
    if (!belt->IsStaticConveyor() && belt->IsCharging() != charged.contains(place))
      faults.insert("a belt is wrong about being charged on " + place);
    ConnectibleObject::Line line;
    ConnectibleConnectionStatus status;
    belt->CompConnectible()->CheckSourceAndConsumerConnected(line, status);
    if (isHost && status != belt->ConnectionStatus()) faults.insert("a belt is wrong about its line on " + place);
  }
}

/// But for one that has come to an end, or faces another belt.
void CheckShots(Faults& faults) {
  for (const Ref<ItemResourceView>& shot : SceneManager::FindAll<ItemResourceView>()) {
    const Ref<PipeAssembler> belt = shot->CurrentHandler().As<PipeAssembler>();
    const auto next = belt ? GlobalConstant::instance()->conveyorBeltSetAllGrounded->GetNextConveyorFrom(belt)
                           : ConveyorSearchInfo{ConveyorSeachResultType::disconnected, {}};
    if (next.searchResult == ConveyorSeachResultType::opposite || (belt && belt->CompConnectible()->isPowerConsumer))
      continue;
    faults.insert(fmt::format("a shot hangs at {:.2f} {:.2f}", shot->Position().x, shot->Position().z));
  }
}

void CheckScrap(Faults& faults, bool isHost) {
  for (const Ref<ProjectileScrapController>& piece : SceneManager::FindAll<ProjectileScrapController>()) {
    if (!piece->compGrabable()->IsEnabled()) continue;  // stolen
    const bool isHeld = piece->compGrabable()->isInteracted, isWanted = piece->IsValidAsTarget();
    const std::string place = Place(piece->Position());
    if (piece->ScrapType() < 0) faults.insert("scrap has no colour at " + place);
    if (isHeld && isWanted) faults.insert("scrap is held, and still lies there for others");
    if (isHeld || IsFlying(*piece)) continue;
    if (isHost && !isWanted) faults.insert("scrap lies there for nobody at " + place);
    if (!ItemGridPositionManager::IsTileAccesibleByPlayer(CellOf(*piece)))
      faults.insert("scrap lies out of reach at " + place);
    if (std::abs(piece->Position().y - 0.2f) > 0.5f) faults.insert("scrap doesn't lie on the floor at " + place);
  }
}

void CheckMachines(Faults& faults, bool isHost) {
  if (const Ref<ItemResourceConsumer> cannon = SceneManager::FindFirst<ItemResourceConsumer>())
    if (cannon->Direction() != cannon->GetAimDirectionInt()) faults.insert("the cannon doesn't show its aim");
  const int holes = SceneManager::FindAll<InternalDamageView>().Count();
  if (LoadData<IntVariable>("Variable/Stage/FloorDamage_Count")->Value() != holes)
    faults.insert("holes are miscounted");
  for (const Ref<CharacterView>& hero : SceneManager::FindAll<CharacterView>())
    if (std::abs(hero->GetObject().LocalScale().x - 1) > 0.01f) faults.insert("a hero has another size");
  if (!isHost) return;
  for (const auto& box : SceneManager::FindAll<ConveyorHologramResultBox>()) {
    const Ref<ConveyorScanStation> plate = box->PairedScanStation;
    const bool isLaid =
        plate && LaidBelts().Any([&](const Ref<PipeAssembler>& belt) { return CellOf(belt) == CellOf(*plate); });
    if (isLaid != static_cast<bool>(box->Hologram())) faults.insert("a hologram doesn't show what is on its plate");
  }
  std::map<const WeightLimitTile*, std::set<std::string>> plates;
  for (const auto& tile : SceneManager::FindAll<WeightLimitTile>())
    plates[tile->ConnectedManager().Get()].insert(Place(tile->Position()));
  const int walkers = SceneManager::FindAll<CharacterView>().Count() + SceneManager::FindAll<EnemyBehaviour>().Count();
  for (const auto& [plate, cells] : plates) {
    int load = 0;
    for (const Ref<PipeAssembler>& belt : LaidBelts())
      load += !belt->IsStaticConveyor() && cells.contains(Place(belt->Position()));
    for (const auto& piece : SceneManager::FindAll<ProjectileScrapController>())
      load += piece->IsValidAsTarget() && !piece->compGrabable()->isInteracted && !IsFlying(*piece) &&
              cells.contains(Place(piece->Position()));
    const int shown = plate->GetCurrentWeightOnTile();
    if (shown < load || shown > load + walkers) faults.insert(fmt::format("a plate weighs {} as {}", load, shown));
  }
}

Floor LookAtFloor() {
  Floor floor{{"recipes and colours", Queues()}};
  for (const Ref<PipeAssembler>& belt : LaidBelts()) {
    std::string& look = floor["belt on " + Place(belt->Position())];
    for (const auto& way : belt->CompConnectible()->inwardDirections()) look += "from " + way->Name();
    for (const auto& way : belt->CompConnectible()->outwardDirections()) look += " to " + way->Name();
    look += fmt::format(", worn {}, broken {}, status {}", belt->IsWarning(), belt->IsBreak(),
                        static_cast<int>(belt->ConnectionStatus()));
  }
  floor["scrap"] = std::to_string(SceneManager::FindAll<ProjectileScrapController>().Count());
  floor["holes"] = std::to_string(SceneManager::FindAll<InternalDamageView>().Count());
  for (const Ref<Portal>& portal : *Portal::activePortals)
    floor["portal at " + Place(portal->Position())] =
        fmt::format("broken {}, warned {}", portal->IsBroken(), portal->IsWarned());
  for (const auto& box : SceneManager::FindAll<ConveyorHologramResultBox>())
    floor["hologram at " + Place(box->Position())] = box->Hologram() ? "shown" : "none";
  if (const Ref<ItemResourceConsumer> cannon = SceneManager::FindFirst<ItemResourceConsumer>())
    floor["aim"] = std::to_string(cannon->GetAimDirectionInt());
  return floor;
}

}  // namespace

void HouseRules::Check(TestSession& room, int devices) {
  Faults faults;
  const Floor hosts = room.On(0, LookAtFloor);
  for (int device = 0; device < devices; ++device) {
    Faults own;
    room.On(device, [&] {
      CheckBelts(own, device == 0);
      CheckScrap(own, device == 0);
      CheckMachines(own, device == 0);
      if (device == 0) CheckShots(own);
      Floor floor = LookAtFloor();
      for (const auto& [thing, look] : hosts)
        if (floor[thing] != look) own.insert(fmt::format("{}: {}; on the host: {}", thing, floor[thing], look));
      for (const auto& [thing, look] : floor)
        if (!hosts.contains(thing)) own.insert("not on the host: " + thing);
    });
    for (const std::string& fault : own) faults.insert(fmt::format("device {}: {}", device, fault));
  }

  constexpr int kPatience = 12;
  std::map<std::string, int> lasting;
  for (const std::string& fault : faults) {
    const int checks = lasting[fault] = _lasting[fault] + 1;
    if (checks > kPatience) _broken[fault] = checks;
  }
  _lasting = std::move(lasting);
}

std::string HouseRules::Broken() const {
  std::string text;
  for (const auto& [fault, checks] : _broken) text += fmt::format("{} ({} s)\n", fault, checks / 4);
  return text;
}

}  // namespace gearlock
