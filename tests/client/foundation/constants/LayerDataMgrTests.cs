using Trelm.Foundation;
using Trelm.UI;
using static Trelm.Shell.LuaAssistantCommonUtil;

namespace Trelm.Tests.Foundation;

public sealed class LayerDataMgrTests : RunTest
{
    [Theory]
    [InlineData("3DUI", true, false, false)]
    [InlineData("MinimapIcon", false, true, false)]
    [InlineData("UIGuideHint", false, false, true)]
    public void A_touch_finds_only_objects_in_the_matching_layer(string layer, bool isIn3DUI, bool isInMinimap, bool isInGuideHint)
    {
        GameLayers.Define();
        LayerDataMgr.Init();
        var camera = new GameObject("camera").Add<Camera>();
        new GameObject("cameras").Add<MainCamMgr>(cameras => cameras.mainCam = cameras.uiCam2D = cameras.CamWorldMap = camera);
        GameObject target = new("target", typeof(BoxCollider)) { Layer = Layers.IndexOf(layer) };
        target.Transform.Position = new(0f, 0f, 10f);
        // The target is straight in front of the camera, so a touch in the middle of the screen hits it.
        Vector3 screenCenter = new(camera.Area.Center, 0f);
        Assert.Equal(isIn3DUI, IsInWorldMap3DUIArea(screenCenter));
        Assert.Equal(isInMinimap, IsInMinimapIconUI(screenCenter));
        Assert.Equal(isInGuideHint, IsInUIGuideHintArea(screenCenter));
    }
}
