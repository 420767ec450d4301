// A host that does random things to a crowd of objects, and a way to tell whether all peers see the same.
#pragma once
#include <random>

#include "engine/asset/Assets.h"
#include "engine/net/NetworkBehaviour.h"
#include "engine/net/NetworkRunner.h"

namespace crowd {

using namespace engine;

class Token : public NetworkBehaviour {
  ENGINE_CLASS(Token, NetworkBehaviour)

 public:
  void Add(int amount);
  void Decree(int value);
  void Wave(int times);
  void AskForSpeech(int length);
  void Speak(List<int> words);
  void Steer(int value);

  Replicated<int> sum;
  Replicated<Vector3> place;
  Replicated<List<int>> history;
  Replicated<Ref<Token>> partner;
  int decree = 0;
};

/// The templates, and a scene with two tokens of its own.
void Prepare();
/// One random act of this peer.
void Act(NetworkRunner& runner, std::mt19937& random);
/// Every token with all that peers must agree on, a line each.
std::string WorldState();

}  // namespace crowd
