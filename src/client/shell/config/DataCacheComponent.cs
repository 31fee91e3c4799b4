namespace Trelm.Shell;

/// <summary>Configuration records that the scripts filled, and the view that the player controls.</summary>
public sealed class DataCacheComponent
{
    /// <summary>1 to 5, as the scripts report it.</summary>
    public int zoomLv = 1;

    /// <summary>Buildings show their damage numbers only below this zoom level.</summary>
    public int hideBuildingHeadBarZoomLv = 4;

    public Camera? curCtrlCam;
}
