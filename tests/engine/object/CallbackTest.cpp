#include <gtest/gtest.h>

#include "engine/object/Callback.h"

using namespace engine;

namespace {

struct PlainEar : Record {
  ENGINE_CLASS(PlainEar, Record)

 public:
  virtual void Hear() {}
  void Leave(Chain<void()>& chain) { chain -= {this, &PlainEar::Hear}; }
};
struct KeenEar : PlainEar {
  ENGINE_CLASS(KeenEar, PlainEar)

 public:
  void Join(Chain<void()>& chain) { chain += {this, &KeenEar::Hear}; }
};
DESCRIBE(PlainEar) {}
DESCRIBE(KeenEar) {}

}  // namespace

TEST(Callback, OneOperationOfOneOwnerIsTheSameInItsClassAndInTheBase) {
  const Shared<KeenEar> one = Make<KeenEar>(), other = Make<KeenEar>();
  Chain<void()> chain;
  one->Join(chain);
  other->Leave(chain);
  EXPECT_EQ(chain.Count(), 1);
  one->Leave(chain);
  EXPECT_EQ(chain.Count(), 0);
}
