using Trelm.UI;
using static Trelm.Shell.LuaAssistantKivuUtil.EnumUIEventType;

namespace Trelm.Shell;

/// <summary>
/// This part of the class binds events of controls to script functions. The client identifies these functions by ids that the scripts
/// assign.
/// </summary>
public static partial class LuaAssistantKivuUtil
{
    /// <summary>Event type that stands for all types.</summary>
    const int AllEvents = -1;

    /// <summary>The events of controls to which scripts can bind functions. Scripts use these names and their numbers.</summary>
    [Exposed]
    public enum EnumUIEventType
    {
        none, onSubmit, onClick, onDoubleClick, onHover, onPress, onSelect, onScroll,
        onDragStart, onDrag, onDragOver, onDragOut, onDragEnd, onDrop, onKey, onTooltip,
        onValueChange, onDragFinished, onInputSubmit, onInputValueChange, onInputValueSelected, onChange,
    }

    /// <summary>
    /// Records in a control which script function is bound to its events of one type, so that the function can be released later. This does
    /// not yet make the events call the function.
    /// </summary>
    /// <param name="type">A value of <see cref="EnumUIEventType"/>.</param>
    /// <param name="funcIdx">Id of the script function.</param>
    /// <param name="isAdd">True to keep the functions that are already bound. False to release them and notify the scripts of each.</param>
    public static void BindUIEventFuncRef(IUIEventFuncRef? control, int type, int funcIdx, bool isAdd)
    {
        if (!control.IsAlive()) return;
        control.BindDispose(UIListenerCalls.Dispose);
        control.AddEventFuncRef(type, funcIdx, isAdd);
    }

    /// <summary>Binds a script function to a listener's events of one type.</summary>
    /// <inheritdoc cref="BindUIEventFuncRef"/>
    public static void BindUIEvent(UIEventListener? listener, int type, int funcIdx, bool isAdd)
    {
        if (!listener.IsAlive()) return;
        // Record the function, and make sure that the event calls all functions that are recorded for it.
        BindUIEventFuncRef(listener, type, funcIdx, isAdd);
        UIListenerCalls.Listen(listener, (EnumUIEventType)type);
    }

    /// <summary>Binds a script function to an event of a bar: a change of its value or, for a slider, the end of a drag.</summary>
    /// <inheritdoc cref="BindUIEventFuncRef"/>
    public static void BindUIEvent(ValueBar? bar, int type, int funcIdx, bool isAdd)
    {
        if (!bar.IsAlive()) return;
        var call = RecordAndCreateCall(bar, type, funcIdx, isAdd);
        if (type == (int)onValueChange)
            bar.onValueChange = AddOrReplace(bar.onValueChange, call.Run, isAdd);
        else if (type == (int)onDragFinished && bar is ValueSlider slider)
            slider.onDragFinished = AddOrReplace(slider.onDragFinished, call.Run, isAdd);
    }

    /// <summary>Binds a script function to an event of an input field, which can be submitted, changed or selected.</summary>
    /// <inheritdoc cref="BindUIEventFuncRef"/>
    public static void BindUIEvent(TextField? input, int type, int funcIdx, bool isAdd)
    {
        if (!input.IsAlive()) return;
        var call = RecordAndCreateCall(input, type, funcIdx, isAdd);
        if (type == (int)onInputSubmit)
            input.onInputSubmit = AddOrReplace(input.onInputSubmit, call.Run, isAdd);
        else if (type == (int)onInputValueChange)
            input.onInputValueChange = AddOrReplace(input.onInputValueChange, call.Run, isAdd);
        else if (type == (int)onInputValueSelected)
            input.onInputValueSelected = AddOrReplace(input.onInputValueSelected, call.Run, isAdd);
    }

