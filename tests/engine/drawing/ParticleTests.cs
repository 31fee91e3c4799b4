namespace Trelm.Engine.Tests;

public class ParticleTests : DrawingTest
{
    /// <summary>Creates a particle system whose particles stay at one point for half a second.</summary>
    static ParticleSystem Add(Action<ParticleSystem>? setUp = null)
    {
        var target = new GameObject("particles");
        target.Add<ParticleRenderer>().SharedMaterial = new(Shader.Find("Unlit/Transparent Colored"));
        return target.Add<ParticleSystem>(system =>
        {
            system.Shape = ParticleShape.Point;
            system.StartSpeed = 0f;
            system.EmissionRate = 10f;
            system.Lifetime = 0.5f;
            system.StartSize = 0.5f;
            setUp?.Invoke(system);
        });
    }

    [Fact]
    public void Particles_are_emitted_at_the_given_rate_and_disappear_after_their_lifetime()
    {
        var system = Add(system =>
        {
            system.Burst = 3;
            system.Loop = false;
            system.Duration = 1f;
        });
        // Add() has set an emission rate of ten particles per second, and a lifetime of half a second. So besides the three particles of
        // the burst, there is one more in each frame.
        GameLoop.Step(0.1f);
        Assert.Equal(4, system.Count);
        system.Pause();
        GameLoop.Step(0.1f);
        Assert.Equal(4, system.Count);
        system.Play();
        for (var i = 0; i < 6; i++) GameLoop.Step(0.1f);
        // The particles of the burst are gone. Of ten particles per second, those of the last half second exist.
        Assert.InRange(system.Count, 4, 5);
        for (var i = 0; i < 10; i++) GameLoop.Step(0.1f);
        Assert.False(system.IsAlive);
        // The last particle is emitted after about one second and lives for half a second.
        Assert.InRange(system.Elapsed, 1.39f, 1.61f);
        system.Play();
        GameLoop.Step(0.1f);
        Assert.Equal(0.1f, system.Elapsed, 3);
        system.Stop();
        GameLoop.Step(0.1f);
        // The new start has emitted a burst and one more particle again.
        Assert.Equal((4, false), (system.Count, system.IsPlaying));
        system.Clear();
        Assert.False(system.IsAlive);
    }

    [Fact]
    public void Particles_fall_down_in_world_space_and_use_the_chosen_scale()
    {
        var parent = new GameObject("parent").Transform;
        parent.LocalScale = new(3f);
        var system = Add(system =>
        {
            system.GravityMultiplier = 1f;
            system.EmissionRate = 0f;
            system.Lifetime = 10f;
        });
        system.Transform.SetParent(parent, keepWorld: false);
        system.Transform.LocalRotation = Rotation.Euler(90f, 0f, 0f);
        system.Transform.LocalScale = new(2f);
        Assert.Equal(3f * 2f, system.Scale.X, 4);
        system.Scaling = ParticleScaling.Local;
        Assert.Equal(2f, system.Scale.X, 4);
        system.Emit(1);
        for (var i = 0; i < 10; i++) GameLoop.Step(0.1f);
        // In one second, the particle falls by about 5 units in its own space. The scale of 2 doubles this, so it falls by much more than 5
        // units in the world. Its x and z stay 0, because the rotation of its object has no influence on gravity.
        var place = system.Place.Point(system.Particles[0].Position);
        Assert.True(place.Y < -5f && MathF.Abs(place.X) + MathF.Abs(place.Z) < 0.01f, place.ToString());
    }

