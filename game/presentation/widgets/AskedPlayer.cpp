#include "game/presentation/widgets/AskedPlayer.h"

#include "game/core/input/InputButtons.h"
#include "game/core/input/InputController.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/registry/VariableGetter.h"

namespace gearlock {

void AskedPlayer::Remember() {
  _asked = VariableGetter::GetActivePlayerDataSet()->LastToAct();
  _since = Time::UnscaledNow();
}

bool AskedPlayer::IsFriendsPress() const {
  const auto isPressing = [](const Ref<PlayerDataVariable>& player) {
    return player->PlayerInput()->GetInputButtonDownByEnum(InputButtons::UISubmit);
  };
  return _asked && !isPressing(_asked) && VariableGetter::GetActivePlayerDataSet()->items.Any(isPressing);
}

bool AskedPlayer::IsUnreadPress() const {
  constexpr float kToRead = 0.8f;
  return Time::UnscaledNow() - _since < kToRead && IsFriendsPress();
}

}  // namespace gearlock
