using Trelm.Foundation;

namespace Trelm.UI;

/// <summary>The name and the power of a troop that the player has selected.</summary>
public sealed class TroopHeadBarSelected : TroopHeadBarNode
{
    UIImage? _imgBg;
    UILabel? _labName, _labPower;

    /// <summary>The part of the sign over which an effect of burning plays when the troop is destroyed.</summary>
    Transform? _transRoot;

    public override void Destroy()
    {
        base.Destroy();
        _imgBg = null;
        _labName = null;
        _labPower = null;
        _transRoot = null;
    }

    protected override void Bind(HeadBarDepth inBind)
    {
        _imgBg = inBind.Get<UIImage>(0);
        _labName = inBind.Get<UILabel>(2);
        _labPower = inBind.Get<UILabel>(3);
        _transRoot = inBind.Get<Widget>(4)?.Transform;
    }

    /// <summary>Shows the part. A new object is filled with the name and the power of the troop.</summary>
    /// <returns>True when this call has created the object of the part.</returns>
    public override bool Show()
    {
        if (!base.Show()) return false;
        UpdateName();
        UpdateNameColor();
        UpdatePower();
        return true;
    }

    public void UpdateName()
    {
        if (!_labName.IsAlive()) return;
        _labName.text = m_rootData.sName;
        if (_imgBg.IsAlive()) _imgBg.UpdateAnchors();
    }

    public void UpdateNameColor()
    {
        if (!_labName.IsAlive()) return;
        _labName.color = m_rootData.colName;
        if (_labPower.IsAlive()) _labPower.color = m_rootData.colName;
    }

    public void UpdatePower()
    {
        if (_labPower.IsAlive()) _labPower.text = GameUtil.ConvertNumFormat(m_rootData.iPower);
    }

    public void PlayHeadBarDestroyFX() => PlayBurnEffect("FX_HeadBarSelectBurn", _transRoot);
}
