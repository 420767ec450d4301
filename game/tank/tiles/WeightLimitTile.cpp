/*
 * Joins adjacent tiles into clusters that bear one common load, and throws that load off when it
 * exceeds the limit. One tile of each cluster acts as manager: arrivals and exits on the others
 * are forwarded to it, and it alone holds the counted lists. A change in them leads to
 * UpdateVisual, which redraws the cluster, starts or stops the countdown to ejection and notifies
 * the counter panel. Clients count too but don't judge the load; they take glow and text from the
 * panel. Tiles must have joined before loads or limits are applied.
 */
#include "game/tank/tiles/WeightLimitTile.h"

#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/ui/Label.h"
#include "game/character/CharacterView.h"
#include "game/core/events/GameEvent.h"
#include "game/data/definitions/DifficultySettingExtension.h"
#include "game/data/registry/SetQueries.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/session/Role.h"
#include "game/tank/belts/PipeAssembler.h"
#include "game/tank/scrap/ProjectileScrapController.h"
#include "game/tank/tiles/WeightLimitCounter.h"
#include "game/tank/tiles/WeightTileRuntimeSet.h"

namespace gearlock {

DESCRIBE(WeightLimitTile) {
  FIELDS(weightLimit, activeWeightTileSet, weightInfoText, textDefaultColor, textOverweightColor, visuals,
         pressedParticles, _visualAnimator, _glowStrength);
  FIELDS(templateCornerOut, templateStraight, templemplateCornerIn, templateInside, resultMesh);
  REQUIRED(activeWeightTileSet);
  OPERATIONS(SetWeightLimit, Generate3DModel);
}

namespace {

constexpr float kTick = 1.0f / 3;  // seconds of one flash

// With a limit of 5, weights 3, 4 and 5 glow yellow, orange and red, and others stay dark. The
// first test keeps an empty tile dark even when its limit is 1 or 2.
Color GlowOf(int weight, int limit) {
  if (weight < 1) return Color::Black();
  if (weight == limit) return {2, 0, 0, 1};
  if (weight == limit - 1) return {1.4f, 0.6f, 0, 1};
  if (weight == limit - 2) return {1, 1, 0, 1};
  return Color::Black();
}

}  // namespace

// Clusters.

void WeightLimitTile::OnEnabled() { activeWeightTileSet->Add(this); }

void WeightLimitTile::OnDisabled() { activeWeightTileSet->Remove(this); }

void WeightLimitTile::OnStart() { StartRoutine(JoinCluster()); }

Routine WeightLimitTile::JoinCluster() {
  const auto nearby =
      activeWeightTileSet->GetNearbyWeightTile(ItemGridPositionManager::GetIntGridPositionAt(Position()));
  // The neighbours form a ring of eight in which even entries share an edge and odd ones only a
  // corner, so diagonal tiles don't join.
  for (int side = 0; side < nearby.Count(); side += 2)
    if (nearby[side]) ConnectToTile(nearby[side]);
  SetVisualBasedOnNearbyTile(nearby);
  // The wait lets the other tiles starting in this frame join first, so that resting belts are
  // counted by the final manager.
  co_await NextFrame();
  WelcomeRestingBelts();
  ConnectedManager()->UpdateVisual();
}

List<Ref<WeightLimitTile>> WeightLimitTile::Members() {
  // Works on a copy, so dropping destroyed tiles leaves the manager's list untouched. A tile that
  // hasn't joined others yields just itself.
  List<Ref<WeightLimitTile>> all = ConnectedManager()->connectedWeightTile;
  all.RemoveWhere([](const Ref<WeightLimitTile>& tile) { return !tile; });
  if (all.IsEmpty()) all.Add(this);
  return all;
}

// Makes this tile the manager of both clusters. Both member lists must be gathered before the
// loop, since Members looks them up through the manager that the loop replaces. The higher limit
// wins: 3 joined to 5 gives 5, here and, through earlier joins, across the cluster.
void WeightLimitTile::ConnectToTile(const Ref<WeightLimitTile>& target) {
  List<Ref<WeightLimitTile>> all = Members();
  for (const Ref<WeightLimitTile>& tile : target->Members()) members::AddOnce(all, tile);
  const int limit = std::max({weightLimit, target->weightLimit, 0});
  for (const Ref<WeightLimitTile>& tile : all) {
    tile->connectedManager = this;
    tile->weightLimit = limit;
  }
  connectedWeightTile = all;
  activeWeightTileSet->GroupingUpdate();
}

// Each tile is drawn as four corner pieces. Piece i looks at side 2i, the side before it and the
// diagonal between them: piece 0 reads entries 0, 6 and 7. Both sides taken gives an inner piece,
// one a straight edge, none an outer corner.
void WeightLimitTile::SetVisualBasedOnNearbyTile(const List<Ref<WeightLimitTile>>& nearby) {
  for (int i = 0; i < std::min(visuals.Count(), 4); ++i) {
    const auto has = [&](int steps) { return static_cast<bool>(nearby[(2 * i + steps) % 8]); };
    const bool ahead = has(0), beside = has(6), between = has(7);
    if (ahead && beside)
      visuals[i]->SetMesh(between ? templateInside : templemplateCornerIn);
    else
      visuals[i]->SetMesh(ahead || beside ? templateStraight : templateCornerOut);
    // A straight edge serves two directions with one mesh; when only the side ahead is taken it is
    // turned a quarter back, so piece 0 stands at -90 degrees.
    visuals[i]->GetObject().SetLocalEulerAngles({0, 90.0f * static_cast<float>(ahead && !beside ? i - 1 : i), 0});
    // Puffs stay active only on sides without a neighbour, so they come from the cluster's rim.
    if (i < pressedParticles.Count()) pressedParticles[i]->SetActive(!ahead);
  }
}

void WeightLimitTile::SetWeightLimit(int newMaxWeightLimit) {
  // Can only raise a limit: 3 applied to a cluster at 5 changes nothing.
  for (const Ref<WeightLimitTile>& tile : Members()) tile->weightLimit = std::max(tile->weightLimit, newMaxWeightLimit);
  ConnectedManager()->UpdateVisual();
}

// Counting.

int WeightLimitTile::GetCurrentWeightOnTile() const {
  // Each belt, scrap and walker weighs 1. Walkers already hit by an ejection stay listed but no
  // longer count.
  const auto walkers =
      std::count_if(_walkers.begin(), _walkers.end(), [](const Walker& walker) { return walker.isCounted; });
  return pipeOnTile.Count() + scrapOnTile.Count() + static_cast<int>(walkers);
}

template <class T>
void WeightLimitTile::Arrive(List<Ref<T>>& load, const Ref<T>& thing) {
  // A thing reported by several tiles of the cluster is counted once, and only its first report
  // puffs and redraws.
  if (!members::AddOnce(load, thing)) return;
  ParticleEffectOnEnter();
  UpdateVisual();
}

void WeightLimitTile::OnConveyorEnter(Ref<PipeAssembler> enteringConveyor) {
  ConnectedManager()->Arrive(ConnectedManager()->pipeOnTile, enteringConveyor);
}

void WeightLimitTile::OnConveyorExit(Ref<PipeAssembler> exitingConveyor) {
  if (ConnectedManager()->pipeOnTile.Remove(exitingConveyor)) ConnectedManager()->UpdateVisual();
}

void WeightLimitTile::OnScrapEnter(Ref<ProjectileScrapController> enteringScrap) {
  ConnectedManager()->Arrive(ConnectedManager()->scrapOnTile, enteringScrap);
}

void WeightLimitTile::OnScrapExit(Ref<ProjectileScrapController> exitingScrap) {
  if (ConnectedManager()->scrapOnTile.Remove(exitingScrap)) ConnectedManager()->UpdateVisual();
}

void WeightLimitTile::OnTriggerEntered(Collider& other) {
  if (other.Find<CharacterView>() || other.Find<EnemyBehaviour>()) ConnectedManager()->Touch(&other, 1);
}

void WeightLimitTile::OnTriggerLeft(Collider& other) { ConnectedManager()->Touch(&other, -1); }

// Counts how many tiles of the cluster a body touches. Stepping from one to the next goes 1, 2, 1,
// so its weight stays. An entry that falls to 0 is left for OnUpdate to remove, and a leave from
// an unlisted body does nothing.
void WeightLimitTile::Touch(const Ref<Collider>& body, int contacts) {
  const int index = _walkers.FindIndex([&](const Walker& walker) { return walker.body == body; });
  if (index >= 0) {
    _walkers[index].contacts += contacts;
  } else if (contacts > 0) {
    _walkers.Add({body, contacts});
    ParticleEffectOnEnter();
    UpdateVisual();
  }
}

bool WeightLimitTile::IsInside(const Collider& body) {
  // Half a cell plus half the body's width: a cell of 2 and a body of 1 reach 1.5 from the tile's
  // centre, on x and z alike. Height plays no part.
  const float reach = ItemGridPositionManager::CellSize() / 2 + 0.00001f + body.GetBounds().Size().x / 2;
  return Members().Any([&](const Ref<WeightLimitTile>& tile) {
    const Vector3 way = tile->Position() - body.Position();
    return std::abs(way.x) <= reach && std::abs(way.z) <= reach;
  });
}

/// Whoever is warped, thrown or killed leaves without a word.
void WeightLimitTile::OnUpdate() {
  if (ConnectedManager() != this) return;
  const auto isGone = [](const auto& thing) { return !thing || !thing->IsActiveAndEnabled(); };
  const int gone = pipeOnTile.RemoveWhere(isGone) + scrapOnTile.RemoveWhere(isGone) +
                   _walkers.RemoveWhere([&](const Walker& walker) {
                     // The test for a vanished body must come before IsInside, which dereferences
                     // it.
                     return walker.contacts <= 0 || isGone(walker.body) || !IsInside(*walker.body);
                   });
  if (gone > 0) UpdateVisual();
  ShareWithPeers();
}

// Showing the load.

void WeightLimitTile::UpdateVisual() {
  if (Role::IsClient() || IsBeingDestroyed()) return;
  const int weight = GetCurrentWeightOnTile();
  // Keeps the previous state so that the countdown starts only on crossing the limit; more load
  // arriving during it doesn't begin it again.
  const bool wasOverweight = std::exchange(isCurrentlyOverweight, weight > weightLimit);
  ShowText(isCurrentlyOverweight ? "X" : std::to_string(weightLimit - weight), isCurrentlyOverweight);
  SetGlow(GlowOf(weight, weightLimit));
  if (isCurrentlyOverweight != wasOverweight) {
    _ejecting.Stop();
    if (isCurrentlyOverweight) _ejecting = StartRoutine(WarnAndEject());
  }
  onUpdateVisual();
}

void WeightLimitTile::ShowText(const std::string& text, bool isOverweight) {
  for (const Ref<WeightLimitTile>& tile : Members()) {
    if (!tile->weightInfoText) continue;
    tile->weightInfoText->SetText(text);
    tile->weightInfoText->SetColor(isOverweight ? textOverweightColor : textDefaultColor);
  }
}

void WeightLimitTile::SetGlow(const Color& color) {
  // Clients call this every frame, so an unchanged colour returns before any renderer is touched.
  if (std::exchange(_glow, color) == color) return;
  for (const Ref<WeightLimitTile>& tile : Members())
    for (const Ref<MeshRenderer>& corner : tile->visuals)
      corner->OwnValues().SetColor("_EmissionColor", (color * _glowStrength).WithAlpha(1));
}

void WeightLimitTile::ParticleEffectOnEnter() {
  for (const Ref<WeightLimitTile>& tile : Members())
    for (const Ref<ParticleSystem>& puff : tile->pressedParticles)
      if (puff->IsActiveAndEnabled()) puff->Emit(10);
}

// The manager's link to other peers runs through the spawned panel: the host writes its glow
// there, and clients copy it back. The panel's text is the remaining room, which the tiles can
// show as it is, except that "!!!" becomes "X".
void WeightLimitTile::ShareWithPeers() {
  const Ref<WeightLimitCounter> counter = *WeightLimitCounter::Instance;
  if (!counter || !counter->IsSpawned()) return;
  if (Role::IsHost()) {
    counter->tileMatColor = _glow;
    return;
  }
  SetGlow(counter->tileMatColor);
  const bool isOverweight = counter->Text() == WeightLimitCounter::kOverloaded;
  const std::string text = isOverweight ? "X" : counter->Text();
  if (weightInfoText && weightInfoText->GetText() != text) ShowText(text, isOverweight);
}

// Overload.

/// UpdateVisual stops it as soon as the load is bearable again.
Routine WeightLimitTile::WarnAndEject() {
  // At a third of a second per flash, no extra ticks means about one second of warning, and 3
  // extra about two.
  const int ticks = 3 + DifficultySettingExtension::CurrentSetting()->WeightLimitExtraWarningTick;
  for (int tick = 0; tick < ticks; ++tick) {
    for (float time = 0; time < kTick; time += Time::Delta()) {
      const float red = time / kTick;
      SetGlow({1 + red, 1 - red, 1 - red, 1});
      co_await NextFrame();
    }
  }
  EjectAllObjectOnTile();
  for (float time = 0; time < kTick && isCurrentlyOverweight; time += Time::Delta()) {
    SetGlow({4 - 4 * time / kTick, 0, 0, 1});
    co_await NextFrame();
  }
}

// Plays the effects without touching the load, so the panel's remote call can use it on clients.
void WeightLimitTile::ShowEjection() {
  for (const Ref<WeightLimitTile>& tile : Members())
    if (tile->_visualAnimator) tile->_visualAnimator->SetTrigger("eject");
  ParticleEffectOnEnter();
  RaiseIfSet(EjectEvent());
}

void WeightLimitTile::EjectAllObjectOnTile() {
  ShowEjection();
  if (const auto counter = *WeightLimitCounter::Instance; counter && counter->IsSpawned())
    counter->RPC_ShowEjection(Position());

  // The list is emptied before the loop, because a belt that is damaged or thrown may report its
  // exit meanwhile; that call then finds nothing to remove, and the loop's own list stays intact.
  for (const Ref<PipeAssembler>& belt : std::exchange(pipeOnTile, {})) {
    if (!belt) continue;
    if (const Ref<IDamageable> damageable = belt->Find<IDamageable>())
      damageable->TryGetDamaged(1, this);
    else
      belt->GetReflected();
  }
  for (const Ref<ProjectileScrapController>& scrap : std::exchange(scrapOnTile, {}))
    if (scrap && scrap->compGrabable()) scrap->compGrabable()->TossToRandomPositon(10);
  // Walkers stay listed with their mark cleared. One who remains standing here is therefore
  // neither counted nor hit again until it has left and come back.
  for (int i = _walkers.Count() - 1; i >= 0; --i)
    if (std::exchange(_walkers[i].isCounted, false) && _walkers[i].body)
      if (const Ref<IDamageable> damageable = _walkers[i].body->Find<IDamageable>()) damageable->TryGetDamaged(1, this);
  UpdateVisual();
}

void WeightLimitTile::Generate3DModel() {
  // The corners of the top, and of each side's upper edge: north-west, north-east, south-west, south-east.
  constexpr int kNW = 0, kNE = 1, kSW = 2, kSE = 3;
  constexpr int kSides[][2] = {{kNE, kNW}, {kSE, kNE}, {kSW, kSE}, {kNW, kSW}};
  // The first two entries of each side's row name the same corners as its upper vertices, so the
  // texture runs on from the top over the edge.
  constexpr int kTexture[][4] = {
      {kNW, kNE, kSW, kSE}, {kNE, kNW, kSE, kSW}, {kSE, kNE, kSW, kNW}, {kSW, kSE, kNW, kNE}, {kNW, kSW, kNE, kSE}};
  const auto corner = [](int which, float half, float y) {
    return Vector3(which % 2 ? half : -half, y, which / 2 ? -half : half);
  };
  std::vector<Vector3> vertices;
  // The top and four sides have four vertices each, 20 in all. Sharing them between faces would
  // make RecalculateNormals round off the edges. The sides widen slightly, from 0.75 at the top to
  // 0.765 at the bottom.
  for (int which : {kNW, kNE, kSW, kSE}) vertices.push_back(corner(which, 0.75f, 1));
  for (const auto& [left, right] : kSides)
    vertices.insert(vertices.end(), {corner(left, 0.75f, 1), corner(right, 0.75f, 1), corner(left, 0.765f, -1),
                                     corner(right, 0.765f, -1)});
  std::vector<int> triangles;
  for (int first = 0; first < 20; first += 4)
    triangles.insert(triangles.end(), {first, first + 1, first + 2, first + 2, first + 1, first + 3});

  // The four meshes have the same shape but each shows a quarter of the texture: mesh 0 starts at
  // (0, 1), and the south-east corner of mesh 3 ends at (1, 0).
  for (int i = 0; i < std::min(resultMesh.Count(), 4); ++i) {
    if (!resultMesh[i]) continue;
    std::vector<Vector2> coordinates;
    for (const auto& quad : kTexture)
      for (int which : quad) coordinates.emplace_back(0.5f * (i % 2 + which % 2), 1 - 0.5f * (i / 2 + which / 2));
    resultMesh[i]->Clear();
    resultMesh[i]->SetVertices(vertices);
    resultMesh[i]->SetTextureCoordinates(coordinates);
    resultMesh[i]->SetTriangles(triangles);
    resultMesh[i]->RecalculateNormals();
  }
}

DESCRIBE(WeightLimitSetter) {
  FIELDS(limit, activeWeightTileSet);
  REQUIRED(activeWeightTileSet);
}

// Applies its limit once to the whole cluster under it, then removes its object, even if no tile
// was found.
Routine WeightLimitSetter::Apply() {
  co_await NextFrame();  // the tiles have joined by then
  if (const auto tile = activeWeightTileSet->GetWeightTileOnPosition(Position())) tile->SetWeightLimit(limit);
  Destroy(&GetObject());
}

}  // namespace gearlock
