using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Tests script functions that are bound to the events of controls.</summary>
public sealed class ScriptUIEventTests : ScriptedTest
{
    readonly GameObject button = new("button");

    /// <summary>
    /// Creates a button with a slider, and scripts that store the calls of the client in a list. An entry has the id of the called function
    /// and the value of the event, or "free" and the id of a released function.
    /// </summary>
    public ScriptUIEventTests()
    {
        // This adds the component UIEventListener, which the button does not have yet.
        UIEventListener.Get(button);
        button.Add<ValueSlider>();
        Run("""
            -- The list "heard" has the calls of the client. A test can add a reaction to a call, by the id of the called function.
            heard, reactions = {}, {}
            -- bind(control, event type, id of the function, KEEP or REPLACE) binds a function to an event. The functions that are bound to
            -- this event already are kept or replaced.
            bind, event = LuaAssistantKivuUtil.BindUIEvent, LuaAssistantKivuUtil.EnumUIEventType
            KEEP, REPLACE = true, false
            ALL_EVENTS = -1
            LuaMainLoop = {
                OnTriggerUIEvent = function(id, value)
                    heard[#heard + 1] = id .. (value == nil and '' or ' ' .. tostring(value))
                    if reactions[id] then reactions[id]() end
                end,
                OnDisposeUIEvent = function(id) heard[#heard + 1] = 'free ' .. id end,
            }
            """);
        admin.luaMgr.luaState!.Globals.Set("listener", button.Get<UIEventListener>());
        admin.luaMgr.luaState!.Globals.Set("slider", button.Get<ValueSlider>());
    }

    /// <summary>Returns the calls that the scripts have received since this method was last called.</summary>
    string[] TakeCalls() => Run<string[]>("local last = heard; heard = {}; return last");

    [Fact]
    public void Functions_are_called_in_the_order_in_which_they_were_bound()
    {
        // A handler of the client must be called beside those of the scripts.
        var clientCalls = new List<bool>();
        button.Get<UIEventListener>()!.onPress += (_, isDown) => clientCalls.Add(isDown);
        // Bind the functions 1, 2 and 3 to a click, and function 4 to pressing the button, which passes the value true.
        Run("""
            for id = 1, 3 do bind(listener, event.onClick, id, KEEP) end
            bind(listener, event.onPress, 4, KEEP)
            """);
        MethodCalls.Notify(button, "OnClick");
        MethodCalls.Notify(button, "OnPress", true);
        Assert.Equal(["1", "2", "3", "4 true"], TakeCalls());
        Assert.Equal([true], clientCalls);

        // Function 5 replaces the functions 1, 2 and 3, which are released, the last one first. Function 4 belongs to another event.
        Run("bind(listener, event.onClick, 5, REPLACE)");
        MethodCalls.Notify(button, "OnClick");
        Assert.Equal(["free 3", "free 2", "free 1", "5"], TakeCalls());

        // Now release all functions. No function is called any more.
        Run("LuaAssistantKivuUtil.ClearUIEvent(listener, ALL_EVENTS)");
        MethodCalls.Notify(button, "OnClick");
        Assert.Equal(["free 5", "free 4"], TakeCalls());
    }

    [Fact]
    public void Destroyed_controls_release_their_functions_even_if_they_were_never_active()
    {
        // The controls are on a page that the player has not opened.
        var page = new GameObject("page");
        page.SetActive(false);
        Component[] controls =
            [page.Add<UIEventListener>(), page.Add<ValueSlider>(), page.Add<TextField>(), page.Add<ToggleButton>(), page.Add<ScrollArea>()];
        foreach (var control in controls)
        {
            admin.luaMgr.luaState!.Globals.Set("control", control);
            Run("bind(control, event.onClick, 1, KEEP)");
        }
        // An error of the scripts must not keep the other controls from being destroyed.
        Run("local dispose = LuaMainLoop.OnDisposeUIEvent LuaMainLoop.OnDisposeUIEvent = function(id) dispose(id) error 'broken' end");
        EngineObject.DestroyNow(page);
        Assert.Equal(Enumerable.Repeat("free 1", controls.Length), TakeCalls());
    }

