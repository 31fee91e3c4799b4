namespace Trelm.Engine;

/// <summary>Emits particles and moves them. A <see cref="ParticleRenderer"/> on the same object draws them.</summary>
public sealed class ParticleSystem : Component
{
    /// <summary>Acceleration of falling particles in units per second squared, for a <see cref="GravityMultiplier"/> of 1.</summary>
    const float Gravity = 9.81f;

    Particle[] particles = [];

    /// <summary>Seconds since the start of the current cycle, or a negative number during the initial <see cref="Delay"/>.</summary>
    float cycleTime;

    /// <summary>
    /// The fraction of a particle that remains when <see cref="EmissionRate"/> asks for 2.4 particles in a frame, for example.
    /// </summary>
    float pendingCount;

    /// <summary>True when the burst of the current cycle was already emitted.</summary>
    bool hasBurst;

    /// <summary>True to start whenever the component is enabled.</summary>
    public bool PlayOnEnable = true;

    /// <summary>True to start again after <see cref="Duration"/>; false to stop emitting particles then.</summary>
    public bool Loop = true;

    /// <summary>Length of one cycle in seconds, during which particles are emitted.</summary>
    public float Duration = 5f;

    /// <summary>Seconds between <see cref="Play"/> and the first particle.</summary>
    public float Delay;

    /// <summary>Particles emitted per second.</summary>
    public float EmissionRate = 10f;

    /// <summary>Number of particles that are emitted at once at the start of each cycle.</summary>
    public int Burst;

    /// <summary>The largest number of particles that can exist at the same time. Further ones are not emitted.</summary>
    public int MaxParticles = 1000;

    public ParticleShape Shape = ParticleShape.Cone;

    /// <summary>Angle between the axis of the cone and its side, in degrees.</summary>
    public float Angle = 25f;

    /// <summary>Radius of the sphere, or of the disc at the tip of the cone, in which particles start.</summary>
    public float Radius = 1f;
    public Vector3 BoxSize = Vector3.One;

    /// <summary>Seconds until a particle disappears.</summary>
    public Spread Lifetime = 5f;
    public Spread StartSpeed = 5f;
    public Spread StartSize = 1f;

    /// <summary>Initial rotation in degrees.</summary>
    public Spread StartAngle = 0f;

    /// <summary>Rotation speed in degrees per second.</summary>
    public Spread Spin = 0f;
    public Color StartColor = Color.White;

    /// <summary>Multiplies the start colour, depending on the particle's age. Null for a constant colour.</summary>
    public Gradient? ColorOverLife;

    /// <summary>Multiplies the start size, depending on the particle's age. Null for a constant size.</summary>
    public Curve? SizeOverLife;

    /// <summary>0 for weightless particles, 1 for normal gravity.</summary>
    public float GravityMultiplier;
    public float SimulationSpeed = 1f;
    public ParticleScaling Scaling;

    /// <summary>
    /// True when particles move in world space, so that the object leaves them behind. Otherwise they move with the object.
    /// </summary>
    public bool InWorld;

    /// <summary>Four values that the shader receives as the second texture coordinates (uv1) of every particle, or null.</summary>
    public Vector4? CustomData;

    /// <summary>Number of particles that exist now.</summary>
    public int Count { get; private set; }

    /// <summary>True while particles are being emitted or emitted ones still exist.</summary>
    public bool IsAlive => IsPlaying || Count > 0;

    /// <summary>
    /// Seconds since the start, multiplied by <see cref="SimulationSpeed"/>. The time goes on until the last particle has disappeared.
    /// </summary>
    public float Elapsed { get; private set; }

    public bool IsPlaying { get; private set; }
    public bool IsPaused { get; private set; }

    internal ReadOnlySpan<Particle> Particles => particles.AsSpan(0, Count);

    /// <summary>Converts from the space of the particles to world space.</summary>
    internal Matrix Place => InWorld ? Matrix.Identity : Matrix.Place(Transform.Position, Transform.Rotation, Scale);

    /// <summary>The scale of all particles, as chosen with <see cref="Scaling"/>.</summary>
    internal Vector3 Scale => Scaling == ParticleScaling.Hierarchy ? Transform.WorldScale : Transform.LocalScale;

