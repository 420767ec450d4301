#include "game/worldmap/model/MapEventInitiator.h"

#include "engine/data/Binary.h"
#include "engine/object/Describe.h"
#include "game/core/util/Singleton.h"

namespace gearlock {

DESCRIBE(MapEventInitiator) {}

void MapEventInitiator::OnWake() {
  if (ClaimInstance(Instance, this)) SceneManager::KeepAcrossLoads(GetObject());
}

void MapEventInitiator::DeserializeEventData(std::span<const uint8_t> data, int code) {
  List<EventTankData>& list = EventList(code);
  list.Clear();
  try {
    BinaryReader reader(data);
    for (int count = reader.ReadInt32(); count > 0; --count)
      list.Add({reader.ReadUtf16CountedText(), reader.ReadUtf16CountedText(), reader.ReadUtf16CountedText()});
  } catch (const BinaryError& error) {
    list.Clear();
    Logger::Log(std::string("Error deserializing event data: ") + error.what());
  }
}

}  // namespace gearlock
