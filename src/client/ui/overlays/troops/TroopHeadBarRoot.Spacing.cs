using Trelm.Map;

namespace Trelm.UI;

// This part of the class moves the sign aside when it would cover the signs of other troops. TroopSignSpacing decides how far.
public sealed partial class TroopHeadBarRoot
{
    /// <summary>
    /// Smallest distance, in world units, that a sign is moved. Smaller moves are skipped, because the
    /// widgets of a sign are rebuilt after each move.
    /// </summary>
    const float SmallestMove = 0.002f;

    /// <summary>
    /// Length in world units of one UI unit, in which the widgets of a troop's sign are laid out. The same applies to every widget that is
    /// scaled like these signs.
    /// </summary>
    internal static float PixelSize
    {
        get
        {
            var root = MapMgr.Instance.UI3DTroopHeadBarRoot;
            return root.IsAlive() ? root.Transform.WorldScale.X * SignScale : 0f;
        }
    }

    /// <summary>The last measured <see cref="Area"/>, or an empty rectangle when it has to be measured again.</summary>
    Rect area;

    /// <summary>The <see cref="Shift"/> as a vector in the world.</summary>
    Vector3 worldShift;

    /// <summary>
    /// Distance to the right and up, in world units, by which the sign is moved to make room for
    /// others. Null when the sign has just appeared.
    /// </summary>
    internal Vector2? Shift { get; private set; }

    internal bool IsShown => _isActive && _root.IsAlive();

    /// <summary>
    /// Decides which of two signs makes room: the sign with the lower rank stays in its place. The selected troop comes first, then the
    /// player's own troops, then those of allies, and then all others.
    /// </summary>
    internal int Rank => state == E_TroopHeadBarState.select ? 0 : iRelation switch { 0 => 1, 2 => 2, _ => 3 };

    /// <summary>Decides between signs of the same rank: the sign with the lower number stays in its place.</summary>
    internal uint Order => troop?.BindedArmy?.uniqueId ?? 0u;

    internal Vector3 Position => _root!.Transform.Position;

    /// <summary>Position of the sign when it does not have to make room for others.</summary>
    internal Vector3 UnshiftedPosition => Position - worldShift;

    /// <summary>Rectangle that the widgets of the sign cover, in UI units and relative to its position.</summary>
    internal Rect Area
    {
        get
        {
            if (area.Width == 0f) Measure();
            return area;
        }
    }

    /// <summary>Updates <see cref="Area"/>, which changes when parts of the sign appear or disappear, or get a longer text.</summary>
    internal void Measure()
    {
        var covered = WidgetBounds.Relative(_root!.Transform, obj!.Transform);
        area = Rect.FromEdges(covered.Min.X, covered.Min.Y, covered.Max.X, covered.Max.Y);
    }

    /// <summary>Moves the sign away from its normal position, to make room for others.</summary>
    /// <param name="shift">Distance to the right and up, in world units.</param>
    /// <param name="right">Direction to the right on the screen.</param>
    /// <param name="up">Direction up on the screen.</param>
    internal void MoveAside(Vector2 shift, Vector3 right, Vector3 up)
    {
        if (Shift is { } previousShift && Vector2.Distance(shift, previousShift) < SmallestMove) return;
        Shift = shift;
        worldShift = right * shift.X + up * shift.Y;
        UpdatePos();
    }
}
