#include "engine/draw/sheets.h"

#include <SDL.h>
#include <algorithm>
#include <climits>
#include <utility>

namespace engine {

// How much higher a shelf may be than what lies on it.
static int AllowedWaste(int height) { return height / 4 + 4; }

TextureSheets::~TextureSheets() {
    for (const Sheet& sheet : _sheets) SDL_DestroyTexture(sheet.texture);
}

bool TextureSheets::Sheet::IsEmpty() const {
    return std::all_of(shelves.begin(), shelves.end(), [](const Shelf& shelf) { return shelf.IsEmpty(); });
}

TextureSheets::FramedPixels TextureSheets::AddBorder(int width, int height, const uint8_t* rgba) {
    const int w = width + 2 * Border, h = height + 2 * Border;
    FramedPixels framed{width, height, std::vector<uint8_t>(size_t(w) * size_t(h) * 4)};
    const size_t stride = size_t(width) * 4;
    for (int row = 0; row < height; ++row)
        std::copy_n(rgba + size_t(row) * stride, stride, framed.rgba.data() + (size_t(row + Border) * size_t(w) + Border) * 4);
    return framed;
}

TextureSheets::Picture* TextureSheets::Add(FramedPixels pixels, Picture** owner) {
    const int width = pixels.width, height = pixels.height, w = width + 2 * Border, h = height + 2 * Border;
    Picture* picture = nullptr;
    if (w * h < kLargePicture || _sheets.empty()) {
        const auto first = std::span(_sheets).first(std::min<size_t>(1, _sheets.size()));
        picture = Find(first, w, h);
        if (!picture && !first.empty() && MakeRoom(first.front(), w, h, kKeepSecondsOnFirstSheet)) picture = Find(first, w, h);
        if (!picture) picture = Find(_sheets, w, h);
        for (Sheet& sheet : _sheets)
            if (!picture && MakeRoom(sheet, w, h, kKeepSecondsWhenFull)) picture = Find({&sheet, 1}, w, h);
    }
    if (!picture && AddSheet(w, h)) picture = Find({&_sheets.back(), 1}, w, h);
    if (!picture) return nullptr;

    _newPictures.emplace_back(picture->texture, _x, _y, w, h, std::move(pixels.rgba));
    int sheetWidth = 0, sheetHeight = 0;
    SDL_QueryTexture(picture->texture, nullptr, nullptr, &sheetWidth, &sheetHeight);
    picture->u0 = float(_x + Border) / float(sheetWidth);
    picture->v0 = float(_y + Border) / float(sheetHeight);
    picture->u1 = float(_x + Border + width) / float(sheetWidth);
    picture->v1 = float(_y + Border + height) / float(sheetHeight);
    picture->seen = _now;
    picture->owner = owner;
    return *owner = picture;
}

// Finds room for a picture: on the lowest shelf that holds it without much waste, else on an empty one, else on any.
TextureSheets::Picture* TextureSheets::Find(std::span<Sheet> sheets, int width, int height) {
    for (Sheet& s : sheets) {
        size_t shelf = 0;
        int leastWaste = INT_MAX;
        for (size_t i = 0; i < s.shelves.size(); ++i) {
            const Shelf& candidate = s.shelves[i];
            int waste = candidate.height - height;
            if (waste < 0) continue;
            const bool hasRoom = std::any_of(
                candidate.places.begin(), candidate.places.end(), [&](const Place& p) { return !p.picture && p.width >= width; });
            if (!hasRoom) continue;
            if (candidate.IsEmpty()) waste = AllowedWaste(height);
            else if (waste > AllowedWaste(height)) waste += kFirstSheetHeight;
            if (waste < leastWaste) leastWaste = waste, shelf = i;
        }
        if (leastWaste < INT_MAX) return TakePlace(s, shelf, width, height);
    }
    return nullptr;
}

TextureSheets::Picture* TextureSheets::TakePlace(Sheet& sheet, size_t number, int width, int height) {
    if (sheet.shelves[number].IsEmpty()) {  // a new shelf is as high as the picture, rounded up so that similar ones fit on it, too
        const int step = height < 64 ? 4 : 16, wanted = (height + step - 1) / step * step;
        Shelf& shelf = sheet.shelves[number];
        if (const int left = shelf.height - wanted; left > 0) {
            shelf.height = wanted;
            Shelf rest{shelf.x, shelf.y + wanted, shelf.width, left, {}};
            rest.places.push_back({0, rest.width, nullptr});
            sheet.shelves.insert(sheet.shelves.begin() + std::ptrdiff_t(number) + 1, std::move(rest));
        }
    }
    Shelf& shelf = sheet.shelves[number];
    size_t best = shelf.places.size();
    for (size_t i = 0; i < shelf.places.size(); ++i) {
        const Place& place = shelf.places[i];
        if (!place.picture && place.width >= width && (best == shelf.places.size() || place.width < shelf.places[best].width)) best = i;
    }
    Place& place = shelf.places[best];
    Picture* const picture = (place.picture = std::make_unique<Picture>()).get();
    picture->texture = sheet.texture;
    _x = shelf.x + place.x;
    _y = shelf.y;
    if (const int left = place.width - width; left > 0) {
        place.width = width;
        shelf.places.insert(shelf.places.begin() + std::ptrdiff_t(best) + 1, {place.x + width, left, nullptr});
    }
    return picture;
}

bool TextureSheets::AddSheet(int width, int height) {
    SDL_RendererInfo info{};
    SDL_GetRendererInfo(_renderer, &info);
    const auto limit = [](int wanted, int most) { return most > 0 ? std::min(wanted, most) : wanted; };
    const bool isFirst = _sheets.empty();
    int sheetWidth = limit(isFirst ? kFirstSheetWidth : kOtherSheetWidth, info.max_texture_width),
        sheetHeight = limit(isFirst ? kFirstSheetHeight : kOtherSheetHeight, info.max_texture_height);
    int columns = isFirst ? Columns : 1;
    const bool isAlone = !isFirst && width * height >= kLargePicture;
    if (isAlone || width > sheetWidth / columns || height > sheetHeight) sheetWidth = width, sheetHeight = height, columns = 1;
    const size_t bytes = size_t(sheetWidth) * size_t(sheetHeight) * 4;
    if (!isFirst) FreeOtherSheets(bytes);
    Sheet sheet{SDL_CreateTexture(_renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, sheetWidth, sheetHeight), {}, bytes};
    if (!sheet.texture) return false;
    SDL_SetTextureScaleMode(sheet.texture, SDL_ScaleModeLinear);
    for (int i = 0; i < columns; ++i) {
        Shelf& shelf = sheet.shelves.emplace_back(i * (sheetWidth / columns), 0, sheetWidth / columns, sheetHeight);
        shelf.places.push_back({0, shelf.width, nullptr});
    }
    _sheets.push_back(std::move(sheet));
    return true;
}

void TextureSheets::DropPicture(Place& place) {
    if (place.picture) *place.picture->owner = nullptr;
    place.picture.reset();
}

void TextureSheets::JoinFreePlaces(Sheet& sheet) {
    for (Shelf& shelf : sheet.shelves)
        for (size_t i = shelf.places.size(); i-- > 1;) {
            if (shelf.places[i].picture || shelf.places[i - 1].picture) continue;
            shelf.places[i - 1].width += shelf.places[i].width;
            shelf.places.erase(shelf.places.begin() + std::ptrdiff_t(i));
        }
    for (size_t i = sheet.shelves.size(); i-- > 1;) {
        if (!sheet.shelves[i].IsEmpty() || !sheet.shelves[i - 1].IsEmpty() || sheet.shelves[i].x != sheet.shelves[i - 1].x) continue;
        sheet.shelves[i - 1].height += sheet.shelves[i].height;
        sheet.shelves.erase(sheet.shelves.begin() + std::ptrdiff_t(i));
    }
}

// Drops the least recently seen pictures that lie side by side and free enough room together: either some neighbours on one shelf of about
// the right height, or all pictures of a few shelves. None of them may have been seen in the last `seconds`; false when there are none.
bool TextureSheets::MakeRoom(Sheet& sheet, int width, int height, double seconds) {
    static constexpr double never = -1;
    double lastSeen = _now - seconds;
    std::span<Place> neighbours;
    std::span<Shelf> shelves;
    const auto latest = [](double seen, const Place& place) { return std::max(seen, place.picture ? place.picture->seen : never); };
    for (size_t i = 0; i < sheet.shelves.size(); ++i) {
        Shelf& shelf = sheet.shelves[i];
        if (shelf.width < width) continue;
        const bool isAsHigh = shelf.height >= height && shelf.height - height <= AllowedWaste(height);
        for (size_t from = 0; from < shelf.places.size() && isAsHigh; ++from) {
            double seen = never;
            int room = 0;
            for (size_t to = from; to < shelf.places.size() && room < width && seen < lastSeen; ++to) {
                seen = latest(seen, shelf.places[to]);
                room += shelf.places[to].width;
                if (room >= width && seen < lastSeen) lastSeen = seen, neighbours = std::span(shelf.places).subspan(from, to - from + 1);
            }
        }
        double seen = never;
        int room = 0;
        for (size_t to = i; to < sheet.shelves.size() && sheet.shelves[to].x == shelf.x && room < height && seen < lastSeen; ++to) {
            for (const Place& place : sheet.shelves[to].places) seen = latest(seen, place);
            room += sheet.shelves[to].height;
            if (room >= height && seen < lastSeen)
                lastSeen = seen, neighbours = {}, shelves = std::span(sheet.shelves).subspan(i, to - i + 1);
        }
    }
    if (neighbours.empty() && shelves.empty()) return false;
    for (Place& place : neighbours) DropPicture(place);
    for (Shelf& shelf : neighbours.empty() ? shelves : std::span<Shelf>())
        for (Place& place : shelf.places) DropPicture(place);
    JoinFreePlaces(sheet);
    return true;
}

double TextureSheets::Sheet::LastSeen() const {
    double seen = 0;
    for (const Shelf& shelf : shelves)
        for (const Place& place : shelf.places)
            if (place.picture) seen = std::max(seen, place.picture->seen);
    return seen;
}

void TextureSheets::FreeOtherSheets(size_t bytes) {
    for (size_t i = 1; i < _sheets.size(); ++i) bytes += _sheets[i].bytes;
    while (bytes > kMaxBytesBesidesFirstSheet && _sheets.size() > 1) {
        const auto oldest = std::ranges::min_element(_sheets.begin() + 1, _sheets.end(), {}, &Sheet::LastSeen);
        if (_now - oldest->LastSeen() < kKeepSecondsWhenFull) return;
        for (Shelf& shelf : oldest->shelves)
            for (Place& place : shelf.places) DropPicture(place);
        std::erase_if(_newPictures, [&](const NewPicture& fresh) { return fresh.texture == oldest->texture; });
        bytes -= oldest->bytes;
        SDL_DestroyTexture(oldest->texture);
        _sheets.erase(oldest);
    }
}

void TextureSheets::Tidy(double now) {
    _now += std::clamp(now - std::exchange(_lastRealTime, now), 0.0, kKeepSecondsWhenFull / 2);
    if (_now - _lastTidied < 1) return;
    _lastTidied = _now;
    for (Sheet& sheet : _sheets) {
        for (Shelf& shelf : sheet.shelves)
            for (Place& place : shelf.places)
                if (place.picture && _now - place.picture->seen >= kKeepSeconds) DropPicture(place);
        JoinFreePlaces(sheet);
    }
    std::erase_if(_sheets, [](const Sheet& sheet) {
        if (sheet.IsEmpty()) SDL_DestroyTexture(sheet.texture);
        return sheet.IsEmpty();
    });
}

void TextureSheets::Upload() {
    for (const NewPicture& fresh : _newPictures) {
        const SDL_Rect area{fresh.x, fresh.y, fresh.width, fresh.height};
        SDL_UpdateTexture(fresh.texture, &area, fresh.rgba.data(), fresh.width * 4);
    }
    _newPictures.clear();
}

void TextureSheets::Forget() {
    for (const Sheet& sheet : _sheets)
        for (const Shelf& shelf : sheet.shelves)
            for (const Place& place : shelf.places)
                if (place.picture) *place.picture->owner = nullptr;
    _sheets.clear();
    _newPictures.clear();
}

}  // namespace engine
