// Buffs as small icons: over heads, and in the frames of the hero and his target.
#pragma once

#include "base/OrderedMap.h"
#include "client/Fwd.h"
#include "data/IES/IESClass.h"
#include "frontend/kit/Rows.h"

// How long a buff goes on, by the zone's clock.
struct BuffTime {
  double Begin = 0, Life = 0;  // seconds
  bool IsInfinite = false;

  static BuffTime Of(const ClientLib::BuffInstance& buff);
  int32_t Left() const;  // in whole seconds, cut; below 0 once it is over, and for one without end
  float Spent() const;   // the share that is over
  Str Text() const;      // "Ends in 5 min 3 s"; empty once it is over, and without end
};

// Some say something to the zone alone.
bool IsShownOnHud(const ClientLib::BuffInstance& buff);
// A sign over its icon, in its own colour.
void ShowBuffOverlay(const IES::IPropertyView& buff, const Use<Sprite>& overlay);

struct UIElement_HudBuffIcon final : Slot {
  Use<engine::Texture> texture_icon;
  Use<Sprite> sprite_IconOverlay, coolDownSprte;
  Use<Label> levelLabel, stackCountLabel;
  Use<Button> Btn_Icon;
  FIELDS(texture_icon, sprite_IconOverlay, coolDownSprte, levelLabel, stackCountLabel, Btn_Icon)

  Str buffName, desc;
  BuffTime Time;

  void Init(const ClientLib::BuffInstance& buff);
  void UpdateBuffUI(const ClientLib::BuffInstance& buff);  // what may have changed since then
  // The description for another level.
  void RefreshDescription(const ClientLib::BuffInstance& buff, int32_t level);
  // Over somebody's head: there is no more to tell of it.
  void SetBuff(const IES::IESClass& buff, int32_t level, double lifeTime, double createdTime);

  // With a null `clicked`, the field below takes the tap.
  void Clicked(Func<void()> clicked);
  void OnClick_Icon();
  ACTIONS(OnClick_Icon)

 private:
  void Awake() override { Clicked(clicked_); }
  void Update() override;

  Func<void()> clicked_;
};

// The icons of somebody's buffs in a grid, as long as he has them.
class BuffIcons {
 public:
  explicit BuffIcons(const Use<Grid>& grid) : grid_(grid) {}
  BuffIcons(const BuffIcons&) = delete;

  // Null: nobody's.
  void Follow(const Ref<ClientLib::FieldObject>& owner);
  const Ref<ClientLib::FieldObject>& Owner() const { return owner_; }
  Ptr<UIElement_HudBuffIcon> Find(int32_t handle) const;

  Func<void(UIElement_HudBuffIcon&)> Clicked;  // set before anybody is followed

 private:
  void Add(const ClientLib::BuffInstance& buff);
  void Remove(int32_t handle);
  void Arrange() const;

  const Use<Grid>& grid_;
  Ref<ClientLib::FieldObject> owner_;
  OrderedMap<int32_t, engine::Live<UIElement_HudBuffIcon>> icons_;  // by the buff's handle
  std::vector<engine::Live<UIElement_HudBuffIcon>> idle_;
  Subscription added_, updated_, removed_;
};
