using Trelm.Map;

namespace Trelm.Tests;

public sealed class CameraZoomTests : ScriptedTest
{
    [Fact]
    public void The_level_is_what_the_scripts_have_reported()
    {
        Assert.Equal(CamLayerUtil.Layer1, CamLayerUtil.CurLayer);
        Run("DataCacheUtil.SetCurCtrlCamDatas(6, nil)");
        Assert.Equal(6, CamLayerUtil.CurLayer);
    }

    [Fact]
    public void The_last_scene_gives_the_curves_and_shares_them()
    {
        var first = new GameObject("first").Add<CameraZoomConfig>();
        first.fogStart = Curve.Constant(3f);
        GameLoop.Step();
        var second = new GameObject("second").Add<CameraZoomConfig>();
        second.fogStart = Curve.Constant(5f);
        GameLoop.Step();
        EngineObject.DestroyNow(second.Object);
        Assert.Equal((5f, 100f), (CameraZoom.Instance.fovStart!.Evaluate(0f), CameraZoom.Instance.zoomSpeed));
        second.fogStart.Clear();
        Assert.Equal(0f, CameraZoom.Instance.fovStart.Evaluate(0f));
    }

    [Fact]
    public void Each_value_arrives_where_it_is_asked_for()
    {
        var zoom = new GameObject("zoom").Add<CameraZoomConfig>();
        (zoom.cameraMinHeight, zoom.cameraMaxHeight, zoom.autoZoomSpeed) = (20f, 300f, 7f);
        // both sides name them in the same order; the last ones are for the scripts only
        var given = typeof(CameraZoomConfig).GetFields().Where(static field => field.FieldType == typeof(Curve)).ToArray();
        var asked = typeof(CameraZoom).GetProperties().Where(static property => property.PropertyType == typeof(Curve)).ToArray();
        foreach (var field in given) field.SetValue(zoom, new Curve());
        GameLoop.Step();
        Assert.Equal((20f, 300f, 7f), (CameraZoom.Instance.cameraMinHeight, CameraZoom.Instance.cameraMaxHeight, CameraZoom.Instance.autoZoomSpeed));
        for (var i = 0; i < asked.Length; i++) Assert.Same(given[i].GetValue(zoom), asked[i].GetValue(CameraZoom.Instance));
    }
}
