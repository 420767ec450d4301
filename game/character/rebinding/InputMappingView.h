/*
 * Declares the view that lists the mappings and passes the player's wishes to its owner through
 * callbacks. The owner wires it once, binds a model, and takes control away whenever something
 * else is to receive the input.
 */
#pragma once
#include "game/character/rebinding/InputMappingItemView.h"
#include "game/data/definitions/ButtonChoiceVariable.h"

namespace engine {
class Animator;
class Image;
}  // namespace engine

namespace gearlock {

/// The actions of one category at a time, with their keys.
class InputMappingView : public View<InputMappingModel> {
  ENGINE_CLASS(InputMappingView, BaseView)

 public:
  void SetupButton(InputMappingItemView::OnClick onClick, Callback<void()> onApply, Callback<void()> onDefault,
                   Callback<void()> onBack);
  void Invalidate() override;
  void SelectFirstButton();
  void Select(Ref<Component> control);
  void SetControlable(bool isControlable);

  void ShowReceivingInputWindow(const InputMappingItemView& item);
  /// A line below the list; empty for none.
  void ShowNote(const std::string& note);

  void CheckApply();
  void CheckBack();

 private:
  void OnUpdate() override;
  bool IsAnItemSelected() const;
  /// 1 or -1.
  void TurnCategory(int direction);
  Routine CategoryUpdated();
  void Ask(const std::string& textId, List<ChoiceData> choices);
  void TakeBackControl(Ref<Button> selected);

  Ref<InputMappingItemView> _templateItem;
  Ref<Label> _currentCategoryTitle;
  Ref<SceneObject> _receivingInputWindow;
  Ref<Label> _receivingInputInformation, _note;
  Ref<Button> _applyButton, _defaultButton, _backButton;
  Ref<Image> _leftArrow, _rightArrow;
  Color _arrowInactiveColor;
  Ref<Animator> _animator;

  // Grows to the largest category shown so far; spare rows are kept, switched off.
  List<Ref<InputMappingItemView>> _createdFields;
  // Kept because rows are made later, as larger categories come up, and each new one needs it.
  InputMappingItemView::OnClick _onClickAction;
  Callback<void()> _onApply, _onBack;
  // Without _controlable neither cancel nor turning works; _skipInput holds back sideways input
  // alone, and cancel still gets through.
  bool _skipInput = false, _controlable = true;
  Routine _turning;
};

}  // namespace gearlock
