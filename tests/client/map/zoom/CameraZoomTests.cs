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
        (second.fogStart, second.buildingShakeCurveX) = (Curve.Constant(5f), new());
        GameLoop.Step();
        EngineObject.DestroyNow(second.Object);
        Assert.Equal((5f, 100f), (CameraZoom.Instance.fovStart!.Evaluate(0f), CameraZoom.Instance.zoomSpeed));
        second.fogStart.Clear();
        Assert.Equal(0f, CameraZoom.Instance.fovStart.Evaluate(0f));
        Assert.Same(second.buildingShakeCurveX, CameraZoom.Instance.getbuildShakeCurveX);
    }
}
