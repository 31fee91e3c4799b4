using Trelm.Foundation;
using Trelm.Map;

namespace Trelm.Tests.Foundation;

public sealed class TransformUtilTests : RunTest
{
    [Fact]
    public void Distances_and_directions_ignore_the_height()
    {
        Assert.Equal(5f, TransformUtil.CalcDistXZPlane(new(0f, 9f, 0f), new(3f, -9f, 4f)));
        Assert.Equal(Vector3.Zero, TransformUtil.CalcDirXZPlane(new(1f, 0f, 1f), new(1f, 5f, 1f)));

        // Angles are measured from north (+z). Only directions to the east (+x) have positive angles, so south (-z) is at -180 degrees.
        Assert.Equal(90f, TransformUtil.CalcAngleDegreeByDir(Vector3.UnitX), 3);
        Assert.Equal(-90f, TransformUtil.CalcAngleDegreeByDir(-Vector3.UnitX), 3);
        Assert.Equal(-180f, TransformUtil.CalcAngleDegreeByDir(-Vector3.UnitZ), 3);
        AssertNear(Vector3.UnitX, TransformUtil.CalcFwdDirByYRotDegree(90f));
    }

    [Fact]
    public void Directions_are_converted_to_rotations_and_invalid_values_are_accepted()
    {
        // A direction that is almost zero or not a number gives no rotation.
        Assert.Equal(Quaternion.Identity, TransformUtil.LookRotation(new(0f, 0.0005f, 0f), Vector3.UnitY));
        Assert.Equal(Quaternion.Identity, TransformUtil.LookRotation(new(1f, float.NaN, 0f), Vector3.UnitY));

        // Between north and east is north-east, and the rotation from one to the other is 90 degrees about the vertical axis.
        AssertNear(new Vector3(1f, 0f, 1f) / MathF.Sqrt(2f), TransformUtil.LerpDir(Vector3.UnitZ, Vector3.UnitX, ratio: 0.5f));
        AssertNear(new(0f, 90f, 0f), TransformUtil.FromToRotationXyz(Vector3.UnitZ, Vector3.UnitX));

        // Without a transform, a point is returned unchanged.
        Assert.Equal(Vector3.One, TransformUtil.InverseTransformPoint(null, Vector3.One));
    }

    [Fact]
    public void A_new_child_moves_to_its_parent_and_is_removed_with_the_other_children()
    {
        GameObject parent = new("parent"), child = new("child");
        new GameObject("other").Transform.SetParent(parent.Transform);
        parent.Transform.SetPlace(new(1f, 2f, 3f), Rotation.Euler(0f, 90f, 0f));
        child.Transform.SetPlace(new(7f, 7f, 7f), Rotation.Euler(5f, 5f, 5f));
        TransformUtil.SetParent(child.Transform, parent.Transform);
        AssertNear(parent.Transform.Position, child.Transform.Position);
        // The child now has the rotation of its parent and looks east, so the point east of it is in front of it in its own space.
        AssertNear(Vector3.UnitZ, TransformUtil.InverseTransformPoint(child.Transform, new(2f, 2f, 3f)));

        TransformUtil.RemoveAllChildren(parent.Transform);
        GameLoop.Step();
        Assert.Equal(0, parent.Transform.ChildCount);
    }

    [Fact]
    public void Positions_are_curved_only_while_there_is_a_world()
    {
        var camera = new GameObject("camera").Add<Camera>();
        var ui = new GameObject("ui").Add<Camera>();
        ui.Orthographic = true;
        // The camera is at the origin and looks forward, so this point is 2 above the middle of the view.
        Vector3 point = new(1f, 2f, 10f);
        AssertNear(point, TransformUtil.TransformToCurvedWorld(camera, point));

        // Points that are 4 above the middle are lowered by 2. The curvature is quadratic, so at half of this height it is a quarter.
        new GameObject("world").Add<World2D>(static world => (world.curvedDistance, world.curvedOffset) = (4f, 2f));
        var loweredPoint = point with { Y = 2f - 2f / 4f };
        AssertNear(loweredPoint, TransformUtil.TransformToCurvedWorld(camera, point));
        var expected = TransformUtil.TransformWorldToUi(camera, ui, loweredPoint);
        AssertNear(expected, TransformUtil.TransformCurvedWorldToUi(camera, ui, point));
    }

    static void AssertNear(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < 0.001f, $"Expected {expected}, but got {actual}.");
}
