/*
 * Frames the edited section with a camera and keeps the camera's size and offset in the section
 * itself. The controller shows or hides the view on Tab and binds it to a fresh model whenever it
 * is enabled. Typed values, keyboard motion and the mouse wheel all pass through the model's
 * setters, which mark it dirty, and Invalidate carries the stored values to the camera and the
 * text fields.
 */
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/ui/TextInput.h"
#include "game/tools/ToolWidgets.h"
#include "game/tools/worldeditor/WorldEditorModel.h"
#include "game/worldmap/model/HexMetrics.h"
#include "game/worldmap/model/WorldMapCellVariable.h"

namespace gearlock {

/// How the overview frames the section being edited.
class WorldEditorZoomoutModel : public ChangeableBaseModel {
 public:
  float GetCurrentSectionOrto() const { return _section->ZoomoutOrtoSize(); }
  Vector2 GetCurrentSectionOffset() const { return _section->ZoomoutOffset(); }

  void SetCurrentSectionOrto(float ortoSize) {
    _section->SetOrtoSize(ortoSize);
    SetDirty();
  }

  void SetCurrentSectionCamOffset(Vector2 offset) {
    _section->SetOffset(offset);
    SetDirty();
  }

  // The stored offset counts from this point, not from the world origin.
  static Vector3 GetFirstGridPosition() {
    const Vector2 flat = WorldEditorModel::CurrentWorld()->CurrentSectionMinFlatCoord;
    return HexMetrics::HexFlatCoord2WorldPos(flat.x, flat.y);
  }

 private:
  // Taken once, when the model is made, so another selection needs another model. It must not be
  // null, as the methods above use it unchecked.
  const Shared<WorldMapSectionData> _section = WorldEditorModel::GetCurrentSectionData();
};

class WorldEditorZoomoutView : public View<WorldEditorZoomoutModel> {
  ENGINE_CLASS(WorldEditorZoomoutView, BaseView)

 public:
  void Invalidate() override {
    if (!Model()) return;
    const Vector2 offset = Model()->GetCurrentSectionOffset();
    const Vector3 first = Model()->GetFirstGridPosition();
    _camera->orthographicSize = std::max(Model()->GetCurrentSectionOrto(), 0.01f);  // a camera can't show nothing
    // The offset's y runs along world z, and the camera keeps its height. With the first cell at x
    // 10, z 4 and an offset of (2, -1), the camera goes to x 12, z 3.
    _camera->SetPosition({first.x + offset.x, _camera->Position().y, first.z + offset.y});
    // Set without notice, so that a refresh is not taken for input.
    _ortoSize->SetTextWithoutNotice(GeneralText(Model()->GetCurrentSectionOrto()));
    _offsetX->SetTextWithoutNotice(GeneralText(offset.x));
    _offsetY->SetTextWithoutNotice(GeneralText(offset.y));
    BaseView::Invalidate();
  }

 private:
  // On Return only: an offset is added, and merely leaving its field must not double it.
  void OnStart() override {
    _ortoSize->onConfirm += {this, [this] { OrtoChanged(_ortoSize->GetText()); }};
    _offsetX->onConfirm += {this, [this] { OffsetChanged(_offsetX->GetText(), true); }};
    _offsetY->onConfirm += {this, [this] { OffsetChanged(_offsetY->GetText(), false); }};
  }

  void OnUpdate() override {
    const float step = _speed * Time::Delta();
    const Vector2 shift = KeyboardMotion() * step;
    // A positive wheel value makes the size smaller, which zooms in: a step of 0.5, a haste of 1
    // and a wheel of 1 change it by -0.5.
    const float growth = -Input::Current().MouseWheel() * KeyboardHaste() * step;
    // Without input the setters are not reached, so an idle frame does not mark the model dirty.
    if (!Model() || (shift.x == 0 && shift.y == 0 && growth == 0)) return;
    Model()->SetCurrentSectionCamOffset(Model()->GetCurrentSectionOffset() + shift);
    Model()->SetCurrentSectionOrto(Model()->GetCurrentSectionOrto() + growth);
  }

  void OrtoChanged(const std::string& changedValue) {
    // The typed size replaces the old one, unlike an offset.
    if (!changedValue.empty()) Model()->SetCurrentSectionOrto(ReadFloat(changedValue));
  }

  void OffsetChanged(const std::string& changedValue, bool isX) {
    if (changedValue.empty()) return;
    // Only the edited axis moves: with an offset of (3, 1), typing 2 in the x field gives (5, 1).
    const Vector2 shift = (isX ? Vector2(1, 0) : Vector2(0, 1)) * ReadFloat(changedValue);
    Model()->SetCurrentSectionCamOffset(Model()->GetCurrentSectionOffset() + shift);
  }

  // Scales both motion and zoom. At 0 the keys and the wheel do nothing, while the text fields
  // still work.
  float _speed = 0;
  Ref<Camera> _camera;
  Ref<TextInput> _offsetX, _offsetY, _ortoSize;
};

DESCRIBE(WorldEditorZoomoutView) {
  FIELDS(_speed, _camera, _offsetX, _offsetY, _ortoSize);
  REQUIRED(_camera, _offsetX, _offsetY, _ortoSize);
}

/// Tab shows and hides the framing.
class WorldEditorZoomoutController : public Component {
  ENGINE_CLASS(WorldEditorZoomoutController, Component)

  void OnEnabled() override {
    // Goes through Show, so the deactivate event is raised as well. A view that is already hidden
    // raises nothing.
    if (_view->IsActive()) Show(false);
    // With no section selected the view gets no model, since the model could not work without a
    // section.
    _view->Bind(WorldEditorModel::GetCurrentSectionData() ? Make<WorldEditorZoomoutModel>() : nullptr);
  }

  void OnUpdate() override {
    if (Input::Current().GetKeyDown(KeyCode::Tab)) Show(!_view->IsActive());
  }

  void Show(bool isShown) {
    _view->SetActive(isShown);
    RaiseIfSet(isShown ? _activateEvent : _deactivateEvent);
  }

  Ref<WorldEditorZoomoutView> _view;
  Ref<GameEvent> _activateEvent, _deactivateEvent;
};

DESCRIBE(WorldEditorZoomoutController) {
  FIELDS(_view, _activateEvent, _deactivateEvent);
  REQUIRED(_view);
}

}  // namespace gearlock
