/*
 * Drives the editing of single cells: which of the three pickers is at work, the keyboard
 * shortcuts, and the panel of the selected cell. The two components don't call each other; both
 * read the hovered cell from a shared variable that VariableGetter hands out. The panel subscribes
 * to that variable and to the one for the selected cell, moves a mark onto each cell and copies
 * the selected cell's state into toggles. Clicks on the toggles go the other way, into whichever
 * cell is selected at that moment.
 */
#include "engine/input/Input.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Toggle.h"
#include "game/data/definitions/WorldEventDatabase.h"
#include "game/data/registry/VariableGetter.h"
#include "game/tools/ToolWidgets.h"
#include "game/tools/worldeditor/CellModelVariable.h"
#include "game/tools/worldeditor/WorldEditorPicker.h"
#include "game/worldmap/model/WorldMapCellModel.h"

namespace gearlock {

/// Has one picker at work. E shows their menu, Delete clears the hovered cell.
class WorldEditorBuilder : public Component {
  ENGINE_CLASS(WorldEditorBuilder, Component)

  void OnStart() override {
    _menuCanvas->SetEnabled(false);
    // Brings the pickers into a known state, whichever of them the scene was saved with.
    Use(_roadPicker);
    _roadTabButton->onClick += {this, [this] { Use(_roadPicker); }};
    _emptyTabButton->onClick += {this, [this] { Use(_emptyPicker); }};
    _decorationTabButton->onClick += {this, [this] { Use(_decorationPicker); }};
  }

  void Use(const Ref<WorldEditorPicker>& chosen) {
    // Goes through all three, so switching one on also switches the others off. This relies on the
    // three fields being different pickers.
    for (const Ref<WorldEditorPicker>& picker : {_roadPicker, _emptyPicker, _decorationPicker})
      picker->SetActive(picker == chosen);
  }

  void OnUpdate() override {
    if (Input::Current().GetKeyDown(KeyCode::E)) _menuCanvas->SetEnabled(!_menuCanvas->IsEnabled());
    // Empty while no cell is hovered. Delete goes by the pointer and leaves the selection out of
    // account.
    const Shared<WorldMapCellModel> cell = VariableGetter::GetWorldEditorHoveredTile()->Value();
    if (cell && Input::Current().GetKeyDown(KeyCode::Delete)) cell->Clear();
  }

  // Space would press the control that was clicked last.
  void OnLateUpdate() override { EventSystem::ClearFocus(); }

  Ref<Canvas> _menuCanvas;
  Ref<WorldEditorPicker> _roadPicker, _emptyPicker, _decorationPicker;
  Ref<Button> _roadTabButton, _emptyTabButton, _decorationTabButton;
};

DESCRIBE(WorldEditorBuilder) {
  FIELDS(_menuCanvas, _roadPicker, _emptyPicker, _decorationPicker, _roadTabButton, _emptyTabButton,
         _decorationTabButton);
  REQUIRED(_menuCanvas, _roadPicker, _emptyPicker, _decorationPicker, _roadTabButton, _emptyTabButton,
           _decorationTabButton);
}

/// The edge flag and the events of the selected cell, and the marks on it and on the hovered one.
class WorldEditorSelectionView : public BaseView {
  ENGINE_CLASS(WorldEditorSelectionView, BaseView)

  static Shared<WorldMapCellModel> Selected() { return VariableGetter::GetWorldEditorSelectedTile()->Value(); }

  static void Mark(SceneObject& mark, const Shared<WorldMapCellModel>& cell) {
    mark.SetActive(static_cast<bool>(cell));
    // Takes x and z from the cell and keeps the mark's own height, so a mark placed above the
    // ground stays there.
    if (cell) mark.SetPosition({cell->GetTransformPosition().x, mark.Position().y, cell->GetTransformPosition().z});
  }

  static void SetEvent(const std::string& name, bool isOn) {
    if (!Selected()) return;
    if (isOn)
      Selected()->AddEventProbability(name);
    else
      Selected()->RemoveEventProbability(name);
  }

  void OnStart() override {
    VariableGetter::GetWorldEditorSelectedTile()->SetOnValueChange({this, &Self::OnSelectedChange});
    VariableGetter::GetWorldEditorHoveredTile()->SetOnValueChange({this, &Self::OnHoveredChange});
    // The toggles are made once, from the events known at the start, and kept by name so that
    // OnSelectedChange can match them with a cell's events.
    for (const std::string& name : WorldEventDatabase::Get()->AllEvents()) {
      const Ref<Toggle> toggle = _toggleEvent.Set(name, CopyBeside(_toggleIsEdge));
      toggle->GetObject().SetName(name);
      SetCaption(*toggle, name);
      // The name is captured by value, since the loop's reference doesn't outlast the loop. The
      // cell isn't captured: SetEvent looks it up at the click, so one toggle serves every
      // selection.
      toggle->onValueChanged += [name](bool isOn) { SetEvent(name, isOn); };
    }
    _toggleIsEdge->onValueChanged += [](bool isOn) {
      if (Selected()) Selected()->SetEdge(isOn);
    };
    // The variables call only when a cell changes, so the state at the start has to be fetched by
    // hand. Otherwise the marks would stay as the scene left them.
    OnHoveredChange();
    OnSelectedChange();
  }

  void OnSelectedChange() {
    const Shared<WorldMapCellModel> cell = Selected();
    // Comes before the return, so that the arrow also disappears when the selection is emptied.
    Mark(*_arrow, cell);
    // The panel hides itself without a cell, and the next notice from the variable brings it back.
    if (!cell) return Deactivate();
    Activate();
    // Without notice, because the toggle's listener would write into a cell that is merely being
    // shown. The same goes for the events below.
    _toggleIsEdge->SetOnWithoutNotice(cell->IsEdge);
    for (const auto& entry : _toggleEvent)
      entry.value->SetOnWithoutNotice(cell->EventDetail.EventProbalityNames.Contains(entry.key));
  }

  void OnHoveredChange() { Mark(*_gridHoverOverlay, VariableGetter::GetWorldEditorHoveredTile()->Value()); }

  Ref<SceneObject> _arrow, _gridHoverOverlay;
  Ref<Toggle> _toggleIsEdge;  // copied for each event

  Map<std::string, Ref<Toggle>> _toggleEvent;
};

DESCRIBE(WorldEditorSelectionView) {
  FIELDS(_arrow, _gridHoverOverlay, _toggleIsEdge);
  REQUIRED(_arrow, _gridHoverOverlay, _toggleIsEdge);
}

}  // namespace gearlock
