#include "game/session/lobby/PlalerJoinCharacterSpawner.h"

#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "engine/object/LayerMask.h"

namespace gearlock {

DESCRIBE(PlalerJoinCharacterSpawner) {
  FIELDS(_inOutAnimationTime, _offScreenPosition);
  OPERATIONS(SetCharacter, Unsetcharacter);
}

void PlalerJoinCharacterSpawner::SetCharacter(const std::string& characterName) {
  if (characterName == _currentChar) return;
  Unsetcharacter();
  _activeTween.Complete();
  const auto hero = AssetStore::Load<SceneObject>(FormatPattern("{0}/_Player_{1}", "CharPortrait", characterName));
  if (!hero) return;
  _currentChar = characterName;
  _currentCharacterGO = Copy(hero, {.parent = &GetObject()});
  _currentCharacterGO->SetLayerBelow(LayerByName("UI"));
  _currentCharacterGO->SetLocalPosition(_offScreenPosition);
  _activeTween = Tween::LocalPosition(_currentCharacterGO, {}, _inOutAnimationTime);
}

void PlalerJoinCharacterSpawner::Unsetcharacter() {
  _currentChar.clear();
  const Ref<SceneObject> leaving = std::exchange(_currentCharacterGO, nullptr);
  if (!leaving) return;
  _activeTween.Kill();
  _activeTween =
      Tween::LocalPosition(leaving, _offScreenPosition, _inOutAnimationTime).OnEnd([leaving] { Destroy(leaving); });
}

}  // namespace gearlock
