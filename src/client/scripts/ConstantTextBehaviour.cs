namespace Trelm.Scripts;

/// <summary>Has a script translate a text that was written in the scene.</summary>
public sealed class ConstantTextBehaviour : LuaBehaviour
{
    public string ConstantText = "";

    /// <inheritdoc cref="LuaBehaviour.Create(GameObject, string)"/>
    public static new ConstantTextBehaviour Create(GameObject attach, string luaPath) => Create<ConstantTextBehaviour>(attach, luaPath);

    protected override void OnCreated()
    {
        LuaPath = "Logic/UI/Common/UIConstantTextCtrl";
        if (ConstantText.Length == 0) userData.Clear();
        else userData.Add($"ConstantText#simplified_chinese#{ConstantText}");
        OnInit();
    }
}
