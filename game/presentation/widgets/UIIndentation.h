#pragma once
#include "game/core/Core.h"

namespace engine {
class Image;
}  // namespace engine

namespace gearlock {

/// A row of dots that tells which of several pages is open.
class UIIndentation : public Component {
  ENGINE_CLASS(UIIndentation, Component)

 public:
  void Init(int count, int selected = 0);
  void MoveTo(int index);
  void Select(Ref<Image> dot, bool isInstant) { Draw(dot, _selectedColor, _selectedScaleSize, isInstant); }
  void Unselect(Ref<Image> dot, bool isInstant) { Draw(dot, _unselectedColor, _unselectedSize, isInstant); }

 private:
  void Draw(Ref<Image> dot, Color color, Vector3 scale, bool isInstant);

  Ref<Image> _template;  // its parent holds the row
  Vector3 _selectedScaleSize{1, 1, 1}, _unselectedSize{0.5f, 0.5f, 0.5f};
  Color _selectedColor, _unselectedColor;
  float _transformationDuration = 0.2f;

  List<Ref<Image>> _cratedIndent;
  int _indentCount = 0, _currentSelected = 0;
};

}  // namespace gearlock
