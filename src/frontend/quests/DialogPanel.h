// A panel in which somebody talks, page by page. After the last page, a dialogue of the zone leads on: to choices, to a new quest, to what
// one brings. There are six layouts: for people, letters, books, cutscenes, thoughts and statues.
#pragma once

#include "client/World/TaskManager.h"
#include "frontend/items/ItemView.h"
#include "frontend/kit/Screen.h"
#include "frontend/quests/DialogText.h"

struct DialogChoice final : Slot {
  Use<Label> Label_Text;
  FIELDS(Label_Text)

  Func<void()> Press;
  void OnClick_Choice() { Press(); }
  ACTIONS(OnClick_Choice)
};

class UIElement_DialogUI final : public UIElement {
 public:
  UIElement_DialogUI() { UIContentName = ViewModel::UIContentName::Ignore; }

  void UpdateDialog(const Ref<ClientLib::ITaskData>& task);
  // Of a cutscene, which is told once all is read.
  void UpdateDialogForMovie(const IES::IESClass& dialog, bool showsFigure, Func<void()> onEnd);

  // What the panel waits for.
  enum class State : uint8_t { None, Text, Reward, Answer };
  State DialogUiState{};
  float Displayed = 0;  // seconds since the page was there
  void Next();
  void Close();  // ends the dialogue

  void OnClick_Next() { Next(); }
  void OnClick_Skip();
  void OnClick_Close() { Close(); }
  void OnClick_Page() { Btn_Close && Btn_Close->Active() ? Close() : Next(); }  // the text itself
  void OnClick_QuestYes() { Answer("1"); }
  void OnClick_QuestNo() { Answer("2"); }
  void OnClick_QuestStarted() { Answer("1"); }
  void OnClick_QuestComplete() { Answer("1"); }
  ACTIONS(OnClick_Next, OnClick_Skip, OnClick_Close, OnClick_Page, OnClick_QuestYes, OnClick_QuestNo, OnClick_QuestStarted,
          OnClick_QuestComplete)

  int32_t DefaultFontSize1 = 20, DefaultFontSize2 = 16;
  Use<engine::Texture> Texture_Illust;
  Use<GameObject> Texture_Bg, textParentObj;
  Use<Label> Label_NpcName, Label_Dialog1, Label_Dialog2;
  Use<GameObject> Btn_Next, Btn_Skip, Btn_Close;
  Use<GameObject> obj_select;
  Rows<DialogChoice> grid_select;
  Use<GameObject> obj_questStart;
  Use<Label> label_questName, label_questDesc, label_questYes, label_questNo, label_questStarted;
  Use<GameObject> Btn_QuestYes, Btn_QuestNo, Btn_QuestStarted;
  Rows<UISlot_ItemView> grid_questStart;
  Use<GameObject> obj_questComplete;
  Use<Label> label_questComplete;
  Rows<UISlot_ItemView> grid_questComplete;
  FIELDS(DefaultFontSize1, DefaultFontSize2, Texture_Illust, Texture_Bg, textParentObj, Label_NpcName, Label_Dialog1, Label_Dialog2,
         Btn_Next, Btn_Skip, Btn_Close, obj_select, grid_select, obj_questStart, label_questName, label_questDesc, label_questYes,
         label_questNo, label_questStarted, Btn_QuestYes, Btn_QuestNo, Btn_QuestStarted, grid_questStart, obj_questComplete,
         label_questComplete, grid_questComplete)

 private:
  void OnShown() override;
  void OnHidden() override;
  void Update() override;

  void SetDialogData(const IES::IESClass& dialog, const Str& figure, const Str& picture);
  void UpdateText();
  void HideParts();
  // In place of the text. False if the layout doesn't have it: then the dialogue is over.
  bool ShowPart(const Use<GameObject>& part);

  void SetBtnDialog();
  void SetChoiceDialog();
  void SetQuestStartDialog(bool isAsked);
  void SetQuestCompleteDialog(bool isSkipped);
  void Answer(const Str& choice);

  const ClientLib::DialogTaskData& Task() const { return static_cast<const ClientLib::DialogTaskData&>(*task_); }

  Ptr<const IES::IESClass> dialog_;
  Ref<ClientLib::ITaskData> task_;  // null in a cutscene
  Func<void()> onMovieEnd_;
  std::vector<ViewModel::TextData> pages_;
  size_t page_ = 0;
};
