using Trelm.Foundation;
using Trelm.Scripts;

namespace Trelm.Shell;

/// <summary>A text field and a button over the game, with which developers run Lua code.</summary>
public class ScriptConsole : DebugGui
{
    /// <summary>Sizes in pixels for a screen of the reference width. They are scaled to the width of the actual screen.</summary>
    const float RowHeight = 100f, TextWidth = 600f, ButtonWidth = 300f, ReferenceWidth = 1080f;

    /// <summary>The code in the text field. The initial text asks the developer to enter Lua code.</summary>
    public string luaCommands = "输入lua代码";

    public ScriptConsole() => fontSize = 36;

    /// <summary>Runs the code in the text field through the scripts' debug module.</summary>
    public void ExecuteLuaCommands()
    {
        if (luaCommands.Length == 0)
        {
            DebugUtil.LogE("lua commands is empty");
            return;
        }
        DebugUtil.LogI("lua commands:" + luaCommands);
        using var debugMgr = LuaMgr.Running?.DebugMgr;
        using var execute = debugMgr?.GetFunction("Execute");
        LuaFunctionCallUtil.Call(execute, luaCommands);
    }

    /// <summary>Draws the text field and, to its right, the button that runs the code.</summary>
    protected override void Draw()
    {
        var scale = Screen.Width / ReferenceWidth;
        Gui.FontSize = (int)(fontSize * scale);
        Rect textArea = new(0f, 0f, TextWidth * scale, RowHeight * scale);
        Rect buttonArea = new(TextWidth * scale, 0f, ButtonWidth * scale, RowHeight * scale);
        luaCommands = Gui.TextArea(textArea, luaCommands);
        // The button's text means "Run".
        if (Gui.Button(buttonArea, "执行")) ExecuteLuaCommands();
    }
}
