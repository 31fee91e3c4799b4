using Trelm.Engine.Tests;
using Trelm.MapGen;

namespace Trelm.Tests;

/// <summary>Tests how a Voronoi diagram is drawn over the picture of a camera.</summary>
public sealed class VoronoiDemoTests : DrawingTest
{
    [Fact]
    public void Diagram_is_drawn_in_the_viewport_of_its_camera()
    {
        // The camera draws to the left half of the screen, with the centre of the diagram in the middle.
        var camera = AddCamera(size: 10f);
        camera.Viewport = new(0f, 0f, 0.5f, 1f);
        var demo = camera.Object.Add<VoronoiDemo>();
        demo.drawInput = false;
        demo.drawVoronoi = false;
        demo.drawVoronoiSolid = false;
        demo.drawNeighbour = true;

        // The file contains two unused numbers, half the side length of the square, the number of sites, and two sites.
        byte[] file = [.. Bytes(0f, 0f, 10f), .. BitConverter.GetBytes(2), .. Bytes(-5f, 0f, 5f, 0f)];
        demo.Import(new(new MemoryStream(file)));
        GameLoop.Step();

        // The left half of the viewport is the region of the first site, which is selected. The demo fills only the neighbours of the
        // selected region, so only the right half is red.
        const int viewportWidth = Width / 2, middle = Height / 2;
        AssertColor(Color.Black, Pixel(viewportWidth / 4, middle));
        AssertColor(Color.Red, Pixel(viewportWidth * 3 / 4, middle));

        static IEnumerable<byte> Bytes(params float[] values) => values.SelectMany(BitConverter.GetBytes);
    }
}
