namespace Trelm.Map;

/// <summary>
/// What a camera's height decides, for all who ask: the values of the <see cref="CameraZoomConfig"/> that started last, also after its scene is gone.
/// Curves go over the height; they are null until a scene has brought them.
/// </summary>
public sealed class CameraZoom
{
    static CameraZoom? instance;

    static CameraZoom() => App.RunEnded += static () => instance = null;

    public static CameraZoom Instance => instance ??= new();

    public float cameraMinHeight { get; set; }
    public float cameraMaxHeight { get; set; }

    /// <summary>How far the camera moves along x while it rises by one.</summary>
    public Curve? posVer { get; set; }

    /// <summary>How far the camera moves along z while it rises by one.</summary>
    public Curve? posHor { get; set; }

    public Curve? rotX { get; set; }
    public Curve? rotY { get; set; }
    public Curve? rotZ { get; set; }
    public Curve? worldMapRotX { get; set; }

    /// <summary>By how much the view widens at each step.</summary>
    public Curve? fov { get; set; }

    /// <summary>Where distance fog begins.</summary>
    public Curve? fovStart { get; set; }

    /// <summary>Where distance fog ends.</summary>
    public Curve? fovEnd { get; set; }

    public Curve? mapCamOrthoSize { get; set; }
    public Curve? globalMapWesternDiffuseDetail { get; set; }
    public Curve? zoomSpeedCurve { get; set; }
    public Curve? dragSpeedCurve { get; set; }
    public Curve? shadowStrengthCurve { get; set; }
    public Curve? curvedStrengthCurve { get; set; }
    public bool isAutoZoom { get; set; }
    public float zoomSpeed { get; set; }
    public float autoZoomSpeed { get; set; }
    public Curve? getbuildShakeCurveX { get; set; }
    public Curve? getbuildShakeCurveY { get; set; }
    public Curve? getbuildShakeCurveZ { get; set; }
    public Curve? getbuildingZoomX { get; set; }
    public Curve? buildingZoomY { get; set; }
    public Curve? buildingZoomZ { get; set; }

    /// <summary>The size of the bars above troops.</summary>
    public Curve? headBarCurveScale { get; set; }

    /// <summary>The size of landmarks on the world map, by the level of their city.</summary>
    public Curve[]? worldMapLandmarkScale { get; set; }

    /// <summary>The turn of landmarks on the world map, by the level of their city.</summary>
    public Curve[]? worldMapLandmarkRot { get; set; }
}
