#pragma once
#include "engine/ui/Label.h"
#include "game/core/events/GameEvent.h"

namespace gearlock {

struct TutorialPage {
  void Open() const;
  void Next() const;

  std::string Text;                        // a text id, or the text itself
  List<std::string> TextButtonMappingIds;  // whose glyphs fill "{0}", "{1}" …
  float FontSize = 0;                      // 0 keeps the label's
  LabelAlignment TextAligntment = LabelAlignment::Center;
  Vector2 BorderPosition;
  Vector2 PivotPosition{0.5f, 0.5f};
  float AutoNextCountdown = 0;  // seconds; 0 waits for the players
  bool BlockBack = false;
  bool End = false;  // of the section, whatever pages follow
  std::string CharacterPotraitName;
  List<Ref<GameEvent>> _triggerOnStart, _triggerOnNext;
  ENGINE_STRUCT(TutorialPage, Text, TextButtonMappingIds, FontSize, TextAligntment, BorderPosition, PivotPosition,
                AutoNextCountdown, BlockBack, End, CharacterPotraitName, _triggerOnStart, _triggerOnNext)
};

/// Pages of a tutorial that are shown in one go. A last page that is no end page stays until a channel ends it.
struct TutorialSection {
  /// Null beyond the last.
  const TutorialPage* GetPage(int index) const {
    return index < _sectionTutorials.Count() ? &_sectionTutorials[index] : nullptr;
  }
  bool IsEnd(int index) const { return GetPage(index) && GetPage(index)->End; }
  bool HasNext(int index) const { return GetPage(index + 1) != nullptr; }
  bool HasPrevious(int index) const { return index > 0 && !GetPage(index)->BlockBack; }
  void StartSectionTutorial() const;
  void EndSectionTutorial() const;

  List<TutorialPage> _sectionTutorials;
  List<std::string> ForcePlayOnEvent, ForceEndOnEvent;  // names of channels
  List<Ref<GameEvent>> _triggerOnTutorialStart, _triggerOnTutorialEnd;
  ENGINE_STRUCT(TutorialSection, _sectionTutorials, ForcePlayOnEvent, ForceEndOnEvent, _triggerOnTutorialStart,
                _triggerOnTutorialEnd)
};

}  // namespace gearlock
