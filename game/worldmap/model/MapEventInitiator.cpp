/*
 * Copies the host's map events to the clients. The host sorts the children of the map's event
 * parent into five lists and broadcasts each under its code; a client decodes them and spawns what
 * it hasn't spawned yet. The text of a position is the key throughout: it marks entries as done,
 * ties a drop to its tank and lets later actions find their object. SpawnMapEvent has to run once
 * with the map view present before incoming lists spawn by themselves.
 */
#include "game/worldmap/model/MapEventInitiator.h"

#include "engine/data/Binary.h"
#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "engine/object/Log.h"
#include "engine/render/SpriteRenderer.h"
#include "game/battle/view/TankController.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/core/util/Singleton.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"
#include "game/worldmap/events/WorldMapEnemyEventView.h"
#include "game/worldmap/events/WorldMapEventView.h"
#include "game/worldmap/events/WorldMapGiftController.h"
#include "game/worldmap/events/WorldMapNPCEventView.h"
#include "game/worldmap/view/WorldMapView.h"

namespace gearlock {

DESCRIBE(MapEventInitiator) { FIELDS(_tankScale); }

static constexpr int kMostEntries = 1024;  // far more than any mission has

static std::string TextOf(const Vector3& point) {
  return ExactText(point.x) + "#" + ExactText(point.y) + "#" + ExactText(point.z);
}

static std::optional<Vector3> PointOf(std::string_view text) {
  constexpr float kFurthest = 1e5f;
  const std::vector<std::string> parts = Split(text, "#");
  if (parts.size() != 3) return std::nullopt;
  Vector3 point;
  for (int axis = 0; axis < 3; ++axis) {
    const std::optional<float> value = ParseFloat(parts[axis]);
    // Written as a negated "less than" so that NaN, for which every comparison is false, is
    // refused along with far-off values.
    if (!value || !(std::abs(*value) < kFurthest)) return std::nullopt;
    point[axis] = *value;
  }
  return point;
}

static Ref<SceneObject> Template(std::string_view path) { return AssetStore::Load<SceneObject>(path); }

void MapEventInitiator::OnWake() {
  // The object outlives scene loads, and its lists with it, which is why a new map needs
  // ClearDataList.
  if (ClaimInstance(Instance, this)) SceneManager::KeepAcrossLoads(GetObject());
}

void MapEventInitiator::ClearDataList() {
  for (List<EventTankData>& list : _lists) list.Clear();
  // Otherwise an entry of the new map would be skipped if the old map had one at the same
  // position.
  _spawned.Clear();
}

// The host

void MapEventInitiator::SerializeEventData_() {
  const Ref<WorldMapView> view = SceneManager::FindFirst<WorldMapView>(true);
  if (!Role::IsHost() || !view) return;
  ClearDataList();
  for (const Ref<SceneObject>& event : view->EventsParent()->Children()) Collect(*event);
  // Empty lists are sent as well, so that they replace what a client still holds.
  for (int code = kTanks; code <= kDrops; ++code)
    Matchmaker::Instance->BroadcastNetworkMapEventData(SerializeEventData(EventList(code)), code);
}

void MapEventInitiator::Collect(SceneObject& event) {
  const Ref<WorldMapEventView> view = event.Find<WorldMapEventView>();
  // Events that are used up stay out, and so does a child without an event view.
  if (!view || view->Model()->HasExecuted()) return;
  const std::string position = TextOf(event.Position());
  const auto add = [&](Code code, std::string name) {
    EventList(code).Add({position, TextOf(event.LocalScale()), std::move(name)});
  };

  if (const auto enemy = view.As<WorldMapEnemyEventView>()) {
    // SpawnTank takes this apart again: the id before the "#", the difficulty after it.
    add(kTanks, FormatPattern("{0}#{1}", enemy->Enemy()->EnemyId(), enemy->Enemy()->DifficultyAddition()));
    // A drop's position holds two points, "drop|tank". The second lets the client find the tank
    // that the drop belongs to, and it has to be the same text as in the tank's own entry.
    for (const Ref<AtlasPicker>& drop : enemy->Drops())
      EventList(kDrops).Add(
          {TextOf(drop->Position()) + "|" + position, TextOf(drop->GetObject().WorldScale()), drop->AssetName()});
  } else if (const auto npc = view.As<WorldMapNPCEventView>()) {
    add(kNPCs, FormatPattern("{0}#{1}", npc->PortraitName(), npc->IsUnknown()));
  } else if (view.As<WorldMapCoinView>()) {
    add(kCoins, "coin");
  } else if (view.As<WorldMapGiftView>()) {
    add(kRelics, "relic");
  }
}

std::vector<uint8_t> MapEventInitiator::SerializeEventData(const List<EventTankData>& list) {
  BinaryWriter writer;
  writer.WriteInt32(list.Count());
  // The order position, scale, name is the format; DeserializeEventData reads the texts back in
  // the same order.
  for (const EventTankData& entry : list)
    for (const std::string* text : {&entry.position, &entry.scale, &entry.name}) writer.WriteUtf16CountedText(*text);
  return writer.Take();
}

// Clients

void MapEventInitiator::DeserializeEventData(std::span<const uint8_t> data, int code) {
  List<EventTankData>& list = EventList(code);
  list.Clear();
  try {
    BinaryReader reader(data);
    // A negative count reads nothing, and one above the limit reads only the first 1024 entries.
    // The braces below guarantee that the three texts are read from left to right.
    for (int count = std::min(reader.ReadInt32(), kMostEntries); count > 0; --count)
      list.Add({reader.ReadUtf16CountedText(), reader.ReadUtf16CountedText(), reader.ReadUtf16CountedText()});
  } catch (const BinaryError& error) {
    // Entries read before the error are thrown away too, so a list is never half filled.
    list.Clear();
    Logger::Log(std::string("Error deserializing event data: ") + error.what());
  }
  // Before the first spawn pass the list just waits here.
  if (_eventsParent) SpawnMapEvent();
}

void MapEventInitiator::SpawnMapEvent() {
  const Ref<WorldMapView> view = SceneManager::FindFirst<WorldMapView>(true);
  if (!Role::IsClient() || !view) return;
  _eventsParent = view->EventsParent();
  // Tanks have the lowest code and drops the highest, so a tank from the same pass is already
  // there when its drops look for it.
  for (int code = kTanks; code <= kDrops; ++code) {
    // The list is emptied first and its old content walked through, so entries that must wait can
    // be added back without disturbing the loop.
    for (const EventTankData& entry : std::exchange(EventList(code), {})) {
      // One set serves all five lists: of several entries with the same position text, only the
      // first is put up.
      if (_spawned.Contains(entry.position)) continue;
      if (Spawn(code, entry))
        _spawned.Add(entry.position);
      else
        EventList(code).Add(entry);
    }
  }
}

bool MapEventInitiator::Spawn(int code, const EventTankData& entry) {
  if (code == kDrops) return SpawnDrop(entry);
  const std::optional<Vector3> position = PointOf(entry.position);
  // True means that the entry is done with, not that something was put up. False would bring an
  // unreadable entry back on each pass.
  if (!position) return true;
  if (code == kTanks) SpawnTank(*position, entry.name);
  if (code == kCoins) Place(Template("World/Prefab_World_Coin_Event"), *position);
  if (code == kRelics) Place(Template("World/Prefab_World_Relic_Event"), *position);
  if (code == kNPCs) SpawnNPC(*position, entry.name);
  return true;
}

// A missing original gives null instead of a copy; SpawnTank relies on this when a prefab can't be
// had.
Ref<SceneObject> MapEventInitiator::Place(const Ref<SceneObject>& original, const Vector3& position) const {
  return original ? Copy(original, {.parent = _eventsParent, .position = position}) : nullptr;
}

void MapEventInitiator::SpawnTank(const Vector3& position, const std::string& name) {
  const std::vector<std::string> parts = Split(name, "#");
  const Ref<TankVariable> definition = TankVariable::Get(parts.front());
  const Ref<SceneObject> tank = definition ? Place(definition->LoadPrefab(), position) : nullptr;
  if (!tank) return;
  const int hardLevel = ReadInt(parts.back());
  // TankAt knows tanks by this prefix, so without it neither drops nor CheckTankDestroyed would
  // find the copy.
  tank->SetName("Tank " + definition->GetID());
  tank->SetLocalScale(_tankScale * (hardLevel > 0 ? 1.3f : 1));
  if (hardLevel < 1) return;
  const List<Ref<SceneObject>>& auras = GlobalConstant::instance()->HardEnemyAura;
  // Levels start at 1 and the last aura serves all higher ones: with three auras, level 1 takes
  // index 0 and level 5 takes index 2.
  if (!auras.IsEmpty()) Copy(auras[std::min(hardLevel, auras.Count()) - 1], {.parent = tank});
  // Runs after the aura is attached, so sprites in the aura are tinted too. Each sprite keeps its
  // own alpha.
  for (const Ref<SpriteRenderer>& sprite : tank->FindAllBelow<SpriteRenderer>(true))
    sprite->SetColor(TankController::HardTint().WithAlpha(sprite->GetColor().a));
}

void MapEventInitiator::SpawnNPC(const Vector3& position, const std::string& name) {
  const std::vector<std::string> parts = Split(name, "#");
  // Only x and z come from the entry; the copy stands at height 0.
  Place(Template("World/Prefab_World_NPC_Event"), {position.x, 0, position.z})
      ->Find<WorldMapNPCEventView>()
      ->ShowPortrait(parts.front(), parts.back() == "True");
}

bool MapEventInitiator::SpawnDrop(const EventTankData& entry) {
  const std::vector<std::string> parts = Split(entry.position, "|");
  const std::optional<Vector3> position = PointOf(parts.front()), tankPosition = PointOf(parts.back());
  if (!position || !tankPosition) return true;
  const Ref<SceneObject> tank = TankAt(*tankPosition);
  // The list of tanks may not have arrived yet. SpawnMapEvent then keeps the drop for its next
  // pass.
  if (!tank) return false;
  const Ref<SceneObject> drop = Place(Template("Drop/Drop"), *position);
  drop->Find<AtlasPicker>()->ChangeSprite(entry.name);
  // The host sent the scale in world terms, so it is set before the drop goes below the tank,
  // which has a scale of its own. An unreadable scale leaves the prefab's.
  if (const std::optional<Vector3> scale = PointOf(entry.scale)) drop->SetLocalScale(*scale);
  drop->SetParent(tank);
  return true;
}

List<Ref<SceneObject>> MapEventInitiator::EventsAt(const Vector3& position) const {
  List<Ref<SceneObject>> events = _eventsParent ? _eventsParent->Children() : List<Ref<SceneObject>>();
  // All three coordinates must match, with no search radius.
  events.RemoveWhere([&](const Ref<SceneObject>& event) { return event->Position() != position; });
  return events;
}

Ref<SceneObject> MapEventInitiator::TankAt(const Vector3& position) const {
  // Its own flag: the host is back from a battle while this map is still hidden.
  for (const Ref<SceneObject>& event : EventsAt(position))
    if (event->Name().starts_with("Tank ") && event->IsActiveSelf()) return event;
  return {};
}

void MapEventInitiator::SetActionAnimator(Vector3 position, const std::string& action) {
  for (const Ref<SceneObject>& event : EventsAt(position)) {
    // Several events can share a position, so the action and the kind of view both have to fit.
    if (const auto npc = event->Find<WorldMapNPCEventView>(); npc && action == "npc") npc->SetExecute(true, {});
    if (const auto coin = event->Find<WorldMapCoinView>(); coin && action == "coin")
      coin->SetActionAnimator(GlobalConstant::instance()->CoinBonusForAngryTank);
    if (const auto gift = event->Find<WorldMapGiftView>(); gift && action == "gift") gift->SetActionAnimator();
  }
}

void MapEventInitiator::CheckTankDestroyed(Vector3 position) {
  // Its remains come with the decorations.
  if (const Ref<SceneObject> tank = TankAt(position)) tank->SetActive(false);
}

void MapEventInitiator::SetGiftData(Vector3 position) {
  for (const Ref<SceneObject>& event : EventsAt(position))
    if (const auto gift = event->Find<WorldMapGiftController>()) gift->SetGiftFromRPC();
}

}  // namespace gearlock
