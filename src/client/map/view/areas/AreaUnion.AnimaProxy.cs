using Trelm.Foundation;

namespace Trelm.Map;

public sealed partial class AreaUnion
{
    /// <summary>
    /// The animation of a village that joins or leaves a territory. The land of the village gradually takes on the colours of the
    /// territory, or loses them.
    /// </summary>
    public sealed class AnimaProxy : IDisposable
    {
        /// <summary>The nodes of the village, from its centre outwards.</summary>
        public readonly List<int> nodes = [];

        /// <summary>Texture with the time at which each point of the land changes. Brighter points change later.</summary>
        public RenderTexture? gradientRT;

        /// <summary>Seconds since the animation began.</summary>
        public float updateTime;

        /// <summary>Part of the ground that <see cref="gradientRT"/> covers.</summary>
        public Vector2 boundsMin, boundsMax;

        /// <summary>The border loop that the animation draws. The territory does not draw this loop itself in the meantime.</summary>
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
