namespace Trelm.Battle;

/// <summary>The effects of a piece of equipment on its army.</summary>
public sealed class EquipDataProxy
{
    /// <summary>Speed of the army with this equipment, or -1 when the equipment does not change it.</summary>
    public float normalSpeed = -1f;
}
