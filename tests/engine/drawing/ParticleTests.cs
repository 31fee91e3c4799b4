namespace Trelm.Engine.Tests;

public class ParticleTests : DrawingTest
{
    static ParticleSystem Add(Action<ParticleSystem>? setUp = null)
    {
        var thing = new GameObject("particles");
        thing.Add<ParticleRenderer>().SharedMaterial = new(Shader.Find("Unlit/Transparent Colored"));
        return thing.Add<ParticleSystem>(system =>
        {
            (system.Shape, system.StartSpeed, system.EmissionRate, system.Lifetime, system.StartSize) = (ParticleShape.Point, 0f, 10f, 0.5f, 0.5f);
            setUp?.Invoke(system);
        });
    }

    [Fact]
    public void Particles_come_at_their_rate_and_live_their_time()
    {
        var system = Add(system => (system.Burst, system.Loop, system.Duration) = (3, false, 1f));
        GameLoop.Step(0.1f);
        Assert.Equal(4, system.Count);
        system.Pause();
        GameLoop.Step(0.1f);
        Assert.Equal(4, system.Count);
        system.Play();
        for (var i = 0; i < 6; i++) GameLoop.Step(0.1f);
        Assert.InRange(system.Count, 4, 5);
        for (var i = 0; i < 10; i++) GameLoop.Step(0.1f);
        Assert.False(system.IsAlive);
        Assert.InRange(system.Elapsed, 1.39f, 1.61f);
        system.Play();
        GameLoop.Step(0.1f);
        Assert.Equal(0.1f, system.Elapsed, 3);
        system.Stop();
        GameLoop.Step(0.1f);
        Assert.Equal((4, false), (system.Count, system.IsPlaying));
        system.Clear();
        Assert.False(system.IsAlive);
    }

    [Fact]
    public void Gravity_pulls_down_in_the_world_and_scale_counts_by_its_mode()
    {
        var parent = new GameObject("parent").Transform;
        parent.LocalScale = new(3f);
        var system = Add(system => (system.GravityMultiplier, system.EmissionRate, system.Lifetime) = (1f, 0f, 10f));
        system.Transform.SetParent(parent, keepWorld: false);
        system.Transform.LocalRotation = Rotation.Euler(90f, 0f, 0f);
        system.Transform.LocalScale = new(2f);
        Assert.Equal(6f, system.Scale.X, 4);
        system.Scaling = ParticleScaling.Local;
        Assert.Equal(2f, system.Scale.X, 4);
        system.Emit(1);
        for (var i = 0; i < 10; i++) GameLoop.Step(0.1f);
        var place = system.Place.Point(system.Particles[0].Position);
        Assert.True(place.Y < -5f && MathF.Abs(place.X) + MathF.Abs(place.Z) < 0.01f, place.ToString());
    }

    [Fact]
    public void Particles_and_their_tails_show_in_their_queues()
    {
        AddCamera();
        var system = Add(system => (system.EmissionRate, system.StartColor, system.StartSpeed, system.Lifetime) = (0f, Color.White, 1f, 10f));
        system.Transform.Rotation = Rotation.Euler(0f, 90f, 0f);
        var renderer = system.Get<ParticleRenderer>()!;
        renderer.SharedMaterial!.Color = Color.Red;
        renderer.TrailMaterial = new(Shader.Find("Unlit/Transparent Colored")) { Color = Color.Blue };
        renderer.TrailTime = 1f;
        system.Emit(1);
        GameLoop.Step(0.5f);
        AssertColor(Color.Red, Pixel(Width / 2 + 24, Height / 2));
        Assert.True(Pixel(Width / 2 + 10, Height / 2) is { R: 0f, B: > 0.2f });

        renderer.SharedMaterial!.RenderQueue = 3010;
        Graphics.DrawMesh(Square(2f), Matrix.Translate(new(0f, 0f, 1f)), new(Shader.Find("Unlit/Transparent Colored")) { Color = Color.Green, RenderQueue = 3005 });
        GameLoop.Step(0f);
        AssertColor(Color.Red, Pixel(Width / 2 + 24, Height / 2));
        renderer.SharedMaterial!.RenderQueue = 3001;
        Graphics.DrawMesh(Square(2f), Matrix.Translate(new(0f, 0f, 1f)), new(Shader.Find("Unlit/Transparent Colored")) { Color = Color.Green, RenderQueue = 3005 });
        GameLoop.Step(0f);
        AssertColor(Color.Green, Pixel(Width / 2 + 24, Height / 2));
    }

    [Fact]
    public void Systems_of_one_material_share_a_picture_and_keep_their_own_parts()
    {
        AddCamera();
        var material = new Material(Shader.Find("Unlit/Transparent Colored"));
        foreach (var (x, color) in ((float, Color)[])[(-0.9f, Color.Red), (0f, Color.Green), (0.9f, Color.Blue)])
        {
            var system = Add(system => (system.EmissionRate, system.StartColor, system.Lifetime) = (0f, color, 10f));
            system.Transform.Position = new(x, 0f, 0f);
            var renderer = system.Get<ParticleRenderer>()!;
            (renderer.SharedMaterial, renderer.TrailMaterial) = (material, x == 0f ? material : null);
            system.Emit(2);
        }
        GameLoop.Step(0.1f);
        AssertColor(Color.Red, Pixel(Width / 2 - 43, Height / 2));
        AssertColor(Color.Green, Pixel(Width / 2, Height / 2));
        AssertColor(Color.Blue, Pixel(Width / 2 + 43, Height / 2));
        AssertColor(Color.Black, Pixel(Width / 2 + 20, Height / 2));
    }

    [Fact]
    public void A_line_turns_its_face_to_the_camera()
    {
        AddCamera();
        var line = new GameObject("line").Add<LineRenderer>();
        line.SharedMaterial = new(Shader.Find("Unlit/Transparent Colored")) { Color = Color.Yellow };
        (line.StartWidth, line.EndWidth) = (0.2f, 0.2f);
        line.SetPositions([new(-1f, -0.5f, 0f), new(0f, -0.5f, 0f), new(0f, 0.5f, 3f)]);
        GameLoop.Step();
        AssertColor(Color.Yellow, Pixel(Width / 2 - 24, Height / 2 - 24));
        AssertColor(Color.Yellow, Pixel(Width / 2, Height / 2));
        AssertColor(Color.Black, Pixel(Width / 2 + 12, Height / 2));
        line.Closed = true;
        GameLoop.Step();
        AssertColor(Color.Yellow, Pixel(Width / 2 - 24, Height / 2));
        line.SetPositions([]);
        GameLoop.Step();
        AssertColor(Color.Black, Pixel(Width / 2, Height / 2));
    }
}
