namespace Trelm.Scripts;

/// <summary>Translates a text that was written in the scene or template, by means of a script.</summary>
public sealed class ConstantTextBehaviour : LuaBehaviour
{
    public string ConstantText = "";

    /// <inheritdoc cref="LuaBehaviour.Create(GameObject, string)"/>
    public static new ConstantTextBehaviour Create(GameObject attach, string luaPath) => Create<ConstantTextBehaviour>(attach, luaPath);

    /// <summary>Starts the translating script, and passes the key of the text to it.</summary>
    protected override void OnCreated()
    {
        // The user data contains the key under which the script finds the translations.
        LuaPath = "Logic/UI/Common/UIConstantTextCtrl";
        if (ConstantText.Length == 0) userData.Clear();
        else userData.Add($"ConstantText#simplified_chinese#{ConstantText}");
        OnInit();
    }
}
