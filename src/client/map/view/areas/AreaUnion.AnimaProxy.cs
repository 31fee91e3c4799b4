using Trelm.Foundation;

namespace Trelm.Map;

public sealed partial class AreaUnion
{
    /// <summary>A village that is joining or leaving: its land fills with the territory's colours, or loses them.</summary>
    public sealed class AnimaProxy : IDisposable
    {
        /// <summary>From its middle outwards.</summary>
        public readonly List<int> nodes = [];

        /// <summary>How late each point of its land changes.</summary>
        public RenderTexture? gradientRT;

        /// <summary>In seconds.</summary>
        public float updateTime;

        /// <summary>The part of the ground that <see cref="gradientRT"/> covers.</summary>
        public Vector2 boundsMin, boundsMax;

        /// <summary>The loop that it draws in place of the plain one.</summary>
        public BorderProxy? border;

        public bool isCollapsing;

        public void Dispose()
        {
            if (gradientRT is not null) RenderTexturePool.Instance.Release(ref gradientRT);
            border?.isAnimating = false;
            border = null;
        }
    }
}
