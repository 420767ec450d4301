#include "engine/quest/Quest.h"

#include "engine/asset/Assets.h"
#include "engine/object/Describe.h"
#include "engine/object/GameLocal.h"
#include "engine/quest/QuestJournal.h"
#include "engine/quest/QuestMessage.h"

namespace engine {

DESCRIBE(QuestAction) {}

DESCRIBE(QuestCounter) { FIELDS(name, maximum, value, message, parameter); }

DESCRIBE(QuestNode) { FIELDS(id, internalName, text, state, counters, actions); }

DESCRIBE(Quest) {
  FIELDS(id, title, description, giverId, greeterId, group, timesAccepted, state, nodes, counters, actions);
}

DESCRIBE(QuestDatabase) { FIELDS(quests); }

namespace {

const List<Shared<QuestAction>> kNoActions;

GameLocal<Map<std::string, Ref<Quest>>> registered;

void Run(const List<Shared<QuestAction>>& actions) {
  const List<Shared<QuestAction>> all = actions;
  for (const Shared<QuestAction>& action : all)
    if (action) action->Execute();
}

}  // namespace

void QuestDatabase::Register(const Ref<Quest>& quest) {
  if (quest) registered.Get().Set(quest->id, quest);
}

Ref<Quest> QuestDatabase::Find(const std::string& id) {
  const Ref<Quest>* quest = registered.Get().Find(id);
  return quest ? *quest : Ref<Quest>();
}

void QuestCounter::SetValue(int newValue) {
  value = std::clamp(newValue, 0, std::max(0, maximum));
  if (!_quest) return;
  if (_quest->_journal) _quest->_journal->RefreshIndicators();
  _quest->Advance();
}

const List<Shared<QuestAction>>& QuestNode::Actions(QuestNodeState ofState) const {
  const auto* found = actions.Find(ofState);
  return found ? *found : kNoActions;
}

const List<Shared<QuestAction>>& Quest::Actions(QuestState ofState) const {
  const auto* found = actions.Find(ofState);
  return found ? *found : kNoActions;
}

void Quest::OnLoaded() {
  auto Own = [this](auto& lists) {
    for (auto& entry : lists)
      for (Shared<QuestAction>& action : entry.value)
        if (action) action->quest = this;
  };
  Own(actions);
  for (Shared<QuestNode>& node : nodes) {
    if (!node) continue;
    Own(node->actions);
    for (const std::string& name : node->counters)
      if (!FindCounter(name)) throw std::runtime_error("the quest has no counter \"" + name + "\"");
  }
  for (Shared<QuestCounter>& counter : counters)
    if (counter) counter->_quest = this;
}

Ref<Quest> Quest::Clone() { return AssetStore::Copy(Ref<Quest>(this)); }

Shared<QuestCounter> Quest::FindCounter(const std::string& name) const {
  for (const Shared<QuestCounter>& counter : counters)
    if (counter && counter->name == name) return counter;
  return {};
}

Shared<QuestNode> Quest::FindNode(const std::string& nodeId) const {
  for (const Shared<QuestNode>& node : nodes)
    if (node && node->id == nodeId) return node;
  return {};
}

Shared<QuestNode> Quest::FirstActiveNode() const {
  for (const Shared<QuestNode>& node : nodes)
    if (node && node->state == QuestNodeState::Active) return node;
  return {};
}

void Quest::SetState(QuestState newState, bool withNotice) {
  if (state == newState) return;
  state = newState;
  if (!withNotice) return;
  Run(Actions(state));
  if (_journal) _journal->RefreshIndicators();
  Advance();
}

void Quest::SetNodeState(QuestNode& node, QuestNodeState newState) {
  if (node.state == newState) return;
  node.state = newState;
  Run(node.Actions(newState));
  if (_journal) _journal->OnNodeStateChanged(this, &node);
}

/// Completes the active step when its counters are full, and starts the next one.
void Quest::Advance() {
  const List<Shared<QuestNode>> steps = nodes;
  for (const Shared<QuestNode>& node : steps) {
    if (!node) continue;
    if (state != QuestState::Active) return;  // an action has ended the quest
    if (node->state == QuestNodeState::Inactive) SetNodeState(*node, QuestNodeState::Active);
    if (node->state == QuestNodeState::Active) {
      const bool isOpen = node->counters.IsEmpty() || node->counters.Any([&](const std::string& name) {
        const Shared<QuestCounter> counter = FindCounter(name);
        return counter && !counter->IsFull();
      });
      if (isOpen) return;
      SetNodeState(*node, QuestNodeState::Done);
    }
  }
  if (!steps.IsEmpty()) SetState(QuestState::Successful);
}

void Quest::Hear(const QuestMessage& message) {
  if (!FirstActiveNode()) Advance();  // it may have become active without notice
  const Shared<QuestNode> node = FirstActiveNode();
  if (state != QuestState::Active || !node || message.message.empty()) return;
  const List<std::string> names = node->counters;
  for (const std::string& name : names) {
    const Shared<QuestCounter> counter = FindCounter(name);
    if (counter && counter->message == message.message &&
        (counter->parameter.empty() || counter->parameter == message.parameter))
      counter->SetValue(counter->value + 1);
  }
}

Json Quest::Progress() const {
  Json progress = Json::MakeObject();
  progress.Set("id", id);
  progress.Set("state", static_cast<int>(state));
  progress.Set("giver", giverId);
  progress.Set("greeter", greeterId);
  progress.Set("accepted", timesAccepted);
  Json& steps = progress.Set("nodes", Json::MakeObject());
  for (const Shared<QuestNode>& node : nodes)
    if (node) steps.Set(node->id, static_cast<int>(node->state));
  Json& counts = progress.Set("counters", Json::MakeObject());
  for (const Shared<QuestCounter>& counter : counters)
    if (counter) counts.Set(counter->name, counter->value);
  return progress;
}

void Quest::ApplyProgress(const Json& progress) {
  auto Text = [&](const char* name, std::string& text) {
    if (const Json* member = progress.Find(name); member && member->IsText()) text = member->AsText();
  };
  auto Number = [](const Json* object, const std::string& name, auto& number, int64_t most) {
    const Json* member = object ? object->Find(name) : nullptr;
    if (member && member->kind() == Json::Kind::Int)
      number = static_cast<std::decay_t<decltype(number)>>(std::clamp<int64_t>(member->AsInt(), 0, most));
  };
  Number(&progress, "state", state, static_cast<int>(QuestState::Disabled));
  Text("giver", giverId);
  Text("greeter", greeterId);
  Number(&progress, "accepted", timesAccepted, std::numeric_limits<int>::max());
  for (const Shared<QuestNode>& node : nodes)
    if (node) Number(progress.Find("nodes"), node->id, node->state, static_cast<int>(QuestNodeState::Done));
  for (const Shared<QuestCounter>& counter : counters)
    if (counter) Number(progress.Find("counters"), counter->name, counter->value, std::max(0, counter->maximum));
}

}  // namespace engine
