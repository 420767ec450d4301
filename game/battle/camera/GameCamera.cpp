/*
 * Applies the post-processing profile of the current stage and tests in each frame which
 * registered markers are hidden by scenery. One instance is kept for the game.
 */
#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"
#include "engine/render/ScreenEffects.h"
#include "game/stage/GameStageData.h"
#include "game/stage/StageDataVariable.h"

namespace gearlock {

/// Beside a camera: gives it the mood of the stage, and shows markers only while scenery hides them.
class GameCamera : public Component {
  ENGINE_CLASS(GameCamera, Component)

 public:
  static inline GameLocal<Ref<GameCamera>> instance;

  void AddPlayer(Ref<SceneObject> marker) { players.Add(marker); }
  void OnNewStageActivated() {
    const Ref<GameStageData> stage = currentStageData->CurrentGameStageData();
    SetPostProcessingFX(stage ? stage->postProcessingProfile : nullptr);
  }
  void SetPostProcessingFX(Ref<PostProfile> profile) {
    if (const auto effects = Find<PostProcessing>()) effects->SetProfile(profile ? profile : defaultProfile);
  }

 private:
  void OnWake() override {
    // A later duplicate destroys its whole object, so the first camera and its list of markers
    // stay in charge.
    if (instance && !instance->IsBeingDestroyed()) return Destroy(&GetObject());
    instance = this;
    if (!GetObject().Parent()) SceneManager::KeepAcrossLoads(GetObject());
  }

  void OnUpdate() override {
    players.RemoveWhere([](const Ref<SceneObject>& marker) { return !marker; });
    // Goes through a copy, since SetActive can run code of other components that changes the list.
    for (const Ref<SceneObject>& marker : List(players)) {
      const Vector3 way = marker->Position() - Position();
      // The ray ends at the marker, so scenery behind it does not count. A marker that is switched
      // off stays in the list and is tested again in the next frame.
      marker->SetActive(!Physics::RayCastAll(Position(), way.Normalized(), way.Length(), envLayer).IsEmpty());
    }
  }

  LayerMask envLayer;
  Ref<PostProfile> defaultProfile;
  Ref<StageDataVariable> currentStageData;

  List<Ref<SceneObject>> players;
};

DESCRIBE(GameCamera) {
  FIELDS(envLayer, defaultProfile, currentStageData);
  REQUIRED(currentStageData);
  OPERATIONS(AddPlayer, OnNewStageActivated, SetPostProcessingFX);
}

}  // namespace gearlock
