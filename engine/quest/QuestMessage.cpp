#include "engine/quest/QuestMessage.h"

#include "engine/object/GameLocal.h"

namespace engine {

namespace {

GameLocal<Chain<void(const QuestMessage&)>> listeners;

}  // namespace

Chain<void(const QuestMessage&)>& QuestMessage::Listeners() { return listeners; }

void QuestMessage::Send(const QuestMessage& message) { listeners.Get().Invoke(message); }

}  // namespace engine
