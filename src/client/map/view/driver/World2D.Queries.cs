namespace Trelm.Map;

// What others ask of the world. Nodes are those of the world, by column and row or by number.
public sealed partial class World2D
{
    /// <summary>The heights in view.</summary>
    [Exposed] public BakeFrustumHmap Bakemap => bakeHeightCommand;

    [Exposed] public Int2 hexWorldGridSize => HexWorld.mapRange;

    /// <summary>From axial coordinates to the ground, and back.</summary>
    [Exposed] public Vector4 hexToWorldM => HexWorld.transform.m0.ToVector();

    /// <inheritdoc cref="hexToWorldM"/>
    [Exposed] public Vector4 hexFromWorldM => HexWorld.transform.m1.ToVector();

    /// <summary>The tag of villages in the war zone.</summary>
    public static int GetAreaTagIndexOfWarZone() => 4;

    [Exposed] public float GetOceanHeight() => mapInst?.mapInfo.oceanHeight ?? 0f;
    [Exposed] public float GetLandHeight() => mapInst?.mapInfo.landHeight ?? 0f;
    [Exposed] public float GetWaveHeight() => mapInst?.mapInfo.waveHeight ?? 0f;
    [Exposed] public float GetWaveSpeed() => mapInst?.mapInfo.waveSpeed ?? 0f;

    /// <summary>The map that has a node, or else the one that is shown.</summary>
    public SectorManagerInstance? GetMapFromNode(int ix, int iy) => mapInst;

    [Exposed] public uint GetNodeIndex(int ix, int iy) => (uint)(ix + iy * HexWorld.mapRange.X);

    [Exposed] public Int2 GetNodeCoord(uint index) => default;

    /// <summary>The node under a point of the ground.</summary>
    [Exposed] public Int2 GetNodeCoord(float x, float z) => default;

    /// <summary>The middle of a node on the ground.</summary>
    [Exposed] public Vector2 GetPosition(uint index) => default;

    /// <inheritdoc cref="GetPosition(uint)"/>
    [Exposed] public Vector2 GetPosition(int ix, int iy) => default;

    [Exposed] public bool IsReachable(uint index) => false;
    [Exposed] public bool IsReachable(int ix, int iy) => false;

    [Exposed] public bool IsForestRemoved(uint index) => false;
    [Exposed] public void RemoveForest(uint index) { }

    /// <param name="restore">Shows it again; otherwise its removal is only forgotten.</param>
    [Exposed] public void RestoreForest(uint index, bool restore) { }

    [Exposed] public void EnabelCityLight(bool enable) => mapCityLight?.SetActive(enable);

    /// <summary>What tracks look like on the ground of the map that is shown.</summary>
    public Material? GetHumanoidFootPrintMat() => null;

    /// <inheritdoc cref="GetHumanoidFootPrintMat"/>
    public Material? GetVehicleFootPrintMat() => null;
}
