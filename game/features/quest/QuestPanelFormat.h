#pragma once
#include "engine/data/Resources.h"
#include "engine/render/Sprite.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// Labels by which quests and their panels are identified.
struct QuestLabel {
  static constexpr const char *Base = "base",  // main story
      *Event = "event",
                              *Archive = "archive",              // past event that the player has reopened
                                  *ArchiveList = "archiveList",  // list of past events that can be reopened
                                      *Spot = "spot",            // daily, weekly and other short quests
                                          *Ranking = "ranking";  // ranking of the current event
};

/// Colours and pictures of a panel.
struct QuestPanelFormat {
  std::string_view RewardRibbon;
  uint32_t RewardLabelShadowColor;
  std::string_view StepDescription;
  std::string_view CurrentStepIcon;
  float CurrentStepIconX, CurrentStepIconY;
  uint32_t SeparateColor;
  uint32_t TaskProgressBackgroundColor;
};

inline constexpr QuestPanelFormat EventFormat{"event", 0xEC5E5B, "EventDescription", "EventStepIcon",
                                              -5.77f,  8.64f,    0xF0BEB3,           0xF7AA9A},
    BaseFormat{"base", 0x60C3A4, "BaseDescription", "BaseStepIcon", -5.77f, 8.64f, 0xB1DB78, 0xC9D43E},
    ArchiveFormat{"miniEvent", 0xFC8824, "EventDescription", "MiniEventStepIcon", -5.77f, 8.64f, 0xF5D182, 0xE1C544},
    RankingFormat{"", 0xFFFFFF, "", "", 0, 0, 0xFFFFFF, 0xFFFFFF};

/// Returns the format for a label; that of the story if the label has none of its own.
constexpr const QuestPanelFormat& FormatOf(std::string_view label) {
  if (label == QuestLabel::Event || label == QuestLabel::ArchiveList) return EventFormat;
  if (label == QuestLabel::Archive) return ArchiveFormat;
  if (label == QuestLabel::Ranking) return RankingFormat;
  return BaseFormat;
}

/// Loads a sprite from the folder "play", such as "quest-here-event".
inline SpriteRef QuestSprite(std::string_view name) { return Resources::Get<Sprite>("play/" + std::string(name)); }

}  // namespace Halvo
