/*
 * Dresses heroes from a customization text and a set of worn items, then checks the meshes, the
 * way of moving, the glow and the skin tones that result. BuildActorViaCustomize comes first and
 * chooses body, face and hair; BuildActorViaEquipItem then lays weapons, costumes and hats over
 * that, and frames are run before anything is looked at. The fixture's tables feed both, and some
 * tests add rows of their own. Actors usually go back to the queue, so later rounds also show
 * whether anything of the last look has stuck.
 */
#include <map>

#include "engine/Figures/Figure.h"
#include "frontend/actors/GlowImageEffectBuffer.h"
#include "tests/support/ActorScene.h"
#include "tests/support/Tables.h"

using namespace engine;
using Tests::MeshesOf;

namespace {

// Bow has one model that moves with the bones and another for town, while PlainBow has only the
// kind that is held. {gender} stands for m or f, and the _F_7 and _M_7 of Robe are picked by
// gender together with the CostumeIndex 7 of the job.
constexpr std::string_view kItems = R"(<idspace id="Item">
  <class ClassId="1" ClassName="Sword" WeaponAttribute="Fire" ModelPreset="actor/attachment/weapon|sword" ModelScale="1"/>
  <class ClassId="2" ClassName="Bow" SubCategory="Bow" ModelPreset="actor/part/weapon|bow" ModelPresetTown="actor/attachment/weapon|bow" ModelScale="1"/>
  <class ClassId="7" ClassName="PlainBow" SubCategory="Bow" ModelPreset="actor/attachment/weapon|bow" ModelScale="1"/>
  <class ClassId="3" ClassName="Plate" ModelPreset="actor/part/pc|warrior_{gender}"/>
  <class ClassId="4" ClassName="Robe" ModelPreset_F_7="actor/part/pc|wizard_f" ModelPreset_M_7="actor/part/pc|wizard_m"/>
  <class ClassId="5" ClassName="Hood" ModelPreset="actor/attachment/hat|hat_hood" Dummy="Bip01 Head" ModelScale="1" HideFace="true"/>
  <class ClassId="8" ClassName="StrawHat" ModelPreset="actor/attachment/hat|hat_straw" Dummy="Bip01 Head" ModelScale="1"/>
  <class ClassId="6" ClassName="Ears" ModelPreset="actor/attachment/hat|hat_ears" Dummy="Bip01 Head" ModelScale="1"/>
</idspace>)";

struct CustomizeTest : Tests::ActorScene {
  // The stance Guard holds the main weapon at HoldR in the field and at HoldHip in town. The job
  // offers a full and a low costume for each gender.
  Tests::Tables tables{
      kItems,
      R"(<idspace id="Job"><class ClassId="1" ClassName="Recruit" CostumeIndex="7"/></idspace>)",
      R"(<idspace id="Stance"><class ClassId="1" ClassName="Guard" Dummy_B_Main="HoldR" Dummy_N_Main="HoldHip"/></idspace>)",
      R"(<idspace id="CustomizeJob"><category name="Fighter"><class ClassId="1" ClassName="Recruit" Root_M="actor/root/pc|warrior_m" Root_F="actor/root/pc|warrior_f"
           Costume_M="actor/part/pc|villager_m" Costume_F="actor/part/pc|villager_f" CostumeLow_M="actor/part/pc|scout_m" CostumeLow_F="actor/part/pc|scout_f"/></category></idspace>)",
      R"(<idspace id="CustomizeHair"><class ClassId="1" ClassName="hair_m_messy" Part="actor/part/pc/hair|hair_short"/>
           <class ClassId="2" ClassName="hair_f_shorthair" Part="actor/part/pc/hair|hair_bob"/>
           <class ClassId="3" ClassName="hair_f_bun" Part="actor/part/pc/hair|hair_bun"/>
           <class ClassId="4" ClassName="hair_f_twintails" Part="actor/part/pc/hair|hair_twintails"/></idspace>)",
      R"(<idspace id="CustomizeHairColor"><class ClassId="1" ClassName="dye_default1" Color1="#6b4128" Color2="#8a5a38"/></idspace>)",
      "<idspace id='CustomizeFace'/>"};
};

