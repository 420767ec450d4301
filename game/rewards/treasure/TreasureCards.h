#pragma once
#include "game/core/Core.h"

namespace engine {
class Label;
}

namespace gearlock {

class AtlasUIPicker;

/// What the screens say of something that a run has brought.
struct TreasureLook {
  const char* kindId = "";
  std::string atlas, sprite, name;
  std::string use;           // may be empty
  int owned = 0, total = 0;  // pieces of a whole, with this one
};

class TreasureCard : public Component {
  ENGINE_CLASS(TreasureCard, Component)

 public:
  void Show(const TreasureLook& find, float delay);

 private:
  Ref<Label> _kind, _name, _use, _pieces;
  Ref<AtlasUIPicker> _picture;
};

/// A page of large cards, which stays to be read until somebody presses "submit" or has had the time.
class TreasureCards : public Component {
  ENGINE_CLASS(TreasureCards, Component)

 public:
  static constexpr int kMost = 4;

  Routine Show(List<TreasureLook> finds);

 private:
  Ref<TreasureCard> _template;
  Ref<SceneObject> _row, _prompt;
};

}  // namespace gearlock
