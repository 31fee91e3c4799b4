using Trelm.Content;
using Trelm.Map;

namespace Trelm.UI;

/// <summary>
/// Base of the parts of a troop's sign. The object of a part is created when the part is first shown. A hidden
/// part keeps its object and is still updated.
/// </summary>
public abstract class TroopHeadBarNode
{
    /// <summary>The sign to which this part belongs.</summary>
    protected TroopHeadBarRoot m_rootData = null!;

    /// <summary>The object of this part, or null until the part is first shown.</summary>
    GameObject? _goObj;

    GameObject? _goParent;
    HeadBarDepth? _depthScript;

    /// <summary>Resource id of the part's template.</summary>
    string _sResId = "";

    int _depth;

    /// <summary>True while the part is visible.</summary>
    public bool isActive { get; private set; }

    /// <summary>Connects the part with its sign. The object of the part is created later, when the part is first shown.</summary>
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

    /// <summary>Shows or hides the part.</summary>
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
    /// <param name="part">The part that burns up. The effect gets its position, rotation and size.</param>
    protected void PlayBurnEffect(string resId, Transform? part)
    {
        if (!isActive || !part.IsAlive()) return;
        if (UI3DPanelMgr.FindParentForSign(MapMgr.Instance.UI3DCommonRoot) is not { } parent) return;
        var scale = part.WorldScale;
        // The effect is placed below this root, which scales it as well. So leave the root's scale out of the effect's own scale.
        if (MapMgr.Instance.UI3DRoot is { } root && root.IsAlive()) scale /= root.LocalScale;
        ResourcesUtil.SpawnFromResId(resId, parent, part.Position, part.Rotation, scale);
    }

    protected static void MoveTo(Widget? widget, Vector3 position)
    {
        if (widget.IsAlive()) widget.Transform.LocalPosition = position;
    }

    /// <summary>Takes an object for this part from the pool, and finds its widgets.</summary>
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
