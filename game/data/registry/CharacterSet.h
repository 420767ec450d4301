#pragma once
#include "game/core/Core.h"

namespace gearlock {

class CharacterView;

/// The player characters in the scene.
class CharacterSet : public DataAsset {
  ENGINE_CLASS(CharacterSet, DataAsset)

 public:
  using Characters = List<Ref<CharacterView>>;

  Characters items;
  /// After every Add and Remove, also one that changed nothing.
  Chain<void()> onValueChange;

  void Add(Ref<CharacterView> character);
  void Remove(Ref<CharacterView> character);

  float GetNearestCharacterDistanceFrom(const Vector3& initialPosition) const;
  Ref<CharacterView> GetNearestCharacterFrom(const Vector3& initialPosition, const Characters& exceptions = {}) const;
  static Ref<CharacterView> GetNearestCharacterFromByCandidate(const Vector3& initialPosition,
                                                               const Characters& candidate);
  Ref<CharacterView> GetFurthestCharacterFrom(const Vector3& initialPosition) const;
  Ref<CharacterView> GetRandomCharacter(const Characters& exceptions = {}) const;
  Characters GetFilteredItemByExceptions(const Characters& exceptions) const;

  /// True for an empty set too.
  bool IsAllCharacterDead() const;
  void TogglePlayerInput(bool playerInputEnabled);
};

}  // namespace gearlock
