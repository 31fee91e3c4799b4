using Trelm.Battle;

namespace Trelm.Tools;

/// <summary>
/// Measures what a visual effect costs to draw. Add this component to the root object of the effect: it lists the effect's parts, and
/// records the numbers of draw calls, triangles and particles over the first seconds.
/// </summary>
public sealed class ParticleProfiler : Component
{
    /// <summary>Recording ends after this many seconds.</summary>
    public const float kMaxSimulatedTime = 5f;

    // Recommended upper limits for a single effect. The client does not check them; they are for tools that show the measured values.

    /// <summary>Limit for the texture memory. It is not used at present, because the engine does not measure this memory.</summary>
    public const float kRecommendedTextureMemorySize = 1f;

    /// <summary>Limit for the fill rate: how often a pixel is drawn on average, as <see cref="ShowOverdraw"/> measures it.</summary>
    public const float kRecommendFillrate = 4f;

    public const int kRecommendTextureCount = 5, kRecommendMaterialCount = 3, kRecommendMeshCount = 3;
    public const int kRecommendParticleCompCount = 8, kRecommendDrawCallCount = 10, kRecommendParticleCount = 50;

    /// <summary>Seconds between two recorded values.</summary>
    const float SampleInterval = 0.3f;

    /// <summary>
    /// Recording ends when <see cref="elapsedTime"/> exceeds this number of seconds. It is a little less than
    /// <see cref="kMaxSimulatedTime"/>, which the elapsed time can reach but not exceed.
    /// </summary>
    const float RecordingEnd = kMaxSimulatedTime - 0.01f;

    /// <summary>Seconds since the last recorded value.</summary>
    float m_IntervalSampleTime;

    [NonSerialized] public readonly ProfilerData m_Data = new();

    /// <summary>Seconds since the recording began.</summary>
    public float elapsedTime { get; private set; }

    /// <summary>True when the recording is finished, because the time is up or the effect has ended.</summary>
    public bool isSimulatedDone { get; private set; }

    /// <summary>
    /// The parts of the effect, and its current and highest numbers of draw calls, triangles and particles. The profiler does not count
    /// these itself: the code that displays the effect has to set the current numbers in every frame.
    /// </summary>
    public sealed class ProfilerData
    {
        public List<ParticleSystem> allParticles = [];
        public List<FX_Component> allFXComponents = [];
        public List<Texture> allTextures = [];
        public List<Material> allMaterials = [];
        public List<Mesh> allMeshes = [];
        public int componentCount, materialCount;
        public long textureMemory, textureMemoryOnAndroid, textureMemoryOnIPhone;
        public int maxDrawCall, maxTriangles, maxParticleCount;
        public Curve DrawCallCurve = new(), TriangleCountCurve = new(), ParticleCountCurve = new();

        int m_CurDrawCall, m_CurTriangles, m_CurParticleCount;

        public int curDrawCall
        {
            get => m_CurDrawCall;
            set
            {
                m_CurDrawCall = value;
                maxDrawCall = Math.Max(maxDrawCall, value);
            }
        }

        public int curTriangles
        {
            get => m_CurTriangles;
            set
            {
                m_CurTriangles = value;
                maxTriangles = Math.Max(maxTriangles, value);
            }
        }

        public int curParticleCount
        {
            get => m_CurParticleCount;
            set
            {
                m_CurParticleCount = value;
                maxParticleCount = Math.Max(maxParticleCount, value);
            }
        }
    }

    /// <summary>Lists the parts of the effect and starts a new recording.</summary>
    protected override void OnEnabled()
    {
        m_Data.allParticles = Object.GetAllBelow<ParticleSystem>(includeInactive: true);
        m_Data.allFXComponents = Object.GetAllBelow<FX_Component>(includeInactive: true);
        m_Data.allMeshes = Profiler.Utility.GetAllMeshes(Object);
        m_Data.allMaterials = Profiler.Utility.GetAllMaterials(Object);
        m_Data.allTextures = Profiler.Utility.GetAllTextures(Object);
        m_Data.componentCount = m_Data.allParticles.Count + m_Data.allFXComponents.Count;
        m_Data.materialCount = m_Data.allMaterials.Count;
        m_Data.textureMemory = Profiler.Utility.GetRuntimeMemorySizeLong(m_Data.allTextures);
        m_Data.textureMemoryOnAndroid = Profiler.Utility.GetRuntimeMemorySizeLongOnAndroid(m_Data.allTextures);
        m_Data.textureMemoryOnIPhone = Profiler.Utility.GetRuntimeMemorySizeLongOnIPhone(m_Data.allTextures);
        m_Data.curDrawCall = 0;
        m_Data.curTriangles = 0;
        m_Data.curParticleCount = 0;
        m_Data.DrawCallCurve = new();
        m_Data.TriangleCountCurve = new();
        m_Data.ParticleCountCurve = new();
        m_IntervalSampleTime = 0f;
        elapsedTime = 0f;
        isSimulatedDone = false;
    }

    /// <summary>Records the current numbers in regular intervals until the recording is finished.</summary>
    protected override void OnFrame()
    {
        if (!App.IsPlaying) return;
        // RecordingEnd is a little less than kMaxSimulatedTime, so the limited time still exceeds it.
        elapsedTime = MathF.Min(kMaxSimulatedTime, elapsedTime + Clock.Delta);
        var isTimeUp = elapsedTime > RecordingEnd;
        isSimulatedDone = isTimeUp || !Profiler.Utility.IsAlive(m_Data.allParticles, elapsedTime);
        m_IntervalSampleTime += Clock.Delta;
        if (m_IntervalSampleTime <= SampleInterval || isSimulatedDone) return;
        m_IntervalSampleTime = 0f;
        m_Data.DrawCallCurve.Add(new(elapsedTime, m_Data.curDrawCall));
        m_Data.TriangleCountCurve.Add(new(elapsedTime, m_Data.curTriangles));
        m_Data.ParticleCountCurve.Add(new(elapsedTime, m_Data.curParticleCount));
    }
}
