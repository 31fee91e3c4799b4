using Trelm.Battle;

namespace Trelm.Tests.Battle;

public class CombatUnitBoxTests
{
    /// <summary>A box with a length of 6, a width of 3 and a height of 2.</summary>
    readonly CombatUnitBoxInstanced box = new();

    public CombatUnitBoxTests() => box.Init([6f, 3f, 2f]);

    [Theory]
    [InlineData(0f, 0f, 20f, 0f, 1f)]
    [InlineData(0.5f, 9f, -4f, 0f, -1f)]
    [InlineData(10f, 0f, 0f, 1f, 0f)]
    [InlineData(-2f, 0f, -2.9f, -1f, 0f)]
    public void Shot_hits_a_random_point_on_the_side_that_faces_the_attacker(float x, float y, float z, float normalX, float normalZ)
    {
        box.UpdateTransform(default, Quaternion.Identity, new(1f, 2f, 1f));
        for (var i = 0; i < 50; i++)
        {
            Assert.True(box.GetHitOnSurface(new(x, y, z), out var hit));
            Assert.Equal((new Vector3(normalX, 0f, normalZ), default), (hit.Normal, hit.Reflect));
            if (normalX != 0f) Assert.Equal(normalX * 1.5f, hit.Point.X);
            else Assert.Equal(normalZ * 3f, hit.Point.Z);
            Assert.True(MathF.Abs(hit.Point.X) <= 1.5f && MathF.Abs(hit.Point.Z) <= 3f);
            // The vehicle's scale doubles the height of the box.
            Assert.True(hit.Point.Y is >= 0f and <= 4f);
        }
    }

    [Fact]
    public void Attacker_off_a_corner_can_hit_two_sides()
    {
        var normals = new HashSet<Vector3>();
        for (var i = 0; i < 100; i++)
        {
            Assert.True(box.GetHitOnSurface(new(10f, 0f, 20f), out var hit));
            normals.Add(hit.Normal);
        }
        Assert.Equal([Vector3.UnitX, Vector3.UnitZ], normals.OrderByDescending(normal => normal.X));
    }

    [Fact]
    public void Box_turns_with_its_vehicle_and_deflects_shots()
    {
        box.UpdateTransform(new(100f, 0f, 0f), Rotation.Euler(0f, 90f, 0f), Vector3.One);
        Assert.True(box.GetHitDetailOnSurface(new(120f, 1f, 0f), out var hit));
        Assert.Equal(103f, hit.Point.X, 3);
        Assert.Equal(1f, hit.Normal.X, 3);
        Assert.True(hit.Reflect.X > 0.9f);
    }

    [Fact]
    public void Box_is_not_hit_from_above_or_when_its_size_is_incomplete()
    {
        Assert.False(box.GetHitDetailOnSurface(new(0.5f, 5f, 1f), out var above));
        Assert.Equal((default, default), (above.Normal, above.Reflect));
        box.Init([6f, 3f]);
        Assert.False(box.GetHitOnSurface(new(0f, 0f, 20f), out var withoutHeight));
        Assert.False(withoutHeight.IsHit);
    }
}
