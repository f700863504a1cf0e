/*
 * Leads the player through the pages of a dialogue and then to what its row asks for: choices, a
 * quest, a reward or the end. UpdateDialog and UpdateDialogForMovie fill the shared state through
 * SetDialogData, UpdateText shows a page, and Next moves on until none is left. Then a movie's
 * `onMovieEnd_` runs, or SetBtnDialog opens the part that suits the task. Answer and Close take
 * `task_` out before using it, so a second press has nothing left to send.
 */
#include "frontend/quests/DialogPanel.h"

#include <algorithm>

#include "client/Quests/ProgressChecker.h"
#include "client/Quests/QuestLog.h"
#include "client/Session/Client.h"
#include "client/Session/ZoneRequests.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Util/Collections.h"
#include "frontend/hud/HudState.h"
#include "frontend/kit/Portrait.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Tables.h"
#include "frontend/quests/QuestRewards.h"
#include "frontend/quests/QuestState.h"
#include "frontend/sound/SoundManager.h"

using ClientLib::TaskState, IES::IESClass, IES::IESTableManager::GetClass;

LAYOUT_CLASS(UIElement_DialogUI);

namespace {

// What comes after the pages.
enum class Leads : uint8_t { Nowhere, Choice, Reward, SkipReward, Offer, Started, Public };
Leads LeadsTo(const IESClass& dialog) {
  constexpr std::pair<const char*, Leads> kTypes[] = {{"CHOICE", Leads::Choice},          {"REWARD", Leads::Reward},
                                                      {"SKIP_REWARD", Leads::SkipReward}, {"YES_OR_NO", Leads::Offer},
                                                      {"QUEST_STARTED", Leads::Started},  {"BACK_TO_PUBLIC", Leads::Public}};
  // A type that is missing or not in the list leads nowhere, which ends the dialogue after its
  // last page.
  const Str type = dialog.GetStringOrDefault("UIType");
  const auto* found = std::ranges::find_if(kTypes, [&](const auto& each) { return type == each.first; });
  return found == std::end(kTypes) ? Leads::Nowhere : found->second;
}

// ChoiceKey(2, "Type") gives "SelectDialog2Type"; without a column it is the key of the choice's
// text.
Str ChoiceKey(int32_t choice, const char* column = "") { return Format("SelectDialog{0}{1}", choice, column); }

// It offers no quest that the player has already.
bool IsOffered(const IESClass& dialog, int32_t choice) {
  if (!dialog.ContainsKey(ChoiceKey(choice))) return false;
  // Only choices that start a quest are checked further; the others are offered as soon as they
  // have a text column.
  if (dialog.GetStringOrDefault(ChoiceKey(choice, "Type")) != "QUEST_START") return true;
  const Str quest = dialog.GetStringOrDefault(ChoiceKey(choice, "Arg"));
  return !ClientLib::First(client().Quests->Attached(), [&](const auto& each) { return each.ClassName() == quest; });
}

// Some of the buffs that the player lacks, and the way out behind them.
std::vector<int32_t> RandomChoices(const IESClass& dialog, int32_t count) {
  const IES::RowList rows = IES::IESTableManager::GetByCategory("DIALOG", dialog.Category());
  const auto player = client().Player;
  std::vector<int32_t> candidates, chosen;
  // Starts at 1, so the category's first row is never a candidate.
  for (int32_t i = 1; i < std::ssize(rows); ++i) {
    const Str buff = rows[i]->GetStringOrDefault("ChoiceBuffName");
    // A choice's number is the distance between the ids: for dialogue 100, row 103 is choice 3.
    // The ids of a category must therefore follow the numbers of the choices.
    const int32_t choice = rows[i]->ClassId() - dialog.ClassId();
    if (!buff.empty() && player && !player->HasBuff(buff) && IsOffered(dialog, choice)) candidates.push_back(choice);
  }
  while (!candidates.empty() && std::ssize(chosen) < count) {
    chosen.push_back(Util::RandomSelect(candidates));
    // What was drawn is taken out, so no choice comes twice, and the loop also ends when there are
    // fewer candidates than `count`.
    std::erase(candidates, chosen.back());
  }
  // Comes on top of `count` and without a check by IsOffered. If the dialogue is the first of rows
  // 100 to 104, buffs have numbers 1 to 4 and the way out is 5.
  chosen.push_back(static_cast<int32_t>(rows.size()));
  return chosen;
}

std::vector<int32_t> ChoicesOf(const IESClass& dialog) {
  // A count of 0 or 1 means the plain list.
  if (const int32_t count = dialog.GetIntOrDefault("RandomPrintCount"); count > 1) return RandomChoices(dialog, count);
  std::vector<int32_t> choices;
  // Ends at the first number that is missing: with columns 1, 2 and 4, the fourth isn't reached.
  // The numbers are kept as they are when a choice is left out, since Answer sends them.
  for (int32_t i = 1; dialog.ContainsKey(ChoiceKey(i)); ++i)
    if (IsOffered(dialog, i)) choices.push_back(i);
  return choices;
}

// The one that the dialogue names; if it names none, and has no picture, the NPC's.
Str FigureOf(const IESClass& dialog, int32_t npcHandle) {
  const Str named = dialog.GetStringOrDefault("DialogQuorra");
  // With a picture but no name, the empty name is returned, so the NPC's figure doesn't join the
  // picture.
  if (!named.empty() || !dialog.GetStringOrDefault("DialogIMG").empty()) return named;
  const auto npc = client().GetFieldObject(npcHandle);
  if (!npc) return "";
  const Str extend = npc->GetStringOrDefault("DialogExtend");
  const auto row = extend.empty() ? nullptr : GetClass("DialogExtend", extend);
  const Str figure = row ? row->GetStringOrDefault("DialogQuorra") : Str("");
  // The extension's figure goes before the NPC's own, which also serves if the extension has no
  // row or names none.
  return figure.empty() ? npc->GetStringOrDefault("DialogQuorra") : figure;
}

}  // namespace