    /// <summary>Starts to emit particles, or continues after a pause.</summary>
    public void Play()
    {
        if (IsPaused)
        {
            IsPaused = false;
            return;
        }
        if (IsPlaying) return;
        IsPlaying = true;
        // The time is negative until the delay is over.
        cycleTime = -Delay;
        Elapsed = pendingCount = 0f;
        hasBurst = false;
    }

    /// <summary>Stops all particles where they are, and emits no new ones, until <see cref="Play"/> is called.</summary>
    public void Pause() => IsPaused = IsAlive;

    /// <summary>Stops emitting particles. Existing ones live on until the end of their lifetime.</summary>
    public void Stop() => IsPlaying = IsPaused = false;

    /// <summary>Removes all particles.</summary>
    public void Clear() => Count = 0;

    /// <summary>Emits some particles now, as far as <see cref="MaxParticles"/> allows it.</summary>
    public void Emit(int count)
    {
        count = Math.Min(count, MaxParticles - Count);
        var neededLength = Count + count;
        if (neededLength > particles.Length)
            Array.Resize(ref particles, Math.Min(MaxParticles, Math.Max(neededLength, particles.Length * 2)));
        // New particles start at the object. Those that move in the world are stored with their position there, so convert it.
        var place = InWorld ? Matrix.Place(Transform.Position, Transform.Rotation, Scale) : Matrix.Identity;
        for (; count > 0; count--)
        {
            var (position, direction) = PickStart();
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
        if (IsPlaying) EmitDue(delta);
    }

    /// <summary>Emits the particles that are due after <paramref name="delta"/> more seconds, and starts or ends cycles.</summary>
    void EmitDue(float delta)
    {
        cycleTime += delta;
        // The time is negative during the delay before the first cycle.
        if (cycleTime < 0f) return;
        if (!hasBurst)
        {
            hasBurst = true;
            Emit(Burst);
        }
        // Only whole particles can be emitted. The fraction that remains counts in the next frame.
        pendingCount += delta * EmissionRate;
        var wholeCount = (int)pendingCount;
        pendingCount -= wholeCount;
        Emit(wholeCount);

        if (cycleTime < Duration) return;
        if (Loop)
        {
            cycleTime -= Duration;
            hasBurst = false;
        }
        else IsPlaying = false;
    }

    /// <summary>Moves all particles and removes those at the end of their lifetime.</summary>
    void Move(float delta)
    {
        var velocityChange = new Vector3(0f, -Gravity * GravityMultiplier * delta, 0f);
        // Gravity points down in world space, so convert it when the particles move in the space of the object.
        if (!InWorld && GravityMultiplier != 0f) velocityChange = Transform.ToLocalDirection(velocityChange);
        var keptCount = 0;
        for (var i = 0; i < Count; i++)
        {
            var particle = particles[i];
            particle.Age += delta;
            if (particle.Age >= particle.Lifetime) continue;
            particle.Velocity += velocityChange;
            particle.Position += particle.Velocity * delta;
            particle.Angle += particle.Spin * delta;
            particles[keptCount++] = particle;
        }
        Count = keptCount;
    }

    /// <summary>Returns a random position and direction for a new particle, depending on the shape.</summary>
    (Vector3 Position, Vector3 Direction) PickStart()
    {
        switch (Shape)
        {
            case ParticleShape.Cone:
                var disc = RandomSource.InUnitCircle();
                // Particles from the middle of the disc move straight forward, those from the edge along the side of the cone.
                var spread = disc * MathF.Tan(Math.Clamp(Angle, 0f, 89f) * Maths.DegToRad);
                return (new(disc * Radius, 0f), new Vector3(spread, 1f).Normalised());
            case ParticleShape.Sphere:
                var outwards = RandomSource.OnUnitSphere();
                // The cube root distributes the particles evenly over the volume.
                return (outwards * Radius * MathF.Cbrt(RandomSource.Value), outwards);
            case ParticleShape.Box:
                var inUnitBox = new Vector3(RandomSource.Value - 0.5f, RandomSource.Value - 0.5f, RandomSource.Value - 0.5f);
                return (inUnitBox * BoxSize, Vector3.UnitZ);
            default:
                return (Vector3.Zero, Vector3.UnitZ);
        }
    }
}
