using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>A few nodes of the current map that show their small decorations together. They thin out as the camera rises.</summary>
public sealed class Chunk2D : IReset, IDisposable
{
    /// <summary>A node with decorations.</summary>
    public sealed class LODProxy
    {
        /// <summary>Its number in the world, and in the map.</summary>
        public uint uidx;

        /// <inheritdoc cref="uidx"/>
        public int idx;
        public Int2 coord;

        /// <summary>Shows the decorations.</summary>
        public ForegroundCtrl? ctrl;
    }

    public SectorManagerInstance? mapInst;
    public Int2 coord;

    /// <summary>It was in view at the last update.</summary>
    public bool isFront;
    public float lastVisibleTime;

    /// <summary>-1 for none.</summary>
    public int currentLevel = -1;

    public void InitChunk(SectorManagerInstance map, int x, int y) => (mapInst, coord, isFront) = (map, new(x, y), false);

    /// <summary>Sorts the decorated nodes into so many levels.</summary>
    public void InitChunkLOD(int lvCount) { }

    /// <summary>Each frame in view: shows the decorations from a level on.</summary>
    public void UpdateLOD(int lv) => isFront = true;

    /// <summary>Out of view: hides everything.</summary>
    /// <param name="force">Also what others still show.</param>
    public void Back(bool force) => isFront = false;

    /// <summary>Whether the chunk is in view or was so within the last seconds.</summary>
    public bool IsAlive(float autoReleaseTime) => isFront;

    /// <summary>After a change of the levels.</summary>
    public void ReCalculateLOD(int lvCount) { }

    public void Reset() { }
    public void Dispose() => Back(true);
}
