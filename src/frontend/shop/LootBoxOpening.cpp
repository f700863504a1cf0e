/*
 * Takes a box from the player's consent to the stage that shows what came out. Ask puts the price
 * to him; his yes runs Open, which makes or reuses a BoxOpening, and that stops auto play, sends
 * the request and waits for the zone's packet. The first answer loads the scene and plays it; a
 * box opened again from the stage goes the same way, but hands its results to the scene already
 * there. The component keeps the auto mode to put back, and goes away with the stage, or at once
 * if the first request fails.
 */
#include "frontend/shop/LootBoxOpening.h"

#include "client/Account/FamilyInfo.h"
#include "client/Control/AutoMode.h"
#include "client/Session/ZoneRequests.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Assets/Scenes.h"
#include "foundation/Logger/Log.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Text.h"
#include "frontend/kit/Wait.h"
#include "frontend/movies/VarezazGacha.h"
#include "frontend/shell/GameManager.h"
#include "frontend/shop/LootBoxes.h"
#include "frontend/shop/ShopState.h"
#include "frontend/sound/SoundManager.h"
#include "frontend/windows/Fade.h"
#include "frontend/windows/UIGlobal.h"
#include "wire/Packet/Message/Crafting.h"
#include "wire/Packet/Message/Partner.h"

using namespace Packet::Message;
using ClientLib::PlayerAutoMode, Gacha::GachaResult, IES::IESTableManager::GetClass;
using Results = std::vector<GachaResult>;

namespace {

constexpr float kFade = .3f;
constexpr int32_t kMusicLayer = 2;

// The results of the draw; or the text for the player if it failed.
struct Answer {
  Results Drawn;
  Str Failure = "";
};

// The packet names the items only, so grades come from the drop table rows of the box's category.
// If an item stands in several rows the last one read counts, and an item found in none gets grade
// 0.
Results Read(const PKS_ZC_LOOTBOX_RESULT& packet, const IES::IESClass& box) {
  OrderedMap<int32_t, int32_t> grades;
  for (const auto row : IES::IESTableManager::GetByCategory("GachaDropTable", box.GetStringOrDefault("LootBoxGroupCategory")))
    if (const int32_t item = row->GetIntOrDefault("ItemId")) grades[item] = row->GetIntOrDefault("Index");
  Results results;
  for (const int32_t id : packet.createItemsList) {
    const int32_t* grade = grades.Find(id);
    results.push_back({.Row = GetClass("Item", id), .Grade = grade ? *grade : 0});
  }
  return results;
}
// A partner the family already has is not new and brings a FamilyItem row instead; for a new one
// Reward stays null.
GachaResult Partner(const char* table, int32_t id, bool isKnown, int32_t instead) {
  return {.Row = GetClass(table, id), .IsNew = !isKnown, .Reward = isKnown ? GetClass("FamilyItem", instead) : nullptr};
}
Results Read(const PKS_ZC_VIDARU_BOX_OPEN_RESULT& packet, const IES::IESClass&) {
  Results results;
  for (const auto& drawn : packet.GachaList) results.push_back(Partner("Vidaru", drawn.VidaruId, drawn.Duplicate, drawn.FamilyItemId));
  return results;
}
Results Read(const PKS_ZC_FELLOW_LOOTBOX_RESULT& packet, const IES::IESClass&) {
  Results results;
  for (const auto& drawn : packet.GachaList) results.push_back(Partner("Fellow", drawn.ClassId, drawn.Duplicated, drawn.RankUpItemId));
  return results;
}

// Show takes an empty text for success, so SUCCESS is paired with id 0 and needs its place in the
// list beside the failures.
Str FailureOf(const PKS_ZC_LOOTBOX_RESULT& packet, const IES::IESClass&) {
  using enum PKS_ZC_LOOTBOX_RESULT::Result;
  return TextOf(packet.result, {{SUCCESS, 0}, {NOT_ENOUGHT_TP, 26}, {NOT_ENOUGHT_GAMEMONEY, 51}}, 1255);
}
Str FailureOf(const PKS_ZC_VIDARU_BOX_OPEN_RESULT& packet, const IES::IESClass& box) {
  using enum PKS_ZC_VIDARU_BOX_OPEN_RESULT::Result;
  // These boxes cost TP or something else, and the text has to fit: 26 is what the other kinds use
  // for too little TP, 910 what fellow boxes use for a missing item.
  const int32_t tooPoor = box.GetStringOrDefault("CostType") == "TP" ? TextId(26) : TextId(910);
  return TextOf(packet.result, {{Success, 0}, {FailedNotEnoughCost, tooPoor}}, 1256);
}
Str FailureOf(const PKS_ZC_FELLOW_LOOTBOX_RESULT& packet, const IES::IESClass&) {
  using enum PKS_ZC_FELLOW_LOOTBOX_RESULT::Result;
  return TextOf(packet.result, {{SUCCESS, 0}, {NOT_ENOUGHT_TP, 26}, {NOT_ENOUGHT_ITEM, 910}}, 1684);
}

// However long it takes: it is paid for. Only a player who leaves the zone hears no more of it.
template <class Packet>
Promise<Answer> Send(const IES::IESClass& box, void (*request)(ClientLib::Client&, int32_t box)) {
  const Promise<Answer> answer;
  // Listens before the request goes out, so that a quick answer is not missed. The row is held by
  // reference and must outlive the wait.
  Subscription listening = client().OnPacketReceived.Subscribe([answer, &box](const auto& received) {
    if (const auto* packet = dynamic_cast<const Packet*>(received.Packet.get()))
      answer.Resolve({.Drawn = Read(*packet, box), .Failure = FailureOf(*packet, box)});
  });
  request(client(), box.ClassId());
  // The wait ends with the answer or with a change of zone, and Finally runs after both. It
  // rejects each time, counting on a promise that is already resolved to stay as it is. It also
  // owns the subscription, which keeps the listener alive until then.
  client()
      .WaitUntil([answer, zone = client().ZoneId()](const auto&) { return !answer.IsPending() || client().ZoneId() != zone; })
      .Finally([answer, listening = std::move(listening)] { answer.Reject(Error("The player has left the zone.")); })
      .Catch([] {});
  return answer;
}

// Ties the table a box comes from to the scene that shows its results and the request that opens
// it.
struct Kind {
  const char *Idspace, *Scene;
  Promise<Answer> (*Open)(const IES::IESClass& box);
};
// Open picks the entry whose Idspace is that of the box, and BoxOpening relies on one having been
// found, so a new box table needs an entry here.
constexpr Kind kKinds[] = {
    {"LootBox", "VarezazGacha", [](const IES::IESClass& box) { return Send<PKS_ZC_LOOTBOX_RESULT>(box, ClientLib::ReqLootBoxOpen); }},
    {"VidaruBox", "VidaruGacha",
     [](const IES::IESClass& box) { return Send<PKS_ZC_VIDARU_BOX_OPEN_RESULT>(box, ClientLib::ReqOpenVidaruBox); }},
    {"FellowBox", "FellowGacha",
     [](const IES::IESClass& box) { return Send<PKS_ZC_FELLOW_LOOTBOX_RESULT>(box, ClientLib::ReqZoneFellowLootBoxOpen); }}};

// Lives as long as the stage, while the screens are out of sight.
class BoxOpening final : public engine::Component {
 public:
  static inline engine::Live<BoxOpening> Current;
  // Set anew for each confirmed box, whereas Is is chosen once, with the component. That fits
  // because the stage asks only for its own box again.
  Ptr<IES::IESClass> Box;
  const Kind* Is = nullptr;
  bool IsWaiting = false;  // for the zone
  bool NeedsTp = false;    // and leaves for what gives some

