namespace Trelm.UI;

/// <summary>Turns what happens to its object into handlers that get the object first.</summary>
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

    /// <summary>The object's listener, added when it has none.</summary>
    public static UIEventListener Get(GameObject target) => target.GetOrAdd<UIEventListener>();

    /// <summary>Empties all fifteen handlers; the recorded function ids stay.</summary>
    public void Clear()
    {
        onSubmit = onClick = onDoubleClick = onDragStart = onDragOver = onDragOut = onDragEnd = null;
        onHover = onPress = onSelect = onTooltip = null;
        onScroll = null;
        onDrag = null;
        onDrop = null;
        onKey = null;
    }

    protected override void OnDestroyed()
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
