#pragma once
#include "engine/data/Resources.h"
#include "engine/render/Sprite.h"
#include "game/core/Halvo.h"

namespace Halvo {

/// The kinds of quests, and the panels that show them.
struct QuestLabel {
  static constexpr const char *Base = "base",  // the story
      *Event = "event",
                              *Archive = "archive",              // a past event that was opened again
                                  *ArchiveList = "archiveList",  // those that can be opened again
                                      *Spot = "spot",            // daily and other short ones
                                          *Ranking = "ranking";  // of the event
};

/// The look of a panel.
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

/// Of the panel with this label. Whatever has none looks like the story.
constexpr const QuestPanelFormat& FormatOf(std::string_view label) {
  if (label == QuestLabel::Event || label == QuestLabel::ArchiveList) return EventFormat;
  if (label == QuestLabel::Archive) return ArchiveFormat;
  if (label == QuestLabel::Ranking) return RankingFormat;
  return BaseFormat;
}

/// "quest-here-event".
inline SpriteRef QuestSprite(std::string_view name) { return Resources::Get<Sprite>("play/" + std::string(name)); }

}  // namespace Halvo
