/*
 * Checks how game events, focus, pause and settings steer the audio. The fixture adds its own
 * sound mappings and loads the sound template, whose handler turns relayed event names into
 * starting or stopping sounds. Tests then raise an event or set a shared variable and ask the
 * audio system what is playing, paused or how loud. The last test leaves the fixture aside and
 * inspects the mappings that ship with the content.
 */
#include "engine/audio/Audio.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/PauseExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameSettingVariable.h"
#include "game/presentation/sound/AudioData.h"
#include "game/presentation/widgets/UIStaticFunction.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

struct SoundEventsTest : testing::Test {
  SoundEventsTest() {
    // The mappings go in before the sound template is loaded, so that its handler finds them. The
    // unknown id before Bell checks that a missing sound does not keep the next one from playing.
    AssetStore::Current().AddData("Audio/Data", R"({
      "Test on": { "class": "SingleAudioData", "_audioID": ["No such sound", "Bell"], "TriggerList": ["Ring"] },
      "Test tune": { "class": "WorldAudioData", "_audioID": ["BGM World {0}"], "TriggerList": ["Ring"] },
      "Test off": { "class": "StopAudioData", "_audioID": ["Bell"], "TriggerList": ["Hush"] } })");
    // Sounds are held back without focus, so the tests start with it.
    PauseExtension::GetIsFocusVariable()->SetValue(true);
    game.Load(R"([ { "template": "Audio/Sound" } ])");
  }
  TestGame game{WithContent()};
  // Members are initialised in the order they are declared: the game has to stand above this line,
  // because it must exist before the current audio is asked for.
  Audio& audio = Audio::Current();
};

TEST_F(SoundEventsTest, EventsStartAndStopSoundsAndMusic) {
  // The biome fills the {0} of the music id, giving "BGM World desert", so it is set before the
  // event fires.
  VariableGetter::GetCurrentBiomeID()->SetValue("desert");
  GameEventRelayer::OnRelay()("Ring");
  EXPECT_TRUE(audio.IsPlaying("Bell"));
  EXPECT_EQ(audio.CurrentMusic()->Id(), "BGM World desert");
  GameEventRelayer::OnRelay()("Hush");
  EXPECT_FALSE(audio.IsPlaying("Bell"));
}

// A sound asked for without focus is kept and played when focus returns. Lost focus pauses the
// music too, while the game's pause, still on at the end, holds only the gameplay effects.
TEST_F(SoundEventsTest, SoundsWaitForTheFocusAndThePauseHoldsEffectsAlone) {
  PauseExtension::GetPauseVariable()->SetValue(true);
  PauseExtension::GetIsFocusVariable()->SetValue(false);
  UIStaticFunction::OnButtonConfirm();
  EXPECT_FALSE(audio.IsPlaying("UI Confirm"));
  EXPECT_TRUE(audio.IsCategoryPaused("Music"));
  PauseExtension::GetIsFocusVariable()->SetValue(true);
  EXPECT_TRUE(audio.IsPlaying("UI Confirm"));
  EXPECT_FALSE(audio.IsCategoryPaused("Music") || audio.IsCategoryPaused("SFX_UI"));
  EXPECT_TRUE(audio.IsCategoryPaused("SFX_Gameplay"));
}

// The second scene brings a handler of its own. The first must survive the change of scene and the
// newcomer must be gone after a frame.
TEST_F(SoundEventsTest, OneHandlerServesAllScenes) {
  const Ref first = &game.Get<SceneObject>("Sound");
  AssetStore::Current().AddScene("Next", R"({ "objects": [ { "template": "Audio/Sound", "name": "Second" } ] })");
  SceneManager::Load("Next");
  game.Step();
  EXPECT_TRUE(first);
  EXPECT_FALSE(SceneManager::FindByName("Second"));
}

TEST_F(SoundEventsTest, VolumesFollowTheSettings) {
  SaveGameSettingVariable::Get()->SetBGM(true, 0.25f);
  // Switched off wins over the volume of 1. The two categories are added, so a zero sum shows both
  // silent.
  SaveGameSettingVariable::Get()->SetSFX(false, 1);
  EXPECT_EQ(audio.CategoryVolume("Music"), 0.25f);
  EXPECT_EQ(audio.CategoryVolume("SFX_UI") + audio.CategoryVolume("SFX_Character"), 0);
}

// This builds a game of its own, since the fixture's mappings name a missing sound on purpose.
// Music may loop, but an effect whose first clip loops would not end by itself.
TEST(SoundContentTest, EveryMappingNamesSoundsThatExistAndEnd) {
  TestGame game(WithContent());
  const auto mappings = AssetStore::LoadFolder<AudioData>("Audio/Data");
  EXPECT_FALSE(mappings.IsEmpty());
  for (const auto& mapping : mappings) {
    for (const std::string& id : mapping->GetAudioIDs()) {
      const auto item = Audio::Current().FindItem(id);
      ASSERT_TRUE(item) << id;
      EXPECT_TRUE(item->IsMusic() || !item->clips[0]->IsLoop()) << id << " would go on for the rest of the game";
    }
  }
}

}  // namespace
}  // namespace gearlock
