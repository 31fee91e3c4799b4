using System.Globalization;
using Trelm.Battle;

namespace Trelm.UI;

/// <summary>The countdown above a troop until its next shot or, at the beginning of a battle, until it may open fire.</summary>
public sealed class TroopHeadBarReloading : TroopHeadBarNode
{
    static readonly Vector3 battlePlace = new(0f, 120f, -100f), selectedPlace = new(-40f, 100f, -100f);
    static readonly Color enterColor = new(1f, 0.67f, 0.05f);

    UIImage? _sptCD;
    UILabel? _labTime;

    /// <summary>The figure that may open fire first. The countdown shows the times of this figure.</summary>
    InstancedCombatUnit? _minReloadingTimeUnit;

    /// <summary>Number of seconds that the label shows, or -1 when the label is new.</summary>
    int shownSeconds;

    public override void Init(TroopHeadBarRoot inRootData, GameObject? inRoot, string inResId, int inDepth)
    {
        base.Init(inRootData, inRoot, inResId, inDepth);
        _minReloadingTimeUnit = null;
    }

    public override void Destroy()
    {
        base.Destroy();
        (_sptCD, _labTime, _minReloadingTimeUnit) = (null, null, null);
    }

    protected override void Bind(HeadBarDepth inBind)
    {
        _sptCD = inBind.Get<UIImage>(0);
        _labTime = inBind.Get<UILabel>(1);
        shownSeconds = -1;
    }

    public override bool Show()
    {
        if (!base.Show()) return false;
        if (m_rootData.state == TroopHeadBarRoot.E_TroopHeadBarState.select) UpdateSelectedPos();
        else if (m_rootData.state == TroopHeadBarRoot.E_TroopHeadBarState.battle) UpdateBattlePos();
        return true;
    }

    public void UpdateBattlePos() => MoveTo(_sptCD, battlePlace);
    public void UpdateSelectedPos() => MoveTo(_sptCD, selectedPlace);

    public void UpdateReloading()
    {
        if (FindUnit() is not { MainWeapon: { } weapon } unit) return;
        if (!unit.IsHeadBarReloadingActive()) Hide();
        else if (unit.IsInBattleEnterTime()) Show(unit.CurBattleEnterTime, unit.TotalBattleEnterTime, enterColor);
        else if (!weapon.IsKatyushaReloading()) Hide();
        else
        {
            var time = unit.Troop is { ClipReloadTime: > 0f } troop ? troop.ClipReloadTime : weapon.m_data.clipReloadTime;
            Show(time - unit.fReloadingPastTime, time, Color.White);
        }
    }

    void Show(float left, float whole, Color color)
    {
        if (left <= 0f)
        {
            Hide();
            return;
        }
        Show();
        var seconds = (int)MathF.Ceiling(left);
        if (_labTime.IsAlive() && shownSeconds != seconds) _labTime.text = (shownSeconds = seconds).ToString(CultureInfo.InvariantCulture);
        if (!_sptCD.IsAlive()) return;
        _sptCD.fillAmount = left / whole;
        _sptCD.color = color;
    }

    InstancedCombatUnit? FindUnit()
    {
        // Keep the figure that was found earlier, unless it died or left the troop. Figures are
        // reused, so it may belong to another troop by now.
        if (_minReloadingTimeUnit is { IsAlive: true } known && known.Troop == m_rootData.troop) return known;
        _minReloadingTimeUnit = null;
        foreach (var unit in m_rootData.troop?.m_units ?? [])
            if (unit.IsAlive && (_minReloadingTimeUnit is null || unit.TotalBattleEnterTime < _minReloadingTimeUnit.TotalBattleEnterTime)) _minReloadingTimeUnit = unit;
        return _minReloadingTimeUnit;
    }
}
