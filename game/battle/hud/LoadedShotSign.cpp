/*
 * Draws the enemy's next shot with a ring for its progress. Each frame a client takes the state
 * from `_hosts`, while any other game reads it from the enemy's AI; both then go through the same
 * drawing. The host writes `_hosts` only when the state differs from the last one.
 */
#include "engine/net/Describe.h"
#include "engine/net/NetworkBehaviour.h"
#include "engine/ui/Image.h"
#include "game/battle/ai/TankAIController.h"
#include "game/battle/ai/TankAIModel.h"
#include "game/core/observable/Variables.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/session/Role.h"

namespace gearlock {

/// The shot that the enemy's gun will fire next, before its muzzle and in its lane. The ring is full when it fires.
class LoadedShotSign : public NetworkBehaviour {
  ENGINE_CLASS(LoadedShotSign, NetworkBehaviour)

 public:
  struct Loading {
    std::string picture;  // none while nothing is loaded
    bool isTop = false;
    int steps = 0;
    bool operator==(const Loading&) const = default;
    ENGINE_STRUCT(Loading, picture, isTop, steps)
  };

 private:
  // A share of 0.4 becomes step 6 and is drawn as 0.375. More steps make the ring finer but change
  // `_hosts` more often.
  static constexpr float kSteps = 16;  // each is sent to the clients

  void OnStart() override { _ai = SceneManager::FindFirst<TankAIController>(); }
  void OnUpdate() override {
    Loading now;
    // A client that is not spawned yet keeps the empty state, which hides the sign.
    if (!Role::IsClient())
      now = Look();
    else if (IsSpawned())
      now = *_hosts;
    if (Role::IsHost() && IsSpawned() && now != *_hosts) _hosts = now;
    const bool isLoading = !now.picture.empty();
    // Must come before SetActive below: Show tells a new shot by the sign still being hidden from
    // the frame before.
    if (isLoading) Show(now);
    _look->SetActive(isLoading);
  }

  Loading Look() const {
    const Ref<ItemResourceData> shot = _ai && _ai->Model() ? _ai->Model()->Loaded() : nullptr;
    if (!shot) return {};
    const float share = VariableGetter::GetCurrentEnemyPatternWaiterTimeOffset()->Value();
    return {shot->MidAirSpriteName, TankData::GetTankIsAimUp(true)->Value(), RoundToInt(Clamp(share, 0, 1) * kSteps)};
  }

  void Show(const Loading& now) {
    const float share = static_cast<float>(now.steps) / kSteps;
    // A ring that would have to run backwards also means a new shot, so it jumps there. Otherwise
    // it glides at 2 fills a second, about 0.03 seconds for one step.
    const bool isNew = !_look->IsActiveSelf() || share < _ring->FillAmount();
    _ring->SetFillAmount(isNew ? share : MoveTowards(_ring->FillAmount(), share, 2 * Time::Delta()));
    if (_picture->AssetName() != now.picture) _picture->ChangeSprite(now.picture);
    _look->SetLocalScale(Vector3::One() * Lerp(0.8f, 1.15f, share));
    _look->SetLocalPosition({0, now.isTop ? _laneHeight : -_laneHeight, 0});
  }

  float _laneHeight = 0;  // of the upper one; the other lies as far below
  Ref<SceneObject> _look;
  Ref<Image> _ring;
  Ref<AtlasPicker> _picture;

  Replicated<Loading> _hosts;
  Ref<TankAIController> _ai;
};

DESCRIBE(LoadedShotSign) {
  FIELDS(_laneHeight, _look, _ring, _picture);
  REQUIRED(_look, _ring, _picture);
  REPLICATED(_hosts);
}

}  // namespace gearlock
