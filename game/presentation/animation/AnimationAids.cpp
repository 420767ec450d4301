// Small helpers of clips. Only content names these classes, so they have no header.
#include "engine/navigation/NavMeshAgent.h"
#include "engine/render/ParticleSystem.h"
#include "game/core/Core.h"

namespace gearlock {

struct AnimationScallerPart {
  Ref<SceneObject> partObject;
  Vector2 scaleFactor{1, 1};
  ENGINE_STRUCT(AnimationScallerPart, partObject, scaleFactor)
};

/// Lets a figure of other proportions share clips: they move a stand-in of each part's name, and the part follows it by
/// a factor.
class AnimationScaller : public Component {
  ENGINE_CLASS(AnimationScaller, Component)

  void OnWake() override {
    if (!IsEnabled()) return;
    for (const AnimationScallerPart& part : parts) {
      const Ref<SceneObject> proxy = NewObject(part.partObject->Name());
      proxy->SetParent(part.partObject->Parent(), false);
      proxy->SetAsFirstSibling();  // clips take the first of a name
      newTransforms.Add(proxy);
    }
  }

  void OnLateUpdate() override {
    for (int i = 0; i < newTransforms.Count(); ++i) {
      const auto& [part, factor] = parts[i];
      const Vector3 place = newTransforms[i]->LocalPosition();
      part->SetLocalPosition({place.x * factor.x, place.y * factor.y, place.z});
      part->SetLocalRotation(newTransforms[i]->LocalRotation());
    }
  }

  List<AnimationScallerPart> parts;

  List<Ref<SceneObject>> newTransforms;
};
DESCRIBE(AnimationScaller) { FIELDS(parts); }

/// Plays copies of particle systems, for the events of clips.
class AnimatorParticleManager : public Component {
  ENGINE_CLASS(AnimatorParticleManager, Component)

  void SpawnParticle(int number) {
    if (number < 0 || number >= controlledParticles.Count()) return;
    const Ref<ParticleSystem> original = controlledParticles[number];
    const Ref<ParticleSystem> copy = Copy(original, {.parent = original->GetObject().Parent()});
    copy->GetObject().SetPose(original->Position(), original->GetObject().Rotation());
    copy->SetActive(true);
  }

  List<Ref<ParticleSystem>> controlledParticles;
};
DESCRIBE(AnimatorParticleManager) {
  FIELDS(controlledParticles);
  OPERATIONS(SpawnParticle);
}

/// Lets a clip set how fast an agent walks, as a share of the speed that it started with.
class MovementSpeedModifier : public Component {
  ENGINE_CLASS(MovementSpeedModifier, Component)

  void OnStart() override {
    if (targetAgent) initialSpeed = targetAgent->Speed();
  }
  void OnUpdate() override {
    if (targetAgent) targetAgent->SetSpeed(movementSpeedModifier * initialSpeed);
  }

  Ref<NavMeshAgent> targetAgent;
  float movementSpeedModifier = 1;

  float initialSpeed = 0;
};
DESCRIBE(MovementSpeedModifier) { FIELDS(targetAgent, movementSpeedModifier); }

}  // namespace gearlock
