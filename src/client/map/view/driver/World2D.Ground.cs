using Trelm.Foundation;

namespace Trelm.Map;

// Ground, ocean, the map's picture from afar, and the grid.
public sealed partial class World2D
{
    /// <summary>The ocean rises and falls.</summary>
    public float currentOceanHeight { get; private set; } = -2f;

    [Exposed] public void UpdateWave() { }

    public void ShowCampaignGrid(bool show) => showGrid = onlyShowWhiteGrid = show;

    void UpdateCameraBasedScale() { }
    void RenderTerrain(float borderFade) { }
    void UpdateThumbnailView(Vector2 min, Vector2 max) { }
    void FadeThumbnailRoads() { }
    void DrawGrid(Vector2 min, Vector2 max) { }
}
