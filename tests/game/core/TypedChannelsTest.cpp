/*
 * Raises every kind of typed channel with a blank payload and checks that a listener set up purely
 * from data passes it on to a second channel of the same kind. A table pairs each channel class
 * with its listener class and the expected record of raised channels, which Heard collects. A
 * separate test fixes when callbacks registered in code run in relation to that record.
 */
#include "game/battle/buffs/TankBuff.h"
#include "game/core/events/TypedEvents.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/presentation/effects/VFXSpawnerData.h"
#include "tests/support/Heard.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

// The pointer is never read. It only lets the compiler deduce the payload types from the
// listener's base class, and each payload is then value-initialised: false, zero, an empty string
// or null.
template <class Channel, class... Payload>
void RaiseBlank(Channel& channel, IEventListener<Payload...>*) {
  channel.Raise(Payload{}...);
}

// Hides the channel type behind a plain function without arguments, so that all kinds fit one
// table.
template <class Channel>
void RaiseIn() {
  RaiseBlank(*AssetStore::Load<Channel>("In"), static_cast<Channel::Listener*>(nullptr));
}

TEST(TypedChannels, ContentCanHearEveryKindAndHandItsPayloadOn) {
#define KIND(Name) "GameEvent" #Name, "GameEventListener" #Name, RaiseIn<GameEvent##Name>
  const struct {
    const char *channel, *listener;
    void (*raise)();
    // Out comes first because the listener relays while In is still being raised. Kinds that are
    // heard twice per raise, such as Bool with "Out_False Out", state their own record.
    const char* relayed = "Out In";
  } cases[] = {
      {KIND(AnimParam)},
      {KIND(Bool), "Out_False Out In_False In"},
      {KIND(Conveyor)},
      {KIND(Enemy)},
      {"GameEventEnemyBehavior", "GameEventListenerEnemyBehaviour", RaiseIn<GameEventEnemyBehavior>},
      {KIND(Float)},
      {KIND(GameObject)},
      {KIND(Int), "Out Out In In"},
      {KIND(ItemRes)},
      {KIND(ItemResInstanceData)},
      {KIND(Merchant)},
      {KIND(ModifierData)},
      {KIND(ProjectileMidAir)},
      {KIND(Quest)},
      {KIND(SceneCreated)},
      {KIND(Sound)},
      {KIND(Stage)},
      {KIND(StageData)},
      {KIND(String), "Out Out_ In In_"},
      {KIND(TankBuff), "Out Out In In"},
      {KIND(TankShoot)},
      {KIND(Transform)},
      {KIND(VFXSpawnerData), "Out Out In In"},
  };
#undef KIND
  for (const auto& c : cases) {
    SCOPED_TRACE(c.channel);
    // A new game for each kind keeps the assets In and Out of one case from reaching the next.
    TestGame game;
    AssetStore::Current().AddData("", fmt::format(R"({{ "In": "{0}", "Out": "{0}" }})", c.channel));
    game.Load(fmt::format(R"([ {{ "components": {{ "{}": {{ "gameEvent": "In",
      "response": [ {{ "to": "asset:Out", "call": "Raise" }} ] }} }} }} ])",
                          c.listener));
    Heard heard;
    c.raise();
    EXPECT_EQ(heard.Take(), c.relayed);
  }
}

TEST(TypedChannels, CodeCallbacksRunBeforeThePlainRaiseOrElseAfterTheRelay) {
  TestGame game;
  AssetStore::Current().AddData("", R"({ "Shot": "GameEventTankShoot", "Made": "GameEventItemResInstanceData" })");
  Heard heard;
  std::string relayedBefore;
  const auto note = [&](Shared<ItemResourceInstanceData>) { relayedBefore += "[" + heard.Take() + "]"; };
  const auto made = AssetStore::Load<GameEventItemResInstanceData>("Made");
  const auto shot = AssetStore::Load<GameEventTankShoot>("Shot");
  made->RegisterOnRaise(note);
  shot->RegisterOnRaise(note);
  made->Raise(nullptr);
  shot->Raise(nullptr);
  shot->Raise();
  // Take empties the record, so each bracket holds what was heard before that callback. Made was
  // already heard when its callback ran, Shot was not. The raise without a payload adds no third
  // bracket, so it skips the callback.
  EXPECT_EQ(relayedBefore, "[Made][]");
}

}  // namespace
}  // namespace gearlock
