#pragma once
#include "game/core/ui/BaseModel.h"
#include "game/data/definitions/TutorialSection.h"

namespace gearlock {

class TutorialData;

/// The course of one tutorial. Each section plays once; when all that channels can start are over, it is complete.
/// The channels that it raises may come back to it at once, and start or end sections.
class GameplayTutorialModel : public ChangeableBaseModel {
 public:
  explicit GameplayTutorialModel(Ref<TutorialData> tutorial) : CurrentTutorial(tutorial) {}

  /// Replaces the running section, without raising that one's end channels.
  void StartTutorial(int sectionIndex);
  void Next();
  void Previous();
  void EventTriggered(const std::string& triggerName);
  /// Without looking whether the tutorial is complete.
  void EndSectionTutorial();
  void CheckIsAllComplete();

  /// Null between sections.
  const TutorialPage* OpenPage() const { return _section ? _section->GetPage(_currentIndex) : nullptr; }
  bool HasNext() const { return _section && _section->HasNext(_currentIndex); }
  bool HasPrevious() const { return _section && _section->HasPrevious(_currentIndex); }
  bool IsEnd() const { return _section && _section->IsEnd(_currentIndex); }
  bool HasCountdown() const { return (HasNext() || IsEnd()) && GetAutoNextTime() > 0; }
  float GetAutoNextTime() const { return OpenPage() ? OpenPage()->AutoNextCountdown : 0; }
  // Whether a player asks for that in this frame.
  bool IsNext() const;
  bool IsPrevious() const;

  Chain<void(const TutorialPage&)> OnOpen;
  Chain<void()> OnClose, OnTutorialComplete;
  const Ref<TutorialData> CurrentTutorial;

 private:
  void Open(int pageIndex);

  const TutorialSection* _section = nullptr;  // the running one
  int _currentIndex = 0;
  List<int> _started;
};

}  // namespace gearlock
