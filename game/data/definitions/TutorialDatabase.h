#pragma once
#include "game/core/Core.h"

namespace gearlock {

class TutorialData;

/// The tutorials that a scene considers, the most urgent first.
class TutorialDatabase : public DataAsset {
  ENGINE_CLASS(TutorialDatabase, DataAsset)

 public:
  const List<Ref<TutorialData>>& Datas() const { return _datas; }

 private:
  List<Ref<TutorialData>> _datas;
};

}  // namespace gearlock
