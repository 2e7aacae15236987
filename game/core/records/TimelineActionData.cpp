#include "game/core/records/TimelineActionData.h"

#include "engine/data/Flat.h"

namespace Halvo {
namespace {

using flatbuffers::FlatBufferBuilder;
using flatbuffers::Offset;
using PointsFBS = flatbuffers::Vector<const FbsData::Vec3*>;

std::vector<Vec3> ReadPoints(const PointsFBS* list) {
  std::vector<Vec3> points;
  for (const auto* point : FlatList(list)) points.emplace_back(point->X(), point->Y(), point->Z());
  return points;
}

Offset<PointsFBS> WritePoints(FlatBufferBuilder& builder, const std::vector<Vec3>& points) {
  std::vector<FbsData::Vec3> structs;
  for (const Vec3& point : points) structs.emplace_back(point.x, point.y, point.z);
  return builder.CreateVectorOfStructs(structs);
}

/// Reads and writes lists of records that have ImportFBS() and ExportFBS().
template <class T> std::vector<T> ReadAll(const auto* list) {
  std::vector<T> all;
  for (const auto* table : FlatList(list)) all.emplace_back().ImportFBS(*table);
  return all;
}
template <class T> auto WriteAll(FlatBufferBuilder& builder, const std::vector<T>& all) {
  std::vector<decltype(all.front().ExportFBS(builder))> tables;
  for (const T& one : all) tables.push_back(one.ExportFBS(builder));
  return builder.CreateVector(tables);
}

}  // namespace

void TimelineActionMatrix::ImportFBS(const FbsData::TimelineActionMatrixFBS& table) {
  A = table.A(), B = table.B(), C = table.C(), D = table.D(), TX = table.TX(), TY = table.TY();
}

Offset<FbsData::TimelineActionMatrixFBS> TimelineActionMatrix::ExportFBS(FlatBufferBuilder& builder) const {
  return FbsData::CreateTimelineActionMatrixFBS(builder, A, B, C, D, TX, TY);
}

void TimelineActionFrame::ImportFBS(const FbsData::TimelineActionFrameFBS& table) {
  const auto& flags = FlatList(table.Flags());
  Flames = ReadAll<TimelineActionMatrix>(table.Flames());
  Flags.assign(flags.begin(), flags.end());
  Positions = ReadPoints(table.Positions());
  Scales = ReadPoints(table.Scales());
  Rotations = ReadPoints(table.Rotations());
  Skew = ReadPoints(table.Skew());
}

Offset<FbsData::TimelineActionFrameFBS> TimelineActionFrame::ExportFBS(FlatBufferBuilder& builder) const {
  const auto flames = WriteAll(builder, Flames);
  const auto flags = builder.CreateVector(Flags);
  const auto positions = WritePoints(builder, Positions), scales = WritePoints(builder, Scales);
  const auto rotations = WritePoints(builder, Rotations), skew = WritePoints(builder, Skew);
  return FbsData::CreateTimelineActionFrameFBS(builder, flames, flags, positions, scales, rotations, skew);
}

void TimelineActionData::ImportFBS(const FbsData::TimelineActionFBSData& table) {
  ActionCode = FlatTextOrEmpty(table.ActionCode());
  Front = ReadAll<TimelineActionFrame>(table.Front());
  Back = ReadAll<TimelineActionFrame>(table.Back());
}

Offset<FbsData::TimelineActionFBSData> TimelineActionData::ExportFBS(FlatBufferBuilder& builder) const {
  if (ActionCode.empty()) throw std::invalid_argument("an action has no code");
  const auto code = builder.CreateString(ActionCode);
  const auto front = WriteAll(builder, Front), back = WriteAll(builder, Back);
  return FbsData::CreateTimelineActionFBSData(builder, code, front, back);
}

}  // namespace Halvo

COMPILE_RECORD(Halvo::TimelineActionData)
