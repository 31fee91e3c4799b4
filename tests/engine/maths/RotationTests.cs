namespace Trelm.Engine.Tests;

public class RotationTests
{
    // The forward direction is (cos x * sin y, -sin x, cos x * cos y).
    [Theory]
    [InlineData(50f, -90f, 0f, -0.643f, -0.766f, 0f, -0.766f, 0.643f, 0f)]
    [InlineData(30f, 40f, 50f, 0.557f, -0.5f, 0.663f, -0.38f, 0.557f, 0.739f)]
    public void Euler_angles_rotate_about_z_then_x_then_y(
        float x, float y, float z, float forwardX, float forwardY, float forwardZ, float upX, float upY, float upZ)
    {
        var rotation = Rotation.Euler(x, y, z);
        Near(new(forwardX, forwardY, forwardZ), rotation.Forward());
        Near(new(upX, upY, upZ), rotation.Up());
        Near(rotation.Forward(), Rotation.Look(rotation.Forward(), rotation.Up()).Forward());
        Near(rotation.Up(), Rotation.Euler(Rotation.ToEuler(rotation)).Up());
    }

    [Theory]
    [InlineData(90f, 30f, 30f)]
    [InlineData(-90f, 30f, -30f)]
    [InlineData(20f, 30f, 20f)]
    [InlineData(90f, 0f, 0f)]
    [InlineData(179.9f, 30f, 30f)]
    public void Towards_rotates_the_shorter_way_and_at_most_by_the_given_angle(float goalAngle, float maxAngle, float expectedAngle)
    {
        // All angles are measured from this rotation, about its own y axis.
        var from = Rotation.Euler(10f, 20f, 0f);
        var result = Rotation.Towards(from, from * Rotation.Euler(0f, goalAngle, 0f), maxAngle);
        Near((from * Rotation.Euler(0f, expectedAngle, 0f)).Forward(), result.Forward());
        Assert.Equal(MathF.Abs(expectedAngle), Rotation.Angle(from, result), 0.05f);
    }

    [Fact]
    public void Directions_without_length_and_opposite_directions_give_valid_results()
    {
        Assert.Equal(Quaternion.Identity, Rotation.Look(Vector3.Zero));
        // A vector of almost no length has no reliable direction, so it becomes zero.
        Assert.Equal(Vector3.Zero, new Vector3(1e-6f, 0f, 0f).Normalised());
        Near(-Vector3.UnitZ, Vector3.Transform(Vector3.UnitZ, Rotation.FromTo(Vector3.UnitZ, -Vector3.UnitZ)));
        Near(Vector3.UnitY, Rotation.Look(Vector3.UnitY, Vector3.UnitY).Forward());
    }

    [Fact]
    public void Matrices_convert_from_objects_to_the_world_the_camera_and_the_picture()
    {
        // The object looks to the right and is twice as large, so a point in front of it is two units to the right.
        var place = Matrix.Place(new(1f, 2f, 3f), Rotation.Euler(0f, 90f, 0f), new(2f, 2f, 2f));
        Near(new(3f, 2f, 3f), place.Point(Vector3.UnitZ));
        Near(Vector3.UnitZ, place.Inverse().Point(new(3f, 2f, 3f)));
        Near(new(2f, 2f, 2f), place.Scale);
        // The last column of the matrix is the position of the object.
        Assert.Equal(3f, place[2, 3]);

        // In the space of the camera, the z axis points backwards. So a point that is 10 units in front of the camera has the z -10.
        var view = Matrix.View(new(0f, 0f, -10f), Quaternion.Identity);
        Near(new(1f, 0f, -10f), view.Point(new(1f, 0f, 0f)));
        // The picture reaches from -1 to 1 on all axes. The first point is 1 unit in front of the camera, in the middle of the near plane.
        // The second one is 11 units in front of it, in the top right corner of the far plane. With a viewing angle of 90 degrees, the
        // picture reaches as far to each side as to the front.
        var projection = Matrix.Perspective(90f, 1f, near: 1f, far: 11f) * view;
        Near(new(0f, 0f, -1f), projection.Project(new(0f, 0f, -9f)));
        Near(new(1f, 1f, 1f), projection.Project(new(11f, 11f, 1f)));
    }

    static void Near(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < 0.002f, $"expected {expected}, got {actual}");
}
