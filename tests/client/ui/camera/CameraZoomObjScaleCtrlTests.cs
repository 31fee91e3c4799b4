using Trelm.Battle;
using Trelm.UI;

namespace Trelm.Tests;

public sealed class CameraZoomObjScaleCtrlTests : ScriptedTest
{
    sealed class Square : Widget
    {
        public override void OnFill(List<Vector3> verts, List<Vector2> uvs, List<Color> cols)
        {
            for (var i = 0; i < 4; i++)
            {
                verts.Add(default);
                uvs.Add(default);
                cols.Add(default);
            }
        }
    }

    readonly Transform camera = new GameObject("camera", typeof(Camera)).Transform;
    readonly GameObject sign = new("sign"), detail = new("detail");

    void Rise(float height)
    {
        camera.Position = new(0f, height, 0f);
        GameLoop.Step();
    }

    [Fact]
    public void Things_grow_between_two_heights_and_details_wait_far_away()
    {
        DataCacheUtil.SetCurCtrlCamDatas(1, camera.Get<Camera>());
        detail.Transform.Position = new(1f, 2f, 3f);
        var control = sign.Add<CameraZoomObjScaleCtrl>(control =>
        {
            (control.scaleTrans, control.scaleCurve) = (sign.Transform, Curve.Straight((0f, 0f), (1f, 1f)));
            (control.lowHeight, control.highHeight) = (60f, 100f);
        });
        var badge = new GameObject("badge").Transform;
        sign.Add<CameraZoomObjPosCtrl>(control =>
            (control.updateTransList, control.posCurve, control.lowHeight, control.highHeight) = ([badge], Curve.Straight((0f, 0f), (1f, 1f)), 60f, 100f));
        var (drawn, clicked, written) = (detail.Add<MeshRenderer>(), detail.Add<BoxCollider>(), detail.Add<Square>());
        (control.hideRenders, control.hideCollider, control.hideUIWidges) = ([drawn], clicked, [written]);
        foreach (var (height, scale) in new[] { (20f, 1f), (60f, 1f), (80f, 1.5f), (100f, 2f), (300f, 2f) })
        {
            Rise(height);
            Assert.Equal(new Vector3(scale), sign.Transform.LocalScale);
            Assert.Equal(new(2f - scale, scale, 18f - 17f * scale), badge.LocalPosition);
            Assert.Equal((height <= 60f, height <= 60f, height <= 60f), (drawn.Enabled, clicked.Enabled, written.Enabled));
        }
        // a script sets the list after the component was made
        control.hideObjs = [detail];
        Rise(300f);
        Assert.True(detail.Transform.Position.X < -1000f);
        Rise(60f);
        Assert.Equal(new(1f, 2f, 3f), detail.Transform.Position);
        Rise(300f);
        // what is put away comes back, also where the list begins anew
        control.CleanData();
        Assert.Equal(new(1f, 2f, 3f), detail.Transform.Position);
        Rise(300f);
        control.Enabled = false;
        Assert.Equal(new(1f, 2f, 3f), detail.Transform.Position);
    }

    [Fact]
    public void Widgets_learn_their_pivot_and_ranges_anew_when_these_change()
    {
        var panel = new GameObject("panel").Add<WidgetPanel>(panel => panel.writesNormals = true);
        var widget = new GameObject("widget").Add<Square>();
        widget.Transform.SetParent(panel.Transform, keepWorld: false);
        var sparks = new GameObject("sparks").Add<UIFx>();
        var pivot = sign.Add<CameraZoomScalePivot>(pivot =>
        {
            (pivot.scaleRangeMin, pivot.scaleRangeMax, pivot.scaleMin, pivot.scaleMax) = (60f, 100f, 1.5f, 3f);
            pivot.scaleAlphaParam = [new() { alphaRangeMin = 90f, alphaRangeMax = 110f, widgetList = [widget, sparks] }];
        });
        GameLoop.Step();
        Assert.Equal(new(60.015f, 100.03f, 90f, 110f), widget.geometry.mRtpcustomTangent);
        Assert.Equal(new(60f, 100f, 1.5f, 3f), sparks.scaleParam);
        var corner = widget.geometry.mRtpCenterNormals[0];
        sign.Transform.Position = new(10f, 0f, 0f);
        GameLoop.Step();
        Assert.Equal(corner.X - 10f, widget.geometry.mRtpCenterNormals[0].X, 0.001f);
        pivot.UpdateAlphaData(0, 200, 300);
        Assert.Equal(200f, widget.geometry.mRtpcustomTangent.Z);
        pivot.SetPivot(detail);
        Assert.Same(detail.Transform, widget.geometry.pivot);
    }
}
