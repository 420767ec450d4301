/*
 * Keeps the joined players and answers questions about their input. Add and Remove change the
 * list, switch the matching input player on or off, and then call the join or quit chain. The
 * button and axis queries go through AskPlayers, which settles whether anybody may be asked, and
 * whom.
 */
#include "game/data/registry/PlayerDataSet.h"

#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/ui/InputModule.h"
#include "game/core/input/InputController.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/CutsceneExtension.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/PauseExtension.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/registry/SetQueries.h"

namespace gearlock {

namespace {

void SetPlaying(InputPlayer* player, bool isPlaying) {
  if (player) player->SetPlaying(isPlaying);
}

// With a range of 0.5 to 1, the values 0.5 and 1 pass and 0.49 doesn't. If x is above y, nothing
// passes.
bool IsWithin(float value, const Vector2& range) { return range.x <= value && value <= range.y; }

}  // namespace

DESCRIBE(PlayerDataSet) {
  FIELDS(items);
  OPERATIONS(Add, Remove, Clean, Vibrate);
}

void PlayerDataSet::Add(Ref<PlayerDataVariable> player) {
  if (members::AddOnce(items, player)) SetPlaying(player->Player(), true);
  OnPlayerJoin(player);
}

void PlayerDataSet::Remove(Ref<PlayerDataVariable> player) {
  if (items.Remove(player)) SetPlaying(player->Player(), false);
  OnPlayerQuit(player);
}

void PlayerDataSet::Clean() {
  // A copy, because Remove changes items during the loop. Players who joined as 1, 3, 2 leave as
  // 2, 3, 1.
  List<Ref<PlayerDataVariable>> leaving = items;
  leaving.Reverse();
  for (const Ref<PlayerDataVariable>& player : leaving) Remove(player);
  // Also switches off input players for whom no member was listed. These indices start at 0, the
  // ids at 1.
  for (int index = 0; index < GlobalConstant::instance()->MaxPlayer; ++index)
    SetPlaying(Input::Current().GetPlayer(index), false);
}

bool PlayerDataSet::IsExist(int id) const {
  return items.Any([&](const Ref<PlayerDataVariable>& player) { return player->id() == id; });
}

Ref<PlayerDataVariable> PlayerDataSet::FirstLocalPlayer() const {
  Ref<PlayerDataVariable> first;
  // Compares ids since the list follows the order of joining: 3, 1, 2 gives 1. An empty set gives
  // null.
  for (const Ref<PlayerDataVariable>& player : items)
    if (!first || player->id() < first->id()) first = player;
  return first;
}

bool PlayerDataSet::AskPlayers(const std::function<bool(const InputController&)>& question) {
  // The check for an empty set also protects First() below, which needs a member.
  if (items.IsEmpty() || PauseExtension::GetIsControllerDisconnectedVariable()->Value()) return false;
  if (CutsceneExtension::HasControls()) return false;
  // Kept between calls, and looked up again as long as there is none.
  if (!_inputModule) _inputModule = SceneManager::FindFirst<InputModule>();

  auto ask = [&](const Ref<PlayerDataVariable>& player) { return question(*player->PlayerInput()); };
  // Without an input module everybody is asked.
  const bool asksAll = !_inputModule || _inputModule->ReadsAllPlayers();
  return asksAll ? items.Any(ask) : ask(items.First());
}

bool PlayerDataSet::IsAnyButtonDown(InputButtons button) {
  return AskPlayers([&](const InputController& input) { return input.GetInputButtonDownByEnum(button); });
}

bool PlayerDataSet::IsAnyButtonDown(int actionID) {
  return AskPlayers([&](const InputController& input) { return input.GetInputButtonDown(actionID); });
}

bool PlayerDataSet::TakePress(InputButtons button) {
  // Gathered outside the question, whose answer is always no: a yes could end the search before
  // the others' presses were taken.
  bool isPressed = false;
  AskPlayers([&](const InputController& input) {
    isPressed |= input.TakePress(button);
    return false;  // of all who press it together
  });
  return isPressed;
}

bool PlayerDataSet::IsAnyButtonPressed(InputButtons button) {
  return AskPlayers([&](const InputController& input) { return input.GetInputButtonByEnum(button); });
}

bool PlayerDataSet::GetAxisValue(InputButtons button, const Vector2& range) {
  return AskPlayers([&](const InputController& input) { return IsWithin(input.GetInputAxisByEnum(button), range); });
}

bool PlayerDataSet::GetAxisValue(int actionID, const Vector2& range) {
  return AskPlayers([&](const InputController& input) { return IsWithin(input.GetInputAxis(actionID), range); });
}

}  // namespace gearlock
