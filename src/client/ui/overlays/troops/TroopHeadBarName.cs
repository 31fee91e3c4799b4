namespace Trelm.UI;

/// <summary>The plate with the name of a troop.</summary>
public sealed class TroopHeadBarName : TroopHeadBarNode
{
    UILabel? _labName;
    UIImage? _imgNameBg;

    // These values may be set before the plate has its widgets. They are applied when the widgets are created.

    string _Name = "";
    Color _NameColor;
    Vector3 _Pos;

    /// <summary>True when the colour was set before the label existed.</summary>
    bool _NameColorDirty;

    /// <summary>Width of the name plate, or 0 before the name was first shown.</summary>
    public int BgWidth => _imgNameBg.IsAlive() ? _imgNameBg.width : 0;

    public override void Init(TroopHeadBarRoot inRootData, GameObject? inRoot, string inResId, int inDepth)
    {
        base.Init(inRootData, inRoot, inResId, inDepth);
        _NameColorDirty = false;
    }

    public override void Destroy()
    {
        base.Destroy();
        _labName = null;
        _imgNameBg = null;
        _Name = "";
        _NameColorDirty = false;
    }

    /// <summary>Finds the widgets, and applies the values that were set before.</summary>
    protected override void Bind(HeadBarDepth inBind)
    {
        _labName = inBind.Get<UILabel>(0);
        _imgNameBg = inBind.Get<UIImage>(1);
        SetName(_Name);
        if (_NameColorDirty) SetColor(_NameColor);
        setPosition(_Pos);
    }

    public void SetName(string inName)
    {
        _Name = inName;
        if (!_labName.IsAlive()) return;
        _labName.text = inName;
        // Update the width of the plate now, because the code that places the rally flag beside the plate reads it right away.
        if (_imgNameBg.IsAlive()) _imgNameBg.UpdateAnchors();
    }

    public void SetColor(Color inColor)
    {
        _NameColor = inColor;
        if (_labName.IsAlive()) _labName.color = inColor;
        else _NameColorDirty = true;
    }

    public void setPosition(Vector3 inPos)
    {
        _Pos = inPos;
        MoveTo(_labName, inPos);
    }
}
