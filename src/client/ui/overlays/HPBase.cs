using Trelm.Battle;

namespace Trelm.UI;

/// <summary>
/// Sets the length and the colour of a hit point bar. Both depend on the share of hit points that is left. The colour is set only when it
/// changes.
/// </summary>
public class HPBase
{
    /// <summary>The colour that was set last, or none.</summary>
    BattleConst.E_HeadBarColor _headBarColorState;

    /// <summary>Forgets the last colour, so that the next call of <see cref="SetHpColor"/> sets the colour in any case.</summary>
    public void InitHpColor() => _headBarColorState = BattleConst.E_HeadBarColor.none;

    /// <summary>Sets the length and colour of a bar. With a maximum of 0 hit points, the bar stays as it is.</summary>
    public void Show(UIImage? bar, int curHp, int maxHp)
    {
        if (maxHp == 0 || !bar.IsAlive()) return;
        var share = (float)curHp / maxHp;
        bar.fillAmount = share;
        SetHpColor(share, bar);
    }

    /// <summary>Sets the colour of a bar for the share of hit points that is left, from 0 to 1.</summary>
    public void SetHpColor(float inCurPercent, UIImage inSptHp)
    {
        var state = BattleConst.E_HeadBarColor.agony;
        if (inCurPercent > BattleConst.FHeadBarWell) state = BattleConst.E_HeadBarColor.well;
        else if (inCurPercent > BattleConst.FHeadBarInjury) state = BattleConst.E_HeadBarColor.injury;
        if (state == _headBarColorState) return;
        _headBarColorState = state;
        inSptHp.color = state switch
        {
            BattleConst.E_HeadBarColor.well => BattleConst.ColHeadBarWell,
            BattleConst.E_HeadBarColor.injury => BattleConst.ColHeadBarInjury,
            _ => BattleConst.ColHeadBarAgony,
        };
    }
}
