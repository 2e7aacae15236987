#pragma once
// Frame-by-frame animations of avatars and farm animals, as they are stored and as they are played.
#include "game/core/records/ResponseData.h"
#include "game/core/records/TimelineActionFBSData_generated.h"

namespace Halvo {

/// Transformation of one part in one frame: x' = A x + B y + TX, y' = C x + D y + TY.
struct TimelineActionMatrix : Record {
  static constexpr double UNCHANGED = 999;  // value of A for a part that doesn't change in this frame

  double A = 0, B = 0, C = 0, D = 0, TX = 0, TY = 0;

  void Describe(auto& field) {
    FIELDS(field, A, B, C, D);
    field("tx", TX);
    field("ty", TY);
  }
  void ImportFBS(const FbsData::TimelineActionMatrixFBS& table);
  flatbuffers::Offset<FbsData::TimelineActionMatrixFBS> ExportFBS(flatbuffers::FlatBufferBuilder& builder) const;
};

/// One frame. Each list has one element for each moving part of the rig, or fewer if the file contains fewer.
struct TimelineActionFrame : Record {
  std::vector<TimelineActionMatrix> Flames;
  std::vector<int32_t> Flags;  // Flags[n] is 1 while the rig's n-th expression or turn is active
  // The matrices decomposed into their components. JSON files don't contain these.
  std::vector<Vec3> Positions, Scales, Rotations, Skew;

  void Describe(auto& field) {
    field("frames", Flames);
    FIELDS(field, Flags);
  }
  void ImportFBS(const FbsData::TimelineActionFrameFBS& table);
  flatbuffers::Offset<FbsData::TimelineActionFrameFBS> ExportFBS(flatbuffers::FlatBufferBuilder& builder) const;
};

struct TimelineActionData : ResponseData {
  std::string ActionCode;                        // set by the loader
  std::vector<TimelineActionFrame> Front, Back;  // for the views from the front and from the back

  void Describe(auto& field) { FIELDS(field, Front, Back); }
  void ImportFBS(const FbsData::TimelineActionFBSData& table);
  /// Throws std::invalid_argument if ActionCode is empty.
  flatbuffers::Offset<FbsData::TimelineActionFBSData> ExportFBS(flatbuffers::FlatBufferBuilder& builder) const;
};

/// Actions that are packaged with the client.
struct TimelineActionScriptable {
  DataList<TimelineActionData> animArray;
};

}  // namespace Halvo

COMPILED_RECORD(Halvo::TimelineActionData)
