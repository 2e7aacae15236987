#pragma once
#include "engine/base/Time.h"
#include "engine/base/Values.h"
#include "game/core/Halvo.h"
#include "game/foundation/qnkit/ComponentSingleton.h"

namespace Halvo {

/// Sends usage statistics to the device's analytics service.
class AnalyticsManager final : public QNKit::ComponentSingleton<AnalyticsManager> {
 public:
  using Properties = OrderedMap<std::string>;

  static constexpr const char *Event_Tutorial_Start = "チュートリアル_【タップ】トブをつくる",
                              *Event_Tutorial_Create = "チュートリアル_【タップ】トブ作成完了",
                              *Event_Tutorial_Complete = "チュートリアル_【画面】チュートリアルクリア",
                              *Event_LoginBonus_Beginner = "ログインボーナス_【画面】初心者ログボ",
                              *Event_LoginBonus_Comeback = "ログインボーナス_【画面】カムバックログボ",
                              *Event_Home = "ホーム_【画面】ホーム",
                              *Event_Stamina_Empty = "ホーム_【画面】スタミナ切れ",
                              *Event_Quest_Base_Complete = "クエスト_【画面】ストーリークエスト完了",
                              *Event_Quest_Raraz = "クエスト_【画面】vavのおねがいクエスト",
                              *Event_Quest_Raraz_Complete = "クエスト_【画面】vavのおねがいクエスト完了",
                              *Event_Quest_Daily_Complete = "クエスト_【画面】vav_デイリークエスト完了",
                              *Event_Quest_Event_Panel = "イベントクエスト_【画面】イベントクエスト",
                              *Event_Quest_Event_Ranking = "イベントクエスト_【画面】ランキング",
                              *Event_Quest_Event_Complete = "イベントクエスト_【画面】クエスト完了",
                              *Event_Area_Enter = "おでかけ_【画面】移動完了",
                              *Event_Area_Dividud = "おでかけ_【画面】zovのお店",
                              *Event_Area_Dividud_Buy = "おでかけ_【タップ】zovのお店_購入完了",
                              *Event_Area_Non = "おでかけ_【画面】ノンさん",
                              *Event_Area_Non_Exchange = "おでかけ_【タップ】ノンさん_アイテム交換完了",
                              *Event_AreaEdit_Save = "もようがえ_【タップ】もようがえ保存",
                              *Event_AreaDesign_Save = "もようがえ_【タップ】お庭データの保存",
                              *Event_Dressup = "きせかえ_【タップ】きせかえ",
                              *Event_Abundance_Start = "ほうさく_【タップ】ほうさくタイムスタート",
                              *Event_Fishing_Select = "魚つり_【画面】つり場をえらぼう",
                              *Event_Fishing_End = "魚つり_【画面】魚つり完了",
                              *Event_Fishing_Reward_Complete = "魚つり_【画面】ごほうび達成",
                              *Event_Dedazav = "お店_【画面】zizeのお店",
                              *Event_Dedazav_Buy = "お店_【タップ】購入完了", *Event_Gacha = "ガチャ_【画面】ガチャ",
                              *Event_Gacha_Complete = "ガチャ_【画面】ガチャ完了",
                              *Event_Gem = "ジェム_【画面】ジェムショップ",
                              *Event_Gem_Complete = "ジェム_【完了】購入完了";

  /// Identifies the player who is logged in.
  void SetUserID();
  void Track(std::string_view name) { TrackWithProperties(name, {}); }
  void TrackWithProperties(std::string_view name, const Properties& properties);
  void SetUserProfile(std::string_view key, std::string value);
  void SetUserProfile(std::string_view key, int32_t value) { SetUserProfile(key, std::to_string(value)); }
  void SetUserProfile(std::string_view key, float value);
  void SetUserProfile(std::string_view key, DateTime value);

 protected:
  void OnAwake() override;
};

}  // namespace Halvo
