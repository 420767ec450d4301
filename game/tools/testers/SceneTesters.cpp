/*
 * Components that try out moving cameras and lights, mass copies, a material's colour, enable and
 * disable notices, a change to tank prefabs and the entry to the world map. The two that move
 * start a routine in OnStart, which awaits one tween after another and has no end of its own. The
 * rest work once at the start, at an engine callback or when their operation is called. They share
 * no state, and the DebugLines are optional: without them the same work goes on undrawn.
 */
#include "engine/render/DebugLines.h"
#include "engine/render/Material.h"
#include "game/core/events/GameEvent.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/core/util/RandomItem.h"
#include "game/core/util/TransformExtension.h"
#include "game/data/registry/GameObjectVariable.h"
#include "game/presentation/effects/SpriteRecolor.h"
#include "game/worldmap/model/WorldMapExtension.h"

namespace gearlock {

// Components that try cameras, lights and pictures. Those with something to show draw into DebugLines beside them.

/// Goes round a path for ever.
class CameraMovementTest : public Component {
  ENGINE_CLASS(CameraMovementTest, Component)

  void OnStart() override {
    // The path holds offsets from this place, so it has to be noted before the lines and the
    // routine use it.
    initialPosition = Position();
    // An empty path must stop here, as Move would index an empty list and then take a remainder by
    // 0.
    if (movePath.IsEmpty()) return;
    if (const Ref<DebugLines> gizmo = Find<DebugLines>())
      for (int i = 0; i < movePath.Count(); ++i)
        gizmo->lines.Add({initialPosition + movePath[i], initialPosition + movePath[(i + 1) % movePath.Count()]});
    StartRoutine(Move());
  }

  Routine Move() {
    // Awaiting the tween keeps the legs apart; without it the loop would never give control back.
    // Each leg takes `moveTime` whatever its length, so longer legs go faster. The first one leads
    // from the starting place to point 0.
    for (int currentTarget = 0;; currentTarget = (currentTarget + 1) % movePath.Count())
      co_await Tween::Position(this, initialPosition + movePath[currentTarget], moveTime).SetEase(Ease::InOutSine);
  }

  float moveTime = 1;
  List<Vector3> movePath;  // from where it starts

  Vector3 initialPosition;
};

DESCRIBE(CameraMovementTest) { FIELDS(moveTime, movePath); }

/// Turns through the four corners of a range of angles, for ever.
class LightDirectionTesting : public Component {
  ENGINE_CLASS(LightDirectionTesting, Component)

  void OnStart() override { StartRoutine(Sweep()); }

  Routine Sweep() {
    for (int step = 0;; step = (step + 1) % 4) {
      // With x from 20 to 60 and a y limit of 30, the steps go to (20, 30), (20, -30), (60, 30)
      // and (60, -30). Two of the four moves therefore change both angles at once.
      const Vector3 angles(step < 2 ? minXMovement : maxXMovement, step % 2 == 0 ? maxYMovement : -maxYMovement, 0);
      co_await Tween::LocalRotation(this, angles, time).SetEase(Ease::InOutSine);
    }
  }

  // The y range is symmetric around 0, so it needs no minimum.
  float maxXMovement = 0, minXMovement = 0, maxYMovement = 0;  // degrees
  float time = 0;                                              // of a step
};

DESCRIBE(LightDirectionTesting) { FIELDS(maxXMovement, minXMovement, maxYMovement, time); }

/// Fills an area around the origin with a square of at least `testNumber` copies.
class PerformanceTest : public Component {
  ENGINE_CLASS(PerformanceTest, Component)

  void OnStart() override {
    if (const Ref<DebugLines> gizmo = Find<DebugLines>()) gizmo->AddBox({}, testArea);
    if (template_.IsEmpty()) return;
    // Rounded up so that the square holds enough: 10 gives a side of 4 and so 16 copies. 0 gives
    // none.
    const int side = CeilToInt(std::sqrt(testNumber));
    // The grid starts at the low edge and ends one step before the high one: a width of 8 with a
    // side of 4 gives x at -4, -2, 0 and 2. The area's size is a float, so the division keeps its
    // fractions.
    for (int i = 0; i < side; ++i)
      for (int j = 0; j < side; ++j)
        Place(Vector3(testArea.x * i / side, Position().y, testArea.z * j / side) - testArea / 2);
  }

