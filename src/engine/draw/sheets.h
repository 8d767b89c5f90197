#pragma once
#include "engine/draw/shape.h"

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

struct SDL_Renderer;
struct SDL_Texture;

namespace engine {

// Textures that many pictures share, side by side, so that most of what is painted goes to the graphics card in a few calls. Pictures that
// have not been seen for the longest time make room for others.
class TextureSheets {
public:
    // The first sheet has room for all small things that a player sees within some seconds, and what lies on one sheet is painted together.
    // Pictures that find no room there go to smaller sheets. Large ones get a texture of their own, as they would leave gaps.
    static constexpr int kFirstSheetWidth = 4096, kFirstSheetHeight = 1536, kOtherSheetWidth = 512, kOtherSheetHeight = 256;
    static constexpr int kLargePicture = 160000;  // pixels
    // How much memory all sheets but the first may take. Beyond that the sheet goes that has not been seen for the longest time.
    static constexpr size_t kMaxBytesBesidesFirstSheet = 20 << 20;
    // Seconds that a picture stays after it was last seen: when nobody needs its room, when others would like to be on the first sheet, and
    // when there is no room anywhere.
    static constexpr double kKeepSeconds = 180, kKeepSecondsOnFirstSheet = 2, kKeepSecondsWhenFull = 1;

    // A picture that lies on a sheet.
    struct Picture {
        SDL_Texture* texture = nullptr;
        float u0 = 0, v0 = 0, u1 = 0, v1 = 0;
        std::unique_ptr<const Shape> shape;  // tells which parts are opaque, empty or evenly coloured; letters have none
        double seen = 0;                     // when the picture was last painted
        Picture** owner = nullptr;           // the variable that points to this picture; set to null when the picture is dropped
    };

    explicit TextureSheets(SDL_Renderer* renderer) : _renderer(renderer) {}
    ~TextureSheets();
    TextureSheets(const TextureSheets&) = delete;

    // A picture as it lies on a sheet, with a transparent border of two pixels on each side. The inner one is drawn along with the picture,
    // the outer one is only read when the graphics card smooths the edge.
    struct FramedPixels {
        int width = 0, height = 0;  // without the border
        std::vector<uint8_t> rgba;
    };
    // Premultiplied, four bytes a pixel. May run on any thread.
    static FramedPixels AddBorder(int width, int height, const uint8_t* rgba);
    // Adds a picture and lets `*owner` point to it. `owner` has to stay valid as long as the picture is there; `*owner` becomes null when
    // it leaves. Returns null when the graphics card has no room.
    Picture* Add(FramedPixels pixels, Picture** owner);
    void MarkSeen(Picture& picture) const { picture.seen = _now; }  // to be called when the picture is drawn, so that Tidy() keeps it
    // Sends the graphics card all pictures that were added since Upload() last ran. Has to run before anything is drawn with them.
    void Upload();
    // Drops pictures that were not seen for long. Called once a frame; `now` is in seconds. What was seen in the last frame stays, however
    // long ago that was: while the window is hidden, the device sleeps or a frame takes long, no time passes for pictures.
    void Tidy(double now);
    // Drops all pictures, after the graphics card has lost its textures.
    void Forget();
    int Count() const { return int(_sheets.size()); }

private:
    static constexpr int Border = 2;  // pixels on each side of a picture
    // A sheet has a few columns of shelves, a shelf has places. Free neighbours are joined into one.
    static constexpr int Columns = 3;
    struct Place {
        int x = 0, width = 0;
        std::unique_ptr<Picture> picture;
    };
    struct Shelf {
        int x = 0, y = 0, width = 0, height = 0;
        std::vector<Place> places;  // from left to right; their x counts from the shelf's left end
        bool IsEmpty() const { return places.size() == 1 && !places.front().picture; }
    };
    struct Sheet {
        SDL_Texture* texture = nullptr;
        std::vector<Shelf> shelves;  // from top to bottom, column after column
        size_t bytes = 0;
        bool IsEmpty() const;
        double LastSeen() const;  // when any of its pictures was last painted
    };
    // A picture that has yet to be copied to the graphics card.
    struct NewPicture {
        SDL_Texture* texture = nullptr;
        int x = 0, y = 0, width = 0, height = 0;
        std::vector<uint8_t> rgba;
    };

    // Takes a free place for a picture on one of these sheets. Null when none is large enough.
    Picture* Find(std::span<Sheet> sheets, int width, int height);
    // Takes the narrowest free place on this shelf into which the picture fits. There has to be one.
    Picture* TakePlace(Sheet& sheet, size_t shelf, int width, int height);
    bool AddSheet(int width, int height);   // makes a texture with room for a picture of this size; false when that fails
    static void DropPicture(Place& place);  // frees the place, and tells the picture's owner that it is gone
    static void JoinFreePlaces(Sheet& sheet);
    // Makes room in memory for a new sheet of this size: frees sheets that have not been seen for long, but never the first one.
    void FreeOtherSheets(size_t bytes);
    bool MakeRoom(Sheet& sheet, int width, int height, double seconds);

    SDL_Renderer* _renderer;
    // In seconds. `_now` counts only the time in which frames were painted. `_lastRealTime` is what Tidy() was last given.
    // `_lastTidied` is the value of `_now` when it last dropped pictures.
    double _now = 0, _lastRealTime = 0, _lastTidied = 0;
    std::vector<Sheet> _sheets;
    std::vector<NewPicture> _newPictures;
    int _x = 0, _y = 0;  // the upper left corner of the place that TakePlace() gave last
};

}  // namespace engine
