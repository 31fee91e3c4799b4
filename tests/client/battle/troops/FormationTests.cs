using Trelm.Battle;

namespace Trelm.Tests;

/// <summary>Compares the places in a formation with those that a slower but simpler search finds.</summary>
public sealed class FormationTests
{
    readonly Formation formation = new();

    [Theory]
    [InlineData(0.5f)]
    [InlineData(1f, 2f)]
    [InlineData(0.5f, 0.5f, 3f, 0.2f, 0.5f, 0.5f, 1.1f)]
    public void Places_are_the_same_as_those_of_a_search_without_shortcuts(params float[] sizes)
    {
        // A formation leaves room for a reward chest if there is one. All sizes are radii. The figures get the given sizes one after
        // another, and then again from the first one on.
        const float ChestSize = 1f;
        Vector3 chest = new(1.5f, 0f, 2f);
        List<(Vector3 Place, float Size)> takenPlaces = [(chest, ChestSize)];
        formation.Take(chest, ChestSize);
        for (var i = 0; i < 200; i++)
        {
            var size = sizes[i % sizes.Length];
            var expectedPlace = SearchAllRings(takenPlaces, size);
            Assert.Equal(expectedPlace, formation.FindPlace(size));
            takenPlaces.Add((expectedPlace, size));
        }
    }

    /// <summary>Finds a place like <see cref="Formation.FindPlace"/>, but always searches every ring from the middle on.</summary>
    static Vector3 SearchAllRings(List<(Vector3 Place, float Size)> takenPlaces, float size)
    {
        // Each taken place defines a ring around the middle, on which the new figure would touch it from outside. Rings that are almost as
        // large as the last one are left out. On each ring, there is a possible place every 8 degrees.
        var lastRadius = 0f;
        foreach (var radius in takenPlaces.Select(other => other.Place.Length() + other.Size + size + 0.01f).Order())
        {
            if (radius - lastRadius < 0.2f * size) continue;
            lastRadius = radius;
            for (var angle = 0; angle < 360; angle += 8)
            {
                var (sin, cos) = MathF.SinCos(angle * Maths.DegToRad);
                Vector3 place = new(radius * sin, 0f, radius * cos);
                if (takenPlaces.TrueForAll(other => Vector3.Distance(other.Place, place) >= other.Size + size)) return place;
            }
        }
        return default;
    }
}
