#include <gtest/gtest.h>

#include "engine/Ui/Pictures.h"
#include "engine/Ui/Widget.h"
#include "frontend/widgets/FloatingText.h"

namespace {

TEST(FloatingText, RisesAndGoes) {
  const engine::Live<engine::GameObject> parent(&engine::GameObject::Create("Plate", &engine::Root::Window()));
  ShowFloatingText(*parent, "Level up", 40, 1, {1, 1, 0, 1});
  const engine::Live<engine::Label> label(parent->GetComponentsBelow<engine::Label>().at(0));
  EXPECT_EQ(label->Text, "Level up");
  engine::Scene::RunFrame(0.1f);
  const float before = label->Object().Position().y;
  engine::Scene::RunFrame(0.5f);
  EXPECT_GT(label->Object().Position().y, before + 5);
  for (int i = 0; i < 10; ++i) engine::Scene::RunFrame(0.1f);
  EXPECT_FALSE(label);
  parent->Destroy();
}

}  // namespace