  void Open() {
    if (IsWaiting) return;
    IsWaiting = true;
    // Only the first box saves the mode. On the stage auto play is already stopped, and saving
    // again would make Restore put back the stopped state.
    if (!isShown_) autoMode_ = client().AutoPlay->Mode();
    client().AutoPlay->Stop();
    shopState().isWatchingGachaMovie = true;
    shopState().EnableItemPopup = false;
    // The zone may answer after this component is gone; the callbacks then do nothing.
    const auto ifHere = [self = engine::Live<BoxOpening>(this)](auto f) {
      return [self, f](const auto&... arguments) {
        if (self) f(*self, arguments...);
      };
    };
    kit::Busy([this] { return Is->Open(*Box); }, {.Text = "Connecting..."})
        .Then(ifHere([](BoxOpening& self, const Answer& answer) { self.Show(answer); }))
        .Catch(ifHere([](BoxOpening& self, const std::exception& error) {
          Logger::Log::Error("UIElement_LootBox", "{0}: {1}", self.Box->ClassName(), error.what());
          self.GiveUp();
        }));
  }

 private:
  void Show(const Answer& answer) {
    IsWaiting = false;
    if (!answer.Failure.empty()) {
      GiveUp();
      return Warn(answer.Failure);
    }
    // The Play that is already running goes on watching the scene, so new results are only handed
    // over and no second routine starts.
    if (isShown_) return GachaScene::Inst() ? GachaScene::Inst()->SetResults(answer.Drawn, true) : void();
    isShown_ = true;
    StartRoutine(Play(this, answer.Drawn));
  }
  // On the stage, the results from before are still there.
  void GiveUp() {
    IsWaiting = false;
    if (isShown_) return;
    Restore();
    Object().DestroyLater();
  }
  void Restore() {
    client().AutoPlay->Mode(autoMode_);
    shopState().isWatchingGachaMovie = false;
    shopState().EnableItemPopup = true;
  }
  void OnDestroy() override {
    // Covers an object destroyed while its stage is up, before Play got to its own Restore. After
    // a normal end the flag is already false and the mode is not set twice.
    if (isShown_ && shopState().isWatchingGachaMovie) Restore();
  }

