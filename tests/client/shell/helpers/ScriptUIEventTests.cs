using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Script functions that are bound to the events of controls.</summary>
public sealed class ScriptUIEventTests : ScriptedTest
{
    readonly GameObject button = new("button");

    /// <summary>Creates a button with a slider, and scripts that note the calls of the client in the list heard.</summary>
    public ScriptUIEventTests()
    {
        UIEventListener.Get(button);
        button.Add<ValueSlider>();
        Run("""
            -- heard lists the calls of the client. A function in on is run when the function with this id is called.
            heard, on = {}, {}
            LuaMainLoop = {
                OnTriggerUIEvent = function(id, value)
                    heard[#heard + 1] = id .. (value == nil and '' or ' ' .. tostring(value))
                    if on[id] then on[id]() end
                end,
                OnDisposeUIEvent = function(id) heard[#heard + 1] = 'free ' .. id end,
            }
            """);
        admin.luaMgr.luaState!.Globals.Set("listener", button.Get<UIEventListener>());
        admin.luaMgr.luaState!.Globals.Set("slider", button.Get<ValueSlider>());
    }

    /// <summary>The calls that the scripts have received since the last use of this property.</summary>
    string[] Heard => Run<string[]>("local last = heard; heard = {}; return last");

    // The numbers of event types in these tests are those of EnumUIEventType: 2 is onClick, 6 onSelect and 16 onValueChange. The last
    // argument of BindUIEvent is true to keep the functions that are already bound, and false to replace them.

    [Fact]
    public void Functions_are_called_in_the_order_in_which_they_were_bound()
    {
        // A handler of the client must be called beside those of the scripts.
        var clientCalls = new List<bool>();
        button.Get<UIEventListener>()!.onPress += (_, isDown) => clientCalls.Add(isDown);
        // Bind the functions 1, 2 and 3 to a click (event type 2), and function 4 to pressing the button.
        Run("""
            for id = 1, 3 do LuaAssistantKivuUtil.BindUIEvent(listener, 2, id, true) end
            LuaAssistantKivuUtil.BindUIEvent(listener, LuaAssistantKivuUtil.EnumUIEventType.onPress, 4, true)
            """);
        MethodCalls.Notify(button, "OnClick");
        MethodCalls.Notify(button, "OnPress", true);
        Assert.Equal(["1", "2", "3", "4 true"], Heard);
        Assert.Equal([true], clientCalls);

        // Function 5 replaces those that are bound to a click, because the last argument is false. The others are released.
        Run("LuaAssistantKivuUtil.BindUIEvent(listener, 2, 5, false)");
        MethodCalls.Notify(button, "OnClick");
        Assert.Equal(["free 3", "free 2", "free 1", "5"], Heard);

        // The number -1 stands for all event types.
        Run("LuaAssistantKivuUtil.ClearUIEvent(listener, -1)");
        MethodCalls.Notify(button, "OnClick");
        Assert.Equal(["free 5", "free 4"], Heard);
    }

    [Fact]
    public void Event_inside_another_event_does_not_lose_calls()
    {
        admin.luaMgr.luaState!.Globals.Set("input", button.Add<TextField>());
        Run("""
            -- Bind the functions 1, 2 and 3 to a click (event type 2), and function 9 to the selection of the object (event type 6).
            for id = 1, 3 do LuaAssistantKivuUtil.BindUIEvent(listener, 2, id, true) end
            LuaAssistantKivuUtil.BindUIEvent(listener, 6, 9, true)
            -- While function 1 handles the click, it selects the input field, which raises another event on the same object.
            on[1] = function() input.isSelected = true end
            """);
        MethodCalls.Notify(button, "OnClick");
        Assert.Equal(["1", "9 true", "2", "3"], Heard);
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
        Run("""
            local bind, event = LuaAssistantKivuUtil.BindUIEvent, LuaAssistantKivuUtil.EnumUIEventType
            for id, pair in ipairs {
                { slider, event.onDragFinished },
                { field, event.onInputSubmit }, { field, event.onInputValueChange }, { field, event.onInputValueSelected },
                { toggle, event.onChange }, { toggle, event.onClick },
                { area, event.onDragStart }, { area, event.onDragEnd },
            } do bind(pair[1], pair[2], id, false) end
            """);
        UseAll();
        Assert.Equal(["1", "2", "3 true", "4 true", "5", "6", "7", "8"], Heard);
        Run("for _, control in ipairs { slider, field, toggle, area } do LuaAssistantKivuUtil.ClearUIEvent(control, -1) end");
        UseAll();
        Assert.Empty(Heard);

        // Raises all events to which the scripts have bound functions.
        void UseAll()
        {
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
        // Bind the functions 1 and 2 to a change of the value (event type 16).
        Run("LuaAssistantKivuUtil.BindUIEvent(slider, 16, 1, false) LuaAssistantKivuUtil.BindUIEvent(slider, 16, 2, true)");
        slider.value = 0.5f;
        Assert.Equal(["1 0.5", "2 0.5"], Heard);

        // Other scripts start. They may use the same ids for different functions, so the slider must not call them.
        admin.luaMgr.ClearCachedLuaReferences();
        admin.luaMgr.luaState!.Dispose();
        admin.luaMgr.luaState = new LuaState();
        Run("heard = {} LuaMainLoop = { OnTriggerUIEvent = function(id) heard[1] = tostring(id) end, OnDisposeUIEvent = function() end }");
        slider.value = 0.25f;
        Assert.Empty(Heard);
    }
}
