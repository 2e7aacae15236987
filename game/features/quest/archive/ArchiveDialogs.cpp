#include "game/features/quest/archive/ArchiveDialogs.h"

#include "engine/scene/ComponentRegistry.h"
#include "game/core/services/StringUtility.h"
#include "game/framework/SetVisible.h"

namespace Halvo {

void ArchiveConfirmView::UpdateData(const ArchiveOrder& order, bool isOpenedArchive, bool isContinue) {
  _titleText->SetText(order.Event->DisplayTitle() + "\nにチャレンジします");
  const std::string price = order.IsTesselCoin
                                ? StringUtility::Digit3Separator(order.Days->Price->TesselCoin) + "ジェム"
                                : "時の砂" + std::to_string(order.Days->Item->Value) + "個";
  _daysText->SetText(std::to_string(order.Days->Days) + "日間（" + price + "）");
  _noticeText->SetText(
      isContinue ? "・開始すると途中でキャンセルできません\n"
                   "<color=#EC5E5B>・延長日数に関係なく、浮島が終了時間に\n　なるとイベントも終了します</color>"
      : isOpenedArchive ? "<color=#EC5E5B>・現在参加中のイベントは終了し、タスクが\n　リセットされます\n"
                          "・イベントの残日数は引き継がれません</color>"
                        : "・開始すると途中でキャンセルできません");
}

void ArchiveEndView::UpdateData(const std::string& title, ArchiveEndReason end) {
  const bool isCleared = end == ArchiveEndReason::Cleared, isOver = end == ArchiveEndReason::PeriodOver,
             asks = end == ArchiveEndReason::EndedByPlayer;
  _titleText->SetText(title + (isCleared ? "\nをクリアしました"
                               : isOver  ? "\nのチャレンジを終了しました"
                                         : "\nのチャレンジを終了します"));
  if (isOver) _noticeText->SetText("・チャレンジ期間が終了したため、\n　再度チャレンジはできません");
  if (asks) {
    _noticeText->SetText(
        "<color=#EC5E5B>"
        "・ここで終了すると、ステップの進捗は引き\n　継がれますが、ステップ内のタスクは\n　リセットされます\n"
        "・再度チャレンジが可能です</color>");
  }
  SetVisible(*_attentionContainer, !isCleared);
  SetVisible(*_completeImage, isCleared);
  SetVisible(*_backButton, asks);
  SetVisible(*_submitButton, !isOver);
  SetVisible(*_closeButton, isOver);
  _submitButton->SetPosition(asks ? 51 : 0, 28);
}

REGISTER_COMPONENT(ArchiveConfirmView);
REGISTER_COMPONENT(ArchiveEndView);
REGISTER_COMPONENT(ArchiveAttentionView);

}  // namespace Halvo