// Pages.

void UIElement_DialogUI::UpdateDialog(const Ref<ClientLib::ITaskData>& task) {
  // Has to be set before SetDialogData, which reads it for the background, the emoticon and the
  // buttons.
  task_ = task;
  onMovieEnd_ = {};
  const IESClass& dialog = *GetClass("DIALOG", task->name);
  SetDialogData(dialog, FigureOf(dialog, Task().npcHandle), dialog.GetStringOrDefault("DialogIMG"));
}
void UIElement_DialogUI::UpdateDialogForMovie(const IESClass& dialog, bool showsFigure, Func<void()> onEnd) {
  // Without a task there is no close button and no emoticon, and SetBtnDialog does nothing.
  task_ = nullptr;
  onMovieEnd_ = onEnd;
  SetDialogData(dialog, showsFigure ? dialog.GetStringOrDefault("DialogQuorra") : Str(""), dialog.GetStringOrDefault("DialogTexture"));
}

void UIElement_DialogUI::SetDialogData(const IESClass& dialog, const Str& figure, const Str& picture) {
  // Only the address is kept, so the row must stay in place for as long as the dialogue is used.
  dialog_ = &dialog;
  SetLabelText(Label_NpcName, dialog.GetStringOrDefault("Caption"));
  pages_ = ViewModel::ReadDialog(dialog);
  page_ = 0;
  ShowSpeaker(Texture_Illust, figure, picture, 720);
  const Str frame = dialog.GetStringOrDefault("DialogFrame");
  if (Texture_Bg && task_ && (frame.empty() || frame == "Dialog" || frame == "Statue"))
    Texture_Bg->LocalPosition = {figure.empty() && picture.empty() ? 0.f : 253.f, -229, 0};
  // Must come before UpdateText, which can go straight on to a part and open it; hiding afterwards
  // would close that again.
  HideParts();
  UpdateText();
}

void UIElement_DialogUI::UpdateText() {
  Displayed = 0;
  DialogUiState = State::Text;
  SetActive(textParentObj, true);
  if (Texture_Bg) SetActive(Texture_Bg, true);
  const ViewModel::TextData none{.Text = ""};
  // Past the last page, or if there are none, an empty page is shown instead of reading outside
  // the list.
  const ViewModel::TextData& page = page_ < pages_.size() ? pages_[page_] : none;
  ShowPage(*Label_Dialog1, page, DefaultFontSize1);
  // The emoticon appears over the NPC's head, so it needs a handle that is valid and not the
  // player's.
  if (!page.Emoticon.empty() && task_ && Task().npcHandle > 0 && Task().npcHandle != client().PlayerHandle)
    hudState().chatBalloonList.push_back({Task().npcHandle, page.Emoticon});
  if (Label_Dialog2) {
    const bool hasSecond = page_ + 1 < pages_.size();
    // With a second label, pages go in pairs: of three, the first view shows 0 and 1 and leaves
    // `page_` at 1, and Next then shows 2 with the second label empty.
    if (hasSecond) ++page_;
    ShowPage(*Label_Dialog2, hasSecond ? ViewModel::TextData{pages_[page_].Text, pages_[page_].FontSize} : none, DefaultFontSize2);
  }
  const bool isEnd = task_ && page_ + 1 >= pages_.size() && LeadsTo(*dialog_) == Leads::Nowhere && !dialog_->ContainsKey("SelectDialog1");
  SetActive(Btn_Skip, page_ >= pages_.size());
  SetActive(Btn_Close, isEnd);
  SetActive(Btn_Next, !isEnd);
  // With neither text nor speaker there is nothing to read, so it goes on at once to what follows.
  if (pages_.empty() && dialog_->GetStringOrDefault("Caption").empty()) Next();
}

void UIElement_DialogUI::Next() {
  if (++page_ < pages_.size()) return UpdateText();
  // Taken out before it is called, so the function may start another dialogue with an end of its
  // own, which then isn't wiped out.
  onMovieEnd_ ? std::exchange(onMovieEnd_, {})() : SetBtnDialog();
}
void UIElement_DialogUI::OnClick_Skip() {
  // Puts the page behind the last one, so that Next finds none left and goes on to what follows.
  page_ = pages_.size();
  Next();
}

