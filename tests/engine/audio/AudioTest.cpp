#include "engine/audio/Audio.h"
#include "engine/audio/AudioMixer.h"
#include "engine/audio/AudioTriggers.h"
#include "engine/audio/Loudness.h"
#include "engine/data/Json.h"
#include "tests/support/TestGame.h"

using namespace engine;

namespace {

std::shared_ptr<const AudioCatalogue> ReadSounds(const char* items) {
  auto catalogue = std::make_shared<AudioCatalogue>();
  catalogue->AddInstruments(Json::Parse(R"({ "pipe": { "sustain": 1 } })"));
  catalogue->AddItems(Json::Parse(items));
  return catalogue;
}

constexpr const char* kSounds = R"({
  "Knock": { "category": "SFX_UI", "layers": [ { "hold": 0.3, "decay": 0.198 } ] },
  "Hum": { "category": "SFX_Gameplay", "loop": 1, "layers": [ { "pitch": 200, "length": 2, "sustain": 1 } ] },
  "Creak": { "category": "SFX_Gameplay", "layers": [ {} ] },
  "Song *": { "category": "Music", "song": { "tempo": 60, "step": 1, "order": ["A"], "parts": { "A": { "pipe": "A4 . . . A4 . . ." } } } }
})";

struct AudioTest : testing::Test {
  AudioTest() : audio(Audio::Current()) { audio.SetCatalogue(ReadSounds(kSounds)); }

  TestGame game;
  Audio& audio;
};

TEST_F(AudioTest, SoundsLastAsLongAsTheirClips) {
  EXPECT_FALSE(audio.Play("Nothing"));
  Shared<PlayingSound> knock = audio.Play("Knock", 1, 0.2f);
  EXPECT_NEAR(knock->Length(), 0.5f, 0.001f);
  game.Step(2, 0.1f);
  EXPECT_EQ(knock->Position(), 0) << "delayed";
  game.Step(4, 0.1f);
  EXPECT_NEAR(knock->Position(), 0.4f, 0.001f);
  EXPECT_TRUE(audio.IsPlaying("Knock"));
  game.Step(2, 0.1f);
  EXPECT_FALSE(knock->IsPlaying());
  EXPECT_FALSE(audio.IsPlaying("Knock"));
}

TEST_F(AudioTest, MusicGoesOnWhereItWasInterrupted) {
  audio.PlayMusic("Song One");
  game.Step(30, 0.1f);
  const float position = audio.CurrentMusic()->Position();
  EXPECT_NEAR(position, 3, 0.001f);
  Shared<PlayingSound> first = audio.CurrentMusic();
  audio.StopMusic(0.5f);
  EXPECT_FALSE(audio.CurrentMusic()) << "what fades out is over";

  Shared<PlayingSound> other = audio.PlayMusic("Song Two");
  EXPECT_EQ(audio.CurrentMusic()->Id(), "Song Two");
  game.Step(10, 0.1f);
  Shared<PlayingSound> unheard = audio.PlayMusic("Song Three");
  Shared<PlayingSound> resumed = audio.PlayMusic(first->Id(), 1, 0, position);
  EXPECT_FALSE(other->IsPlaying());
  game.Step(60, 0.1f);
  EXPECT_EQ(unheard->Position(), 0) << "another took its place in the same frame";
  EXPECT_NEAR(resumed->Position(), 1, 0.01f) << "eight seconds long, then from the start";
}

TEST_F(AudioTest, CategoriesPauseAndFade) {
  Shared<PlayingSound> hum = audio.Play("Hum"), knock = audio.Play("Knock");
  audio.SetCategoryVolume("SFX_Gameplay", 0.5f);
  audio.PauseCategory("SFX_Gameplay");
  game.Step(3, 0.1f);
  EXPECT_EQ(hum->Position(), 0);
  EXPECT_NEAR(knock->Position(), 0.3f, 0.001f);
  EXPECT_EQ(audio.HeardVolume("SFX_Gameplay"), 0);
  EXPECT_TRUE(audio.Play("Hum")) << "a loop is heard as soon as the pause ends";
  EXPECT_FALSE(audio.Play("Creak"));
  audio.UnpauseCategory("SFX_Gameplay");
  audio.FadeInCategory("SFX_Gameplay", 1);
  game.Step(5, 0.1f);
  EXPECT_NEAR(hum->Position(), 0.5f, 0.001f);
  EXPECT_NEAR(audio.HeardVolume("SFX_Gameplay"), 0.25f, 0.001f);
}

