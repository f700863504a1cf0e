#include "engine/Ui/Panel.h"

#include <algorithm>
#include <utility>

#include "engine/Device/Input.h"
#include "engine/Ui/Controls.h"
#include "engine/Ui/Pictures.h"
#include "engine/Ui/Text.h"
#include "engine/Ui/Touch.h"

namespace engine::DevPanel {
namespace {

constexpr int32_t kDepth = 1000000;  // above all screens
constexpr float kGap = 4;

// Its rows are used again in each frame, in the same order.
struct Board : Component {
  struct Row {
    Live<engine::Label> Text;
    Live<engine::Button> Button;               // null: it is only read
    bool IsPressed = false, IsWanted = false;  // in this frame
  };
  std::vector<Row> Rows;
  size_t Used = 0;
  Vector2 Corner;
  float Next = 0;  // how far down the next row begins

  Board() { StepOrder = -30000; }  // begins before the updates of all who write on it
  void Update() override {
    for (Row& row : Rows) row.IsWanted = false;
    Used = 0;
  }
  void LateUpdate() override {
    for (Row& row : Rows)
      if (!row.IsWanted && row.Text) row.Text->Object().Active(false), row.IsPressed = false;
  }
};

Board& TheBoard() {
  static Live<Board> board;
  if (!board) {
    GameObject& object = GameObject::Create("DevPanel", &Root::Window());
    object.AddComponent<Panel>().Depth = kDepth;
    board = &object.AddComponent<Board>();
  }
  return *board;
}

Board::Row& Put(const Str& text, Vector2 area, float size, bool isButton) {
  Board& board = TheBoard();
  if (board.Used == board.Rows.size()) board.Rows.emplace_back();
  Board::Row& row = board.Rows[board.Used++];
  if (!row.Text || isButton != static_cast<bool>(row.Button)) {
    if (row.Text) row.Text->Object().Destroy();
    GameObject& object = GameObject::Create(text, &board.Object());
    row.Text = &object.AddComponent<engine::Label>();
    row.Text->IsOutlined = true, row.Text->Fits = engine::Label::Fit::Free;
    if (isButton) {
      Sprite& back = GameObject::Create("Back", &object).AddComponent<Sprite>();
      back.Name = "btn_Plain", back.Depth = -1;
      object.AddComponent<Collider>();
      row.Button = &object.AddComponent<engine::Button>();
      row.Button->OnClick.SubscribeForever([index = board.Used - 1] { TheBoard().Rows[index].IsPressed = true; });
    }
    row.IsPressed = false;
  }
  row.IsWanted = true;
  GameObject& object = row.Text->Object();
  if (!(row.Text->Text == text)) object.Name = row.Text->Text = text, row.IsPressed = false;
  row.Text->FontSize = size;
  row.Text->Align = isButton ? Side::Middle : Side::Left;
  row.Text->Size(area);
  const Vector2 window = Root::Main()->Size();
  object.LocalPosition = {board.Corner.x + area.x / 2 - window.x / 2, window.y / 2 - board.Corner.y - board.Next - area.y / 2, 0};
  if (isButton) {
    for (Sprite* back : object.GetComponentsBelow<Sprite>()) back->Size(area);
    object.GetComponent<Collider>()->Own = {-area.x / 2, -area.y / 2, area.x / 2, area.y / 2};  // the label is only as wide as its text
  }
  object.Active(true);
  board.Next += area.y + kGap;
  return row;
}

}  // namespace

void Area(Vector2 corner) {
  Board& board = TheBoard();
  board.Corner = corner;
  board.Next = 0;
}

void Label(const Str& text, float size, const Color& color) { Put(text, SizeOf(text, size), size, false).Text->Tint = color; }

bool Button(const Str& text, float size, Vector2 area) {
  const Vector2 own = SizeOf(text, size) + Vector2{16, 8};
  return std::exchange(Put(text, {std::max(own.x, area.x), std::max(own.y, area.y)}, size, true).IsPressed, false);
}
int32_t Step(const Str& text, float size, Vector2 area) {
  if (Button(text, size, area)) return 1;
  const Board& board = TheBoard();
  const bool isBack = Keys::WentDown(Key::MouseRight) && Touches::Hovered().get() == &board.Rows[board.Used - 1].Text->Object();
  return isBack ? -1 : 0;
}
bool Choose(const Str& text, int32_t& chosen, int32_t count, float size, Vector2 area) {
  const int32_t step = Step(text, size, area);
  if (step != 0 && count > 0) chosen = (chosen + step + count) % count;
  return step != 0 && count > 0;
}

Vector2 SizeOf(const Str& text, float size) { return MeasureText(text, {size}); }

}  // namespace engine::DevPanel
