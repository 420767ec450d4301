#include <gtest/gtest.h>

#include "engine/object/Types.h"
#include "engine/scene/SceneObject.h"

namespace engine {
namespace {

TEST(TypeNames, AreAsAnAuthorOfContentWouldWriteThem) {
  EXPECT_EQ(TypeOf<std::string>().name, "string");
  EXPECT_EQ((TypeOf<Map<std::string, List<Ref<SceneObject>>>>().name), "Map<string, List<SceneObject>>");
}

}  // namespace
}  // namespace engine