    [Fact]
    public void Particles_and_trails_are_drawn_in_the_queue_of_their_material()
    {
        AddCamera();
        var system = Add(system =>
        {
            system.EmissionRate = 0f;
            system.StartColor = Color.White;
            system.StartSpeed = 1f;
            system.Lifetime = 10f;
        });
        system.Transform.Rotation = Rotation.Euler(0f, 90f, 0f);
        var renderer = system.Get<ParticleRenderer>()!;
        renderer.SharedMaterial!.Color = Color.Red;
        renderer.TrailMaterial = new(Shader.Find("Unlit/Transparent Colored")) { Color = Color.Blue };
        renderer.TrailTime = 1f;
        system.Emit(1);
        // The particle flies half a unit to the right. Its blue trail leads back to the middle of the screen, where the
        // trail ends transparent. So next to the middle, the trail is only faintly blue.
        GameLoop.Step(0.5f);
        AssertColor(Color.Red, PixelAt(0.5f, 0f));
        Assert.True(Pixel(Width / 2 + 10, Height / 2) is { R: 0f, B: > 0.2f });

        // The green square is behind the particle, but the render queue alone decides which of them covers the other.
        var green = new Material(Shader.Find("Unlit/Transparent Colored")) { Color = Color.Green, RenderQueue = 3005 };
        renderer.SharedMaterial!.RenderQueue = 3010;
        Graphics.DrawMesh(Square(2f), Matrix.Translate(new(0f, 0f, 1f)), green);
        GameLoop.Step(0f);
        AssertColor(Color.Red, PixelAt(0.5f, 0f));
        renderer.SharedMaterial!.RenderQueue = 3001;
        Graphics.DrawMesh(Square(2f), Matrix.Translate(new(0f, 0f, 1f)), green);
        GameLoop.Step(0f);
        AssertColor(Color.Green, PixelAt(0.5f, 0f));
    }

    [Fact]
    public void Particle_systems_with_the_same_material_keep_their_own_places_and_colours()
    {
        AddCamera();
        var material = new Material(Shader.Find("Unlit/Transparent Colored"));
        foreach (var (x, color) in ((float, Color)[])[(-0.9f, Color.Red), (0f, Color.Green), (0.9f, Color.Blue)])
        {
            var system = Add(system =>
            {
                system.EmissionRate = 0f;
                system.StartColor = color;
                system.Lifetime = 10f;
            });
            system.Transform.Position = new(x, 0f, 0f);
            var renderer = system.Get<ParticleRenderer>()!;
            renderer.SharedMaterial = material;
            // The system in the middle also has trails, whose quads are in a second sub-mesh. All these quads are drawn together.
            renderer.TrailMaterial = x == 0f ? material : null;
            system.Emit(2);
        }
        GameLoop.Step(0.1f);
        AssertColor(Color.Red, PixelAt(-0.9f, 0f));
        AssertColor(Color.Green, Pixel(Width / 2, Height / 2));
        AssertColor(Color.Blue, PixelAt(0.9f, 0f));
        // The space between the particle systems stays empty.
        AssertColor(Color.Black, Pixel(Width / 2 + 20, Height / 2));
    }

    [Fact]
    public void Line_faces_the_camera()
    {
        AddCamera();
        var line = new GameObject("line").Add<LineRenderer>();
        line.SharedMaterial = new(Shader.Find("Unlit/Transparent Colored")) { Color = Color.Yellow };
        line.StartWidth = 0.2f;
        line.EndWidth = 0.2f;
        // The line leads from the left to a point below the middle of the screen, and from there upwards through the middle. This second
        // part also leads away from the camera (z rises), because lines have to be visible in every direction.
        line.SetPositions([new(-1f, -0.5f, 0f), new(0f, -0.5f, 0f), new(0f, 0.5f, 3f)]);
        GameLoop.Step();
        AssertColor(Color.Yellow, PixelAt(-0.5f, -0.5f));
        AssertColor(Color.Yellow, Pixel(Width / 2, Height / 2));
        AssertColor(Color.Black, PixelAt(0.25f, 0f));
        // The third side of the triangle passes to the left of the middle.
        line.Closed = true;
        GameLoop.Step();
        AssertColor(Color.Yellow, PixelAt(-0.5f, 0f));
        line.SetPositions([]);
        GameLoop.Step();
        AssertColor(Color.Black, Pixel(Width / 2, Height / 2));
    }
}
