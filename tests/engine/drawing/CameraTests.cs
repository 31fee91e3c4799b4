namespace Trelm.Engine.Tests;

public class CameraTests : DrawingTest
{
    [Fact]
    public void A_mesh_drawn_for_one_frame_is_gone_in_the_next()
    {
        AddCamera().Background = Color.Blue;
        Graphics.DrawMesh(Square(), Matrix.Identity, Plain(Color.Red));
        GameLoop.Step();
        AssertColor(Color.Red, Pixel(Width / 2, Height / 2));
        AssertColor(Color.Blue, Pixel(2, 2));
        GameLoop.Step();
        AssertColor(Color.Blue, Pixel(Width / 2, Height / 2));
    }
}
