// Every remote call and every replicated value that the program has, as no honest peer would send them. A new one is
// tried without anybody adding it here. The sanitizers tell of what doesn't crash by itself.
#include <deque>
#include <limits>
#include <random>

#include "engine/net/Describe.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/registry/PlayerDataSet.h"
#include "tests/game/enemy/Deck.h"
#include "tests/support/ScriptedPlayer.h"
#include "tests/support/TestRoom.h"

namespace gearlock {
namespace {

/// Makes wild values of any type by writing a plain one as content, bending that, and reading it back.
class Wilderness : ContentContext {
 public:
  // The same seed gives the same values in the same order, so a failure can be repeated.
  explicit Wilderness(int seed) : _random(seed) {}

  /// In the current game; the call travels like any other.
  void Call(NetworkBehaviour& target, const RemoteOperation& remote) {
    // A remote operation holds an index into the operations of its class, where the parameter
    // types are found.
    const Operation& operation = target.GetClass().Operations()[remote.operation];
    // Owns the values, while arguments has bare pointers to them. Both have to live until the call
    // is over.
    std::vector<std::shared_ptr<void>> values;
    std::vector<void*> arguments;
    for (const Type* type : operation.parameters) arguments.push_back(values.emplace_back(MakeValue(*type)).get());
    try {
      operation.Call(target, arguments.data());
    } catch (const std::exception&) {  // the sender's own trouble
    }
  }

  /// On the host, past the code that writes it.
  void Write(NetworkBehaviour& target, const ReplicatedMember& member) {
    // NoteWrite is named through a derived struct because it isn't open to outsiders. The pointer
    // still has the type of the base's member, so it can be called on any ReplicatedBase.
    struct Marker : ReplicatedBase {
      static auto Mark() { return &Marker::NoteWrite; }
    };
    // A separate value of the field's own type is made and then carried over as words, the form in
    // which it would come from the network.
    const std::shared_ptr<void> value = MakeValue(*target.GetClass().FindField(member.name)->type);
    WordWriter words(&_references);
    static_cast<ReplicatedBase*>(value.get())->Encode(words);
    // The offset counts from the Object part of the target, hence the cast to Object before the
    // bytes are added.
    auto& own =
        *reinterpret_cast<ReplicatedBase*>(reinterpret_cast<char*>(static_cast<Object*>(&target)) + member.offset);
    WordReader reader(words.words, &_references);
    // Decode only fills the member in. NoteWrite has to follow it, as after an ordinary write.
    own.Decode(reader);
    (own.*Marker::Mark())();
  }

 private:
  // Stands in for the table of networked objects: a reference is written as a single 0 and read
  // back as null. Read must take exactly the one word that Write puts there, or all that follows
  // would be read shifted.
  struct NoReferences : NetworkReferences {
    void Write(WordWriter& writer, Object*) override { writer.Word(0); }
    Ref<Object> Read(WordReader& reader) override { return reader.Word(), nullptr; }
  } _references;

  // Tries up to 20 bent contents and gives the first that the type accepts. If none fits, the
  // result is a plain new value, so the caller gets a usable one in any case.
  std::shared_ptr<void> MakeValue(const Type& type) {
    for (int attempt = 0; attempt < 20; ++attempt) {
      // Made anew in each attempt, since a Read that throws may have filled half of the last one.
      const std::shared_ptr<void> value = NewValue(type);
      try {
        // A reference needs no bending: any text leads to Resolve, which ignores it and picks an
        // object itself.
        type.Read(value.get(), type.IsReference() ? Json("any") : Bend(type.Write(value.get(), *this)), *this);
        return value;
      } catch (const std::exception&) {  // it was bent into something that the type can't hold
      }
    }
    return NewValue(type);
  }

