namespace Trelm.Engine;

/// <summary>Sends out particles and moves them; a <see cref="ParticleRenderer"/> on the same object shows them.</summary>
public sealed class ParticleSystem : Component
{
    const float Gravity = 9.81f;

    Particle[] particles = [];
    float time, owed;
    bool hasBurst;

    /// <summary>Starts by itself whenever it is enabled.</summary>
    public bool PlayOnEnable = true;

    /// <summary>Starts over after its duration; otherwise it ends there.</summary>
    public bool Loop = true;

    /// <summary>Seconds for which it sends out particles.</summary>
    public float Duration = 5f;
    public float Delay;

    /// <summary>Particles a second.</summary>
    public float EmissionRate = 10f;

    /// <summary>Particles sent out together at each start.</summary>
    public int Burst;
    public int MaxParticles = 1000;

    public ParticleShape Shape = ParticleShape.Cone;

    /// <summary>How far a cone opens, in degrees to each side.</summary>
    public float Angle = 25f;
    public float Radius = 1f;
    public Vector3 BoxSize = Vector3.One;

    public Spread Lifetime = 5f;
    public Spread StartSpeed = 5f;
    public Spread StartSize = 1f;

    /// <summary>Degrees.</summary>
    public Spread StartAngle = 0f;

    /// <summary>Degrees a second.</summary>
    public Spread Spin = 0f;
    public Color StartColor = Color.White;

    /// <summary>Multiplies the start colour; without one it stays.</summary>
    public Gradient? ColorOverLife;

    /// <summary>Multiplies the start size; without one it stays.</summary>
    public Curve? SizeOverLife;

    public float GravityMultiplier;
    public float SimulationSpeed = 1f;
    public ParticleScaling Scaling;

    /// <summary>Particles that are out stay behind when the object moves.</summary>
    public bool InWorld;

    /// <summary>Four numbers that the shader finds in the second texture coordinates of every particle.</summary>
    public Vector4? CustomData;

    public int Count { get; private set; }

    /// <summary>Sends out particles, or has some out.</summary>
    public bool IsAlive => IsPlaying || Count > 0;

    /// <summary>Seconds of its own time since it was started, also while what it sent out lives on.</summary>
    public float Elapsed { get; private set; }

    public bool IsPlaying { get; private set; }
    public bool IsPaused { get; private set; }

    internal ReadOnlySpan<Particle> Particles => particles.AsSpan(0, Count);

    /// <summary>From the space of the particles into the world.</summary>
    internal Matrix Place => InWorld ? Matrix.Identity : Matrix.Place(Transform.Position, Transform.Rotation, Scale);

    internal Vector3 Scale => Scaling == ParticleScaling.Hierarchy ? Transform.WorldScale : Transform.LocalScale;

    /// <summary>Starts, or goes on after a pause.</summary>
    public void Play()
    {
        if (IsPaused)
        {
            IsPaused = false;
            return;
        }
        if (IsPlaying) return;
        IsPlaying = true;
        time = -Delay;
        Elapsed = owed = 0f;
        hasBurst = false;
    }

    /// <summary>Holds everything where it is.</summary>
    public void Pause() => IsPaused = IsAlive;

    /// <summary>Sends out no more; what is out lives on.</summary>
    public void Stop() => IsPlaying = IsPaused = false;

    /// <summary>Takes away what is out.</summary>
    public void Clear() => Count = 0;

    /// <summary>Sends out some particles now.</summary>
    public void Emit(int count)
    {
        count = Math.Min(count, MaxParticles - Count);
        if (Count + count > particles.Length) Array.Resize(ref particles, Math.Min(MaxParticles, Math.Max(Count + count, particles.Length * 2)));
        var place = InWorld ? Matrix.Place(Transform.Position, Transform.Rotation, Scale) : Matrix.Identity;
        for (; count > 0; count--)
        {
            var (position, direction) = Start();
            particles[Count++] = new()
            {
                Position = place.Point(position),
                Velocity = place.Direction(direction) * StartSpeed.Next(),
                Lifetime = Lifetime.Next(),
                Size = StartSize.Next(),
                Angle = StartAngle.Next(),
                Spin = Spin.Next(),
                Color = StartColor,
            };
        }
    }

    protected internal override void OnEnabled()
    {
        if (PlayOnEnable) Play();
    }

    protected internal override void OnDisabled()
    {
        Stop();
        Clear();
    }

    protected internal override void OnFrame()
    {
        if (IsPaused || !IsAlive) return;
        var delta = Clock.Delta * SimulationSpeed;
        Elapsed += delta;
        Move(delta);
        if (IsPlaying) SendOut(delta);
    }

    void SendOut(float delta)
    {
        time += delta;
        if (time < 0f) return;
        if (!hasBurst)
        {
            hasBurst = true;
            Emit(Burst);
        }
        owed += delta * EmissionRate;
        var whole = (int)owed;
        owed -= whole;
        Emit(whole);
        if (time < Duration) return;
        if (Loop)
        {
            time -= Duration;
            hasBurst = false;
        }
        else IsPlaying = false;
    }

    void Move(float delta)
    {
        var fall = new Vector3(0f, -Gravity * GravityMultiplier * delta, 0f);
        // down is down in the world, however the system stands
        if (!InWorld && GravityMultiplier != 0f) fall = Transform.ToLocalDirection(fall);
        var kept = 0;
        for (var i = 0; i < Count; i++)
        {
            var particle = particles[i];
            particle.Age += delta;
            if (particle.Age >= particle.Lifetime) continue;
            particle.Velocity += fall;
            particle.Position += particle.Velocity * delta;
            particle.Angle += particle.Spin * delta;
            particles[kept++] = particle;
        }
        Count = kept;
    }

    (Vector3 Position, Vector3 Direction) Start()
    {
        switch (Shape)
        {
            case ParticleShape.Cone:
                var disc = RandomSource.InUnitCircle();
                var spread = disc * MathF.Tan(Math.Clamp(Angle, 0f, 89f) * Maths.DegToRad);
                return (new(disc * Radius, 0f), new Vector3(spread, 1f).Normalised());
            case ParticleShape.Sphere:
                var outwards = RandomSource.OnUnitSphere();
                return (outwards * Radius * MathF.Cbrt(RandomSource.Value), outwards);
            case ParticleShape.Box:
                return (new Vector3(RandomSource.Value - 0.5f, RandomSource.Value - 0.5f, RandomSource.Value - 0.5f) * BoxSize, Vector3.UnitZ);
            default: return (Vector3.Zero, Vector3.UnitZ);
        }
    }
}
