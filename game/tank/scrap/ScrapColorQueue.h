#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// What is remembered of a piece that the recycler has swallowed.
struct QueuedScrap {
  int type = 0;
  Color color;

  bool operator==(const QueuedScrap&) const = default;
  ENGINE_STRUCT(QueuedScrap, type, color)
};

/// The scrap in the recycler, oldest first. The recycler, the blueprint controller and the cards share one.
class ScrapColorQueue : public DataAsset {
  ENGINE_CLASS(ScrapColorQueue, DataAsset)

 public:
  const List<QueuedScrap>& scraps() const { return _scraps; }
  void AddItem(QueuedScrap scrap);
  void Clear();

  Chain<void()> onValueChange;

 private:
  List<QueuedScrap> _scraps;
};

}  // namespace gearlock
