/*
 * Components that start one piece of story or interface on demand: cutscenes and their music,
 * announcements, the pause screen, pop-ups, enemy intros, merchants and quest talks. Two of them
 * poll for Shift with a key; the others run through the operations they describe. They hand the
 * work to the game's own players, events and controllers, reached through static access or found
 * on the same object, so these have to be there first. Where something must not overlap, the
 * tester itself holds back until the last showing is over.
 */
#include "engine/input/Input.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/definitions/NPCData.h"
#include "game/data/registry/QueuePopUpExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/mainmenu/missions/GameQuestGiver.h"
#include "game/scenes/pause/UIPauseController.h"
#include "game/story/cutscene/CutsceneBGM.h"
#include "game/story/cutscene/CutsceneData.h"
#include "game/story/cutscene/CutscenePlayer.h"
#include "game/worldmap/view/EnemyIntroController.h"

namespace gearlock {

// Components that try one cutscene or screen by itself.

static bool IsPressedWithShift(KeyCode key) {
  // Only the left Shift counts. It may be held for long, but the key must go down in this very
  // frame, so holding both fires once.
  return Input::Current().GetKey(KeyCode::LeftShift) && Input::Current().GetKeyDown(key);
}

/// Shift+C plays the next of its cutscenes.
class TestCutsceneScript : public Component {
  ENGINE_CLASS(TestCutsceneScript, Component)

  void OnUpdate() override {
    if (isCutscenerunning || cutscenes.IsEmpty() || !IsPressedWithShift(KeyCode::C)) return;
    // Set before the call, so that a cutscene that ended within it would still leave the flag
    // cleared. While it is set, further key presses are ignored.
    isCutscenerunning = true;
    const Ref<CutscenePlayer> player = csPlayer ? csPlayer : *CutscenePlayer::instance;
    player->PlayCutscene(cutscenes[counter], {this, [this] { isCutscenerunning = false; }});
    // Three cutscenes play as 0, 1, 2, 0. The counter can be set beforehand to choose the first
    // one, but it is used as an index before it is wrapped, so it has to lie within the list.
    counter = (counter + 1) % cutscenes.Count();
  }

  List<Ref<CutsceneData>> cutscenes;
  int counter = 0;
  Ref<CutscenePlayer> csPlayer;  // else the game's

  bool isCutscenerunning = false;
};

DESCRIBE(TestCutsceneScript) { FIELDS(cutscenes, counter, csPlayer); }

class CutsceneUnitTest : public Component {
  ENGINE_CLASS(CutsceneUnitTest, Component)

  void PlayCutscene() { CutscenePlayer::instance->PlayCutscene(_cutsceneName); }

  std::string _cutsceneName;
};

DESCRIBE(CutsceneUnitTest) {
  FIELDS(_cutsceneName);
  OPERATIONS(PlayCutscene);
}

// Has a music player of its own, so the music can be heard without running a cutscene.
class CutsceneBGMTester : public Component {
  ENGINE_CLASS(CutsceneBGMTester, Component)

  void TestPlayBGM() { _bgmPlayer.Play(_playingCutsceneBGM); }
  void StopTestPlayBGM() { _bgmPlayer.Stop(); }

  std::string _playingCutsceneBGM;

  CutsceneBGM _bgmPlayer;
};

DESCRIBE(CutsceneBGMTester) {
  FIELDS(_playingCutsceneBGM);
  SOUND_IDS(_playingCutsceneBGM);
  OPERATIONS(TestPlayBGM, StopTestPlayBGM);
}

/// Shift with 1, 2 or 3 shows one of three objects for a moment.
class HeroAnnounceTester : public Component {
  ENGINE_CLASS(HeroAnnounceTester, Component)

  void OnUpdate() override {
    if (IsPressedWithShift(KeyCode::Alpha1)) Announce(Test1);
    if (IsPressedWithShift(KeyCode::Alpha2)) Announce(Test2);
    if (IsPressedWithShift(KeyCode::Alpha3)) Announce(Test3);
  }

  void Announce(Ref<SceneObject> shown) {
    // One showing at a time: a second one would overlap, or an earlier timer would hide it too
    // soon. If the keys 1 and 2 go down together, Test1 wins, as it is already active at the
    // second check.
    if (Test1->IsActiveInHierarchy() || Test2->IsActiveInHierarchy() || Test3->IsActiveInHierarchy()) return;
    shown->SetActive(true);
    // `shown` is captured by value because this call is long over when the timer runs out.
    CallLater(1.5f, {this, [shown] { shown->SetActive(false); }});
  }

