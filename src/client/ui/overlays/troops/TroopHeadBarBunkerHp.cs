using Trelm.Map;

namespace Trelm.UI;

/// <summary>
/// The hit point bar above a troop in a bunker. It is visible at the nearest zoom level, where other troops show a bar for each soldier.
/// </summary>
public sealed class TroopHeadBarBunkerHp : TroopHeadBarNode
{
    readonly HPBase _hpColor = new();
    UIImage? _sptHp;

    public override void Init(TroopHeadBarRoot inRootData, GameObject? inRoot, string inResId, int inDepth)
    {
        base.Init(inRootData, inRoot, inResId, inDepth);
        _hpColor.InitHpColor();
    }

    public override void Destroy()
    {
        base.Destroy();
        _sptHp = null;
    }

    protected override void Bind(HeadBarDepth inBind) => _sptHp = inBind.Get<UIImage>(1);

    public override bool Show()
    {
        if (!base.Show()) return false;
        UpdateHp();
        return true;
    }

    /// <summary>Shows the bar when the troop is in a bunker and the camera is near, and hides it otherwise.</summary>
    public void UpdateBunker() => Show(CamLayerUtil.CurLayer < CamLayerUtil.Layer2 && m_rootData.troop is { isInfantryBunker: true });
    public void UpdateHp() => _hpColor.Show(_sptHp, m_rootData.iCurHp, m_rootData.iMaxHp);
}
