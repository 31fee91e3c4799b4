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
    public void A_finger_meets_only_what_lies_in_the_layer(string layer, bool isSign, bool isIcon, bool isHint)
    {
        GameLayers.Define();
        LayerDataMgr.Init();
        var camera = new GameObject("camera").Add<Camera>();
        new GameObject("cameras").Add<MainCamMgr>(made => made.mainCam = made.uiCam2D = made.CamWorldMap = camera);
        GameObject thing = new("thing", typeof(BoxCollider)) { Layer = Layers.IndexOf(layer) };
        thing.Transform.Position = new(0f, 0f, 10f);
        Vector3 middle = new(camera.Area.Center, 0f);
        Assert.Equal((isSign, isIcon, isHint), (IsInWorldMap3DUIArea(middle), IsInMinimapIconUI(middle), IsInUIGuideHintArea(middle)));
    }
}
