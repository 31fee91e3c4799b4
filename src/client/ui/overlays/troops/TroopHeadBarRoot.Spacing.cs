using Trelm.Map;

namespace Trelm.UI;

// Where the sign stands among its neighbours.
public sealed partial class TroopHeadBarRoot
{
    /// <summary>World units that are not worth a move: whoever moves is drawn anew.</summary>
    const float LeastMove = 0.002f;

    /// <summary>How large a pixel of the signs is in the world, and of all that keeps their size.</summary>
    internal static float PixelSize => MapMgr.Instance.UI3DTroopHeadBarRoot is { } root && root.IsAlive() ? root.Transform.WorldScale.X * SizeInView : 0f;

    Rect room;
    Vector3 aside;

    /// <summary>How far it stands from its place, to the right and up; null where it has just appeared.</summary>
    internal Vector2? Shift { get; private set; }

    internal bool IsShown => _isActive && _root.IsAlive();

    /// <summary>Who has a lower one stays where he is.</summary>
    internal int Rank => state == E_TroopHeadBarState.select ? 0 : iRelation switch { 0 => 1, 2 => 2, _ => 3 };

    /// <summary>Settles who of the same rank stays.</summary>
    internal uint Order => troop?.BindedArmy?.uniqueId ?? 0u;

    internal Vector3 Position => _root!.Transform.Position;

    /// <summary>Where it would stand alone.</summary>
    internal Vector3 Place => Position - aside;

    /// <summary>What its widgets cover, in its pixels around its place.</summary>
    internal Rect Room
    {
        get
        {
            if (room.Width == 0f) Measure();
            return room;
        }
    }

    /// <summary>Its parts come, go and grow with their texts.</summary>
    internal void Measure()
    {
        var covered = WidgetBounds.Relative(_root!.Transform, obj!.Transform);
        room = Rect.FromEdges(covered.Min.X, covered.Min.Y, covered.Max.X, covered.Max.Y);
    }

    internal void MoveAside(Vector2 shift, Vector3 right, Vector3 up)
    {
        if (Shift is { } before && Vector2.Distance(shift, before) < LeastMove) return;
        Shift = shift;
        aside = right * shift.X + up * shift.Y;
        UpdatePos();
    }
}
