// Where automatic play goes, and which moves wait to be shown.
#include <algorithm>

#include "base/Format.h"
#include "client/Control/Movement.h"
#include "client/Quests/AutoProgressManager.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "client/Session/WorldClock.h"
#include "client/World/FieldObject.h"
#include "frontend/field/Agent.h"
#include "frontend/field/FieldObjectGenerator.h"
#include "frontend/kit/Client.h"
#include "frontend/shell/ZelkorUtil.h"
#include "frontend/tools/DebugOverlays.h"
#include "frontend/tools/Overlays.h"
#include "frontend/tools/Trail.h"

using engine::Color, engine::Line, engine::Live, engine::Vector3, Util::Vec2;

namespace Overlays {

Line& Trail::Get(std::vector<Live<Line>>& lines, size_t index, const char* kind, float width) {
  if (index >= lines.size()) {
    Line& line = GameObject::Create(Format("{0}{1}", look_.Name, kind), &Object()).AddComponent<Line>();
    line.IsInWorld = true, line.Color = line.EndColor = look_.Color, line.Width = line.EndWidth = width, line.CastsShadow = false;
    lines.push_back(&line);
  }
  lines[index]->Object().Active(true);
  return *lines[index];
}

void Trail::Show(const std::vector<Vec2>& points, float height) {
  constexpr float kThick = .125f, kThin = .0725f;
  const auto hide = [](const auto& lines, size_t used) {
    for (size_t i = used; i < lines.size(); ++i) lines[i]->Object().Active(false);
  };
  for (size_t i = 0; i < points.size(); ++i) {
    const Vector3 place = ZelkorUtil::ToVector3(points[i], height), up{0, look_.HalfHeight, 0};
    Get(marks_, i, "_VertCapsule", kThick).Points = {place - up, place + up};
    if (look_.Joins && i + 1 < points.size())
      Get(segments_, i, "_Segment", kThin).Points = {place, ZelkorUtil::ToVector3(points[i + 1], height) + up};
  }
  hide(marks_, points.size());
  hide(segments_, points.empty() ? 0 : points.size() - 1);
}

namespace {

float PlayerHeight() {
  const auto agent = FieldObjectGenerator::GetAgent(client().PlayerHandle);
  return agent ? agent->Position().y : 0;
}
Trail& MakeTrail(GameObject& parent, const Trail::Look& look) { return GameObject::Create(look.Name, &parent).AddComponent<Trail>(look); }

class AutoStatus_DEBUG final : public engine::Component {
  void Awake() override {
    const auto make = [this](const char* name, const Color& color, bool joins) { return &MakeTrail(Object(), {name, color, joins}); };
    events_ = make("EventPosition", {1, 1, 1, 1}, true);
    checks_ = make("CheckPoint", {0, 1, 0, 1}, false);
    ahead_ = make("RemainedEventPosition", {0, 0, 1, 1}, true);
    warp_ = make("NextLinkedWarpPos", {.5f, .5f, .5f, 1}, true);
  }

  void Update() override {
    if (!client().Player) return Object().Destroy();
    if (client().Movement->Destination()) ShowDestination(client().Movement->Destination()->DestPos);
    const auto status = client().AutoProgressManager->CurrentAutoProgressStatus();
    if (!status) return;
    const Vec2 player = client().Player->Position();
    const float height = PlayerHeight() + 2;

    if (const auto& events = status->ProgressData->EventPositions; !events.empty()) {
      events_->Show(events, height);
      std::vector<Vec2> ahead{player};
      ahead.insert(ahead.end(), events.begin() + static_cast<ptrdiff_t>(std::min(status->EventPosIdx(), events.size())), events.end());
      ahead_->Show(ahead, height);
    }
    if (const auto& all = status->ProgressData->GetCheckPoints(); !all.empty()) {
      std::vector<Vec2> rest;
      for (size_t i = 0; i < all.size(); ++i)
        if (!status->VisitedCheckPointIdxs().contains(static_cast<int32_t>(i))) rest.push_back(all[i]);
      checks_->Show(rest, height);
    }
    if (const auto warp = status->WarpAhead()) warp_->Show({player, *warp}, height);
  }

  void ShowDestination(const PathFinder::NavigationPoint& destination) {
    constexpr float kHalf = 2.6f, kWidth = .0725f;
    const auto show = [this](Live<Line>& line, const char* name, Vector3 from, Vector3 to) {
      if (!line) {
        line = &GameObject::Create(name, &Object()).AddComponent<Line>();
        line->IsInWorld = true, line->Color = line->EndColor = {1, 0, 0, .75f}, line->Width = line->EndWidth = kWidth;
      }
      line->Points = {from, to};
    };
    const Vector3 place = ZelkorUtil::ToVector3(destination.Point);
    show(line_, "TargetPosLine", ZelkorUtil::ToVector3(client().Player->Position(), PlayerHeight()), place);
    show(post_, "TargetPosCylinder", place, place + Vector3{0, 2 * kHalf, 0});
  }

  Live<Trail> events_, checks_, ahead_, warp_;
  Live<Line> line_, post_;
};

}  // namespace

GameObject& AutoStatus(int32_t) { return GameObject::Create("debugAutoStatus").AddComponent<AutoStatus_DEBUG>().Object(); }

}  // namespace Overlays
