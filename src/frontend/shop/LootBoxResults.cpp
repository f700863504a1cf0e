/*
 * Brings the items of a box in one by one as slots that rise into place, then lets the player
 * uncover them. PlayLootBoxEvent resets the panel and starts Play; once that sets isComplete_,
 * each close click uncovers one slot and shows its item large, until none is left and the panel
 * hides and calls OnEnd.
 */
#include "frontend/shop/LootBoxResults.h"

#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Tween.h"
#include "frontend/assets/Icons.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Text.h"
#include "frontend/sound/SoundManager.h"

using engine::Tween, engine::Vector3, engine::Wait;

LAYOUT_CLASS(LootBoxResults);

namespace {

constexpr float kRise = 86, kWidth = 172, kQuick = .02f;
constexpr size_t kFirstLine = 5;

void Grow(GameObject& object) {
  object.LocalScale = {.5f, .5f, 1};
  Tween::Begin(object, Tween::What::Scale, {1, 1, 1}, .2f);
}

}  // namespace

// The first five stand at x -344 to 344 in steps of 172, indexes 5 to 10 at -430 to 430 one row
// lower, so both rows are centred. After the rise of 86 the rows rest at y 86 and -86, and a
// single item at 0.
Vector3 LootBoxResults::PlaceOf(size_t index, size_t count) {
  if (count == 1) return {0, -kRise, 0};
  const auto at = static_cast<float>(index);
  return index < kFirstLine ? Vector3{kWidth * at - 344, 0, 0} : Vector3{kWidth * (at - kFirstLine) - 430, -kWidth, 0};
}

void LootBoxResults::PlayLootBoxEvent(const IES::RowList& items, float seconds) {
  // An earlier Play has to stop first, or it would go on adding slots to the list cleared below.
  StopRoutines();
  for (const auto& slot : slots_)
    if (slot) slot->Object().Destroy();
  slots_.clear();
  count_ = items.size(), confirmed_ = 0;
  isComplete_ = isSkipped_ = false;
  Object().Active(true);
  SetActive(obj_Single, false);
  StartRoutine(Play(this, items, seconds));
}
Routine<Wait> LootBoxResults::Play(engine::Live<LootBoxResults> self, IES::RowList items, float seconds) {
  for (size_t i = 0; i < items.size(); ++i) {
    // A skip takes hold with the next slot: the rest follow at .02 seconds each.
    if (self->isSkipped_) seconds = kQuick;
    Slot_LootBox& slot = engine::Make<Slot_LootBox>(*self->resultRoot);
    const Vector3 place = PlaceOf(i, items.size());
    slot.Object().LocalPosition = place;
    slot.UpdateInfoByIes(items[i], static_cast<int32_t>(i), seconds);
    Tween::Begin(slot.Object(), Tween::What::Place, {place.x, place.y + kRise, 0}, seconds).Curves = Tween::Curve::EaseIn;
    self->slots_.push_back(&slot);
    auto next = Wait::Seconds(seconds);
    co_yield next;
  }
  // Uncovering all of them brings confirmed_ up to count_, so the next close click ends the panel.
  if (std::exchange(self->isSkipped_, false)) self->ShowAll();
  self->isComplete_ = true;
}
void LootBoxResults::ShowAll() {
  for (; confirmed_ < slots_.size(); ++confirmed_) slots_[confirmed_]->ShowIcon();
}

void LootBoxResults::OnClick_Skip() {
  SetActive(obj_Single, false);
  if (!isComplete_)
    isSkipped_ = true;
  else if (confirmed_ < count_)
    ShowAll();
  else
    OnClick_CloseResult();
}
void LootBoxResults::OnClick_CloseResult() {
  if (!isComplete_) return;
  if (confirmed_ < count_) {
    // confirmed_ is both the number uncovered and the index of the next. It is valid here because
    // a complete panel has count_ slots.
    Slot_LootBox& slot = *slots_[confirmed_++];
    slot.ShowIcon();
    return UpdateResultItem(*slot.itemIes);
  }
  Object().Active(false);
  if (OnEnd) OnEnd();
}
void LootBoxResults::OnClick_ResultConfirm() {
  SetActive(obj_Single, false);
  if (confirmed_ < count_) OnClick_CloseResult();
}

void LootBoxResults::UpdateResultItem(const IES::IESClass& item) {
  static constexpr const char* kSounds[] = {"sys_cube_open_normal", "sys_cube_open_jackpot", "sys_confirm"};
  SetActive(obj_Single, true);
  Grow(*obj_Single);
  const int32_t grade = item.GetIntOrDefault("Grade");
  // Grades above 7 play no sound and leave the textures as they were.
  if (grade <= 7) {
    const size_t rarity = grade <= 3 ? 0 : grade <= 5 ? 1 : 2;
    for (size_t i = 0; i < resultTextures.size(); ++i) SetActive(resultTextures[i], i == rarity);
    SOUND::PlayPelbrinSound(kSounds[rarity]);
  }
  const Str card = item.GetStringOrDefault("BossCardImage");
  const bool isCard = item.ContainsKey("BossCardImage");
  SetActive(obj_Card, isCard);
  SetActive(obj_Item, !isCard);
  SetLabelText(label_ResultName, isCard ? IES::GetName(item) : kit::Text(862, IES::GetName(item)));
  if (isCard) return SetBossCard(texture_ResultCard, card);
  const auto& player = client().Player;
  SetItemIcon(player ? player->JobName() : Str(""), player ? player->Gender : 0, item, texture_ResultIcon);
}
