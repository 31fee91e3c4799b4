using System.Numerics;
using Trelm.Foundation;
using Trelm.Sample.Build;

namespace Trelm.Tests;

public class SampleContentTests
{
    [Fact]
    public void The_sample_is_made_without_faults_and_only_once()
    {
        var root = AppContext.BaseDirectory;
        while (!File.Exists($"{root}/Trelm.slnx")) root = Path.GetDirectoryName(root)!;
        var output = Directory.CreateTempSubdirectory("trelm-").FullName;
        MainThread.Claim();
        GameLayers.Define();
        try
        {
            Assert.Equal([], new ContentBuilder($"{root}/sample", output).Build()!);
            Assert.Null(new ContentBuilder($"{root}/sample", output).Build());
        }
        finally
        {
            BuiltIn.Folder = "";
            Directory.Delete(output, recursive: true);
        }
    }

    [Theory]
    [InlineData("box")]
    [InlineData("tube")]
    [InlineData("ball")]
    public void Bodies_show_their_outside(string kind)
    {
        var shape = Shape.Make(kind, new(2f, 3f, 4f), new(0.5f, 0.8f), sides: 6);
        for (var i = 0; i < shape.Triangles.Count; i += 3)
        {
            Vector3 a = shape.Positions[shape.Triangles[i]], b = shape.Positions[shape.Triangles[i + 1]], c = shape.Positions[shape.Triangles[i + 2]];
            var face = Vector3.Cross(b - a, c - a);
            Assert.True(Vector3.Dot(face, a + b + c) > 0f, $"triangle {i / 3} shows its back");
            Assert.True(Vector3.Dot(face, shape.Normals[shape.Triangles[i]]) > 0f, $"the normals of triangle {i / 3} point inwards");
        }
    }
}