  // The routine outlives the answer it was started with, so it takes the results by value and
  // reaches its owner through a Live.
  static Routine<engine::Wait> Play(engine::Live<BoxOpening> self, Results results) {
    using engine::Wait;
    auto fading = Wait::Seconds(kFade);
    FadeOut(0, kFade);
    co_yield fading;
    const auto& player = client().Player;
    VarezazGacha::UserGender = player ? player->Gender : 0;
    // A hero who is taken to another zone meanwhile ends the scene, so that the player sees that place.
    const Func<bool()> isHere = [zone = client().ZoneId()] { return client().ZoneId() == zone && !GameManager::IsZoneChanging(); };
    engine::Scenes::Load(self->Is->Scene);
    // Leaving the zone cuts short only the wait for the intro. The wait for the scene itself goes
    // on regardless, because the lines below use its instance unchecked.
    auto loaded = Wait::While([isHere] { return !GachaScene::Inst() || (GachaScene::Inst()->IsLoadingIntro && isHere()); });
    co_yield loaded;
    FadeIn(0, kFade);
    const engine::Live<GachaScene> scene = GachaScene::Inst();
    scene->onUseAgain = [self] {
      if (self) self->AskAgain();
    };
    scene->SetResults(results);
    // Ends on whichever comes first: the scene is gone, it has stopped playing, or the hero is no
    // longer in the zone he started from.
    auto seen = Wait::While([scene, isHere] { return scene && scene->IsPlaying && isHere(); });
    co_yield seen;

    FadeOut(0, kFade);
    co_yield fading;
    SOUND::StopPelbrinMusicGroup(kMusicLayer);
    const Promise<> gone = engine::Scenes::Unload(self->Is->Scene);
    // A null promise counts as done. Restore waits for this, so the flags hold until the stage is
    // out of the way.
    auto unloaded = Wait::While([gone] { return !gone.IsNull() && gone.IsPending(); });
    co_yield unloaded;
    self->Restore();
    engine::Scenes::FreeUnused();
    FadeIn(0, kFade);
    // NeedsTp comes from AskAgain. The box screen may be closed already, hence the look for it
    // first.
    if (self->NeedsTp && UIGlobal::FindElement("LootBox")) UIGlobal::CloseElement(*UIGlobal::FindElement("LootBox"));
    self->Object().DestroyLater();
  }

  // Never for nothing. On the boards, a player without enough TP can leave to get some.
  void AskAgain() {
    const Price price = Boxes::PriceOf(*Box);
    // Boxes priced in paid TP and those of the LootBox table skip this and go on to Ask. Otherwise
    // the callback marks NeedsTp and makes the scene exit, which lets Play run to its end and
    // close the box screen there.
    if (price.Type == PriceType::Tp && !price.Shortage().empty() && Box->Idspace() != "LootBox")
      return NotEnoughTP([self = engine::Live<BoxOpening>(this)] {
        if (!self || !GachaScene::Inst()) return;
        self->NeedsTp = true;
        GachaScene::Inst()->OnClickExit();
      });
    LootBoxOpening::Ask(*Box, false);
  }

  PlayerAutoMode autoMode_{};
  bool isShown_ = false;
};

// Confirmed.
void Open(const IES::IESClass& box) {
  // An existing component means that a stage is up or a request is out; reusing it is what lets
  // Show pass new results to the running scene.
  if (!BoxOpening::Current) {
    BoxOpening::Current = &engine::GameObject::Create("LootBoxOpening").AddComponent<BoxOpening>();
    for (const Kind& kind : kKinds)
      if (box.Idspace() == kind.Idspace) BoxOpening::Current->Is = &kind;
  }
  BoxOpening::Current->Box = GetClass(box.Idspace(), box.ClassId());
  BoxOpening::Current->Open();
}

}  // namespace

bool LootBoxOpening::IsUnderWay() { return !!BoxOpening::Current; }

void LootBoxOpening::Ask(const IES::IESClass& box, bool isFree) {
  const Price price = Boxes::PriceOf(box);
  const Str message = kit::Text(1068, IES::GetName(box));
  // Holds the row by reference until the player answers, so it must outlive the popup.
  const auto open = [&box] { Open(box); };
  const bool isPaidWithTp = price.Type == PriceType::Tp || price.Type == PriceType::PaidTp;
  // A free box needs no purchase popup, and neither does one priced in money or items. The first
  // button does nothing, the second opens; its text is 2044 only for a TP box that is free now.
  if (isFree || !isPaidWithTp)
    return kit::Ask({.Message = message, .Buttons = {{kit::Text(269)}, {kit::Text(isPaidWithTp ? 2044 : 311), open}}});
  Purchase purchase{.Message = message, .Buy = open};
  (price.Type == PriceType::PaidTp ? purchase.PaidTp : purchase.Tp) = price.Amount;
  AskToBuy(purchase);
}
