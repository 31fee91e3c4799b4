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
}
