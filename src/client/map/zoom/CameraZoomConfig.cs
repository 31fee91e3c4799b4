namespace Trelm.Map;

/// <summary>
/// Holds the camera settings of a scene and copies them to <see cref="CameraZoom"/> when the scene starts. Scripts read and change them
/// here. A later change inside of a curve also takes effect in <see cref="CameraZoom"/>, because both share the curve object. Assigning
/// another curve does not.
/// </summary>
[Exposed]
public sealed class CameraZoomConfig : Component
{
    public float cameraMinHeight, cameraMaxHeight;
    public Curve? posVer, posHor, rotX, rotY, rotZ, WorldMapRotX, fov, fogStart, fogEnd, mapCamOrthoSize, globalMapWesternDiffuseDetail;
    public Curve? zoomSpeedCurve, dragSpeedCurve, shadowStrengthCurve, curvedStrengthCurve;
    public bool isAutoZoom;
    public float zoomSpeed = 100f, autoZoomSpeed = 10f;
    public Curve? buildingShakeCurveX, buildingShakeCurveY, buildingShakeCurveZ;
    public Curve? buildingZoomX, buildingZoomY, buildingZoomZ, headBarCurveScale;
    public Curve[]? worldMapLandmarkScale, worldMapLandmarkRot;

    /// <summary>Curves that are kept for the scripts. The client itself does not use them.</summary>
    public Curve? camShakeCurveX, camShakeCurveY, camShakeCurveZ, monsterCardLocalPosOffsetY, mainBaseTipPosOffsetY,
        cmdDisplayCurveScale, cmdDisplayCurveOffsetY, dragmoveDisplayCurveOffsetY, cameraMovePosCurve, cameraMoveHeightCurve;

    /// <summary>Copies the settings to <see cref="CameraZoom"/>. Some of them have another name there.</summary>
    protected override void OnStarted()
    {
        var shared = CameraZoom.Instance;
        shared.cameraMinHeight = cameraMinHeight;
        shared.cameraMaxHeight = cameraMaxHeight;
        shared.posVer = posVer;
        shared.posHor = posHor;
        shared.rotX = rotX;
        shared.rotY = rotY;
        shared.rotZ = rotZ;
        shared.worldMapRotX = WorldMapRotX;
        shared.fov = fov;
        // In CameraZoom, fovStart and fovEnd are the distances of the fog, too. They have nothing to do with the field of view.
        shared.fovStart = fogStart;
        shared.fovEnd = fogEnd;
        shared.mapCamOrthoSize = mapCamOrthoSize;
        shared.globalMapWesternDiffuseDetail = globalMapWesternDiffuseDetail;
        shared.zoomSpeedCurve = zoomSpeedCurve;
        shared.dragSpeedCurve = dragSpeedCurve;
        shared.shadowStrengthCurve = shadowStrengthCurve;
        shared.curvedStrengthCurve = curvedStrengthCurve;
        shared.isAutoZoom = isAutoZoom;
        shared.zoomSpeed = zoomSpeed;
        shared.autoZoomSpeed = autoZoomSpeed;
        shared.getbuildShakeCurveX = buildingShakeCurveX;
        shared.getbuildShakeCurveY = buildingShakeCurveY;
        shared.getbuildShakeCurveZ = buildingShakeCurveZ;
        shared.getbuildingZoomX = buildingZoomX;
        shared.buildingZoomY = buildingZoomY;
        shared.buildingZoomZ = buildingZoomZ;
        shared.headBarCurveScale = headBarCurveScale;
        shared.worldMapLandmarkScale = worldMapLandmarkScale;
        shared.worldMapLandmarkRot = worldMapLandmarkRot;
    }
}
