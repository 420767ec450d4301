#pragma once
#include "game/core/events/EventPayloads.h"
#include "game/data/definitions/MissionData.h"

namespace engine {
class QuestJournal;
}

namespace gearlock {

class MissionList;
class MissionSingle;
class ScriptableRules;

/// Drafts the missions on offer, and puts the quest of the chosen one into the players' journal.
class QuestPicker : public Component {
  ENGINE_CLASS(QuestPicker, Component)

 public:
  using Missions = List<Ref<MissionSingle>>;

  /// An empty draft leaves the previous one in place.
  void NewDraft();
  /// May be longer than asked: every faction gets a mission, and those with a priority come on top, at the end.
  static Missions GetRandomMission(int targetMissionCount);
  /// Whether the players have the engines and maps for it.
  static bool CheckMissionOfferable(const MissionData& mission);
  static Missions GetMissionWithMinimumPriority(int priority, Missions missions);
  /// One of those with the highest priority, by chance.
  static Ref<MissionSingle> GetCurrentBestCandidateFromList(const Missions& missions);

  /// The main quest that was under way fails.
  void TakeQuest(Ref<Quest> takenQuest);
  void OnQuestTaken(QuestEventData event) { TakeQuest(event.Quest); }

 private:
  static constexpr int _Default_Mission_Count = 3;

  void OnStart() override;

  Ref<MissionList> _draftedMissions;
  List<Ref<ScriptableRules>> _bonusMissionCountRules;  // each that passes adds a mission
  Ref<QuestJournal> _playerJournal;                    // the one that lasts for the whole game unless set
};

}  // namespace gearlock
