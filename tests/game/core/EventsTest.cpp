#include "game/battle/TypedListeners.h"
#include "game/core/events/GameEventRaiser.h"
#include "game/core/observable/ObservableObject.h"
#include "game/core/observable/RuntimeSet.h"
#include "game/core/observable/Variables.h"
#include "game/core/ui/BaseView.h"
#include "game/gameplay/GameEventManager.h"
#include "game/gameplay/GameplayManager.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

class EventDiary : public BaseView {
  ENGINE_CLASS(EventDiary, BaseView)

 public:
  void Note(const std::string& word) { text += word + " "; }
  void Count(int number) { Note(std::to_string(number)); }
  void Invalidate() override {
    Note("draw");
    BaseView::Invalidate();
  }
  std::string Take() { return std::exchange(text, {}); }

 private:
  void AdditionalBaseModelSet(const Shared<IBaseModel>&) override { Note("bind"); }
  std::string text;
};
DESCRIBE(EventDiary) { OPERATIONS(Note, Count); }

struct EventsTest : testing::Test {
  EventsTest() {
    AssetStore::Current().AddData("", R"({ "Plain": "GameEvent", "Flag": "GameEventBool", "Number": "GameEventInt",
      "Word": "GameEventString", "Share": "GameEventFloat", "Off": "GameEvent" })");
    game.Load(R"([ { "name": "Diary", "components": { "EventDiary": {} } } ])");
    diary = &game.Get<EventDiary>("Diary");
    GameEventRelayer::OnRelay() += {diary, &EventDiary::Note};
  }
  template <class T = GameEvent>
  static T& Channel(const char* name) {
    return *AssetStore::Load<T>(name);
  }
  GameEventListener& Listen(const char* channel, std::string word, int priority = 0) {
    Ref<GameEventListener> listener = NewObject(word)->Add<GameEventListener>();
    listener->Priority = priority;
    listener->SetEventListened(&Channel(channel));
    listener->Response() += [this, word] { diary->Note(word); };
    return *listener;
  }

  TestGame game;
  EventDiary* diary;
};

TEST_F(EventsTest, ListenersHearByPriorityThenCallbacksThenTheRelay) {
  Channel("Plain").RegisterOnRaise([&] { diary->Note("code"); });
  Listen("Plain", "first");
  Listen("Plain", "urgent", 5);
  Listen("Plain", "second");
  Channel("Plain").Raise();
  EXPECT_EQ(diary->Take(), "urgent second first code Plain ");
}

TEST_F(EventsTest, AResponseMayEndOtherListeners) {
  GameEventListener &a = Listen("Plain", "a"), &b = Listen("Plain", "b"), &c = Listen("Plain", "c");
  c.RuntimeResponse += [&] {
    Destroy(&a.GetObject());
    b.SetActive(false);
    c.SetActive(false);
  };
  Channel("Plain").Raise();
  EXPECT_EQ(diary->Take(), "c Plain ");
}

TEST_F(EventsTest, AListenerThatReplacesOthersDuringARaiseDoesNotHearThatRaise) {
  GameEventListener& old = Listen("Plain", "old");
  Listen("Plain", "bystander");
  GameEventListener& leaving = Listen("Plain", "leaving");
  leaving.RuntimeResponse += [&] {
    Destroy(&old);
    Destroy(&leaving);
    Listen("Plain", "new");
  };
  Channel("Plain").Raise();
  EXPECT_EQ(diary->Take(), "leaving bystander Plain ");
  Channel("Plain").Raise();
  EXPECT_EQ(diary->Take(), "new bystander Plain ");
}

TEST_F(EventsTest, TypedChannelsCarryTheirPayloadAndRelayTheirOwnWay) {
  game.Load(R"([ { "name": "Ear", "components": { "EventDiary": {},
    "GameEventListenerInt": { "gameEvent": "Number", "response": [ { "to": ".:EventDiary", "call": "Count" } ] } } } ])");
  Listen("Flag", "plain");
  Channel<GameEventInt>("Number").Raise(7);
  Channel<GameEventInt>("Number").Raise();
  EXPECT_EQ(game.Get<EventDiary>("Ear").Take(), "7 ");
  EXPECT_EQ(diary->Take(), "Number Number Number ");

  Channel<GameEventBool>("Flag").Raise(true);
  Channel<GameEventString>("Word").Raise("");
  Channel<GameEventFloat>("Share").Raise1();
  EXPECT_EQ(diary->Take(), "Flag_True plain Flag Word Word_ Share ");
}

TEST_F(EventsTest, AListenerThatIsGivenAnotherChannelLeavesTheFirst) {
  const Ref<GameEventBool> first = &Channel<GameEventBool>("Flag"), second = AssetStore::Create<GameEventBool>();
  const Ref<GameEventListenerBool> listener = NewObject("Ear")->Add<GameEventListenerBool>();
  std::string values;
  listener->Response() += [&](bool value) { values += value ? "on " : "off "; };
  listener->SetGameEvent(first);
  listener->SetGameEvent(second);
  first->Raise(false);
  second->Raise(true);
  EXPECT_EQ(values, "on ");
}

TEST_F(EventsTest, StoryTriggersCountInTheGameplaySceneAloneAndOutlastIt) {
  constexpr auto kScene = R"([ { "components": { "GameEventManager": {} } },
    { "name": "Door", "components": { "EventTriggerer": { "trigger": "TEST_STAGE1_ENTRANCE_VN" } } } ])";
  const auto hasHappened = [] {
    return GameEventManager::instance->HasEventHappened(EventTriggerEnum::TEST_STAGE1_ENTRANCE_VN);
  };
  Scene& scene = game.Load(kScene);
  game.Get<EventTriggerer>("Door").Trigger();
  EXPECT_FALSE(hasHappened());
  game.Load(R"([ { "components": { "GameplayManager": { "enabled": false } } } ])");
  game.Get<EventTriggerer>("Door").Trigger();
  EXPECT_TRUE(hasHappened());

  game->Scenes().Unload(scene);
  game.Load(kScene);
  EXPECT_EQ(SceneManager::FindAll<GameEventManager>().Count(), 1);
  EXPECT_TRUE(hasHappened());
}

