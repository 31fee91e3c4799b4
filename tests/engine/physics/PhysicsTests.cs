namespace Trelm.Engine.Tests;

public class PhysicsTests : RunTest
{
    [Fact]
    public void Raycast_finds_the_nearest_collider_on_the_given_layers()
    {
        var box = new GameObject("box").Add<BoxCollider>(b => b.Size = new(2f, 2f, 2f));
        box.Transform.Position = new(0f, 0f, 20f);
        box.Transform.LocalScale = new(3f, 3f, 3f);
        box.Transform.Rotation = Rotation.Euler(0f, 90f, 0f);
        var ball = new GameObject("ball").Add<SphereCollider>(s => s.Radius = 1f);
        ball.Transform.Position = new(0f, 0.5f, 5f);
        ball.Object.Layer = 3;
        var ray = new Ray(Vector3.Zero, Vector3.UnitZ);

        Assert.True(Physics.Raycast(ray, out var hit));
        Assert.Same(ball, hit.Collider);
        // The ray passes half a unit below the centre of the ball, so the distance follows from Pythagoras.
        Assert.Equal(5f - MathF.Sqrt(0.75f), hit.Distance, 4);
        // Without the layer of the ball, the ray hits the box. It is six units wide, so it begins three units before its centre.
        Assert.True(Physics.Raycast(ray, out hit, mask: 1));
        Assert.Equal(20f - 3f, hit.Distance, 3);
        // The first ray ends before it reaches the ball. The second one goes in the opposite direction.
        Assert.False(Physics.Raycast(ray, out _, maxDistance: 3f));
        Assert.False(Physics.Raycast(new(Vector3.Zero, -Vector3.UnitZ), out _));

        ball.Object.SetActive(false);
        var all = new List<RayHit>();
        Physics.RaycastAll(ray, all);
        Assert.Same(box, Assert.Single(all).Collider);
    }
}
