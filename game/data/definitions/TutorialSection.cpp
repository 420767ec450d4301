/*
 * Raises the event channels that content ties to the steps of a tutorial's pages and sections.
 */
#include "game/data/definitions/TutorialSection.h"

namespace gearlock {

// Goes in list order; a channel listed twice is raised twice.
static void RaiseAll(const List<Ref<GameEvent>>& channels) {
  for (const Ref<GameEvent>& channel : channels) RaiseIfSet(channel);
}

void TutorialPage::Open() const { RaiseAll(_triggerOnStart); }
void TutorialPage::Next() const { RaiseAll(_triggerOnNext); }
void TutorialSection::StartSectionTutorial() const { RaiseAll(_triggerOnTutorialStart); }
void TutorialSection::EndSectionTutorial() const { RaiseAll(_triggerOnTutorialEnd); }

}  // namespace gearlock
