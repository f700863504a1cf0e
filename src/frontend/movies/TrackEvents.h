// What happens in a cutscene. An event is a few lines in the file of its subject:
//
//   MOVIE_EVENT(CharacterRotateEvent, DRT_CHARACTER_ROTATE, Once) { Agent().Rotate(Real("Arg1")); }
//
// An error in it ends the cutscene.
#pragma once

#include "base/Errors.h"
#include "data/IES/IESClass.h"
#include "frontend/movies/MovieCameraManager.h"
#include "frontend/movies/TimeLineTrack.h"

namespace MovieScene::TimeLine::Event {

struct TrackEventBase : Counted {
  TrackEventBase(IES::IESClass& row, TimeLineTrack& track) : Row(row), Track(track), Frame(row.GetIntOrDefault("Frame")) {}
  virtual ~TrackEventBase() = default;
  IES::IESClass& Row;
  TimeLineTrack& Track;  // which holds it
  const int32_t Frame;

  // Before the cutscene begins. False: it can't be shown, and the log says why.
  virtual bool OnCreate() { return true; }
  virtual bool CheckMovieAgentBuild() const { return true; }
  virtual void OnUpdate() = 0;
  virtual void OnTrackEventEnd() {}  // also if its time hasn't come
  virtual bool IsForEditors() const { return true; }

 protected:
  // The columns of its row.
  Str Text(const char* column) const { return Row.GetStringOrDefault(column); }
  bool Flag(const char* column) const;  // a text, too
  int32_t Whole(const char* column) const { return Row.GetIntOrDefault(column); }
  float Real(const char* column) const;              // 0 if it is no number
  float Strict(const char* column) const;            // which is an error here
  engine::Vector3 Vector(const char* column) const;  // "x y z"
  engine::Vector3 Place() const { return {Real("X"), Real("Y"), Real("Z")}; }
  bool HoldsClock() const { return Flag("Pause"); }
  MovieAgent& Agent() const;  // an error without one
};

// Once is for events that last. PlayOnly ones are gone in a moment, so the MovieTool, which goes back and forth, leaves them out.
struct Once : TrackEventBase {
  using TrackEventBase::TrackEventBase;
};
using Always = Once;
struct PlayOnly : TrackEventBase {
  using TrackEventBase::TrackEventBase;
  bool IsForEditors() const final { return false; }
};
// The camera goes somewhere; how far it is by then can be told for any time.
struct Glide : TrackEventBase {
  using TrackEventBase::TrackEventBase;
  virtual MovieCameraManager::Move Way() const = 0;
  void OnUpdate() override { MovieCameraManager::Start(Way()); }
};

struct EventClass {
  using Make = Ref<TrackEventBase> (*)(IES::IESClass& row, TimeLineTrack& track);
  EventClass(const char* scp, Make make);
  template <class T>
  static Ref<TrackEventBase> Of(IES::IESClass& row, TimeLineTrack& track) {
    return Ref<T>::New(row, track);
  }
  // Null if the row is none.
  static Ref<TrackEventBase> Create(IES::IESClass& row, TimeLineTrack& track);
};
// Beside a class that has more to it than one function.
#define MOVIE_EVENT_CLASS(Class, Scp) const EventClass Scp##_Class(#Scp, EventClass::Of<Class>)

#define MOVIE_EVENT(Class, Scp, Kind) \
  struct Class final : Kind {         \
    using Kind::Kind;                 \
    void OnUpdate() override;         \
  };                                  \
  MOVIE_EVENT_CLASS(Class, Scp);      \
  void Class::OnUpdate()
#define GLIDE(Class, Scp)                          \
  struct Class final : Glide {                     \
    using Glide::Glide;                            \
    MovieCameraManager::Move Way() const override; \
  };                                               \
  MOVIE_EVENT_CLASS(Class, Scp);                   \
  MovieCameraManager::Move Class::Way() const

// Places that a part of the camera passes, one after the other.
struct KeyFrames {
  // False if the row is no such place.
  static bool Add(std::vector<KeyFrames>& all, const IES::IESClass& row);
  void Update(float time);
  void Revert() const;

 private:
  struct Key {
    int32_t Frame;
    engine::Vector3 Place;
    int32_t Curve;
  };
  MovieCameraManager::Piece part_{};
  std::vector<Key> keys_;
  size_t now_ = SIZE_MAX;
  float begins_ = 0;
  engine::Vector3 from_;
};

}  // namespace MovieScene::TimeLine::Event
