namespace Trelm.Engine.Tests;

public class CommandBufferTests : DrawingTest
{
    [Fact]
    public void Commands_for_a_destroyed_target_are_skipped_and_all_others_run()
    {
        RenderTexture first = new(16, 16), second = new(16, 16);
        var commands = new CommandBuffer();
        var block = new PropertyBlock();
        commands.SetTarget(first);
        commands.ClearTarget(Color.Blue);
        // With this view, the target reaches from -1 to 1, so the square covers the middle half of it.
        commands.SetView(Matrix.Identity, Matrix.Identity);
        block.SetColor("_Color", Color.Green);
        commands.DrawMesh(Square(), Matrix.Identity, Plain(Color.Red), block: block);
        block.SetColor("_Color", Color.White);
        commands.SetTarget(second);
        commands.ClearTarget(Color.Yellow);
        commands.Blit(first, second);
        Graphics.Execute(commands);
        // The block was copied when the draw was recorded, so its later change to white has no effect.
        AssertColor(Color.Green, Shot(second).GetPixel(8, 8));
        AssertColor(Color.Blue, Shot(second).GetPixel(1, 1));

        // Nothing can be copied from the destroyed texture any more, but the second one is still cleared.
        EngineObject.DestroyNow(first);
        Graphics.Execute(commands);
        AssertColor(Color.Yellow, Shot(second).GetPixel(8, 8));
    }

    [Fact]
    public void Commands_attached_after_opaque_draws_run_in_every_picture_until_detached()
    {
        var camera = AddCamera();
        var commands = new CommandBuffer();
        commands.DrawInstances(Square(), [Matrix.Translate(new(0f, 0f, -1f))], Plain(Color.Green));
        camera.Attach(CameraMoment.AfterOpaque, commands);
        var over = new Material(Shader.Find("Unlit/Transparent Colored")) { Color = Color.Yellow };
        for (var frame = 0; frame < 2; frame++)
        {
            Graphics.DrawMesh(Square(), Matrix.Identity, Plain(Color.Red));
            Graphics.DrawMesh(Square(0.5f), Matrix.Translate(new(0f, 0f, -2f)), over);
            GameLoop.Step();
            // The green square of the commands covers the red one. The yellow square is drawn last, and covers only the middle.
            AssertColor(Color.Green, Pixel(Width / 2 + 20, Height / 2));
            AssertColor(Color.Yellow, Pixel(Width / 2, Height / 2));
        }
        camera.Detach(CameraMoment.AfterOpaque, commands);
        Graphics.DrawMesh(Square(), Matrix.Identity, Plain(Color.Red));
        GameLoop.Step();
        AssertColor(Color.Red, Pixel(Width / 2, Height / 2));
    }

    [Fact]
    public void Renderer_can_be_drawn_with_another_material()
    {
        var renderer = new GameObject("square").Add<MeshRenderer>();
        renderer.Mesh = Square();
        renderer.Transform.Position = new(0.5f, 0f, 0f);
        var target = new RenderTexture(16, 16);
        var commands = new CommandBuffer();
        commands.SetTarget(target);
        commands.ClearTarget(Color.Black);
        // With this view, the target reaches from -1 to 1 in x and y. The square reaches from 0 to 1 in x and from -0.5 to 0.5 in y, so it
        // lies in the right half.
        commands.SetView(Matrix.Identity, Matrix.Identity);
        commands.DrawRenderer(renderer, Plain(Color.Red));
        Graphics.Execute(commands);
        AssertColor(Color.Red, Shot(target).GetPixel(12, 8));
        AssertColor(Color.Black, Shot(target).GetPixel(4, 8));
    }

    [Fact]
    public void Uploading_a_texture_during_commands_does_not_change_the_target()
    {
        var target = new RenderTexture(16, 16);
        var commands = new CommandBuffer();
        commands.SetTarget(target);
        commands.ClearTarget(Color.Black);
        // This draw creates the texture on the graphics card, for which the device has to bind another target for a moment.
        var material = new Material(Shader.Find("Unlit/Texture")) { MainTexture = new RenderTexture(16, 16) };
        commands.DrawMesh(Square(), Matrix.Identity, material);
        commands.DrawMesh(Square(), Matrix.Identity, Plain(Color.Green));
        Graphics.Execute(commands);
        AssertColor(Color.Green, Shot(target).GetPixel(8, 8));
    }

    [Fact]
    public void Global_shader_value_applies_to_the_following_draws()
    {
        var shader = Shader.Load("""
            { "name": "Test/Global" }
            #vertex
            void main() { gl_Position = toClip(position); }
            #fragment
            uniform vec4 _TestGlobal;
            void main() { result = _TestGlobal; }
            """u8, "test.shader");
        var material = new Material(shader);
        var target = new RenderTexture(16, 16);
        var commands = new CommandBuffer();
        commands.SetTarget(target);
        foreach (var color in (Color[])[Color.Red, Color.Green])
        {
            commands.SetGlobalVector("_TestGlobal", color);
            commands.DrawMesh(Square(), Matrix.Identity, material);
        }
        Graphics.Execute(commands);
        AssertColor(Color.Green, Shot(target).GetPixel(8, 8));
    }
}
