namespace Trelm.Map;

/// <summary>
/// The camera settings of the current scene: mostly curves that give a value for each height of the camera. The
/// <see cref="CameraZoomConfig"/> that started last sets them, and they stay after its scene is unloaded. Curves are null until a scene has
/// set them.
/// </summary>
public sealed class CameraZoom
{
    static CameraZoom? instance;

    static CameraZoom() => App.RunEnded += static () => instance = null;

    public static CameraZoom Instance => instance ??= new();

    public float cameraMinHeight { get; set; }
    public float cameraMaxHeight { get; set; }

    /// <summary>For each height of the camera, the distance that it moves along the x axis while it rises by one unit.</summary>
    public Curve? posVer { get; set; }

    /// <summary>For each height of the camera, the distance that it moves along the z axis while it rises by one unit.</summary>
    public Curve? posHor { get; set; }

    public Curve? rotX { get; set; }
    public Curve? rotY { get; set; }
    public Curve? rotZ { get; set; }
    public Curve? worldMapRotX { get; set; }

    /// <summary>
    /// Degrees that each step of the zoom adds to the camera's field of view, by the height of the camera. With 0, the field of view stays
    /// as it is.
    /// </summary>
    public Curve? fov { get; set; }

    /// <summary>Distance from the camera at which the distance fog begins, by the height of the camera.</summary>
    public Curve? fovStart { get; set; }

    /// <summary>
    /// Distance from the camera at which the distance fog is at its densest, by the height of the camera. In this name, "fov" does not mean
    /// the field of view.
    /// </summary>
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

    /// <summary>Scale of the bars above troops, by the height of the camera.</summary>
    public Curve? headBarCurveScale { get; set; }

    /// <summary>Scale of the landmarks on the world map by the height of the camera, with one curve for each city level.</summary>
    public Curve[]? worldMapLandmarkScale { get; set; }

    /// <summary>
    /// Rotation of the landmarks on the world map in degrees by the height of the camera, with one curve for each city level.
    /// </summary>
    public Curve[]? worldMapLandmarkRot { get; set; }
}
