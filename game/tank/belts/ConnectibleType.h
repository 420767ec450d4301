#pragma once
#include "game/core/Core.h"

namespace gearlock {

class ConnectibleObject;

/// Templates of pieces among which a stage picks when it scatters belts.
class ConnectibleType : public DataAsset {
  ENGINE_CLASS(ConnectibleType, DataAsset)

 public:
  Ref<ConnectibleObject> GetRandomTemplate() const;

 private:
  List<Ref<ConnectibleObject>> possibleTemplate;
};

/// Lists the templates of all pieces.
class ConnectibleObjectDatabase : public Component {
  ENGINE_CLASS(ConnectibleObjectDatabase, Component)

  List<Ref<ConnectibleObject>> _allConnectibleAsset;
};

}  // namespace gearlock
