#include "game/core/input/Rumble.h"

#include "engine/input/InputPlayer.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/registry/VariableGetter.h"

namespace gearlock {

DESCRIBE(RumbleDatabase) { FIELDS(_datas); }
DESCRIBE(RumbleController) { OPERATIONS(VibrateAll); }

std::pair<float, float> RumbleDatabase::GetLevelAndDuration(std::string_view id) const {
  for (const RumbleData& data : _datas)
    if (data._id == id) return {data._level, data._duration};
  return {0, 0};
}

void Rumble::Vibrate(float level, float duration, const std::optional<List<int>>& targetPlayersID) {
  for (const Ref<PlayerDataVariable>& joined : VariableGetter::GetActivePlayerDataSet()->items) {
    InputPlayer* player = joined->Player();
    if (!player || (targetPlayersID && !targetPlayersID->Contains(joined->id()))) continue;
    for (int motor : {0, 1}) player->SetVibration(motor, level, duration);
  }
}

void Rumble::Vibrate(std::string_view id, const std::optional<List<int>>& targetPlayersID) {
  const auto [level, duration] = RumbleDatabase::Get()->GetLevelAndDuration(id);
  Vibrate(level, duration, targetPlayersID);
}

}  // namespace gearlock
