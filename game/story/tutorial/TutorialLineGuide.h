#pragma once
#include "game/core/Core.h"

namespace gearlock {

class ConnectibleObject;

/// Shows a learner the way back to the last whole line of belts: marks a belt that is out of place or, while one is
/// carried, a gap that it fits.
class TutorialLineGuide : public Component {
  ENGINE_CLASS(TutorialLineGuide, Component)

 public:
  /// From the dispenser to the cannon; empty while it is broken.
  static List<Ref<ConnectibleObject>> WholeLine();
  /// By any of the heroes.
  static Ref<ConnectibleObject> CarriedBelt();

 private:
  struct Place {
    static Place Of(const ConnectibleObject& piece);
    /// The same however a piece is turned: 0 for a straight one, and a sign for each kind of bend.
    int Bend() const { return inward.x * outward.y - inward.y * outward.x; }
    bool operator==(const Place&) const = default;

    Vector2Int cell, inward, outward;
  };

  void OnUpdate() override;
  std::optional<Vector2Int> FindStrayBelt() const;
  std::optional<Vector2Int> FindGapFor(const ConnectibleObject& belt) const;

  Ref<SceneObject> _beltMarker, _gapMarker;
  List<Place> _places;
};

}  // namespace gearlock
