using Trelm.Scripts;

namespace Trelm.Shell;

/// <summary>A window that a script leads: its table hears of every step through the scripts' LuaPanelUtil.</summary>
[Exposed]
public class UILuaBase : UIBase, ISerialised
{
    /// <summary>The panel's script; follows from the template's name where none is set.</summary>
    public string LuaPath = "";

    LuaExporter? _luaExporter;

    public string UiLuaPath
    {
        get
        {
            if (LuaPath.Length > 0) return LuaPath;
            var isPath = UITemplateName.AsSpan().ContainsAny('/', '\\');
            return LuaPath = isPath ? $"Logic/UI/{UITemplateName}" : $"Logic/UI/{UITemplateName}/{UITemplateName}";
        }
    }

    public override LuaTable? GetLuaTable() => (_luaExporter ??= new(UiLuaPath, this)).InitScript();

    public override void OnInit()
    {
        base.OnInit();
        _luaExporter = new(UiLuaPath, this);
        TellInit(GetLuaTable());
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

    /// <summary>Windows made on other systems may hold their script's path with backslashes.</summary>
    [NotExposed] public void OnBeforeSerialize() => LuaPath = LuaPath.Replace('\\', '/');

    [NotExposed] public void OnAfterDeserialize() { }

    void ISerialised.BeforeCopy() => OnBeforeSerialize();
    void ISerialised.AfterCopy() => OnAfterDeserialize();

    protected override void OnDestroyed()
    {
        // another window may have its id by now
        if (ReferenceEquals(UiModuleMgr.Instance.GetUi(PanelId), this)) UiModuleMgr.Instance.OnDestroyWindow(PanelId);
    }

    private protected void TellInit(LuaTable? panel)
    {
        using var onInit = PanelFunction("OnInit");
        LuaFunctionCallUtil.Call(onInit, PanelId, panel);
    }

    /// <summary>Null while the scripts have not set their panels up.</summary>
    private protected static LuaFunction? PanelFunction(string name) => LuaMgr.Running?.LuaPanelUtil?.GetFunction(name);
}