  void Place(Vector3 position) {
    // Made inactive, so that the scale is in place before the copy is switched on.
    const auto copy = Copy(RandomItem(template_), {.parent = &GetObject(), .position = position, .active = false});
    if (randomizeScale) copy->SetLocalScale(Vector3::One() * Random::Current().Range(1.0f, 2.0f));
    copy->SetActive(true);
  }

  List<Ref<SceneObject>> template_;
  int testNumber = 0;
  Vector3 testArea;
  bool randomizeScale = false;
};

DESCRIBE(PerformanceTest) {
  description.Field("template", template_);
  FIELDS(testNumber, testArea, randomizeScale);
}

// Sets the material's `_Color` to white once, at the start; an image without a material is left
// alone.
class TestUIFixColor : public Component {
  ENGINE_CLASS(TestUIFixColor, Component)

  void OnStart() override {
    if (image && image->GetMaterial()) image->GetMaterial()->SetColor("_Color", Color::White());
  }

  Ref<Image> image;
};

DESCRIBE(TestUIFixColor) { FIELDS(image); }

class CheckPrefabSpawn : public Component {
  ENGINE_CLASS(CheckPrefabSpawn, Component)

  void OnEnabled() override { LogInfo("Prefab Enable " + Name()); }
  void OnDisabled() override { LogInfo("Prefab Disable " + Name()); }
};

DESCRIBE(CheckPrefabSpawn) {}

/// Moves the pictures of a tank's cannons into children of their own, so that they can recoil.
class TankPrefabTool : public Component {
  ENGINE_CLASS(TankPrefabTool, Component)

  void SetupDoubleCannon() {
    for (const std::string& name : _cannons) DuplicateCannon(name);
  }

  // The part keeps its place in the hierarchy and loses its picture, which lives on in a child
  // that can move by itself.
  void DuplicateCannon(const std::string& cannonName) {
    const std::string copyName = cannonName + " (c)";
    const Ref<SceneObject> part = TransformExtension::FindDeepChild(&GetObject(), cannonName);
    // Makes a second run harmless: the child named "tnk-cannon-F2 (c)" is found below its part and
    // nothing happens. A tank without that cannon is skipped too.
    if (!part || TransformExtension::FindDeepChild(part, copyName)) return;
    // Has to come before the removals below, since the copy takes its picker and renderer from the
    // part.
    const Ref<SceneObject> copy = Copy(part, {.parent = part, .keepWorldPose = true});
    copy->SetName(copyName);
    if (const Ref<AtlasPicker> picker = part->Find<AtlasPicker>()) DestroyNow(picker);
    if (const Ref<SpriteRenderer> renderer = part->Find<SpriteRenderer>()) DestroyNow(renderer);
    // Runs last, so that the recolouring looks for renderers after the old one has gone and the
    // new one is there.
    if (const Ref<SpriteRecolor> recolor = FindBelow<SpriteRecolor>(true)) recolor->AutoFindSpriteRenderer();
  }

  List<std::string> _cannons{"tnk-cannon-F2", "tnk-cannon_B"};
};

DESCRIBE(TankPrefabTool) {
  FIELDS(_cannons);
  OPERATIONS(SetupDoubleCannon);
}

/// Tries the drive out of the base without a map.
class WorldEnterUnitTest : public Component {
  ENGINE_CLASS(WorldEnterUnitTest, Component)

  void Animate() {
    // Set before the event is raised, so that a listener that reads the variable finds this tank.
    WorldMapExtension::GetWorldTankVariable()->SetValue(_tank);
    RaiseIfSet(_worldCreatedEvent);
  }

  Ref<SceneObject> _tank;
  Ref<GameEvent> _worldCreatedEvent;
};

DESCRIBE(WorldEnterUnitTest) {
  FIELDS(_tank, _worldCreatedEvent);
  REQUIRED(_tank);
  OPERATIONS(Animate);
}

}  // namespace gearlock
