// Figures, what they wear and hold, effects and controllers that no bundle has, made from the game's art by the words in their names.
#include "engine/Assets/StandIns.h"

#include <string>

#include "base/Format.h"
#include "base/OrderedMap.h"
#include "engine/Assets/Library.h"
#include "engine/Drawing/Casts.h"
#include "engine/Drawing/Particles.h"
#include "engine/Figures/Controllers.h"
#include "engine/Figures/Figure.h"
#include "engine/Figures/Model.h"

namespace engine {

float (*LengthOfState)(std::string_view controller, std::string_view state) = nullptr;

Ref<Controller> MakeController(const Str& name) {
  const auto controller = Ref<Controller>::New();
  controller->Name = name;
  for (const char* parameter : {"IsInTown", "IsMonster", "Idle", "Jump", "Run", "Talk", "Active", "Activated", "Loop", "IgnoreTransition",
                                "SkillAnimIdx_Loop", "SkillAnimIdx_Charge"})
    controller->Parameters.push_back(Sym(parameter));
  const Sym idle("Idle"), town("IsInTown"), loop("Loop"), interact("interact");
  controller->Ways = {{.To = Sym("std"), .If = idle, .IsTrigger = true, .Also = town},
                      {.To = Sym("astd"), .If = idle, .IsTrigger = true},
                      {.From = interact, .To = interact, .Also = loop},
                      {.From = interact, .To = Sym("idle")}};
  controller->Missing = [name, made = Ref<OrderedMap<Sym, Ref<AnimatorState>>>::New()](Sym state) -> Ptr<const AnimatorState> {
    Ref<AnimatorState>& known = (*made)[state];
    if (!known) {
      const std::string_view text = state.view();
      const float length = LengthOfState ? LengthOfState(name, text) : 0;
      const bool loops = text == "std" || text == "astd" || text == "run" || text == "arun" || text == "walk" || text == "idle" ||
                         text.ends_with("_loop") || text.starts_with("loop_");
      known = Ref<AnimatorState>::New(AnimatorState{state, length > 0 ? length : 1, loops, {}, text.starts_with("cast")});
    }
    return known.get();
  };
  return controller;
}

namespace {

bool Has(std::string_view text, std::string_view word) { return text.find(word) != text.npos; }

// People are told from monsters by where their things are kept.
Str NameOf(std::string_view bundle, std::string_view name) {
  const bool isPerson = Has(bundle, "/pc") || Has(bundle, "/npc");
  return isPerson && !art::Library::OfTheGame().HasFigure(name) ? Format("npc_{0}", name) : Str(name);
}

void MakeRoot(GameObject& object, std::string_view bundle, std::string_view name) {
  object.AddComponent<Animator>();
  object.AddComponent<Figure>().Skeleton(NameOf(bundle, name));
}

void MakePart(GameObject& object, std::string_view bundle, std::string_view name) {
  const bool isHair = Has(bundle, "hair") || Has(name, "hair");
  object.AddComponent<FigurePart>().Model(isHair ? art::Library::OfTheGame().Choose("hair", name) : NameOf(bundle, name));
}

// A model that was made for a figure's bones hangs on them, wherever on the figure the object is put; a weapon is held.
void MakeAttachment(GameObject& object, std::string_view bundle, std::string_view name) {
  art::Library& art = art::Library::OfTheGame();
  const bool isFace = Has(bundle, "face") && !art.HasFigure(name);
  const Str model = isFace ? Str("face") : art.Choose(Has(bundle, "hair") ? "hair" : "weapons", name);
  if (art.Get(model).Skeleton) {
    FigurePart& part = object.AddComponent<FigurePart>();
    part.HangsAbove = true;
    part.Model(model);
  } else {
    PutModel(object, model);
  }
}

void MakeEffect(GameObject& object, std::string_view, std::string_view name) { object.AddComponent<Particles>().Name(name); }

const StandIns::Maker kRoot{AssetKind::Object, "actor/root", MakeRoot}, kPart{AssetKind::Object, "actor/part", MakePart},
    kAttachment{AssetKind::Object, "actor/attachment", MakeAttachment}, kEffect{AssetKind::Object, "effect", MakeEffect},
    kEffects{AssetKind::Object, "effects", MakeEffect}, kController{AssetKind::Controller, "", [](std::string_view, std::string_view name) {
                                                                      const auto asset = Ref<ControllerAsset>::New();
                                                                      asset->Controls = MakeController(name);
                                                                      return Ref<Asset>(asset);
                                                                    }};

}  // namespace

}  // namespace engine
