using Trelm.Battle;

namespace Trelm.UI;

/// <summary>The flag on the sign of an army that waits for other armies to join it.</summary>
public sealed class TroopHeadBarRally : TroopHeadBarNode
{
    /// <summary>Number of UI units by which the flag overlaps the edge of the name plate.</summary>
    const float Overlap = 12f;

    /// <summary>Position of the flag beside the name plate. Its x depends on the width of the plate.</summary>
    static readonly Vector3 idlePosition = new(0f, 17.7f, -16.6f);

    /// <summary>Positions of the flag while the troop is selected: beside the portrait of its officer, or else beside its badge.</summary>
    static readonly Vector3 positionBesideOfficer = new(-79.5f, 62f, -100f), positionBesideBadge = new(-69f, 61f, -100f);

    UIImage? _sptIcon;

    public override void Destroy()
    {
        base.Destroy();
        _sptIcon = null;
    }

    protected override void Bind(HeadBarDepth inBind) => _sptIcon = inBind.Get<UIImage>(0);

    /// <summary>Shows the flag at the position for the current state of the sign.</summary>
    /// <returns>True when this call has created the object of the flag.</returns>
    public override bool Show()
    {
        if (!base.Show()) return false;
        if (m_rootData.state == TroopHeadBarRoot.E_TroopHeadBarState.select) UpdateSelectedPos();
        else UpdateIdlePos();
        return true;
    }

    /// <summary>Shows the flag while the army waits for others, and hides it otherwise.</summary>
    public void UpdateRally()
    {
        var army = m_rootData.troop?.BindedArmy;
        var isWaiting = army is not null && (army.bitFlag & EObjBitFlag.RallyWait) != 0;
        Show(isWaiting);
    }

    /// <summary>Moves the flag to the left edge of the name plate.</summary>
    public void UpdateIdlePos()
    {
        var leftEdge = m_rootData.GetLabBgWidth() * -0.5f;
        MoveTo(_sptIcon, idlePosition with { X = leftEdge + Overlap });
    }

    /// <summary>Moves the flag to its position for a selected troop, which is beside the banner.</summary>
    public void UpdateSelectedPos()
    {
        var hasOfficer = m_rootData.troop?.IsHaveOfficer() == true;
        MoveTo(_sptIcon, hasOfficer ? positionBesideOfficer : positionBesideBadge);
    }
}
