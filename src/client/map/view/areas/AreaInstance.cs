using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>The state of a village during the game.</summary>
public sealed class AreaInstance(Area area)
{
    public Area area { get; } = area;

    /// <summary>The territory to which the village belongs, or null.</summary>
    public AreaUnion? union;

    /// <summary>Id of the territory in whose colours the village blinks, or 0 for none.</summary>
    public int unionId;

    /// <summary>Bit field that stores <see cref="isVisible"/> and all other boolean properties of the village.</summary>
    public byte runtimeFlags;

    public bool isVisible { get => Has(0); set => Mark(0, value); }

    /// <summary>True when the village is no longer covered by the fog of war.</summary>
    public bool isFogUnlock { get => Has(1); set => Mark(1, value); }

    /// <summary>True when the village is a base of its territory.</summary>
    public bool isBase { get => Has(2); set => Mark(2, value); }

    /// <summary>True when roads connect the village to a base of its territory.</summary>
    public bool isBaseReachable { get => Has(3); set => Mark(3, value); }

    public bool isBlinking { get => Has(4); set => Mark(4, value); }

    /// <summary>True while the village waits to be added to a territory that is being rebuilt.</summary>
    public bool isExpanding { get => Has(5); set => Mark(5, value); }

    /// <summary>Temporary mark that a territory uses while it updates its borders.</summary>
    public bool isMarked { get => Has(6); set => Mark(6, value); }

    bool Has(int bit) => BitSet.GetBit(runtimeFlags, bit) != 0;
    void Mark(int bit, bool value) => BitSet.SetBit(ref runtimeFlags, bit, value ? 1 : 0);
}
