using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>The fog of war. So far it holds the settings that others write; no fog is drawn yet.</summary>
public sealed class FogOfWarManager : MonoSingletonT<FogOfWarManager>
{
    public bool visible = true;

    /// <summary>Asks once for a refresh without the cross-fade.</summary>
    public bool refreshImmediately;

    /// <summary>How much of the cross-fade passes in a second.</summary>
    public float percentagePerSec = 1f;

    /// <summary>Joins the fog's layers; its detail follows the quality setting.</summary>
    public Material? fowCombineMat;

    /// <summary>Once a frame, with the ground in view.</summary>
    public void UpdateFog(Vector2 min, Vector2 max) { }

    /// <summary>Keeps the fog between two nodes as it is now, for the effect that lifts it. There is nothing to keep yet.</summary>
    public void CopyCurrentFogTexture(Int2 minCoord, Int2 maxCoord) { }
}
