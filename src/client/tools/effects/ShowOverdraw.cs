using System.Runtime.InteropServices;
using Trelm.Foundation;

namespace Trelm.Tools;

/// <summary>Shows by its brightness how often each pixel is drawn, and counts that in a small picture. The shader that adds the same to every pixel comes with the scene.</summary>
public sealed class ShowOverdraw : Component
{
    public const float kRecommendFillrate = 3f;

    const string ShaderName = "ParticleProfiler/OverDraw";
    const int m_rtWidth = 512, m_rtHeight = 512;

    /// <summary>What one draw adds to green.</summary>
    const float OneDraw = 0.04f;

    /// <summary>The draws that each value of green stands for.</summary>
    static readonly int[] draws = [.. Enumerable.Range(0, 256).Select(static green => DrawPixTimes(0f, green / 255f, 0f))];

    Camera? m_CachedCamera;
    RenderTexture? m_RT;
    Texture2D? m_TexCopyFromRT;

    [NonSerialized] public readonly OverdrawData m_Data = new();

    public Camera? cachedCamera => m_CachedCamera == null ? m_CachedCamera = Camera.Main : m_CachedCamera;

    /// <summary>The sums over all frames since the start.</summary>
    public sealed class OverdrawData
    {
        public int m_FrameCount;
        public long m_pixTotal, m_pixActualTotal;

        /// <summary>How often a pixel is drawn, of those that are.</summary>
        public float m_Fillrate;

        public float GetAveragePixDraw() => m_FrameCount == 0 ? 0f : (float)m_pixTotal / m_FrameCount;
        public float GetAverageActualPixDraw() => m_FrameCount == 0 ? 0f : (float)m_pixActualTotal / m_FrameCount;
        public float GetAverageFillrate() => m_pixTotal == 0 ? 0f : (float)m_pixActualTotal / m_pixTotal;

        internal void Add(int pixTotal, int pixActual)
        {
            m_FrameCount++;
            m_pixTotal += pixTotal;
            m_pixActualTotal += pixActual;
            m_Fillrate = GetAverageFillrate();
        }

        internal void Clear() => (m_FrameCount, m_pixTotal, m_pixActualTotal, m_Fillrate) = (0, 0, 0, 0f);
    }

    public static bool IsEmptyPix(float r, float g, float b) => r == 0f && g == 0f && b == 0f;

    public static int DrawPixTimes(float r, float g, float b) => (int)MathF.Round(g / OneDraw);

    /// <param name="pixTotal">How many pixels are drawn at all.</param>
    /// <param name="pixActual">How often all of them are drawn together.</param>
    public static void GetOverDrawDataThisFrame(Texture2D texture, out int pixTotal, out int pixActual)
    {
        (pixTotal, pixActual) = (0, 0);
        foreach (var pixel in MemoryMarshal.Cast<byte, uint>(texture.Pixels))
        {
            if ((pixel & 0xFFFFFF) == 0) continue;
            pixTotal++;
            pixActual += draws[pixel >> 8 & 0xFF];
        }
    }

    protected override void OnEnabled()
    {
        if (cachedCamera is { } camera)
        {
            if (Shader.Find(ShaderName) is { } shader) camera.Replacement = new(shader);
            else DebugUtil.LogE($"There is no shader '{ShaderName}'.");
        }
        m_RT = RenderTexture.GetTemporary(m_rtWidth, m_rtHeight);
        m_TexCopyFromRT = new(m_rtWidth, m_rtHeight);
        m_Data.Clear();
        App.TargetFrameRate = 30;
    }

    protected override void OnFrame()
    {
        if (cachedCamera is not { } camera) return;
        // the usual background would count as drawn
        var (background, target) = (camera.Background, camera.Target);
        (camera.Background, camera.Target) = (Color.Clear, m_RT);
        camera.Render();
        (camera.Background, camera.Target) = (background, target);
        TextureExtension.CopyToTexture(m_RT!, m_TexCopyFromRT!);
        GetOverDrawDataThisFrame(m_TexCopyFromRT!, out var pixTotal, out var pixActual);
        m_Data.Add(pixTotal, pixActual);
    }

    protected override void OnDisabled()
    {
        DestroyNow(m_TexCopyFromRT);
        RenderTexture.ReleaseTemporary(m_RT);
        if (m_CachedCamera != null) m_CachedCamera.Replacement = null;
    }
}
