#pragma once
// What avatars and farm animals do, frame by frame: as it is stored, and as it is played.
#include "game/core/records/ResponseData.h"
#include "game/core/records/TimelineActionFBSData_generated.h"

namespace Halvo {

/// How one part lies in one frame: x' = A x + B y + TX, y' = C x + D y + TY.
struct TimelineActionMatrix : Record {
  static constexpr double UNCHANGED = 999;  // as A: the part stays as it is

  double A = 0, B = 0, C = 0, D = 0, TX = 0, TY = 0;

  void Describe(auto& field) {
    FIELDS(field, A, B, C, D);
    field("tx", TX);
    field("ty", TY);
  }
  void ImportFBS(const FbsData::TimelineActionMatrixFBS& table);
  flatbuffers::Offset<FbsData::TimelineActionMatrixFBS> ExportFBS(flatbuffers::FlatBufferBuilder& builder) const;
};

/// One moment. Each list has an element for each moving part of the rig, but a file may hold fewer.
struct TimelineActionFrame : Record {
  std::vector<TimelineActionMatrix> Flames;
  std::vector<int32_t> Flags;  // faces and turns by number; 1 is on
  // What the matrices say, taken apart. JSON lacks these.
  std::vector<Vec3> Positions, Scales, Rotations, Skew;

  void Describe(auto& field) {
    field("frames", Flames);
    FIELDS(field, Flags);
  }
  void ImportFBS(const FbsData::TimelineActionFrameFBS& table);
  flatbuffers::Offset<FbsData::TimelineActionFrameFBS> ExportFBS(flatbuffers::FlatBufferBuilder& builder) const;
};

struct TimelineActionData : ResponseData {
  std::string ActionCode;                        // who loads it sets it
  std::vector<TimelineActionFrame> Front, Back;  // as it is seen from there

  void Describe(auto& field) { FIELDS(field, Front, Back); }
  void ImportFBS(const FbsData::TimelineActionFBSData& table);
  /// Throws if it has no code.
  flatbuffers::Offset<FbsData::TimelineActionFBSData> ExportFBS(flatbuffers::FlatBufferBuilder& builder) const;
};

/// The actions that ship with the game.
struct TimelineActionScriptable {
  DataList<TimelineActionData> animArray;
};

}  // namespace Halvo

COMPILED_RECORD(Halvo::TimelineActionData)
