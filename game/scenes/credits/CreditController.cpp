// The credits' scene and the way to it. Only content names these classes, so they have no header.
#include "game/core/events/GameEvent.h"
#include "game/data/definitions/FactionData.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/scenes/credits/CreditView.h"
#include "game/session/Role.h"
#include "game/session/analytics/AnalyticsTracker.h"

namespace gearlock {

/// Decides what follows a won run: the credits after a mission that ends the story, else the menu.
class CreditGate : public Component {
  ENGINE_CLASS(CreditGate, Component)

  /// The story is the host's.
  static bool IsFinale() {
    const auto endsTheStory = [](const StringBoolPair& flag) { return flag.y && flag.x.starts_with("Ending_"); };
    return MissionData::Current().UpdatedFlagsOnCompleted().Any(endsTheStory) && !Role::IsGuestOnRun();
  }

  void Decide() {
    if (IsFinale())
      _onFinale();
    else
      _onOther();
  }

  WiredEvent<> _onFinale, _onOther;
};
DESCRIBE(CreditGate) {
  FIELDS(_onFinale, _onOther);
  OPERATIONS(Decide);
}

struct CreditObjectFactionMap {
  std::string factionID;
  std::string objectPath;  // below "CreditObject"
  ENGINE_STRUCT(CreditObjectFactionMap, factionID, objectPath)
};

/// Places a decoration of the faction whose mission has ended the story.
class CreditObjectInstatiator : public Component {
  ENGINE_CLASS(CreditObjectInstatiator, Component)

 public:
  void TryInitialized() {
    if (std::exchange(isInitialized, true)) return;
    const Ref<FactionData> faction = MissionData::Current().FactionAffiliation();
    const std::string id = faction ? faction->GetID() : "Faction_Red";
    const int index = objectFactionMap.FindIndex([&](const auto& entry) { return entry.factionID == id; });
    if (index < 0) return;
    if (const auto decoration = AssetStore::Load<SceneObject>("CreditObject/" + objectFactionMap[index].objectPath))
      Copy(decoration, {.parent = &GetObject()});
  }

 private:
  void OnEnabled() override { TryInitialized(); }

  List<CreditObjectFactionMap> objectFactionMap;

  bool isInitialized = false;
};
DESCRIBE(CreditObjectInstatiator) { FIELDS(objectFactionMap); }

class CreditController : public Component {
  ENGINE_CLASS(CreditController, Component)

  void OnStart() override {
    if (_preload) {
      FindAllInstantiator();
      for (const auto& placer : _objectInstantiators) placer->TryInitialized();
    }
    _view->Show({this, &Self::TriggerFinished});
    if (AnalyticsTracker::Instance) AnalyticsTracker::Instance->Track(AnalyticsTracker::Actions::GameCompleted);
  }

  void FindAllInstantiator() {
    if (!_findContainer) return;
    for (const auto& placer : _findContainer->FindAllBelow<CreditObjectInstatiator>(true))
      if (!_objectInstantiators.Contains(placer)) _objectInstantiators.Add(placer);
  }

  void TriggerFinished() {
    if (!std::exchange(_onTransition, true)) _transitionEvent->Raise();
  }

  Ref<CreditView> _view;
  Ref<GameEvent> _transitionEvent;
  List<Ref<CreditObjectInstatiator>> _objectInstantiators;
  Ref<SceneObject> _findContainer;  // more of them are below it
  bool _preload = false;            // places all decorations at the start

  bool _onTransition = false;
};
DESCRIBE(CreditController) {
  FIELDS(_view, _transitionEvent, _objectInstantiators, _findContainer, _preload);
  REQUIRED(_view, _transitionEvent);
  OPERATIONS(FindAllInstantiator, TriggerFinished);
}

}  // namespace gearlock