  Json Bend(Json node) {
    constexpr int most = std::numeric_limits<int>::max();
    constexpr double infinity = std::numeric_limits<double>::infinity();
    if (node.IsBool()) return Pick({true, false});
    // Asked before IsNumber, so that an integer stays one. The smallest int is written as -most -
    // 1 because its positive counterpart doesn't fit into an int.
    if (node.kind() == Json::Kind::Int) return Pick({0, 1, 2, 3, -1, 77, 100'000, most, -most - 1});
    // As a float, 1e-40 is below the smallest normal number and -3e38 is close to the lowest.
    // Infinity minus infinity gives NaN.
    if (node.IsNumber()) return Pick({0.0, 1.0, -1.0, 20.0, 1e9, -3e38, 1e-40, infinity, infinity - infinity});
    if (node.IsText()) return Pick<std::string>({"", "Nobody", "../..", "0", "-1#|#", "{0}{9}", std::string(200, 'x')});
    if (node.IsObject())
      for (Json::Member& member : node.Members()) member.second = Bend(member.second);
    // An empty array doesn't tell what its items are, so one kind is guessed for the whole of it.
    // A wrong guess makes Read throw, and MakeValue tries again. An array with items keeps its
    // length.
    if (node.IsArray()) {
      const Json item = Pick<Json>({0, 0.0, "", Json::Parse("[0.0, 0.0, 0.0]"), Json::MakeObject()});
      if (node.Items().empty()) node.Items().resize(Pick({0, 1, 2, 30}), item);
      for (Json& each : node.Items()) each = Bend(each);
    }
    return node;
  }

  template <class T>
  T Pick(std::initializer_list<T> choices) {
    return choices.begin()[_random() % choices.size()];
  }

  Ref<Object> Resolve(const Json&, const Type& wanted) override {
    // Null is always a choice, which also keeps the count above 0 for the modulo below.
    List<Ref<Object>> fitting{nullptr};
    for (const Ref<NetworkObject>& network : SceneManager::FindAll<NetworkObject>(true)) {
      if (static_cast<const ReferenceType&>(wanted).Accepts(network->GetObject())) fitting.Add(&network->GetObject());
      for (Component* component : network->GetObject().Components())
        if (static_cast<const ReferenceType&>(wanted).Accepts(*component)) fitting.Add(component);
    }
    return fitting[static_cast<int>(_random() % fitting.Count())];
  }
  // Names aren't needed, as Resolve doesn't look at them.
  Json NameOf(const Ref<Object>&) override { return {}; }

  std::mt19937 _random;
};

constexpr int kHost = 0, kClient = 1, kTries = 12;

// The parameter is the peer that sends, and 1 - sender is the one that receives.
struct WildCalls : testing::TestWithParam<int> {
  // Runs prepare once in each of the two games, before they join. Messages aren't printed, as wild
  // calls cause a great many.
  void Meet(const std::function<void()>& prepare) {
    room.AddGames(2, [&] {
      Log::Current().SetPrinted(false);
      prepare();
    });
    room.Join();
  }
  void TearDown() override {
    // The errors were provoked, so they are cleared away before the test ends.
    for (const int game : {kHost, kClient}) room.On(game, [] { Log::Current().Clear(); });
  }

  /// Gives the errors that the other peer has logged meanwhile.
  std::string Attack(const Ref<NetworkBehaviour>& target) {
    const int sender = GetParam();
    std::string errors;
    for (const RemoteOperation& remote : target->GetClass().Remotes()) {
      // Asked before each try, because a wild call may already have ended the target.
      for (int i = 0; i < kTries && target && target->IsSpawned(); ++i)
        room.On(sender, [&] { wild.Call(*target, remote); });
      // Lets the calls reach the other peer before its log is read.
      room.Step(6);
      room.On(1 - sender, [&] {
        // Each text is noted once, however many tries have caused it.
        for (const LogEntry& entry : Log::Current().Entries())
          if (entry.level == LogLevel::Error && errors.find(entry.text) == errors.npos)
            errors += fmt::format("after {}: {}\n", remote.name, entry.text);
        // Otherwise the next operation would be blamed for these entries.
        Log::Current().Clear();
      });
    }
    return errors;
  }

  TestRoom room;
  Wilderness wild{GetParam()};
};

TEST_P(WildCalls, CrashNoClassThatStandsAlone) {
  for (const Class* kind : Class::All()) {
    if (kind->Remotes().empty()) continue;
    SCOPED_TRACE(kind->name);
    // The room is opened at the first class that has remote calls and serves all the later ones.
    if (room.Count() == 0) Meet([] {});
    // Both games need the template, since the client builds its own copy of what the host spawns.
    for (const int game : {kHost, kClient})
      room.On(game, [&] {
        AssetStore::Current().AddTemplate(kind->name,
                                          R"({ "components": { "NetworkObject": {}, ")" + kind->name + R"(": {} } })");
      });
    // The object is spawned for the sender's player, whose id is one above the peer's number: 0
    // becomes 1 and 1 becomes 2.
    const PlayerRef sender{GetParam() + 1};
    const Ref<NetworkObject> spawned = room.On(
        kHost, [&] { return room.Runner(kHost).Spawn(AssetStore::Load<SceneObject>(kind->name), {}, {}, sender); });
    const NetworkId id = spawned ? spawned->Id() : 0;
    room.Step(6);
    // Attacks through the sender's own copy. The errors that Attack returns are passed over: a
    // class without its surroundings may complain, as long as both runners stay alive.
    if (const Ref<NetworkObject> object = room.Runner(GetParam()).Find(id))
      for (const Ref<NetworkBehaviour>& target : object->GetObject().FindAll<NetworkBehaviour>())
        if (target) Attack(target);
    if (spawned) room.On(kHost, [&] { room.Runner(kHost).Despawn(spawned); });
    ASSERT_TRUE(room.HasRunner(kHost) && room.HasRunner(kClient));
  }
}

TEST_P(WildCalls, UpsetNoBattle) {
  // A deque doesn't move its elements when it grows at the end.
  std::deque<ScriptedPlayer> crew;
  Meet([&] { crew.emplace_back(room.Game(room.Count() - 1), 1); });
  for (const int game : {kHost, kClient}) room.On(game, [] { SceneManager::Load("GameplayScene"); });
  for (int frame = 0; frame < 25 * 60; ++frame) {
    for (const int game : {kHost, kClient}) room.On(game, [&] { crew[game].Play(); });
    room.Step();
  }

  // At most two targets of a class are attacked, or a battle with many alike would take too long.
  // Here, with all surroundings in place, an error in the log is a failure.
  Map<std::string, int> tried;
  for (const auto& target : room.On(GetParam(), [] { return SceneManager::FindAll<NetworkBehaviour>(true); }))
    if (target && target->IsSpawned() && ++tried.GetOrAdd(target->GetClass().name) <= 2) EXPECT_EQ(Attack(target), "");
  // Shows that the battle had really started and offered enough different classes.
  EXPECT_GT(tried.Count(), 15);
}

TEST(WildValues, CrashNoGuest) {
  TestRoom room;
  Wilderness wild(1);
  std::deque<ScriptedPlayer> crew;
  room.AddGames(2, [&] {
    Log::Current().SetPrinted(false);
    crew.emplace_back(room.Game(room.Count() - 1), 1);
  });
  room.Join();
  for (const int game : {kHost, kClient}) room.On(game, [] { SceneManager::Load("GameplayScene"); });
  for (int frame = 0; frame < 25 * 60; ++frame) {
    for (const int game : {kHost, kClient}) room.On(game, [&] { crew[game].Play(); });
    room.Step();
  }
  room.On(kHost, [] {
    for (const char* kind : {"Drone", "Mite", "Boar", "Slinger"}) CallBoarder(kind);
  });
  room.StepSeconds(2);
  int written = 0;
  for (int round = 0; round < kTries; ++round) {
    // The list is made before the writing starts, so a target may be gone when its turn comes.
    for (const auto& target : room.On(kHost, [] { return SceneManager::FindAll<NetworkBehaviour>(true); })) {
      if (!target || !target->IsSpawned()) continue;
      room.On(kHost, [&] {
        for (const ReplicatedMember& member : target->GetClass().Replicated()) wild.Write(*target, member), ++written;
        // Left to the last round, because the objects don't get their parents back.
        if (round == kTries - 1) target->GetObject().SetParent({});  // a health bar out of its canvas
      });
    }
    room.Step(6);
  }
  // Guards against passing with hardly anything written.
  EXPECT_GT(written, 1000);
  for (const int game : {kHost, kClient}) room.On(game, [] { Log::Current().Clear(); });
  ASSERT_TRUE(room.HasRunner(kClient));
}

TEST(WildValues, ClocksWithoutNumberDontFightOverTheGuestsQueue) {
  TestRoom room;
  Wilderness wild(1);
  room.AddGames(2);
  room.Join();
  int changes = 0;
  room.On(kClient, [&] {
    // Counts on the guest how often the queue is raised, from before the first clock exists.
    LoadData<GameEventItemResInstanceData>("Variable/Modifiers/Object/Trigger_ShotClock_Queued")
        ->RegisterOnRaise([&](const auto&) { ++changes; });
  });
  room.On(kHost, [&] {
    for (int i = 0; i < 20; ++i) {
      const Ref<NetworkObject> clock = room.Runner(kHost).Spawn(AssetStore::Load<SceneObject>("Devices/ShotClock"));
      for (const Ref<NetworkBehaviour>& mirror : clock->GetObject().FindAll<NetworkBehaviour>()) {
        mirror->SetEnabled(false);  // or it would tell the truth
        for (const ReplicatedMember& member : mirror->GetClass().Replicated()) wild.Write(*mirror, member);
      }
    }
  });
  // If each of the 20 clocks wrote its own value in each frame, 60 frames could bring 1200
  // changes. At most one per frame is allowed, and more than 0 shows that the values have arrived.
  constexpr int kFrames = 60;
  room.Step(kFrames);
  EXPECT_GT(changes, 0);
  EXPECT_LE(changes, kFrames);
}

INSTANTIATE_TEST_SUITE_P(From, WildCalls, testing::Values(kHost, kClient),
                         [](const auto& info) { return info.param == kHost ? "Host" : "Client"; });

}  // namespace
}  // namespace gearlock
