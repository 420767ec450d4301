#include "tests/engine/net/Crowd.h"

#include <fmt/ranges.h>

#include <map>

#include "engine/net/Describe.h"
#include "engine/scene/Scenes.h"

namespace crowd {

DESCRIBE(Token) {
  REPLICATED(sum, place, history, partner);
  REMOTE(Add, Anyone, Host);
  REMOTE(Decree, Host, Everyone);
  REMOTE(Wave, Anyone, Everyone);
  REMOTE(AskForSpeech, Anyone, Host);
  REMOTE(Speak, Host, Everyone);
  REMOTE(Steer, Holder, Everyone);
}

void Token::Add(int amount) {
  REMOTE_CALL(Add, amount);
  sum = sum + std::clamp(amount, -1000, 1000);
}
void Token::Decree(int value) {
  REMOTE_CALL(Decree, value);
  decree = value;
}

void Prepare() {
  constexpr std::string_view token = R"({ "components": { "NetworkObject": {}, "Token": {} } })";
  AssetStore::Current().AddTemplate("Token", token);
  AssetStore::Current().AddTemplate("Triple",
                                    fmt::format(R"({{ "template": "Token", "children": [ {0}, {0} ] }})", token));
  SceneManager::Current().LoadText(fmt::format("[ {0}, {0} ]", token));
}

void Token::Wave(int times) { REMOTE_CALL(Wave, times); }
void Token::AskForSpeech(int length) {
  REMOTE_CALL(AskForSpeech, length);
  List<int> words;
  while (words.Count() < std::min(length, 100)) words.Add(1'000'000 + words.Count());
  Speak(words);
}
void Token::Speak(List<int> words) { REMOTE_CALL(Speak, words); }
void Token::Steer(int value) {
  REMOTE_CALL(Steer, value);
  decree = value;
}

static List<Ref<Token>> Spawned() {
  List<Ref<Token>> tokens;
  for (const Ref<Token>& token : SceneManager::FindAll<Token>())
    if (token->IsSpawned()) tokens.Add(token);
  return tokens;
}

void Act(NetworkRunner& runner, std::mt19937& random) {
  const List<Ref<Token>> tokens = Spawned();
  if (tokens.Count() == 0) return;
  auto any = [&] { return tokens[int(random() % unsigned(tokens.Count()))]; };
  const Ref<Token> token = any(), other = any();
  if (!runner.IsHost()) return token->Add(int(random() % 10));

  const bool isPlaced = token->Network()->Id() >= 0x80000000;
  // Clients find what lies in an object by its place among the children, so only plain tokens at the top move.
  const bool isPlain = token->Name() == "Token(Clone)";
  auto spawn = [&] { return runner.Spawn(AssetStore::Load<SceneObject>(random() % 3 ? "Token" : "Triple")); };
  switch (random() % 10) {
    case 0:
    case 1:
      if (tokens.Count() < 40) spawn();
      break;
    case 2:
      if (!isPlaced) runner.Despawn(token->Network());
      break;
    case 3:
      token->place = Vector3(float(random() % 100) / 7, 0, -float(random() % 100));
      break;
    case 4:
      token->history.Edit().Add(int(random()));
      break;
    case 5:
      token->partner = other;
      break;
    case 6:
      token->Decree(int(random()));
      break;
    case 7:
      token->Network()->AssignInputAuthority(
          runner.ActivePlayers()[int(random() % unsigned(runner.ActivePlayers().Count()))]);
      break;
    case 8:
      if (isPlain && !other->GetObject().IsBelow(token->GetObject()))
        token->GetObject().SetParent(random() % 4 ? &other->GetObject() : &spawn()->GetObject());
      break;
    case 9:
      // It is put down in the moment in which its holder goes.
      if (Ref<SceneObject> holder = token->GetObject().Parent(); isPlain && holder) {
        token->GetObject().SetParent({});
        if (holder->Find<NetworkObject>()->Id() < 0x80000000) Destroy(holder);
      }
      break;
  }
}

std::string WorldState() {
  std::map<NetworkId, std::string> lines;
  for (const Ref<Token>& token : SceneManager::FindAll<Token>()) {
    if (!token->IsSpawned()) return "a token that is not spawned";
    const Ref<SceneObject> parent = token->GetObject().Parent();
    const Ref<Token> partner = token->partner;
    lines[token->Network()->Id()] =
        fmt::format("sum {} at {} {} history {} partner {} below {} held by {}", token->sum.Get(), token->place->x,
                    token->place->z, fmt::join(token->history.Get(), ","), partner ? partner->Network()->Id() : 0,
                    parent ? parent->Find<NetworkObject>()->Id() : 0, token->InputAuthority().id);
  }
  std::string picture;
  for (const auto& [id, line] : lines) picture += fmt::format("{}: {}\n", id, line);
  return picture;
}

}  // namespace crowd
