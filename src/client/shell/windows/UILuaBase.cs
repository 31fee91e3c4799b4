using System.Diagnostics.CodeAnalysis;
using Trelm.Scripts;

namespace Trelm.Shell;

/// <summary>A window controlled by a Lua script. The window's events are passed to the scripts' LuaPanelUtil table.</summary>
[Exposed]
public class UILuaBase : UIBase, ISerialised
{
    /// <summary>Path of the window's script. When empty, the path is derived from the name of the template.</summary>
    [Serialised, AllowNull] public string LuaPath { get; set => field = value ?? ""; } = "";

    /// <summary>Loads the window's script and passes the window's controls to it.</summary>
    LuaExporter? _luaExporter;

    /// <summary>Path of the window's script. If none was set, the template's name decides which script the window uses.</summary>
    public string UiLuaPath
    {
        get
        {
            if (LuaPath.Length > 0) return LuaPath;
            // A plain name such as "Chat" stands for the script "Chat" in the folder "Chat".
            var isPath = UITemplateName.AsSpan().ContainsAny('/', '\\');
            LuaPath = isPath ? $"Logic/UI/{UITemplateName}" : $"Logic/UI/{UITemplateName}/{UITemplateName}";
            return LuaPath;
        }
    }

    public override LuaTable? GetLuaTable()
    {
        _luaExporter ??= new(UiLuaPath, this);
        return _luaExporter.InitScript();
    }

    public override void OnInit()
    {
        base.OnInit();
        _luaExporter = new(UiLuaPath, this);
        CallOnInit(GetLuaTable());
    }

    public override void OnOpen()
    {
        base.OnOpen();
        using var onOpen = PanelFunction("OnOpen");
        LuaFunctionCallUtil.Call(onOpen, PanelId);
    }

    public override void OnClose(bool isDelay, bool isDestroy)
    {
        base.OnClose(isDelay, isDestroy);
        using var onClose = PanelFunction("OnClose");
        LuaFunctionCallUtil.Call(onClose, PanelId, isDelay, isDestroy);
    }

    public override void OnDelayClose()
    {
        using var onDelayClose = PanelFunction("OnDelayClose");
        LuaFunctionCallUtil.Call(onDelayClose, PanelId);
    }

    public override void OnBeforeDestroy()
    {
        using var onDestroy = PanelFunction("OnDestroy");
        LuaFunctionCallUtil.Call(onDestroy, PanelId);
    }

    public override void OnRestartGame() { }

    /// <summary>Replaces the backslashes that the path contains when the template was saved on Windows.</summary>
    [NotExposed] public void OnBeforeSerialize() => LuaPath = LuaPath.Replace('\\', '/');

    [NotExposed] public void OnAfterDeserialize() { }

    void ISerialised.BeforeCopy() => OnBeforeSerialize();
    void ISerialised.AfterCopy() => OnAfterDeserialize();

    protected override void OnDestroyed()
    {
        // Another window may have been opened with the same id since, and must stay registered.
        if (ReferenceEquals(UiModuleMgr.Instance.GetUi(PanelId), this)) UiModuleMgr.Instance.OnDestroyWindow(PanelId);
    }

    /// <summary>Tells the scripts that the window has been created, and gives them the table of its script.</summary>
    private protected void CallOnInit(LuaTable? panel)
    {
        using var onInit = PanelFunction("OnInit");
        LuaFunctionCallUtil.Call(onInit, PanelId, panel);
    }

    /// <summary>Finds a function of the scripts' LuaPanelUtil table. Returns null until the scripts have created that table.</summary>
    private protected static LuaFunction? PanelFunction(string name) => LuaMgr.Running?.LuaPanelUtil?.GetFunction(name);
}