    [Fact]
    public void Event_inside_another_event_does_not_lose_calls()
    {
        admin.luaMgr.luaState!.Globals.Set("input", button.Add<TextField>());
        Run("""
            -- Bind the functions 1, 2 and 3 to a click, and function 9 to the selection of the object. KEEP means that a function does not
            -- replace those that are already bound to the event.
            for id = 1, 3 do bind(listener, event.onClick, id, KEEP) end
            bind(listener, event.onSelect, 9, KEEP)
            -- While function 1 handles the click, it selects the input field, which raises another event on the same object.
            reactions[1] = function() input.isSelected = true end
            """);
        MethodCalls.Notify(button, "OnClick");

        // Function 9 gets the value true, because the object is selected now.
        Assert.Equal(["1", "9 true", "2", "3"], TakeCalls());
    }

    [Fact]
    public void Each_control_calls_the_functions_bound_to_its_events()
    {
        var slider = button.Get<ValueSlider>()!;
        var field = button.Add<TextField>();
        var toggle = button.Add<ToggleButton>();
        var area = button.Add<ScrollArea>();
        var globals = admin.luaMgr.luaState!.Globals;
        globals.Set("field", field);
        globals.Set("toggle", toggle);
        globals.Set("area", area);
        // Bind the functions 1 to 8 to these events, in this order.
        Run("""
            for id, pair in ipairs {
                { slider, event.onDragFinished },
                { field, event.onInputSubmit }, { field, event.onInputValueChange }, { field, event.onInputValueSelected },
                { toggle, event.onChange }, { toggle, event.onClick },
                { area, event.onDragStart }, { area, event.onDragEnd },
            } do
                local control, eventType = pair[1], pair[2]
                bind(control, eventType, id, REPLACE)
            end
            """);
        UseAll();
        // Two events of the field pass a value to their functions.
        Assert.Equal(["1", "2", "3 true", "4 true", "5", "6", "7", "8"], TakeCalls());

        // After the functions have been unbound, the same events call nothing.
        Run("for _, control in ipairs { slider, field, toggle, area } do LuaAssistantKivuUtil.ClearUIEvent(control, ALL_EVENTS) end");
        UseAll();
        Assert.Empty(TakeCalls());

        void UseAll()
        {
            // Raise all events to which the scripts have bound functions.
            slider.onDragFinished?.Invoke();
            field.onInputSubmit?.Invoke();
            field.onInputValueChange?.Invoke(true);
            field.onInputValueSelected?.Invoke(true);
            toggle.value = !toggle.value;
            toggle.onClick?.Invoke();
            area.onDragStarted?.Invoke();
            area.onDragFinished?.Invoke();
        }
    }

    [Fact]
    public void Slider_passes_its_value_only_to_the_scripts_that_bound_it()
    {
        var slider = button.Get<ValueSlider>()!;
        // Bind function 1 to a change of the value, and add function 2 to it. Both get the new value.
        Run("bind(slider, event.onValueChange, 1, REPLACE) bind(slider, event.onValueChange, 2, KEEP)");
        slider.value = 0.5f;
        Assert.Equal(["1 0.5", "2 0.5"], TakeCalls());

        // Other scripts start. They may use the same ids for different functions, so the slider must not call them.
        admin.luaMgr.ClearCachedLuaReferences();
        admin.luaMgr.luaState!.Dispose();
        admin.luaMgr.luaState = new LuaState();
        Run("heard = {} LuaMainLoop = { OnTriggerUIEvent = function(id) heard[1] = tostring(id) end, OnDisposeUIEvent = function() end }");
        slider.value = 0.25f;
        Assert.Empty(TakeCalls());
    }
}
