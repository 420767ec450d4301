/*
 * Makes decorations for the map and, except on clients, keeps an account of which object holds
 * which cell. Placing copies a prefab below a common parent and then has it take its cell, which
 * destroys the former holder. One manager exists at a time; it follows the triggers of the map
 * view to show and hide everything below it.
 */
#include "game/worldmap/decoration/WorldMapDecorationManager.h"

#include "engine/object/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/core/util/Singleton.h"
#include "game/core/util/TransformExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/session/Role.h"
#include "game/worldmap/model/HexMetrics.h"
#include "game/worldmap/view/WorldmapAssetManager.h"

namespace gearlock {

DESCRIBE(WorldMapDecorationManager) { OPERATIONS(Show, Hide, ClearDecorations); }

// Adding the component runs OnWake, which claims _instance, so the reference is set by the time it
// is returned.
Ref<WorldMapDecorationManager> WorldMapDecorationManager::Instance() {
  if (!IsInstanceAvailable()) NewObject("WorldmapDecorationManager")->Add<WorldMapDecorationManager>();
  return *_instance;
}

void WorldMapDecorationManager::Clear() {
  if (IsInstanceAvailable()) Destroy(&_instance->GetObject());
}

void WorldMapDecorationManager::OnWake() {
  // A second manager stops here, before it could subscribe to the triggers.
  if (!ClaimInstance(_instance, this)) return;
  KeepAcrossLoadsIfRoot(GetObject());
  ClearDecorations();
  VariableGetter::GetWoldMapViewEnabledTrigger()->RegisterOnRaise({this, &Self::Show});
  VariableGetter::GetWoldMapViewDisabledTrigger()->RegisterOnRaise({this, &Self::Hide});
}

// _decoParent is among the children and goes with them; InstantiateDecoration makes another when
// it finds none. A decoration that was registered but hangs under another parent only leaves the
// account.
void WorldMapDecorationManager::ClearDecorations() {
  DestroyChildren(&GetObject());
  _activeDecorations.Clear();
}

Ref<SceneObject> WorldMapDecorationManager::InstantiateDecoration(const std::string& name, const Vector3& position) {
  const Ref<SceneObject> original = WorldmapAssetManager::Load(name);
  if (!original) return {};
  if (!_decoParent) _decoParent = NewObject("DecorationParent", &GetObject());
  return Copy(original, {.parent = _decoParent, .position = position});
}

Ref<SceneObject> WorldMapDecorationManager::InstantiateDecoration(const std::string& name, Vector2Int hex) {
  return InstantiateDecoration(name, HexMetrics::HexCoord2WorldPos(hex));
}

// With an unknown name the cell still loses its former decoration and is entered with none, so it
// counts as occupied. On a client the object is made but not entered.
Ref<SceneObject> WorldMapDecorationManager::Place(const std::string& name, Vector2Int hex) {
  const Ref<SceneObject> decoration = InstantiateDecoration(name, hex);
  SetDecoration(decoration, hex);
  return decoration;
}

void WorldMapDecorationManager::SetDecoration(Ref<SceneObject> decoration, Vector2Int hex) {
  if (Role::IsClient()) return;
  // The comparison keeps a decoration alive when it is set again on a cell that it already holds.
  if (const Ref<SceneObject> former = GetDecoOnPos(hex); former && former != decoration) Destroy(former);
  if (decoration) decoration->SetName(fmt::format("{}[({}, {})]", decoration->Name(), hex.x, hex.y));
  // An empty decoration is stored as well and the key stays, which is why a cleared cell still
  // counts as occupied.
  _activeDecorations.Set(hex, decoration);
}

// One object may hold several cells, and each adds to its name: "Rock" on (1, 2) and (1, 3)
// becomes "Rock[(1, 2)][(1, 3)]". Replacing it on one cell destroys the whole object, while the
// other cells keep their entries.
void WorldMapDecorationManager::SetDecoration(Ref<SceneObject> decoration, const List<Vector2Int>& hexes) {
  for (const Vector2Int hex : hexes) SetDecoration(decoration, hex);
}

}  // namespace gearlock