    /// <summary>
    /// Binds a script function to an event of a toggle. Regardless of isAdd, a handler for changes is added to the existing ones, and a
    /// handler for clicks replaces the existing one.
    /// </summary>
    public static void BindUIEvent(ToggleButton? toggle, int type, int funcIdx, bool isAdd)
    {
        if (!toggle.IsAlive()) return;
        var call = RecordAndCreateCall(toggle, type, funcIdx, isAdd);
        if (type == (int)onChange) toggle.onChange.Add(call.Run);
        else if (type == (int)onClick) toggle.onClick = call.Run;
    }

    /// <summary>Binds a script function to the start or the end of a drag of a scroll view.</summary>
    /// <inheritdoc cref="BindUIEventFuncRef"/>
    public static void BindUIEvent(ScrollArea? view, int type, int funcIdx, bool isAdd)
    {
        if (!view.IsAlive()) return;
        var call = RecordAndCreateCall(view, type, funcIdx, isAdd);
        if (type == (int)onDragEnd) view.onDragFinished = AddOrReplace(view.onDragFinished, call.Run, isAdd);
        else if (type == (int)onDragStart) view.onDragStarted = AddOrReplace(view.onDragStarted, call.Run, isAdd);
    }

    /// <summary>Releases the functions bound to one event type, or to all types for -1, and notifies the scripts of each.</summary>
    public static void ClearUIEvent(UIEventListener? listener, int type)
    {
        if (!listener.IsAlive()) return;
        if (type == AllEvents) listener.DisposeAllEventFuncRef();
        else listener.DisposeEventFuncRef(type);
    }

    /// <summary>
    /// Unbinds the functions of one event type, or of all types for -1. The scripts are notified later, when the control is destroyed or
    /// binds other functions.
    /// </summary>
    public static void ClearUIEvent(ValueBar? bar, int type)
    {
        if (!bar.IsAlive()) return;
        if (Includes(type, onValueChange)) bar.onValueChange = null;
        if (Includes(type, onDragFinished) && bar is ValueSlider slider) slider.onDragFinished = null;
    }

    /// <inheritdoc cref="ClearUIEvent(ValueBar?, int)"/>
    public static void ClearUIEvent(TextField? input, int type)
    {
        if (!input.IsAlive()) return;
        if (Includes(type, onInputSubmit)) input.onInputSubmit = null;
        if (Includes(type, onInputValueChange)) input.onInputValueChange = null;
        if (Includes(type, onInputValueSelected)) input.onInputValueSelected = null;
    }

    /// <inheritdoc cref="ClearUIEvent(ValueBar?, int)"/>
    public static void ClearUIEvent(ToggleButton? toggle, int type)
    {
        if (!toggle.IsAlive()) return;
        if (Includes(type, onChange)) toggle.onChange.Clear();
        if (Includes(type, onClick)) toggle.onClick = null;
    }

    /// <inheritdoc cref="ClearUIEvent(ValueBar?, int)"/>
    public static void ClearUIEvent(ScrollArea? view, int type)
    {
        if (!view.IsAlive()) return;
        if (Includes(type, onDragEnd)) view.onDragFinished = null;
        if (Includes(type, onDragStart)) view.onDragStarted = null;
    }

    /// <summary>Records a script function in a control. Returns an object whose method Run calls this function.</summary>
    /// <param name="isAdd">False to release the functions that the control has recorded for this event before.</param>
    static UIEventCall RecordAndCreateCall(IUIEventFuncRef control, int type, int funcIdx, bool isAdd)
    {
        BindUIEventFuncRef(control, type, funcIdx, isAdd);
        return new(funcIdx);
    }

    /// <summary>Returns true when the requested type is the given event type or stands for all types.</summary>
    static bool Includes(int requestedType, EnumUIEventType eventType) =>
        requestedType == AllEvents || requestedType == (int)eventType;

    /// <summary>Returns the new handler, combined with the existing ones if it is to be added to them.</summary>
    static T AddOrReplace<T>(T? existing, T added, bool isAdd) where T : Delegate => isAdd ? (T)Delegate.Combine(existing, added) : added;
}