TEST_F(AudioTest, TheMixerBlendsSnapshotsByWeight) {
  game->Assets().AddData(
      "", R"({ "Mixer": "AudioMixer", "Quiet": { "class": "AudioMixerSnapshot", "volumes": { "Music": -40 } },
                                  "Plain": "AudioMixerSnapshot" })");
  const auto snapshot = [](const char* name) { return AssetStore::Load<AudioMixerSnapshot>(name); };
  AssetStore::Load<AudioMixer>("Mixer")->TransitionToSnapshots({snapshot("Quiet"), snapshot("Plain")}, {0.5f, 0.5f}, 1);
  game.Step(5, 0.1f);
  EXPECT_NEAR(audio.HeardVolume("Music"), std::pow(10.0f, -10 / 20.0f), 0.001f);
  game.Step(5, 0.1f);
  EXPECT_NEAR(audio.HeardVolume("Music"), 0.1f, 0.001f);
  AssetStore::Load<AudioMixer>("Mixer")->TransitionToSnapshots({snapshot("Plain")}, {1}, 0);
  EXPECT_EQ(audio.HeardVolume("Music"), 1);
}

TEST_F(AudioTest, TriggersShareASound) {
  game.Load(R"([
    { "name": "Box", "components": { "AudioObjectContainer": {} } },
    { "name": "Alarm", "active": false, "components": { "PlayAudioTrigger": { "audioID": "Hum" } } },
    { "name": "On", "active": false, "components": { "PlayAudioTrigger": { "audioID": "Hum", "addToContainer": true, "container": "/Box" } } },
    { "name": "Off", "active": false, "components": { "StopAudioTrigger": { "checkContainer": true, "container": "/Box" } } }
  ])");
  const auto flip = [&](const char* name, bool active) { game.Get<SceneObject>(name).SetActive(active); };
  flip("Alarm", true);
  EXPECT_TRUE(audio.IsPlaying("Hum"));
  flip("Alarm", false);
  EXPECT_FALSE(audio.IsPlaying("Hum")) << "sounds while its object is active";
  flip("On", true);
  flip("On", false);
  EXPECT_TRUE(audio.IsPlaying("Hum")) << "the container's sound waits for its stop trigger";
  flip("Off", true);
  EXPECT_FALSE(audio.IsPlaying("Hum"));
}

TEST_F(AudioTest, EffectsThatNoSceneUsesAreGivenBackAndMadeAgainBeforeTheyAreWanted) {
  audio.SetOutput(std::make_unique<AudioOutput>());
  const auto visit = [&](const char* scene) {
    game->Assets().AddScene(scene, R"({ "objects": [] })");
    SceneManager::Load(scene);
    game.Step(2);
  };
  const auto isKept = [&](const char* id) { return audio.FindItem(id)->clips[0]->Samples() != nullptr; };
  const auto comes = [&](const char* id) {
    for (int tries = 0; tries < 3000 && !isKept(id); ++tries)
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
    return isKept(id);
  };

  visit("Battle");
  ASSERT_TRUE(comes("Knock") && comes("Hum")) << "a new scene may want any";
  audio.Play("Knock");
  visit("Map");
  visit("Menu");
  audio.Play("Hum");
  visit("Battle");
  EXPECT_TRUE(isKept("Hum")) << "the scene before wanted it";
  visit("Map");
  EXPECT_FALSE(isKept("Hum"));
  EXPECT_TRUE(isKept("Knock"));
  visit("Menu");
  EXPECT_FALSE(isKept("Knock"));
  EXPECT_TRUE(comes("Hum"));
  visit("Battle");
  EXPECT_TRUE(comes("Knock")) << "without being played";
  audio.Preload("Hum");
  visit("Map");
  EXPECT_TRUE(isKept("Hum")) << "what was preloaded stays";
}

TEST_F(AudioTest, MusicThatWasOnlyPreloadedIsGivenBackToo) {
  std::string songs;
  for (int i = 0; i < 4; ++i)
    songs += fmt::format(
        R"({} "{}": {{ "category": "Music", "song": {{ "order": ["A"], "parts": {{ "A": {{ "pipe": "A4" }} }} }} }})",
        i ? "," : "", i);
  audio.SetCatalogue(ReadSounds(("{" + songs + "}").c_str()));
  audio.SetOutput(std::make_unique<AudioOutput>());
  const auto isKept = [&](const char* id) { return audio.FindItem(id)->clips[0]->Samples() != nullptr; };
  for (const char* id : {"0", "1", "2", "3"}) {
    audio.Preload(id);
    for (int tries = 0; tries < 3000 && !isKept(id); ++tries) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    ASSERT_TRUE(isKept(id));
  }
  EXPECT_FALSE(isKept("0"));
}

