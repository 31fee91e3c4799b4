using Trelm.UI;

namespace Trelm.Shell;

/// <summary>
/// Carries the events of controls to the scripts. A script's function never crosses over: it is known by a number, which the scripts
/// get back with each event, and once more when the control lets go of it.
/// </summary>
public static partial class LuaAssistantKivuUtil
{
    [Exposed]
    public enum EnumUIEventType
    {
        none = 0, onSubmit = 1, onClick = 2, onDoubleClick = 3, onHover = 4, onPress = 5, onSelect = 6, onScroll = 7, onDragStart = 8, onDrag = 9,
        onDragOver = 10, onDragOut = 11, onDragEnd = 12, onDrop = 13, onKey = 14, onTooltip = 15, onValueChange = 16, onDragFinished = 17,
        onInputSubmit = 18, onInputValueChange = 19, onInputValueSelected = 20, onChange = 21,
    }

    /// <summary>In place of a type: all of them.</summary>
    const int AllTypes = -1;

    /// <summary>The ids of the events that are being handed out: one inside another lie behind each other.</summary>
    static readonly List<int> tempCallFuncId = new(8);
    static readonly List<EventFuncId> none = [];

    static readonly Action<int> dispose = DisposeUIEventListener;

    // one handler for all listeners: the object tells whose functions are meant
    static readonly Action<GameObject>
        onSubmit = obj => Dispatch(obj, EnumUIEventType.onSubmit), onClick = obj => Dispatch(obj, EnumUIEventType.onClick),
        onDoubleClick = obj => Dispatch(obj, EnumUIEventType.onDoubleClick), onDragStart = obj => Dispatch(obj, EnumUIEventType.onDragStart),
        onDragOver = obj => Dispatch(obj, EnumUIEventType.onDragOver), onDragOut = obj => Dispatch(obj, EnumUIEventType.onDragOut),
        onDragEnd = obj => Dispatch(obj, EnumUIEventType.onDragEnd);

    static readonly Action<GameObject, bool>
        onHover = (obj, over) => Dispatch(obj, EnumUIEventType.onHover, over), onPress = (obj, pressed) => Dispatch(obj, EnumUIEventType.onPress, pressed),
        onSelect = (obj, selected) => Dispatch(obj, EnumUIEventType.onSelect, selected), onTooltip = (obj, show) => Dispatch(obj, EnumUIEventType.onTooltip, show);

    static readonly Action<GameObject, float> onScroll = (obj, amount) => Dispatch(obj, EnumUIEventType.onScroll, amount);
    static readonly Action<GameObject, Vector2> onDrag = (obj, delta) => Dispatch(obj, EnumUIEventType.onDrag, delta);
    static readonly Action<GameObject, GameObject> onDrop = (obj, dropped) => Dispatch(obj, EnumUIEventType.onDrop, dropped);
    static readonly Action<GameObject, Key> onKey = (obj, key) => Dispatch(obj, EnumUIEventType.onKey, key);

    /// <param name="isAdd">Keeps the functions that are bound already.</param>
    public static void BindUIEvent(UIEventListener? listener, int type, int funcIdx, bool isAdd)
    {
        if (!listener.IsAlive()) return;
        Record(listener, type, funcIdx, isAdd);
        switch ((EnumUIEventType)type)
        {
            case EnumUIEventType.onSubmit: listener.onSubmit = onSubmit; break;
            case EnumUIEventType.onClick: listener.onClick = onClick; break;
            case EnumUIEventType.onDoubleClick: listener.onDoubleClick = onDoubleClick; break;
            case EnumUIEventType.onHover: listener.onHover = onHover; break;
            case EnumUIEventType.onPress: listener.onPress = onPress; break;
            case EnumUIEventType.onSelect: listener.onSelect = onSelect; break;
            case EnumUIEventType.onScroll: listener.onScroll = onScroll; break;
            case EnumUIEventType.onDragStart: listener.onDragStart = onDragStart; break;
            case EnumUIEventType.onDrag: listener.onDrag = onDrag; break;
            case EnumUIEventType.onDragOver: listener.onDragOver = onDragOver; break;
            case EnumUIEventType.onDragOut: listener.onDragOut = onDragOut; break;
            case EnumUIEventType.onDragEnd: listener.onDragEnd = onDragEnd; break;
            case EnumUIEventType.onDrop: listener.onDrop = onDrop; break;
            case EnumUIEventType.onKey: listener.onKey = onKey; break;
            case EnumUIEventType.onTooltip: listener.onTooltip = onTooltip; break;
        }
    }

