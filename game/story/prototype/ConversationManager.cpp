/*
 * Plays a conversation line by line in speech bubbles. A trigger loads the data by name and hands
 * it to the manager, whose coroutine finds each line's actor by id, shows the bubble over it and
 * waits for a button. The actors involved are told when it starts and ends. The manager sits on
 * the same object as the bubble manager and shares its lifetime.
 */
#include "game/story/prototype/ConversationManager.h"

#include "engine/input/Input.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/story/cutscene/dialogue/ConversationBubble.h"

namespace gearlock {

DESCRIBE(ConversationData) { FIELDS(convs, convDataPath); }
DESCRIBE(ConversationActorsList) {}
DESCRIBE(ConversationManager) {}
DESCRIBE(GameEventTrigger) {
  FIELDS(events, _advanceButtons);
  OPERATIONS(StartConversation);
}

Ref<ConversationData> ConversationData::GetData(const std::string& name) {
  return AssetStore::Load<ConversationData>("ConvData/" + name);
}

List<Ref<IConversationActor>> ConversationActorsList::Actors() {
  // Searched anew at each call, so the result follows the actors present; without a list there are
  // none.
  return instance ? instance->GetObject().FindAllBelow<IConversationActor>() : List<Ref<IConversationActor>>();
}

Ref<IConversationActor> ConversationActorsList::GetCharacter(const std::string& id) {
  for (const Ref<IConversationActor>& actor : Actors())
    if (actor->GetID() == id) return actor;
  LogError("There is no actor " + id);
  return {};
}

void ConversationActorsList::ToggleAllActorsInput(bool isFree) {
  for (const Ref<IConversationActor>& actor : Actors()) {
    if (isFree)
      actor->ConversationInvolveEnd();
    else
      actor->ConversationInvolveStart();
  }
}

Ref<ConversationManager> ConversationManager::instance() {
  // OnWake sets _instance, so the return below counts on Add waking the component at once.
  if (!_instance) ConversationBubbleManager::Instance()->GetObject().Add<ConversationManager>();
  return _instance;
}

static bool IsAnyPressed(const List<std::string>& buttons) {
  const Input& input = Input::Current();
  // A press by any player counts.
  for (int id = 0; id < input.PlayerCount(); ++id)
    if (buttons.Any([&](const std::string& button) { return input.GetPlayer(id)->GetButtonDown(button); })) return true;
  return false;
}

void ConversationManager::StartConversation(Ref<ConversationData> data, List<std::string> buttons, Actors involved) {
  if (data) StartRoutine(ConversationCoroutine(data, std::move(buttons), std::move(involved)));
}

Routine ConversationManager::ConversationCoroutine(Ref<ConversationData> data, List<std::string> buttons,
                                                   Actors involved) {
  // A count and not a flag, because a conversation can start while another still runs, and
  // IsRunning must hold until the last has ended.
  ++_running;
  for (const Ref<IConversationActor>& actor : involved) actor->ConversationInvolveStart();
  const Ref<ConversationBubbleManager> bubbles = ConversationBubbleManager::Instance();
  Ref<SceneObject> lastSpeaker;
  for (const Conversation& line : data->convs) {
    const Ref<IConversationActor> actor = ConversationActorsList::GetCharacter(line.characterName);
    // The line is skipped without waiting for a press, and the bubble before it stays.
    if (!actor) continue;
    const Ref<SceneObject> speaker = actor->GetTransform();
    bubbles->ShowBubble(speaker, line.offset, line.characterName, GameTextManager::GetText(line.textID));
    // Only a change of speaker removes the old bubble, since ShowBubble reuses the one of the same
    // speaker. For lines by A, A and B, the bubble of A goes when B begins.
    if (lastSpeaker && lastSpeaker != speaker) bubbles->RemoveBubble(lastSpeaker);
    lastSpeaker = speaker;
    // Waits a frame before the first look at the buttons, so a press that started the conversation
    // doesn't also skip its first line.
    do co_await NextFrame();
    while (!IsAnyPressed(buttons));
    // Lets the frame of the press pass, so that after the last line the actors are released one
    // frame later.
    co_await NextFrame();
  }
  if (lastSpeaker) bubbles->RemoveBubble(lastSpeaker);
  // An actor may have been destroyed during the waits.
  for (const Ref<IConversationActor>& actor : involved)
    if (actor) actor->ConversationInvolveEnd();
  --_running;
}

void GameEventTrigger::StartConversation(std::string name) {
  const Ref<ConversationData> data = ConversationData::GetData(name);
  if (!data || data->convs.IsEmpty()) return;
  // Only the first line's speaker counts as involved; those who speak later are not told of the
  // start or the end.
  if (const Ref<IConversationActor> speaker = ConversationActorsList::GetCharacter(data->convs.First().characterName))
    ConversationManager::instance()->StartConversation(data, _advanceButtons, {speaker});
}

}  // namespace gearlock
