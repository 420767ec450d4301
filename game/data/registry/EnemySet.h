/*
 * Declares a shared set of enemies with events for arrivals and departures, and queries by
 * distance or chance.
 */
#pragma once
#include "game/core/Core.h"

namespace gearlock {

class EnemyBehaviour;

/// Enemies aboard the tank.
class EnemySet : public DataAsset {
  ENGINE_CLASS(EnemySet, DataAsset)

 public:
  // Open to direct changes, but only Add() and Remove() call the listeners.
  List<Ref<EnemyBehaviour>> items;
  // Each passes the enemy concerned, after items has changed.
  Chain<void(Ref<EnemyBehaviour>)> OnAdd, OnRemoved;

  void Add(Ref<EnemyBehaviour> enemy);
  void Remove(Ref<EnemyBehaviour> enemy);
  /// Drops every listener.
  void ResetEvents();

  float GetNearestCharacterDistanceFrom(const Vector3& initialPosition) const;
  Ref<EnemyBehaviour> GetNearestCharacterFrom(const Vector3& initialPosition) const;
  Ref<EnemyBehaviour> GetFurthestCharacterFrom(const Vector3& initialPosition) const;
  Ref<EnemyBehaviour> GetRandomCharacter() const;
};

}  // namespace gearlock
