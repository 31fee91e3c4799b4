using Trelm.Battle;

namespace Trelm.Tests.Battle;

public class CombatUnitBoxTests
{
    const float Length = 6f, Width = 3f, Height = 2f;

    readonly CombatUnitBoxInstanced box = new();

    public CombatUnitBoxTests() => box.Init([Length, Width, Height]);

    [Theory]
    [InlineData(0f, 0f, 20f, 0f, 1f)]           // The attacker is in front.
    [InlineData(0.5f, 9f, -4f, 0f, -1f)]        // The attacker is behind the box, and higher.
    [InlineData(10f, 0f, 0f, 1f, 0f)]           // The attacker is on the right.
    [InlineData(-2f, 0f, -2.9f, -1f, 0f)]       // The attacker is on the left, near the back.
    public void Shot_hits_a_random_point_on_the_side_that_faces_the_attacker(float x, float y, float z, float normalX, float normalZ)
    {
        const float HeightScale = 2f;
        box.UpdateTransform(default, Quaternion.Identity, new(1f, HeightScale, 1f));
        for (var i = 0; i < 50; i++)
        {
            Assert.True(box.GetHitOnSurface(new(x, y, z), out var hit));
            Assert.Equal(new Vector3(normalX, 0f, normalZ), hit.Normal);
            // Only GetHitDetailOnSurface computes the direction in which the shot is deflected.
            Assert.Equal(default, hit.Reflect);
            // The origin is in the middle of the box, at its bottom.
            if (normalX != 0f) Assert.Equal(normalX * Width / 2f, hit.Point.X);
            else Assert.Equal(normalZ * Length / 2f, hit.Point.Z);
            Assert.True(MathF.Abs(hit.Point.X) <= Width / 2f && MathF.Abs(hit.Point.Z) <= Length / 2f);
            Assert.InRange(hit.Point.Y, 0f, Height * HeightScale);
        }
    }

    [Fact]
    public void Attacker_off_a_corner_can_hit_two_sides()
    {
        // The attacker is off the corner on the front right, so shots hit the right side and the front.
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
        // The vehicle stands at x = 100 and is turned to the right, where the attacker is. So the shot hits its front, and is deflected
        // back to the right.
        box.UpdateTransform(new(100f, 0f, 0f), Rotation.Euler(0f, 90f, 0f), Vector3.One);
        Assert.True(box.GetHitDetailOnSurface(new(120f, 1f, 0f), out var hit));
        Assert.Equal(100f + Length / 2f, hit.Point.X, precision: 3);
        Assert.Equal(1f, hit.Normal.X, precision: 3);
        Assert.True(hit.Reflect.X > 0.9f);
    }

    [Fact]
    public void Box_is_not_hit_from_above_or_when_its_size_is_incomplete()
    {
        // An attacker right above the box is not beside any of its four sides.
        Assert.False(box.GetHitDetailOnSurface(new(0.5f, 5f, 1f), out var above));
        Assert.Equal((default, default), (above.Normal, above.Reflect));

        // The height is missing.
        box.Init([Length, Width]);
        Assert.False(box.GetHitOnSurface(new(0f, 0f, 20f), out var withoutHeight));
        Assert.False(withoutHeight.IsHit);
    }
}
