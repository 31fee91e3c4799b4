namespace Trelm.Battle;

/// <summary>What a piece of equipment does for its army.</summary>
public sealed class EquipDataProxy
{
    /// <summary>-1 where it does not change the speed.</summary>
    public float normalSpeed = -1f;
}
