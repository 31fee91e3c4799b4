using static Trelm.Foundation.Utilities;

namespace Trelm.Tests.Foundation;

public class UtilitiesTests : RunTest
{
    readonly Plane[] planes = new Plane[6];

    [Fact]
    public void The_planes_of_a_view_face_inwards_and_have_a_fixed_order()
    {
        // The camera is at (0, 0, -10) and looks forward. Its view is 90 degrees wide and high, and goes from a distance of 1 to 100. At
        // the origin, which is 10 in front of the camera, the view ends 10 to each side. The planes are those on the left, on the right, at
        // the bottom, at the top, near and far.
        CalculateFrustumPlanes(Matrix.Perspective(90f, 1f, 1f, 100f) * Matrix.View(new(0, 0, -10), Quaternion.Identity), planes);
        Vector3[] justInside = [new(-9.9f, 0, 0), new(9.9f, 0, 0), new(0, -9.9f, 0), new(0, 9.9f, 0), new(0, 0, -8.9f), new(0, 0, 89.9f)];
        Vector3[] justOutside =
            [new(-10.1f, 0, 0), new(10.1f, 0, 0), new(0, -10.1f, 0), new(0, 10.1f, 0), new(0, 0, -9.1f), new(0, 0, 90.1f)];
        for (var side = 0; side < 6; side++)
        {
            Assert.Equal(1f, planes[side].Normal.Length(), 5);
            Assert.True(planes[side].SignedDistance(justInside[side]) > 0f, $"{(EPlaneSide)side}");
            Assert.True(planes[side].SignedDistance(justOutside[side]) < 0f, $"{(EPlaneSide)side}");
        }
    }

    [Fact]
    public void A_box_on_a_plane_counts_as_inside_unless_intersections_are_tested()
    {
        // The plane is the ground, and its front side is above.
        Plane[] floor = [new(Vector3.UnitY, 0f)];
        Bounds touching = Bounds.FromCorners(new(0, 0, 0), new(1, 1, 1)), below = Bounds.FromCorners(new(0, -2, 0), new(1, -1, 1));
        Assert.Equal(TestPlanesResults.Intersect, TestPlanesAABBInternalFast(floor, touching, testIntersection: true));
        Assert.Equal(TestPlanesResults.Inside, TestPlanesAABBInternalFast(floor, touching, testIntersection: false));
        Assert.Equal(TestPlanesResults.Outside, TestPlanesAABBInternalFast(floor, below, testIntersection: true));
    }

    [Fact]
    public void Scripts_can_test_whether_a_camera_sees_a_box()
    {
        var camera = new GameObject("camera").Add<Camera>();
        using LuaState lua = new();
        Trelm.ScriptBindings.Register(lua.Classes);
        lua.Globals.Set("camera", camera);
        // The box in front of the camera is Inside (0), and the one behind it is Outside (2).
        Assert.Equal("0 2", lua.RunText<string>("""
            local U = MovrinTech.Utilities
            local planes = U.CalculateFrustumPlanesByCam(camera)
            local function test(z) return U.TestPlanesAABBInternalFast(planes, Vector3.New(-1, -1, z), Vector3.New(1, 1, z + 1)) end
            return test(10) .. ' ' .. test(-10)
            """));
    }
}