TEST_F(CustomizeTest, LongTailsHangOutBelowAHat) {
  // Returns the mesh of the hair that is shown, or null if none is. The mesh is fetched before the
  // actor goes back to the queue, because it may lose its parts there.
  const auto seenWith = [](const char* hair, const Actor::Equipment& worn) {
    Actor& hero = ReusableActorQueue::GetActor();
    hero.BuildActorViaCustomize(Format("1;{0}:dye_default1;Skin:0 -0.2 -0.2;Eyebrow:;Voice:;FaceTatoo:", hair), "Recruit", 2);
    hero.BuildActorViaEquipItem(worn, "Recruit", "Guard", 2);
    Run(1);
    Ref<Mesh> shape;
    // Parts that are switched off are passed over, since a hidden hair part may still be present
    // on the actor.
    for (FigurePart* part : hero.Object().GetComponentsBelow<FigurePart>())
      if (part->IsActive() && part->Model().view().starts_with("hair")) shape = part->Shape;
    ReusableActorQueue::ReturnActor(&hero);
    return shape;
  };
  // Worn items are keyed by place: 105 holds item 8, the straw hat, or item 5, the hood with
  // HideFace. The second number is the reinforcement.
  const Actor::Equipment hat{{105, {8, 0}}}, hood{{105, {5, 0}}};
  // Under a hat the whole mesh gives way to one with only the part that hangs out below.
  EXPECT_EQ(seenWith("hair_f_twintails", hat), MeshOf("hair_twintails_below"));
  EXPECT_EQ(seenWith("hair_f_twintails", {}), MeshOf("hair_twintails")) << "whole again without it";
  EXPECT_FALSE(seenWith("hair_f_twintails", hood)) << "a hood hides all";
  EXPECT_FALSE(seenWith("hair_f_bun", hat)) << "nothing of it is long";
}

TEST_F(CustomizeTest, HeroesWearWhatTheyHave) {
  using Worn = std::map<int32_t, int32_t>;  // items by their places
  // The priority given to each hero here. It makes a difference only in the case that puts it on
  // the list of exceptions.
  constexpr int32_t kMan = 1, kWoman = 2, kOthers = 30;
  // Each case gives the worn items as place and ClassId: {0, 1} is the sword in the weapon's
  // place, {100, 4} the robe as a costume. In the last case the bun turns into a bob, the costume
  // into the low one of the job, and the ears are gone.
  const struct {
    const char* what;
    int32_t gender;
    Worn worn;
    bool isInTown, isPlain;
    std::string seen;
  } cases[] = {
      {"nothing", kWoman, {}, false, false, "face_f@Bip01 Head hair_bun villager_f"},
      {"a sword in the hand", kMan, {{0, 1}}, false, false, "face_m@Bip01 Head hair_bun sword@HoldR villager_m"},
      {"a sword put away", kMan, {{0, 1}}, true, false, "face_m@Bip01 Head hair_bun sword@HoldHip villager_m"},
      {"a bow hangs on the bones", kMan, {{0, 2}}, false, false, "bow face_m@Bip01 Head hair_bun villager_m"},
      {"a bow in town", kMan, {{0, 2}}, true, false, "bow@HoldHip face_m@Bip01 Head hair_bun villager_m"},
      {"a bow without bones is held", kMan, {{0, 7}}, false, false, "bow@HoldR face_m@Bip01 Head hair_bun villager_m"},
      {"armour is below the clothes", kMan, {{2, 3}}, false, false, "face_m@Bip01 Head hair_bun villager_m"},
      {"a costume for women", kWoman, {{2, 3}, {100, 4}}, false, false, "face_f@Bip01 Head hair_bun wizard_f"},
      {"ears on the hair", kWoman, {{106, 6}}, false, false, "face_f@Bip01 Head hair_bun hat_ears@Bip01 Head villager_f"},
      {"a hood over all", kWoman, {{105, 5}, {106, 6}}, false, false, "hat_hood@Bip01 Head villager_f"},
      {"others, plainly shown", kWoman, {{100, 4}, {106, 6}}, false, true, "face_f@Bip01 Head hair_bob scout_f"},
  };
  for (const auto& each : cases) {
    // The list is shared by all actors, so it is emptied before each case and once more after the
    // loop, lest a plain look leak into the next case or test.
    Actor::CustomizeExceptions.clear();
    if (each.isPlain) Actor::CustomizeExceptions.push_back(kOthers);
    Actor& hero = ReusableActorQueue::GetActor();
    hero.priority = kOthers;
    // Set ahead of equipping, because the place and the model of the weapon depend on it.
    hero.isInTown = each.isInTown;
    hero.BuildActorViaCustomize("1;hair_f_bun:dye_default1;Skin:0 -0.2 -0.2;Eyebrow:;Voice:;FaceTatoo:", "Recruit", each.gender);
    Actor::Equipment worn;
    for (const auto& [place, item] : each.worn) worn[place] = {item, 0};
    hero.BuildActorViaEquipItem(worn, "Recruit", "Guard", each.gender);
    // Bounded, so that a hero who never finishes loading shows up as a mismatch and not as a hang.
    for (int frames = 0; frames < 100 && hero.IsInLoadingOperation(); ++frames) Run(.1f);
    Run(1);
    EXPECT_EQ(MeshesOf(hero), each.seen) << each.what;
    ReusableActorQueue::ReturnActor(&hero);
  }
  Actor::CustomizeExceptions.clear();
}

