#include "frontend/widgets/ActorView.h"

#include "base/Format.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Assets/Library.h"
#include "engine/Figures/Figure.h"
#include "frontend/actors/Actor.h"
#include "rules/PureFormula/ItemUtil.h"

using engine::Component, engine::Figure, engine::FigureView, engine::Use;

namespace {

// The look of a row. Rows without art of their own look as their names say.
Str LookOf(const IES::IESClass& row) {
  const Str name = row.GetStringOrDefault("ActorPreset", row.ClassName());
  auto& art = engine::art::Library::OfTheGame();
  if (row.Idspace() == "Vidaru") return art.Choose("partners", name);
  if (row.Idspace() == "Companion") return art.Choose("riding", name);
  return Figure::LookOf(row.GetStringOrDefault("Type") == "Monster" ? name : Str(Format("npc_{0}", name)));
}

}  // namespace

// It is as large as fits in, once all of it is there.
Actor& NewActor(const Use<FigureView>& view, Component& user) {
  engine::GameObject& stage = view->Take(user);
  engine::GameObject& object = engine::GameObject::Create("Actor", &stage);
  object.Layer = stage.Layer;
  Actor& actor = object.AddComponent<Actor>();
  actor.IsUI = true;
  actor.UICamera(view->Eye());
  actor.buildCallbacks.onBuildFinish.SubscribeForever([view = engine::Live<FigureView>(&*view)](Actor&) {
    if (view) view->Fit();
  });
  return actor;
}

Actor& ShowActor(const Use<FigureView>& view, Component& user, const IES::IESClass& row) {
  Actor& actor = NewActor(view, user);
  const Str preset = row.GetStringOrDefault("ActorPreset", row.ClassName());
  if (IES::IESTableManager::Contains("ActorPresetList") && IES::IESTableManager::GetClass("ActorPresetList", preset)) {
    actor.BuildActorViaPresetName(preset);
  } else {
    Figure::Make(actor.Object(), LookOf(row)).Moves().StepsItself = true;
    view->Fit();
  }
  return actor;
}
Actor& ShowActor(const Use<FigureView>& view, Component& user, const ClientLib::FieldObject& player, Ptr<const IES::IESClass> tried) {
  Actor& actor = NewActor(view, user);
  const int32_t gender = player.Gender ? player.Gender : 1;
  auto worn = player.Equipments;
  Str stance = player.StanceName();
  if (tried) {
    const int32_t place = IES::GetIntRange(*tried, "EquipSlot").min;
    worn[place] = {tried->ClassId()};
    if (place == 0) stance = "";
    if (PureFormula::ItemUtil::IsTHWeapon(*tried)) worn.Remove(1);
  }
  actor.BuildActorViaCustomize(player.Customize, player.JobName(), gender);
  actor.BuildActorViaEquipItem(worn, player.JobName(), stance, gender);
  return actor;
}
