#pragma once
#include "game/character/IConversationActor.h"
#include "game/core/Core.h"

namespace gearlock {

struct Conversation {
  std::string textID;
  std::string characterName;  // the speaker's id, and the name on the bubble
  Vector3 offset;             // of the bubble from the speaker, in the world
  ENGINE_STRUCT(Conversation, textID, characterName, offset)
};

class ConversationData : public DataAsset {
  ENGINE_CLASS(ConversationData, DataAsset)

 public:
  /// None for an unknown name.
  static Ref<ConversationData> GetData(const std::string& name);

  List<Conversation> convs;
  std::string convDataPath;  // an author's note
};

/// Knows the actors below it by their ids. The one that woke last counts.
class ConversationActorsList : public Component {
  ENGINE_CLASS(ConversationActorsList, Component)

 public:
  static inline GameLocal<Ref<ConversationActorsList>> instance;

  /// None, with an error in the log, for an unknown id.
  static Ref<IConversationActor> GetCharacter(const std::string& id);
  static void ToggleAllActorsInput(bool isFree);

 private:
  void OnWake() override { instance = this; }
  static List<Ref<IConversationActor>> Actors();
};

/// Shows conversations as speech bubbles, a line at each press.
class ConversationManager : public Component {
  ENGINE_CLASS(ConversationManager, Component)

 public:
  using Actors = List<Ref<IConversationActor>>;

  /// Made on first use.
  static Ref<ConversationManager> instance();

  /// The buttons are names of input actions.
  void StartConversation(Ref<ConversationData> data, List<std::string> buttons, Actors involved);
  bool IsRunning() const { return _running > 0; }

 private:
  void OnWake() override { _instance = this; }
  Routine ConversationCoroutine(Ref<ConversationData> data, List<std::string> buttons, Actors involved);

  static inline GameLocal<Ref<ConversationManager>> _instance;

  int _running = 0;
};

/// Fires when anything enters its trigger.
class GameEventTrigger : public Component {
  ENGINE_CLASS(GameEventTrigger, Component)

 public:
  void StartConversation(std::string name);

 private:
  void OnTriggerEntered(Collider&) override { events(); }

  WiredEvent<> events;
  List<std::string> _advanceButtons{"Attack1", "Attack2"};
};

}  // namespace gearlock
