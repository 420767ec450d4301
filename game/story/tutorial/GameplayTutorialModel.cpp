/*
 * Walks through the pages of a tutorial's sections, moved by page turns and by named triggers.
 * Raising the channels of a page or section may call back into this model, so the code compares
 * the current section or page with the one it held before and stops if they differ. Listeners
 * follow the course through OnOpen and OnClose.
 */
#include "game/story/tutorial/GameplayTutorialModel.h"

#include "game/core/input/InputButtons.h"
#include "game/data/definitions/TutorialData.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/VariableGetter.h"

namespace gearlock {

void GameplayTutorialModel::StartTutorial(int sectionIndex) {
  const TutorialSection* section = _section = &CurrentTutorial->Data()[sectionIndex];
  // Noted before the section raises its channels, so a trigger that comes back from them can't
  // start the same section again.
  _started.Add(sectionIndex);
  _currentIndex = 0;
  section->StartSectionTutorial();
  if (_section == section) Open(0);
}

void GameplayTutorialModel::Open(int pageIndex) {
  _currentIndex = pageIndex;
  const TutorialPage* page = OpenPage();
  if (!page) return;
  page->Open();
  if (OpenPage() == page) OnOpen(*page);
}

void GameplayTutorialModel::Next() {
  if (!HasNext() && !IsEnd()) return;
  const TutorialPage* page = OpenPage();
  page->Next();
  if (OpenPage() != page) return;
  OnClose();
  if (!page->End) return Open(_currentIndex + 1);
  EndSectionTutorial();
  CheckIsAllComplete();
}

void GameplayTutorialModel::Previous() {
  if (!HasPrevious()) return;
  OnClose();
  Open(_currentIndex - 1);
}

// One trigger can end the running section and start another. Only the first section that lists it
// is considered: if that one has been started, later ones with the same trigger stay untouched.
void GameplayTutorialModel::EventTriggered(const std::string& triggerName) {
  if (_section && _section->ForceEndOnEvent.Contains(triggerName)) {
    OnClose();
    EndSectionTutorial();
    CheckIsAllComplete();
  }
  const int section = CurrentTutorial->Data().FindIndex(
      [&](const TutorialSection& candidate) { return candidate.ForcePlayOnEvent.Contains(triggerName); });
  if (section < 0 || _started.Contains(section)) return;
  OnClose();
  StartTutorial(section);
}

void GameplayTutorialModel::EndSectionTutorial() {
  // The section is cleared before its end channels are raised, so a call that comes back from them
  // finds none running and can't end it twice.
  if (const TutorialSection* section = std::exchange(_section, nullptr)) section->EndSectionTutorial();
}

void GameplayTutorialModel::CheckIsAllComplete() {
  const List<TutorialSection>& sections = CurrentTutorial->Data();
  // Sections without a play trigger don't count. If only sections 1 and 2 of three have one, both
  // must have been started, but section 0 needn't.
  for (int i = 0; i < sections.Count(); ++i)
    if (!sections[i].ForcePlayOnEvent.IsEmpty() && !_started.Contains(i)) return;
  if (!_section) OnTutorialComplete();
}

bool GameplayTutorialModel::IsNext() const {
  return _section && VariableGetter::GetActivePlayerDataSet()->IsAnyButtonDown(InputButtons::NextTutorial);
}

bool GameplayTutorialModel::IsPrevious() const {
  return _section && VariableGetter::GetActivePlayerDataSet()->IsAnyButtonDown(InputButtons::PreviousTutorial);
}

}  // namespace gearlock
