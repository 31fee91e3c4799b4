using System.Runtime.InteropServices;
using Trelm.Foundation;

namespace Trelm.Tools;

/// <summary>
/// Shows how often each pixel is drawn: the more often, the brighter it is. In each frame the scene is also rendered to a small texture, in
/// which the draws are counted. The scene has to provide the shader, which adds the same small value to a pixel with every draw.
/// </summary>
public sealed class ShowOverdraw : Component
{
    /// <summary>Recommended upper limit for the average number of draws per pixel (<see cref="OverdrawData.m_Fillrate"/>).</summary>
    public const float kRecommendFillrate = 3f;

    const string ShaderName = "ParticleProfiler/OverDraw";
    const int m_rtWidth = 512, m_rtHeight = 512;

    /// <summary>The value that each draw adds to the green channel of a pixel.</summary>
    const float OneDraw = 0.04f;

    /// <summary>
    /// Tells how often a pixel was drawn, by the value of its green channel from 0 to 255. This works because each draw makes the pixel a
    /// little greener (see <see cref="OneDraw"/>).
    /// </summary>
    static readonly int[] drawCounts = [.. Enumerable.Range(0, 256).Select(static green => DrawPixTimes(0f, green / 255f, 0f))];

    Camera? m_CachedCamera;
    RenderTexture? m_RT;
    Texture2D? m_TexCopyFromRT;

    [NonSerialized] public readonly OverdrawData m_Data = new();

    public Camera? cachedCamera
    {
        get
        {
            if (m_CachedCamera == null) m_CachedCamera = Camera.Main;
            return m_CachedCamera;
        }
    }

    /// <summary>Pixel counts, summed over all frames since the component was enabled.</summary>
    public sealed class OverdrawData
    {
        public int m_FrameCount;

        /// <summary>Number of pixels that were drawn at least once.</summary>
        public long m_pixTotal;

        /// <summary>Number of draws, summed over all pixels.</summary>
        public long m_pixActualTotal;

        /// <summary>Average number of draws per pixel. Pixels that were not drawn at all do not count.</summary>
        public float m_Fillrate;

        /// <summary>Returns the average number of drawn pixels per frame.</summary>
        public float GetAveragePixDraw() => m_FrameCount == 0 ? 0f : (float)m_pixTotal / m_FrameCount;

        /// <summary>Returns the average number of draws per frame, summed over all pixels.</summary>
        public float GetAverageActualPixDraw() => m_FrameCount == 0 ? 0f : (float)m_pixActualTotal / m_FrameCount;

        /// <summary>Returns the average number of draws per drawn pixel.</summary>
        public float GetAverageFillrate() => m_pixTotal == 0 ? 0f : (float)m_pixActualTotal / m_pixTotal;

        internal void Add(int pixTotal, int pixActual)
        {
            m_FrameCount++;
            m_pixTotal += pixTotal;
            m_pixActualTotal += pixActual;
            m_Fillrate = GetAverageFillrate();
        }

        internal void Clear()
        {
            m_FrameCount = 0;
            m_pixTotal = 0;
            m_pixActualTotal = 0;
            m_Fillrate = 0f;
        }
    }

    public static bool IsEmptyPix(float r, float g, float b) => r == 0f && g == 0f && b == 0f;

    /// <summary>Returns how often a pixel was drawn. Only its green channel counts the draws.</summary>
    public static int DrawPixTimes(float r, float g, float b) => (int)MathF.Round(g / OneDraw);

    /// <summary>
    /// Counts the draws in a picture of the scene. It must have been drawn with the shader <see cref="ShaderName"/>, which makes a pixel a
    /// little greener with each draw. So the green channel tells how often the pixel was drawn.
    /// </summary>
    /// <param name="pixTotal">Number of pixels that were drawn at least once.</param>
    /// <param name="pixActual">Number of draws, summed over all pixels.</param>
    public static void GetOverDrawDataThisFrame(Texture2D texture, out int pixTotal, out int pixActual)
    {
        pixTotal = 0;
        pixActual = 0;
        foreach (var pixel in MemoryMarshal.Cast<byte, uint>(texture.Pixels))
        {
            var isBlack = (pixel & 0xFFFFFF) == 0;
            if (isBlack) continue;
            // Each pixel has its channels in the order red, green, blue and alpha, starting with the lowest byte.
            var green = pixel >> 8 & 0xFF;
            pixTotal++;
            pixActual += drawCounts[green];
        }
    }

    /// <summary>Makes the main camera use the shader that counts the draws of each pixel, and starts a new count.</summary>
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
        // OnFrame() renders the scene a second time in each frame. The lower frame rate leaves time for this.
        App.TargetFrameRate = 30;
    }

    /// <summary>
    /// Renders the scene to a small texture, and counts how often each of its pixels was drawn. The camera uses the shader that
    /// <see cref="OnEnabled"/> has set, which makes a pixel a little greener with each draw.
    /// </summary>
    protected override void OnFrame()
    {
        if (cachedCamera is not { } camera) return;
        // Use a black background for the count, because pixels in the camera's usual background colour would count as drawn.
        var background = camera.Background;
        var target = camera.Target;
        camera.Background = Color.Clear;
        camera.Target = m_RT;
        camera.Render();
        camera.Background = background;
        camera.Target = target;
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
