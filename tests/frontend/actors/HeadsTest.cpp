#include "engine/Drawing/Camera.h"
#include "engine/Figures/Controllers.h"
#include "frontend/actors/TestHeadScript.h"
#include "tests/support/ActorScene.h"

using namespace engine;

// One of five heads is seen, by the side from which one looks.
TEST(Heads, TurnWithTheView) {
  GameObject& eye = GameObject::Create("Eye");
  eye.AddComponent<Camera>().IsMain = true;
  GameObject& body = GameObject::Create("Body");
  Animator& moves = body.AddComponent<Animator>();
  moves.Controls(MakeController("A"));
  moves.Play(Sym("astd")), moves.Step(0);
  const TestHeadScript& head = Make<TestHeadScript>(body);
  std::string seen;
  for (int turn = 0; turn < 360; turn += 45) {
    body.Rotation(Quaternion::Euler(0, static_cast<float>(turn), 0));
    Scene::RunFrame(.1f);
    for (size_t i = 0; i < 5; ++i)
      if (head.heads[i]->Active()) seen += std::to_string(i) + (head.headRoot->LocalScale.x < 0 ? "m " : " ");
  }
  EXPECT_EQ(seen, "4 3m 2m 1m 0 1 2 3 ");
  body.Destroy(), eye.Destroy();
}