    /// <inheritdoc cref="BindUIEvent(UIEventListener?, int, int, bool)"/>
    public static void BindUIEvent(UIProgressBar? slider, int type, int funcIdx, bool isAdd)
    {
        if (!slider.IsAlive()) return;
        Record(slider, type, funcIdx, isAdd);
        if (type == (int)EnumUIEventType.onValueChange) slider.onValueChange = (isAdd ? slider.onValueChange : null) + (value => Trigger(funcIdx, value));
        else if (type == (int)EnumUIEventType.onDragFinished && slider is UISlider dragged) dragged.onDragFinished = (isAdd ? dragged.onDragFinished : null) + (() => Trigger(funcIdx));
    }

    /// <summary>Changes are always added; a click has one function.</summary>
    public static void BindUIEvent(UIToggle? toggle, int type, int funcIdx, bool isAdd)
    {
        if (!toggle.IsAlive()) return;
        Record(toggle, type, funcIdx, isAdd);
        if (type == (int)EnumUIEventType.onChange) toggle.onChange.Add(() => Trigger(funcIdx));
        else if (type == (int)EnumUIEventType.onClick) toggle.onClick = () => Trigger(funcIdx);
    }

    /// <param name="type">-1 for all.</param>
    public static void ClearUIEvent(UIEventListener? listener, int type)
    {
        if (!listener.IsAlive()) return;
        if (type == AllTypes) listener.DisposeAllEventFuncRef();
        else listener.DisposeEventFuncRef(type);
    }

    static void Record(IUIEventFuncRef control, int type, int funcIdx, bool isAdd)
    {
        control.BindDispose(dispose);
        control.AddEventFuncRef(type, funcIdx, isAdd);
    }

    static void DisposeUIEventListener(int funcIdx) => LuaFunctionCallUtil.Call(Scripts.OnDisposeUIEvent, funcIdx);

    static void Dispatch(GameObject obj, EnumUIEventType type)
    {
        var first = Collect(obj, type);
        try
        {
            for (int i = first, end = tempCallFuncId.Count; i < end; i++) Trigger(tempCallFuncId[i]);
        }
        finally { tempCallFuncId.RemoveRange(first, tempCallFuncId.Count - first); }
    }

    static void Dispatch<T>(GameObject obj, EnumUIEventType type, T value)
    {
        var first = Collect(obj, type);
        try
        {
            for (int i = first, end = tempCallFuncId.Count; i < end; i++) Trigger(tempCallFuncId[i], value);
        }
        finally { tempCallFuncId.RemoveRange(first, tempCallFuncId.Count - first); }
    }

    /// <summary>Takes the ids down before the first call, since a function may bind others; where theirs begin.</summary>
    static int Collect(GameObject obj, EnumUIEventType type)
    {
        var first = tempCallFuncId.Count;
        foreach (var id in obj.Get<UIEventListener>()?.EventFuncIds ?? none)
            if (id.x == (int)type) tempCallFuncId.Add(id.y);
        return first;
    }

    static void Trigger(int funcIdx) => LuaFunctionCallUtil.Call(Scripts.OnTriggerUIEvent, funcIdx);
    static void Trigger<T>(int funcIdx, T value) => LuaFunctionCallUtil.Call(Scripts.OnTriggerUIEvent, funcIdx, value);

    static LuaMgr Scripts => EntityAdminUtil.MyEntityAdmin.luaMgr;
}
