#include "engine/object/Describe.h"
#include "engine/quest/QuestGiver.h"
#include "engine/quest/QuestIndicator.h"
#include "engine/quest/QuestMessage.h"
#include "tests/support/TestGame.h"

using namespace engine;

namespace {

class CountedAction : public QuestAction {
  ENGINE_CLASS(CountedAction, QuestAction)

 public:
  void Execute() override { runs.Get().push_back(quest->id + " " + note); }
  std::string note;
  static inline GameLocal<std::vector<std::string>> runs;
};
DESCRIBE(CountedAction) { FIELDS(note); }

class Talker : public QuestGiver {
  ENGINE_CLASS(Talker, QuestGiver)

 public:
  void Record() { RecordQuestsByState(); }
};
DESCRIBE(Talker) {}

class Reader : public Component {
  ENGINE_CLASS(Reader, Component)

 public:
  void Read(std::string newText) { text = std::move(newText); }
  std::string text;
};
DESCRIBE(Reader) { OPERATIONS(Read); }

using Lines = std::vector<std::string>;

/// A hunt in two steps and a journal.
struct QuestGame : TestGame {
  QuestGame() {
    (*this)->Assets().AddData("Quest", R"({
      "Hunt": { "class": "Quest", "id": "SQ-hunt", "title": "The hunt",
        "nodes": [
          { "id": "kill", "text": "Destroy crabs", "counters": ["crabs"],
            "actions": { "Done": [ { "class": "CountedAction", "note": "crabs gone" } ] } },
          { "id": "report", "text": "Tell Mia", "counters": ["told"] } ],
        "counters": [
          { "name": "crabs", "maximum": 2, "message": "kill", "parameter": "crab" },
          { "name": "told", "message": "Greet", "parameter": "mia" } ],
        "actions": { "Active": [ { "class": "CountedAction", "note": "starts" } ],
                     "Successful": [ { "class": "CountedAction", "note": "ends" } ] } },
      "All": { "class": "QuestDatabase", "quests": ["Quest/Hunt"] } })");
    Load(R"([ { "name": "Hero", "tag": "Player", "components": { "QuestJournal": {} } },
              { "name": "Mia", "components": { "Talker": { "_id": "mia", "_quests": ["Quest/Hunt"] } } },
              { "name": "Crab", "components": { "QuestIndicator": { "_sign": "Sign", "_entityId": "crab", "_journal": "/Hero" } },
                "children": [ { "name": "Sign" } ] },
              { "name": "Panel", "components": { "Reader": {}, "QuestJournalDisplay": {
                  "_onTextChanged": [ { "to": "/Panel:Reader", "call": "Read" } ] } } } ])");
    for (const Ref<Quest>& quest : AssetStore::Load<QuestDatabase>("Quest/All")->quests) QuestDatabase::Register(quest);
  }
  QuestJournal& Journal() { return Get<QuestJournal>("Hero"); }
  Ref<Quest> Take() {
    Get<Talker>("Mia").GiveQuestToQuester(AssetStore::Load<Quest>("Quest/Hunt"), "hero", &Journal());
    return Journal().FindQuest("SQ-hunt");
  }
  static void Kill(const char* tank) { QuestMessage::Send({{}, {}, "kill", tank, {0}}); }
};

}  // namespace

TEST(Quest, StepsAreDoneInOrderAsMessagesFillTheirCounters) {
  QuestGame game;
  std::vector<std::string> notices;
  game.Journal().QuestAdded.Add([&](Ref<Quest> quest) { notices.push_back(quest->id); });
  game.Journal().NodeChangedState.Add([&](Ref<Quest>, Shared<QuestNode> node) {
    notices.push_back(node->id + (node->State() == QuestNodeState::Active ? " on" : " done"));
  });
  const Ref<Quest> quest = game.Take();
  EXPECT_EQ(quest->timesAccepted, 1);
  game.Kill("crab");
  game.Kill("whale");
  QuestMessage::Send({{}, {}, QuestMessage::kGreet, "mia", {}});  // too early to count
  EXPECT_EQ(quest->FindCounter("crabs")->Value(), 1);
  game.Kill("crab");
  EXPECT_EQ(quest->FirstActiveNode()->id, "report");
  game.Get<Talker>("Mia").StartDialogue({});
  EXPECT_EQ(quest->State(), QuestState::Successful);
  EXPECT_EQ(notices, (Lines{"SQ-hunt", "kill on", "kill done", "report on", "report done"}));
  EXPECT_EQ(CountedAction::runs.Get(), (Lines{"SQ-hunt starts", "SQ-hunt crabs gone", "SQ-hunt ends"}));
  EXPECT_EQ(AssetStore::Load<Quest>("Quest/Hunt")->State(), QuestState::WaitingToStart);
}

