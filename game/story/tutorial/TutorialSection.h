#pragma once
#include "engine/ui/Label.h"
#include "game/core/events/GameEvent.h"

namespace gearlock {

struct TutorialPage {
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

/// Pages of a tutorial that are shown in one go.
/// Unfinished: nothing shows tutorials yet.
struct TutorialSection {
  List<TutorialPage> _sectionTutorials;
  List<std::string> ForcePlayOnEvent, ForceEndOnEvent;  // names of channels
  List<Ref<GameEvent>> _triggerOnTutorialStart, _triggerOnTutorialEnd;
  ENGINE_STRUCT(TutorialSection, _sectionTutorials, ForcePlayOnEvent, ForceEndOnEvent, _triggerOnTutorialStart,
                _triggerOnTutorialEnd)
};

}  // namespace gearlock
