/*
 * Declares a panel that either adds or removes a modifier, with the same cards for both. The
 * caller decides which by calling SelectDraft or RemoveDraft from the callback it gives to
 * Activate.
 */
#pragma once
#include "game/core/ui/BaseController.h"

namespace engine {
class Label;
}  // namespace engine

namespace gearlock {

class GameEvent;
class GameEventString;
class ModifierData;
class ModifierOptionElementView;
class VariableModifiers;

/// A choice between two modifiers.
class WorldMapModifierOptionController : public BaseControllerScenebound {
  ENGINE_CLASS(WorldMapModifierOptionController, BaseControllerScenebound)

 public:
  using Modifiers = List<Ref<ModifierData>>;

  /// At most two, by chance.
  static Modifiers GetCandidatesFromPacks(const Ref<VariableModifiers>& pack);
  /// Without options it is done at once.
  void Activate(const std::string& title, const Modifiers& options, Callback<void(Ref<ModifierData>)> onChosen);
  void Deactivate() { SetActive(false); }
  // Differs from RemoveDraft only in the channel that receives the modifier's id.
  void SelectDraft(Ref<ModifierData> modifier) { Close(modifier, _activateModifier); }
  void RemoveDraft(Ref<ModifierData> modifier) { Close(modifier, _deactivateModifier); }

 private:
  void Close(const Ref<ModifierData>& chosen, const Ref<GameEventString>& channel);

  // Filled from the front; at least one is needed, as Activate selects the first.
  List<Ref<ModifierOptionElementView>> _views;
  Ref<Label> titleText;
  // These channels and the events below may be left unset, and are then passed over.
  Ref<GameEventString> _activateModifier, _deactivateModifier;
  Ref<GameEvent> _selectDraftStartEvent, _selectDraftDoneEvent;
};

}  // namespace gearlock
