using Trelm.Content;
using Trelm.Map;

namespace Trelm.UI;

/// <summary>
/// Base of the parts of a troop's sign. The object of a part is created when the part is first shown. A hidden
/// part keeps its object and is still updated.
/// </summary>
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
        m_rootData = inRootData;
        _goParent = inRoot;
        _sResId = inResId;
        _depth = inDepth;
        _goObj = null;
        isActive = false;
    }

    /// <summary>Returns the part's object to its pool.</summary>
    public virtual void Destroy()
    {
        ResourcesUtil.DespawnFromResId(_sResId, _goObj, moveOutOfCamera: false, reparent: true);
        _goObj = null;
        _depthScript = null;
        isActive = false;
    }

    /// <summary>Finds the widgets of an object that was just created.</summary>
    protected virtual void Bind(HeadBarDepth inBind) { }

    /// <summary>Shows the part. Returns true when this call has created the object, so that its widgets still have to be filled.</summary>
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

    /// <summary>Plays an effect that lets a part of the sign burn up. The effect ends by itself.</summary>
    protected void PlayBurn(string resId, Transform? place)
    {
        if (!isActive || !place.IsAlive()) return;
        if (UI3DPanelMgr.PlaceIn(MapMgr.Instance.UI3DCommonRoot) is not { } parent) return;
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
