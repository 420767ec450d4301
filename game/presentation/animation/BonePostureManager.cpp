/*
 * Saves and restores a figure's slot positions and sprite frames for four numbered directions.
 * Both ways walk the hierarchy below the object and pair values by index alone. A posture
 * therefore fits only while slots and parts keep the order they had when it was saved.
 */
#include "game/presentation/animation/BonePostureManager.h"

#include <array>

#include "engine/render/SpriteFrames.h"

namespace gearlock {

// The index is the posture's number, so this order must match the array in GetPosture.
constexpr std::array kPostureNames{"Front Posture", "Side Front Posture", "Back Posture", "Side Back Posture"};

static bool IsPosture(int id) { return id >= 0 && id < std::ssize(kPostureNames); }

DESCRIBE(BonePostureData) { FIELDS(frontPosture, sideFrontPosture, backPosture, sideBackPosture); }

DESCRIBE(BonePostureManager) {
  FIELDS(_postureData);
  REQUIRED(_postureData);
  OPERATIONS(SavePosture, LoadPosture);
}

std::string BonePostureManager::GetPostureName(int postureId) {
  return IsPosture(postureId) ? kPostureNames[postureId] : "Id Invalid";
}

BonePosture* BonePostureManager::GetPosture(int postureId) const {
  if (!IsPosture(postureId)) return nullptr;
  // The pointer returned leads into the asset itself, so SavePosture changes it for every manager
  // that refers to the same asset.
  BonePostureData& data = *_postureData;
  return std::array{&data.frontPosture, &data.sideFrontPosture, &data.backPosture, &data.sideBackPosture}[postureId];
}

List<Ref<SceneObject>> BonePostureManager::GetCurrentSlots() const {
  List<Ref<SceneObject>> slots = GetObject().FindAllBelow<SceneObject>();
  slots.RemoveWhere([](const Ref<SceneObject>& object) { return !object->HasTag("Slot"); });
  return slots;
}

void BonePostureManager::SavePosture(int postureId) {
  BonePosture* posture = GetPosture(postureId);
  if (!posture) return;
  *posture = {};
  // The lists were emptied above; otherwise these values would land behind the old ones and never
  // be matched.
  for (const Ref<SceneObject>& slot : GetCurrentSlots()) posture->localPosition.Add(slot->LocalPosition());
  for (const Ref<SpriteFrames>& part : GetObject().FindAllBelow<SpriteFrames>())
    posture->spriteMeshAnimationClip.Add(part->Frame());
}

void BonePostureManager::LoadPosture(int postureId) {
  const BonePosture* posture = GetPosture(postureId);
  if (!posture) return;
  const List<Ref<SceneObject>> slots = GetCurrentSlots();
  // Stops at the shorter list, so extra slots keep their place and extra positions are ignored.
  for (int i = 0; i < std::min(slots.Count(), posture->localPosition.Count()); ++i)
    slots[i]->SetLocalPosition(posture->localPosition[i]);

  const List<int>& frames = posture->spriteMeshAnimationClip;
  const List<Ref<SpriteFrames>> parts = GetObject().FindAllBelow<SpriteFrames>();
  for (int i = 0; i < parts.Count(); ++i) {
    // With no saved frames, posture 2 sets every part to frame 2. With three frames and five
    // parts, the last two keep theirs.
    if (frames.IsEmpty())
      parts[i]->SetFrame(postureId);
    else if (i < frames.Count())
      parts[i]->SetFrame(frames[i]);
  }
}

}  // namespace gearlock
