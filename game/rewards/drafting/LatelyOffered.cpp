/*
 * Remembers the latest offers up to a fixed number, dropping the oldest first.
 */
#include "game/rewards/drafting/LatelyOffered.h"

#include "game/data/registry/StringsVariable.h"

namespace gearlock {

void LatelyOffered::Add(const std::string& id) {
  constexpr int kRemembered = 6;
  _ids->Add(id);
  if (_ids->Values.Count() > kRemembered) _ids->Values.RemoveAt(0);
}

List<std::string> LatelyOffered::DrawLast(int count, const List<std::string>& options, const Draw& draw) const {
  List<std::string> fresh, stale;
  for (const std::string& id : options) (_ids->Exist(id) ? stale : fresh).Add(id);
  List<std::string> drawn = draw(count, fresh);
  // Asked for 3 with 2 fresh options, the first draw gives 2 and this one fills the last place.
  drawn.AddRange(draw(count - drawn.Count(), stale));
  return drawn;
}

}  // namespace gearlock
