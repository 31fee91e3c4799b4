using Trelm.Map;

namespace Trelm.Tests;

public sealed class CameraZoomTests : ScriptedTest
{
    [Fact]
    public void Zoom_level_is_the_one_that_scripts_have_reported()
    {
        Assert.Equal(CamLayerUtil.Layer1, CamLayerUtil.CurLayer);

        // The scripts report the zoom level 6, and no camera.
        Run("DataCacheUtil.SetCurCtrlCamDatas(6, nil)");
        Assert.Equal(6, CamLayerUtil.CurLayer);
    }

    [Fact]
    public void Camera_settings_of_the_last_scene_are_kept_and_share_its_curves()
    {
        var firstScene = new GameObject("first").Add<CameraZoomConfig>();
        firstScene.fogStart = Curve.Constant(3f);
        GameLoop.Step();
        var lastScene = new GameObject("last").Add<CameraZoomConfig>();
        lastScene.fogStart = Curve.Constant(5f);
        GameLoop.Step();

        // The settings of the last scene remain. Its fogStart is called fovStart in the shared settings, but is not about the field of
        // view. Its speed is the default, 100.
        EngineObject.DestroyNow(lastScene.Object);
        Assert.Equal(5f, CameraZoom.Instance.fovStart!.Evaluate(0f));
        Assert.Equal(100f, CameraZoom.Instance.zoomSpeed);

        // The shared settings contain the curve itself, and not a copy. So when fogStart is cleared, fovStart is empty, too, and returns 0.
        lastScene.fogStart.Clear();
        Assert.Equal(0f, CameraZoom.Instance.fovStart.Evaluate(0f));
    }

    [Fact]
    public void Every_setting_is_copied_to_the_shared_settings()
    {
        var config = new GameObject("zoom").Add<CameraZoomConfig>();
        config.cameraMinHeight = 20f;
        config.cameraMaxHeight = 300f;
        config.autoZoomSpeed = 7f;

        // Both classes declare their curves in the same order. The configuration has more curves than the shared settings: its last ones
        // are only for scripts.
        var configCurves = typeof(CameraZoomConfig).GetFields().Where(static field => field.FieldType == typeof(Curve)).ToArray();
        var sharedCurves = typeof(CameraZoom).GetProperties().Where(static property => property.PropertyType == typeof(Curve)).ToArray();
        foreach (var field in configCurves) field.SetValue(config, new Curve());
        GameLoop.Step();
        Assert.Equal(20f, CameraZoom.Instance.cameraMinHeight);
        Assert.Equal(300f, CameraZoom.Instance.cameraMaxHeight);
        Assert.Equal(7f, CameraZoom.Instance.autoZoomSpeed);
        for (var i = 0; i < sharedCurves.Length; i++)
            Assert.Same(configCurves[i].GetValue(config), sharedCurves[i].GetValue(CameraZoom.Instance));
    }
}
