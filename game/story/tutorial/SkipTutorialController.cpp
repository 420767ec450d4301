/*
 * Offers a way out of the first tutorial: a button press leads to a question, and a yes writes the
 * prepared documents and raises the exit trigger. Whether the view is active decides if the button
 * is heeded, and hiding the view also withdraws an open question.
 */
#include "game/story/tutorial/SkipTutorialController.h"

#include "engine/object/Describe.h"
#include "engine/ui/ScreenLock.h"
#include "game/core/events/GameEvent.h"
#include "game/core/input/InputButtons.h"
#include "game/core/util/StringCipher.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/PlatformStorage.h"
#include "game/story/cutscene/SkipConfirmationBox.h"

namespace gearlock {

DESCRIBE(SkipTutorialController) {
  FIELDS(saveFiles, _storage, _gameplayExitTrigger, _view, _question, onTutorialSkip);
  OPERATIONS(AskToSkip, SkipTutorial, SetPlatformStorage, EnableView);
}

void SkipTutorialController::OnWake() {
  // The first instance stays in charge; a later one removes itself.
  if (Instance) return Destroy(this);
  Instance = this;
  EnableView(false);
}

void SkipTutorialController::OnStart() { EnableView(TutorialExtension::IsInFirstTutorial()); }

void SkipTutorialController::EnableView(bool isShown) {
  if (_view) _view->SetActive(isShown);
  if (isShown) return;
  // The routine is stopped along with the question, so nothing waits for an answer that can no
  // longer be given.
  _asking.Stop();
  if (_question) _question->Hide();
}

// The map's overview button, which has no other use in a battle.
void SkipTutorialController::OnUpdate() {
  if (!_view || !_view->IsActiveSelf() || Time::Scale() <= 0) return;
  if (VariableGetter::GetActivePlayerDataSet()->TakePress(InputButtons::ZoomInOut)) AskToSkip();
}

void SkipTutorialController::AskToSkip() {
  if (ScreenLock::IsLockedOut(GetObject())) return;  // nor could the question be answered
  if (!_question) return SkipTutorial();
  // While a question is open, further presses don't ask again. Without a question box, the skip
  // above happens unasked.
  if (_asking.IsDone()) _asking = StartRoutine(Ask());
}

Routine SkipTutorialController::Ask() {
  const auto answer = Make<SkipReturnValue>();
  co_await _question->SkipConfirmation(answer);
  if (answer->isSkipped) SkipTutorial();
}

void SkipTutorialController::SkipTutorial() {
  OverwriteSaveFile({this, [this] {
                       LogInfo("Save file overriden");
                       // Without an exit trigger the documents are still written, but the view
                       // stays and onTutorialSkip isn't raised.
                       if (!_gameplayExitTrigger) return;
                       _gameplayExitTrigger->Raise();
                       EnableView(false);
                       onTutorialSkip();
                     }});
}

void SkipTutorialController::OverwriteSaveFile(Callback<void()> onComplete) {
  // An empty prepared file leaves the stored document of its name as it is. The callback runs
  // after the loop even if nothing was written, so the skip also works without storage or files.
  for (const Ref<TextAsset>& file : saveFiles)
    if (_storage && file && !file->text.empty())
      _storage->SaveData(file->Name(), StringCipher::Encrypt(file->text), {});
  onComplete();
}

}  // namespace gearlock
