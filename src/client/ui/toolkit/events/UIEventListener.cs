namespace Trelm.UI;

/// <summary>
/// Forwards the input events of its object to callbacks. Each callback gets the object as its first argument.
/// <see cref="WidgetEvents"/> calls the private methods below by their names.
/// </summary>
public sealed class UIEventListener : Component, IUIEventFuncRef
{
    [NonSerialized] public Action<GameObject>? onSubmit, onClick, onDoubleClick, onDragStart, onDragOver, onDragOut, onDragEnd;
    [NonSerialized] public Action<GameObject, bool>? onHover, onPress, onSelect, onTooltip;
    [NonSerialized] public Action<GameObject, float>? onScroll;
    [NonSerialized] public Action<GameObject, Vector2>? onDrag;
    [NonSerialized] public Action<GameObject, GameObject>? onDrop;
    [NonSerialized] public Action<GameObject, Key>? onKey;

    [Exposed] public List<EventFuncId>? EventFuncIds { get; set; }
    [Exposed] public Action<int>? DisposeFunc { get; set; }

    /// <summary>Returns the listener of an object. If it has none, one is added.</summary>
    public static UIEventListener Get(GameObject target) => target.GetOrAdd<UIEventListener>();

    /// <summary>Removes all callbacks. Their script functions are released when the listener is destroyed.</summary>
    public void Clear()
    {
        onSubmit = onClick = onDoubleClick = onDragStart = onDragOver = onDragOut = onDragEnd = null;
        onHover = onPress = onSelect = onTooltip = null;
        onScroll = null;
        onDrag = null;
        onDrop = null;
        onKey = null;
    }

    protected override void OnRelease()
    {
        Clear();
        this.DisposeAllEventFuncRef();
    }

    void OnSubmit() => onSubmit?.Invoke(Object);
    void OnClick() => onClick?.Invoke(Object);
    void OnDoubleClick() => onDoubleClick?.Invoke(Object);
    void OnHover(bool over) => onHover?.Invoke(Object, over);
    void OnPress(bool pressed) => onPress?.Invoke(Object, pressed);
    void OnSelect(bool selected) => onSelect?.Invoke(Object, selected);
    void OnScroll(float amount) => onScroll?.Invoke(Object, amount);
    void OnDragStart() => onDragStart?.Invoke(Object);
    void OnDrag(Vector2 delta) => onDrag?.Invoke(Object, delta);
    void OnDragOver(GameObject dragged) => onDragOver?.Invoke(Object);
    void OnDragOut(GameObject dragged) => onDragOut?.Invoke(Object);
    void OnDragEnd() => onDragEnd?.Invoke(Object);
    void OnDrop(GameObject dropped) => onDrop?.Invoke(Object, dropped);
    void OnKey(Key key) => onKey?.Invoke(Object, key);
    void OnTooltip(bool show) => onTooltip?.Invoke(Object, show);
}