void UIElement_DialogUI::Close() {
  HideParts();
  DialogUiState = State::None;
  // ExitDialog is sent only for a task still in Process; in other states the panel just lets go of
  // it.
  if (const auto task = std::exchange(task_, nullptr); task && task->state == TaskState::Process)
    client().TaskManager->ExitDialog(task->handle, task->name);
}

void UIElement_DialogUI::OnShown() { HideParts(); }
void UIElement_DialogUI::OnHidden() {
  // The voice is stopped only if one of these pages had a sound, so that a dialogue without any
  // doesn't cut off another's.
  if (std::ranges::any_of(pages_, [](const auto& page) { return !page.SoundClassName.empty(); })) SOUND::StopSystemVoice(true);
  DialogUiState = State::None;
  task_ = nullptr;
  onMovieEnd_ = {};
}
void UIElement_DialogUI::Update() {
  const auto writer = Label_Dialog1->Object().GetComponent<engine::Typewriter>();
  // Time counts only while no text is being typed, so `Displayed` is how long the full text has
  // stood there.
  if (!writer || !writer->IsRunning()) Displayed += engine::Time::deltaTime();
}

void UIElement_DialogUI::HideParts() {
  for (const auto* part : {&obj_select, &obj_questStart, &obj_questComplete})
    if (*part) SetActive(*part, false);
}
// False if the layout lacks the part. The dialogue is closed by then and `task_` is null, so
// callers must return at once and not read Task().
bool UIElement_DialogUI::ShowPart(const Use<GameObject>& part) {
  HideParts();
  SetActive(textParentObj, false);
  if (Texture_Bg) SetActive(Texture_Bg, false);
  part ? SetActive(part, true) : Close();
  return !!part;
}

// What the dialogue leads to.

void UIElement_DialogUI::SetBtnDialog() {
  if (!task_) return;
  Displayed = 0;
  DialogUiState = State::Answer;
  switch (const Leads leads = LeadsTo(*dialog_)) {
    case Leads::Choice:
      return SetChoiceDialog();
    case Leads::Reward:
    case Leads::SkipReward:
      return SetQuestCompleteDialog(leads == Leads::SkipReward);
    case Leads::Offer:
    case Leads::Started:
      return SetQuestStartDialog(leads == Leads::Offer);
    case Leads::Public:
      // The quest is cleared only on a local server, as the first condition is tested before it.
      // The channel is left only if such a quest was set.
      if (client().IsConnectLocalServer() && !std::exchange(questState().PrivateChannelOnlyQuest, {}).empty()) ChangeLocalChannel(false);
      return Close();
    case Leads::Nowhere:
      return Close();
  }
}

void UIElement_DialogUI::SetChoiceDialog() {
  if (!ShowPart(obj_select)) return;
  grid_select.Fill(ChoicesOf(*dialog_), [this](DialogChoice& slot, int32_t choice) {
    SetLabelText(slot.Label_Text, dialog_->GetStringOrDefault(ChoiceKey(choice)));
    // Sends the choice's own number, not its place in the grid; the two differ once a choice has
    // been left out.
    slot.Press = IfAlive([this, choice] { Answer(Format("{0}", choice)); });
  });
}

void UIElement_DialogUI::SetQuestStartDialog(bool isAsked) {
  if (!ShowPart(obj_questStart)) return;
  const QuestRewardData data = GetQuestRewardData(Task().questName);
  SetLabelText(label_questName, data.title);
  SetLabelText(label_questDesc, data.caption);
  grid_questStart.Fill(IconsOf(AsOffered(data.rewards)));
  // Choice 1 is the text of "yes" if the player is asked, and of the single button if the quest
  // has started already.
  SetLabelText(isAsked ? label_questYes : label_questStarted, dialog_->GetStringOrDefault(ChoiceKey(1)));
  SetLabelText(label_questNo, dialog_->GetStringOrDefault(ChoiceKey(2)));
  SetActive(Btn_QuestYes, isAsked);
  SetActive(Btn_QuestNo, isAsked);
  SetActive(Btn_QuestStarted, !isAsked);
}

void UIElement_DialogUI::SetQuestCompleteDialog(bool isSkipped) {
  // Set before ShowPart: if the part is missing, Close sets the state to None, and setting it
  // afterwards would undo that.
  DialogUiState = isSkipped ? State::Answer : State::Reward;
  if (!ShowPart(obj_questComplete)) return;
  // A task without a quest gives empty data, so the title and the rewards stay blank.
  const QuestRewardData data = Task().questName.empty() ? QuestRewardData() : GetQuestCompleteRewardData(Task().questName, isSkipped);
  SetLabelText(label_questComplete, data.title);
  grid_questComplete.Fill(IconsOf(AsOffered(data.rewards)));
}

void UIElement_DialogUI::Answer(const Str& choice) {
  // The handle is read from this copy, as the member is null from here on. The choice is sent in
  // place of the ExitDialog that Close would send.
  const auto task = std::exchange(task_, nullptr);
  HideParts();
  DialogUiState = State::None;
  if (task) ReqZoneDialogChoice(client(), choice, task->handle);
}
