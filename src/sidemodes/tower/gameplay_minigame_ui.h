#pragma once
#include "sidemodes/tower/mini_game_service.h"
#include "uikit/reused_items.h"
#include "uikit/rewards.h"

// The pictures, the colour and the name of each kind of room.
struct MiniGameHelper {
    static const engine::Sprite* GetTitle(MiniGameRoomType roomType) { return LoadSprite("title", roomType); }
    static const engine::Sprite* GetBlockSprite(MiniGameRoomType roomType) { return LoadSprite("block", roomType); }
    static const engine::Sprite* GetBoard(MiniGameRoomType roomType) { return LoadSprite("board", roomType); }
    static const engine::Sprite* GetBanner(MiniGameRoomType roomType) { return LoadSprite("banner", roomType); }
    static engine::Color GetTitleColor(MiniGameRoomType roomType);
    static std::string GetName(MiniGameRoomType roomType);

private:
    static const engine::Sprite* LoadSprite(std::string_view part, MiniGameRoomType roomType);
};

// One patch of the wall: the fog, what lies under it, and the light of a tool that is held over it.
class Array2DPoint : public engine::Component {
public:
    Ref<Image> fog, light;
    Ref<ModuleUiItemReward> reward;
    DESCRIBE(Array2DPoint, fog, light, reward)
    void RefreshData(const PlayerMiniGameWeb& web, bool blowsAway);  // blowsAway: the fog goes in an animation, not at once
};

// The wall with its 36 patches, the chest under them and the gate. Finds the patch under a finger that slides over the fog or drags a tool.
// MiniGameService decides what a patch holds and what a tool clears.
class GameplayMinigameUI : public engine::Touchable {
public:
    float cell = 150;                           // distance from one patch to the next, in design units
    engine::Color canOpenColor, openedColor;    // the light over patches when the tool would clear any of them, and when it would not
    engine::Color clearedColor;                 // of the wall where the fog has been cleared
    Ref<Image> wall, blockSample, chest, gate;  // blockSample: copied for the piece of wall below each patch of fog
    Ref<Array2DPoint> sample;
    Ref<Object> patches;  // contains all patches of fog
    DESCRIBE(GameplayMinigameUI, cell, canOpenColor, openedColor, clearedColor, wall, blockSample, chest, gate, sample, patches)

    std::function<MoneyType()> tool;  // returns the tool that the player has chosen
    std::function<void(Array2DIndex)> onTap;
    void ShowFloor();                                            // wall, patches and chest, as the player's record has them
    Task<> Climb();                                              // moves the old floor down out of sight, then the new one in from above
    void OpenIndexes(const std::vector<Array2DIndex>& indexes);  // shows how the fog leaves these patches
    void OpenGate() { gate->SetSprite("tower/gate_open"); }
    void HoldTool(MoneyType held, engine::Vec2 finger);  // lights up the patches that the tool would reach
    // Lights up these patches and no others. `canOpen` chooses the colour: canOpenColor, or else openedColor.
    void UpdateHighLight(const std::vector<Array2DIndex>& indexes, bool canOpen);
    std::optional<Array2DIndex> IndexAt(engine::Vec2 finger) const;

    bool WantsDrag() const override { return true; }
    void OnDown(const engine::PointerEvent& e) override { HoldTool(tool(), e.position); }
    void OnDrag(const engine::PointerEvent& e) override { HoldTool(tool(), e.position); }
    void OnUp(const engine::PointerEvent& e) override;
    void OnDragEnd(const engine::PointerEvent&) override { UpdateHighLight({}, false); }
    void OnCancelled() override { UpdateHighLight({}, false); }

protected:
    void Created() override;

private:
    engine::Vec2 PlaceOf(Array2DIndex index) const;
    static size_t RowMajorIndex(Array2DIndex index) { return static_cast<size_t>(index.row * MiniGameConstant::COLUMN + index.col); }
    // The patch of the wall in this row and column.
    Array2DPoint& PointOf(Array2DIndex index) { return *_points[RowMajorIndex(index)]; }
    // Shows these patches as they are saved: under fog, or cleared. `blowsAway`: the fog of cleared patches is seen to vanish.
    void ShowFogPatches(const std::vector<Array2DIndex>& indexes, bool blowsAway);
    // Shows the chest once one of its patches is open, and the gate in its place once its reward was claimed.
    void ShowChest();
    std::vector<Ref<Array2DPoint>> _points;         // the patches of fog, row by row
    std::vector<Ref<Image>> _blocks;                // the piece of wall below each patch of fog, row by row
    std::vector<Array2DIndex> _lastIndexHighlight;  // the patches that are lit up now
    engine::Vec2 _place;                            // where the tower's wall stands, except while Climb() moves it
};
