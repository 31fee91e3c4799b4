using System.Globalization;
using Trelm.Battle;

namespace Trelm.UI;

/// <summary>The countdown above a troop until its next shot or, at the beginning of a battle, until it may open fire.</summary>
public sealed class TroopHeadBarReloading : TroopHeadBarNode
{
    /// <summary>Position of the countdown within the sign, in battle and while the troop is selected.</summary>
    static readonly Vector3 battlePosition = new(0f, 120f, -100f), selectedPosition = new(-40f, 100f, -100f);

    /// <summary>Colour of the countdown at the beginning of a battle.</summary>
    static readonly Color battleEnterColor = new(1f, 0.67f, 0.05f);

    /// <summary>The image whose fill shows the remaining part of the time.</summary>
    UIImage? _sptCD;

    /// <summary>The label with the remaining seconds.</summary>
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
        _sptCD = null;
        _labTime = null;
        _minReloadingTimeUnit = null;
    }

    protected override void Bind(HeadBarDepth inBind)
    {
        _sptCD = inBind.Get<UIImage>(0);
        _labTime = inBind.Get<UILabel>(1);
        shownSeconds = -1;
    }

    /// <summary>Shows the countdown at the position for the current state of the sign.</summary>
    /// <returns>True when this call has created the object of the countdown.</returns>
    public override bool Show()
    {
        if (!base.Show()) return false;
        if (m_rootData.state == TroopHeadBarRoot.E_TroopHeadBarState.select) UpdateSelectedPos();
        else if (m_rootData.state == TroopHeadBarRoot.E_TroopHeadBarState.battle) UpdateBattlePos();
        return true;
    }

    public void UpdateBattlePos() => MoveTo(_sptCD, battlePosition);
    public void UpdateSelectedPos() => MoveTo(_sptCD, selectedPosition);

    /// <summary>Updates the countdown, and hides it when there is nothing to wait for. Called once per frame.</summary>
    public void UpdateReloading()
    {
        if (FindUnit() is not { MainWeapon: { } weapon } unit) return;
        if (!unit.IsHeadBarReloadingActive())
        {
            Hide();
        }
        else if (unit.IsInBattleEnterTime())
        {
            ShowCountdown(unit.CurBattleEnterTime, unit.TotalBattleEnterTime, battleEnterColor);
        }
        else if (weapon.IsKatyushaReloading())
        {
            // IsKatyushaReloading() returns true while a rocket launcher ("Katyusha") reloads. For weapons that reload after each shot, it
            // always returns true. They may be ready to fire, in which case ShowCountdown() hides the countdown.
            // A reloading time of the troop replaces that of the weapon.
            var reloadTime = unit.Troop is { ClipReloadTime: > 0f } troop ? troop.ClipReloadTime : weapon.m_data.clipReloadTime;
            ShowCountdown(reloadTime - unit.fReloadingPastTime, reloadTime, Color.White);
        }
        else
        {
            Hide();
        }
    }

    /// <summary>Shows the remaining time in seconds, and as a part of the total time. Hides the countdown when the time is over.</summary>
    void ShowCountdown(float remainingTime, float totalTime, Color color)
    {
        if (remainingTime <= 0f)
        {
            Hide();
            return;
        }
        Show();
        var seconds = (int)MathF.Ceiling(remainingTime);
        if (_labTime.IsAlive() && shownSeconds != seconds)
        {
            shownSeconds = seconds;
            _labTime.text = seconds.ToString(CultureInfo.InvariantCulture);
        }
        if (!_sptCD.IsAlive()) return;
        _sptCD.fillAmount = remainingTime / totalTime;
        _sptCD.color = color;
    }

    /// <summary>Returns the figure whose times the countdown shows, or null when no figure of the troop is alive.</summary>
    InstancedCombatUnit? FindUnit()
    {
        // Keep the figure that was found earlier, unless it died or left the troop. Figures are
        // reused, so it may belong to another troop by now.
        if (_minReloadingTimeUnit is { IsAlive: true } known && known.Troop == m_rootData.troop) return known;
        _minReloadingTimeUnit = null;
        foreach (var unit in m_rootData.troop?.m_units ?? [])
        {
            if (!unit.IsAlive) continue;
            // TotalBattleEnterTime is the number of seconds that a figure waits before its first shot in a battle.
            var isReadyFirst = _minReloadingTimeUnit is null || unit.TotalBattleEnterTime < _minReloadingTimeUnit.TotalBattleEnterTime;
            if (isReadyFirst) _minReloadingTimeUnit = unit;
        }
        return _minReloadingTimeUnit;
    }
}
