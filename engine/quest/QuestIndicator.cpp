#include "engine/quest/QuestIndicator.h"

#include "engine/object/Describe.h"

namespace engine {

DESCRIBE(QuestIndicator) {
  FIELDS(_sign, _entityId, _journal);
  OPERATIONS(Refresh, Hide);
}

DESCRIBE(QuestJournalDisplay) {
  FIELDS(_panel, _titleColor, _onTextChanged);
  OPERATIONS(Show, Hide);
}

namespace {

GameLocal<Chain<void()>> refreshes;

}  // namespace

void QuestIndicator::OnWake() {
  refreshes.Get().Add({this, &QuestIndicator::Refresh});
  Refresh();
}

void QuestIndicator::RefreshAll() { refreshes.Get().Invoke(); }

void QuestIndicator::SetUp(const std::string& entityId, const Ref<QuestJournal>& journal) {
  _entityId = entityId;
  _journal = journal;
  Refresh();
}

bool QuestIndicator::IsAskedFor() const {
  if (!_journal || _entityId.empty()) return false;
  return _journal->Quests().Any([&](const Ref<Quest>& quest) {
    const Shared<QuestNode> node = quest && quest->State() == QuestState::Active ? quest->FirstActiveNode() : nullptr;
    return node && node->counters.Any([&](const std::string& name) {
      const Shared<QuestCounter> counter = quest->FindCounter(name);
      return counter && !counter->IsFull() && counter->parameter == _entityId;
    });
  });
}

void QuestIndicator::Refresh() {
  if (_sign) _sign->SetActive(IsAskedFor());
}

void QuestIndicator::Hide() {
  if (_sign) _sign->SetActive(false);
}

void QuestJournalDisplay::Show(const Ref<QuestJournal>& journal) {
  _journal = journal;
  _tasks.Clear();
  if (_panel) _panel->SetActive(true);
  OnUpdate();
}

void QuestJournalDisplay::ShowTasks(const List<QuestTask>& tasks) {
  _journal = {};
  _tasks = tasks;
  if (_panel) _panel->SetActive(true);
  OnUpdate();
}

void QuestJournalDisplay::Hide() {
  _journal = {};
  _tasks.Clear();
  if (_panel) _panel->SetActive(false);
}

std::string QuestJournalDisplay::Text() const {
  std::string text;
  const auto shown = [this](const std::string& words) { return Translate ? Translate(words) : words; };
  for (const QuestTask& task : _journal ? _journal->Tasks() : _tasks) {
    if (!text.empty()) text += "\n";
    const std::string title = shown(task.title);
    text += _titleColor.empty() ? title : fmt::format("<color={}>{}</color>", _titleColor, title);
    if (!task.text.empty()) text += "\n" + shown(task.text);
    text += task.counts;
  }
  return text;
}

void QuestJournalDisplay::OnUpdate() {
  if (!_journal && _tasks.IsEmpty()) return;
  std::string text = Text();
  if (text == _text) return;
  _text = std::move(text);
  _onTextChanged(_text);
}

}  // namespace engine
