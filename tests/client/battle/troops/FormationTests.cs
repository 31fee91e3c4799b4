using Trelm.Battle;

namespace Trelm.Tests;

public sealed class FormationTests
{
    readonly Formation formation = new();

    [Theory]
    [InlineData(0.5f)]
    [InlineData(1f, 2f)]
    [InlineData(0.5f, 0.5f, 3f, 0.2f, 0.5f, 0.5f, 1.1f)]
    public void Figures_stand_where_a_search_among_all_finds_room(params float[] sizes)
    {
        Vector3 box = new(1.5f, 0f, 2f);
        List<(Vector3 Place, float Size)> taken = [(box, 1f)];
        formation.Take(box, 1f);
        for (var i = 0; i < 200; i++)
        {
            var size = sizes[i % sizes.Length];
            var place = FindAmongAll(taken, size);
            Assert.Equal(place, formation.FindPlace(size));
            taken.Add((place, size));
        }
    }

    static Vector3 FindAmongAll(List<(Vector3 Place, float Size)> taken, float size)
    {
        var last = 0f;
        foreach (var radius in taken.Select(other => other.Place.Length() + other.Size + size + 0.01f).Order())
        {
            if (radius - last < 0.2f * size) continue;
            last = radius;
            for (var angle = 0; angle < 360; angle += 8)
            {
                var (sin, cos) = MathF.SinCos(angle * Maths.DegToRad);
                Vector3 place = new(radius * sin, 0f, radius * cos);
                if (taken.TrueForAll(other => Vector3.Distance(other.Place, place) >= other.Size + size)) return place;
            }
        }
        return default;
    }
}
