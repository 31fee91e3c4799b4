using Trelm.Content;
using Trelm.Map;

namespace Trelm.UI;

/// <summary>A part of a troop's sign that comes when it is first shown. It keeps its object while it is hidden, and is kept current meanwhile.</summary>
public abstract class TroopHeadBarNode
{
    protected TroopHeadBarRoot m_rootData = null!;

    GameObject? _goObj, _goParent;
    HeadBarDepth? _depthScript;
    string _sResId = "";
    int _depth;

    public bool isActive { get; private set; }

    public virtual void Init(TroopHeadBarRoot inRootData, GameObject? inRoot, string inResId, int inDepth)
    {
        (m_rootData, _goParent, _sResId, _depth) = (inRootData, inRoot, inResId, inDepth);
        (_goObj, isActive) = (null, false);
    }

    /// <summary>Gives its object back.</summary>
    public virtual void Destroy()
    {
        ResourcesUtil.DespawnFromResId(_sResId, _goObj, moveOutOfCamera: false, reparent: true);
        (_goObj, _depthScript, isActive) = (null, null, false);
    }

    /// <summary>Finds the widgets of a new object.</summary>
    protected virtual void Bind(HeadBarDepth inBind) { }

    /// <summary>True where this has made the object: only then its widgets have to be filled.</summary>
    public virtual bool Show()
    {
        if (isActive) return false;
        isActive = true;
        if (_goObj.IsAlive())
        {
            _goObj.SetActive(true);
            return false;
        }
        Create();
        return true;
    }

    public void Hide()
    {
        if (!isActive) return;
        isActive = false;
        if (_goObj.IsAlive()) _goObj.SetActive(false);
    }

    protected void Show(bool isWanted)
    {
        if (isWanted) Show();
        else Hide();
    }

    public void UpdateDepth(int newDepth)
    {
        _depth = newDepth;
        if (_depthScript.IsAlive()) _depthScript.UpdateDepth(newDepth);
    }

    /// <summary>Lets something burn up where it is now; the effect ends by itself.</summary>
    protected void PlayBurn(string resId, Transform? place)
    {
        if (!isActive || !place.IsAlive() || UI3DPanelMgr.PlaceIn(MapMgr.Instance.UI3DCommonRoot) is not { } parent) return;
        var scale = place.WorldScale;
        if (MapMgr.Instance.UI3DRoot is { } root && root.IsAlive()) scale /= root.LocalScale;
        ResourcesUtil.SpawnFromResId(resId, parent, place.Position, place.Rotation, scale);
    }

    protected static void MoveTo(Widget? widget, Vector3 place)
    {
        if (widget.IsAlive()) widget.Transform.LocalPosition = place;
    }

    void Create()
    {
        _goObj = ResourcesUtil.SpawnFromResId(_sResId, _goParent.IsAlive() ? _goParent.Transform : null);
        if (!_goObj.IsAlive()) return;
        _goObj.SetActive(true);
        _depthScript = _goObj.Get<HeadBarDepth>();
        if (!_depthScript.IsAlive()) return;
        _depthScript.UpdateDepth(_depth);
        Bind(_depthScript);
    }
}
