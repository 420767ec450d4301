#pragma once
#include "game/core/AssetPath.h"
#include "game/core/ui/BaseController.h"

namespace engine {
class CanvasGroup;
class Label;
}  // namespace engine

namespace gearlock {

class DraftingView;
class GainInfoController;
class GameEvent;
class UIPauseBlocker;

ENGINE_ENUM(DraftingMode, Adding, Removing, Upgrading);

/// Offers a few cards drawn from a list, of which the players pick a fixed number. In a session the host draws and
/// picks, and the clients look on.
class DraftingController : public BaseControllerScenebound {
  ENGINE_CLASS(DraftingController, BaseControllerScenebound)

 public:
  static constexpr const char* MOD_DRAFT_OPTION_ADDITION = "Drafting Option Addition";

  /// `onFinish` runs once, also when there is nothing to offer. It hides the screen, or shows the next draft.
  void Show(int pickCount, int currentSection, Callback<void()> onFinish, List<std::string> options,
            DraftingMode draftingMode = DraftingMode::Adding);
  /// The host's cards, to be looked at.
  void ClientDisplayDraftingOptions(const List<std::string>& options);
  void Hide();
  /// Until the screen is next enabled, no key or gamepad moves through the cards.
  void SetPlayerNull() { _readsPlayers = false; }

  /// How many cards are drawn: the base count and what relics add.
  int DraftingCount() const;
  void SetDraftingCount(int baseCount) { _draftPickCount = baseCount; }
  Ref<SceneObject> Root() const { return _root; }
  Ref<UIPauseBlocker> PauseBlocker();
  const List<Ref<DraftingView>>& Cards() const { return _views; }
  int GetPickedCount() const { return PickedCards().Count(); }

  void SelectOption(Ref<DraftingView> card);
  /// Takes what is picked.
  void SelectDraft();
  void EndDrafting();
  /// Afterwards: what was taken, a card at a time, until somebody has confirmed each.
  virtual void ShowResultPopup(GainInfoController& gains, Callback<void()> onFinished) const { onFinished(); }
  void UpdateInstruction();

 protected:
  virtual void CleanOptions(List<std::string>& options) const;
  virtual List<std::string> PickCandidates(int count, const List<std::string>& options, int section) const {
    return {};
  }
  virtual void AddSelected() {}
  virtual void RemoveSelected() {}
  virtual void InitView(DraftingView& card, const std::string& id);

  List<Ref<DraftingView>> PickedCards() const;
  List<std::string> PickedIds() const;

  float _deadZone = 0.2f;  // of the axis that moves through the cards

 private:
  enum class Phase { Closed, Watching, Picking, Confirming, Committing };

  void OnWake() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnUpdate() override;
  void OnPause();

  void Open(const List<std::string>& candidates, Phase phase);
  void CreateOptions(const List<std::string>& candidates);
  void FitCards();
  Routine IEWaitToClose();
  void MoveCursor();
  void SetLocked(bool isLocked);
  void ShowConfirmation();
  void OnDeclined();
  Routine SetViewInteractible();
  Routine EndDraftingCorout();

  Ref<SceneObject> _root;
  Ref<CanvasGroup> _canvasGroup;
  Ref<SceneObject> _itemPickerContainer;
  int _draftPickCount = 3;
  Ref<DraftingView> _itemPickerElementPrefab;
  Ref<Label> titleText;
  Ref<GameEvent> _selectDraftStartEvent, _selectDraftDoneEvent;

  List<Ref<DraftingView>> _views;
  Phase _phase = Phase::Closed;
  int _maxPick = 1;
  Callback<void()> _onFinish;
  DraftingMode _draftingMode = DraftingMode::Adding;
  bool _readsPlayers = true;
  int _cursor = 0;
  float _stepDelay = 0;  // seconds until the cursor may move again
  bool _isAxisHeld = false;
};

}  // namespace gearlock