  Ref<SceneObject> Test1, Test2, Test3;
};

DESCRIBE(HeroAnnounceTester) {
  FIELDS(Test1, Test2, Test3);
  REQUIRED(Test1, Test2, Test3);
}

/// Beside a UIPauseController.
class PauseTester : public Component {
  ENGINE_CLASS(PauseTester, Component)

  void Open() { Find<UIPauseController>()->SetActivePauseScreen(true); }
  void Close() { Find<UIPauseController>()->SetActivePauseScreen(false); }
};

DESCRIBE(PauseTester) { OPERATIONS(Open, Close); }

// Raises the upgrade pop-up event with the chosen item; showing something is left to whoever
// listens.
class QueuePopUpTester : public Component {
  ENGINE_CLASS(QueuePopUpTester, Component)

  void ShowProjectilePopUp() { QueuePopUpExtension::GetPopUpUpgradeEvent()->Raise(_testedProjectile); }

  Ref<ItemResourceData> _testedProjectile;
};

DESCRIBE(QueuePopUpTester) {
  FIELDS(_testedProjectile);
  REQUIRED(_testedProjectile);
  OPERATIONS(ShowProjectilePopUp);
}

// Passes its texts on unchanged to the controller on the same object, which REQUIRES asks for.
class EnemyIntroUnitTester : public Component {
  ENGINE_CLASS(EnemyIntroUnitTester, Component)

  void Animate() { Find<EnemyIntroController>()->Animate(TankID, Character1ID, Character2ID, Text, {}); }

  std::string TankID, Character1ID, Character2ID, Text;
};

DESCRIBE(EnemyIntroUnitTester) {
  FIELDS(TankID, Character1ID, Character2ID, Text);
  REQUIRES(EnemyIntroController);
  OPERATIONS(Animate);
}

class MerchantUnitTester : public Component {
  ENGINE_CLASS(MerchantUnitTester, Component)
  ASSET(GameEventMerchant, MerchantOpen, "EventTrigger/UI/Merchant/Trigger_Merchant_Open");

  void OpenMerchant() {
    // Set before either way of opening, so that the current character is right for the cutscene as
    // well as for the event.
    VariableGetter::GetCurrentNPCVariable()->value = NPCData::Get(MerchantName);
    // "NPC_Cook" becomes "Cook", which leads to the cutscenes "Cook-merchant" and
    // "Cook-merchant-bye". The event below takes the full name instead.
    const std::string id = Replace(MerchantName, "NPC_", "");
    const Ref<CutsceneData> greeting = CutscenePlayer::GetCutsceneData(id + "-merchant");
    // A character without a greeting goes straight to the merchant event, and no goodbye is
    // played.
    if (!greeting) return MerchantOpen()->Raise(MerchantName, {});
    // Joined in a fresh object, so that the greeting's own data isn't lengthened by a goodbye at
    // each visit.
    const Ref<CutsceneData> visit = CutsceneData::Create();
    visit->Concatenate(greeting);
    visit->Concatenate(CutscenePlayer::GetCutsceneData(id + "-merchant-bye"));
    CutscenePlayer::Play(visit);
  }

  std::string MerchantName;
};

DESCRIBE(MerchantUnitTester) {
  FIELDS(MerchantName);
  OPERATIONS(OpenMerchant);
}

/// Has a character talk about their side quests.
class QuestUnitTester : public Component {
  ENGINE_CLASS(QuestUnitTester, Component)

  void OpenMerchant() {
    // The quest giver is a component and needs an object to sit on, so a child is made for this
    // one talk.
    const Ref<SceneObject> character = NewObject(MerchantName, &GetObject());
    const Ref<GameQuestGiver> giver = character->Add<GameQuestGiver>();
    giver->SetUp(MerchantName);
    // The callback removes the child again. It holds its own reference, as the local one ends with
    // this method.
    giver->StartDialogueWithPlayer([character] { Destroy(character); });
  }

  std::string MerchantName;
};

DESCRIBE(QuestUnitTester) {
  FIELDS(MerchantName);
  OPERATIONS(OpenMerchant);
}

}  // namespace gearlock