TEST_F(CustomizeTest, HeroesWithoutAStanceHoldTheirWeaponsAllTheSame) {
  // With no stance given, one is found through the weapon: the rapier is a Sword, and the set for
  // Sword leads to Guard and so to HoldR. Ride asks for the same kind of weapon and comes earlier,
  // but it is for riders, and neither Ride nor Bare names a stance that has a row.
  tables.Add(R"(<idspace id="StanceSet"><class ClassId="1" ClassName="Bare" Stance0="Bare"/>
      <class ClassId="2" ClassName="Ride" IsRide="true" RHItemSubCategory="Sword" Stance0="Ride"/>
      <class ClassId="3" ClassName="Sword" RHItemSubCategory="Sword" Stance0="Guard"/></idspace>)");
  // The sword of the fixture has no SubCategory, so it could not lead to a set by its kind.
  tables.Add(R"(<idspace id="Item"><class ClassId="31" ClassName="Rapier" SubCategory="Sword" ModelPreset="actor/attachment/weapon|sword"
      ModelScale="1"/></idspace>)");
  Actor& hero = ReusableActorQueue::GetActor();
  hero.BuildActorViaCustomize("1;hair_f_bun:dye_default1;", "Recruit", 1);
  // The empty text is the missing stance this test is about.
  hero.BuildActorViaEquipItem(Actor::Equipment{{0, {31, 0}}}, "Recruit", "", 1);
  Run(1);
  // Only the weapon matters here, so the rest of the look may change without breaking the test.
  EXPECT_NE(MeshesOf(hero).find("sword@HoldR"), std::string::npos) << MeshesOf(hero);
  ReusableActorQueue::ReturnActor(&hero);
}

TEST_F(CustomizeTest, HeroesMoveAsTheirWeaponsDemand) {
  Actor& hero = ReusableActorQueue::GetActor();
  hero.BuildActorViaCustomize("1;hair_f_bun:dye_default1;", "Recruit", 1);
  // Changes the weapon on the same hero, so each call also has to undo what the one before it set.
  const auto moves = [&](int32_t item) {
    hero.BuildActorViaEquipItem(Actor::Equipment{{0, {item, 0}}}, "Recruit", "Guard", 1);
    Run(1);
    return hero.ModelRoot()->GetComponent<Figure>()->Weapon;
  };
  EXPECT_EQ(moves(1), "sword");
  EXPECT_EQ(moves(2), "bow");
  // Riding goes before the weapon: the same bow gives "ride" now and "bow" once he is off again.
  hero.Ride(true);
  EXPECT_EQ(moves(7), "ride");
  hero.Ride(false);
  EXPECT_EQ(moves(7), "bow");
  // No item has the id 0, so the hand is empty and the way of moving is cleared.
  EXPECT_EQ(moves(0), "");
  ReusableActorQueue::ReturnActor(&hero);
}

