#include "engine/net/Describe.h"
#include "engine/net/NetworkBehaviour.h"
#include "engine/ui/Rectangle.h"
#include "game/battle/ai/TankAIVar.h"
#include "game/battle/ai/actions/TankAIActionHide.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/TankData.h"
#include "game/session/Role.h"

namespace gearlock {

/// On the enemy's health bar: where it will hide in its shell.
class ShellMark : public NetworkBehaviour {
  ENGINE_CLASS(ShellMark, NetworkBehaviour)

 private:
  void OnUpdate() override {
    int percent = Role::IsClient() ? 0 : FindPercent();
    if (Role::IsClient() && IsSpawned()) percent = *_hostPercent;
    if (Role::IsHost() && IsSpawned()) _hostPercent = percent;

    const auto most = static_cast<float>(_maxHealth->Value()), health = static_cast<float>(_health->Value());
    const float length = std::max(most, health + static_cast<float>(_armor->Value()));
    const float place = static_cast<float>(percent) / 100 * most;
    _look->SetActive(percent > 0 && health > place);
    if (_look->IsActiveSelf()) Find<Rectangle>()->SetAnchors({place / length, 0.5f}, {place / length, 0.5f});
  }

  static bool Hides(const TankAIState& state) {
    return state.OrderedAIPatterns.Any([](const TankAIPaternData& entry) {
      return entry.pattern && entry.pattern->OnPatternEnter.Any(
                                  [](const Ref<TankAIAction>& action) { return bool(action.As<TankAIActionHide>()); });
    });
  }

  /// 0 if it hides less often.
  int FindPercent() const {
    const Ref<TankAIVar> ai = TankData::GetEnemyTank()->UsedAI();
    if (!ai) return 0;
    int before = 0;
    for (const TankAIStateData& entry : ai->OrderedAIState)
      if (entry.aiState && entry.aiState->HealthThreshold > 0 && Hides(*entry.aiState) && before++ == _index)
        return RoundToInt(entry.aiState->HealthThreshold);
    return 0;
  }

  int _index = 0;
  Ref<IntVariable> _health, _maxHealth, _armor;
  Ref<SceneObject> _look;

  Replicated<int> _hostPercent;
};

DESCRIBE(ShellMark) {
  FIELDS(_index, _health, _maxHealth, _armor, _look);
  REQUIRED(_health, _maxHealth, _armor, _look);
  REPLICATED(_hostPercent);
}

}  // namespace gearlock
