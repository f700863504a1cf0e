// Where an object stands: for the client (yellow), for the zone (blue), and its agent on the navigation mesh (green).
#include <cmath>

#include "base/Format.h"
#include "client/Control/SkillManager.h"
#include "client/Control/Targeting.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "client/World/FieldObject.h"
#include "engine/Drawing/Lines.h"
#include "engine/Figures/Shadows.h"
#include "frontend/field/Agent.h"
#include "frontend/field/FieldObjectGenerator.h"
#include "frontend/kit/Client.h"
#include "frontend/shell/ZelkorUtil.h"
#include "frontend/tools/Overlays.h"
#include "navigation/PathFinder/PathAgent.h"

using ClientLib::FieldObject, engine::Color, engine::Line, engine::Live, engine::Vector3, Util::Vec2;

namespace Overlays {
namespace {

Line& AddLine(GameObject& parent, const Str& name, const Color& color, float width, float endWidth) {
  Line& line = GameObject::Create(name, &parent).AddComponent<Line>();
  line.Color = line.EndColor = color, line.Width = width, line.EndWidth = endWidth;
  return line;
}

// Awake builds three marks below this object, and Update moves them each frame. The marks are its
// children, so they go with it when the field object is gone.
class Position_DEBUG final : public engine::Component {
 public:
  explicit Position_DEBUG(int32_t handle) : handle_(handle) {}

 private:
  // One of the three: a ring as wide as the object, and a line ahead.
  struct Mark {
    Live<GameObject> Place;
    Live<Line> Ring, Ahead;
    // The radius last drawn. It starts at 0, and Show passes on none below .1, so the first ring
    // of a mark is drawn without a special case.
    float Radius = 0;
  };

  void Awake() override {
    const auto make = [this](Mark& mark, const char* name, const Color& ring) {
      mark.Place = &GameObject::Create(Format("{0}_debug_{1}", handle_, name), &Object());
      mark.Ring = &AddLine(*mark.Place, "Radius", ring, kRing, kRing);
      mark.Ring->LiesFlat = true;
    };
    make(client_, "client_pos", {1, 1, 0, 1});
    make(server_, "server_pos", {0, 0, 1, 1});
    make(path_, "PathAgent", {0, 1, 0, 1});
    client_.Ahead = &AddLine(*client_.Place, "Ahead", {1, 0, 0, 1}, .1f, .01f);
    server_.Ahead = &AddLine(*server_.Place, "Ahead", {0, 0, 1, 1}, .1f, .01f);
  }

  void Update() override {
    const auto fo = client().GetFieldObject(handle_);
    // Without a field object there is nothing left to show, so the overlay removes itself. A
    // missing agent below only skips the frame, and the next one tries again.
    if (!fo) return Object().Destroy();
    const auto agent = FieldObjectGenerator::GetAgent(handle_);
    if (!agent) return;
    constexpr float kAbove = .025f;  // that equal ones can be told apart
    // Positions of the field object are flat, so all three marks borrow their height from the
    // agent.
    const float height = agent->Position().y;
    Show(client_, *fo, fo->Position(), height + kAbove);
    Show(server_, *fo, fo->ServerPosForDebug, height);
    // An object without a path agent shows the goal of its movement in green instead.
    Show(path_, *fo, fo->PathAgent ? fo->PathAgent->AgentPos() : fo->GoalMoveInfo.pos, height + kAbove);
    if (fo->IsMyPlayer()) ShowReach(*fo);
  }

  static void Circle(Mark& mark, float radius) {
    // Rebuilds the points only when the radius has changed by more than .01, since this runs every
    // frame.
    if (std::abs(mark.Radius - radius) <= .01f) return;
    mark.Radius = radius;
    constexpr int kSteps = 25;
    mark.Ring->Points.clear();
    // Runs to kSteps inclusive: 26 points, the last at the full turn on top of the first, which
    // closes the ring.
    for (int i = 0; i <= kSteps; ++i) {
      const float angle = static_cast<float>(i) * 2 * 3.14159265f / kSteps;
      // The line is drawn half its width further in, so that its outer edge lies on the radius.
      // For radius 1 the points lie at .974, and the line of .052 reaches from .948 to 1.
      mark.Ring->Points.push_back(Vector3{std::cos(angle), 0, std::sin(angle)} * (radius - kRing / 2));
    }
  }
  static void Show(Mark& mark, const FieldObject& fo, Vec2 place, float height) {
    mark.Place->Position(ZelkorUtil::ToVector3(place, height));
    // Only the client's and the zone's marks have a line ahead. It starts at the mark's own
    // origin, since the place has been moved already.
    if (mark.Ahead) mark.Ahead->Points = {{}, ZelkorUtil::ToVector3(fo.LookDir(), 0)};
    // A radius below .1 leaves the ring as it was last drawn.
    if (const auto radius = static_cast<float>(fo.Radius()); radius >= .1f) Circle(mark, radius);
  }

  // How far the player's skill reaches, and where it looks for targets.
  void ShowReach(const FieldObject& fo) {
    const ClientLib::Client& client = fo.Client();
    // The attack under way comes first. Without one it is the skill with which the player chases a
    // target, where an id of 0 means none.
    Ptr<const ClientLib::SkillInstance> skill = fo.CurrentAttackInstance.get();
    if (!skill && client.Targets->ChaseSkillId()) skill = client.SkillManager->FindSkillByClassID(client.Targets->ChaseSkillId());
    if (skill) {
      // Made once, when there is a skill for the first time, and reused for each later one.
      if (!reach_.Ring) {
        // The reach borrows the place of the client's mark and so moves along with it. Show is not
        // called for it, as it needs no position of its own.
        reach_.Place = client_.Place;
        reach_.Ring = &AddLine(*client_.Place, "MaxTargetRange", {1, 0, 0, 1}, kRing, kRing);
        reach_.Ring->LiesFlat = true;
        sight_ = &GameObject::Create("ChaseSight", client_.Place.get()).AddComponent<engine::AreaMark>();
        sight_->Area.Shape = engine::art::Area::Fan, sight_->Area.Color = {1, 1, 0, .25f}, sight_->Area.Fill = 1;
      }
      Circle(reach_, static_cast<float>(skill->MaxTargetRange()));
      sight_->Area.To = static_cast<float>(skill->GetOrDefault("ChaseSight"));
      sight_->Area.Angle = static_cast<float>(skill->GetOrDefault("AutoAlignLimitAngle", 45));
    }
    // Runs without a skill too, so that the fan last shown keeps turning with the player. With X
    // before Y the angle counts from the Y axis: looking along (0, 1) gives 0 degrees, along (1,
    // 0) gives 90.
    if (sight_) sight_->Area.Heading = static_cast<float>(std::atan2(fo.LookDir().X, fo.LookDir().Y)) * 57.29578f;
  }

  static constexpr float kRing = .052f;
  const int32_t handle_;
  Mark client_, server_, path_, reach_;
  Live<engine::AreaMark> sight_;
};

}  // namespace

GameObject& Position(int32_t handle) {
  return GameObject::Create(Format("{0}_debug", handle)).AddComponent<Position_DEBUG>(handle).Object();
}

}  // namespace Overlays
