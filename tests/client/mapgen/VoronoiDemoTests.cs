using Trelm.Engine.Tests;
using Trelm.MapGen;

namespace Trelm.Tests;

public sealed class VoronoiDemoTests : DrawingTest
{
    [Fact]
    public void Regions_lie_over_the_part_of_the_screen_that_their_camera_fills()
    {
        var camera = AddCamera(size: 10f);
        camera.Viewport = new(0f, 0f, 0.5f, 1f);
        var demo = camera.Object.Add<VoronoiDemo>(static demo => (demo.drawInput, demo.drawVoronoi, demo.drawVoronoiSolid, demo.drawNeighbour) = (false, false, false, true));
        // two numbers that don't count, half a side of the square, and two sites
        byte[] file = [.. Bytes(0f, 0f, 10f), .. BitConverter.GetBytes(2), .. Bytes(-5f, 0f, 5f, 0f)];
        demo.Import(new(new MemoryStream(file)));
        GameLoop.Step();
        // the neighbour of the first site is red
        AssertColor(Color.Black, Pixel(16, 48));
        AssertColor(Color.Red, Pixel(48, 48));

        static IEnumerable<byte> Bytes(params float[] values) => values.SelectMany(BitConverter.GetBytes);
    }
}
