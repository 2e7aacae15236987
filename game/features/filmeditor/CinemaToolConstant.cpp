#include "game/features/filmeditor/CinemaToolConstant.h"

#include "engine/base/Format.h"

namespace Halvo {

// clang-format off
CinemaToolConstant::CinemaToolConstant()
    : BehaviorDictionary{{"", "--"}, {"info", "情報"}, {"warp", "瞬間移動"}, {"action", "アクション"},
          {"camera", "カメラ"}, {"move", "移動"}, {"talk", "話す"}, {"ui", "UI"}, {"wait", "待機"},
          {"effect", "演出"}, {"direction", "向き"}, {"changeFace", "顔変更"}, {"join", "入室"}, {"leave", "退室"}},
      ActionDictionary{{"hello", "Skel：あいさつ"}, {"thanks", "Skel：おじぎ"}, {"joy", "Skel：うれしい"},
          {"action_hello", "あいさつ"}, {"action_thanks", "おじぎ"}, {"action_joy", "うれしい"},
          {"commu_please", "お願い"}, {"feel_surprise", "驚く"}, {"action_commu_nod", "うなずく"},
          {"commu_clap", "拍手"}, {"feel_thinking", "考える"}, {"feel_nayamu", "悩む"}, {"action_sad", "泣く"},
          {"npc_honorine2", "口に手をあてて笑う"}, {"market_npc1", "両手をひらひら"},
          {"market_npc2", "手をあげて説明してる風"}, {"market_npc3", "手を顎にあてて考える風"},
          {"please2", "男っぽいプリーズ"}, {"please3", "陽気なプリーズ"}, {"commu_shake", "手をブンブン"},
          {"action_commu_danceok", "ウランディの挨拶"}, {"action_commu_byebye", "手をふる"},
          {"action_feel_akubi", "あくび"}, {"feel_che", "小石を蹴る"}, {"action_feel_laugh_large", "大笑い"},
          {"feel_deepbreath", "深呼吸"}, {"action_feel_kowai", "ぶるぶる"}, {"action_neta_yareyare", "やれやれ"},
          {"levelup", "バク宙"}, {"npc_isabella1", "腰に手をあてる"}, {"npc_isabella2", "髪をはらう"},
          {"questclear", "クエストクリア"}, {"neta_event_goal1", "ゴール演出"}},
      ExpressionDictionary{{"talk", "話す"}, {"angry_talk", "話す（怒り）"}, {"trouble_talk", "話す（困り）"},
          {"smile1", "笑顔1"}, {"smile2", "笑顔2"}, {"surprise", "驚く"}, {"angry1", "怒っている顔1"},
          {"angry2", "怒っている顔2"}, {"trouble1", "困り顔1"}, {"trouble2", "困り顔2"},
          {"special", "特殊（旧 wink）"}, {"wink", "ウィンク"}, {"face_talk", "Skel：話す"},
          {"face_angry_talk", "Skel：話す（怒り）"}, {"face_trouble_talk", "Skel：話す（困り）"},
          {"face_smile1", "Skel：笑顔1"}, {"face_smile2", "Skel：笑顔2"}, {"face_surprise", "Skel：驚く"},
          {"face_angry1", "Skel：怒っている顔1"}, {"face_angry2", "Skel：怒っている顔2"},
          {"face_trouble1", "Skel：困り顔1"}, {"face_trouble2", "Skel：困り顔2"},
          {"face_special", "Skel：特殊（旧 wink）"}, {"", "設定なし"}},
      CameraTypeDictionary{{"move", "移動"}, {"zoom", "ズーム"}, {"fixedZoom", "固定ズーム"}},
      NameLabelColorDictionary{{"pink", "ピンク"}, {"green", "グリーン"}, {"yellow", "イエロー"}, {"blue", "ブルー"},
          {"purple", "パープル"}},
      BalloonTypeDictionary{{"normal_s", "通常S"}, {"normal_m", "通常M"}, {"normal_l", "通常L"},
          {"surprise_s", "驚きS"}, {"surprise_m", "驚きM"}, {"surprise_l", "驚きL"}, {"heart_s", "気持ちS"},
          {"heart_m", "気持ちM"}, {"heart_l", "気持ちL"}},
      UITypeDictionary{{"hideSkip", "スキップボタン非表示"}, {"hideCinemamsk", "シネママスク非表示"}},
      EffectTypeDictionary{{"fadeIn", "フェードイン"}, {"fadeOut", "フェードアウト"}},
      InfoTypeDictionary{{"addAvatarCinemaInfo", "開始位置保持"}},
      DirectionDictionary{{"0", "前面：左"}, {"1", "前面：右"}, {"2", "背面：右"}, {"3", "背面：左"}},
      ValidateDictionary{
          {"info", {"type", "target", "isRemoveTarget"}},
          {"warp", {"target", "delay", "x", "y", "z", "direction"}},
          {"action", {"target", "delay", "actionCode"}},
          {"camera", {"type", "duration", "x", "y", "delay", "zoom", "diffZoom"}},
          {"move", {"target", "delay", "duration", "x", "y", "z", "direction"}},
          {"talk", {"target", "displayName", "expressionCode", "displayTime", "delay", "message", "balloon"}},
          {"ui", {"type"}},
          {"wait", {"type", "duration"}},
          {"effect", {"type", "duration", "delay"}},
          {"direction", {"target", "direction", "delay"}},
          {"changeFace", {"target", "expressionCode", "delay", "displayTime"}},
          {"join", {"joinTarget", "skin", "items", "delay", "x", "y", "z", "direction"}},
          {"leave", {"target"}},
      } {}
// clang-format on

const CinemaToolConstant::Dictionary& CinemaToolConstant::GetDictionary(std::string_view key) const {
  static const Dictionary NONE;
  return key == "action"           ? ActionDictionary
         : key == "target"         ? TargetDictionary
         : key == "expression"     ? ExpressionDictionary
         : key == "cameraType"     ? CameraTypeDictionary
         : key == "nameLabelColor" ? NameLabelColorDictionary
         : key == "balloonType"    ? BalloonTypeDictionary
         : key == "uiType"         ? UITypeDictionary
         : key == "effectType"     ? EffectTypeDictionary
         : key == "infoType"       ? InfoTypeDictionary
         : key == "direction"      ? DirectionDictionary
                                   : NONE;
}

std::string CinemaToolConstant::GetLabel(std::string_view key, const std::string& code) const {
  if (key == "target" && code == SELF) return SELF_NAME;
  const std::string* const label = GetDictionary(key).Find(code);
  return label ? *label : code;
}

// ---- Writing JSON

/// Returns the text as a JSON string. Escapes only what JSON requires, so that Japanese stays readable.
static std::string Quoted(std::string_view text) {
  std::string quoted = "\"";
  for (const char c : text) {
    if (c == '\n') quoted += "\\n";
    else if (uint8_t(c) < ' ') quoted += "\\u" + Format::Hex(uint8_t(c), 4);
    else if (c == '"' || c == '\\') quoted += {'\\', c};
    else quoted += c;
  }
  return quoted + '"';
}

static std::string Joined(const std::vector<std::string>& pieces, char open, char close) {
  std::string text(1, open);
  for (const auto& piece : pieces) {
    if (text.size() > 1) text += ',';
    text += piece;
  }
  return text + close;
}

std::string CinemaToolConstant::Pair(std::string_view key, const std::string& value) {
  return Quoted(key) + ':' + value;
}
std::string CinemaToolConstant::CreateKeyValueParam(std::string_view key, std::string_view value) {
  return Pair(key, Quoted(value));
}
std::string CinemaToolConstant::CreateKeyValueParam(std::string_view key, double value) {
  return Pair(key, Format::F(value, 2));
}
std::string CinemaToolConstant::CreateKeyValueParam(std::string_view key, int32_t value) {
  return Pair(key, std::to_string(value));
}

/// Returns whether the duration is the default of 0.4 seconds, which is left out of the file.
static bool IsUsualDuration(double duration) { return std::round(duration * 10) == 4; }

std::string CinemaToolConstant::GetParam(const ScenarioGambitSceneData& data) const {
  const auto* const keys = ValidateDictionary.Find(data.Behavior);
  if (!keys) return {};
  const auto has = [&](std::string_view key) { return std::ranges::find(*keys, key) != keys->end(); };
  std::vector<std::string> pieces;
  const auto write = [&](std::string_view key, const auto& value) {
    pieces.push_back(CreateKeyValueParam(key, value));
  };
  const auto writeOwn = [&](std::string_view key, const auto& value) {
    if (has(key)) write(key, value);
  };
  const auto writeWho = [&] { data.IsSelf ? write("isSelf", true) : write("targetCode", data.Code); };

  write("behavior", data.Behavior);
  writeOwn("type", data.Type);
  if (has("target")) {
    if (!data.IsSelf && !has("type") && !data.Type.empty()) write("type", data.Type);
    writeWho();
  }
  writeOwn("delay", data.Delay);
  if (!IsUsualDuration(data.Duration)) writeOwn("duration", data.Duration);
  writeOwn("actionCode", data.ActionCode);
  writeOwn("x", data.X);
  writeOwn("y", data.Y);
  writeOwn("z", data.Z);
  writeOwn("direction", data.Direction);
  writeOwn("zoom", data.Zoom);
  writeOwn("displayName", data.DisplayName);
  if (!data.ExpressionCode.empty()) writeOwn("expressionCode", data.ExpressionCode);
  if (data.DisplayMs) writeOwn("displayTime", *data.DisplayMs);
  writeOwn("message", data.Message);
  if (has("balloon")) {
    const BalloonProperty balloon = data.Balloon ? *data.Balloon : BalloonProperty();
    std::vector<std::string> look;
    if (!balloon.Type.empty()) look.push_back(CreateKeyValueParam("type", balloon.Type));
    look.push_back(CreateKeyValueParam("x", balloon.X.value_or(0)));
    look.push_back(CreateKeyValueParam("y", balloon.Y.value_or(0)));
    if (balloon.IsReverse) look.push_back(CreateKeyValueParam("isReverse", true));
    if (!balloon.NameLabelColor.empty()) look.push_back(CreateKeyValueParam("nameLabelColor", balloon.NameLabelColor));
    pieces.push_back(Pair("balloon", Joined(look, '{', '}')));
  }
  if (has("joinTarget")) writeWho();
  if (!data.Skin.empty()) writeOwn("skin", data.Skin);
  if (has("items") && !data.Items.empty()) {
    std::vector<std::string> items;
    for (const auto& item : data.Items) items.push_back(Quoted(item));
    pieces.push_back(Pair("items", Joined(items, '[', ']')));
  }
  if (data.IsRemoveTarget) writeOwn("isRemoveTarget", true);
  writeOwn("diffZoom", data.DiffZoom);
  return Joined(pieces, '{', '}');
}

}  // namespace Halvo
