#include "frontend/widgets/ActorView.h"

#include "base/Format.h"
#include "client/World/FieldObject.h"
#include "engine/Assets/Library.h"
#include "engine/Figures/Figure.h"

using engine::Component, engine::Figure, engine::FigureView, engine::Use;

namespace {

// What has no art of its own looks as its name says.
Str LookOf(const IES::IESClass& row) {
  const Str name = row.GetStringOrDefault("ActorPreset", row.ClassName());
  auto& art = engine::art::Library::OfTheGame();
  if (row.Idspace() == "Vidaru") return art.Choose("partners", name);
  if (row.Idspace() == "Companion") return art.Choose("riding", name);
  return Figure::LookOf(row.GetStringOrDefault("Type") == "Monster" ? name : Str(Format("npc_{0}", name)));
}

}  // namespace

Figure& ShowActor(const Use<FigureView>& view, Component& user, const IES::IESClass& row) { return view->Show(user, LookOf(row)); }
Figure& ShowActor(const Use<FigureView>& view, Component& user, const ClientLib::FieldObject& player) {
  return view->Show(user, Figure::LookOf(Format("pc_{0}_{1}", player.JobCategory(), player.Gender == 2 ? "f" : "m")));
}
