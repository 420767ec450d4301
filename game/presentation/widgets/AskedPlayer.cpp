/*
 * Decides whether a press may answer a question when several players share a device. Remember must
 * run when the question opens, as the later checks measure from the player and the time it stores.
 */
#include "game/presentation/widgets/AskedPlayer.h"

#include "engine/input/Input.h"
#include "game/core/input/InputButtons.h"
#include "game/core/input/InputController.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/registry/VariableGetter.h"

namespace gearlock {

void AskedPlayer::Remember() {
  _asked = VariableGetter::GetActivePlayerDataSet()->LastToAct();
  _since = _lastTry = Time::UnscaledNow();
}

bool AskedPlayer::IsFriendsPress() const {
  const auto isPressing = [](const Ref<PlayerDataVariable>& player) {
    return player->PlayerInput()->GetInputButtonDownByEnum(InputButtons::UISubmit);
  };
  // When the asked player presses in the same frame as a friend, the press counts as theirs.
  if (!_asked || isPressing(_asked)) return false;
  // A friend may play no hero, and hold a gamepad all the same.
  return VariableGetter::GetActivePlayerDataSet()->items.Any(isPressing) ||
         Input::Current().SystemPlayer()->GetButtonDown(NameOf(InputButtons::UISubmit));
}

bool AskedPlayer::IsUnreadPress() {
  constexpr float kToRead = 0.8f, kToObject = 2, kToThink = 0.3f;
  const float now = Time::UnscaledNow(), age = now - _since;
  // Each call stores its time, so a second call for one press would find it hasty. With a question
  // opened at 10.0, a press at 10.2 is refused even from the asked player; one at 10.9 passes,
  // being 0.7 after the last and past the time to read.
  const bool isHasty = now - std::exchange(_lastTry, now) < kToThink;
  return _asked && ((isHasty && age < kToObject) || (age < kToRead && IsFriendsPress()));
}

}  // namespace gearlock