TEST(Quest, AStateWithoutNoticeIsOnlyWritten) {
  QuestGame game;
  const Ref<Quest> quest = game.Take();
  CountedAction::runs.Get().clear();
  quest->SetState(QuestState::Successful, false);
  EXPECT_EQ(CountedAction::runs.Get(), Lines{});
  game.Kill("crab");
  EXPECT_EQ(quest->FindCounter("crabs")->Value(), 0);
}

TEST(Quest, GiversOfferWhatTheJournalHoldsNeitherActiveNorSuccessful) {
  QuestGame game;
  Talker& mia = game.Get<Talker>("Mia");
  mia.StartDialogue({});
  EXPECT_EQ(mia.OfferableQuests().Count(), 1);
  const Ref<Quest> quest = game.Take();
  mia.Record();
  EXPECT_EQ(mia.OfferableQuests().Count(), 0);
  EXPECT_EQ(mia.ActiveQuests().Count(), 1);
  quest->SetState(QuestState::Failed);
  mia.Record();
  EXPECT_EQ(mia.OfferableQuests().Count(), 1);
  EXPECT_EQ(mia.CompletedQuests().Count(), 1);
  EXPECT_EQ(game.Take()->timesAccepted, 2);
  EXPECT_EQ(game.Journal().Quests().Count(), 1);
}

TEST(Quest, JournalsComeBackFromTheirText) {
  std::string text;
  {
    QuestGame game;
    game.Take();
    game.Kill("crab");
    text = game.Journal().RecordText();
  }
  QuestGame game;
  QuestJournal& journal = game.Journal();
  journal.ApplyText(text);
  for (const char* damaged : {"", "nonsense", "[1]", R"({"quests": 3})"}) journal.ApplyText(damaged);
  ASSERT_EQ(journal.Quests().Count(), 1);
  EXPECT_EQ(journal.RecordText(), text);
  game.Kill("crab");
  EXPECT_EQ(journal.FindQuest("SQ-hunt")->FirstActiveNode()->id, "report");
  EXPECT_EQ(CountedAction::runs.Get(), Lines{"SQ-hunt crabs gone"});  // loading runs no actions

  journal.ApplyText(R"({"quests":[{"id":"gone"},{"id":"SQ-hunt","state":99,"nodes":[],"counters":{"crabs":-4}},7]})");
  ASSERT_EQ(journal.Quests().Count(), 1);
  EXPECT_EQ(journal.Quests()[0]->State(), QuestState::Disabled);
}

TEST(Quest, SignsAndTheDisplayFollowTheJournal) {
  QuestGame game;
  const SceneObject& sign = game.Get<SceneObject>("Sign");
  EXPECT_FALSE(sign.IsActiveSelf());
  game.Take();
  EXPECT_TRUE(sign.IsActiveSelf());
  game.Get<QuestJournalDisplay>("Panel").Show(&game.Journal());
  game.Kill("crab");
  game.Step();
  EXPECT_EQ(game.Get<Reader>("Panel").text, "The hunt\nDestroy crabs 1/2");
  game.Kill("crab");
  game.Step();
  EXPECT_FALSE(sign.IsActiveSelf());
  EXPECT_EQ(game.Get<Reader>("Panel").text, "The hunt\nTell Mia");
}

TEST(Quest, ASignGoesWithItsOwnCounterWhileTheStepGoesOn) {
  QuestGame game;
  const Ref<Quest> quest = game.Take();
  quest->FindNode("kill")->counters.Add("told");
  game.Kill("crab");
  game.Kill("crab");
  EXPECT_FALSE(game.Get<SceneObject>("Sign").IsActiveSelf());
  EXPECT_EQ(quest->FirstActiveNode()->id, "kill");
}

TEST(Quest, OneThatBecameActiveWithoutNoticeCountsAsWell) {
  QuestGame game;
  const Ref<Quest> quest = AssetStore::Load<Quest>("Quest/Hunt")->Clone();
  game.Journal().AddQuest(quest);
  quest->SetState(QuestState::Active, false);
  game.Kill("crab");
  EXPECT_EQ(quest->FindCounter("crabs")->Value(), 1);
}