TEST(AudioOutput, MixesFromAnyPositionAndStopsWithoutAClick) {
  const auto hum = ReadSounds(kSounds)->Find("Hum")->clips[0];
  const auto samples = hum->Make();
  AudioOutput output;
  const auto voice = output.Start(hum, 0.9f, 1, false);
  voice->gain = 1;
  std::vector<float> frames(44100 * 2);
  output.Mix(frames.data(), 4410);  // the gain arrives
  output.Mix(frames.data(), 4410);
  EXPECT_NEAR(frames[200], samples->frames[200] / 32768.0f, 1e-4f) << "starts over at its end";
  voice->isOver = true;
  output.Mix(frames.data(), 4410);
  EXPECT_NEAR(frames[4409 * 2], 0, 0.001f);
  output.Mix(frames.data(), 4410);
  EXPECT_EQ(*std::max_element(frames.begin(), frames.begin() + 8820), 0);
}

TEST_F(AudioTest, ALoopThatIsTriggeredTwiceStillEnds) {
  game.Load(R"([{ "name": "Alarm", "components": { "PlayAudioTrigger": { "audioID": "Hum" } } }])");
  game.Get<PlayAudioTrigger>("Alarm").Play();
  game.Get<SceneObject>("Alarm").SetActive(false);
  EXPECT_FALSE(audio.IsPlaying("Hum"));
}

TEST(AudioOutput, AnEffectKeepsItsAttack) {
  const auto knock = ReadSounds(kSounds)->Find("Knock")->clips[0];
  const auto samples = knock->Make();
  AudioOutput output;
  output.Start(knock, 0, 1, false)->gain = 1;
  std::vector<float> frames(512 * 2);
  output.Mix(frames.data(), 512);
  EXPECT_NEAR(frames[250], samples->frames[250] / 32768.0f, 1e-4f);
}

TEST(AudioOutput, TooMuchAtOnceIsTurnedDownAndKeepsItsShape) {
  const auto hum = ReadSounds(kSounds)->Find("Hum")->clips[0];
  const auto samples = hum->Make();
  const float loudest =
      *std::max_element(&samples->frames[50000], &samples->frames[70000]) / 32768.0f;  // past the seam
  AudioOutput output;
  const auto voice = output.Start(hum, 0, 1, false);
  std::vector<float> frames(441 * 2);
  const auto expectGain = [&](float given, float heard, int blocks) {
    voice->gain = given;
    for (int block = 1; block < blocks; ++block) output.Mix(frames.data(), 441);
    const size_t start = static_cast<size_t>(voice->position) % samples->Frames() * 2;
    output.Mix(frames.data(), 441);
    for (size_t i = 0; i < frames.size(); ++i)
      ASSERT_NEAR(frames[i], samples->frames[start + i] / 32768.0f * heard, 0.03f) << given;
  };
  expectGain(4 / loudest, 0.8f / loudest, 80);
  expectGain(0.5f / loudest, 0.5f / loudest, 100);
}

TEST(Synth, NotesHaveTheirPitches) {
  for (const auto& [note, hertz] :
       {std::pair("A4", 440.0f), {"C4", 261.626f}, {"Bb3", 233.082f}, {"F#5", 739.989f}, {"H4", 0.0f}, {"C", 0.0f}})
    EXPECT_NEAR(NotePitch(note), hertz, 0.01f) << note;
}

TEST(Synth, TheGamesSoundsAreAsLoudAsTheySay) {
  const auto catalogue = AudioCatalogue::Open("content/sounds");
  EXPECT_FALSE(catalogue->Items().empty());
  for (const auto& item : catalogue->Items()) {
    for (const auto& clip : item->clips) {
      if (clip->Seconds() > 10) continue;  // music takes long to make
      const auto samples = clip->Make();
      SoundBuffer sound(samples->Frames());
      for (size_t i = 0; i < sound.Frames(); ++i) {
        sound.left[i] = samples->frames[i * 2] / 32768.0f;
        sound.right[i] = samples->frames[i * 2 + 1] / 32768.0f;
      }
      EXPECT_NEAR(MeasureLoudness(sound), clip->Loudness(), 1) << item->id;
      EXPECT_NEAR(sound.Seconds(), clip->Seconds(), 0.01f) << item->id;
      EXPECT_LT(std::abs(std::ranges::max(samples->frames, {}, [](int s) { return std::abs(s); })), 32767) << item->id;
    }
  }
}

}  // namespace
