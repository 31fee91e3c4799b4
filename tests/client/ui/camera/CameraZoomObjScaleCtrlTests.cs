using Trelm.Battle;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Tests objects and widgets that adapt to the height of the camera.</summary>
public sealed class CameraZoomObjScaleCtrlTests : ScriptedTest
{
    /// <summary>A widget with four vertices. The tests check the values that the shader gets with each vertex.</summary>
    sealed class FourVertices : Widget
    {
        /// <summary>
        /// Adds four vertices. The tests do not look at the picture, so the vertices need neither a colour nor different places.
        /// </summary>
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

    /// <summary>Moves the camera to a height and runs a frame.</summary>
    void MoveCameraTo(float height)
    {
        camera.Position = new(0f, height, 0f);
        GameLoop.Step();
    }

    [Fact]
    public void Objects_grow_with_the_height_of_the_camera_and_details_are_hidden()
    {
        DataCacheUtil.SetCurCtrlCamDatas(zoomLv: 1, camera.Get<Camera>());
        detail.Transform.Position = new(1f, 2f, 3f);
        var control = sign.Add<CameraZoomObjScaleCtrl>(control =>
        {
            control.scaleTrans = sign.Transform;
            control.scaleCurve = Curve.Straight((0f, 0f), (1f, 1f));
            control.lowHeight = 60f;
            control.highHeight = 100f;
        });
        var badge = new GameObject("badge").Transform;
        sign.Add<CameraZoomObjPosCtrl>(control =>
        {
            control.updateTransList = [badge];
            control.posCurve = Curve.Straight((0f, 0f), (1f, 1f));
            control.lowHeight = 60f;
            control.highHeight = 100f;
        });
        var renderer = detail.Add<MeshRenderer>();
        var collider = detail.Add<BoxCollider>();
        var widget = detail.Add<FourVertices>();
        control.hideRenders = [renderer];
        control.hideCollider = collider;
        control.hideUIWidges = [widget];
        // Between the heights 60 and 100, the sign grows from its normal to twice its size, and the badge moves between two positions. The
        // sizes and the positions are the defaults of the components.
        Vector3 lowPosition = Vector3.One, highPosition = new(0f, 2f, -16f);
        foreach (var (height, progress) in new[] { (20f, 0f), (60f, 0f), (80f, 0.5f), (100f, 1f), (300f, 1f) })
        {
            MoveCameraTo(height);
            Assert.Equal(new Vector3(1f + progress), sign.Transform.LocalScale);
            Assert.Equal(Vector3.Lerp(lowPosition, highPosition, progress), badge.LocalPosition);
            // Details are visible only up to the lower height.
            var isNear = height <= 60f;
            Assert.Equal((isNear, isNear, isNear), (renderer.Enabled, collider.Enabled, widget.Enabled));
        }

        // Whole objects are hidden by moving them far away. Scripts set this list after the component was created.
        control.hideObjs = [detail];
        MoveCameraTo(300f);
        Assert.True(detail.Transform.Position.X < -1000f);
        MoveCameraTo(60f);
        Assert.Equal(new(1f, 2f, 3f), detail.Transform.Position);

        // Hidden objects also come back when the stored data is cleared, or when the component is disabled.
        MoveCameraTo(300f);
        control.CleanData();
        Assert.Equal(new(1f, 2f, 3f), detail.Transform.Position);
        MoveCameraTo(300f);
        control.Enabled = false;
        Assert.Equal(new(1f, 2f, 3f), detail.Transform.Position);
    }

    [Fact]
    public void Changed_pivot_and_heights_reach_the_widgets()
    {
        var panel = new GameObject("panel").Add<WidgetPanel>(panel => panel.writesNormals = true);
        var widget = new GameObject("widget").Add<FourVertices>();
        widget.Transform.SetParent(panel.Transform, keepWorld: false);
        var sparks = new GameObject("sparks").Add<UIFx>();
        var pivot = sign.Add<CameraZoomScalePivot>(pivot =>
        {
            pivot.scaleRangeMin = 60f;
            pivot.scaleRangeMax = 100f;
            pivot.scaleMin = 1.5f;
            pivot.scaleMax = 3f;
            pivot.scaleAlphaParam = [new() { alphaRangeMin = 90f, alphaRangeMax = 110f, widgetList = [widget, sparks] }];
        });
        GameLoop.Step();
        // The shader gets six values in four numbers. So each of the first two contains a height, and a hundredth of the scale at this
        // height. The other two are the heights between which the widgets fade. An effect gets the heights and the scales separately.
        Assert.Equal(new(60f + 1.5f / 100f, 100f + 3f / 100f, 90f, 110f), widget.geometry.mRtpcustomTangent);
        Assert.Equal(new(60f, 100f, 1.5f, 3f), sparks.scaleParam);

        // The shader also gets the position of each corner relative to the pivot. Moving the pivot changes it.
        var corner = widget.geometry.mRtpCenterNormals[0];
        sign.Transform.Position = new(10f, 0f, 0f);
        GameLoop.Step();
        Assert.Equal(corner.X - 10f, widget.geometry.mRtpCenterNormals[0].X, 0.001f);

        // The widgets now fade between the heights 200 and 300. The shader gets the lower height as its third number (Z).
        pivot.UpdateAlphaData(idx: 0, alphaRangeMin: 200, alphaRangeMax: 300);
        Assert.Equal(200f, widget.geometry.mRtpcustomTangent.Z);

        // The widgets are scaled around another object.
        pivot.SetPivot(detail);
        Assert.Same(detail.Transform, widget.geometry.pivot);
    }
}