TEST_F(EventsTest, APersistentListenerHearsOnceEvenWhileInactive) {
  game.Load(R"([ { "name": "Ear", "components": { "EventDiary": {}, "GameEventListener": { "gameEvent": "Plain",
    "Persistent": true, "response": [ { "to": ".:EventDiary", "call": "Note", "args": ["heard"] } ] } } } ])");
  Channel("Plain").Raise();
  game.Get<SceneObject>("Ear").SetActive(false);
  Channel("Plain").Raise();
  EXPECT_EQ(game.Get<EventDiary>("Ear").Take(), "heard heard ");
}

TEST_F(EventsTest, RaisersIgnoreAFlickerAndKeepTheirCooldown) {
  game.Load(R"([
    { "name": "Raiser", "components": { "GameEventRaiser": { "_eventOnEnable": ["Plain", null], "_eventOnDisable": ["Off"] } } },
    { "name": "Slow", "active": false, "components": { "GameEventRaiserWithCooldown": { "_eventOnEnable": ["Plain"] } } } ])");
  SceneObject &raiser = game.Get<SceneObject>("Raiser"), &slow = game.Get<SceneObject>("Slow");
  raiser.SetActive(false);
  raiser.SetActive(true);
  game.Step(3);
  raiser.SetActive(false);
  EXPECT_EQ(diary->Take(), "Plain Off ");

  for (auto [seconds, raises] : {std::pair{0, true}, {300, false}, {650, true}, {1200, false}}) {
    game->Time().fixedRealTime = seconds;
    slow.SetActive(true);
    slow.SetActive(false);
    EXPECT_EQ(!diary->Take().empty(), raises) << seconds;
  }
}

TEST_F(EventsTest, VariablesNotifyOfEveryWriteAndMaskingDoesNotShow) {
  AssetStore::Current().AddData("", R"({ "Coins": { "class": "IntVariable", "_value": 3, "_isEncrypted": true } })");
  IntVariable& coins = Channel<IntVariable>("Coins");
  coins.SetOnValueChange([&] { diary->Count(coins.Value()); });
  IntVariable::InitSeed();
  coins.InvokeValueChange();
  coins.SetValue(5);
  coins.SetValue(5);
  IntVariable::InitSeed();
  EXPECT_EQ(coins.Value(), 5);
  coins.Clear();
  EXPECT_EQ(diary->Take(), "3 5 5 0 ");
}

TEST_F(EventsTest, AFixedValueFollowsItsVariableBeyondASmallMargin) {
  FloatValueClassable speed{1, FloatVariable::Create()};
  speed._floatValueClass->SetValue(1.0001f);
  EXPECT_FALSE(speed.TryCopyClassToStatic());
  speed._floatValueClass->SetValue(1.0002f);
  EXPECT_TRUE(speed.TryCopyClassToStatic());
  EXPECT_EQ(speed.StaticValue(), 1.0002f);
}

TEST_F(EventsTest, AWatcherReportsEachChangeOnce) {
  int health = 0, seen = -1;
  ObservableObject<int> watcher;
  watcher.getter = [&] { return health; };
  for (auto [value, isDirty] : {std::pair{0, false}, {5, true}, {5, false}, {0, true}}) {
    health = value;
    EXPECT_EQ(watcher.IsDirty(seen), isDirty) << value;
    EXPECT_EQ(seen, value);
  }
}

TEST_F(EventsTest, ASetHoldsEachOnceAndEmptiesFromTheFront) {
  Ref<RuntimeSetGameobject> set = AssetStore::Create<RuntimeSetGameobject>();
  set->SetOnValueChange([&] { diary->Count(set->Items().Count()); });
  set->SetOnValueRemoved([&](Ref<SceneObject> item) { diary->Note(item->Name()); });
  Ref<SceneObject> a = NewObject("a"), b = NewObject("b");
  set->RemoveItem(a);
  for (const auto& item : {a, b, a}) set->AddItem(item);
  set->ClearItem();
  EXPECT_EQ(diary->Take(), "1 2 a 1 b 0 ");
}

TEST_F(EventsTest, AViewRedrawsWhileItFollowsItsModel) {
  auto model = Make<ChangeableBaseModel>();
  diary->SetBaseModel(model);
  diary->Initiated();
  model->SetIsDirty(false);
  model->SetDirty();
  EXPECT_FALSE(model->IsDirty());
  diary->ClearValidateEvent();
  model->SetDirty();
  EXPECT_EQ(diary->Take(), "bind draw draw ");
}

TEST_F(EventsTest, AViewWithAnActingParentShowsAndHidesThatInPlaceOfItself) {
  game.Load(R"([ { "active": false, "children": [ { "name": "Frame", "children": [
    { "name": "Page", "components": { "EventDiary": { "_actingParent": ".." } } } ] } ] } ])");
  EventDiary& view = game.Get<EventDiary>("Page");
  EXPECT_TRUE(view.IsActive()) << "whatever lies above the frame";
  view.Deactivate();
  EXPECT_FALSE(view.IsActive());
  EXPECT_FALSE(game.Get<SceneObject>("Frame").IsActiveSelf());
  EXPECT_TRUE(view.GetObject().IsActiveSelf());
}

}  // namespace
}  // namespace gearlock