TEST_F(CustomizeTest, BrowsAndTattoosAreDrawnOnTheFace) {
  tables.Add("<idspace id='CustomizeFace'><class ClassId='1' ClassName='bold' Name='face_eyebrow_bold'/></idspace>");
  tables.Add("<idspace id='CustomizeShop'><class ClassId='1' ClassName='war' DecalName='decal_warpaint'/></idspace>");
  Actor& hero = ReusableActorQueue::GetActor();
  // Lists the active parts below the head that have a mesh, each followed by a blank, in the order
  // they are found.
  const auto drawn = [&] {
    Run(1);
    std::string all;
    for (const FigurePart* part : hero.ModelTransform("Bip01 Head")->GetComponentsBelow<FigurePart>())
      if (part->IsActive() && part->Shape) all += std::string(part->Model()) + ' ';
    return all;
  };
  // The text holds names of rows: bold leads to the face with bold brows and war to the decal,
  // which appears as a second part on top of it.
  hero.BuildActorViaCustomize("1;hair_f_bun;Skin:0 0 0;Eyebrow:bold;Voice:;FaceTatoo:war", "Recruit", 1);
  EXPECT_EQ(drawn(), "face_bold warpaint ");
  // An empty name takes the tattoo off and leaves the brows alone.
  hero.ChangeFaceTatoo("");
  EXPECT_EQ(drawn(), "face_bold ");
  ReusableActorQueue::ReturnActor(&hero);
  // The check for leftovers means something only on the very same actor, so the test stops if the
  // queue hands out another.
  ASSERT_EQ(&ReusableActorQueue::GetActor(), &hero);
  // With an empty look the plain face has to return, without the brows or tattoo of the last user.
  hero.BuildActorViaCustomize("", "Recruit", 1);
  EXPECT_EQ(drawn(), "face ") << "of somebody else";
  tables.Add(R"(<idspace id="ActorPresetList"><class ClassId="1" ClassName="Ann" Root="actor/root/npc|villager_f"
                Face="actor/attachment/pc/face/face|face_fine"/></idspace>)");
  // A preset that names a face of its own replaces the one left from customizing.
  hero.BuildActorViaPresetName("Ann");
  EXPECT_EQ(drawn(), "face_fine ") << "whoever was made with a face keeps it";
}

TEST_F(CustomizeTest, ReinforcedWeaponsShine) {
  // The row is found by the attribute of the weapon and its reinforcement joined, Fire and 7. At 6
  // there is no row and so no glow.
  tables.Add(
      "<idspace id='WeaponReinforceEffect'><class ClassId='1' ClassName='Fire_7' GlowColor='(1,0.5,0)' GlowPower='1' "
      "GlowOffset='1'/></idspace>");
  GameObject& eye = GameObject::Create("Eye");
  // An unusual angle, so that its turning up on the glow camera below shows it was taken over from
  // the camera above it.
  eye.AddComponent<Camera>().Degrees = 42;
  const auto& glow = GameObject::Create("Glow", &eye).AddComponent<GlowImageEffectBuffer>();
  Actor& hero = ReusableActorQueue::GetActor();
  hero.BuildActorViaCustomize("", "Recruit", 1);
  const auto shinesWith = [&](int32_t item, int32_t reinforce) {
    hero.BuildActorViaEquipItem(Actor::Equipment{{0, {item, reinforce}}}, "Recruit", "Guard", 1);
    Run(1);
    // Both are needed: the glow camera has to be on, and something in the scene has to be drawn
    // with the shining look.
    return glow.Object().GetComponent<Camera>()->Enabled() && ForAll().Has(Looks::Shine);
  };
  EXPECT_FALSE(shinesWith(1, 6));
  EXPECT_TRUE(shinesWith(1, 7));
  EXPECT_EQ(glow.Object().GetComponent<Camera>()->Degrees, 42);
  // The same hero shone a moment ago, so this also shows that the glow goes out with a change of
  // weapon.
  EXPECT_FALSE(shinesWith(2, 7)) << "it has no attribute";
}

TEST_F(CustomizeTest, TonesOfTheSkin) {
  // From the low end at {0, -.3, -.7}, an input of .125 raises both y and z by .05. They rise by
  // equal steps and not in proportion, and sums of floats need the small tolerance.
  EXPECT_LT((Actor::CalcSkinColorize(.125f) - Vector3{0, -.25f, -.65f}).Length(), 1e-6f);
  // Input below the range is held at the low end, and input above it gives no tint at all.
  EXPECT_EQ(Actor::CalcSkinColorize(-1), (Vector3{0, -.3f, -.7f}));
  EXPECT_EQ(Actor::CalcSkinColorize(2), Vector3());
}

TEST_F(CustomizeTest, BrokenLooksOfOthersDoNoHarm) {
  Actor& hero = ReusableActorQueue::GetActor();
  // All three go to one hero in turn. The last has letters where the skin needs numbers, yet its
  // hair still has to be applied, so one bad field must not spoil the others.
  for (const char* look : {"", "x;y", "1;hair_f_bun;Skin:a b c;Eyebrow:;Voice:;FaceTatoo:"})
    hero.BuildActorViaCustomize(look, "Recruit", 1);
  Run(1);
  EXPECT_EQ(MeshesOf(hero), "face_m@Bip01 Head hair_bun villager_m");
}

}  // namespace
