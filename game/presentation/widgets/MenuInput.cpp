#include "game/presentation/widgets/MenuInput.h"

#include "engine/input/Input.h"
#include "game/character/input/InputData.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/VariableGetter.h"

namespace gearlock {

static List<const InputPlayer*> Everybody() {
  const Input& input = Input::Current();
  List<const InputPlayer*> players{input.SystemPlayer()};
  for (int id = 0; id < input.PlayerCount(); ++id) players.Add(input.GetPlayer(id));
  return players;
}

bool MenuInput::IsDown(InputButtons button) {
  PlayerDataSet& joined = *VariableGetter::GetActivePlayerDataSet();
  if (!joined.items.IsEmpty()) return joined.IsAnyButtonDown(button);
  const int action = InputData::Get()->GetInputIntByEnum(button);
  return Everybody().Any([&](const InputPlayer* player) { return player->GetButtonDown(action); });
}

int MenuInput::Direction(InputButtons axis, float deadZone) {
  PlayerDataSet& joined = *VariableGetter::GetActivePlayerDataSet();
  if (joined.GetAxisValue(axis, {deadZone, 1})) return 1;
  if (joined.GetAxisValue(axis, {-1, -deadZone})) return -1;
  if (!joined.items.IsEmpty()) return 0;
  for (const InputPlayer* player : Everybody()) {
    const float value = player->GetAxis(InputData::Get()->GetInputIntByEnum(axis));
    if (std::abs(value) >= deadZone) return value > 0 ? 1 : -1;
  }
  return 0;
}

}  // namespace gearlock
