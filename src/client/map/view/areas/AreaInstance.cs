using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>A village in play.</summary>
public sealed class AreaInstance(Area area)
{
    public Area area { get; } = area;

    /// <summary>The territory that it belongs to.</summary>
    public AreaUnion? union;

    /// <summary>The territory in whose colours it blinks; 0 for none.</summary>
    public int unionId;

    public byte runtimeFlags;

    public bool isVisible { get => Has(0); set => Mark(0, value); }
    public bool isFogUnlock { get => Has(1); set => Mark(1, value); }

    /// <summary>Its territory is ruled from here.</summary>
    public bool isBase { get => Has(2); set => Mark(2, value); }

    /// <summary>Roads lead to a base of its territory.</summary>
    public bool isBaseReachable { get => Has(3); set => Mark(3, value); }
    public bool isBlinking { get => Has(4); set => Mark(4, value); }

    /// <summary>It is about to join the territory that is being made.</summary>
    public bool isExpanding { get => Has(5); set => Mark(5, value); }
    public bool isMarked { get => Has(6); set => Mark(6, value); }

    bool Has(int bit) => BitSet.GetBit(runtimeFlags, bit) != 0;
    void Mark(int bit, bool value) => BitSet.SetBit(ref runtimeFlags, bit, value ? 1 : 0);
}
